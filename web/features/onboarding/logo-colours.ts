/*
 * Suggests brand colours from a logo by shrinking it onto a small canvas and counting its rounded
 * colours. A picture that cannot be loaded, or one with no usable pixels, yields the fixed
 * palette.
 */
import { loadPicture } from '#core/files/pictures.ts';

const FALLBACK_PALETTE = ['#D4273B', '#408dfb', '#22b378', '#f4a621'];
/**
 * The logo is squeezed into this square whatever its shape: 4096 pixels, of which 1024 are
 * sampled.
 */
const SIDE = 64;
const MOST_COLOURS = 8;

/** Every fourth pixel, of four bytes each. */
const SAMPLE_STEP = 16;

/**
 * Rounds to steps of 32 so that near shades count as one: 40 becomes 32, or "20". 250 rounds to
 * 256, which the cap brings back to 255, as "100" would spoil the colour code.
 */
const channelHex = (channel: number) =>
  Math.min(255, Math.round(channel / 32) * 32)
    .toString(16)
    .padStart(2, '0');

/** The commonest colours of RGBA pixels, leaving out the transparent, the near-white and the near-black. */
export function dominantColours(pixels: Uint8ClampedArray): string[] {
  const counts = new Map<string, number>();
  for (let start = 0; start < pixels.length; start += SAMPLE_STEP) {
    const [red = 0, green = 0, blue = 0, alpha = 0] = pixels.subarray(start, start + 4);
    if (alpha < 128 || Math.min(red, green, blue) > 230 || Math.max(red, green, blue) < 25) continue;
    const colour = `#${[red, green, blue].map(channelHex).join('')}`;
    counts.set(colour, (counts.get(colour) ?? 0) + 1);
  }
  // The sort is stable, so equally common colours stay in the order they were first met.
  const ranked = [...counts].toSorted((first, second) => second[1] - first[1]).slice(0, MOST_COLOURS);
  return ranked.length > 0 ? ranked.map(([colour]) => colour) : FALLBACK_PALETTE;
}

export async function logoColours(dataUrl: string): Promise<string[]> {
  const picture = await loadPicture(dataUrl);
  const canvas = Object.assign(document.createElement('canvas'), { width: SIDE, height: SIDE }).getContext('2d');
  if (!picture || !canvas) return FALLBACK_PALETTE;
  canvas.drawImage(picture, 0, 0, SIDE, SIDE);
  return dominantColours(canvas.getImageData(0, 0, SIDE, SIDE).data);
}
