import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { tradeOf } from '#contract/accounting/old-debts.ts';
import { DOCUMENTS_OF } from '#contract/accounting/open-items.ts';
import { inPeriodOrUndated, type Period } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { restate } from '#features/financial-data/restate.ts';

export const { sales: SALES, purchases: PURCHASES } = DOCUMENTS_OF;

export type AmountField =
  | 'subtotalAmount'
  | 'taxAmount'
  | 'totalAmount'
  | 'paidAmount'
  | 'creditedAmount'
  | 'outstandingAmount';

/** The documents of these kinds that count in the books: no drafts, nothing voided or cancelled, and no refunds. */
export function inForce(documents: AccountingDocument[], types: DocumentType[], period?: Period): AccountingDocument[] {
  return documents.filter(
    (document) =>
      types.includes(document.documentType) &&
      !isRefund(document) &&
      isInForce(document) &&
      document.status !== 'cancelled' &&
      inPeriodOrUndated(document.issueDate, period),
  );
}

/** Those that sell or buy, without what is only owed from earlier books. */
export const tradeIn = (...found: Parameters<typeof inForce>) => tradeOf(inForce(...found));

/** -1 for a credit, which takes back a sale or a purchase. */
export const signOf = ({ documentType }: AccountingDocument) =>
  documentType === 'credit_note' || documentType === 'vendor_credit' ? -1 : 1;

/** In shillings, at the document's own rate. */
export const amountOf = (document: AccountingDocument, field: AmountField) =>
  signOf(document) * restate(document, document[field]);

export const totalOf = (documents: AccountingDocument[], field: AmountField) =>
  sumBy(documents, (document) => amountOf(document, field));

/** Some may stand for several, with their sums. */
export const countOf = (documents: AccountingDocument[]) => sumBy(documents, ({ summedCount = 1 }) => summedCount);

/** The row for what the ledger holds beyond the documents of a report. */
export const withoutDocument = () =>
  lang('Without a document (tills, journals)', 'Bila hati (mauzo ya kaunta, jarida)');
