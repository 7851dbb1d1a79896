/*
 * Describes small chunks by their size, their imports and the views that load them, and checks
 * which ones `joinPieces` puts together.
 */
import { expect, test } from 'vitest';
import { joinPieces } from './join-pieces.ts';

const setOf = (names: string) => new Set(names.split(' ').filter(Boolean));

const chunk = (name: string, size: number, views: string, imports = '', others = '') => ({
  name,
  size,
  views: setOf(views),
  others: setOf(others),
  imports: setOf(imports),
});

/**
 * Each entry pairs a chunk with the one it is joined to.
 */
const joinsAmong = (...chunks: ReturnType<typeof chunk>[]) =>
  Object.fromEntries(joinPieces(chunks, (name) => (name === 'map' ? undefined : 'pieces')));

test('small pieces join while a request costs the views that share them more than the rest costs the others', () => {
  const [dates, money] = [chunk('dates', 900, 'sales stock'), chunk('money', 700, 'sales stock farm')];
  // Only `farm` pays for this join, with the 900 bytes of `dates`. Joining `sheet` would cost
  // `stock` 90,000.
  expect(joinsAmong(dates, money, chunk('sheet', 90_000, 'sales'))).toEqual({ money: 'dates' });
});

test('no view is made to load what a piece imports, and no two chunks import each other', () => {
  const map = chunk('map', 5000, 'farm');
  // With `plots` joined to `dates`, `stock` would have to load `map` too.
  expect(joinsAmong(chunk('plots', 500, 'farm', 'map'), chunk('dates', 500, 'farm stock'), map)).toEqual({});
  expect(
    joinsAmong(
      chunk('plots', 500, 'farm', 'map'),
      { ...map, imports: new Set(['dates']) },
      chunk('dates', 500, 'farm'),
    ),
  ).toEqual({});
});

test('a section that borrows from a main one is not made to load a large list', () => {
  const [rules, list] = [chunk('rules', 500, 'farm', '', 'trash log'), chunk('list', 40_000, 'farm')];
  expect(joinsAmong(rules, list)).toEqual({ list: 'rules' });
  // `trash` and `log` would load the list as well: 40,000 bytes are accepted, 400,000 are not.
  expect(joinsAmong(rules, { ...list, size: 400_000 })).toEqual({});
});
