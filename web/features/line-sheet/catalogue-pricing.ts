import type { PackageComponent } from '#contract/accounting/document.ts';
import { asNewTrade, isOldDebt } from '#contract/accounting/old-debts.ts';
import { chargedTaxRate } from '#contract/inventory/charged-tax.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { roundMoney } from '#contract/money.ts';
import { splitLineDescription } from '#documents/text/line-description.ts';
import { convertCurrencyAmount, type DocumentCurrency } from '#features/currency/convert-amount.ts';
import { isDeletedItem, itemPicture, itemsNamed } from '#features/item-catalogue/catalogue.ts';
import { wholesalePrice } from '#features/wholesale/wholesale-book.ts';
import { discountPercentOf } from './sheet-lines.ts';
import type { ItemRow, SheetRow } from './sheet-row.ts';

/** What decides the price of a line picked from the catalogue. */
export interface Pricing extends DocumentCurrency {
  /** A purchase document takes an item at its cost. */
  prices?: 'selling' | 'cost' | undefined;
  /** Given by the documents that follow a wholesale customer's price level. */
  customerId?: string | undefined;
}

function pricedComponent(component: PackageComponent, itemCurrency: string, pricing: Pricing): PackageComponent {
  const convert = (amount = 0) => convertCurrencyAmount(amount, component.currencyCode ?? itemCurrency, pricing);
  const { itemId, itemName, quantity = 0, taxRate } = component;
  const unitPrice = convert(component.sellingPrice);
  return {
    itemId,
    itemName,
    quantity,
    taxRate,
    unitPrice,
    costPrice: convert(component.standardCost),
    lineSubtotal: quantity * unitPrice,
  };
}

function priced(row: ItemRow, pricing: Pricing): ItemRow {
  const { source, facts } = row;
  if (!source) return row;
  const convert = (amount: number) => convertCurrencyAmount(amount, source.currencyCode, pricing);
  const wholesale = wholesalePrice(pricing.customerId, facts.productId);
  const listed = wholesale ?? source.price;
  const price = listed === null ? null : convert(listed);
  const packageFacts = facts.packageId && {
    packageBasePrice: price ?? 0,
    packageComponents: source.components.map((component) => pricedComponent(component, source.currencyCode, pricing)),
  };
  return {
    ...row,
    price: price ?? row.price,
    isWholesale: wholesale !== undefined,
    source: { ...source, filledPrice: price },
    facts: { ...facts, listPrice: price ?? undefined, costPrice: convert(source.cost) || undefined, ...packageFacts },
  };
}

const costOf = (item: Item) => roundMoney(item.standardCost || item.averageUnitCost || 0);

/** What a pick of the item fills in, in the item's own currency. */
export function cataloguePrice(item: Item, prices: Pricing['prices']) {
  return (prices === 'cost' && costOf(item)) || item.sellingPrice;
}

/** What stays when another item or text takes the line: its account, and the work that it charges. */
const keptFacts = ({ facts: { accountCode, sourceRecordId } }: ItemRow) => ({ accountCode, sourceRecordId });

/** Puts an item on a row. Of an earlier item only the quantity, the discount and the kept facts stay. */
export function withItem(row: ItemRow, item: Item, pricing: Pricing): ItemRow {
  const { title, body } = splitLineDescription(item.description);
  const taxRate = chargedTaxRate(item) ?? (isOldDebt(row.facts) ? row.facts.includedTaxRate : undefined);
  const picked: ItemRow = {
    ...row,
    name: item.name,
    detail: [title === item.name ? '' : title, ...body].join('\n').trim(),
    price: null,
    ...(taxRate !== undefined && { taxRate, taxId: '' }),
    saveDetailToItem: false,
    source: {
      currencyCode: item.currencyCode,
      price: cataloguePrice(item, pricing.prices) || null,
      cost: costOf(item),
      components: item.packageComponents ?? [],
    },
    facts: {
      ...asNewTrade(keptFacts(row)),
      productId: item.itemId,
      itemType: item.itemType,
      trackingMode: item.trackingMode,
      unitOfMeasure: item.unitOfMeasure,
      imageUrl: itemPicture(item) || undefined,
      ...(item.itemType === 'package' && { packageId: item.itemId, packageName: item.name }),
    },
  };
  return priced(picked, pricing);
}

/** What the same goods cost on a row before their item was picked. An old debt's price held the VAT that the item adds. */
export function agreedPrice({ price, facts }: ItemRow, { taxRate }: ItemRow): number | null {
  return price !== null && isOldDebt(facts) ? price / (1 + taxRate) : price;
}

/**
 * Lines that were written as free text, before their item was in the catalogue, or whose item was deleted since, sell the
 * item of that name when they are copied into an invoice: at the price that was agreed. `fetchItemsOf` comes first.
 */
export function withKnownItems(rows: readonly SheetRow[]): SheetRow[] {
  return rows.map((row) => {
    if (row.kind !== 'item' || row.facts.sourceRecordId) return row;
    const isDeleted = !row.facts.packageId && isDeletedItem(row.facts.productId);
    if (row.facts.productId && !isDeleted) return row;
    const { unitOfMeasure: unit } = row.facts;
    // Without such an item it is free text, which sells the one that is entered later.
    const typed = isDeleted ? { ...row, facts: { ...keptFacts(row), unitOfMeasure: unit } } : row;
    const [item, twin] = itemsNamed(row.name);
    if (!item || twin || !holdsStock(item)) return typed;
    const { itemId: productId, itemType, trackingMode, unitOfMeasure } = item;
    return { ...typed, facts: { ...typed.facts, productId, itemType, trackingMode, unitOfMeasure } };
  });
}

/** A name typed over an item's makes the line free text, so that no stock moves for something else. */
export function withTypedName(row: ItemRow, name: string): ItemRow {
  if (!row.facts.productId && !row.facts.sku) return { ...row, name };
  return {
    ...row,
    name,
    facts: keptFacts(row),
    source: undefined,
    isWholesale: false,
    saveDetailToItem: false,
  };
}

/** After a change of currency every picked line is converted again: a typed price was in the old money. */
export function repriceForCurrency(rows: readonly SheetRow[], pricing: Pricing): SheetRow[] {
  return rows.map((row) => {
    if (row.kind !== 'item') return row;
    const discount = { discountPercent: discountPercentOf(row), fixedDiscount: undefined };
    return priced(row.fixedDiscount ? { ...row, ...discount } : row, pricing);
  });
}

/** After a change of the rate alone, a typed price is still in the document's money, and stays. */
export function repriceForRate(rows: readonly SheetRow[], pricing: Pricing): SheetRow[] {
  return rows.map((row) => {
    if (row.kind !== 'item' || !row.source) return row;
    const followed = priced(row, pricing);
    return row.price === row.source.filledPrice ? followed : { ...followed, price: row.price };
  });
}

/** After a change of customer or price book, only the prices that the catalogue filled in follow. */
export function repriceForCustomer(rows: readonly SheetRow[], pricing: Pricing): SheetRow[] {
  return rows.map((row) => (row.kind === 'item' && row.price === row.source?.filledPrice ? priced(row, pricing) : row));
}
