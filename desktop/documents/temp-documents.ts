/*
 * Writes short-lived documents under random names, with a file mode for the owner alone, and
 * removes them without passing a failure to the caller.
 */
import { randomUUID } from 'node:crypto';
import { rm, writeFile } from 'node:fs/promises';
import path from 'node:path';

export async function writeTempDocument(folder: string, content: string | Uint8Array, extension: string) {
  const file = path.join(folder, `doc-${randomUUID()}.${extension}`);
  await writeFile(file, content, { mode: 0o600 });
  return file;
}

export function removeQuietly(file: string, delayMs = 0): void {
  const remove = () => void rm(file, { force: true }).catch(() => {});
  // `unref` keeps a pending removal from holding the process open.
  if (delayMs > 0) setTimeout(remove, delayMs).unref();
  else remove();
}
