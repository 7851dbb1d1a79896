import { isDeepStrictEqual } from 'node:util';
import { isInForce, isQuotation } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentLine } from '#contract/accounting/document.ts';
import { sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { stockedParts } from '#server/stock/items.ts';
import { issueStock, receiveStock, requireSellable } from '#server/stock/move-stock.ts';
import { undoMovements } from '#server/stock/record-movement.ts';
import type { MovementRecord } from '#server/stock/stock-records.ts';

/** An issued invoice takes its goods off the shelf, and a credit note puts them back. */
function goodsMoved(document: AccountingDocument | undefined) {
  if (!document || !isInForce(document) || !['invoice', 'credit_note'].includes(document.documentType)) return [];
  const { branchId, warehouseId, projectId, issueDate: occurredAt } = document;
  return document.lines.flatMap(({ productId, quantity }) =>
    productId ? [{ productId, quantity, branchId, warehouseId, projectId, occurredAt }] : [],
  );
}

/** The editor only knows the catalogue's cost. Reports by item agree with the ledger once a line holds the booked one. */
function atBookedCost({ lines, exchangeRate }: AccountingDocument, movements: MovementRecord[]): DocumentLine[] {
  function costOf(itemId: string | undefined) {
    const own = movements.filter((movement) => movement.itemId === itemId);
    if (own.length === 0) return undefined;
    const shillings = sumBy(own, ({ bookValue }) => Math.abs(bookValue));
    return { costPrice: shillings / sumBy(own, ({ quantity }) => quantity) / exchangeRate };
  }
  return lines.map((line) => {
    const packageComponents = line.packageComponents?.map((part) => ({ ...part, ...costOf(part.itemId) }));
    return { ...line, ...costOf(line.productId), ...(packageComponents && { packageComponents }) };
  });
}

/** Gives the document's lines, at the cost that their goods moved at. */
export function moveDocumentStock(
  context: TenantContext,
  before: AccountingDocument | undefined,
  after: AccountingDocument,
): DocumentLine[] {
  const isSale = after.documentType === 'invoice';
  if (!before && (isSale || isQuotation(after.documentType))) {
    for (const line of after.lines) requireSellable(context, line.productId);
  }
  const goods = goodsMoved(after);
  if (isDeepStrictEqual(goodsMoved(before), goods)) return after.lines;

  const source = { type: `${after.documentType}_goods`, id: after.invoiceId };
  undoMovements(context, source);
  const movements = goods.flatMap(({ productId, quantity: sold, ...details }) =>
    stockedParts(context, productId, sold).flatMap(({ item, quantity }) => {
      const request = { ...details, itemId: item.itemId, quantity, source, narration: after.referenceNumber };
      return isSale
        ? issueStock(context, { ...request, movementType: 'sale_issue', allowNegative: true })
        : receiveStock(context, { ...request, movementType: 'sale_return' });
    }),
  );
  return atBookedCost(after, movements);
}
