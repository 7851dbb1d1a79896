import { holdsTyped } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { catalogueItems, materialLines } from '#features/menu-catalogue/catalogue-data.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { orders, products } from '../factory/factory-data.ts';
import { orderStatuses, statusOf } from '../factory/orders/order-terms.ts';
import { viewProduct } from '../factory/products/product-columns.ts';
import { chooseLocation } from '../locations/location-sync.ts';
import { locationFullName, locationKindLabel } from '../locations/location-words.ts';
import { locations } from '../locations/locations.ts';

const viewOrder = async (number: string) =>
  (await forDialog(import('../factory/orders/order-detail.tsx')))?.openOrderDetail(number);

export const SEARCHED_LISTS = [materialLines, catalogueItems, orders];

/** Among the lists in hand. The query is in lower case. */
export function searchMatches(query: string): SearchRecord[] {
  if (!query) return [];
  const found = <Row>(
    rows: readonly Row[] | undefined,
    nameOf: (row: Row) => string,
    rest: (row: Row) => Omit<SearchRecord, 'title'>,
  ) =>
    (rows ?? []).filter((row) => holdsTyped(nameOf(row), query)).map((row) => ({ title: nameOf(row), ...rest(row) }));
  const named = ({ name }: { name: string }) => name;

  return [
    ...found(materialLines.data, named, () => ({
      badge: lang('Material', 'Malighafi'),
      open: () => showSection('materials'),
    })),
    ...found(products.data, named, () => ({ badge: WORDS.product(), open: () => showSection('products') })),
    ...found(
      orders.data,
      (order) => `${order.productName} · ${order.orderNumber}`,
      (order) => ({
        badge: lang('Order', 'Agizo'),
        sub: orderStatuses.label(statusOf(order)),
        open: () => viewOrder(order.orderNumber),
      }),
    ),
    ...found(catalogueItems.data, named, (item) => ({
      badge: lang('Menu item', 'Bidhaa ya menyu'),
      sub: item.category,
      open: () => viewProduct(item),
    })),
    ...found(locations(), named, (place) => ({
      badge: locationKindLabel(place.kind),
      sub: place.parentId && locationFullName(place),
      open: () => chooseLocation(place),
    })),
  ];
}

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  await Promise.all(SEARCHED_LISTS.map((list) => list.load()));
  return searchMatches(query.trim());
}
