import { ACCOUNT } from '../ledger/account-codes.ts';
import type { AccountingDocument, DocumentPayment, DocumentType } from './document.ts';
import { sourceAccountCode } from './payment-source.ts';

/**
 * Money that a customer paid before an invoice, or that a credit leaves beyond the debt, is held until it is used on
 * an invoice or refunded. These documents hold it, on these accounts: Customer Deposits, Accounts Receivable and, for
 * what a supplier owes the company, Accounts Payable.
 */
const HOLDING_ACCOUNTS = {
  customer_advance: ACCOUNT.customerDeposits,
  credit_note: ACCOUNT.receivables,
  vendor_credit: ACCOUNT.payables,
} as const;

export type HolderType = keyof typeof HOLDING_ACCOUNTS;

export function holdingAccount(documentType: DocumentType): string | undefined {
  return Object.hasOwn(HOLDING_ACCOUNTS, documentType) ? HOLDING_ACCOUNTS[documentType as HolderType] : undefined;
}

/** The kind of document that holds money on this account. */
export function holderOn(accountCode: string | undefined): HolderType | undefined {
  const types: HolderType[] = ['customer_advance', 'credit_note', 'vendor_credit'];
  return types.find((type) => HOLDING_ACCOUNTS[type] === accountCode);
}

export type PaidFrom = Partial<Pick<DocumentPayment, 'accountCode' | 'paymentMethod'>>;

export const accountOf = ({ accountCode, paymentMethod = '' }: PaidFrom) =>
  accountCode || sourceAccountCode(paymentMethod);

/** Taken from what was held: no cash moved, and nobody received it a second time. */
export function isFromHeld(payment: PaidFrom): boolean {
  return holderOn(accountOf(payment)) !== undefined;
}

export type Refund = Partial<
  Pick<AccountingDocument, 'documentType' | 'linkedDocumentId' | 'accountCode' | 'paymentMethod'>
> & { lines?: readonly { accountCode?: string | undefined }[] | undefined };

/** An expense that gives held money back is no cost. It names the advance or credit, and one side is its account. */
export function isRefund({ documentType, linkedDocumentId, accountCode, paymentMethod, lines }: Refund): boolean {
  if (documentType !== 'expense' || !linkedDocumentId) return false;
  return isFromHeld({ accountCode: lines?.[0]?.accountCode || accountCode }) || isFromHeld({ paymentMethod });
}
