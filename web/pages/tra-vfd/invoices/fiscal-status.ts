import { isWhollyCredited } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { type FiscalState, fiscalState, isFromEarlierBooks } from '#contract/accounting/fiscal-state.ts';
import { calendarDay, endOfMonth, lastSixMonths } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';

type Invoice = Partial<
  Pick<
    AccountingDocument,
    | 'documentType'
    | 'status'
    | 'totalAmount'
    | 'creditedAmount'
    | 'fiscalizationStatus'
    | 'fiscalReceiptNumber'
    | 'issueDate'
    | 'createdAt'
    | 'summedCount'
    | 'isImported'
  >
>;

/** One that was taken back whole needs no receipt. */
export function isFiscalInvoice(invoice: Invoice): boolean {
  const { documentType, status, fiscalizationStatus, fiscalReceiptNumber } = invoice;
  const isSold = status === 'paid' && !isWhollyCredited(invoice);
  return documentType === 'invoice' && (isSold || Boolean(fiscalizationStatus || fiscalReceiptNumber));
}

export const inState = (invoices: readonly Invoice[], ...states: FiscalState[]) =>
  invoices.filter((invoice) => states.includes(fiscalState(invoice)) && !isFromEarlierBooks(invoice));

/** How many they are. One may stand for others of its state and month. */
export const countOf = (invoices: readonly Invoice[]) => sumBy(invoices, ({ summedCount = 1 }) => summedCount);

/** 25.0%, or 0% when there are no invoices. */
export function complianceRate(invoices: readonly Invoice[]): string {
  const due = invoices.filter((invoice) => !isFromEarlierBooks(invoice));
  return due.length === 0 ? '0%' : `${((countOf(inState(due, 'submitted')) / countOf(due)) * 100).toFixed(1)}%`;
}

/** How many of the invoices had been issued by the end of each of those months. */
export function runningCounts(invoices: readonly Invoice[], today: string): number[] {
  const dated = invoices.map((invoice) => ({ invoice, day: calendarDay(invoice.issueDate || invoice.createdAt) }));
  return lastSixMonths(today)
    .map(endOfMonth)
    .map((monthEnd) => countOf(dated.flatMap(({ invoice, day }) => (day && day <= monthEnd ? [invoice] : []))));
}
