import type { AccountingDocument } from './document.ts';

const STATES = ['submitted', 'prepared', 'failed'] as const;

/** Where an invoice's receipt stands. */
export type FiscalState = (typeof STATES)[number] | 'not_prepared';

export function fiscalState({
  fiscalizationStatus,
  fiscalReceiptNumber,
}: Partial<Pick<AccountingDocument, 'fiscalizationStatus' | 'fiscalReceiptNumber'>>): FiscalState {
  const stated = fiscalizationStatus || (fiscalReceiptNumber && 'submitted');
  return STATES.find((state) => state === stated) ?? 'not_prepared';
}
