/*
 * Checks that addresses are read with and without names, brackets and quotes, and that a formatted
 * name survives being split again.
 */
import { expect, it } from 'vitest';
import { formatMailboxAddress, parseAddress, splitAddressField } from './addresses.ts';

it.each([
  ['"Doe, <Jane>" <jane@x.test> ', 'Doe, <Jane>', 'jane@x.test'],
  ['Juma Hassan<juma@x.test>', 'Juma Hassan', 'juma@x.test'],
  ["kids'club@x.test", '', "kids'club@x.test"],
  ['"Asha" asha@x.test', 'Asha', 'asha@x.test'],
  ['Undisclosed', 'Undisclosed', ''],
])('parses %s', (raw, name, email) => {
  expect(parseAddress(raw)).toEqual({ name, email });
});

it('splits a field outside quotes, and quotes a name that needs it', () => {
  // The line break becomes a space and the inner quotes go; the comma then forces quotes around
  // the whole name.
  const jane = formatMailboxAddress('Doe,\n"Jane"', 'jane@x.test');
  expect(splitAddressField(`${jane};, asha@x.test`)).toEqual(['"Doe, Jane" <jane@x.test>', 'asha@x.test']);
});
