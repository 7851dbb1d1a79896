import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { ManifestTable, RestoreCounts, TableResult } from '#contract/backup/drive-backup.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { adoptTypedSuppliers } from '#server/platform/store/typed-suppliers.ts';
import { letOthersIn, takingTurns } from '#server/platform/turns.ts';
import { companyFolder } from './backup-folder.ts';
import type { StoredBackup } from './backup-store.ts';
import { companyTables, type Row, type Table } from './company-tables.ts';
import { formerBackupName, inPresentShape } from './older-backups.ts';
import { restoreBy } from './restore-rules.ts';
import { shareFile, uploadPath } from './write-backup.ts';

restoreBy('media-files', {
  afterwards(context, mediaId) {
    mkdirSync(context.mediaDir, { recursive: true });
    shareFile(uploadPath(companyFolder(context), mediaId), join(context.mediaDir, mediaId));
  },
});

/** The tables of today that a backup of any age holds, with the name and the number of rows that it gives them. */
function tablesIn({ db }: TenantContext, backup: StoredBackup) {
  const tables = companyTables(db);
  const presentNames = new Set(tables.map(({ name }) => name));
  return tables.flatMap((table) => {
    const formerName = formerBackupName(table.storedName);
    const found =
      backup.tables.find(({ name }) => name === table.name) ??
      backup.tables.find(({ name }) => name === formerName && !presentNames.has(name));
    return found ? [{ table, nameThere: found.name, rowCount: found.rowCount }] : [];
  });
}

export function manifestOf(context: TenantContext, backup: StoredBackup): ManifestTable[] {
  return tablesIn(context, backup).map(({ table: { name, primaryKey }, rowCount }) => ({ name, rowCount, primaryKey }));
}

const PORTION = 200;

function* inPortions<Row>(rows: Iterable<Row>): Generator<Row[]> {
  let some: Row[] = [];
  for (const row of rows) {
    some.push(row);
    if (some.length < PORTION) continue;
    yield some;
    some = [];
  }
  yield some;
}

async function restoreTable(context: TenantContext, table: Table, rows: Iterable<Row>) {
  const result: TableResult & RestoreCounts = { table: table.name, written: 0, skipped: 0, failed: 0 };
  const putBack = table.restorer(context);

  function restoreRow(row: Row): void {
    try {
      result[context.db.transaction(() => putBack(inPresentShape(table.name, row))) ? 'written' : 'skipped'] += 1;
    } catch (failure) {
      result.failed += 1;
      result.firstError ??= failure instanceof Error ? failure.message : String(failure);
    }
  }

  for (const some of inPortions(rows)) {
    context.db.transaction(() => some.forEach(restoreRow));
    // oxlint-disable-next-line no-await-in-loop -- others get their turn
    await letOthersIn();
  }
  return result;
}

/** More lost rows than this are not held in memory, but read once more. */
const MOST_HELD = 5000;

/** Reads a table to its end while others work, and so finds out whether it is damaged, too. */
async function lostRows(context: TenantContext, table: Table, rows: Iterable<Row>) {
  const othersTurn = takingTurns();
  const lost: Row[] = [];
  let count = 0;
  for (const row of rows) {
    count += 1;
    if (lost.length <= MOST_HELD && !table.holds(context, row)) lost.push(row);
    // oxlint-disable-next-line no-await-in-loop -- each row is a step of one long piece of work
    await othersTurn();
  }
  return lost.length > MOST_HELD ? { held: 0 } : { lost, held: count - lost.length };
}

/**
 * Brings back the rows that are missing, and leaves every row that exists as it is. Others can read all the while. What
 * they save waits, since it may rest on records of which only a part is back, unless one plain table alone lacks rows:
 * that comes back step by step, and after a failure a repeat brings the rest. All else comes back whole or not at all.
 */
export async function restoreTables(context: TenantContext, backup: StoredBackup, names: readonly string[]) {
  const found: ({ table: Table; nameThere: string } & Awaited<ReturnType<typeof lostRows>>)[] = [];
  for (const { table, nameThere } of tablesIn(context, backup)) {
    if (!names.includes(table.name)) continue;
    // oxlint-disable-next-line no-await-in-loop -- one after the other, so that others wait for no more than one step
    found.push({ table, nameThere, ...(await lostRows(context, table, backup.rows(nameThere))) });
  }
  const results: (TableResult & RestoreCounts)[] = [];

  async function writeLost(): Promise<void> {
    for (const { table, nameThere, lost = backup.rows(nameThere), held } of found) {
      const isWhole = Array.isArray(lost) && lost.length === 0;
      const result = isWhole
        ? { table: table.name, written: 0, skipped: 0, failed: 0 }
        : // oxlint-disable-next-line no-await-in-loop -- each table may need the one before
          await restoreTable(context, table, lost);
      results.push({ ...result, skipped: result.skipped + held });
    }
    context.db.transaction(() => adoptTypedSuppliers(context));
  }

  const lacking = found.filter(({ lost }) => lost?.length !== 0);
  const isAlone = lacking.length <= 1 && lacking.every(({ table }) => table.isPlain);
  await (isAlone ? writeLost() : context.db.alone(writeLost));
  return results;
}
