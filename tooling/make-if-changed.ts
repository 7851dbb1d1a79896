import { createHash } from 'node:crypto';
import { existsSync, globSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { PROJECT_ROOT } from './build/pages.ts';

const STAMP = '.made-from';

interface Sources {
  /** Patterns below the project's root. Tests among the files do not count. */
  files: string[];
  /** Whatever else the outcome depends on. */
  settings: unknown;
}

function fingerprint({ files, settings }: Sources): string {
  const hash = createHash('sha256').update(JSON.stringify(settings));
  const names = globSync(files, { cwd: PROJECT_ROOT, withFileTypes: true })
    .filter((entry) => entry.isFile() && !/\.test\.tsx?$/.test(entry.name))
    .map((entry) => path.resolve(PROJECT_ROOT, entry.parentPath, entry.name));
  for (const name of names.toSorted()) hash.update(`\0${name}\0`).update(readFileSync(name));
  return hash.digest('hex');
}

/** Calls `make`, which starts by emptying the folder, unless the folder was finished from these same sources. */
export async function makeIfChanged(folder: string, sources: Sources, make: () => Promise<unknown>): Promise<void> {
  const stampFile = path.join(folder, STAMP);
  const stamp = fingerprint(sources);
  if (existsSync(stampFile) && readFileSync(stampFile, 'utf8') === stamp) return;
  await make();
  writeFileSync(stampFile, stamp);
}
