/*
 * Runs the real desktop build into a scratch folder, then searches the written scripts for the
 * modules that they still require.
 */
import { readFileSync } from 'node:fs';
import { isBuiltin } from 'node:module';
import path from 'node:path';
import { expect, it } from 'vitest';
import { scratchFolder } from '#desktop/testing/scratch-folder.ts';
import { buildDesktopApp } from './desktop-app.ts';

it('builds scripts that need no package beside them, and a page-start script fit for the sandbox', async () => {
  const folder = scratchFolder();
  await buildDesktopApp('https://example.com', folder);

  function requiredBy(script: string): string[] {
    const code = readFileSync(path.join(folder, script), 'utf8');
    // Without a match `match` gives null, which makes an empty set.
    return [...new Set(code.match(/(?<=\brequire\(")[^"]+/g))];
  }
  expect(requiredBy('page-start.js')).toEqual(['electron']);
  // Built-in modules stay external, and the main script may load them from Node.
  expect(requiredBy('main.js').filter((name) => !isBuiltin(name))).toEqual(['electron']);
});
