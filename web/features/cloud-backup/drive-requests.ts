import type {
  BackupSettings,
  DriveBackup,
  DriveStats,
  ManifestTable,
  RestoreReply,
  RestoreRequest,
} from '#contract/backup/drive-backup.ts';
import { lang } from '#core/language.ts';
import { api, failureText, isNetworkFailure, mapResult, type Result, succeed } from '#core/request.ts';
import { safeWebUrl } from '#core/safe-url.ts';
import { toast } from '#ui/toast.tsx';

const scope = 'tenant';

export interface DriveOverview {
  stats: DriveStats;
  /** Absent when they could not be read: they must then not be saved over. */
  settings: BackupSettings | undefined;
}

export async function readDriveOverview(): Promise<Result<DriveOverview>> {
  const [stats, settings] = await Promise.all([
    api.get<DriveStats>('/backup/drive/stats'),
    api.get<BackupSettings>('/backup/drive/settings'),
  ]);
  return stats.ok ? succeed({ stats: stats.data, settings: settings.ok ? settings.data : undefined }) : stats;
}

export async function readBackups() {
  return mapResult(await api.get<{ backups?: DriveBackup[] }>('/backup/drive/backups'), (data) => data.backups ?? []);
}

export const readBackupDetail = (timestamp: string) =>
  api.get<{ manifest?: { tables?: ManifestTable[] } }>('/backup/drive/backup-detail', { query: { timestamp } });

export const saveBackupSettings = (changes: Partial<BackupSettings>) => api.put('/backup/drive/settings', changes);
export const startBackup = () => api.post('/backup/drive/sync-now', { scope });
export const disconnectDrive = () => api.post('/backup/drive/disconnect', { scope });
export const restoreFromBackup = (request: RestoreRequest) => api.post<RestoreReply>('/backup/drive/restore', request);

/** Leaves for Google's sign-in, which comes back to `returnUrl`; or says why it could not. */
export async function connectDrive(returnUrl = location.pathname + location.search): Promise<void> {
  const result = await api.post<{ authorizeUrl?: string }>('/backup/drive/connect', { scope, returnUrl });
  const signInPage = result.ok && safeWebUrl(result.data.authorizeUrl);
  const refused = lang('Could not start Google sign-in', 'Imeshindwa kuanza kuingia Google');
  if (signInPage) location.assign(signInPage);
  else if (result.ok) toast(refused, 'error');
  else if (isNetworkFailure(result))
    toast(lang('Network error — please try again', 'Hitilafu ya mtandao — jaribu tena'), 'error');
  else toast(failureText(result, refused), 'error');
}
