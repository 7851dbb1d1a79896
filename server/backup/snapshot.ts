/*
 * Turns a company's tables into one gzipped JSON object and back, and puts missing rows back from
 * it. Data goes out through takeSnapshot and packSnapshot. On the way in, unpackSnapshot has to
 * come first, because manifestOf and restoreTables look rows up by today's table names. The whole
 * snapshot is held in memory.
 */
import { gunzipSync, gzipSync } from 'node:zlib';
import type { ManifestTable, RestoreCounts, TableResult } from '#contract/backup/drive-backup.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { companyTables, type Row, type Table } from './company-tables.ts';
import { formerBackupName, inPresentShape } from './older-backups.ts';

/** All of one company's data, by table name. */
export type Snapshot = Record<string, Row[]>;

export function takeSnapshot(context: TenantContext): Snapshot {
  const tables = companyTables(context.db).map((table): [string, Row[]] => [table.name, table.read(context)]);
  // Empty tables are left out, so a name that is absent means no rows, and the manifest does not
  // list it.
  return Object.fromEntries(tables.filter(([, rows]) => rows.length > 0));
}

export function packSnapshot(snapshot: Snapshot): Uint8Array {
  return gzipSync(JSON.stringify(snapshot));
}

/** A backup of any age comes out with today's table names and shapes. */
export function unpackSnapshot({ db }: TenantContext, bytes: Uint8Array): Snapshot {
  const packed: Snapshot = JSON.parse(gunzipSync(bytes).toString());
  const tables = companyTables(db);
  const presentNames = new Set(tables.map(({ name }) => name));
  return Object.fromEntries(
    tables.flatMap(({ name, storedName }) => {
      const formerName = formerBackupName(storedName);
      // Today's name wins. The former name counts only while no present table bears it: if A
      // became B and there is a new A, the packed A belongs to that one and not to B.
      const rows = packed[name] ?? (presentNames.has(formerName) ? undefined : packed[formerName]);
      return rows ? [[name, inPresentShape(name, rows)]] : [];
    }),
  );
}

export function manifestOf({ db }: TenantContext, snapshot: Snapshot): ManifestTable[] {
  return companyTables(db).flatMap(({ name, primaryKey }) => {
    const rows = snapshot[name];
    return rows ? [{ name, rowCount: rows.length, primaryKey }] : [];
  });
}

function restoreTable(context: TenantContext, table: Table, rows: Row[]): TableResult & RestoreCounts {
  const result: TableResult & RestoreCounts = { table: table.name, written: 0, skipped: 0, failed: 0 };
  const putBack = table.restorer(context);
  for (const row of rows) {
    try {
      // A transaction for each row keeps one failure from stopping the rest. Of five rows, if
      // putBack answers false for two and throws for one, the result is written 2, skipped 2,
      // failed 1, with the message of the first failure only.
      result[context.db.transaction(() => putBack(row)) ? 'written' : 'skipped'] += 1;
    } catch (failure) {
      result.failed += 1;
      result.firstError ??= failure instanceof Error ? failure.message : String(failure);
    }
  }
  return result;
}

/** Brings back the rows that are missing, and leaves every row that exists as it is. */
export function restoreTables(context: TenantContext, snapshot: Snapshot, names: readonly string[]) {
  // Tables are restored in the order of companyTables, whatever the order of names. A chosen table
  // without rows in the snapshot still gets a result, all zeros.
  return companyTables(context.db)
    .filter((table) => names.includes(table.name))
    .map((table) => restoreTable(context, table, snapshot[table.name] ?? []));
}
