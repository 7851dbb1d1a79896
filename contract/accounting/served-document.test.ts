/*
 * Checks that `documentFrom` turns stored records, with odd statuses, older field names and gaps,
 * into complete documents.
 */
import { expect, test } from 'vitest';
import { documentFrom } from './served-document.ts';

test.each([
  ['VOID', 'voided'],
  [null, 'draft'],
])('a status stored as %j is read as %s', (stored, status) => {
  // Widened to `object`, so that a status which the type forbids, such as null, can be passed in.
  const served: object = { status: stored };
  expect(documentFrom(served).status).toBe(status);
});

test('an older document is read under its older names, and what it lacks is worked out', () => {
  const served = {
    id: 'doc-1',
    invoiceNumber: 'INV-7',
    terms: 'Net 30',
    validUntil: '2026-02-19',
    createdAt: '2026-01-20T08:00:00Z',
    totalAmount: 300,
    paidAmount: 100,
    creditedAmount: 50,
    lines: [{ itemId: 'item-1', itemName: 'Cement', quantity: 3, unitPrice: 100, unitLabel: 'bag' }],
    payments: [{ paidAmount: 100 }],
  };
  // The issue day is the first ten characters of `createdAt`. The line's 300 is 3 at 100, and 150
  // is left open: 300 less 100 paid and 50 credited.
  expect(documentFrom(served)).toMatchObject({
    invoiceId: 'doc-1',
    referenceNumber: 'INV-7',
    status: 'draft',
    issueDate: '2026-01-20',
    dueDate: '2026-02-19',
    termsAndConditions: 'Net 30',
    currencyCode: 'TZS',
    exchangeRate: 1,
    outstandingAmount: 150,
    lines: [{ productId: 'item-1', description: 'Cement', unitOfMeasure: 'bag', taxRate: 0, lineTotal: 300 }],
    payments: [{ amount: 100, withholdingTaxAmount: 0 }],
  });
});
