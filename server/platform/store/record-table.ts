import { plainLetters, searchWords } from '#contract/search-text.ts';
import { defineTables, selectPlaces, type Database, type SqlValue } from './database.ts';
import {
  anyOf,
  type Condition,
  type ListOptions,
  type Page,
  spelledIn,
  type Tests,
  withoutApostrophes,
} from './query.ts';

defineTables(`
  CREATE TABLE IF NOT EXISTS records (
    position INTEGER PRIMARY KEY,
    collection TEXT NOT NULL,
    tenant_id TEXT NOT NULL,
    id TEXT NOT NULL,
    trashed INTEGER NOT NULL DEFAULT 0,
    data TEXT NOT NULL,
    UNIQUE (collection, tenant_id, id)
  );
  CREATE INDEX IF NOT EXISTS records_in_order ON records (collection, tenant_id, trashed)`);

/** Names are written into the SQL text, since SQLite only picks an expression index by its literal form. */
function plainName(name: string): string {
  if (!/^[\w.-]+$/.test(name)) throw new Error(`"${name}" cannot name a collection or a field.`);
  return name;
}

const fieldValue = (field: string) => `json_extract(data, '$.${plainName(field)}')`;

export function defineFieldIndex(field: string): void {
  defineTables(`CREATE INDEX IF NOT EXISTS "records_by_${plainName(field)}"
    ON records (collection, ${fieldValue(field)}, tenant_id, trashed) WHERE ${fieldValue(field)} IS NOT NULL`);
}

/**
 * For lists in the order of days within each value of another field: the newest invoices are then read alone. By the
 * fields that it `holds`, records are counted and sorted without a look at them.
 */
export function defineOrderedIndex(group: string, orderBy: string, holds: readonly string[]): void {
  const columns = [orderBy, ...holds].map(fieldValue).join(', ');
  defineTables(`CREATE INDEX IF NOT EXISTS "records_by_${[group, orderBy, ...holds].map(plainName).join('_')}"
    ON records (collection, ${fieldValue(group)}, tenant_id, trashed, ${columns})
    WHERE ${fieldValue(group)} IS NOT NULL`);
}

export interface Selection extends ListOptions {
  collection: string;
  /** `null` searches every company. */
  tenantId: string | null;
  trashed: boolean;
  id?: string;
  where?: object | undefined;
  /** The order is that of an index, in which capitals would count. */
  isIndexed?: boolean;
}

const OPERATORS = [
  ['not', 'IS NOT'],
  ['from', '>='],
  ['to', '<='],
  ['above', '>'],
  ['below', '<'],
] as const;

function toSqlValue(value: unknown): SqlValue {
  if (typeof value === 'boolean') return Number(value);
  if (typeof value === 'string' || typeof value === 'number') return value;
  throw new TypeError('Records are looked up by text, number or boolean.');
}

function compare(column: string, operator: string, value: unknown): Condition[] {
  return value === undefined ? [] : [[`${column} ${operator} ?`, toSqlValue(value)]];
}

/** The values travel as one JSON list, so that one prepared statement serves any number of them. */
function among(column: string, values: readonly unknown[] | undefined): Condition[] {
  if (!values) return [];
  const orAbsent = values.includes(null) ? ` OR ${column} IS NULL` : '';
  return [[`(${column} IN (SELECT value FROM json_each(?))${orAbsent})`, JSON.stringify(values)]];
}

function isTests(value: unknown): value is Tests<unknown> {
  return typeof value === 'object' && value !== null;
}

function fieldConditions(field: string, wanted: unknown): Condition[] {
  const column = fieldValue(field);
  if (!isTests(wanted)) return compare(column, '=', wanted);
  return [
    ...among(column, wanted.in),
    ...OPERATORS.flatMap(([test, operator]) => compare(column, operator, wanted[test])),
  ];
}

function searchConditions(search: ListOptions['search']): Condition[] {
  if (!search) return [];
  const texts = search.fields.map((field) => `lower(${fieldValue(field)})`);
  const text = search.text?.trim();
  return [
    ...(text
      ? [anyOf(texts.map((field) => [`instr(${withoutApostrophes(field)}, lower(?))`, plainLetters(text)]))]
      : []),
    ...searchWords(search.words).map((word) => anyOf(texts.flatMap((field) => spelledIn(field, word)))),
  ];
}

