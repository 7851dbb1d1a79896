import { loadForCanvas, newCanvas } from '../canvas.ts';

/** A logo prints some 20 mm high, so a larger one is scanned at this size. */
const LONGEST_SIDE = 600;

function inkBounds({ data, width }: ImageData) {
  const bounds = { left: Infinity, top: Infinity, right: -1, bottom: -1 };
  for (let pixel = 0; pixel < data.length / 4; pixel += 1) {
    const [red = 0, green = 0, blue = 0, alpha = 0] = data.subarray(pixel * 4, pixel * 4 + 4);
    if (alpha < 16 || Math.min(red, green, blue) > 245) continue;
    bounds.left = Math.min(bounds.left, pixel % width);
    bounds.right = Math.max(bounds.right, pixel % width);
    bounds.bottom = Math.floor(pixel / width);
    bounds.top = Math.min(bounds.top, bounds.bottom);
  }
  return bounds;
}

/** The logo without its blank margin; the same address when it has none or cannot be read. */
export async function trimLogoPadding(address: string): Promise<string> {
  const logo = await loadForCanvas(address);
  if (!logo?.width) return address;

  const scale = Math.min(1, LONGEST_SIDE / Math.max(logo.width, logo.height));
  const whole = newCanvas(logo.width * scale, logo.height * scale);
  const { width, height } = whole.canvas;
  whole.drawImage(logo, 0, 0, width, height);

  const { left, top, right, bottom } = inkBounds(whole.getImageData(0, 0, width, height));
  if (right < 0 || (right - left + 1 === width && bottom - top + 1 === height)) return address;
  const trimmed = newCanvas(right - left + 1, bottom - top + 1);
  trimmed.drawImage(whole.canvas, -left, -top);
  return trimmed.canvas.toDataURL();
}
