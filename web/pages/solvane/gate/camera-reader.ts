/*
 * Reads cards from the live camera picture and reports them one at a time. Opening asks for the
 * rear camera, then a round that reschedules itself looks for a QR code and, after a spell without
 * one, for a printed number inside the guide box. Both paths end in the same report, which beeps,
 * pauses the reader and hands the card to the caller, so nothing more is reported until the caller
 * resumes. Rounds and number readings run side by side and share one state object and one canvas.
 */
import { type CardRead, parseCard } from '#contract/solvane/card-number.ts';
import { isPhoneShell } from '#core/surface/surface.ts';
import { readGuide, startOcr } from './number-reader.ts';

const TICK_MS = 180;
/**
 * A card's QR gets about six rounds (1100 / 180) before the number reading is tried.
 */
const OCR_AFTER_MS = 1100;
/**
 * Upper limits in pixels of width: a picture 1280 wide is shrunk to 800 for the QR decoder but
 * keeps its full size for the printed digits.
 */
const WIDEST_FRAME = { qr: 800, ocr: 1280 };

declare global {
  interface Window {
    /**
     * Optional, since not every browser has it, so the code must test for it before use.
     */
    BarcodeDetector?: {
      new (options: { formats: string[] }): { detect(video: HTMLVideoElement): Promise<{ rawValue: string }[]> };
      getSupportedFormats(): Promise<string[]>;
    };
  }
  interface MediaTrackCapabilities {
    torch?: boolean;
  }
  interface MediaTrackConstraintSet {
    torch?: boolean;
  }
}

/** In English and in Swahili. */
const WORDS = {
  guide: ['Put the QR or the card number inside the box', 'Weka QR au namba ya kadi ndani ya kisanduku'],
  noCamera: [
    'No usable camera here — type the card number.',
    'Kifaa hiki hakina kamera inayoweza kutumika hapa. Andika namba ya kadi.',
  ],
  oldApp: [
    'Update the Vexla Solvane app to use the camera here. For now, type the card number below.',
    'Sasisha app ya Vexla Solvane ili kutumia kamera hapa. Kwa sasa andika namba ya kadi hapa chini.',
  ],
  denied: [
    'Camera permission denied. Allow it in settings, or type the card number.',
    'Ruhusa ya kamera imekataliwa. Iruhusu kwenye mipangilio ya simu, au andika namba ya kadi.',
  ],
  failed: ['Camera did not start. Type the card number.', 'Kamera haikufunguka. Andika namba ya kadi.'],
  noOcr: [
    'Printed numbers cannot be read here. Show the QR, or type the card number.',
    'Namba zilizochapishwa hazisomeki hapa. Onyesha QR, au andika namba ya kadi.',
  ],
} as const;

/**
 * Only these two error names count as a refusal; the phone app then gets the advice to update
 * instead of the one about permission.
 */
function troubleOf(error: unknown): keyof typeof WORDS {
  if (!(error instanceof Error && ['NotAllowedError', 'SecurityError'].includes(error.name))) return 'failed';
  return isPhoneShell() ? 'oldApp' : 'denied';
}

/**
 * Created at the first beep and then reused, so that reading many cards does not open an audio
 * context for each.
 */
let speaker: AudioContext | undefined;

function beep(): void {
  try {
    speaker ??= new AudioContext();
    const tone = new OscillatorNode(speaker, { frequency: 1240 });
    tone.connect(new GainNode(speaker, { gain: 0.08 })).connect(speaker.destination);
    tone.start();
    tone.stop(speaker.currentTime + 0.09);
    navigator.vibrate?.(70);
  } catch {
    // A silent gate still works.
  }
}

/**
 * Answers undefined until the video knows its size. The scale never exceeds 1, so small pictures
 * are not blown up: 1920 × 1080 with a limit of 800 becomes 800 × 450.
 */
function grabFrame(video: HTMLVideoElement, canvas: HTMLCanvasElement, widest: number) {
  if (!video.videoWidth || !video.videoHeight) return undefined;
  const scale = Math.min(1, widest / video.videoWidth);
  canvas.width = Math.round(video.videoWidth * scale);
  canvas.height = Math.round(video.videoHeight * scale);
  const pen = canvas.getContext('2d', { willReadFrequently: true });
  pen?.drawImage(video, 0, 0, canvas.width, canvas.height);
  return pen;
}

const nothing = () => undefined;

type QrReader = () => Promise<string[]>;

/**
 * Answers undefined both without a detector and with one that cannot read QR codes, so that the
 * caller falls back to the library.
 */
async function platformReader(video: HTMLVideoElement): Promise<QrReader | undefined> {
  const { BarcodeDetector } = window;
  if (!BarcodeDetector || !(await BarcodeDetector.getSupportedFormats()).includes('qr_code')) return undefined;
  const detector = new BarcodeDetector({ formats: ['qr_code'] });
  return async () => (await detector.detect(video)).map(({ rawValue }) => rawValue);
}

/** Fetched while there is a network, where the platform reads no codes itself. */
export const fetchQrLibrary = () => (window.BarcodeDetector ? undefined : import('jsqr').catch(nothing));

/**
 * The library is loaded before a reader is handed out, so a failed download rejects once here and
 * not in each round.
 */
async function libraryReader(video: HTMLVideoElement, canvas: HTMLCanvasElement): Promise<QrReader> {
  const { default: decode } = await import('jsqr');
  return async () => {
    const pixels = grabFrame(video, canvas, WIDEST_FRAME.qr)?.getImageData(0, 0, canvas.width, canvas.height);
    return [
      (pixels && decode(pixels.data, pixels.width, pixels.height, { inversionAttempts: 'attemptBoth' })?.data) ?? '',
    ];
  };
}

