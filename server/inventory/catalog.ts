import { DEFAULT_CATALOG_SETTINGS } from '#contract/inventory/catalog.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item, ItemInput } from '#contract/inventory/item.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { defineTables } from '#server/platform/store/database.ts';
import { items } from '#server/stock/items.ts';
import { holdings } from '#server/stock/stock-records.ts';

export const catalogSettings = defineCompanyValue('catalog-settings', DEFAULT_CATALOG_SETTINGS, {
  module: 'inventory',
});

export interface Catalog {
  /** The item that an imported row is about: the one with its code, or with its name when it has no code. */
  match(input: ItemInput): Item | undefined;
  save(input: ItemInput, previous?: Item): Item;
}

const keyOf = (text: string | undefined) => text?.toLowerCase() ?? '';

const LIVE_ITEMS = `collection = '${items.name}' AND NOT trashed`;
const KEYS = { sku: "lower(json_extract(data, '$.sku'))", name: "lower(json_extract(data, '$.name'))" };

defineTables(`
  CREATE INDEX IF NOT EXISTS items_by_sku ON records (tenant_id, ${KEYS.sku}) WHERE ${LIVE_ITEMS};
  CREATE INDEX IF NOT EXISTS items_by_name ON records (tenant_id, ${KEYS.name}) WHERE ${LIVE_ITEMS}`);

/** The latest item with this code or name, in capitals or not. */
function findItem({ db, tenantId }: TenantContext, key: keyof typeof KEYS, text: string): Item | undefined {
  // SQLite only knows the capitals of English, so others are looked for in both forms.
  const found = db.first<{ data: string }>(
    `SELECT data FROM records INDEXED BY items_by_${key}
     WHERE ${LIVE_ITEMS} AND tenant_id = ? AND ${KEYS[key]} IN (lower(?), lower(?)) ORDER BY position DESC LIMIT 1`,
    tenantId,
    text.toLowerCase(),
    text.toUpperCase(),
  );
  return found && JSON.parse(found.data);
}

/** Fills in what follows from the other fields, so that every reader finds them in agreement. */
function completed(input: ItemInput): ItemInput {
  const isUntracked = Boolean(input.trackingMode) && input.trackingMode !== 'stocked';
  const itemType = input.itemType ?? (isUntracked ? 'service' : 'goods');
  const images = input.images ?? (input.imageUrl ? [input.imageUrl] : []);
  return {
    ...input,
    itemType,
    trackingMode: itemType === 'goods' ? 'stocked' : 'service',
    unitOfMeasure: input.unitOfMeasure || 'pcs',
    expiryDate: (input.tracksExpiry && input.expiryDate) || undefined,
    packageComponents: itemType === 'package' ? input.packageComponents : undefined,
    images,
    imageUrl: images[0],
  };
}

function checkComponents(context: TenantContext, { packageComponents = [] }: ItemInput, ownId?: string): void {
  if (packageComponents.length === 0)
    refuse(400, 'package_empty', ['Add at least one component item.', 'Ongeza angalau bidhaa moja.']);
  for (const { itemId } of packageComponents) {
    if (itemId === ownId || items.get(context, itemId).itemType === 'package') {
      refuse(400, 'package_in_package', [
        'A package cannot hold another package.',
        'Kifurushi hakiwezi kuwa na kifurushi kingine ndani.',
      ]);
    }
  }
}

function checkHeldStock(context: TenantContext, next: ItemInput, previous: Item): void {
  if (holdsStock(next) && next.currencyCode === previous.currencyCode) return;
  if (holdings.list(context, { itemId: previous.itemId }).some(({ quantity }) => quantity !== 0)) {
    refuse(409, 'item_has_stock', [
      'An item that holds stock keeps its type and its currency. Set its stock to 0 first.',
      'Bidhaa yenye stoki hubaki na aina na sarafu yake. Weka stoki yake kuwa 0 kwanza.',
    ]);
  }
  for (const { id } of holdings.list(context, { itemId: previous.itemId })) holdings.remove(context, id);
}

export function openCatalog(context: TenantContext): Catalog {
  const { allowDuplicateNames } = catalogSettings.read(context);

  function freeCode(): string {
    const code = nextNumber(context, 'SKU-', 5);
    return findItem(context, 'sku', code) ? freeCode() : code;
  }

  function checkUnique({ sku, name }: ItemInput, previous?: Item): void {
    if (sku && keyOf(sku) !== keyOf(previous?.sku) && findItem(context, 'sku', sku)) {
      refuse(409, 'sku_already_exists', [
        `Another item already has the code ${sku}.`,
        `Bidhaa nyingine tayari ina msimbo ${sku}.`,
      ]);
    }
    if (!allowDuplicateNames && keyOf(name) !== keyOf(previous?.name) && findItem(context, 'name', name)) {
      refuse(409, 'item_name_already_exists', [
        'Another item already has this name.',
        'Bidhaa nyingine tayari ina jina hili.',
      ]);
    }
  }

  return {
    match: ({ sku, name }) => (sku ? findItem(context, 'sku', sku) : findItem(context, 'name', name)),
    save(input, previous) {
      const fields = completed(input);
      checkUnique(fields, previous);
      if (fields.itemType === 'package') checkComponents(context, fields, previous?.itemId);
      if (previous) checkHeldStock(context, fields, previous);

      const draft = { ...fields, sku: fields.sku || previous?.sku || freeCode() };
      return previous ? items.update(context, previous.itemId, draft) : items.insert(context, draft);
    },
  };
}
