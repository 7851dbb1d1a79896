/*
 * Marks listed documents whose filed receipt differs from what the document now says. `tells`,
 * registered through `shareDocuments`, looks up in one query the submitted totals of the documents
 * that carry a fiscal receipt number, and compares each in shillings. Where the two differ by a
 * shilling or more, the document is copied with `filedAs`, worked out from the stored payload of
 * its receipt.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { otherTaxOf } from '#contract/accounting/other-tax.ts';
import { inShillings, roundMoney } from '#contract/money.ts';
import { shareDocuments } from '#server/accounting/documents/shared-documents.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { isReceipt, receiptFields } from './receipt-index.ts';
import { receipts } from './receipts.ts';

/** What was filed for each of the invoices, by the invoice's id. */
function filedTotals({ db, tenantId }: MemberContext, invoiceIds: string[]): Map<string, number> {
  const { total, status } = receiptFields('receipt.');
  const found = db.all<{ invoiceId: string; total: number | null }>(
    `SELECT json_extract(receipt.data, '$.invoiceId') AS invoiceId, ${total} AS total FROM records AS receipt
     WHERE ${isReceipt('receipt.')} AND receipt.tenant_id = ? AND receipt.trashed = 0 AND ${status} = 'submitted'
       AND json_extract(receipt.data, '$.invoiceId') IN (SELECT value FROM json_each(?))`,
    tenantId,
    JSON.stringify(invoiceIds),
  );
  // A receipt without a stored total becomes 0, which `tells` treats like having no receipt at
  // all, so the document is passed on as it is.
  return new Map(found.map(({ invoiceId, total: filed }) => [invoiceId, filed ?? 0]));
}

function filedAs(context: MemberContext, { invoiceId, otherTaxRates }: AccountingDocument) {
  const { lines = [], totals = {} } = receipts.findBy(context, { invoiceId })?.requestPayload ?? {};
  const { totalTaxInclusive = 0, totalTaxExclusive = totalTaxInclusive } = totals;
  const priced = lines.map((line) => ({ ...line, lineSubtotal: line.quantity * line.unitPrice }));
  const otherTax = otherTaxOf({ lines: priced }, otherTaxRates);
  // VAT is what remains of the tax once other taxes are off: 3186 with tax, less 2700 without,
  // less 0 of other tax, gives 486.
  return { totalAmount: totalTaxInclusive, vatAmount: roundMoney(totalTaxInclusive - totalTaxExclusive - otherTax) };
}

shareDocuments({
  tells(context, listed) {
    const filed = listed.filter(({ fiscalReceiptNumber }) => fiscalReceiptNumber);
    if (filed.length === 0) return listed;
    const totals = filedTotals(
      context,
      filed.map(({ invoiceId }) => invoiceId),
    );
    return listed.map((document) => {
      const total = totals.get(document.invoiceId);
      const isSame = !total || Math.abs(total - inShillings(document.totalAmount, document)) < 1;
      return isSame ? document : { ...document, filedAs: filedAs(context, document) };
    });
  },
});
