/*
 * Checks that rulesOf drops blank and unusable entries, and that formOf's output leads back to the
 * same rules.
 */
import { expect, test } from 'vitest';
import { formOf, rulesOf } from './rule-form.ts';

test('only what is really set becomes a condition, and it survives reopening', () => {
  const typed = { nameStartsWith: ' ', tagsAny: 'vip, ,new ', minWords: '3.7', maxWords: '0', minWordLength: 'x' };
  const rules = rulesOf({ typed, flags: ['hasPhone'] });
  expect(rules).toEqual({ tagsAny: ['vip', 'new'], minWords: 3, hasPhone: true });
  // A flag stored as false comes back unticked, so it vanishes.
  expect(rulesOf(formOf({ ...rules, noEmail: false }))).toEqual(rules);
});
