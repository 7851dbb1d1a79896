import type { BackupSettings, DriveBackup } from '#contract/backup/drive-backup.ts';
import { addDays, calendarDay } from '#contract/calendar-day.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { type BackupFile, findBackup, listBackupFiles, momentName, type StoredBackup } from './backup-store.ts';
import { defineNotedValue } from './noted-value.ts';
import { isBackupUnderway, startBackup } from './start-backup.ts';
import { BACKUP_ENDING } from './write-backup.ts';

interface DriveConnection extends BackupSettings {
  /** Present while a drive is connected. */
  googleEmail?: string | undefined;
  connectedAt?: string;
  /** Why the last backup failed, in both languages, until one succeeds. */
  lastError?: string | undefined;
  /** When the last due backup failed, and how many did since the last success. */
  failedAt?: string | undefined;
  failures?: number;
}

export const driveConnection = defineNotedValue<DriveConnection>('backup-drive', {
  retentionCount: 7,
  cycleDays: 1,
  paused: false,
});

const TRIES_A_NIGHT = 3;
const HOUR_MS = 3_600_000;

/** The sandbox drive is a folder of this server. */
export function driveFiles(context: TenantContext): BackupFile[] {
  if (!driveConnection.read(context).googleEmail)
    refuse(409, 'drive_not_connected', ['Google Drive is not connected.', 'Google Drive haijaunganishwa.']);
  return listBackupFiles(context, 'drive');
}

/** Newest first. Each backup is one file. */
export function listBackups(context: TenantContext): Required<DriveBackup>[] {
  return driveFiles(context).map(({ name, createdAt, bytes }) => ({
    timestamp: name.slice(0, -BACKUP_ENDING.length),
    createdAt,
    fileCount: 1,
    bytes,
  }));
}

export function findDriveBackup(context: TenantContext, timestamp: string): StoredBackup {
  driveFiles(context);
  return findBackup(context, 'drive', timestamp + BACKUP_ENDING);
}

/** Starts a backup, and lets go of the oldest beyond the number to keep. */
export function runBackup(context: TenantContext, isDue = false): string {
  driveFiles(context);
  const fileName = startBackup(context, {
    kind: 'drive',
    fileName: momentName() + BACKUP_ENDING,
    kept: driveConnection.read(context).retentionCount,
    afterwards(lastError) {
      const { failures = 0 } = driveConnection.read(context);
      if (!lastError) driveConnection.note(context, { lastError, failedAt: undefined, failures: 0 });
      else if (!isDue) driveConnection.note(context, { lastError });
      else driveConnection.note(context, { lastError, failedAt: new Date().toISOString(), failures: failures + 1 });
    },
  });
  return fileName.slice(0, -BACKUP_ENDING.length);
}

const nightOf = (day: string) => new Date(`${day}T02:00:00+03:00`).toISOString();

/** 02:00 East Africa Time, one cycle after the day of the last backup. One that failed is tried again an hour later. */
export function nextBackupAt(context: TenantContext): string | undefined {
  const { googleEmail, paused, cycleDays, connectedAt, failedAt, failures = 0 } = driveConnection.read(context);
  if (!googleEmail || paused) return undefined;
  const lastDay = calendarDay(listBackups(context)[0]?.createdAt ?? connectedAt);
  const due = nightOf(addDays(lastDay, cycleDays));
  if (!failedAt || failedAt < due) return due;
  return failures % TRIES_A_NIGHT === 0
    ? nightOf(addDays(calendarDay(failedAt), 1))
    : new Date(Date.parse(failedAt) + HOUR_MS).toISOString();
}

/** A server that was off at night catches up with the backup when it starts. */
export function runBackupIfDue(context: TenantContext): void {
  if (isBackupUnderway(context, 'drive')) return;
  driveConnection.storeNotes(context);
  const due = nextBackupAt(context);
  if (due && Date.parse(due) <= Date.now()) runBackup(context, true);
}
