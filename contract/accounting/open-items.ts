import { inShillings, roundMoney, toAmount } from '../money.ts';
import { isInForce } from './document-status.ts';
import type { AccountingDocument, DocumentType } from './document.ts';

export type LedgerSide = 'sales' | 'purchases';

const OWING: Record<LedgerSide, DocumentType[]> = { sales: ['invoice'], purchases: ['bill', 'expense'] };
const CREDIT_OF: Partial<Record<DocumentType, DocumentType>> = { credit_note: 'invoice', vendor_credit: 'bill' };
const CREDITS: Record<LedgerSide, DocumentType> = { sales: 'credit_note', purchases: 'vendor_credit' };

export interface OpenItem<Document> {
  document: Document;
  /** In shillings; negative where the company owes a customer, or a supplier owes the company. */
  amount: number;
}

/**
 * What each document leaves open on the customers' or the suppliers' account. A credit counts by itself unless
 * its invoice took it off, and what it took off beyond the debt stays open: 300 credited on a paid invoice is -300.
 * So the items add up to the account's balance, but for what was posted without a document.
 */
export function openItems<Document extends AccountingDocument>(
  documents: readonly Document[],
  side: LedgerSide,
  restate: (document: Document, amount: number) => number = (document, amount) => inShillings(amount, document),
): OpenItem<Document>[] {
  const counted = new Map(documents.filter(isInForce).map((document) => [document.invoiceId, document]));

  function openOn(document: Document): number {
    const { documentType, totalAmount, paidAmount, outstandingAmount, linkedDocumentId = '' } = document;
    if (OWING[side].includes(documentType)) {
      const overpaid = Math.max(toAmount(paidAmount) + toAmount(document.creditedAmount) - totalAmount, 0);
      return outstandingAmount - overpaid;
    }
    const isUsed = counted.get(linkedDocumentId)?.documentType === CREDIT_OF[documentType];
    return documentType === CREDITS[side] && !isUsed ? -totalAmount : 0;
  }

  return [...counted.values()]
    .map((document) => ({ document, amount: roundMoney(restate(document, openOn(document))) }))
    .filter(({ amount }) => amount !== 0);
}
