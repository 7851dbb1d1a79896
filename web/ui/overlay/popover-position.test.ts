/*
 * Runs `placePopover` in a fixed view, one row for each case, and compares just the fields that
 * the row names.
 */
import { expect, test } from 'vitest';
import { placePopover } from './popover-position.ts';

const view = { width: 400, height: 600 };

// In the flipping row 58 pixels are left below and 488 above, so top is 500 - 4 - 200 = 296.
test.each([
  ['opens below', { left: 50, top: 100 }, 200, 'start', { left: 50, top: 134 }],
  ['flips near the bottom', { left: 50, top: 500 }, 200, 'start', { left: 50, top: 296 }],
  ['stays inside the right edge', { left: 300, top: 100 }, 200, 'start', { left: 192 }],
  ['stays inside the left edge', { left: 20, top: 100 }, 200, 'end', { left: 8 }],
  ['shrinks to the larger side', { left: 50, top: 400 }, 900, 'start', { top: 8, maxHeight: 388 }],
] as const)('a popover %s', (_name, corner, height, align, expected) => {
  const anchor = { ...corner, width: 80, height: 30 };
  expect(placePopover(anchor, { width: 200, height }, view, align)).toMatchObject(expected);
});
