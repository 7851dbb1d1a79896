/*
 * Keeps the web client current: it checks once at start and again when the release stream sends an
 * `ota` event. A check asks the feed for a manifest, downloads and unpacks the archive it names,
 * then records the version as pending in the store. The store decides which versions are wanted
 * and whether a restart is offered. The feed object doubles as the connection, so its agent and
 * abort signal go with each request.
 */
import { createHash } from 'node:crypto';
import { setTimeout as delay } from 'node:timers/promises';
import { memberOf, reasonText, textOf } from '../loose-values.ts';
import type { BundleStore } from './bundle-store.ts';
import { extractBundle } from './extract-bundle.ts';
import { type Connection, fetchBuffer, fetchJson, fetchStream } from './release-requests.ts';
import { consumeSseFrames } from './stream-frames.ts';

/** Tells the feed that this client activates a bundle only at a cold start. */
const OTA_CLIENT = '2';
const STREAM_RETRY_MS = 30_000;

export interface ReleaseFeed extends Connection {
  feedUrl: string;
  streamUrl: string;
  platformKey: string;
  announceReady(version: string): void;
}

function addressWith(base: string, feed: ReleaseFeed, more: Record<string, string> = {}): string {
  const url = new URL(base);
  // `more` is spread last and `set` replaces a parameter already in the base address, so each name
  // occurs once.
  const query = { otaClient: OTA_CLIENT, platform: feed.platformKey, ...more };
  for (const [name, value] of Object.entries(query)) url.searchParams.set(name, value);
  return url.href;
}

/** The manifest's `checksum` is no use here: it covers the server's list of files, not the archive. */
function verifyDigest(zip: Buffer, expected: unknown): void {
  if (typeof expected !== 'string') {
    console.info('[web-ota] feed did not advertise fileSha256; relying on structural validation');
    return;
  }
  const actual = createHash('sha256').update(zip).digest('hex');
  // The comparison is exact and `digest('hex')` gives lower case, so the feed must send lower-case
  // hex.
  if (actual !== expected) throw new Error(`checksum mismatch (expected ${expected}, got ${actual})`);
}

/** Stages the bundle that the feed offers. Any failure leaves the store's state as it was. */
export async function runCheck(store: BundleStore, feed: ReleaseFeed): Promise<void> {
  const query = { version: store.currentWebVersion().version, _: String(Date.now()) };
  const otaManifest = await fetchJson(addressWith(feed.feedUrl, feed, query), feed);
  const version = textOf(otaManifest, 'version');
  if (textOf(otaManifest, 'message') === 'no_update' || !store.wants(version)) return;

  console.info('[web-ota] downloading', version);
  const zip = await fetchBuffer(textOf(otaManifest, 'url'), feed);
  verifyDigest(zip, memberOf(otaManifest, 'fileSha256'));
  await extractBundle(zip, store.bundlePath(version));
  // Must follow the extraction: if a step above throws, the store never hears of a version whose
  // folder is not whole.
  store.markPending(version);
  console.info(`[web-ota] staged ${version} — it will be applied on the next start`);

  const offer = store.restartOffer();
  if (offer) feed.announceReady(offer);
}

async function openOtaStream(feed: ReleaseFeed, onPublished: () => void): Promise<void> {
  // Holds a frame cut off between chunks: `event: o` calls nothing, and `ta\n\n` then completes it
  // and triggers one check.
  let unfinished = '';
  for await (const chunk of await fetchStream(addressWith(feed.streamUrl, feed), feed)) {
    unfinished = consumeSseFrames(unfinished + chunk, ({ event }) => {
      if (event === 'ota') onPublished();
    });
  }
}

async function followPublications(feed: ReleaseFeed, onPublished: () => void): Promise<void> {
  while (!feed.signal?.aborted) {
    await openOtaStream(feed, onPublished).catch(() => {});
    // The wait follows a normal end of the stream as well as a failure. An abort cuts it short,
    // and the loop's condition then ends the loop.
    await delay(STREAM_RETRY_MS, undefined, { signal: feed.signal }).catch(() => {});
  }
}

/** Checks now, and again whenever the release stream announces a bundle. No failure reaches the user. */
export function startWebOtaUpdates(store: BundleStore, feed: ReleaseFeed): void {
  let runningCheck: Promise<void> | undefined;

  function checkOnce(): Promise<void> {
    // A caller that arrives during a check shares its promise, because two checks at once could
    // write to the same staging folder. Clearing it in `finally` lets the next announcement start
    // afresh after a failure too.
    runningCheck ??= runCheck(store, feed).finally(() => {
      runningCheck = undefined;
    });
    return runningCheck;
  }

  checkOnce().catch((error: unknown) => console.warn(`[web-ota] check failed (${reasonText(error)})`));
  void followPublications(feed, () => {
    checkOnce().catch((error: unknown) => console.warn(`[web-ota] push check failed (${reasonText(error)})`));
  });
}
