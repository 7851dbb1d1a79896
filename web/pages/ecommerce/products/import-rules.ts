import type { StoreCategory } from '#contract/ecommerce/records.ts';

type Categorised = { category?: string | undefined };

/** Items without a category are stocked goods, and are found under this one. */
const GOODS = 'Goods';

const keyOf = (name: string | null | undefined) => name?.trim().toLowerCase() ?? '';

export const isInCategory = ({ category }: Categorised, choice: string) =>
  (keyOf(category) || keyOf(GOODS)) === keyOf(choice);

/** An item that is not priced for sale yet shows what it costs. */
export const shownPrice = (item: { sellingPrice?: number; unitPrice?: number; costPrice?: number }) =>
  item.sellingPrice || item.unitPrice || item.costPrice || 0;

export function categoryChoices(categories: readonly StoreCategory[], items: readonly Categorised[]): string[] {
  const names = new Map<string, string>();
  for (const name of [...categories.map((category) => category.name), ...items.map((item) => item.category)]) {
    if (name?.trim() && !names.has(keyOf(name))) names.set(keyOf(name), name.trim());
  }
  const needsGoods = !names.has(keyOf(GOODS)) && items.some(({ category }) => !keyOf(category));
  return [...(needsGoods ? [GOODS] : []), ...[...names.values()].toSorted()];
}

export function findCategoryId(text: string | undefined, categories: readonly StoreCategory[]): string | undefined {
  const wanted = keyOf(text);
  if (!wanted) return undefined;
  return categories.find(({ name, slug }) => keyOf(name) === wanted || keyOf(slug) === wanted)?.category_id;
}
