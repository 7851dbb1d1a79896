/*
 * Tells running apps which release to take and serves the files themselves. Web bundles are
 * offered by comparing version names, and a stream signals when a new one lands. Installers have
 * two answers: a policy that can force an update, and a check that offers a release to a share of
 * devices. All of it is read from the release folder on request, so publishing needs no restart.
 * The mirror area serves the installers with a manifest of sizes and digests.
 */
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { isOlderVersion } from '#contract/app/versions.ts';
import { fileExtension } from '#contract/files/file-name.ts';
import { INSTALLER_FILES, MIRROR_PATH, type MirrorManifest } from '#contract/releases/installers.ts';
import { defineArea } from '../platform/area.ts';
import type { Services } from '../platform/context.ts';
import { eventStream } from '../platform/http/event-stream.ts';
import { serveFile, servePublic } from '../platform/serve.ts';
import { refuseAsMissing } from '../platform/store/collection.ts';
import {
  digestOf,
  listBundles,
  listInstallers,
  readReleaseFacts,
  type ReleaseFile,
  watchBundles,
} from './release-folder.ts';

/** Clients of an earlier generation swap their pages while running, and are offered no bundle. */
const COLD_START_CLIENT = 2;

/** Apps take releases only over HTTPS, so a proxy that adds TLS stands in front and says so. */
function addressOf(request: Request, path: string): string {
  // Any header value other than exactly `https` gives an `http` address.
  const scheme = request.headers.get('x-forwarded-proto') === 'https' ? 'https' : 'http';
  return `${scheme}://${new URL(request.url).host}${path}`;
}

/**
 * The requested name is compared with the names in the listing and never joined into a path, so it
 * can reach nothing outside that folder's list.
 */
function download(files: ReleaseFile[], name: string): Response {
  const file = files.find((candidate) => candidate.name === name) ?? refuseAsMissing('release file');
  return new Response(readFileSync(file.path), { headers: { 'content-type': 'application/octet-stream' } });
}

/**
 * A key without an entry in `INSTALLER_FILES` gives undefined, which matches no file name.
 */
function findInstaller(services: Services, key: string): ReleaseFile | undefined {
  return listInstallers(services).find(({ name }) => name === INSTALLER_FILES[key]);
}

/** 0 to 99, and always the same for one device. */
const rolloutBucket = (deviceId: string) => createHash('sha256').update(deviceId).digest().readUInt16BE() % 100;

const offerBundle = servePublic('GET /releases/capgo/latest', ({ query, request, ...services }) => {
  // A missing `otaClient` becomes NaN, which fails the comparison, so such a client gets no
  // bundle. The list runs oldest first, so the last one is the latest by file time, not by version
  // number.
  const bundle = Number(query.otaClient) >= COLD_START_CLIENT ? listBundles(services).at(-1) : undefined;
  const version = bundle?.name.replace(/\.zip$/, '');
  // Versions are tested for equality, not order: a client is offered the latest bundle whenever
  // its own version differs.
  if (!bundle || version === query.version) return { message: 'no_update' };
  const url = addressOf(request, `/api/releases/bundles/${encodeURIComponent(bundle.name)}`);
  return { version, url, fileSha256: digestOf(bundle) };
});

/**
 * The event carries no details. `eventStream` is handed the function that stops the watch.
 */
const announceBundles = servePublic('GET /releases/stream', (services) =>
  eventStream((writer) => watchBundles(services, () => writer.send({}, { event: 'ota' }))),
);

const versionPolicy = servePublic('GET /releases/app-version', ({ query, request, ...services }) => {
  const { platform = '', appVersion = '', product = 'business' } = query;
  // The business app is keyed by the bare platform, such as `android`; other products put their
  // name in front, as in `pos-android`.
  const installer = findInstaller(services, product === 'business' ? platform : `${product}-${platform}`);
  const minVersion = readReleaseFacts(services).minVersions[product];
  // With no installer to download, an update is not forced, even if a minimum version is set.
  if (!installer) return { forceUpdate: false, product };
  return {
    forceUpdate: minVersion !== undefined && isOlderVersion(appVersion, minVersion),
    downloadUrl: addressOf(request, MIRROR_PATH + installer.name),
    product,
    minVersion,
  };
});

const checkRelease = servePublic('GET /releases/check', ({ query, ...services }) => {
  const { version, rolloutPercent } = readReleaseFacts(services);
  const installer = findInstaller(services, query.platform ?? '');
  // At 50 percent, buckets 0 to 49 get the update and 50 to 99 do not; 100 lets every bucket
  // through and 0 none. Raising the share keeps the devices already included.
  if (!installer || rolloutBucket(query.deviceId ?? '') >= rolloutPercent) return { action: 'noop' };
  const urls = [{ surface: fileExtension(installer.name).toLowerCase(), url: MIRROR_PATH + installer.name }];
  return { action: 'update', manifest: { version, releasedAt: installer.publishedAt.toISOString(), urls } };
});

const mirrorManifest = serveFile(`${MIRROR_PATH}manifest.json`, (services): MirrorManifest => {
  const installers = listInstallers(services);
  // An empty folder gives no files and no `syncedAt`; otherwise that is the time of the newest
  // installer.
  return {
    files: Object.fromEntries(installers.map((file) => [file.name, { size: file.size, sha256: digestOf(file) }])),
    version: readReleaseFacts(services).version,
    syncedAt: installers.at(-1)?.publishedAt.toISOString(),
  };
});

export const releasesArea = defineArea({
  modules: [],
  routes: [
    offerBundle,
    announceBundles,
    versionPolicy,
    checkRelease,
    servePublic('GET /releases/bundles/:name', (context) => download(listBundles(context), context.params.name)),
  ],
});

export const mirrorArea = defineArea({
  modules: [],
  routes: [
    mirrorManifest,
    serveFile(`${MIRROR_PATH}:name`, (context) => download(listInstallers(context), context.params.name)),
  ],
});
