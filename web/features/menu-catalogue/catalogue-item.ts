import {
  detailNumber,
  type Details,
  detailText,
  type ItemRow,
  itemRows,
  type ManufacturingAction,
} from '#contract/manufacturing/action.ts';
import { CATALOGUE_PRICE_KEYS, catalogueName } from '#contract/manufacturing/trade-lines.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { isSameName, nameKey } from '#contract/name-key.ts';
import { recipeCost, type UnitCosts } from '../manufacturing-records/materials.ts';
import { restated } from '../manufacturing-records/record-money.ts';

/** What the member says of a dish, a drink, a resale item or a combo. */
export interface CatalogueEntry {
  name: string;
  /** In shillings; 0 when it is asked for at each sale. */
  price: number;
  description: string;
  category: string;
  imageUrl: string;
  /** `food`, `drink`, `resale` or `combo`. */
  itemType: string;
  isCombo: boolean;
  recipe: ItemRow[];
  comboItems: ItemRow[];
}

export interface CatalogueItem extends CatalogueEntry {
  id: string;
  action: ManufacturingAction;
}

/** What a page does with an item besides keeping it, such as charging it to a guest. */
export interface ItemUse {
  label: string;
  run: (item: CatalogueItem) => unknown;
}

const USUAL_ITEM_TYPES = new Map([
  ['drink-item', 'drink'],
  ['resale-item', 'resale'],
  ['menu-group', 'combo'],
]);

function readItem(action: ManufacturingAction): CatalogueItem {
  const { details } = action;
  const comboItems = itemRows(details.comboItems).map((part) => ({ ...part, qty: part.qty ?? 1 }));
  return {
    id: action.actionId,
    action,
    name: catalogueName(details),
    price: roundMoney(restated(detailNumber(details, ...CATALOGUE_PRICE_KEYS), details)),
    description: detailText(details, 'description', 'Description'),
    category: detailText(details, 'category', 'Category', 'Kundi'),
    imageUrl: detailText(details, 'imageUrl', 'image'),
    itemType: detailText(details, 'itemType') || (USUAL_ITEM_TYPES.get(action.actionType) ?? 'food'),
    isCombo: (Boolean(details.isCombo) && details.isCombo !== 'false') || comboItems.length > 0,
    recipe: itemRows(details.items),
    comboItems,
  };
}

export function parseCatalogue(actions: readonly ManufacturingAction[]): CatalogueItem[] {
  return actions.map(readItem).filter(({ name }) => name);
}

/** The first of a name stays; a later one only fills in a missing price, recipe or picture. */
export function mergedByName(items: readonly CatalogueItem[]): CatalogueItem[] {
  const kept = new Map<string, CatalogueItem>();
  for (const item of items) {
    const first = kept.get(nameKey(item.name)) ?? item;
    kept.set(nameKey(item.name), {
      ...first,
      price: first.price || item.price,
      recipe: first.recipe.length > 0 ? first.recipe : item.recipe,
      imageUrl: item.imageUrl || first.imageUrl,
    });
  }
  return [...kept.values()];
}

/** Of one unit, in shillings. A part of a combo costs its recipe, or what it was bought at. */
export function itemCost(
  { recipe, isCombo, comboItems }: Pick<CatalogueEntry, 'recipe' | 'isCombo' | 'comboItems'>,
  items: readonly CatalogueItem[],
  costs: UnitCosts,
): number {
  const partCost = (part: ItemRow) => {
    const made = recipeCost(items.find(({ name }) => isSameName(name, part.name))?.recipe ?? [], costs);
    return made > 0 ? made * (part.qty ?? 1) : recipeCost([{ ...part, qty: part.qty ?? 1 }], costs);
  };
  return roundMoney(recipeCost(recipe, costs) + sumBy(isCombo ? comboItems : [], partCost));
}

/** A whole percentage, below 0 when the item sells at a loss. */
export const marginOf = (price: number, cost: number) => Math.round((1 - cost / price) * 100);

export function recordTypeOf({ itemType, isCombo }: CatalogueEntry): string {
  if (itemType === 'drink' || itemType === 'resale') return `${itemType}-item`;
  return isCombo ? 'menu-group' : 'menu-item';
}

export function catalogueDetails(entry: CatalogueEntry, cost: number): Details {
  const name = entry.name.trim();
  return {
    name,
    'Jina la chakula': name,
    'Bei (TZS)': String(entry.price),
    description: entry.description.trim(),
    category: entry.category.trim(),
    itemType: entry.itemType,
    imageUrl: entry.imageUrl,
    isCombo: entry.isCombo,
    items: entry.recipe,
    comboItems: entry.isCombo ? entry.comboItems.map((part) => ({ name: part.name, qty: part.qty || 1 })) : [],
    'Cost price': cost,
  };
}
