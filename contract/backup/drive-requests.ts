import type {
  BackupSettings,
  DriveBackup,
  DriveFile,
  DriveStats,
  DriveStatus,
  ManifestTable,
  RestoreReply,
  RestoreRequest,
} from './drive-backup.ts';

interface OfScope {
  scope: 'tenant';
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /backup/drive/status': { query: OfScope; reply: DriveStatus };
    'GET /backup/drive/stats': { reply: DriveStats };
    'GET /backup/drive/settings': { reply: Partial<BackupSettings> };
    /** The two are never sent together, so that saving the schedule cannot pause the backups. */
    'PUT /backup/drive/settings': {
      body: Pick<BackupSettings, 'retentionCount' | 'cycleDays'> | Pick<BackupSettings, 'paused'>;
    };

    /**
     * Google's sign-in returns to `returnUrl` with `drive_connected=1` and `email`, or with the reason in `drive_error`.
     */
    'POST /backup/drive/connect': { body: OfScope & { returnUrl: string }; reply: { authorizeUrl?: string } };
    'GET /backup/drive/sandbox/:token': { reply: Blob; sandbox: true };
    'POST /backup/drive/sandbox/:token': { form: { decision: 'allow' | 'deny' }; reply: Blob; sandbox: true };
    'POST /backup/drive/disconnect': { body: OfScope };

    'POST /backup/drive/sync-now': { body: OfScope };
    'GET /backup/drive/backups': { reply: { backups?: DriveBackup[] } };
    /** The same backups, as the files in the company's own Drive. */
    'GET /backup/drive/list': { query: OfScope; reply: { files?: DriveFile[] } };
    'GET /backup/drive/backup-detail': {
      query: { timestamp: string };
      reply: { manifest?: { tables?: ManifestTable[] } };
    };
    /**
     * Production: what would bill, send or publish by itself comes back at rest, as the page says: schedules `paused`, what
     * was planned as a `draft`, and the automatic messages and cards of events switched off. What a shop held comes back only
     * where its item was lost, or where its movements still say that it lies there: else the goods of a shop that was closed
     * since are there twice.
     */
    'POST /backup/drive/restore': { body: RestoreRequest; reply: RestoreReply };
  }
}
