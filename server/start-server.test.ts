import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { get } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it, onTestFinished } from 'vitest';
import { startServer, type ServerOptions } from './start-server.ts';

const folder = mkdtempSync(join(tmpdir(), 'vexla-'));
const webDir = join(folder, 'web');
mkdirSync(join(webDir, 'page'), { recursive: true });
writeFileSync(join(webDir, 'page/index.html'), '<script>start()</script>');
writeFileSync(join(folder, 'private.txt'), 'private');
afterAll(() => rmSync(folder, { recursive: true }));

async function started(options: Partial<ServerOptions> = {}) {
  const server = await startServer({ port: 0, webDir, ...options });
  onTestFinished(() => server.close());
  return server;
}

it('serves pages compressed, under a policy that names their inline script, and nothing beside them', async () => {
  const { url } = await started();
  const page = await fetch(`${url}/page?tab=a`, { headers: { 'accept-encoding': 'br' } });
  expect(page.url).toBe(`${url}/page/?tab=a`);
  expect(page.headers.get('content-encoding')).toBe('br');
  expect(page.headers.get('content-security-policy')).toMatch(/script-src 'self' 'sha256-[^']+';/);
  expect((await fetch(`${url}/..%2Fprivate.txt`)).status).toBe(404);
});

it('answers only at its own names, and counts a body that declares no length', async () => {
  const { url } = await started({ hosts: ['vexla.test'] });
  const { port } = new URL(url);
  const statusAt = (host: string) =>
    new Promise((resolve) => {
      get({ port, host: '127.0.0.1', path: '/page/', headers: { host } }, ({ statusCode }) => resolve(statusCode));
    });
  for (const host of ['localhost', `127.0.0.1:${port}`, '[::1]:80', 'shop.vexla.test'])
    expect([host, await statusAt(host)]).toEqual([host, 200]);
  for (const host of ['evil.test', 'notvexla.test', '127.0.0.1.evil.test'])
    expect([host, await statusAt(host)]).toEqual([host, 421]);

  const inPieces = { method: 'POST', body: new Blob([new Uint8Array(41 * 1024 * 1024)]).stream(), duplex: 'half' };
  expect((await fetch(`${url}/api/auth/register`, inPieces)).status).toBe(413);
});

it('passes the API on to another server', async () => {
  const real = await started();
  const front = await started({ apiUrl: real.url });
  const answer = await fetch(`${front.url}/api/nothing`, { method: 'POST', body: '{}' });
  expect(await answer.json()).toMatchObject({ error: 'unknown_path' });
});

it('leaves the data alone when its port is taken, since another release may be using it', async () => {
  const port = Number(new URL((await started()).url).port);
  const dataDir = join(folder, 'in-use');
  await expect(startServer({ port, webDir, dataDir })).rejects.toThrow(/is in use/);
  expect(existsSync(dataDir)).toBe(false);
});

it('makes the demo company once for a data folder', { timeout: 240_000 }, async () => {
  const dataDir = join(folder, 'data');
  const first = await startServer({ port: 0, webDir, dataDir, demo: true });
  const { tenantId } = await first.demoOwner();
  await first.close();
  expect(await (await started({ dataDir, demo: true })).demoOwner()).toMatchObject({ tenantId });
});
