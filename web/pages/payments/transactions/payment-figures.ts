/*
 * Adds up the payment sums that the home page and the transaction list both show, so the two
 * agree.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { startOfMonth, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import type { ListedCheckout } from '#contract/payments/checkout-requests.ts';
import type { CollectedSum } from '#contract/payments/collection.ts';
import { restate } from '#features/financial-data/restate.ts';

/** In shillings. A declined payment brought nothing. */
export const collected = (row: CollectedSum) => (row.status === 'completed' ? restate(row, row.amount) : 0);

export function collectedThisMonth(rows: readonly CollectedSum[]): number {
  // Dates are compared by the first day of their month: 17 May and 30 May both become 1 May, while
  // the same month of another year doesn't match.
  const month = startOfMonth(today());
  return sumBy(rows, (row) => (startOfMonth(row.date) === month ? collected(row) : 0));
}

export const collectedToday = (rows: readonly CollectedSum[]) =>
  sumBy(rows, (row) => (row.date === today() ? collected(row) : 0));

/**
 * A link without a status counts as pending. Amounts are added as they stand, without restate.
 */
export const awaitedOnLinks = (links: readonly ListedCheckout[]) =>
  sumBy(links, ({ status = 'pending', amount }) => (status === 'pending' ? amount : 0));

export const owedOnInvoices = (invoices: readonly AccountingDocument[]) =>
  sumBy(invoices, (invoice) => restate(invoice, invoice.outstandingAmount));
