import { roundMoney, sumBy } from '../money.ts';
import {
  CATALOGUE_TYPES,
  detailNumber,
  type Details,
  detailText,
  entriesOf,
  type ItemRow,
  itemRows,
} from './action.ts';

export interface ReceivedRow extends ItemRow {
  /** In the receipt's currency. */
  cost: number;
}

export const RECEIPT_TOTAL_KEYS = ['Total cost', 'Jumla ya gharama', 'Cost'];

/** What the rows with a cost of their own come to. */
export const ownCostOf = (rows: readonly ItemRow[]) => roundMoney(sumBy(rows, ({ cost }) => cost ?? 0));

export const hasOwnCost = ({ cost }: ItemRow) => typeof cost === 'number';

/**
 * Rows without a cost of their own share what the others leave of the total: by quantity, or evenly where a row has
 * none. The last of them takes the rounding, so the shares add up.
 */
function shareCost(rows: ItemRow[], total: number): ReceivedRow[] {
  const sharing = rows.filter((row) => !hasOwnCost(row));
  const rest = Math.max(total - ownCostOf(rows), 0);
  const isWeighed = sharing.every(({ qty }) => qty !== null && qty > 0);
  const weightOf = ({ qty }: ItemRow) => (isWeighed ? (qty ?? 0) : 1);
  const whole = sumBy(sharing, weightOf);
  const shareOfFirst = (count: number) => roundMoney((rest * sumBy(sharing.slice(0, count), weightOf)) / whole);
  return rows.map((row) => {
    const place = sharing.indexOf(row);
    return { ...row, cost: row.cost ?? roundMoney(shareOfFirst(place + 1) - shareOfFirst(place)) };
  });
}

/** What a `stock-receive` record brought in. It holds a list, groups of lists without a cost, or one flat item. */
export function receivedRows(details: Details): ReceivedRow[] {
  if (Array.isArray(details.items)) {
    return shareCost(itemRows(details.items), detailNumber(details, ...RECEIPT_TOTAL_KEYS));
  }
  if (Array.isArray(details.itemGroups)) {
    return shareCost(
      entriesOf(details.itemGroups).flatMap((group) => itemRows(group.items)),
      0,
    );
  }
  const flat = {
    name: detailText(details, 'Jina la malighafi', 'name', 'Name'),
    qty: detailNumber(details, 'Kiasi', 'quantity') || null,
    unit: detailText(details, 'Kipimo', 'unit'),
    cost: detailNumber(details, 'Gharama (TZS)', 'cost'),
  };
  return flat.name ? [flat] : [];
}

/** A sale holds each value under both keys, and is read by the first. */
export const SALE_KEYS = {
  name: ['Bidhaa', 'Product'],
  qty: ['Idadi', 'Quantity'],
  unitPrice: ['Bei ya kitu kimoja (TZS)', 'Unit price'],
  method: ['Njia ya kulipa', 'Payment method'],
  customer: ['Jina la mteja', 'Customer'],
} as const;

/** The VAT that a sale's price includes, in percent. A sale from before it was asked for has none. */
export const VAT_KEY = 'VAT %';

export const vatRateIn = (details: Details) => detailNumber(details, VAT_KEY) / 100;

const CATALOGUE_TWINS = [
  ['Jina la chakula', 'name'],
  ['description', 'Description'],
  ['category', 'Category', 'Kundi'],
  ['imageUrl', 'image'],
];

/** The keys that hold one value, as a sale's do in both languages. A correction of one is meant for all. */
export function twinsOf(actionType: string, key: string): readonly string[] {
  const pairs: (readonly string[])[] = actionType === 'sale-record' ? Object.values(SALE_KEYS) : [];
  if (CATALOGUE_TYPES.includes(actionType)) pairs.push(...CATALOGUE_TWINS);
  return pairs.find((pair) => pair.includes(key)) ?? [key];
}

export function soldRow(details: Details) {
  return {
    name: detailText(details, ...SALE_KEYS.name, 'Item'),
    qty: detailNumber(details, ...SALE_KEYS.qty, 'Qty'),
    unitPrice: detailNumber(details, ...SALE_KEYS.unitPrice, 'Bei'),
  };
}

export const catalogueName = (details: Details) =>
  detailText(details, 'Jina la chakula', 'Jina la bidhaa', 'name', 'Name', 'Food name', 'Product name');

export const CATALOGUE_PRICE_KEYS = ['Bei (TZS)', 'price', 'Price', 'Bei', 'Unit price'];
