/*
 * Tries the background check on synthetic pictures, with alpha values of 32 and 33 on either side
 * of its limit.
 */
import { expect, test } from 'vitest';
import { hasClearBackground } from './clear-background.ts';

const SIDE = 100;
/**
 * Zero on the outermost pixels, so `< 20` means a margin 20 pixels wide.
 */
const distanceToEdge = (x: number, y: number) => Math.min(x, y, SIDE - 1 - x, SIDE - 1 - y);

test.each<[string, (x: number, y: number) => number, boolean]>([
  ['a cut-out stamp with soft edges', (x, y) => (distanceToEdge(x, y) < 20 ? 32 : 255), true],
  ['a faint but solid background', (x, y) => (distanceToEdge(x, y) < 20 ? 33 : 255), false],
  ['a solid block in a thin clear frame', (x, y) => (distanceToEdge(x, y) < 1 ? 0 : 255), false],
  ['a scan with a hole in it', (x, y) => (distanceToEdge(x, y) < 5 ? 255 : 0), false],
])('%s', (_name, alphaAt, accepted) => {
  // Only alpha is filled in; the colours stay zero.
  const data = new Uint8ClampedArray(SIDE * SIDE * 4);
  for (let pixel = 0; pixel < SIDE * SIDE; pixel += 1)
    data[pixel * 4 + 3] = alphaAt(pixel % SIDE, Math.floor(pixel / SIDE));
  expect(hasClearBackground({ data, width: SIDE, height: SIDE })).toBe(accepted);
});
