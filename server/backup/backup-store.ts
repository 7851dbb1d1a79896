/*
 * Lists, opens, downloads, measures and erases the backups that lie in a company's folder. A name
 * from outside is first matched against the listed files, and then opened as a `StoredBackup`,
 * which hides whether the file is in the present block format or the earlier single object. Rows
 * in the block format are read lazily, so damage can show up after opening, while a caller is
 * still going through them. `moveOutOfDatabase` brings backups that are still kept in SQL tables
 * into the same folders.
 */
import {
  createReadStream,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import type { ManifestTable } from '#contract/backup/drive-backup.ts';
import { sumBy } from '#contract/money.ts';
import { byteStream } from '#server/platform/byte-stream.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { defineTables } from '#server/platform/store/database.ts';
import { DamagedBackup, isOfEarlierVersion, packBlock, readManifest, readRows, UPLOADS } from './backup-file.ts';
import { companyFolder } from './backup-folder.ts';
import type { Row } from './company-tables.ts';
import { BACKUP_ENDING, type BackupKind, backupNames, uploadPath } from './write-backup.ts';

export interface BackupFile {
  name: string;
  createdAt: string;
  /**
   * Size of the stored file. A download can be larger, since the uploads are added to it.
   */
  bytes: number;
}

/**
 * Turns `2026-03-01T02-00-00-000Z` back into `2026-03-01T02:00:00.000Z`. The dashes of the date
 * lie inside the first group and stay. A name without such a moment gets an empty `createdAt`.
 */
const MOMENT = /(\d{4}-\d\d-\d\dT\d\d)-(\d\d)-(\d\d)-(\d{3}Z)/;

/** `2026-03-01T02-00-00-000Z`: a moment that can name a file. */
export const momentName = () => new Date().toISOString().replaceAll(/[:.]/g, '-');

/** Newest first. */
export function listBackupFiles(context: TenantContext, kind: BackupKind): BackupFile[] {
  const folder = companyFolder(context);
  return backupNames(folder, kind).map((name) => ({
    name,
    createdAt: name.match(MOMENT)?.[0].replace(MOMENT, '$1:$2:$3.$4') ?? '',
    bytes: statSync(join(folder, kind, name)).size,
  }));
}

/** Only a listed name leads to a file. */
function requirePath(context: TenantContext, kind: BackupKind, name: string): string {
  const folder = companyFolder(context);
  return backupNames(folder, kind).includes(name) ? join(folder, kind, name) : refuseAsMissing('backup');
}

/** One of the company's backups, read row by row. */
export interface StoredBackup {
  tables: Required<ManifestTable>[];
  rows(table: string): Iterable<Row>;
}

/** Earlier versions wrote one object: the rows by the name of their table. */
export function backupOfSnapshot(snapshot: Record<string, Row[]>): StoredBackup {
  // The old object holds nothing but rows, so the counts are taken from them and `id` is set as
  // the key of each table.
  const tables = Object.entries(snapshot).map(([name, rows]) => ({ name, rowCount: rows.length, primaryKey: ['id'] }));
  return { tables, rows: (table) => snapshot[table] ?? [] };
}

function openBackup(path: string): StoredBackup {
  if (isOfEarlierVersion(path)) {
    try {
      return backupOfSnapshot(JSON.parse(gunzipSync(readFileSync(path)).toString()));
    } catch {
      // Bad gzip and bad JSON both end up here, so that callers have one kind of failure to look
      // for.
      throw new DamagedBackup();
    }
  }
  const manifest = readManifest(path);
  return {
    tables: manifest.tables,
    // Blocks are numbered by the table's place in the manifest, counted from 1: the third table
    // has index 2 and lies in blocks marked 3. Each call reads the file anew from its start.
    rows: (table) =>
      readRows<Row>(
        path,
        manifest,
        manifest.tables.findIndex(({ name }) => name === table),
      ),
  };
}

/**
 * Whoever goes through the rows needs this around the loop as well, because `findBackup` has
 * returned by then. Other failures are passed on unchanged.
 */
export function refuseIfDamaged(failure: unknown): never {
  if (!(failure instanceof DamagedBackup)) throw failure;
  refuse(409, 'backup_damaged', [
    'This backup file is damaged, so nothing was changed. Choose another backup.',
    'Faili hili la nakala limeharibika, kwa hiyo hakuna kilichobadilishwa. Chagua nakala nyingine.',
  ]);
}

/** Its rows are read when they are asked for: see `refuseIfDamaged`. */
export function findBackup(context: TenantContext, kind: BackupKind, name: string): StoredBackup {
  const path = requirePath(context, kind, name);
  try {
    return openBackup(path);
  } catch (failure) {
    return refuseIfDamaged(failure);
  }
}

/**
 * Only one piece of an upload is encoded at a time. As base64, a full one grows to about 1.4
 * million characters.
 */
const PIECE_BYTES = 1024 * 1024;

/** The backup and, after its rows, every uploaded file that they tell of, so that the copy is whole by itself. */
async function* wholeBackup(folder: string, path: string): AsyncGenerator<Uint8Array> {
  // The file goes out as it is. Gzip members may follow one another, so more blocks can simply be
  // added behind it.
  yield* createReadStream(path);
  // These hold the content of uploads themselves and have no manifest block to read.
  if (isOfEarlierVersion(path)) return;
  for (const upload of readManifest(path).uploads) {
    // An upload of 2.5 MiB becomes three blocks, in order. Each piece is encoded by itself and may
    // end in padding, so a reader has to decode the pieces before joining them.
    for await (const piece of createReadStream(uploadPath(folder, upload), { highWaterMark: PIECE_BYTES }))
      yield packBlock(UPLOADS, `${JSON.stringify({ upload, base64: piece.toString('base64') })}\n`);
  }
}

export function downloadOf(context: TenantContext, kind: BackupKind, name: string): ReadableStream<Uint8Array> {
  // The path is looked up before the stream is made, so an unknown name is refused before any
  // bytes are sent.
  return byteStream(wholeBackup(companyFolder(context), requirePath(context, kind, name)));
}

export function backupBytes(context: TenantContext): number {
  const folder = companyFolder(context);
  // Reading a folder that does not exist would throw.
  if (!existsSync(folder)) return 0;
  const entries = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile());
  return sumBy(entries, ({ parentPath, name }) => statSync(join(parentPath, name)).size);
}

