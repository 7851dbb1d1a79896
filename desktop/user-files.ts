import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';

/** Whenever the process stops, the file holds either its old content or the new, never a part. */
export function writeFileAtomically(file: string, content: string | Uint8Array): void {
  const draft = `${file}.tmp`;
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(draft, content, { mode: 0o600, flush: true });
  renameSync(draft, file);
}

/** Nothing when the file is absent, unreadable or not JSON. */
export function readJsonFile(file: string): unknown {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    return undefined;
  }
}
