/*
 * Pins the chart helpers to exact labels, ticks and path strings, so a change in rounding or step
 * choice fails here.
 */
import { expect, test } from 'vitest';
import { axisTicks, formatShort } from './chart-scale.ts';
import { areaPath, sparkPoints } from './smooth-path.ts';

test.each([
  [2_500_000, '2.5M'],
  [25_000_000, '25M'],
  [-1500, '-2K'],
  [999, '999'],
  [1.2e12, '1.2T'],
])('%d is written %s', (value, text) => {
  expect(formatShort(value)).toBe(text);
});

// For 3 and 17 the axis covers 0 to 17: a quarter of that, 4.25, rounds up to a step of 5, and the
// top tick to 20.
test.each([
  [
    [0, 0],
    [0, 1],
  ],
  [
    [3, 17],
    [0, 5, 10, 15, 20],
  ],
  [
    [-120, 260],
    [-200, -100, 0, 100, 200, 300],
  ],
  [[1800], [0, 1000, 2000]],
])('the axis of %j is %j', (values, ticks) => {
  expect(axisTicks(values)).toEqual(ticks);
});

test('a sparkline spans its box, and a flat or short series has none', () => {
  expect(areaPath(sparkPoints([0, 10]), 36)).toBe('M2.0,34.0 C100.0,34.0 100.0,2.0 198.0,2.0 L198.0,36 L2.0,36 Z');
  expect([[], [4], [5, 5, 5]].flatMap(sparkPoints)).toEqual([]);
});
