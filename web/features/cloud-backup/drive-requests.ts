/*
 * Gathers the requests about the backup drive, so that the screens need not know the routes. Most
 * are thin calls that hand back the server's result for the caller to judge. Two do more:
 * `readDriveOverview` joins two replies into one, and `connectDrive` leaves the page or shows the
 * failure itself.
 */
import type { BackupSettings, DriveStats, RestoreRequest } from '#contract/backup/drive-backup.ts';
import type { BodyOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { failureText, isNetworkFailure, type Result, succeed } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { goToUnasked } from '#core/unsaved-work.ts';
import { toast } from '#ui/feedback/toast.tsx';

const { call, rows } = serverData;
const scope = 'tenant';

export interface DriveOverview {
  stats: DriveStats;
  /** Absent when they could not be read: they must then not be saved over. */
  settings: Partial<BackupSettings> | undefined;
}

export const readBackupSettings = () => call('GET /backup/drive/settings');

export async function readDriveOverview(): Promise<Result<DriveOverview>> {
  const [stats, settings] = await Promise.all([call('GET /backup/drive/stats'), readBackupSettings()]);
  // The stats decide whether the overview succeeds. Failed settings only leave their place
  // undefined, so the drive's state can still be shown.
  return stats.ok ? succeed({ stats: stats.data, settings: settings.ok ? settings.data : undefined }) : stats;
}

export const readBackups = () => rows('GET /backup/drive/backups', 'backups?');
export const readBackupDetail = (timestamp: string) =>
  call('GET /backup/drive/backup-detail', { query: { timestamp } });

export const saveBackupSettings = (body: BodyOf<'PUT /backup/drive/settings'>) =>
  call('PUT /backup/drive/settings', { body });
export const startBackup = () => call('POST /backup/drive/sync-now', { body: { scope } });
export const disconnectDrive = () => call('POST /backup/drive/disconnect', { body: { scope } });
export const restoreFromBackup = (body: RestoreRequest) => call('POST /backup/drive/restore', { body });

/** Leaves for Google's sign-in, which comes back to `returnUrl`; or says why it could not. */
export async function connectDrive(returnUrl = location.pathname + location.search): Promise<void> {
  // The default address is worked out at each call and holds path and query, such as
  // `/settings?tab=backup`, without the host or the part after `#`.
  const result = await call('POST /backup/drive/connect', { body: { scope, returnUrl } });
  // Falsy in two cases, a failed request and an address that `safeWebUrl` does not pass; the
  // branches below tell them apart by `result.ok`.
  const signInPage = result.ok && safeWebUrl(result.data.authorizeUrl);
  const refused = lang('Could not start Google sign-in', 'Imeshindwa kuanza kuingia Google');
  if (signInPage) await goToUnasked(signInPage);
  else if (result.ok) toast(refused, 'error');
  else if (isNetworkFailure(result))
    toast(lang('Network error — please try again', 'Hitilafu ya mtandao — jaribu tena'), 'error');
  else toast(failureText(result, refused), 'error');
}
