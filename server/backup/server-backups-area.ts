import type { ServerBackup } from '#contract/backup/server-backup.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { defineTables } from '#server/platform/store/database.ts';
import { packSnapshot, takeSnapshot } from './snapshot.ts';

const BACKUPS_KEPT = 10;

// The column is `owner`, not `tenant_id`, so that one backup never holds the others.
defineTables(`CREATE TABLE IF NOT EXISTS server_backups (
  owner TEXT NOT NULL, filename TEXT NOT NULL, created_at TEXT NOT NULL, bytes BLOB NOT NULL, PRIMARY KEY (owner, filename)
)`);

function listServerBackups({ db, tenantId }: TenantContext): ServerBackup[] {
  return db.all<ServerBackup>(
    'SELECT filename, created_at AS createdAt, length(bytes) AS size FROM server_backups WHERE owner = ? ORDER BY rowid DESC',
    tenantId,
  );
}

function makeServerBackup(context: TenantContext) {
  const { db, tenantId } = context;
  const createdAt = new Date().toISOString();
  const filename = `backup-${createdAt.replaceAll(/[:.]/g, '-')}.json.gz`;
  db.run(
    'INSERT OR REPLACE INTO server_backups VALUES (?, ?, ?, ?)',
    tenantId,
    filename,
    createdAt,
    packSnapshot(takeSnapshot(context)),
  );
  for (const old of listServerBackups(context).slice(BACKUPS_KEPT)) {
    db.run('DELETE FROM server_backups WHERE owner = ? AND filename = ?', tenantId, old.filename);
  }
  recordAudit(context, { entityType: 'backup', entityId: filename, action: 'created' });
  return { filename };
}

export const serverBackupsArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /backup/list', { admin: true }, (context) => ({ backups: listServerBackups(context) })),
    serve('POST /backup/trigger', { admin: true }, makeServerBackup),
    serve('GET /backup/download/:filename', { admin: true }, ({ db, tenantId, params }) => {
      const sql = 'SELECT bytes FROM server_backups WHERE owner = ? AND filename = ?';
      const { bytes } =
        db.first<{ bytes: Uint8Array<ArrayBuffer> }>(sql, tenantId, params.filename) ?? refuseAsMissing('backup');
      const headers = {
        'content-type': 'application/gzip',
        'content-disposition': 'attachment',
        'cache-control': 'no-store',
      };
      return new Response(bytes, { headers });
    }),
  ],
});
