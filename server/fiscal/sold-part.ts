import { isInForce } from '#contract/accounting/document-status.ts';
import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { restatedFor } from '#contract/accounting/held-money.ts';
import { withoutOldDebts, withVatApart } from '#contract/accounting/old-debts.ts';
import { soldLines } from '#contract/accounting/sold-lines.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';

/**
 * What is left of an invoice after its credit notes, in its own currency. An old debt beside it had its receipt in the earlier
 * books; one that stands alone is taken for a sale, since only a person files it.
 */
export function soldPart(context: TenantContext, invoice: AccountingDocument) {
  const [sale] = withoutOldDebts([invoice]);
  const trade = sale ?? withVatApart(invoice);
  const { lines, totalAmount, taxAmount, creditedAmount, invoiceId } = trade;
  if (!creditedAmount) return { lines, totalAmount, taxAmount };
  const linked = documents.list(context, { linkedDocumentId: invoiceId });
  const notes = linked.filter((one) => one.documentType === 'credit_note' && isInForce(one));
  const credits = sale ? withoutOldDebts(notes) : notes.map(withVatApart);
  const sold = soldLines(trade, credits);
  const credited = sumBy(credits, (credit) => restatedFor(trade, credit.totalAmount, credit));
  return {
    lines: sold,
    totalAmount: roundMoney(totalAmount - credited),
    taxAmount: documentTotals(sold).taxAmount,
  };
}
