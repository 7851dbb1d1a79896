/*
 * Draws a simple scene whose colours and positions come from a hash of the subject, with no
 * randomness, so repeated calls give the same picture. Positions are shares of the width and
 * height, which lets one scene fit any size.
 */
import { createHash } from 'node:crypto';
import { paintPng, type Rgb } from '#server/outside/plain-picture.ts';

const SKIES: Rgb[] = [
  [255, 224, 178],
  [197, 228, 247],
  [250, 208, 196],
  [222, 214, 250],
];
const SUN: Rgb = [247, 160, 40];
const FAR_HILL: Rgb = [74, 158, 118];
const NEAR_HILL: Rgb = [27, 94, 84];

/** A sun over two hills. The same subject gives the same scene in every shape. */
export function sandboxPicture(subject: string, width: number, height: number): Uint8Array {
  // The first two hash bytes give 0 to 65535. Seed 130 picks sky 2 (130 % 4) and puts the sun at
  // 0.55 of the width (0.25 + 30 / 100).
  const seed = createHash('sha256').update(subject).digest().readUInt16BE();
  const sky = SKIES[seed % SKIES.length] ?? SUN;
  const sun = { x: width * (0.25 + (seed % 50) / 100), y: height * 0.34, radius: Math.min(width, height) * 0.15 };
  const ridge = (level: number, waves: number) =>
    Array.from({ length: width }, (_, x) => height * (level + 0.06 * Math.sin((x / width) * waves + seed)));
  const [far, near] = [ridge(0.6, 7), ridge(0.78, 4)];

  return paintPng(width, height, (x, y) => {
    // The order makes the layers: the near hill covers the far one, and both cover the sun.
    if (y > (near[x] ?? 0)) return NEAR_HILL;
    if (y > (far[x] ?? 0)) return FAR_HILL;
    return (x - sun.x) ** 2 + (y - sun.y) ** 2 < sun.radius ** 2 ? SUN : sky;
  });
}
