import type { AccountingDocument, DocumentStatus, DocumentType } from './document.ts';

/** The kinds on which money is owed, with the status that each has while nothing is paid. */
const UNPAID_STATUS: Partial<Record<DocumentType, DocumentStatus>> = {
  invoice: 'sent',
  bill: 'received',
  expense: 'approved',
};

export function isPayable(type: DocumentType): boolean {
  return type in UNPAID_STATUS;
}

export function isQuotation(type: DocumentType): boolean {
  return type === 'estimate' || type === 'quotation';
}

/** Drafts, voided documents and those in the Trash stand outside the books. */
export function isInForce(document: Pick<AccountingDocument, 'status' | 'deletedAt'>): boolean {
  return document.status !== 'draft' && document.status !== 'voided' && !document.deletedAt;
}

type Settlement = Pick<AccountingDocument, 'documentType' | 'status' | 'outstandingAmount' | 'dueDate' | 'payments'>;

/** An issued invoice, bill or expense takes its status from what is left to pay and the due date. */
export function currentStatus(document: Settlement, today: string): DocumentStatus {
  const unpaid = UNPAID_STATUS[document.documentType];
  if (!unpaid || document.status === 'draft' || document.status === 'voided') return document.status;
  if (document.outstandingAmount <= 0) return 'paid';
  // A credit note or withheld tax makes the debt smaller, but pays none of it.
  if (document.payments.some(({ amount }) => amount > 0)) return 'partially_paid';
  const late = document.documentType !== 'expense' && !!document.dueDate && document.dueDate < today;
  return late ? 'overdue' : unpaid;
}

/** Credits took back all of an invoice or a bill. Its stored status is then "paid", though nobody may have paid it. */
export function isWhollyCredited({
  documentType = 'invoice',
  totalAmount = 0,
  creditedAmount = 0,
}: Partial<Pick<AccountingDocument, 'documentType' | 'totalAmount' | 'creditedAmount'>>): boolean {
  return isPayable(documentType) && creditedAmount > 0 && creditedAmount >= totalAmount;
}

type Spent = Partial<Pick<AccountingDocument, 'documentType' | 'totalAmount' | 'paidAmount' | 'isSettled'>>;

/** Nothing is left of a credit to be used or given back. */
export function isSpent({ documentType, totalAmount = 0, paidAmount = 0, isSettled = false }: Spent): boolean {
  const isCredit = documentType === 'credit_note' || documentType === 'vendor_credit';
  return isCredit && (isSettled || paidAmount >= totalAmount);
}

/** The status that people read. */
export function shownStatus<Status extends string>(
  document: { status: Status } & Parameters<typeof isWhollyCredited>[0] & Spent,
): Status | 'credited' | 'settled' {
  if (document.status === 'paid' && isWhollyCredited(document)) return 'credited';
  return document.status === 'issued' && isSpent(document) ? 'settled' : document.status;
}

/** Whether its day has passed while something is still owed, though a part may have been paid. */
export function isLate(
  { documentType, status, dueDate }: Pick<AccountingDocument, 'documentType' | 'status' | 'dueDate'>,
  today: string,
): boolean {
  const hasDay = documentType !== 'expense' && !!dueDate && dueDate < today;
  return status === 'overdue' || (status === 'partially_paid' && hasDay);
}

/** Without a filter a list shows everything that is not voided. */
export function matchesStatusFilter(status: string | undefined, filter: string): boolean {
  const lowered = (status ?? '').toLowerCase();
  return filter === '' ? lowered !== 'voided' : lowered === filter;
}
