import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import { createApiClient } from '../platform/api-client.ts';
import { openBackend } from '../platform/backend.ts';

const dataDir = mkdtempSync(join(tmpdir(), 'vexla-'));
const releases = join(dataDir, 'releases');
for (const folder of ['bundles', 'installers']) mkdirSync(join(releases, folder), { recursive: true });
for (const file of ['bundles/2.0.1-ota.1.a.zip', 'installers/Vexla_POS.apk', 'installers/Vexla_Business.apk']) {
  writeFileSync(join(releases, file), 'content');
}
/**
 * `pos` has both an installer and a minimum version; `mail` has a minimum but no installer, so it
 * must not be forced.
 */
const facts = { version: '2.0.0', rolloutPercent: 50, minVersions: { pos: '1.10.0', mail: '1.10.0' } };
writeFileSync(join(releases, 'release.json'), JSON.stringify(facts));

const backend = await openBackend({ dataDir });
/**
 * The header plays the part of the TLS proxy, which is why the expected bundle address starts with
 * `https`.
 */
const api = createApiClient(backend.handle, { 'x-forwarded-proto': 'https' });
afterAll(() => {
  // The database is closed before its folder is deleted.
  backend.services.db.close();
  rmSync(dataDir, { recursive: true });
});

// The pair 1.9.0 and 1.10.0 shows that versions compare by number: as plain text, 1.9.0 would sort
// after 1.10.0.
it.each([
  ['capgo/latest?otaClient=2', { url: 'https://localhost/api/releases/bundles/2.0.1-ota.1.a.zip' }],
  ['capgo/latest?otaClient=1', { message: 'no_update' }],
  ['app-version?platform=android&product=pos&appVersion=1.9.0', { forceUpdate: true, product: 'pos' }],
  ['app-version?platform=android&product=pos&appVersion=1.10.0', { forceUpdate: false }],
  ['app-version?platform=android&product=mail&appVersion=1.0.0', { forceUpdate: false }],
  ['check?platform=win&deviceId=a', { action: 'noop' }],
])('answers %s', async (address, reply) => {
  expect(await api.get(`/api/releases/${address}`)).toMatchObject(reply);
});

it('offers a staged release to some devices only', async () => {
  // Buckets come from a hash of the id, so these twenty ids split the same way on each run.
  const checks = Array.from({ length: 20 }, (_, id) => api.get(`/api/releases/check?platform=android&deviceId=${id}`));
  expect(new Set((await Promise.all(checks)).map(({ action }) => action))).toEqual(new Set(['update', 'noop']));
});

it('hands out the listed installers and no other file', async () => {
  // The size is 7 because the file holds the word `content`.
  expect(await api.get('/downloads/files/manifest.json')).toMatchObject({ files: { 'Vexla_POS.apk': { size: 7 } } });
  expect(await (await api.send('GET', '/downloads/files/Vexla_POS.apk')).text()).toBe('content');
  // The encoded slashes keep the climbing path within one `:name` segment, which then matches no
  // installer.
  expect((await api.send('GET', '/downloads/files/..%2F..%2Fsecrets.key')).status).toBe(404);
});
