/*
 * Checks that the stronger colour replaces a mix, and that a mix of another shape throws.
 */
import { expect, test } from 'vitest';
import { withoutColourMix } from './colour-fallbacks.ts';

// In the last row 25% is under 50, but `transparent` gives grey at 25%.
test.each([
  ['color-mix(in srgb, var(--accent) 90%, #000)', 'var(--accent)'],
  ['color-mix(in oklch, var(--a, var(--b)) 45%, var(--c))', 'var(--c)'],
  ['1px solid color-mix(in srgb, currentColor 25%, transparent)', '1px solid rgb(128 128 128 / 25%)'],
])('%s falls back to %s', (mix, plain) => {
  expect(withoutColourMix(mix)).toBe(plain);
});

test('a mix that cannot be read fails the build', () => {
  expect(() => withoutColourMix('color-mix(in srgb, red, blue)')).toThrow('Write a mix as');
});
