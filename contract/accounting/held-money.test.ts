/*
 * Checks how `heldMoney` shares one invoice's debt and its withheld tax among the credit notes
 * linked to it, whose `createdAt` decides their order.
 */
import { expect, test } from 'vitest';
import { heldMoney } from './held-money.ts';
import { documentFrom, type ServedDocument } from './served-document.ts';

const invoice = (more: ServedDocument) =>
  documentFrom({ id: 'sold', documentType: 'invoice', status: 'sent', totalAmount: 1000, ...more });
const credit = (id: string, totalAmount: number, createdAt: string) =>
  invoice({ id, documentType: 'credit_note', linkedDocumentId: 'sold', totalAmount, createdAt });

const first = credit('first', 600, '2026-01-20T08:00:00Z');
const second = credit('second', 400, '2026-01-21T08:00:00Z');

test.each([
  ['oldest first', [first, second]],
  ['newest first', [second, first]],
])('listed %s, the older credit takes off the debt, and the newer one holds the rest', (_name, credits) => {
  // 1,000 less 300 paid leaves a debt of 700: the first credit uses 600 of it and the second the
  // last 100, so 300 of its 400 remains.
  const sold = invoice({ paidAmount: 300, payments: [{ amount: 300 }] });
  const held = new Map(heldMoney([sold, ...credits]).map(({ holder, left }) => [holder, left]));
  expect([held.get(first), held.get(second)]).toEqual([0, 300]);
});

test('withheld tax with which one credit has paid is no longer there for the next', () => {
  const sold = invoice({ paidAmount: 1000, payments: [{ amount: 950, withholdingTaxAmount: 50 }] });
  // `advanceId` ties this payment to the first credit, so its `taxAmount` uses up the 50 withheld
  // on the sale, and `asTax` is 0 for the second.
  const paid = { amount: 600, taxAmount: 50, advanceId: 'first', accountCode: '1200' };
  const next = invoice({ id: 'next', totalAmount: 600, paidAmount: 600, payments: [paid] });
  const rest = heldMoney([sold, first, second, next]).find(({ holder }) => holder === second);
  expect(rest).toMatchObject({ left: 400, inCash: 400, asTax: 0 });
});
