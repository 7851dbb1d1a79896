import { plainLetters } from '#contract/search-text.ts';
import { forEachInSlices } from '#core/in-slices.ts';
import { narrowingSearch } from '#ui/table/list-rules.ts';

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

// The whole catalogue is searched as the user types, so each item's text is made only once.
const searchTexts = new WeakMap<SearchableItem, SearchText>();

function searchText(item: SearchableItem): SearchText {
  const known = searchTexts.get(item);
  if (known) return known;
  const name = plainLetters(item.name);
  const codes = plainLetters(`${item.sku ?? ''}\n${item.barcode ?? ''}`);
  const category = plainLetters(item.category ?? '');
  const everything = `${name} ${codes} ${category} ${plainLetters(item.description ?? '')}`;
  const text = { name, codes, category, everything };
  searchTexts.set(item, text);
  return text;
}

export function prepareSearch(items: readonly SearchableItem[]): void {
  forEachInSlices(items, searchText);
}

function rank({ name, codes, category }: SearchText, query: string, asLaterWord: string): number {
  if (name.startsWith(query)) return 0;
  if (name.includes(query)) return name.includes(asLaterWord) ? 1 : 2;
  if (codes.includes(query)) return 3;
  return category.includes(query) ? 4 : 5;
}

interface Entry<Item> {
  item: Item;
  text: SearchText;
}

interface Match<Item> {
  item: Item;
  score: number;
  name: string;
}

function comesBefore<Item>(first: Match<Item>, second: Match<Item>): boolean {
  return first.score === second.score ? first.name < second.name : first.score < second.score;
}

function bestOf<Item>(entries: readonly Entry<Item>[], query: string, limit: number): Item[] {
  const asLaterWord = ` ${query}`;
  const best: Match<Item>[] = [];
  for (const { item, text } of entries) {
    const worst = best[limit - 1];
    // Once the list is full of the best rank, only an earlier name can enter it.
    if (worst?.score === 0 && text.name >= worst.name) continue;
    const match = { item, score: rank(text, query, asLaterWord), name: text.name };
    if (worst && !comesBefore(match, worst)) continue;
    best.splice(best.findLastIndex((earlier) => !comesBefore(match, earlier)) + 1, 0, match);
    best.length = Math.min(best.length, limit);
  }
  return best.map((match) => match.item);
}

/**
 * A search for the best `limit` items that hold every word typed, in any order: "clamp pipe" finds "Pipe clamp large".
 * Each further letter looks only through what the letters before it found.
 */
export function createItemSearch<Item extends SearchableItem>(items: readonly Item[], limit = 50) {
  const entries = items.map((item) => ({ item, text: searchText(item) }));
  const narrow = narrowingSearch(entries, ({ text }) => text.everything);
  let last: { query: string; best: Item[] } = { query: '', best: [] };
  return (typed: string): Item[] => {
    const query = plainLetters(typed.trim());
    if (query === '') return [];
    if (query !== last.query) last = { query, best: bestOf(narrow(query), query, limit) };
    return last.best;
  };
}
