/*
 * Converts a purchase order into the values its form edits, and those values back into the input
 * that is saved. On the way in, missing fields become blanks and order lines become sheet rows; on
 * the way out, only filled item rows become lines again. Both directions share storedLineIds,
 * which is looked up by row key and not by position, so a row still finds its stored line after
 * others are added or removed.
 */
import { today } from '#contract/calendar-day.ts';
import type { OrderInput, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { type CurrencyValues, currencyValues, savedCurrency } from '#features/currency/document-currency-fields.tsx';
import { lineFromRow, rowsFromLines } from '#features/line-sheet/sheet-lines.ts';
import { isBlankRow, isItemRow, type SheetRow } from '#features/line-sheet/sheet-row.ts';

export interface OrderValues extends CurrencyValues {
  supplierId: string;
  supplierName: string;
  orderDate: string;
  expectedDeliveryDate: string;
  warehouseId: string;
  paymentTerms: string;
  notes: string;
  crushingProcessId: string | undefined;
  rows: SheetRow[];
  /** By row key, the stored line that a row was opened from. */
  storedLineIds: Record<number, string | undefined>;
}

/**
 * Called without an order, it gives the values of an empty form dated today. The defaults replace
 * only undefined fields.
 */
export function orderValues(order: Partial<PurchaseOrder> = {}): OrderValues {
  const { supplierId = '', supplierName = '', orderDate = today(), expectedDeliveryDate = '', lines = [] } = order;
  const { warehouseId = '', paymentTerms = '', notes = '' } = order;
  const rows = rowsFromLines(
    lines.map((line) => ({
      description: line.description || line.itemName,
      quantity: line.quantityOrdered,
      unitPrice: line.unitCost,
      taxRate: line.taxRate ?? 0,
      productId: line.itemId,
      unitOfMeasure: line.unitOfMeasure,
    })),
  );
  // The ids are paired with the rows by index, so rowsFromLines has to return rows in the order of
  // the lines. A row past the last line gets undefined.
  return {
    ...currencyValues(order),
    supplierId,
    supplierName,
    orderDate,
    expectedDeliveryDate,
    warehouseId,
    paymentTerms,
    notes,
    crushingProcessId: order.crushingProcessId,
    rows,
    storedLineIds: Object.fromEntries(rows.map(({ key }, index) => [key, lines[index]?.purchaseOrderLineId])),
  };
}

/**
 * A supplier typed by name without an id is sent with the trimmed name as supplierId. The result
 * of savedCurrency is spread after the values, so it wins over currency fields of the same name.
 */
export function orderInputOf({ rows, storedLineIds, hasOwnRate: _own, ...values }: OrderValues): OrderInput {
  return {
    ...values,
    ...savedCurrency(values),
    supplierId: values.supplierId || values.supplierName.trim(),
    lines: rows
      .filter(isItemRow)
      .filter((row) => !isBlankRow(row))
      .map((row) => {
        // The sheet's unitPrice and productId become the order's unitCost and itemId, the reverse
        // of the mapping in orderValues.
        const {
          description,
          quantity,
          unitPrice: unitCost,
          taxRate,
          productId: itemId,
          unitOfMeasure,
        } = lineFromRow(row);
        // A row added in the form has no entry in storedLineIds, so its line goes out without a
        // stored id.
        return {
          purchaseOrderLineId: storedLineIds[row.key],
          description,
          quantity,
          unitCost,
          taxRate,
          itemId,
          unitOfMeasure,
        };
      }),
  };
}
