const BORDER_CLEAR_RATIO = 0.7;
const OVERALL_CLEAR_RATIO = 0.15;
/** Soft edges count as clear. */
const ALPHA_CLEAR_MAX = 32;

/**
 * A cut-out mark is clear along its edges, where a photo or scan is opaque. The overall share stops
 * a solid block with a thin clear frame.
 */
export function hasClearBackground({ data, width, height }: Pick<ImageData, 'data' | 'width' | 'height'>): boolean {
  const clear = (x: number, y: number) => Number((data[(y * width + x) * 4 + 3] ?? 0) <= ALPHA_CLEAR_MAX);

  let ring = 0;
  for (let x = 0; x < width; x += 1) ring += clear(x, 0) + clear(x, height - 1);
  for (let y = 1; y < height - 1; y += 1) ring += clear(0, y) + clear(width - 1, y);

  let overall = 0;
  for (let pixel = 0; pixel < width * height; pixel += 1) overall += clear(pixel, 0);

  const ringSamples = 2 * width + 2 * Math.max(0, height - 2);
  return ring / ringSamples >= BORDER_CLEAR_RATIO && overall / (width * height) >= OVERALL_CLEAR_RATIO;
}
