import { nameKey } from '#contract/name-key.ts';
import type { TenantContext } from '../context.ts';
import type { Collection, Stored } from './collection.ts';
import { defineTables } from './database.ts';
import { nameKeyIn } from './name-key-in.ts';

/** Finds live records by a name or a code, typed as people do and oldest first, without reading the others. */
export function defineTextLookup<Row extends object, Id extends string>(
  collection: Collection<Row, Id>,
  field: keyof Row & string,
  index: string,
): (context: TenantContext, text: string) => Stored<Row>[] {
  const key = nameKeyIn(`json_extract(data, '$.${field}')`);
  const isLive = `collection = '${collection.name}' AND NOT trashed`;
  // Without "_key", older data keep an index of another rule.
  defineTables(`DROP INDEX IF EXISTS ${index};
    CREATE INDEX IF NOT EXISTS ${index}_key ON records (tenant_id, ${key}) WHERE ${isLive}`);
  return ({ db, tenantId }, text) =>
    db
      .all<{ data: string }>(
        // SQLite only knows the capitals of English, so others are looked for in both forms.
        `SELECT data FROM records INDEXED BY ${index}_key
         WHERE ${isLive} AND tenant_id = ? AND ${key} IN (lower(?), lower(?)) ORDER BY position`,
        tenantId,
        nameKey(text),
        nameKey(text).toUpperCase(),
      )
      .map(({ data }): Stored<Row> => JSON.parse(data));
}
