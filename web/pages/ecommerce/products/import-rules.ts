/*
 * Holds the import dialog's rules for categories and prices, apart from any screen. Names are
 * compared through `nameKey` throughout, so the choices offered, the filter and the category sent
 * to the server agree on what is the same name.
 */
import type { StoreCategory } from '#contract/ecommerce/records.ts';
import { nameKey } from '#contract/name-key.ts';

type Categorised = { category?: string | undefined };

/** Items without a category are stocked goods, and are found under this one. */
const GOODS = 'Goods';

/**
 * An item whose category is blank takes the key of Goods, so it matches that choice and no other.
 */
export const isInCategory = ({ category }: Categorised, choice: string) =>
  (nameKey(category) || nameKey(GOODS)) === nameKey(choice);

/** An item that is not priced for sale yet shows what it costs. */
export const shownPrice = (item: { sellingPrice?: number; unitPrice?: number; costPrice?: number }) =>
  item.sellingPrice || item.unitPrice || item.costPrice || 0;

export function categoryChoices(categories: readonly StoreCategory[], items: readonly Categorised[]): string[] {
  const names = new Map<string, string>();
  // Store categories come first, so their spelling wins over that of an item with the same key.
  for (const name of [...categories.map((category) => category.name), ...items.map((item) => item.category)]) {
    if (name?.trim() && !names.has(nameKey(name))) names.set(nameKey(name), name.trim());
  }
  // Goods is offered only if some item needs it and no name with that key is there yet.
  const needsGoods = !names.has(nameKey(GOODS)) && items.some(({ category }) => !nameKey(category));
  return [...(needsGoods ? [GOODS] : []), ...[...names.values()].toSorted()];
}

export function findCategoryId(text: string | undefined, categories: readonly StoreCategory[]): string | undefined {
  const wanted = nameKey(text);
  // Without this, a blank text could match a category whose name or slug is blank.
  if (!wanted) return undefined;
  return categories.find(({ name, slug }) => nameKey(name) === wanted || nameKey(slug) === wanted)?.category_id;
}