/** Fills a container with the camera's picture, and reports each card that it reads there until `resume`. */
export function openReader({
  container,
  lang,
  onDetect,
}: {
  container: HTMLElement;
  lang: string;
  onDetect: (read: CardRead) => void;
}) {
  // Any language other than 'en' gets the Swahili text.
  const say = (key: keyof typeof WORDS) => WORDS[key][lang === 'en' ? 0 : 1];
  const video = Object.assign(document.createElement('video'), { playsInline: true, muted: true, autoplay: true });
  const guide = Object.assign(document.createElement('div'), { className: 'gate-guide', textContent: say('guide') });
  const message = Object.assign(document.createElement('p'), { className: 'gate-camera-message', role: 'status' });
  const canvas = document.createElement('canvas');
  const state = {
    stopped: false,
    paused: false,
    torch: false,
    ocrBusy: false,
    enlargement: 2,
    lastOcr: '',
    lastQrAt: Date.now(),
  };
  let stream: MediaStream | undefined;
  let ocr: Awaited<ReturnType<typeof startOcr>>;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const track = () => stream?.getVideoTracks()[0];

  // The pause is set before the caller hears of the card. A number reading still under way when a
  // QR is reported therefore ends in the first check and is dropped.
  function report(read: CardRead): void {
    if (state.paused || state.stopped) return;
    beep();
    state.paused = true;
    onDetect(read);
  }

  /**
   * A number counts once it has been read twice in a row. The engine misreads some numbers at one size, however often
   * it looks, and reads them at another.
   */
  async function readNumber(): Promise<void> {
    // Rounds do not wait for a number reading, so the busy flag keeps a second one from starting.
    // Until the engine has loaded there is nothing to do.
    if (!ocr || state.ocrBusy || !grabFrame(video, canvas, WIDEST_FRAME.ocr)) return;
    state.ocrBusy = true;
    const [shown, inside] = [video.getBoundingClientRect(), guide.getBoundingClientRect()];
    const read = parseCard(await readGuide(ocr, canvas, shown, inside, state.enlargement).catch(nothing));
    const isConfirmed = read?.cardNumber === state.lastOcr;
    // Seeing A, A reports A; seeing A, B, A reports nothing yet, because each different number
    // replaces the one remembered. A failed or confirmed reading empties the memory.
    state.lastOcr = read && !isConfirmed ? read.cardNumber : '';
    // The size changes only after a failure, so the second look at a number uses the size that
    // read it the first time.
    if (!read) state.enlargement = state.enlargement === 2 ? 1 : 2;
    state.ocrBusy = false;
    if (read && isConfirmed) report(read);
  }

  // The next round is set only after the QR reading has ended, so these never overlap. Paused
  // rounds go on without reading, which is why resuming needs no restart.
  async function tick(readQr: QrReader | undefined): Promise<void> {
    // A stop that comes during the QR reading cannot clear the timer set after it; that last round
    // ends here.
    if (state.stopped) return;
    if (!state.paused) {
      // Codes that do not parse as a card are passed over and do not put off the number reading.
      const read = (await readQr?.().catch(nothing))?.map(parseCard).find(Boolean);
      if (read) {
        state.lastQrAt = Date.now();
        report(read);
      } else if (Date.now() - state.lastQrAt > OCR_AFTER_MS) void readNumber();
    }
    timer = setTimeout(() => void tick(readQr), TICK_MS);
  }

  function stop(): void {
    state.stopped = true;
    clearTimeout(timer);
    for (const one of stream?.getTracks() ?? []) one.stop();
  }

  async function start(): Promise<void> {
    stream = await navigator.mediaDevices.getUserMedia({
      video: { facingMode: { ideal: 'environment' }, width: { ideal: 1280 }, height: { ideal: 720 } },
    });
    // The permission question may outlast the reader. An earlier stop found no stream to close, so
    // the one that has just arrived is closed here, or the camera would stay on.
    if (state.stopped) return stop();
    video.srcObject = stream;
    video.play().catch(nothing);
    // With neither reader the rounds still run and leave the work to the number reading.
    const readQr = (await platformReader(video).catch(nothing)) ?? (await libraryReader(video, canvas).catch(nothing));
    void tick(readQr);
    // Awaited after the rounds have begun, so QR codes are read while the engine loads.
    ocr = await startOcr();
    if (!ocr) message.textContent = say('noOcr');
  }

  // Answers whether the torch is now on. Without a track, or when the change is refused, it
  // answers false.
  async function torch(): Promise<boolean> {
    const wanted = !state.torch;
    state.torch =
      (await track()
        ?.applyConstraints({ advanced: [{ torch: wanted }] })
        .then(() => wanted, nothing)) ?? false;
    return state.torch;
  }

  // Needs a running stream, so it answers false until the camera has started.
  function hasTorch(): boolean {
    try {
      return Boolean(track()?.getCapabilities?.().torch);
    } catch {
      return false;
    }
  }

  container.replaceChildren(video, guide, message);
  if ('mediaDevices' in navigator) start().catch((error: unknown) => (message.textContent = say(troubleOf(error))));
  else message.textContent = say('noCamera');

  return {
    stop,
    torch,
    pause: () => void (state.paused = true),
    // Forgets a half-confirmed number and restarts the QR clock, so that the pause itself does not
    // count as time without a code.
    resume: () => void Object.assign(state, { paused: false, lastOcr: '', lastQrAt: Date.now() }),
    hasTorch,
  };
}
