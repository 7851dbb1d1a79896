import { expect, test } from 'vitest';
import { outlineOf, type Shape } from './icon-outline.ts';

test('draws any icon as one path', () => {
  const cases: [Shape[], string][] = [
    [[['circle', { cx: '12', cy: '7', r: '4' }]], 'M8 7a4 4 0 1 0 8 0a4 4 0 1 0 -8 0z'],
    [[['rect', { x: '3', y: '4', width: '18', height: '6' }]], 'M3 4h18v6h-18v-6z'],
    [
      [['rect', { x: '3', y: '4', width: '18', height: '6', rx: '2' }]],
      'M5 4h14a2 2 0 0 1 2 2v2a2 2 0 0 1 -2 2h-14a2 2 0 0 1 -2 -2v-2a2 2 0 0 1 2 -2z',
    ],
    [[['line', { x1: '1', y1: '2', x2: '3', y2: '4' }]], 'M1 2L3 4'],
    // A start that counts from where the last path ended would move the second arrow, and bend its first stroke.
    [
      [
        ['path', { d: 'm6 9 6 6 6-6' }],
        ['path', { d: 'm.5.5h4' }],
      ],
      'M6 9l6 6 6-6M.5 .5h4',
    ],
  ];
  for (const [shapes, outline] of cases) expect(outlineOf(shapes)).toBe(outline);
});
