/*
 * The table pins that case, spacing and apostrophe style do not separate two names, while one more
 * letter or apostrophe does.
 */
import { expect, test } from 'vitest';
import { isSameName } from './name-key.ts';

test.each([
  [' Asha  NG’OMBE ', "Asha Ng'ombe", true],
  ['Asha Juma', 'Asha Jumaa', false],
  ["Pipe 6'", 'Pipe 6', false],
])('"%s" and "%s" are one name: %s', (typed, known, isOne) => {
  expect(isSameName(typed, known)).toBe(isOne);
});
