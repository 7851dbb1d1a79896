import { DatabaseSync } from 'node:sqlite';
import { workerData } from 'node:worker_threads';
import { type BackupJob, writeBackup } from './write-backup.ts';

const { database, job }: { database: string; job: BackupJob } = workerData;
const sqlite = new DatabaseSync(database, { readOnly: true });
// Everything is read as it stands now, whatever is saved meanwhile.
sqlite.exec('BEGIN');
writeBackup((sql) => sqlite.prepare(sql), job);
sqlite.close();
