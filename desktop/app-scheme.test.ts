/*
 * Runs the scheme's answer function on a real scratch folder, with a `fetch` that rejects on every
 * call, so that both the file branch and the failed server branch are met without a network.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { readDeployment } from '#contract/app/deployment.ts';
import { createAppScheme } from './app-scheme.ts';
import { scratchFolder } from './testing/scratch-folder.ts';

it('serves the web root under a policy, nothing beside it, and an unreachable server as a failed request', async () => {
  const folder = scratchFolder();
  mkdirSync(path.join(folder, 'web/page'), { recursive: true });
  writeFileSync(path.join(folder, 'web/page/index.html'), '<script>start()</script>');
  // Its path begins with that of `web`, so a prefix check without the trailing separator would let
  // it through.
  writeFileSync(path.join(folder, 'web-private.txt'), 'private');
  const answer = createAppScheme(
    { isPackaged: true, fetch: () => Promise.reject(new Error('unreachable')) },
    { serverUrl: 'https://example.com', deployment: readDeployment({}), usesSplash: false, staysHiddenAtLaunch: false },
    path.join(folder, 'web'),
  );
  const get = (address: string) => answer(new Request(`vexla-app://-${address}`));

  expect((await get('/page')).headers.get('content-security-policy')).toMatch(/script-src 'self' 'sha256-[^']+';/);
  // `%2F` survives URL parsing and becomes `../` only when the file path is built. `%E0` alone is
  // not valid UTF-8, so decoding it throws.
  for (const address of ['/..%2Fweb-private.txt', '/%E0.js', '/missing.js'])
    expect((await get(address)).status).toBe(404);
  expect((await get('/api/auth/session')).type).toBe('error');
});
