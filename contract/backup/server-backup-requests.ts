import type { ServerBackup } from './server-backup.ts';

/** An older list may name its files otherwise. */
type ListedBackup = Partial<ServerBackup & Record<'objectKey' | 'key' | 'name', string>>;

declare module '#contract/requests.ts' {
  interface Requests {
    /** Newest first. `lastError` says why the last run has left no backup. */
    'GET /backup/list': { reply: { backups?: ListedBackup[]; lastError?: string | undefined }; own: true };
    'POST /backup/trigger': {};
    'GET /backup/download/:filename': { reply: Blob };
  }
}
