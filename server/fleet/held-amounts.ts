import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { payFromAdvances } from '#server/accounting/documents/payments.ts';
import type { TenantContext } from '#server/platform/context.ts';

/** Tells of each row how much its advance still holds for the customer. */
export function withHeldAmount<Row extends { advanceId?: string | undefined }>(
  context: TenantContext,
  rows: Row[],
): Row[] {
  return rows.map((row) =>
    row.advanceId ? { ...row, heldAmount: documents.find(context, row.advanceId)?.outstandingAmount ?? 0 } : row,
  );
}

/** Pays an invoice from the money that came before it, or that it didn't need then. */
export function payFromHeld(
  context: TenantContext,
  invoice: AccountingDocument,
  rows: readonly { advanceId?: string | undefined }[],
): void {
  const held = rows
    .flatMap(({ advanceId }) => documents.find(context, advanceId) ?? [])
    .filter((advance) => isInForce(advance) && advance.outstandingAmount > 0);
  if (held.length > 0 && invoice.outstandingAmount > 0) payFromAdvances(context, invoice, held);
}
