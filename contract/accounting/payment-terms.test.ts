/*
 * Checks the due date that payment terms give, and when a paper leaves its terms out.
 */
import { expect, test } from 'vitest';
import { dueDateFor, printedTerms } from './payment-terms.ts';

// February 2024 has 29 days, so 30 days after 31 January is 1 March.
test.each([
  ['Due on Receipt', '2024-01-31'],
  ['Net 30', '2024-03-01'],
  ['45', '2024-03-16'],
  ['End of month', undefined],
])('an invoice of 31 January 2024 under "%s" is due on %s', (terms, dueDate) => {
  expect(dueDateFor('2024-01-31', terms)).toBe(dueDate);
});

// "End of month" names no number of days, so nothing contradicts the due date and the wording
// stays.
test.each([
  ['Due on receipt', '2024-01-31', 'Due on receipt'],
  ['Due on receipt', '2024-02-07', ''],
  ['Custom', '2024-02-07', ''],
  ['End of month', '2024-02-29', 'End of month'],
])('under "%s", a paper that is due on %s says "%s"', (paymentTerms, dueDate, said) => {
  expect(printedTerms({ issueDate: '2024-01-31', dueDate, paymentTerms })).toBe(said);
});
