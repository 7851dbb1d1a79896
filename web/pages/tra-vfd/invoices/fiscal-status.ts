import type { AccountingDocument } from '#contract/accounting/document.ts';
import { calendarDay, endOfMonth, lastSixMonths } from '#contract/calendar-day.ts';

type Invoice = Partial<
  Pick<
    AccountingDocument,
    'documentType' | 'status' | 'fiscalizationStatus' | 'fiscalReceiptNumber' | 'issueDate' | 'createdAt'
  >
>;

const STATES = ['submitted', 'prepared', 'failed'] as const;

export type FiscalState = (typeof STATES)[number] | 'not_prepared';

export function isFiscalInvoice({ documentType, status, fiscalizationStatus, fiscalReceiptNumber }: Invoice): boolean {
  return documentType === 'invoice' && (status === 'paid' || Boolean(fiscalizationStatus || fiscalReceiptNumber));
}

export function fiscalState({ fiscalizationStatus, fiscalReceiptNumber }: Invoice): FiscalState {
  const stated = fiscalizationStatus || (fiscalReceiptNumber && 'submitted');
  return STATES.find((state) => state === stated) ?? 'not_prepared';
}

export const inState = (invoices: readonly Invoice[], ...states: FiscalState[]) =>
  invoices.filter((invoice) => states.includes(fiscalState(invoice)));

/** 25.0%, or 0% when there are no invoices. */
export function complianceRate(invoices: readonly Invoice[]): string {
  return invoices.length === 0
    ? '0%'
    : `${((inState(invoices, 'submitted').length / invoices.length) * 100).toFixed(1)}%`;
}

/** How many of the invoices had been issued by the end of each of those months. */
export function runningCounts(invoices: readonly Invoice[], today: string): number[] {
  const days = invoices.map(({ issueDate, createdAt }) => calendarDay(issueDate || createdAt)).filter(Boolean);
  return lastSixMonths(today)
    .map(endOfMonth)
    .map((monthEnd) => days.filter((day) => day <= monthEnd).length);
}
