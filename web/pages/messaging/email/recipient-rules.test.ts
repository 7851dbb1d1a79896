/*
 * Runs text through parsing and merging together, starting from an empty list, because unwrapping
 * addresses, dropping blank pieces and joining duplicates happen in the merge and not in the
 * parser.
 */
import { expect, test } from 'vitest';
import { parseRecipients, withRecipients } from './recipient-rules.ts';

test.each([
  [
    '"Asha M" <asha@a.tz>; Juma <juma@b.tz>',
    [
      { email: 'asha@a.tz', name: 'Asha M' },
      { email: 'juma@b.tz', name: 'Juma' },
    ],
  ],
  ['"<asha@a.tz>",\n\t, ', [{ email: 'asha@a.tz' }]],
  ['asha@a.tz juma@b.tz', [{ email: 'asha@a.tz juma@b.tz' }]],
  ['Asha@A.tz, Asha <asha@a.tz>, Other <ASHA@a.tz>', [{ email: 'Asha@A.tz', name: 'Asha' }]],
])('%j is taken in', (text, recipients) => {
  expect(withRecipients([], parseRecipients(text))).toEqual(recipients);
});
