import { toFraction } from '#contract/accounting/document-totals.ts';
import type { Item } from '#contract/inventory/item.ts';
import type { TaxType } from '#features/taxes/tax-types.ts';
import type { Field } from '#ui/form/field.ts';
import { type Pricing, withItem } from './catalogue-pricing.ts';
import {
  blankRow,
  insertAfter,
  isBlankRow,
  isItemRow,
  type ItemRow,
  moveRow,
  removeRow,
  type SheetRow,
} from './sheet-row.ts';

/** What a row may do to its sheet. It stays the same object, so that typing in one row redraws no other. */
export function createSheetControls(field: Field<SheetRow[]>, pricing: () => Pricing) {
  let rowToFocus: number | undefined;

  function changeItems(change: (row: ItemRow) => ItemRow): void {
    field.value = field.value.map((row) => (isItemRow(row) ? change(row) : row));
  }

  function insert(afterKey: number | undefined, added: SheetRow): void {
    rowToFocus = added.key;
    field.value = afterKey === undefined ? [...field.value, added] : insertAfter(field.value, afterKey, [added]);
  }

  return {
    pricing,
    insert,
    changeItems,
    change: (key: number, change: (row: ItemRow) => ItemRow) =>
      changeItems((row) => (row.key === key ? change(row) : row)),
    setHeader(key: number, text: string) {
      field.value = field.value.map((row) => (row.key === key && row.kind === 'header' ? { ...row, text } : row));
    },
    remove(key: number) {
      const index = field.value.findIndex((row) => row.key === key);
      field.value = removeRow(field.value, key);
      rowToFocus = (field.value[index] ?? field.value.at(-1))?.key;
    },
    moveTo(key: number, index: number) {
      field.value = moveRow(field.value, key, index);
    },
    indexOf: (key: number) => field.value.findIndex((row) => row.key === key),
    /** The items take the place of a blank row, and its tax unless they have their own. */
    insertItems(afterKey: number, items: readonly Item[]) {
      const placeholder = field.value.filter(isItemRow).find((row) => row.key === afterKey && isBlankRow(row));
      const tax = placeholder && { taxRate: placeholder.taxRate, taxId: placeholder.taxId };
      const added = items.map((item) => withItem(blankRow(tax), item, pricing()));
      field.value = insertAfter(field.value, afterKey, added).filter((row) => row !== placeholder);
    },
    followTaxRate(before: TaxType, taxRate: number) {
      const carriesTax = (row: ItemRow) =>
        row.taxId ? row.taxId === before.id : row.taxRate > 0 && row.taxRate === toFraction(before.rate);
      changeItems((row) => (carriesTax(row) ? { ...row, taxId: before.id, taxRate } : row));
    },
    /** The row that was just added, or that took a removed one's place; answered once. */
    takeRowToFocus() {
      const key = rowToFocus;
      rowToFocus = undefined;
      return key;
    },
  };
}

export type SheetControls = ReturnType<typeof createSheetControls>;
