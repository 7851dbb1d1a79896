import { loadForCanvas, newCanvas } from '../canvas.ts';
import type { Mark, SealFont } from './geometry/marks.ts';
import { fitInSquare, layOutSeal } from './geometry/seal-layout.ts';
import { FONTS, type SealSpec } from './seal-spec.ts';

export function fontOf(spec: SealSpec, { size, bold, italic }: SealFont): string {
  return `${italic ? 'italic ' : ''}${bold ? 700 : 400} ${size}px ${FONTS[spec.font]}`;
}

/** The picture's silhouette in the ink colour, fitted into a square of `side` pixels. */
export function inkify(picture: HTMLImageElement, side: number, ink: string): HTMLCanvasElement {
  const size = fitInSquare(picture, side);
  const context = newCanvas(size.width, size.height);
  const { width, height } = context.canvas;
  context.drawImage(picture, 0, 0, width, height);
  context.globalCompositeOperation = 'source-in';
  context.fillStyle = ink;
  context.fillRect(0, 0, width, height);
  return context.canvas;
}

/** Lays a design out with this device's fonts. A logo that cannot be loaded is left out. */
export async function prepareSeal(spec: SealSpec): Promise<{ marks: Mark[]; logo: HTMLImageElement | undefined }> {
  const logo = spec.logo.slot === 'none' ? undefined : await loadForCanvas(spec.logo.url);
  const ruler = newCanvas(1, 1);
  function measure(text: string, font: SealFont): number {
    ruler.font = fontOf(spec, font);
    return ruler.measureText(text).width;
  }
  return { marks: layOutSeal(spec, measure, logo), logo };
}
