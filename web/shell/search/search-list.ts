import { holdsTyped } from '#contract/search-text.ts';
import { dotted } from '#core/dotted.ts';
import type { Result } from '#core/requests/request.ts';
import type { SearchRecord } from '../page-declaration.ts';

/** So that one kind of record cannot crowd out the others. */
const MOST_OF_A_KIND = 5;

const nationalDigits = (text: string) => text.replace(/\D/g, '').replace(/^(0+|255)/, '');

/** A phone number is found in any spelling: 0754 finds 255754111222. */
function holdsQuery(texts: readonly (string | undefined)[], query: string): boolean {
  const digits = /^[\d\s+()-]{4,}$/.test(query) ? nationalDigits(query) : '';
  return texts.some(
    (text = '') => holdsTyped(text, query) || (digits.length > 2 && nationalDigits(text).startsWith(digits)),
  );
}

/** The records that hold the text as it was typed, else those that hold each of its words. */
export function holding<Row>(rows: readonly Row[], query: string, textsOf: (row: Row) => (string | undefined)[]) {
  const asTyped = rows.filter((row) => holdsQuery(textsOf(row), query));
  if (asTyped.length > 0 || !query.includes(' ')) return asTyped;
  return rows.filter((row) => query.split(' ').every((word) => holdsQuery(textsOf(row), word)));
}

/** Whether a record's number, or its name, was typed in full. It then comes before all that only mention it. */
export const isNameOf = (title: string, query: string) => title.toLowerCase() === query;

interface SearchedList<Row> {
  /** The page's own resource, so that the search reads no list twice. */
  list: { load(): Promise<Result<Row[]>> };
  badge: (row: Row) => string;
  /** The first is the record's title. The others are searched too, and stand below it. */
  texts: (row: Row) => (string | undefined)[];
  open: (row: Row) => unknown;
}

/** One kind of record for a page's `searchRecords`. Who may not read the list finds nothing in it. */
export async function searchList<Row>(query: string, searched: SearchedList<Row>): Promise<SearchRecord[]> {
  const rows = await searched.list.load();
  // The search then says that it is incomplete, and not that nothing was found.
  if (!rows.ok && rows.status !== 403) throw new Error('A searched list could not be read.');
  const found: SearchRecord[] = [];
  for (const row of rows.ok ? holding(rows.data, query, searched.texts) : []) {
    const [title = '', ...others] = searched.texts(row).filter((text) => text);
    const isNamed = isNameOf(title, query);
    if (!isNamed && found.length >= MOST_OF_A_KIND) continue;
    const hit = { title, sub: dotted(...others), badge: searched.badge(row), open: () => searched.open(row) };
    if (isNamed) found.unshift(hit);
    else found.push(hit);
  }
  return found.slice(0, MOST_OF_A_KIND);
}
