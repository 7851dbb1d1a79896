import type { AccountingDocument, DocumentLine } from '#contract/accounting/document.ts';
import { BASE_CURRENCY } from '#contract/money.ts';

/** Stands for the lines of several documents. */
export const NO_LINE: DocumentLine = {
  description: '',
  itemName: '',
  quantity: 0,
  unitPrice: 0,
  taxRate: 0,
  lineSubtotal: 0,
  lineTotal: 0,
};

/** Stands for several documents. What they do not share is empty. */
export const sumDocument = (
  shared: Partial<AccountingDocument> & Pick<AccountingDocument, 'documentType'>,
  place: number,
): AccountingDocument => ({
  status: 'paid',
  customerId: '',
  customerName: '',
  issueDate: '',
  createdAt: '',
  currencyCode: BASE_CURRENCY,
  exchangeRate: 1,
  subtotalAmount: 0,
  taxAmount: 0,
  totalAmount: 0,
  paidAmount: 0,
  creditedAmount: 0,
  outstandingAmount: 0,
  lines: [],
  payments: [],
  ...shared,
  invoiceId: `sum-${place}`,
  referenceNumber: '',
});
