/*
 * Turns the part of a camera frame that lies under the on-screen guide into text with
 * tesseract.js. The page shares one worker through startOcr, and the caller hands it to readGuide
 * with a frame and the on-screen rectangles of the video and the guide. The guide is mapped to
 * frame pixels, cropped, enlarged and stretched in contrast before recognition. The text comes
 * back raw, so spaces, hyphens and misread digits are left to the caller.
 */
import languageData from '@tesseract.js-data/eng/4.0.0_best_int/eng.traineddata.gz?url';
import type { Worker as OcrWorker } from 'tesseract.js';
import engineCore from 'tesseract.js-core/tesseract-core-simd-lstm.wasm.js?url';
import engineWorker from 'tesseract.js/dist/worker.min.js?url';

type Box = [left: number, top: number, width: number, height: number];

/**
 * The engine's worker may resolve a relative path against its own address, so each asset gets a
 * full one.
 */
const absolute = (path: string) => new URL(path, location.href).href;

async function createOcrWorker(): Promise<OcrWorker> {
  const { createWorker, OEM, PSM } = await import('tesseract.js');
  // Settled by whichever comes first, createWorker's own promise or errorHandler; later calls
  // change nothing.
  const worker = await new Promise<OcrWorker>((resolve, reject) => {
    createWorker('eng', OEM.LSTM_ONLY, {
      workerPath: absolute(engineWorker),
      corePath: absolute(engineCore),
      // The engine adds a file name of its own, which the fragment swallows.
      langPath: `${absolute(languageData)}#`,
      cacheMethod: 'none',
      errorHandler: reject,
    }).then(resolve, reject);
  });
  await worker.setParameters({ tessedit_char_whitelist: '0123456789- ', tessedit_pageseg_mode: PSM.SINGLE_LINE });
  return worker;
}

let started: Promise<OcrWorker | undefined> | undefined;

/** One for the page. Where it cannot start there is none, and the number is typed; the next camera tries again. */
export function startOcr(): Promise<OcrWorker | undefined> {
  // The promise is kept, not the worker, so calls made during loading share one start.
  started ??= createOcrWorker().catch(() => (started = undefined));
  return started;
}

/** The guide in the frame's pixels, with a margin for a number that overhangs it. The video is cropped to cover its box. */
function guideBox({ width, height }: HTMLCanvasElement, shown: DOMRect, guide: DOMRect): Box {
  // An element without layout has size zero, and the scale would then divide by zero. The fallback
  // is a central band: a 1000 by 500 frame gives [70, 195, 860, 110].
  if (!shown.width || !shown.height || !guide.width || !guide.height) {
    return [Math.round(width * 0.07), Math.round(height * 0.39), Math.round(width * 0.86), Math.round(height * 0.22)];
  }
  const scale = Math.max(shown.width / width, shown.height / height);
  function span(start: number, size: number, shownSize: number, whole: number, margin: number): [number, number] {
    // A 1280-wide frame at scale 0.889 overhangs a 360-wide view by about 389 on each side. A
    // guide at 36, 288 wide, with margin 0.15 then starts at pixel 429 and spans 421.
    const from = Math.max(0, Math.round((start + (whole * scale - shownSize) / 2 - margin * size) / scale));
    return [from, Math.max(8, Math.min(whole - from, Math.round(((1 + 2 * margin) * size) / scale)))];
  }
  const [left, boxWidth] = span(guide.left - shown.left, guide.width, shown.width, width, 0.15);
  const [top, boxHeight] = span(guide.top - shown.top, guide.height, shown.height, height, 0.2);
  return [left, top, boxWidth, boxHeight];
}

function stretchContrast({ data }: ImageData): void {
  const greys = new Float32Array(data.length / 4);
  let [darkest, lightest] = [255, 0];
  for (let pixel = 0; pixel < greys.length; pixel += 1) {
    const at = pixel * 4;
    const grey = (299 * (data[at] ?? 0) + 587 * (data[at + 1] ?? 0) + 114 * (data[at + 2] ?? 0)) / 1000;
    greys[pixel] = grey;
    darkest = Math.min(darkest, grey);
    lightest = Math.max(lightest, grey);
  }
  // At least 1, so a frame of one flat grey does not divide by zero. With greys from 100 to 150, a
  // grey of 120 becomes 102.
  const span = Math.max(1, lightest - darkest);
  greys.forEach((grey, pixel) => {
    data[pixel * 4] = data[pixel * 4 + 1] = data[pixel * 4 + 2] = ((grey - darkest) * 255) / span;
  });
}

export async function readGuide(
  worker: OcrWorker,
  frame: HTMLCanvasElement,
  shown: DOMRect,
  guide: DOMRect,
  enlargement: number,
): Promise<string> {
  const box = guideBox(frame, shown, guide);
  const [width, height] = [box[2] * enlargement, box[3] * enlargement];
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const pen = canvas.getContext('2d', { willReadFrequently: true });
  if (!pen) return '';
  pen.drawImage(frame, ...box, 0, 0, width, height);
  const pixels = pen.getImageData(0, 0, width, height);
  stretchContrast(pixels);
  pen.putImageData(pixels, 0, 0);
  return (await worker.recognize(canvas)).data.text;
}
