import type { LineInput, PackageComponent } from '#contract/accounting/document.ts';
import type { ChosenTax } from '#features/taxes/tax-types.ts';

/** What the books and the printed document need to know of a line's item, beside what the sheet shows. */
export type LineFacts = Omit<
  LineInput,
  'description' | 'quantity' | 'unitPrice' | 'taxRate' | 'lineDiscountRate' | 'fixedDiscount'
>;

/** The catalogue's own figures, kept so that the line can follow a change of currency or customer. */
export interface CatalogueSource {
  currencyCode: string;
  price: number | null;
  cost: number;
  components: PackageComponent[];
  /** The price last filled in. When the row's price differs, it was typed over. */
  filledPrice?: number | null;
}

export interface ItemRow extends ChosenTax {
  kind: 'item';
  key: number;
  name: string;
  /** Printed under the name. */
  detail: string;
  quantity: number | null;
  /** As typed, before any discount. */
  price: number | null;
  discountPercent: number | null;
  /** Taken off the whole line in place of a percentage, so that it stays when the quantity changes. */
  fixedDiscount?: number | undefined;
  facts: LineFacts;
  /** Only on a line picked in this editor: a stored line keeps its price. */
  source?: CatalogueSource | undefined;
  isWholesale: boolean;
  saveDetailToItem: boolean;
}

/** Headers and subtotals help to lay a long document out; they are not saved. */
export interface HeaderRow {
  kind: 'header';
  key: number;
  text: string;
}

export interface SubtotalRow {
  kind: 'subtotal';
  key: number;
}

export type SheetRow = ItemRow | HeaderRow | SubtotalRow;

let lastKey = 0;

export function nextRowKey(): number {
  lastKey += 1;
  return lastKey;
}

export function blankRow(start: Partial<ItemRow> = {}): ItemRow {
  return {
    kind: 'item',
    key: nextRowKey(),
    name: '',
    detail: '',
    quantity: 1,
    price: null,
    discountPercent: null,
    taxRate: 0,
    taxId: '',
    facts: {},
    isWholesale: false,
    saveDetailToItem: false,
    ...start,
  };
}

export function isItemRow(row: SheetRow): row is ItemRow {
  return row.kind === 'item';
}

/** A row in which nothing was entered; the save passes over it. */
export function isBlankRow(row: ItemRow): boolean {
  return row.name.trim() === '' && row.detail.trim() === '' && !row.price;
}

/** The work that a line charges and its fixed discount stay with the line itself. */
export function cloneRow(row: SheetRow): SheetRow {
  const key = nextRowKey();
  return row.kind === 'item'
    ? { ...row, key, fixedDiscount: undefined, facts: { ...row.facts, sourceRecordId: undefined } }
    : { ...row, key };
}

export function insertAfter(rows: readonly SheetRow[], key: number, added: readonly SheetRow[]): SheetRow[] {
  return rows.flatMap((row) => (row.key === key ? [row, ...added] : [row]));
}

/** The dearest goods take over the sum that an order's coupon took off a removed line: 3,000 off stays 3,000 off. */
function withDiscountOf({ fixedDiscount = 0, taxRate }: ItemRow, left: readonly SheetRow[]): SheetRow[] {
  const worth = ({ quantity, price }: ItemRow) => (quantity ?? 0) * (price ?? 0);
  const goods = left.filter(isItemRow).filter((row) => row.facts.productId && !row.discountPercent);
  const [heir] = goods.toSorted((first, second) => worth(second) - worth(first));
  if (!heir || fixedDiscount === 0) return [...left];
  // The sum is before tax, which may differ.
  const moved = (fixedDiscount * (1 + taxRate)) / (1 + heir.taxRate);
  return left.map((row) => (row === heir ? { ...heir, fixedDiscount: (heir.fixedDiscount ?? 0) + moved } : row));
}

/** A sheet always keeps one item row. */
export function removeRow(rows: readonly SheetRow[], key: number): SheetRow[] {
  const left = rows.filter((row) => row.key !== key);
  const removed = rows.filter(isItemRow).find((row) => row.key === key);
  if (!left.some(isItemRow)) return [...left, blankRow()];
  return removed ? withDiscountOf(removed, left) : left;
}

export function moveRow(rows: SheetRow[], key: number, toIndex: number): SheetRow[] {
  const moved = rows.find((row) => row.key === key);
  if (!moved || !rows[toIndex] || rows[toIndex] === moved) return rows;
  return rows.filter((row) => row !== moved).toSpliced(toIndex, 0, moved);
}
