import { computed, signal } from '@preact/signals';
import { DEFAULT_CATALOG_SETTINGS, type CatalogSettings } from '#contract/inventory/catalog.ts';
import type { ExpiryAlerts } from '#contract/inventory/expiry.ts';
import type { Item } from '#contract/inventory/item.ts';
import type { StockBalance, StockMovement } from '#contract/inventory/stock.ts';
import { lang } from '#core/language.ts';
import { mapResult, succeed, type Result } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import { startingBranchId } from '#features/branch-select.tsx';
import { distinctCategories } from './categories.ts';
import { mergeCatalog, type Catalog } from './stock-item.ts';

const chosenBranchId = signal<string>();

/** The branch whose stock the page shows; empty for all of them. */
export const branchFilter = computed(() => chosenBranchId.value ?? startingBranchId());

/** `all` is said aloud, since without it the server would take the branch of the top bar. */
export const branchQuery = () => ({ branchId: branchFilter.peek() || 'all' });

export async function readBalances(query: { branchId: string; itemId?: string }): Promise<Result<StockBalance[]>> {
  const result = await tenantApi.get<{ balances: StockBalance[] }>('/inventory/stock-balances', { query });
  return mapResult(result, ({ balances }) => balances.filter(({ itemId }) => !query.itemId || itemId === query.itemId));
}

/** Asks without a limit, and pages on only where a server caps its reply. */
async function readItems(held: Item[] = [], limit?: number): Promise<Result<Item[]>> {
  const query = { limit, offset: held.length || undefined };
  const result = await tenantApi.get<{ items: Item[]; total?: number }>('/inventory/items', { query });
  if (!result.ok) return result;
  const { items, total = 0 } = result.data;
  const all = held.concat(items);
  return items.length > 0 && all.length < total ? readItems(all, limit ?? items.length) : succeed(all);
}

export const catalog = createResource<Catalog>(async () => {
  const [items, balances] = await Promise.all([readItems(), readBalances(branchQuery())]);
  return items.ok ? mapResult(balances, (rows) => mergeCatalog(items.data, rows)) : items;
});

export const storedCategories = createResource(() =>
  tenantApi.get<{ categories: { name: string }[] }>('/inventory/categories'),
);

export const categoryNames = computed(() =>
  distinctCategories([
    ...(catalog.data?.all.map(({ category }) => category) ?? []),
    ...(storedCategories.data?.categories.map(({ name }) => name) ?? []),
  ]),
);

function latestFirst(first: StockMovement, second: StockMovement): number {
  const [one, other] = [first.occurredAt + first.createdAt, second.occurredAt + second.createdAt];
  return Number(one < other) - Number(one > other);
}

export const movements = createResource(async () =>
  mapResult(await tenantApi.get<{ movements: StockMovement[] }>('/inventory/stock-movements'), (reply) =>
    reply.movements.toSorted(latestFirst),
  ),
);

export const lowStockAlerts = createResource(async () =>
  mapResult(
    await tenantApi.get<{ alerts: StockBalance[] }>('/inventory/low-stock-alerts', { query: branchQuery() }),
    ({ alerts }) => alerts,
  ),
);

export const expiryAlerts = createResource(() => tenantApi.get<ExpiryAlerts>('/inventory/expiry-alerts'));

export function normaliseSettings(reply: Partial<Record<keyof CatalogSettings, unknown>>): CatalogSettings {
  return {
    codeMode: reply.codeMode === 'part_number' ? 'part_number' : 'sku',
    allowDuplicateNames: reply.allowDuplicateNames === true,
    wholesalePricing: reply.wholesalePricing === true,
  };
}

export const storedSettings = createResource(async () =>
  mapResult(await tenantApi.get<CatalogSettings>('/inventory/catalog-settings'), normaliseSettings),
);

/** Labels and hints follow the defaults until the settings have been read. */
export const catalogSettings = computed(() => storedSettings.data ?? DEFAULT_CATALOG_SETTINGS);

export function codeLabel(): string {
  return catalogSettings.value.codeMode === 'part_number'
    ? lang('Part Number', 'Nambari ya Sehemu')
    : lang('SKU', 'Nambari ya Bidhaa');
}

/** After anything that changes an item or its stock. */
export function refreshStock(): void {
  for (const resource of [movements, catalog, lowStockAlerts, expiryAlerts]) resource.invalidate();
}

export function chooseBranch(branchId: string): void {
  chosenBranchId.value = branchId;
  catalog.invalidate();
  lowStockAlerts.invalidate();
}
