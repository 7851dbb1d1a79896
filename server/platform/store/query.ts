import type { SQLInputValue } from 'node:sqlite';
import { searchWords } from '#contract/search-text.ts';

type Scalar = string | number | boolean;

/** Tests on one field, all of which must hold. Days and moments compare as text. */
export interface Tests<Value> {
  /** `null` among the values stands for a record without the field. */
  in?: readonly (Value | null)[] | undefined;
  /** A record without the field passes. */
  not?: Value | undefined;
  /** `from` and `to` include their bound; `above` and `below` do not. */
  from?: Value | undefined;
  to?: Value | undefined;
  above?: Value | undefined;
  below?: Value | undefined;
}

/**
 * A list's filter on top-level fields: `{ status: { in: ['sent', 'paid'] }, issueDate: { from, to }, customerId }`.
 * `undefined` sets no condition, so a query's optional parts can be handed on as they are.
 */
export type Where<Row> = {
  [Field in keyof Row]?: Extract<Row[Field], Scalar> | Tests<Extract<Row[Field], Scalar>> | undefined;
};

/** The values that identify a record. None may be `undefined`, which would match every record. */
export type Match<Row> = { [Field in keyof Row]?: Extract<Row[Field], Scalar> };

/** On a record's `data`, with a value for each `?`. The text is never made of what a request says. */
export type Condition = [sql: string, ...values: SQLInputValue[]];

/** At least one of them must hold. */
export function anyOf(conditions: readonly Condition[]): Condition {
  return [`(${conditions.map(([sql]) => sql).join(' OR ')})`, ...conditions.flatMap(([, ...values]) => values)];
}

/** The same as `plainLetters` for a text that is in small letters. */
export const withoutApostrophes = (text: string) => `replace(replace(${text}, '''', ''), '’', '')`;

/** What `text`, which is in small letters, may hold of a word from `searchWords`. */
export function spelledIn(text: string, spellings: readonly string[]): Condition[] {
  return [...new Set(spellings)].map((spelling) => [`instr(${withoutApostrophes(text)}, ?)`, spelling]);
}

/** Every word of a search must stand in `text`, which is in small letters. */
export function wordsIn(text: string, search: string | undefined): Condition[] {
  return searchWords(search).map((word) => anyOf(spelledIn(text, word)));
}

export interface ListOptions<Field extends string = string> {
  /**
   * Keeps the records that hold this text in one of the fields, in capitals or not; or, for what a person types, each of
   * these words.
   */
  search?: { text?: string | undefined; words?: string | undefined; fields: readonly Field[] } | undefined;
  /** What no test of a single field can say. */
  conditions?: readonly Condition[] | undefined;
  /** The conditions only ask for what the collection's ordered index holds; `once` when they take long, as a search does. */
  readsIndex?: boolean | 'once' | undefined;
  /** Keeps the records of these branches, and those that belong to none. */
  branchIds?: readonly string[] | undefined;
  /** Texts are ordered without regard to capitals. Ties, and all records when absent, are in order of creation. */
  orderBy?: Field | undefined;
  descending?: boolean | undefined;
  limit?: number | undefined;
  offset?: number | undefined;
}

export interface Page<Row> {
  rows: Row[];
  /** How many records match, on all pages. */
  total: number;
}

function wholeNumber(text: string | undefined): number | undefined {
  return text && /^\d{1,9}$/.test(text) ? Number(text) : undefined;
}

/** Reads `limit` and `offset`, or a `page` counted from 1. What is not a whole number is passed over. */
export function pagingOf(
  query: { limit?: string | undefined; offset?: string | undefined; page?: string | undefined },
  { usual = 50, most = 500 } = {},
): { limit: number; offset: number } {
  const limit = Math.min(wholeNumber(query.limit) || usual, most);
  return { limit, offset: wholeNumber(query.offset) ?? ((wholeNumber(query.page) || 1) - 1) * limit };
}
