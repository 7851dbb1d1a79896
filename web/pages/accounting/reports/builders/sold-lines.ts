/*
 * Turns a document's lines into single sold items in shillings, the common ground of the item
 * reports and the profit detail. Amounts and quantities carry no sign for credit notes; callers
 * apply it.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { packageParts } from '#contract/accounting/package-parts.ts';
import { isMoneyOnly } from '#contract/accounting/sold-lines.ts';
import { restate } from '#features/financial-data/restate.ts';

/** Amounts are in shillings. */
export interface SoldLine {
  itemId: string;
  name: string;
  quantity: number;
  unitPrice: number;
  subtotal: number;
  costPrice: number;
  /** Credited without the goods: none of them is sold less. */
  isMoneyOnly: boolean;
}

/** A document's lines, with each package opened into what it holds. */
export function soldLines(document: AccountingDocument): SoldLine[] {
  return document.lines.flatMap((line) => {
    // Only a credit note can give back money without goods, so on other documents the flag stays
    // false whatever the line looks like.
    const ofLine = { isMoneyOnly: document.documentType === 'credit_note' && isMoneyOnly(line) };
    if (!line.packageComponents?.length) {
      // A price of 0 counts as missing, and the list price is then taken.
      const unitPrice = line.unitPrice || line.listPrice || 0;
      return {
        ...ofLine,
        itemId: line.productId ?? '',
        name: line.itemName || line.description,
        quantity: line.quantity,
        unitPrice: restate(document, unitPrice),
        subtotal: restate(document, line.lineSubtotal),
        costPrice: restate(document, line.costPrice),
      };
    }
    // The unit price is worked back from the part's net amount: 800 for 4 pieces gives 200. A
    // quantity of 0 gives a price of 0 and avoids the division.
    return packageParts(line).map(({ part, quantity, net }) => ({
      ...ofLine,
      itemId: part.itemId ?? '',
      name: part.itemName || part.description || line.description,
      quantity,
      unitPrice: restate(document, quantity ? net / quantity : 0),
      subtotal: restate(document, net),
      costPrice: restate(document, part.costPrice || part.standardCost),
    }));
  });
}
