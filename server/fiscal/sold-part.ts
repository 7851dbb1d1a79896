import { isInForce } from '#contract/accounting/document-status.ts';
import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { soldLines } from '#contract/accounting/sold-lines.ts';
import { roundMoney } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';

/** What is left of an invoice after its credit notes, in its own currency. */
export function soldPart(context: TenantContext, invoice: AccountingDocument) {
  const { lines, totalAmount, taxAmount, creditedAmount, invoiceId } = invoice;
  if (!creditedAmount) return { lines, totalAmount, taxAmount };
  const linked = documents.list(context, { linkedDocumentId: invoiceId });
  const notes = linked.filter((one) => one.documentType === 'credit_note' && isInForce(one));
  const sold = soldLines(invoice, notes);
  return {
    lines: sold,
    totalAmount: roundMoney(totalAmount - creditedAmount),
    taxAmount: documentTotals(sold).taxAmount,
  };
}
