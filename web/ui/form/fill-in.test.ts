/*
 * Runs `createFillIn` through picks in a row: what a pick filled in goes with the next, while
 * typed text yields only to a non-empty value under `overTyped`.
 */
import { expect, test } from 'vitest';
import { createFillIn } from './fill-in.ts';

test.each([
  [{}, '', ['0754', ''], ''],
  [{}, '0713', ['0754', ''], '0713'],
  [{ overTyped: true }, '0713', ['0754', ''], ''],
  [{ overTyped: true }, '0713', ['', ''], '0713'],
  [{ filled: '0713' }, '0713', ['0754'], '0754'],
])('with %o and "%s" in the box, picking %j leaves "%s"', (options, typed, picked, left) => {
  const field = { value: typed };
  const fillIn = createFillIn<string>(options);
  for (const value of picked) fillIn(field, value);
  expect(field.value).toBe(left);
});
