/*
 * Answers requests about a company's drive backups and names the work to run when it falls due.
 * The shared state lies in driveConnection: a googleEmail there means connected, and listing,
 * finding or starting a backup is refused with 409 without one. Status and stats check for it
 * first, so they also answer for a company with no drive. A restore finds the backup, compares the
 * wanted tables with its manifest, and only then starts to write.
 */
import * as v from 'valibot';
import {
  backupSettings,
  type DriveStats,
  type DriveStatus,
  type RestoreCounts,
  restoreRequest,
} from '#contract/backup/drive-backup.ts';
import { sumBy } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { LongAnswer } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { moveOutOfDatabase, refuseIfDamaged } from './backup-store.ts';
import {
  driveConnection,
  driveFiles,
  findDriveBackup,
  listBackups,
  nextBackupAt,
  runBackup,
  runBackupIfDue,
} from './drive-backups.ts';
import { consentRoutes } from './drive-consent.ts';
import { manifestOf, restoreTables } from './restore-tables.ts';

/**
 * The early return comes before listBackups, which would refuse with 409 when no drive is
 * connected. Backups come newest first, so the first one gives the time of the last backup; with
 * none yet, lastBackupAt is undefined.
 */
function statusOf(context: TenantContext): DriveStatus {
  const { googleEmail, lastError } = driveConnection.read(context);
  if (!googleEmail) return { connected: false };
  const lastBackupAt = listBackups(context)[0]?.createdAt;
  return { connected: true, googleEmail, lastBackupAt, status: 'sandbox', lastError };
}

function statsOf(context: TenantContext): DriveStats {
  const status = statusOf(context);
  // A company without a drive gets a count and a total of zero here instead of the 409 that
  // listBackups would raise.
  const backups = status.connected ? listBackups(context) : [];
  const totalBytes = sumBy(backups, (backup) => backup.bytes);
  return { ...status, backupCount: backups.length, totalBytes, nextBackupAt: nextBackupAt(context) };
}

export const driveArea = defineArea({
  modules: 'any-member',
  dueWork: [moveOutOfDatabase, runBackupIfDue],
  routes: [
    consentRoutes,
    serve('GET /backup/drive/status', statusOf),
    serve('GET /backup/drive/stats', statsOf),
    serve('GET /backup/drive/backups', (context) => ({ backups: listBackups(context) })),
    serve('GET /backup/drive/list', (context) => ({
      files: driveFiles(context).map(({ name, createdAt, bytes }) => ({ name, createdTime: createdAt, size: bytes })),
    })),
    serve('GET /backup/drive/settings', (context) => v.parse(backupSettings, driveConnection.read(context))),

    serve('PUT /backup/drive/settings', { admin: true, body: v.partial(backupSettings) }, (context) =>
      v.parse(backupSettings, driveConnection.merge(context, context.body)),
    ),

    serve('POST /backup/drive/disconnect', { admin: true }, (context) => {
      // Clearing the address is all that disconnects: driveFiles refuses from then on, and
      // nextBackupAt returns undefined, so no backup falls due. The retention, cycle and pause
      // settings are not touched.
      driveConnection.merge(context, { googleEmail: undefined });
      return { connected: false };
    }),

    serve('POST /backup/drive/sync-now', { admin: true }, (context) => ({ timestamp: runBackup(context) })),

    serve('GET /backup/drive/backup-detail', { admin: true }, (context) => ({
      manifest: { tables: manifestOf(context, findDriveBackup(context, context.query.timestamp ?? '')) },
    })),

    serve('POST /backup/drive/restore', { admin: true, body: restoreRequest }, (context) => {
      const { timestamp, tables } = context.body;
      const backup = findDriveBackup(context, timestamp);
      const known = manifestOf(context, backup).map(({ name }) => name);
      // One unknown name refuses the whole request, before the long answer begins, so no table is
      // restored from a list that is partly wrong.
      const unknown = tables.find((name) => !known.includes(name));
      if (unknown !== undefined)
        refuse(400, 'unknown_table', [
          `The backup has no table "${unknown}".`,
          `Nakala rudufu haina jedwali "${unknown}".`,
        ]);
      return new LongAnswer(async () => {
        const results = await restoreTables(context, backup, tables).catch(refuseIfDamaged);
        // Adds up one count over the tables: two tables with 3 and 4 rows written give a total of
        // 7.
        const total = (count: keyof RestoreCounts) => sumBy(results, (result) => result[count]);
        recordAudit(context, {
          entityType: 'backup',
          entityId: timestamp,
          action: 'restored',
          summary: tables.join(', '),
        });
        return { results, totals: { written: total('written'), skipped: total('skipped'), failed: total('failed') } };
      });
    }),
  ],
});