function conditionsOf(selection: Selection) {
  const { collection, tenantId, trashed, id, where = {}, search, branchIds, conditions: further = [] } = selection;
  const conditions = [
    ...compare('collection', '=', collection),
    ...compare('tenant_id', '=', tenantId === null ? undefined : String(tenantId)),
    ...compare('trashed', '=', trashed),
    ...compare('id', '=', id),
    ...Object.entries(where).flatMap(([field, wanted]) => fieldConditions(field, wanted)),
    ...among(fieldValue('branchId'), branchIds && [...branchIds, '', null]),
    ...searchConditions(search),
    ...further,
  ];
  return {
    sql: conditions.map(([sql]) => sql).join(' AND '),
    values: conditions.flatMap(([, ...values]) => values),
  };
}

function orderOf({ orderBy, descending, isIndexed }: Selection): string {
  const collation = isIndexed ? '' : ' COLLATE NOCASE';
  const columns = orderBy ? [fieldValue(orderBy) + collation, 'position'] : ['position'];
  return columns.map((column) => `${column} ${descending ? 'DESC' : 'ASC'}`).join(', ');
}

export function selectRecords<Row>(db: Database, selection: Selection): Row[] {
  const { sql, values } = conditionsOf(selection);
  const rows = db.all<{ data: string }>(
    `SELECT data FROM records WHERE ${sql} ORDER BY ${orderOf(selection)} LIMIT ? OFFSET ?`,
    ...values,
    selection.limit ?? -1,
    selection.offset ?? 0,
  );
  return rows.map(({ data }): Row => JSON.parse(data));
}

/** One text for all rows, since parsing that is far faster than parsing each. */
export function selectFields<Row, Field extends keyof Row & string>(
  db: Database,
  selection: Selection,
  fields: readonly Field[],
): Pick<Row, Field>[] {
  const { sql, values } = conditionsOf(selection);
  // Read together, the fields cost one look through the record. The first stands twice, since a lone one comes unlisted.
  const paths = [...fields, ...fields.slice(0, 1)].map((field) => `'$.${plainName(field)}'`).join(', ');
  const found = db.first<{ rows: string }>(
    `SELECT json_group_array(json_extract(data, ${paths})) AS rows FROM records WHERE ${sql}`,
    ...values,
  );
  const rows: unknown[][] = JSON.parse(found?.rows ?? '[]');
  return rows.map((row) => {
    const record: Record<string, unknown> = {};
    for (const [index, field] of fields.entries()) record[field] = row[index] ?? undefined;
    return record as Pick<Row, Field>;
  });
}

const isByIndex = ({ search, conditions, readsIndex }: Selection) =>
  !search?.text && !search?.words && (readsIndex || !conditions?.length);

/** Where the matches lie, in their order. Where an index can, it sorts them before any record is read. */
export function placesOfRecords(db: Database, selection: Selection): number[] {
  const { sql, values } = conditionsOf(selection);
  const index = isByIndex(selection) ? '' : 'INDEXED BY records_in_order';
  return selectPlaces(
    db,
    `SELECT position AS place FROM records ${index} WHERE ${sql} ORDER BY ${orderOf(selection)} LIMIT ? OFFSET ?`,
    ...values,
    selection.limit ?? -1,
    selection.offset ?? 0,
  );
}

/** The records that are still in these places. */
export function recordsAt<Row>(db: Database, places: readonly number[]): Row[] {
  const rows = db.all<{ data: string }>(
    'SELECT data FROM json_each(?) AS shown JOIN records ON position = shown.value ORDER BY shown.key',
    JSON.stringify(places),
  );
  return rows.map(({ data }): Row => JSON.parse(data));
}

/** With a search, each record is looked through once, both for the page and for the total. */
export function pageOfRecords<Row>(db: Database, selection: Selection): Page<Row> {
  const { readsIndex, limit = -1, offset = 0 } = selection;
  if (isByIndex(selection) && readsIndex !== 'once') {
    const total = countRecords(db, selection);
    const isShort = readsIndex && limit >= 0;
    return { rows: isShort ? recordsAt(db, placesOfRecords(db, selection)) : selectRecords(db, selection), total };
  }
  const found = placesOfRecords(db, { ...selection, limit: undefined, offset: undefined });
  return { rows: recordsAt(db, found.slice(offset, limit < 0 ? undefined : offset + limit)), total: found.length };
}

export function countRecords(db: Database, selection: Selection): number {
  const { sql, values } = conditionsOf(selection);
  return db.first<{ count: number }>(`SELECT count(*) AS count FROM records WHERE ${sql}`, ...values)?.count ?? 0;
}
