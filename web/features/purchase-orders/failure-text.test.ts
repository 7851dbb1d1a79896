/*
 * Pins which part of a failed reply `procErrText` puts into words: the message first, then the
 * code, then the status, with the network and unknown cases apart.
 */
import { expect, test } from 'vitest';
import { procErrText } from './failure-text.ts';

test.each([
  [409, { error: 'over_receipt', message: 'Too many.' }, 'Too many. (over_receipt)'],
  [409, { error: 'Too many.', message: 'Too many.' }, 'Too many.'],
  [409, { error: 'over_receipt' }, 'Over receipt (over_receipt)'],
  [502, { error: 'unreadable_response' }, 'Request failed with status 502'],
  [0, { error: 'network_error' }, 'Network error'],
  [0, {}, 'Unknown error'],
])('a %i reply with %j reads "%s"', (status, data, sentence) => {
  expect(procErrText({ ok: false, status, data })).toBe(sentence);
});
