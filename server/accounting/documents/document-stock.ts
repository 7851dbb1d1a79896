import { isDeepStrictEqual } from 'node:util';
import { isInForce, isQuotation } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentLine } from '#contract/accounting/document.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import type { Source } from '#server/ledger/journal-tables.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { stockedParts } from '#server/stock/items.ts';
import { issueStock, receiveStock, requireSellable } from '#server/stock/move-stock.ts';
import { isOpenPlace, type StockContext } from '#server/stock/places.ts';
import { undoMovements } from '#server/stock/record-movement.ts';
import { type MovementRecord, movements } from '#server/stock/stock-records.ts';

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

interface Goods {
  itemId: string;
  quantity: number;
  branchId?: string | undefined;
  warehouseId?: string | undefined;
}

/**
 * Where a document without a shop of its own has moved its goods before, or where those went that a credit note takes
 * back.
 */
function earlierMoves(context: StockContext, source: Source, { linkedDocumentId }: AccountingDocument) {
  const movesOf = ({ type, id }: Source) => movements.list(context, { referenceType: type, referenceId: id });
  const own = movesOf(source);
  const sold = own.length === 0 && linkedDocumentId ? movesOf({ type: 'invoice_goods', id: linkedDocumentId }) : own;
  return sold.filter((movement) => isOpenPlace(context, movement));
}

/** The goods move where the earlier ones did, as far as those reach. */
function whereBefore<Request extends Goods>(request: Request, earlier: MovementRecord[]): Request[] {
  if (request.warehouseId) return [request];
  const repeated: Request[] = [];
  let left = request.quantity;
  for (const movement of earlier) {
    const quantity = Math.min(left, movement.quantity);
    const isSame = movement.itemId === request.itemId && movement.branchId === (request.branchId ?? movement.branchId);
    if (!isSame || quantity <= 0) continue;
    repeated.push({ ...request, quantity, warehouseId: movement.warehouseId });
    movement.quantity = roundQuantity(movement.quantity - quantity);
    left = roundQuantity(left - quantity);
  }
  return left > 0 ? [...repeated, { ...request, quantity: left }] : repeated;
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
  const earlier = earlierMoves(context, source, after);
  undoMovements(context, source);
  // The document tells the shop, whichever is chosen now.
  const stock = { ...context, activeWarehouseId: undefined };
  const moved = goods.flatMap(({ productId, quantity: sold, ...details }) =>
    stockedParts(context, productId, sold)
      .map(({ item, quantity }) => ({ ...details, itemId: item.itemId, quantity }))
      .flatMap((request) => whereBefore(request, earlier))
      .map((request) => ({ ...request, source, narration: after.referenceNumber }))
      .flatMap((request) =>
        isSale
          ? issueStock(stock, { ...request, movementType: 'sale_issue', allowNegative: true })
          : receiveStock(stock, { ...request, movementType: 'sale_return' }),
      ),
  );
  return atBookedCost(after, moved);
}
