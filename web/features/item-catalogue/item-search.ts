import { forEachInSlices } from '#core/in-slices.ts';

export interface SearchableItem {
  name: string;
  sku?: string;
  barcode?: string;
  category?: string;
  description?: string;
}

interface SearchText {
  name: string;
  codes: string;
  category: string;
  everything: string;
}

// The whole catalogue is searched as the user types, so each item is lower-cased only once.
const searchTexts = new WeakMap<SearchableItem, SearchText>();

function searchText(item: SearchableItem): SearchText {
  const known = searchTexts.get(item);
  if (known) return known;
  const name = item.name.toLowerCase();
  const codes = `${item.sku ?? ''}\n${item.barcode ?? ''}`.toLowerCase();
  const category = (item.category ?? '').toLowerCase();
  const everything = `${name} ${codes} ${category} ${(item.description ?? '').toLowerCase()}`;
  const text = { name, codes, category, everything };
  searchTexts.set(item, text);
  return text;
}

export function prepareSearch(items: readonly SearchableItem[]): void {
  forEachInSlices(items, searchText);
}

function rank({ name, codes, category }: SearchText, query: string): number {
  if (name.startsWith(query)) return 0;
  if (name.includes(` ${query}`)) return 1;
  if (name.includes(query)) return 2;
  if (codes.includes(query)) return 3;
  return category.includes(query) ? 4 : 5;
}

interface Match<Item> {
  item: Item;
  score: number;
  name: string;
}

function comesBefore<Item>(first: Match<Item>, second: Match<Item>): boolean {
  return first.score === second.score ? first.name < second.name : first.score < second.score;
}

/** The best `limit` items that hold every word typed, in any order: "clamp pipe" finds "Pipe clamp large". */
export function searchItems<Item extends SearchableItem>(items: readonly Item[], typed: string, limit = 50): Item[] {
  const query = typed.trim().toLowerCase();
  if (query === '') return [];
  const words = query.split(/\s+/u);
  const best: Match<Item>[] = [];
  for (const item of items) {
    const text = searchText(item);
    if (!words.every((word) => text.everything.includes(word))) continue;
    const match = { item, score: rank(text, query), name: text.name };
    const place = best.findLastIndex((earlier) => !comesBefore(match, earlier)) + 1;
    if (place >= limit) continue;
    best.splice(place, 0, match);
    best.length = Math.min(best.length, limit);
  }
  return best.map((match) => match.item);
}
