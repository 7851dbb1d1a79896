import { copyFileSync, existsSync, linkSync, mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { StatementSync } from 'node:sqlite';
import type { ManifestTable } from '#contract/backup/drive-backup.ts';
import { DamagedBackup, isOfEarlierVersion, readManifest, writeBackupFile, writeWhole } from './backup-file.ts';

/** Where a backup goes: the company's connected drive, or the server's own list. */
export type BackupKind = 'drive' | 'server';

const KINDS: BackupKind[] = ['drive', 'server'];
const UPLOADS_FOLDER = 'uploads';
export const BACKUP_ENDING = '.json.gz';

export const uploadPath = (folder: string, name: string) => join(folder, UPLOADS_FOLDER, name);

/** How the rows of one table are read. Their cells come out as `toCells` in `company-tables.ts` expects them. */
export interface ReadPlan extends Pick<Required<ManifestTable>, 'name' | 'primaryKey'> {
  sql: string;
  values: string[];
  /** The tables whose rows belong to a row of this one, by its primary key. */
  parts: { name: string; sql: string }[];
}

/** All that one backup needs, so that another thread can write it. */
export interface BackupJob {
  /** The company's own. */
  folder: string;
  kind: BackupKind;
  fileName: string;
  /** How many of the kind stay, with this one. */
  kept: number;
  tenantId: string;
  mediaDir: string;
  tables: ReadPlan[];
}

type Cells = Record<string, string | number | null>;
type Prepare = (sql: string) => Pick<StatementSync, 'all' | 'iterate'>;

/** Newest first. */
export function backupNames(folder: string, kind: BackupKind): string[] {
  const path = join(folder, kind);
  if (!existsSync(path)) return [];
  return readdirSync(path)
    .filter((name) => name.endsWith(BACKUP_ENDING))
    .toSorted()
    .toReversed();
}

/** An uploaded file never changes, so one copy serves every backup. */
function keepUploads(prepare: Prepare, { folder, tenantId, mediaDir }: BackupJob): string[] {
  const isKept = (name: string) => existsSync(uploadPath(folder, name));
  const names: string[] = [];
  const content = prepare('SELECT bytes FROM files WHERE name = ?');
  for (const { name } of prepare('SELECT name FROM files WHERE tenant_id = ?').iterate(tenantId)) {
    names.push(String(name));
    if (isKept(String(name))) continue;
    writeWhole(uploadPath(folder, String(name)), (passing) => {
      for (const { bytes } of content.all(String(name))) if (bytes instanceof Uint8Array) writeFileSync(passing, bytes);
    });
  }
  for (const { id } of prepare(`SELECT id FROM records WHERE collection = 'media-files' AND tenant_id = ?`).all(
    tenantId,
  )) {
    const original = join(mediaDir, String(id));
    if (!existsSync(original)) continue;
    names.push(String(id));
    shareFile(original, uploadPath(folder, String(id)));
  }
  return names;
}

/** A second name takes no room on the same disk, and outlives the first. */
export function shareFile(original: string, copy: string): void {
  if (existsSync(copy)) return;
  try {
    linkSync(original, copy);
  } catch {
    writeWhole(copy, (passing) => copyFileSync(original, passing));
  }
}

function* rowsOf(prepare: Prepare, { sql, values, primaryKey, parts }: ReadPlan): Generator<object> {
  const partReaders = parts.map((part) => ({ name: part.name, read: prepare(part.sql) }));
  for (const row of prepare(sql).iterate(...values)) {
    const cells = row as Cells;
    const key = primaryKey.map((column) => cells[column] ?? null);
    yield parts.length === 0
      ? { cells }
      : { cells, parts: Object.fromEntries(partReaders.map(({ name, read }) => [name, read.all(...key)])) };
  }
}

/** Lets go of the uploads that no backup tells of. */
function tidyUploads({ folder }: BackupJob): void {
  const paths = KINDS.flatMap((each) => backupNames(folder, each).map((name) => join(folder, each, name)));
  try {
    const needed = new Set(paths.flatMap((path) => (isOfEarlierVersion(path) ? [] : readManifest(path).uploads)));
    for (const name of readdirSync(join(folder, UPLOADS_FOLDER)))
      if (!needed.has(name)) rmSync(uploadPath(folder, name));
  } catch (failure) {
    // What a damaged backup needs is not known, so all of it stays.
    if (!(failure instanceof DamagedBackup)) throw failure;
  }
}

function writeTables(prepare: Prepare, job: BackupJob): void {
  const uploads = keepUploads(prepare, job);
  const counted = job.tables
    .map((plan) => {
      const [found] = prepare(`SELECT count(*) AS count FROM (${plan.sql})`).all(...plan.values);
      return { plan, rowCount: Number(found?.count) };
    })
    .filter(({ rowCount }) => rowCount > 0);
  const tables = counted.map(({ plan: { name, primaryKey }, rowCount }) => ({ name, rowCount, primaryKey }));
  const rows = counted.map(({ plan }) => rowsOf(prepare, plan));
  writeBackupFile(join(job.folder, job.kind, job.fileName), { tables, uploads }, rows);
}

/** Reads in one transaction, if the caller has opened one, whatever others write meanwhile. */
export function writeBackup(prepare: Prepare, job: BackupJob): void {
  const { folder, kind, kept } = job;
  mkdirSync(join(folder, kind), { recursive: true, mode: 0o700 });
  mkdirSync(join(folder, UPLOADS_FOLDER), { recursive: true });
  try {
    writeTables(prepare, job);
    for (const name of backupNames(folder, kind).slice(kept)) rmSync(join(folder, kind, name));
  } finally {
    // A backup that failed has copied uploads too.
    tidyUploads(job);
  }
}
