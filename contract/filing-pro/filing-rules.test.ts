/*
 * Tables of examples pin down the filing rules: the period a return covers, the details found in
 * free text, stored phone numbers and website domains. Each row holds the input and the expected
 * result.
 */
import { expect, test } from 'vitest';
import { noticePhone } from '../phone-number.ts';
import { websiteDomain } from './business-document.ts';
import { extractDetails } from './detail-fields.ts';
import { periodOfFiling } from './filing.ts';

// For the quarterly row, February is one month into its quarter, so the running quarter starts on
// 1 January and the one before on 1 October. Midnight then in East Africa is 21:00 UTC on 30
// September.
test.each([
  ['annual', '2026-04-30', '2025-01-01T00:00:00.000Z', '2025-12-31T23:59:59.999Z'],
  ['quarterly', '2026-02-20', '2025-09-30T21:00:00.000Z', '2025-12-31T20:59:59.999Z'],
  ['monthly', '2026-12-20', '2026-10-31T21:00:00.000Z', '2026-11-30T20:59:59.999Z'],
  ['monthly', '2026-03-31', '2026-01-31T21:00:00.000Z', '2026-02-28T20:59:59.999Z'],
])('what is due on a %s return by %s is for the period before', (type, day, start, end) => {
  expect(periodOfFiling(type, day)).toMatchObject({ start, end });
});

test.each([
  ['over 12 months', 'loanAmount', undefined],
  ['about 1.5m', 'loanAmount', '1500000'],
  ['1,500 million', 'loanAmount', '1500000000'],
  ['the board agreed', 'bankName', undefined],
  ['crdb or NMB', 'bankName', 'CRDB Bank'],
  ['to the branch manager, branch: Kariakoo.', 'bankBranch', 'Kariakoo'],
  ['a savings account, not a current account', 'accountType', 'Savings Account'],
])('"%s" gives %s %s', (text, key, value) => {
  expect(extractDetails(text)[key]).toBe(value);
});

// An empty string means refused: `012345678` has only eight digits after its zero, and
// `254712345678` has another country code.
test.each([
  ['0712 345 678', '255712345678'],
  ['812345678', '255812345678'],
  ['+255 0712-345-678', '255712345678'],
  ['00255712345678', '255712345678'],
  ['012345678', ''],
  ['254712345678', ''],
])('the phone %s is stored as "%s"', (typed, stored) => {
  expect(noticePhone(typed)).toBe(stored);
});

test.each([
  ['HTTPS://www.Kili.co.tz/about', 'kili.co.tz'],
  ['me@kili.co.tz', ''],
  ['localhost', ''],
  [null, ''],
])('the domain of %s is "%s"', (website, domain) => {
  expect(websiteDomain(website)).toBe(domain);
});
