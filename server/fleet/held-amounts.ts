import { documents } from '#server/accounting/documents/document-store.ts';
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
