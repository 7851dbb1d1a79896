import { base64ToBytes } from '#core/files/base64.ts';
import { loadPicture, readDataUrl } from '#core/files/pictures.ts';

/** Photos travel inside JSON records. This keeps one near 150 kB, and a scanned page legible. */
const MAX_DIM = 1024;
const JPEG_QUALITY = 0.82;

/** By default a JPEG of at most `MAX_DIM` a side; never enlarged. A web view that cannot encode JPEG answers PNG by itself. */
export function toDataUrl(
  source: CanvasImageSource,
  width: number,
  height: number,
  { longestSide = MAX_DIM, type = 'image/jpeg' } = {},
): string | undefined {
  const scale = Math.min(1, longestSide / Math.max(width, height));
  const canvas = Object.assign(document.createElement('canvas'), {
    width: Math.round(width * scale),
    height: Math.round(height * scale),
  });
  const context = canvas.getContext('2d');
  if (!context || !canvas.width || !canvas.height) return undefined;
  if (type === 'image/jpeg') {
    // It has no transparency: clear pixels would turn black.
    context.fillStyle = '#fff';
    context.fillRect(0, 0, canvas.width, canvas.height);
  }
  context.drawImage(source, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL(type, JPEG_QUALITY);
}

export async function resizeFile(file: Blob, options?: { longestSide: number }): Promise<string | undefined> {
  const picture = await loadPicture(await readDataUrl(file));
  return picture && toDataUrl(picture, picture.naturalWidth, picture.naturalHeight, options);
}

/** A phone's photo is often larger than a limit. One that exceeds it is made smaller, where the browser can draw it. */
export async function shrinkToFit(file: File, mostBytes: number): Promise<File> {
  const smaller = file.size > mostBytes ? await resizeFile(file, { longestSide: 2000 }) : undefined;
  if (!smaller) return file;
  const name = `${file.name.replace(/\.[^.]*$/u, '')}.jpg`;
  return new File([base64ToBytes(smaller.slice(smaller.indexOf(',') + 1))], name, { type: 'image/jpeg' });
}
