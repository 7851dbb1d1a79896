/*
 * Supplies what the product lists share: the costed rows, the name and price columns, and the
 * click that opens a product's detail.
 */
import { rightToRecord } from '#contract/manufacturing/factory-roles.ts';
import { joined } from '#core/requests/joined.ts';
import { can } from '#core/session/rights.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { catalogueItems, costedCatalogue } from '#features/menu-catalogue/catalogue-data.ts';
import { type CatalogueItem, itemCost, mergedByName } from '#features/menu-catalogue/catalogue-item.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { modeWords } from '../mode-words.ts';

export type CostedProduct = CatalogueItem & { cost: number };

export const costedProducts = joined([catalogueItems, costedCatalogue], (): CostedProduct[] => {
  // Until the costed catalogue has data, these defaults give an empty list instead of an error.
  const { items = [], costs = new Map() } = costedCatalogue.data ?? {};
  // Rows are merged by name first, but `itemCost` still receives the full unmerged `items`.
  return mergedByName(items).map((item) => ({ ...item, cost: itemCost(item, items, costs) }));
});

export const nameColumn = () => textColumn<CatalogueItem>(modeWords().product, ({ name }) => name, { strong: true });

/**
 * A price of 0 becomes null, so it is not formatted as an amount.
 */
export const priceColumn = () =>
  numberColumn<CatalogueItem>(WORDS.price(), ({ price }) => price || null, { format: moneyText });

/**
 * The second argument is true only if the action type has a right and the user lacks it.
 */
export async function viewProduct({ id, action }: CatalogueItem): Promise<void> {
  const right = rightToRecord(action.actionType);
  const detail = await forDialog(import('#features/menu-catalogue/catalogue-detail.tsx'));
  detail?.viewCatalogueItem(id, right && !can(right));
}
