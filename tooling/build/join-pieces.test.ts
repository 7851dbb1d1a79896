import { expect, test } from 'vitest';
import { joinPieces } from './join-pieces.ts';

const chunk = (name: string, size: number, views: string, imports = '') => ({
  name,
  size,
  views: new Set(views.split(' ')),
  imports: new Set(imports.split(' ').filter(Boolean)),
});

const joinsAmong = (...chunks: ReturnType<typeof chunk>[]) =>
  Object.fromEntries(joinPieces(chunks, (name) => (name === 'map' ? undefined : 'pieces')));

test('small pieces join while a request costs the views that share them more than the rest costs the others', () => {
  const [dates, money] = [chunk('dates', 900, 'sales stock'), chunk('money', 700, 'sales stock farm')];
  expect(joinsAmong(dates, money, chunk('sheet', 90_000, 'sales'))).toEqual({ money: 'dates' });
});

test('no view is made to load what a piece imports, and no two chunks import each other', () => {
  const map = chunk('map', 5000, 'farm');
  expect(joinsAmong(chunk('plots', 500, 'farm', 'map'), chunk('dates', 500, 'farm stock'), map)).toEqual({});
  expect(
    joinsAmong(
      chunk('plots', 500, 'farm', 'map'),
      { ...map, imports: new Set(['dates']) },
      chunk('dates', 500, 'farm'),
    ),
  ).toEqual({});
});
