/*
 * Checks how far `clearanceOf` moves a toast in a window 640 high: to the nearest free place, or
 * not at all.
 */
import { expect, it } from 'vitest';
import { clearanceOf } from './toast-place.ts';

const across = { left: 0, right: 360 };
const header = { ...across, top: 100, bottom: 150 };
const footer = { ...across, top: 500, bottom: 560 };

// The gap is 16, so -86 is 500 - 16 - 570. In the fourth case -4 is nearer but still meets the
// footer, so 66 wins.
it.each([
  ['stays where nothing is covered', { top: 300, bottom: 350 }, [header, footer], 0],
  ['moves above the buttons', { top: 520, bottom: 570 }, [header, { ...footer, bottom: 600 }], -86],
  ['moves below the title', { top: 110, bottom: 170 }, [header, footer], 56],
  ['passes over a body that is too low', { top: 510, bottom: 570 }, [{ ...header, top: 440, bottom: 490 }, footer], 66],
  ['stays where no place is free', { top: 110, bottom: 170 }, [{ ...across, top: 0, bottom: 640 }], 0],
])('%s', (_case, place, boxes, move) => {
  expect(clearanceOf({ ...across, ...place }, boxes, 640)).toBe(move);
});

it('stays beside a dialog', () => {
  expect(clearanceOf({ top: 510, bottom: 570, left: 400, right: 800 }, [footer], 640)).toBe(0);
});
