import type { AccountingDocument } from './document.ts';

const STATES = ['submitted', 'prepared', 'failed'] as const;

/** Where an invoice's receipt stands. */
export type FiscalState = (typeof STATES)[number] | 'not_prepared';

type Fiscal = Partial<Pick<AccountingDocument, 'fiscalizationStatus' | 'fiscalReceiptNumber' | 'isImported'>>;

export function fiscalState({ fiscalizationStatus, fiscalReceiptNumber }: Omit<Fiscal, 'isImported'>): FiscalState {
  const stated = fiscalizationStatus || (fiscalReceiptNumber && 'submitted');
  return STATES.find((state) => state === stated) ?? 'not_prepared';
}

/** It had its receipt there, so it lacks none here. */
export const isFromEarlierBooks = (invoice: Fiscal): boolean =>
  Boolean(invoice.isImported) && fiscalState(invoice) === 'not_prepared';
