import { defineTables, type Database, type SqlValue } from './database.ts';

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

export interface Selection {
  collection: string;
  /** `null` searches every company. */
  tenantId: string | null;
  trashed: boolean;
  id?: string;
  /** Fields and the values they must equal; `undefined` sets no condition. */
  where?: object | undefined;
  limit?: number;
  newestFirst?: boolean;
}

function toSqlValue(value: unknown): SqlValue {
  if (typeof value === 'boolean') return Number(value);
  if (typeof value === 'string' || typeof value === 'number') return value;
  throw new TypeError('Records are looked up by text, number or boolean.');
}

function conditionsOf({ collection, tenantId, trashed, id, where = {} }: Selection) {
  const conditions: [column: string, value: unknown][] = [
    ['collection', collection],
    ['tenant_id', tenantId === null ? undefined : String(tenantId)],
    ['trashed', trashed],
    ['id', id],
    ...Object.entries(where).map(([field, value]): [string, unknown] => [fieldValue(field), value]),
  ];
  const given = conditions.filter(([, value]) => value !== undefined);
  return {
    sql: given.map(([column]) => `${column} = ?`).join(' AND '),
    values: given.map(([, value]) => toSqlValue(value)),
  };
}

export function selectRecords<Row>(db: Database, selection: Selection): Row[] {
  const { sql, values } = conditionsOf(selection);
  const rows = db.all<{ data: string }>(
    `SELECT data FROM records WHERE ${sql} ORDER BY position ${selection.newestFirst ? 'DESC' : 'ASC'} LIMIT ?`,
    ...values,
    selection.limit ?? -1,
  );
  return rows.map(({ data }): Row => JSON.parse(data));
}

export function countRecords(db: Database, selection: Selection): number {
  const { sql, values } = conditionsOf(selection);
  return db.first<{ count: number }>(`SELECT count(*) AS count FROM records WHERE ${sql}`, ...values)?.count ?? 0;
}
