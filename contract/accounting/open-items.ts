import { inShillings, roundMoney, sumBy, toAmount } from '../money.ts';
import { isInForce } from './document-status.ts';
import type { AccountingDocument, DocumentType } from './document.ts';
import { heldMoney } from './held-money.ts';
import { isRefund } from './holding-accounts.ts';

export type LedgerSide = 'sales' | 'purchases';

/** The kinds that count in the books on each side. */
export const DOCUMENTS_OF: Record<LedgerSide, DocumentType[]> = {
  sales: ['invoice', 'credit_note'],
  purchases: ['bill', 'expense', 'vendor_credit'],
};
const OWING: Record<LedgerSide, DocumentType[]> = { sales: ['invoice'], purchases: ['bill', 'expense'] };
const CREDITS: Record<LedgerSide, DocumentType> = { sales: 'credit_note', purchases: 'vendor_credit' };

export interface OpenItem<Document> {
  document: Document;
  /** In shillings; negative where the company owes a customer, or a supplier owes the company. */
  amount: number;
}

/**
 * What each document leaves open on the customers' or the suppliers' account. A credit is open for what it leaves
 * beyond the debt, until that is used or refunded: 300 credited on a paid invoice is -300. So the items add up to the
 * account's balance, but for what was posted without a document. Deposits lie on an account of their own.
 */
export function openItems<Document extends AccountingDocument>(
  documents: readonly Document[],
  side: LedgerSide,
  restate: (document: Document, amount: number) => number = (document, amount) => inShillings(amount, document),
): OpenItem<Document>[] {
  const credits = heldMoney(documents).filter(({ holder }) => holder.documentType === CREDITS[side]);
  const heldOn = Map.groupBy(credits, ({ holder }) => holder.linkedDocumentId ?? '');

  function openOn(document: Document): number {
    const { totalAmount, paidAmount, outstandingAmount, invoiceId } = document;
    const overpaid = Math.max(toAmount(paidAmount) + toAmount(document.creditedAmount) - totalAmount, 0);
    const onCredits = sumBy(heldOn.get(invoiceId) ?? [], ({ held }) => held);
    return outstandingAmount - Math.max(overpaid - onCredits, 0);
  }

  const owing = documents.filter(
    (document) => isInForce(document) && OWING[side].includes(document.documentType) && !isRefund(document),
  );
  return [
    ...owing.map((document) => ({ document, amount: openOn(document) })),
    ...credits.map(({ holder, left }) => ({ document: holder, amount: -left })),
  ]
    .map(({ document, amount }) => ({ document, amount: roundMoney(restate(document, amount)) }))
    .filter(({ amount }) => amount !== 0);
}
