/*
 * Runs backups against real files, first through the API with a thread of its own, then by calling
 * `writeBackup` directly. The long test follows one scan and one video: stored, backed up to two
 * places, deleted, restored, and finally asked for again from a damaged file. Its steps must keep
 * their order, since each works on what the last one left on the disk.
 */
import {
  appendFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { DriveBackup } from '#contract/backup/drive-backup.ts';
import { openBackend } from '#server/platform/backend.ts';
import { readStoredFile, removeFile, storeFile } from '#server/platform/files.ts';
import { findMedia, removeMedia, storeMedia } from '#server/platform/media/media-store.ts';
import { foundCompany } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { companyFolder } from './backup-folder.ts';
import { type BackupFile, listBackupFiles } from './backup-store.ts';
import { driveConnection, listBackups } from './drive-backups.ts';
import { isBackupUnderway } from './start-backup.ts';
import { writeBackup } from './write-backup.ts';

const DRIVE = '/api/backup/drive';
const SCAN = { name: 'scan.bin', bytes: Buffer.from('a scanned receipt') };

test('another thread writes a backup, which brings scans and videos back and is refused once damaged', async () => {
  // The thread opens the database by its path, so this one has to lie on the disk.
  const dataDir = mkdtempSync(join(tmpdir(), 'vexla-'));
  const halfFile = join(dataDir, 'media', 'clip.part');
  mkdirSync(dirname(halfFile));
  // Has to be there before the backend opens, which is what clears it away.
  writeFileSync(halfFile, 'left by a power cut');
  const backend = await openBackend({ dataDir });
  onTestFinished(() => {
    backend.services.db.close();
    rmSync(dataDir, { recursive: true });
  });
  expect(existsSync(halfFile)).toBe(false);
  const { api, context } = foundCompany(backend);
  driveConnection.merge(context, { googleEmail: 'asha@example.com' });
  const { fileName } = storeFile(context, SCAN);
  const video = storeMedia(context, { name: 'clip', bytes: Buffer.from('a video') });

  await api.post(`${DRIVE}/sync-now`);
  await api.post('/api/backup/trigger');
  // The two posts do not wait for the files, so the test looks until neither backup is underway.
  await vi.waitFor(
    () => expect(isBackupUnderway(context, 'drive') || isBackupUnderway(context, 'server')).toBe(false),
    {
      timeout: 20_000,
    },
  );
  const [{ timestamp }] = listBackups(context) as [DriveBackup];
  const [{ name }] = listBackupFiles(context, 'server') as [BackupFile];
  // Two backups, yet two files and not four: uploads are shared between them.
  expect(readdirSync(join(companyFolder(context), 'uploads')).toSorted()).toEqual([fileName, video.mediaId].toSorted());

  // `gunzipSync` reads through all the members. The rows leave out the content of uploads, so the
  // scan's base64 comes from the blocks added for the download.
  const whole = gunzipSync(await (await api.send('GET', `/api/backup/download/${name}`)).arrayBuffer()).toString();
  expect(whole).toContain(SCAN.bytes.toString('base64'));

  removeFile(context, fileName);
  removeMedia(context, video);
  const restore = () =>
    api.post(`${DRIVE}/restore`, { timestamp, tables: ['tenant_files', 'social_media_media_files'], dedupe: 'skip' });
  expect(await restore()).toMatchObject({ totals: { written: 2, failed: 0 } });
  expect(Buffer.from(readStoredFile(context, fileName))).toEqual(SCAN.bytes);
  expect(findMedia(context, video.url)).toBeTruthy();

  // Gives the restores below a row that is missing again.
  removeFile(context, fileName);
  const path = join(companyFolder(context), 'drive', `${timestamp}.json.gz`);
  // The manifest and rows are still whole. Reading goes on to the end of the file, though, where
  // one byte is too short for a header.
  appendFileSync(path, 'x');
  await expect(restore()).rejects.toMatchObject({ error: 'backup_damaged' });
  // Wherever the cut falls, it is noticed: a block or header is too short, or fewer rows arrive
  // than the manifest counts.
  truncateSync(path, 1000);
  await expect(restore()).rejects.toMatchObject({ error: 'backup_damaged' });
});

test('a backup that fails midway leaves nothing on the disk', async () => {
  const { context } = await testCompany();
  storeFile(context, SCAN);
  const { db, tenantId, mediaDir } = context;
  const folder = companyFolder(context);
  // The second row overflows when it is read.
  const sql = 'SELECT 1 AS id UNION ALL SELECT abs(-9223372036854775807 - 1)';
  // The smallest 64-bit integer has no positive counterpart, so `abs` throws while the first row
  // is still a good one.
  const tables = [{ name: 'rows', primaryKey: [], sql, values: [], parts: [] }];
  const job = { folder, kind: 'drive' as const, fileName: 'next.json.gz', kept: 1, tenantId, mediaDir, tables };
  // Called in this thread, with the test's own connection, so that the failure can be caught here.
  expect(() => writeBackup(db.statement, job)).toThrow(/overflow/);
  // The listing goes into subfolders, so a leftover `.part` file would appear in it. The two empty
  // folders may stay.
  expect(readdirSync(folder, { recursive: true, encoding: 'utf8' }).toSorted()).toEqual(['drive', 'uploads']);
});
