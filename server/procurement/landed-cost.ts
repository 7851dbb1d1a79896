import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import { lineNet, vatOn } from '#contract/procurement/invoice-totals.ts';
import type {
  InvoiceLine,
  LandedCost,
  LandedCostAllocation,
  PurchaseInvoiceInput,
} from '#contract/procurement/purchase-invoice.ts';
import { credit, debit, postEntry, reverseEntries } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { adjustStockValue } from '#server/stock/move-stock.ts';
import { holdingAt, undoMovements } from '#server/stock/record-movement.ts';
import type { Place } from '#server/stock/stock-records.ts';
import {
  type InvoiceRecord,
  type OrderRecord,
  purchaseInvoices,
  receipts,
  type StockedPart,
} from './procurement-records.ts';

interface StockLine extends InvoiceLine {
  /** What the goods came into stock at. */
  unitCost: number;
  parts: StockedPart[];
  place: Place;
}

const sourceOf = ({ purchaseInvoiceId }: InvoiceRecord) => ({ type: 'landed_cost', id: purchaseInvoiceId });

/** The invoice's lines that a receipt put into stock. */
export function stockLines(context: TenantContext, order: OrderRecord, invoice: PurchaseInvoiceInput): StockLine[] {
  const stocked = new Map(
    receipts
      .list(context, { purchaseOrderId: order.purchaseOrderId })
      .flatMap(({ lines, place }) => lines.map(({ purchaseOrderLineId: id, parts }) => [id, { parts, place }] as const))
      .filter(([, { parts }]) => parts.length > 0),
  );
  const costs = new Map(order.lines.map((line) => [line.purchaseOrderLineId, line.unitCost]));
  return invoice.lines.flatMap((line) => {
    const stock = stocked.get(line.purchaseOrderLineId);
    return stock ? [{ ...line, ...stock, unitCost: costs.get(line.purchaseOrderLineId) ?? 0 }] : [];
  });
}

/** VAT that cannot be claimed is part of what a thing costs. */
export function costWithVat(invoice: PurchaseInvoiceInput, net: number, taxRate: number): number {
  return roundMoney(net) + (invoice.inputVatRecoverable ? 0 : vatOn(net, taxRate));
}

/** Each line's share of the charges. Rounding the running sum makes the shares add up exactly. */
function chargeShares(invoice: InvoiceRecord, lines: readonly StockLine[]): number[] {
  if (invoice.landedCostMethod === 'none') return [];
  const charged = sumBy(invoice.charges, ({ amount, taxRate }) => costWithVat(invoice, amount, taxRate));
  const byValue = invoice.landedCostMethod === 'value' && sumBy(lines, lineNet) > 0;
  const weightOf = byValue ? lineNet : (line: StockLine) => line.quantity;
  const upTo = (count: number) =>
    roundMoney((charged * sumBy(lines.slice(0, count), weightOf)) / sumBy(lines, weightOf));
  return lines.map((_line, index) => upTo(index + 1) - upTo(index));
}

function spread(context: TenantContext, order: OrderRecord, invoice: InvoiceRecord): LandedCostAllocation[] {
  const lines = stockLines(context, order, invoice);
  const shares = chargeShares(invoice, lines);
  const entry = {
    source: sourceOf(invoice),
    narration: inBoth([
      `Landed cost of ${invoice.supplierInvoiceNumber}`,
      `Gharama ya kufikisha ya ${invoice.supplierInvoiceNumber}`,
    ]),
  };

  return lines.flatMap((line, index) => {
    const invoiced = costWithVat(invoice, lineNet(line), line.taxRate) + (shares[index] ?? 0);
    const extra = invoiced - line.quantity * line.unitCost;
    if (toMinorUnits(extra * order.exchangeRate) === 0) return [];

    return line.parts.map(({ itemId, perUnit, costShare }) => {
      const held = Math.max(holdingAt(context, itemId, line.place).quantity, 0);
      const kept = extra * costShare * Math.min(held / (line.quantity * perUnit), 1);
      const sold = extra * costShare - kept;
      const soldInCents = toMinorUnits(sold * order.exchangeRate);
      if (kept !== 0) adjustStockValue(context, { ...entry, ...line.place, itemId }, kept * order.exchangeRate);
      postEntry(context, {
        ...entry,
        branchId: line.place.branchId,
        lines: [debit(ACCOUNT.costOfSales, soldInCents), credit(ACCOUNT.goodsReceivedNotInvoiced, soldInCents)],
      });
      return { itemId, toInventory: roundMoney(kept), toCostOfSales: roundMoney(sold) };
    });
  });
}

export function undoLandedCost(context: TenantContext, invoice: InvoiceRecord): void {
  undoMovements(context, sourceOf(invoice));
  reverseEntries(context, sourceOf(invoice));
}

function trySpreading(context: TenantContext, order: OrderRecord, invoice: InvoiceRecord): LandedCost {
  try {
    const allocations = context.db.transaction(() => spread(context, order, invoice));
    return { status: allocations.length > 0 ? 'applied' : 'none', allocations };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return { status: 'failed', error: error.message };
  }
}

/**
 * Puts on the stock whatever the invoice adds to the order's price: charges, a price difference, unclaimable VAT.
 * With 4 of 6 bags left, 12,000 of freight is 8,000 on the shelf and 4,000 cost of sales. A failure leaves the invoice.
 */
export function applyLandedCost(context: TenantContext, order: OrderRecord, invoice: InvoiceRecord): InvoiceRecord {
  return purchaseInvoices.update(context, invoice.purchaseInvoiceId, {
    landedCost: trySpreading(context, order, invoice),
  });
}
