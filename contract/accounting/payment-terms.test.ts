import { expect, test } from 'vitest';
import { dueDateFor } from './payment-terms.ts';

test.each([
  ['Due on Receipt', '2024-01-31'],
  ['Net 30', '2024-03-01'],
  ['45', '2024-03-16'],
  ['End of month', undefined],
])('an invoice of 31 January 2024 under "%s" is due on %s', (terms, dueDate) => {
  expect(dueDateFor('2024-01-31', terms)).toBe(dueDate);
});
