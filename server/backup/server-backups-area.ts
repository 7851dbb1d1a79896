/*
 * Lets an admin list, trigger and download the backups kept on the server, while startBackup does
 * the writing. A trigger answers with a file name and not with an outcome: a failure is noted
 * under lastRun and shows in the next list, and a success goes to the audit log.
 */
import type { ServerBackup } from '#contract/backup/server-backup.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { downloadOf, listBackupFiles, momentName } from './backup-store.ts';
import { defineNotedValue } from './noted-value.ts';
import { startBackup } from './start-backup.ts';
import { BACKUP_ENDING } from './write-backup.ts';

/**
 * Counts the newest one too: when an eleventh backup has been written, the oldest goes.
 */
const BACKUPS_KEPT = 10;

const lastRun = defineNotedValue<{ lastError?: string | undefined }>('backup-server', {});

function listServerBackups(context: TenantContext): ServerBackup[] {
  return listBackupFiles(context, 'server').map(({ name, createdAt, bytes }) => ({
    filename: name,
    createdAt,
    size: bytes,
  }));
}

function makeServerBackup(context: MemberContext) {
  // Must come before startBackup, which writes a store in memory before it returns: clearing later
  // would wipe the error just noted.
  lastRun.merge(context, { lastError: undefined });
  const fileName = `backup-${momentName()}${BACKUP_ENDING}`;
  // If a run of this company is already under way, its file name comes back instead, and the
  // afterwards given here is not called.
  const filename = startBackup(context, {
    kind: 'server',
    fileName,
    kept: BACKUPS_KEPT,
    afterwards(lastError) {
      if (lastError) lastRun.note(context, { lastError });
      else recordAudit(context, { entityType: 'backup', entityId: fileName, action: 'created' });
    },
  });
  return { filename };
}

export const serverBackupsArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /backup/list', { admin: true }, (context) => ({
      backups: listServerBackups(context),
      lastError: lastRun.read(context).lastError,
    })),
    serve('POST /backup/trigger', { admin: true }, makeServerBackup),
    serve('GET /backup/download/:filename', { admin: true }, (context) => {
      const headers = {
        'content-type': 'application/gzip',
        'content-disposition': 'attachment',
        'cache-control': 'no-store',
      };
      return new Response(downloadOf(context, 'server', context.params.filename), { headers });
    }),
  ],
});
