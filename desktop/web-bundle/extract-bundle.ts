/*
 * Turns a downloaded archive into a bundle folder on disk. All the entries are checked from the
 * central directory before anything is written, then each is unpacked, verified by the zip reader
 * and written to a staging folder that finally takes the bundle's name.
 */
import { mkdir, rename, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { readZipEntries, readZipEntryData, type ZipEntry } from './zip-reader.ts';

const MAX_UNPACKED_BYTES = 400 * 1024 * 1024;
const LONGEST_NAME = 512;
const REQUIRED_ENTRIES = ['app-login/index.html', 'dashboard/index.html'];

/** A name that could leave its folder is refused, never repaired. */
function isSafeEntryName(name: string): boolean {
  // Only a whole `..` segment is refused: `a/../b` fails, while `a..b/c` passes. The pattern
  // catches absolute paths and drive prefixes such as `C:x`.
  return (
    name !== '' &&
    name.length <= LONGEST_NAME &&
    !name.includes('\0') &&
    !name.includes('\\') &&
    !/^(\/|[a-z]:)/i.test(name) &&
    !name.split('/').includes('..')
  );
}

function bundleLooksComplete(entries: ZipEntry[]): boolean {
  return REQUIRED_ENTRIES.every((required) => entries.some(({ name }) => path.posix.normalize(name) === required));
}

function checkEntries(entries: ZipEntry[]): void {
  if (entries.length === 0) throw new Error('bundle is empty');
  const unsafe = entries.find(({ name }) => !isSafeEntryName(name));
  if (unsafe) throw new Error(`refusing unsafe entry: ${unsafe.name}`);
  // Adds up the declared sizes, which is enough because `readZipEntryData` rejects an entry whose
  // real size differs.
  if (entries.reduce((sum, entry) => sum + entry.uncompressedSize, 0) > MAX_UNPACKED_BYTES) {
    throw new Error('bundle exceeds size cap');
  }
  if (!bundleLooksComplete(entries)) throw new Error('bundle is missing required entries');
}

/** Unpacks beside the folder and then renames, so that only a whole tree ever carries a bundle's name. */
export async function extractBundle(zip: Buffer, folder: string): Promise<void> {
  const entries = readZipEntries(zip);
  checkEntries(entries);

  const staging = `${folder}.part`;
  // Files left by an interrupted run would otherwise end up in the new bundle.
  await rm(staging, { recursive: true, force: true });
  for (const entry of entries) {
    const file = path.join(staging, entry.name);
    await mkdir(path.dirname(file), { recursive: true });
    await writeFile(file, await readZipEntryData(zip, entry), { flush: true });
  }
  // A rename cannot replace a folder that has files in it, so the old one goes first.
  await rm(folder, { recursive: true, force: true });
  await rename(staging, folder);
}
