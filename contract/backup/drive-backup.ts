import * as v from 'valibot';
import { wholeNumber } from '../field-shapes.ts';

export interface DriveStatus {
  connected: boolean;
  googleEmail?: string | undefined;
  lastBackupAt?: string | undefined;
  status?: string;
  lastError?: string;
}

export interface DriveStats extends DriveStatus {
  backupCount?: number;
  totalBytes?: number;
  /** Absent while automatic backups are paused. */
  nextBackupAt?: string | undefined;
}

export const backupSettings = v.object({
  /** How many backups are kept. */
  retentionCount: wholeNumber(1, 90),
  /** The days between automatic backups. */
  cycleDays: wholeNumber(1, 30),
  paused: v.boolean(),
});

export type BackupSettings = v.InferOutput<typeof backupSettings>;

export interface DriveBackup {
  /** The backup's identity. */
  timestamp: string;
  createdAt?: string;
  fileCount?: number;
  bytes?: number;
}

/** As Google Drive reports it. */
export interface DriveFile {
  name: string;
  createdTime?: string;
  size?: number | string;
}

export interface ManifestTable {
  name: string;
  rowCount?: number;
  primaryKey?: string[];
}

export const restoreRequest = v.object({
  timestamp: v.string(),
  tables: v.pipe(v.array(v.string()), v.minLength(1)),
  /** Rows that still exist are left as they are. */
  dedupe: v.literal('skip'),
});

export type RestoreRequest = v.InferInput<typeof restoreRequest>;

export interface RestoreCounts {
  written: number;
  skipped: number;
  failed: number;
}

export interface TableResult extends Partial<RestoreCounts> {
  table: string;
  firstError?: string;
}

export interface RestoreReply {
  results?: TableResult[];
  totals?: Partial<RestoreCounts>;
}
