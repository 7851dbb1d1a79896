import type { TenantContext } from '../context.ts';
import type { Collection, Stored } from './collection.ts';
import { defineTables } from './database.ts';

/** Finds live records by a name or a code, in capitals or not and oldest first, without reading the others. */
export function defineTextLookup<Row extends object, Id extends string>(
  collection: Collection<Row, Id>,
  field: keyof Row & string,
  index: string,
): (context: TenantContext, text: string) => Stored<Row>[] {
  const key = `lower(json_extract(data, '$.${field}'))`;
  const isLive = `collection = '${collection.name}' AND NOT trashed`;
  defineTables(`CREATE INDEX IF NOT EXISTS ${index} ON records (tenant_id, ${key}) WHERE ${isLive}`);
  return ({ db, tenantId }, text) =>
    db
      .all<{ data: string }>(
        // SQLite only knows the capitals of English, so others are looked for in both forms.
        `SELECT data FROM records INDEXED BY ${index}
         WHERE ${isLive} AND tenant_id = ? AND ${key} IN (lower(?), lower(?)) ORDER BY position`,
        tenantId,
        text.toLowerCase(),
        text.toUpperCase(),
      )
      .map(({ data }): Stored<Row> => JSON.parse(data));
}
