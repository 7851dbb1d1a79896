import { computed, untracked } from '@preact/signals';
import type { Item } from '#contract/inventory/item.ts';
import { itemFrom } from '#contract/inventory/served-records.ts';
import { plainLetters } from '#contract/search-text.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { providePictureCatalogue } from '#documents/layouts/picture-sources.ts';
import { createItemSearch, prepareSearch } from './item-search.ts';
import { readItemPage } from './read-items.ts';

const FRESH_FOR_MS = 60_000;
const MOST_FURTHER_PAGES = 40;
const MOST_MATCHES = 50;

let readAt = 0;

/** Asked for without a limit, which the server would cap. A server that pages anyway is asked for the rest. */
async function readCatalogue(): Promise<Result<Item[]>> {
  const first = await readItemPage();
  if (!first.ok) return first;
  const { items, total } = first.data;
  const limit = items.length;
  const pagesLeft = limit === 0 ? 0 : Math.min(Math.ceil(total / limit) - 1, MOST_FURTHER_PAGES);
  const rest = await Promise.all(
    Array.from({ length: pagesLeft }, (_, page) => readItemPage({ offset: (page + 1) * limit, limit })),
  );
  const lost = rest.find((page) => !page.ok);
  if (lost) return lost;
  readAt = Date.now();
  const all = items.concat(...rest.map((page) => (page.ok ? page.data.items : [])));
  prepareSearch(all);
  return succeed(all);
}

export const catalogue = createResource(readCatalogue);

providePictureCatalogue(() => untracked(() => catalogue.data) ?? []);

/** Answers at once from a catalogue in hand, and renews one older than a minute behind the scenes. */
export function fetchInventoryItems(): Promise<Result<Item[]>> {
  const state = catalogue.state.peek();
  if (state.status !== 'loaded') return catalogue.load();
  if (Date.now() - readAt > FRESH_FOR_MS) {
    readAt = Date.now();
    void catalogue.reload({ quietly: true });
  }
  return Promise.resolve(succeed(state.data));
}

/** Adds items that were just created, or that only the server knew. */
export function mergeInventoryItems(found: readonly Item[]): void {
  const ids = new Set(found.map(({ itemId }) => itemId));
  if (ids.size > 0) catalogue.update((items) => [...items.filter(({ itemId }) => !ids.has(itemId)), ...found]);
}

export function knownItem(itemId: string | undefined): Item | undefined {
  return itemId ? catalogue.data?.find((item) => item.itemId === itemId) : undefined;
}

const deletedIds = new Set<string>();

/** Only what the server has said to be gone: an item may be newer than the catalogue in hand. */
export const isDeletedItem = (itemId: string | undefined): boolean => itemId !== undefined && deletedIds.has(itemId);

/** Before a stored document's lines go into another: reads the catalogue, and asks for those of their items that it lacks. */
export async function fetchItemsOf(lines: readonly { productId?: string | undefined }[]): Promise<void> {
  if (!(await fetchInventoryItems()).ok) return;
  const lacking = new Set(lines.flatMap(({ productId }) => (productId && !knownItem(productId) ? productId : [])));
  const found = await Promise.all(
    [...lacking].map(async (itemId) => {
      const item = await companyData.call('GET /inventory/items/:itemId', { params: { itemId }, bare: true });
      if (item.ok) return itemFrom(item.data);
      if (item.status === 404) deletedIds.add(itemId);
      return [];
    }),
  );
  mergeInventoryItems(found.flat());
}

export const isOnSale = ({ status }: Item) => status !== 'inactive' && status !== 'archived';

const searchCatalogue = computed(() => createItemSearch(catalogue.data ?? [], MOST_MATCHES));

/** The matches in the catalogue in hand. */
export function knownMatches(typed: string): Item[] {
  return searchCatalogue.value(typed).filter(isOnSale);
}

const byName = computed(() => {
  const named = new Map<string, Item[]>();
  for (const item of (catalogue.data ?? []).filter(isOnSale)) {
    for (const name of new Set([item.name, item.sku, item.barcode].map((text = '') => plainLetters(text.trim()))))
      named.set(name, [...(named.get(name) ?? []), item]);
  }
  return named;
});

/** The items on sale whose whole name or code this is. */
export const itemsNamed = (text: string): Item[] => (text.trim() && byName.value.get(plainLetters(text.trim()))) || [];

export const isBarcode = (text: string, { barcode = '' }: Pick<Item, 'barcode'>): boolean =>
  barcode.trim() !== '' && plainLetters(barcode.trim()) === plainLetters(text.trim());

/** Searches the catalogue in hand, and asks the server only when nothing there matches. */
export async function findItems(typed: string): Promise<Result<Item[]>> {
  const loaded = await fetchInventoryItems();
  const search = typed.trim().toLowerCase();
  // Asked for an empty text too: the search is then ready before the first letter.
  const matches = knownMatches(search);
  if (search === '') return mapResult(loaded, (items) => items.slice(0, MOST_MATCHES).filter(isOnSale));
  if (matches.length > 0) return succeed(matches);

  const asked = await readItemPage({ search, limit: MOST_MATCHES });
  if (asked.ok) mergeInventoryItems(asked.data.items);
  return mapResult(asked, ({ items }) => createItemSearch(items)(search).filter(isOnSale));
}

/** The server keeps item pictures under its API, and gives their paths without that prefix. */
export function pictureAddress(stored: string | undefined): string {
  const address = stored?.trim() ?? '';
  return address.startsWith('/') && !address.startsWith('/api/') ? `/api${address}` : address;
}

export function itemPicture(item: Pick<Item, 'imageUrl' | 'images'> | undefined): string {
  return pictureAddress(item?.imageUrl || item?.images?.[0]);
}

/** A stored "pcs" is the old default of a line, and gives way to the unit in which its item is really sold. */
export function resolveDocumentLineUnit(line: { productId?: string; unitOfMeasure?: string; unit?: string }): string {
  const stored = (line.unitOfMeasure || line.unit || '').trim();
  const isDefault = stored === '' || stored.toLowerCase() === 'pcs';
  return (isDefault && knownItem(line.productId)?.unitOfMeasure) || stored;
}
