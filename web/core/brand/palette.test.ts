/*
 * Checks that extreme colours are brought within the bounds of an accent.
 */
import { expect, test } from 'vitest';
import { generatePalette } from './palette.ts';

// `#200000` has a lightness of about 6, raised to 30 in light and 55 in dark.
test.each([
  ['#2160d8', false, { primary: '#2160d8', textOnPrimary: '#ffffff', rgb: '33,96,216' }],
  ['#ff0', false, { primary: '#ecec13', textOnPrimary: '#1a1a1a' }],
  ['#200000', false, { primary: '#8e0b0b', sidebarActiveBg: 'rgba(255,255,255,0.18)' }],
  ['#200000', true, { primary: '#ee2b2b', sidebarActiveBg: 'rgba(238,43,43,0.18)' }],
])('%s (dark: %s) is bounded to a usable accent', (colour, isDark, palette) => {
  expect(generatePalette(colour, isDark)).toMatchObject(palette);
});
