import { DEFAULT_CATALOG_SETTINGS } from '#contract/inventory/catalog.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item, ItemInput } from '#contract/inventory/item.ts';
import { nameKey } from '#contract/name-key.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { defineTextLookup } from '#server/platform/store/text-lookup.ts';
import { items } from '#server/stock/items.ts';
import { holdings } from '#server/stock/stock-records.ts';

export const catalogSettings = defineCompanyValue('catalog-settings', DEFAULT_CATALOG_SETTINGS, {
  module: 'inventory',
});

export interface Catalog {
  /** The item that an imported row is about: the one with its code, or with its name when it has no code. */
  match(input: ItemInput): Item | undefined;
  /** Stored twins keep theirs. */
  hasFreeBarcode(input: ItemInput, previous?: Item): boolean;
  save(input: ItemInput, previous?: Item): Item;
}

const itemsBy = {
  sku: defineTextLookup(items, 'sku', 'items_by_sku'),
  name: defineTextLookup(items, 'name', 'items_by_name'),
  barcode: defineTextLookup(items, 'barcode', 'items_by_barcode'),
};

/** The latest item with this code, name or barcode. */
const findItem = (context: TenantContext, key: keyof typeof itemsBy, text: string): Item | undefined =>
  itemsBy[key](context, text).at(-1);

export const itemNamed = (context: TenantContext, name: string) => findItem(context, 'name', name);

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

  const hasFreeBarcode = ({ barcode }: ItemInput, previous?: Item): boolean =>
    !barcode || nameKey(barcode) === nameKey(previous?.barcode) || !findItem(context, 'barcode', barcode);

  function checkUnique(input: ItemInput, previous?: Item): void {
    const { sku, name, barcode } = input;
    if (!hasFreeBarcode(input, previous)) {
      refuse(409, 'barcode_already_exists', [
        `Another item already has the barcode ${barcode}.`,
        `Bidhaa nyingine tayari ina msimbopau ${barcode}.`,
      ]);
    }
    if (sku && nameKey(sku) !== nameKey(previous?.sku) && findItem(context, 'sku', sku)) {
      refuse(409, 'sku_already_exists', [
        `Another item already has the code ${sku}.`,
        `Bidhaa nyingine tayari ina namba ${sku}.`,
      ]);
    }
    if (!allowDuplicateNames && nameKey(name) !== nameKey(previous?.name) && findItem(context, 'name', name)) {
      refuse(409, 'item_name_already_exists', [
        'Another item already has this name.',
        'Bidhaa nyingine tayari ina jina hili.',
      ]);
    }
  }

  return {
    hasFreeBarcode,
    match: ({ sku, name }) => (sku ? findItem(context, 'sku', sku) : findItem(context, 'name', name)),
    save(input, previous) {
      const fields = completed(input);
      checkUnique(fields, previous);
      if (fields.itemType === 'package') checkComponents(context, fields, previous?.itemId);
      if (previous) checkHeldStock(context, fields, previous);

      const draft = { ...fields, sku: fields.sku || previous?.sku || freeCode() };
      if (!previous) return items.insert(context, draft);
      const { itemId, name, earlierNames = [] } = previous;
      const isRenamed = nameKey(name) !== nameKey(fields.name);
      return items.update(context, itemId, {
        ...draft,
        ...(isRenamed && { earlierNames: [...new Set([...earlierNames, name])] }),
      });
    },
  };
}
