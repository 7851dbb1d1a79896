import { createHash } from 'node:crypto';
import { cpSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import path from 'node:path';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { startHttpsServer } from '../testing/https-server.ts';
import { scratchFolder } from '../testing/scratch-folder.ts';
import { openBundleStore } from './bundle-store.ts';
import { runCheck, startWebOtaUpdates } from './bundle-updates.ts';
import { writeZip } from './zip-writer.ts';

const INSTALLER = '1.0.0';
const FIRST = '1.0.1-ota.1.a+1.0.0';
const SECOND = '1.0.1-ota.2.b+1.0.0';

/** The sign-in page is long enough to be deflated; the other files are stored. */
const bundleOf = (mark: string, more = {}) =>
  writeZip({ 'app-login/index.html': mark.repeat(500), 'dashboard/index.html': mark, ...more });

const digestOf = (zip: Buffer) => createHash('sha256').update(zip).digest('hex');

/** A bundle with a field of its first entry's central header overwritten. */
function withHeaderField(offset: number, value: number): Buffer {
  const zip = bundleOf('x');
  zip.writeUInt32LE(value, zip.indexOf('PK\x01\x02') + offset);
  return zip;
}

async function setUp() {
  const published = { zip: bundleOf('1'), manifest: {}, downloads: 0 };
  const streams: ServerResponse[] = [];
  const server = await startHttpsServer(({ url = '' }, reply) => {
    const [route] = url.split('?');
    if (route === '/stream') streams.push(reply);
    else if (route === '/feed') reply.end(JSON.stringify(manifest()));
    else if (route === '/moved') reply.writeHead(302, { location: '/bundle.zip' }).end();
    else if (route === '/downgrade') reply.writeHead(301, { location: 'http://127.0.0.1/bundle.zip' }).end();
    else if (route === '/loop') reply.writeHead(302, { location: '/loop' }).end();
    else reply.end(published.zip, () => (published.downloads += 1));
  });
  const quitting = new AbortController();
  onTestFinished(() => {
    quitting.abort();
    server.close();
  });

  function manifest() {
    const offer = { version: FIRST, url: '/moved', checksum: 'of something else', ...published.manifest };
    return { ...offer, url: new URL(offer.url, server.url).href };
  }

  const userData = scratchFolder();
  const feed = {
    feedUrl: `${server.url}/feed`,
    streamUrl: `${server.url}/stream`,
    platformKey: 'win',
    agent: server.agent,
    signal: quitting.signal,
    announceReady: vi.fn<(version: string) => void>(),
  };
  return { published, streams, feed, userData, ...start(userData) };
}

function start(userData: string) {
  const store = openBundleStore(userData, INSTALLER);
  const webRoot = store.resolveWebRoot('installer');
  const mark = webRoot === 'installer' ? webRoot : readFileSync(path.join(webRoot, 'dashboard/index.html'), 'utf8');
  return { store, mark };
}

beforeEach(() => void vi.spyOn(console, 'info').mockReturnValue());

it('stages a bundle for the next start, with or without a digest, and keeps only the one in use', async () => {
  const { published, feed, userData, store } = await setUp();
  await runCheck(store, feed);
  expect(feed.announceReady).toHaveBeenCalledExactlyOnceWith(FIRST);
  expect(store.currentWebVersion().source).toBe('installer');

  const second = start(userData);
  expect(second.mark).toBe('1');
  published.zip = bundleOf('2', { 'a/..b/c': '', 'a/b..': '' });
  published.manifest = { version: SECOND, fileSha256: digestOf(published.zip) };
  await runCheck(second.store, feed);
  expect(start(userData).mark).toBe('2');
  expect(readdirSync(path.join(userData, 'web-ota/bundles'))).toHaveLength(1);
});

it('rolls back a bundle from which no page rendered in two launches', async () => {
  const { feed, userData, store } = await setUp();
  await runCheck(store, feed);
  expect([1, 2, 3].map(() => start(userData).mark)).toEqual(['1', '1', 'installer']);
});

const ESCAPING_NAMES = ['../x', 'a/../../x', '/etc/x', 'C:x', 'a\\b', 'n'.repeat(513)];

it.each<[string, { zip?: Buffer; manifest?: object }]>([
  ['checksum mismatch', { manifest: { fileSha256: digestOf(bundleOf('1')).toUpperCase() } }],
  ['bundle url is not https', { manifest: { url: 'http://127.0.0.1/bundle.zip' } }],
  ['bundle url is not https', { manifest: { url: '/downgrade' } }],
  ['too many redirects', { manifest: { url: '/loop' } }],
  ['manifest too large', { manifest: { padding: ' '.repeat(1024 * 1024) } }],
  ['not a zip archive', { zip: bundleOf('x').subarray(0, -30) }],
  ['corrupt central directory at entry 0', { zip: bundleOf('x').subarray(10) }],
  ['bundle is empty', { zip: writeZip({ 'assets/': '' }) }],
  ['bundle is missing required entries', { zip: writeZip({ 'index.html': '' }) }],
  ['unsupported compression method 12', { zip: withHeaderField(10, 12) }],
  ['crc mismatch', { zip: withHeaderField(16, 1) }],
  ['corrupt data', { zip: withHeaderField(20, 3) }],
  ['corrupt data', { zip: withHeaderField(24, 10) }],
  ['size mismatch', { zip: withHeaderField(24, 501) }],
  ['bundle exceeds size cap', { zip: withHeaderField(24, 2 ** 31) }],
  ['entry needs zip64 extensions', { zip: withHeaderField(24, 0xffffffff) }],
  ['corrupt local header', { zip: withHeaderField(42, 2 ** 30) }],
  ...ESCAPING_NAMES.map((name): [string, object] => ['refusing unsafe entry', { zip: bundleOf('x', { [name]: 'x' }) }]),
])('refuses with "%s" and changes nothing (%#)', async (reason, publication) => {
  const { published, feed, userData, store } = await setUp();
  Object.assign(published, publication);

  await expect(runCheck(store, feed)).rejects.toThrow(reason);
  expect(start(userData).mark).toBe('installer');
  const left = readdirSync(userData, { recursive: true }).map((entry) => path.basename(String(entry)));
  expect(left.filter((name) => name !== 'bundles').toSorted()).toEqual(['state.json', 'web-ota']);
});

it('starts from a whole bundle wherever an update was stopped', async () => {
  const { published, feed, userData, store } = await setUp();
  await runCheck(store, feed);
  const running = start(userData).store;
  running.confirmActiveBundle();
  const stateBefore = readFileSync(path.join(userData, 'web-ota/state.json'));
  Object.assign(published, { zip: bundleOf('2'), manifest: { version: SECOND } });
  await runCheck(running, feed);

  function startAfter(stop: (stateFile: string, newBundle: string) => void): string {
    const copy = scratchFolder();
    cpSync(userData, copy, { recursive: true });
    stop(path.join(copy, 'web-ota/state.json'), running.bundlePath(SECOND).replace(userData, copy));
    return start(copy).mark;
  }

  const marks = {
    whileUnpacking: startAfter((stateFile, bundle) => {
      writeFileSync(stateFile, stateBefore);
      cpSync(path.join(bundle, 'app-login'), `${bundle}.part/app-login`, { recursive: true });
      rmSync(bundle, { recursive: true });
    }),
    whileWritingState: startAfter((stateFile) => {
      writeFileSync(stateFile, stateBefore);
      writeFileSync(`${stateFile}.tmp`, '{"baseline":');
    }),
    afterStaging: startAfter(() => {}),
    withBundleLost: startAfter((_stateFile, bundle) => rmSync(bundle, { recursive: true })),
    withStateCut: startAfter((stateFile) => writeFileSync(stateFile, stateBefore.subarray(0, 20))),
  };
  expect(marks).toEqual({
    whileUnpacking: '1',
    whileWritingState: '1',
    afterStaging: '2',
    withBundleLost: '1',
    withStateCut: 'installer',
  });
});

it('downloads once for announcements that come together, however the stream cuts them', async () => {
  const { published, streams, feed, store } = await setUp();
  published.manifest = { message: 'no_update' };
  startWebOtaUpdates(store, feed);
  await expect.poll(() => streams.length, { timeout: 30_000 }).toBe(1);
  await runCheck(store, feed);
  expect(published.downloads).toBe(0);

  published.manifest = {};
  await vi.waitUntil(
    () => {
      for (const chunk of ['event: o', 'ta\ndata: {}\n', '\nevent: ota\n\n']) streams[0]?.write(chunk);
      return feed.announceReady.mock.calls.length > 0;
    },
    { timeout: 30_000 },
  );
  expect(published.downloads).toBe(1);
});
