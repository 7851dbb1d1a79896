import { Worker } from 'node:worker_threads';
import { inBoth } from '#contract/both-languages.ts';
import { fieldsOf } from '#contract/fields.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { isDiskFull } from '#server/platform/store/database.ts';
import { companyFolder } from './backup-folder.ts';
import { companyTables } from './company-tables.ts';
import { type BackupJob, type BackupKind, writeBackup } from './write-backup.ts';

/** By company and kind. */
const underway = new Map<string, string>();
/** One company after another, so that a night's backups never fill the memory. */
let queue = Promise.resolve();

function runInThread(database: string, job: BackupJob): Promise<void> {
  return new Promise((resolve, reject) => {
    const thread = new Worker(new URL('backup-thread.ts', import.meta.url), {
      workerData: { database, job },
      // It makes much that is soon let go, which would else pile up to some 150 MB.
      resourceLimits: { maxYoungGenerationSizeMb: 8 },
    });
    thread.unref();
    thread.once('error', reject);
    thread.once('exit', () => resolve());
  });
}

/** What went wrong, in the words that both backup screens show. */
function inWords(failure: unknown, { folder }: BackupJob): string {
  if (isDiskFull(failure))
    return inBoth([
      'The disk of the server is full. Make room for backups.',
      'Diski ya seva imejaa. Ongeza nafasi ya nakala.',
    ]);
  const { code, syscall }: { code?: unknown; syscall?: unknown } = fieldsOf(failure);
  const reason = failure instanceof Error ? failure.message : String(failure);
  // On a read-only disk, a folder that cannot be made is reported as one that is missing.
  if (['EACCES', 'EPERM', 'EROFS', 'ENOTDIR', 'EEXIST'].includes(String(code)) || syscall === 'mkdir')
    return inBoth([`The folder ${folder} cannot be written to.`, `Haiwezekani kuandika kwenye folda ${folder}.`]);
  return inBoth([`The backup could not be made: ${reason}`, `Nakala haikuweza kutengenezwa: ${reason}`]);
}

function failureOf(work: () => void): unknown {
  try {
    work();
    return undefined;
  } catch (failure) {
    return failure;
  }
}

export interface BackupRun {
  kind: BackupKind;
  fileName: string;
  kept: number;
  /** In a transaction of its own. `failed` says why there is no backup. */
  afterwards(failed?: string): void;
}

export const isBackupUnderway = ({ tenantId }: TenantContext, kind: BackupKind) => underway.has(`${kind} ${tenantId}`);

/**
 * Starts to write a backup, and answers its file name. A run under way goes on instead. Nobody waits for it: another
 * thread reads the store, except one in memory, which only this thread can read.
 */
export function startBackup(context: TenantContext, { kind, fileName, kept, afterwards }: BackupRun): string {
  const { db, tenantId, mediaDir } = context;
  const run = `${kind} ${tenantId}`;
  const sooner = underway.get(run);
  if (sooner) return sooner;

  const tables = companyTables(db).map(({ plan }) => plan(tenantId));
  const job = { folder: companyFolder(context), kind, fileName, kept, tenantId, mediaDir, tables };
  const finish = (failure?: unknown) => {
    if (failure) console.error('[backup]', failure);
    underway.delete(run);
    db.transaction(() => afterwards(failure ? inWords(failure, job) : undefined));
  };

  underway.set(run, fileName);
  const database = db.file();
  if (database) {
    queue = queue
      .then(() => runInThread(database, job))
      .then(() => finish(), finish)
      .catch(console.error);
  } else {
    finish(failureOf(() => writeBackup(db.statement, job)));
  }
  return fileName;
}
