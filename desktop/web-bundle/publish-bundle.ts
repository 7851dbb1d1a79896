import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { writeFileAtomically } from '../user-files.ts';
import { writeZip } from './zip-writer.ts';

/** Packs a built web client into the folder from which the local server's release feed offers it. */
export function publishBundle(webRoot: string, dataDir: string, version: string): void {
  const files = readdirSync(webRoot, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => path.join(entry.parentPath, entry.name))
    .map((file) => [path.relative(webRoot, file).replaceAll(path.sep, '/'), readFileSync(file)] as const);
  writeFileAtomically(path.join(dataDir, 'releases/bundles', `${version}.zip`), writeZip(Object.fromEntries(files)));
}