export function eraseBackups(context: TenantContext): void {
  // Deleted files cannot be rolled back, so they must outlast a transaction that fails.
  context.db.afterCommit(() => rmSync(companyFolder(context), { recursive: true, force: true }));
}

// Earlier versions kept the backups in the database that they are to replace.
defineTables(`
  CREATE TABLE IF NOT EXISTS server_backups (
    owner TEXT NOT NULL, filename TEXT NOT NULL, created_at TEXT NOT NULL, bytes BLOB NOT NULL, PRIMARY KEY (owner, filename)
  );
  CREATE TABLE IF NOT EXISTS sandbox_drive (
    owner TEXT NOT NULL, name TEXT NOT NULL, created_time TEXT NOT NULL, bytes BLOB NOT NULL, PRIMARY KEY (owner, name)
  )`);

/**
 * Table and column names cannot be bound as SQL values. They are written into the statements below
 * and must stay constants.
 */
const FORMER_PLACES = [
  { kind: 'server', table: 'server_backups', column: 'filename' },
  { kind: 'drive', table: 'sandbox_drive', column: 'name' },
] as const;

export function moveOutOfDatabase(context: TenantContext): void {
  const { db, tenantId } = context;
  for (const { kind, table, column } of FORMER_PLACES) {
    for (const { name } of db.all<{ name: string }>(
      `SELECT ${column} AS name FROM ${table} WHERE owner = ?`,
      tenantId,
    )) {
      // The content is fetched one backup at a time, since together they could fill the memory.
      const row = db.first<{ bytes: Uint8Array }>(
        `SELECT bytes FROM ${table} WHERE owner = ? AND ${column} = ?`,
        tenantId,
        name,
      );
      const folder = join(companyFolder(context), kind);
      mkdirSync(folder, { recursive: true, mode: 0o700 });
      if (row && name.endsWith(BACKUP_ENDING))
        writeFileSync(join(folder, name), row.bytes, { mode: 0o600, flush: true });
      // The row goes only after its file has been flushed to the disk. If writing throws, the row
      // is still there, and a second run writes the same file again.
      db.run(`DELETE FROM ${table} WHERE owner = ? AND ${column} = ?`, tenantId, name);
    }
  }
}
