import { computed, signal } from '@preact/signals';
import { DEFAULT_CATALOG_SETTINGS, type CatalogSettings } from '#contract/inventory/catalog.ts';
import type { ExpiryAlerts } from '#contract/inventory/expiry.ts';
import type { Item, NewItem } from '#contract/inventory/item.ts';
import { stockAlertFrom } from '#contract/inventory/served-records.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { failureText, mapResult, succeed, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { getActiveWarehouseId } from '#core/session/active-location.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { distinctCategories } from '#features/add-item/item-categories.ts';
import { EVERY_BRANCH, inBranch, startingBranchId } from '#features/branch-select.tsx';
import { readItemPage } from '#features/item-catalogue/read-items.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { mergeCatalog, type Catalog } from './stock-item.ts';

/** A write to an item or its stock outdates all that the page shows of either. */
export const inventoryData = createModuleData({
  supplies: () => ({ tenantId: tenantId() }),
  changes: {
    '/inventory/categories': ['/inventory/categories'],
    '/inventory/catalog-settings': ['/inventory/catalog-settings'],
    '/inventory/wholesale': ['/inventory/wholesale'],
  },
});

/** One shop or warehouse, else a branch, else all of them. */
export interface StockPlace {
  branchId: string;
  warehouseId: string;
}

/** False for a server whose balances name no shop: there a branch is counted as a whole. */
export const keepsStockByShop = signal(true);

const chosenPlace = signal<StockPlace>();

/** Whose stock the page shows. */
export const shownPlace = computed<StockPlace>(() => {
  const place = chosenPlace.value ?? { branchId: startingBranchId(), warehouseId: getActiveWarehouseId() };
  return keepsStockByShop.value ? place : { ...place, warehouseId: '' };
});

/** Asks for one place, whichever is chosen at the top of the screen. */
export function inPlace({ branchId, warehouseId }: StockPlace) {
  const isChosen = warehouseId === getActiveWarehouseId();
  return isChosen || !branchId
    ? inBranch(branchId)
    : { query: { branchId }, headers: headersAt({ branchId, warehouseId }) };
}

/** For stock that is about to be corrected: a copy that the device kept would take off again what was sold since. */
export const AS_IT_IS_NOW = { cache: 'no-store' } as const;

/** Lets the server refuse a correction worked out from a count, if somebody has counted the same since. */
export const countVersion = (lastCountId: string | null | undefined): Record<string, string> =>
  lastCountId === undefined ? {} : { 'X-Record-Version': lastCountId ?? 'none' };

/** The balances of a branch name the shop of each, and only those of the place are picked. */
export async function readBalances(place: StockPlace, freshness: Partial<typeof AS_IT_IS_NOW> = {}) {
  const input = { ...inPlace(place), ...freshness };
  const result = await inventoryData.rows('GET /inventory/stock-balances', 'balances', input);
  if (result.ok && result.data.length > 0) keepsStockByShop.value = result.data.every((row) => row.warehouseId);
  return mapResult(result, (rows) => rows.filter((row) => isIn(place, row)));
}

export function isIn({ warehouseId }: StockPlace, row: { warehouseId?: string | undefined }): boolean {
  return !warehouseId || !row.warehouseId || row.warehouseId === warehouseId;
}

/** Asks without a limit, and pages on only where a server caps its reply. */
async function readItems(held: Item[] = [], limit?: number): Promise<Result<Item[]>> {
  const result = await readItemPage(limit ? { limit, offset: held.length } : {});
  if (!result.ok) return result;
  const { items, total } = result.data;
  const all = held.concat(items);
  return items.length > 0 && all.length < total ? readItems(all, limit ?? items.length) : succeed(all);
}

export const catalog = follow(
  createResource<Catalog>(
    async () => {
      const [items, balances] = await Promise.all([readItems(), readBalances(shownPlace.peek())]);
      return items.ok ? mapResult(balances, (rows) => mergeCatalog(items.data, rows)) : items;
    },
    {
      tellStale: (failure) =>
        toast(lang('Failed to load products: ', 'Imeshindwa kupakia bidhaa: ') + failureText(failure), 'error'),
    },
  ),
  '/inventory/items',
);

export function updateItem({ itemId }: Item, changes: Partial<NewItem>) {
  const body = { ...changes, createdByUserId: actingUserId() };
  return inventoryData.call('PUT /inventory/items/:itemId', { params: { itemId }, body });
}

export const storedCategories = inventoryData.list('GET /inventory/categories', 'categories');

export const categoryNames = computed(() =>
  distinctCategories([
    ...(catalog.data?.all.map(({ category }) => category) ?? []),
    ...(storedCategories.data?.map(({ name }) => name) ?? []),
  ]),
);

export const lowStockAlerts = follow(
  createResource(async () => {
    const place = shownPlace.peek();
    return mapResult(await inventoryData.rows('GET /inventory/low-stock-alerts', 'alerts', inPlace(place)), (rows) =>
      rows.map(stockAlertFrom).filter((row) => isIn(place, row)),
    );
  }),
  '/inventory/low-stock-alerts',
);

/** The alerts are one for each location. A product that is low in two shops is one product. */
export const lowProductIds = computed(
  () => lowStockAlerts.data && new Set(lowStockAlerts.data.map((alert) => alert.itemId || alert.itemName)),
);

const NOTHING_EXPIRES: ExpiryAlerts = { alerts: [], expiredCount: 0, expiringSoonCount: 0, expiredValue: 0 };

export const expiryAlerts = follow(
  createResource(async () =>
    mapResult(await inventoryData.call('GET /inventory/expiry-alerts', { headers: EVERY_BRANCH }), (reply) => ({
      ...NOTHING_EXPIRES,
      ...reply,
    })),
  ),
  '/inventory/expiry-alerts',
);

export function normaliseSettings(reply: Partial<Record<keyof CatalogSettings, unknown>>): CatalogSettings {
  return {
    codeMode: reply.codeMode === 'part_number' ? 'part_number' : 'sku',
    allowDuplicateNames: reply.allowDuplicateNames === true,
    wholesalePricing: reply.wholesalePricing === true,
  };
}

export const storedSettings = createResource(async () =>
  mapResult(await inventoryData.call('GET /inventory/catalog-settings'), normaliseSettings),
);

/** Labels and hints follow the defaults until the settings have been read. */
export const catalogSettings = computed(() => storedSettings.data ?? DEFAULT_CATALOG_SETTINGS);

export function codeLabel(): string {
  return catalogSettings.value.codeMode === 'part_number'
    ? lang('Part Number', 'Nambari ya Sehemu')
    : lang('SKU', 'Nambari ya Bidhaa');
}

export function showPlace(place: StockPlace): void {
  chosenPlace.value = place;
  catalog.restart();
  lowStockAlerts.restart();
}
