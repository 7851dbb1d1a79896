import type { AccountingDocument } from '#contract/accounting/document.ts';
import { restate } from '#features/financial-data/restate.ts';

/** Amounts are in shillings. */
export interface SoldLine {
  name: string;
  quantity: number;
  unitPrice: number;
  subtotal: number;
  costPrice: number;
}

/** A document's lines, with each package opened into what it holds. */
export function soldLines(document: AccountingDocument): SoldLine[] {
  return document.lines.flatMap((line) => {
    const parts = line.packageComponents?.length ? line.packageComponents : [{ ...line, standardCost: undefined }];
    return parts.map((part) => {
      const quantity = part.quantity ?? 0;
      const unitPrice = part.unitPrice || part.listPrice || 0;
      return {
        name: part.itemName || part.description || line.description,
        quantity,
        unitPrice: restate(document, unitPrice),
        subtotal: restate(document, part.lineSubtotal ?? part.lineTotal ?? quantity * unitPrice),
        costPrice: restate(document, part.costPrice || part.standardCost),
      };
    });
  });
}
