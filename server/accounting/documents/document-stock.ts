import { isDeepStrictEqual } from 'node:util';
import { isInForce, isQuotation } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { stockedParts } from '#server/stock/items.ts';
import { issueStock, receiveStock, requireSellable } from '#server/stock/move-stock.ts';
import { undoMovements } from '#server/stock/record-movement.ts';

/** An issued invoice takes its goods off the shelf, and a credit note puts them back. */
function goodsMoved(document: AccountingDocument | undefined) {
  if (!document || !isInForce(document) || !['invoice', 'credit_note'].includes(document.documentType)) return [];
  const { branchId, warehouseId, projectId, issueDate: occurredAt } = document;
  return document.lines.flatMap(({ productId, quantity }) =>
    productId ? [{ productId, quantity, branchId, warehouseId, projectId, occurredAt }] : [],
  );
}

export function moveDocumentStock(
  context: TenantContext,
  before: AccountingDocument | undefined,
  after: AccountingDocument,
): void {
  const isSale = after.documentType === 'invoice';
  if (!before && (isSale || isQuotation(after.documentType))) {
    for (const line of after.lines) requireSellable(context, line.productId);
  }
  const goods = goodsMoved(after);
  if (isDeepStrictEqual(goodsMoved(before), goods)) return;

  const source = { type: `${after.documentType}_goods`, id: after.invoiceId };
  undoMovements(context, source);
  for (const { productId, quantity: sold, ...details } of goods) {
    for (const { item, quantity } of stockedParts(context, productId, sold)) {
      const request = { ...details, itemId: item.itemId, quantity, source, narration: after.referenceNumber };
      if (isSale) issueStock(context, { ...request, movementType: 'sale_issue', allowNegative: true });
      else receiveStock(context, { ...request, movementType: 'sale_return' });
    }
  }
}
