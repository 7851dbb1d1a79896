import type { BackupSettings, DriveBackup } from '#contract/backup/drive-backup.ts';
import { addDays, calendarDay } from '#contract/calendar-day.ts';
import { sandboxDrive } from '#server/outside/cloud-drive.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { packSnapshot, type Snapshot, takeSnapshot, unpackSnapshot } from './snapshot.ts';

interface DriveConnection extends BackupSettings {
  /** Present while a drive is connected. */
  googleEmail?: string | undefined;
  connectedAt?: string;
}

export const driveConnection = defineCompanyValue<DriveConnection>(
  'backup-drive',
  { retentionCount: 7, cycleDays: 1, paused: false },
  { inBackups: false },
);

const ENDING = '.json.gz';

export function connectedDrive(context: TenantContext) {
  if (!driveConnection.read(context).googleEmail)
    refuse(409, 'drive_not_connected', ['Google Drive is not connected.', 'Google Drive haijaunganishwa.']);
  return sandboxDrive(context);
}

/** Newest first. Each backup is one file. */
export function listBackups(context: TenantContext): Required<DriveBackup>[] {
  return connectedDrive(context)
    .list()
    .map(({ name, createdTime, size }) => ({
      timestamp: name.slice(0, -ENDING.length),
      createdAt: createdTime,
      fileCount: 1,
      bytes: size,
    }));
}

export function readBackup(context: TenantContext, timestamp: string): Snapshot {
  return unpackSnapshot(context, connectedDrive(context).read(timestamp + ENDING) ?? refuseAsMissing('backup'));
}

/** Makes a backup, and lets go of the oldest beyond the number to keep. */
export function runBackup(context: TenantContext): string {
  const drive = connectedDrive(context);
  const timestamp = new Date().toISOString().replaceAll(/[:.]/g, '-');
  drive.write(timestamp + ENDING, packSnapshot(takeSnapshot(context)));
  for (const file of drive.list().slice(driveConnection.read(context).retentionCount)) drive.remove(file.name);
  return timestamp;
}

/** 02:00 East Africa Time, one cycle after the day of the last backup. */
export function nextBackupAt(context: TenantContext): string | undefined {
  const { googleEmail, paused, cycleDays, connectedAt } = driveConnection.read(context);
  if (!googleEmail || paused) return undefined;
  const lastDay = calendarDay(listBackups(context)[0]?.createdAt ?? connectedAt);
  return new Date(`${addDays(lastDay, cycleDays)}T02:00:00+03:00`).toISOString();
}

/** A server that was off at night catches up with the backup when it starts. */
export function runBackupIfDue(context: TenantContext): void {
  const due = nextBackupAt(context);
  if (due && Date.parse(due) <= Date.now()) runBackup(context);
}
