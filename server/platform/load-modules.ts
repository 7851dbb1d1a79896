import { globSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

const SERVER_FOLDER = join(import.meta.dirname, '..');

/** Loads every server file with this ending, in a fixed order, so that no central list has to name them. */
export async function loadModules(ending: string): Promise<void> {
  for (const file of globSync(`**/*${ending}`, { cwd: SERVER_FOLDER }).toSorted()) {
    await import(pathToFileURL(join(SERVER_FOLDER, file)).href);
  }
}
