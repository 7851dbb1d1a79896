import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, watch } from 'node:fs';
import { join } from 'node:path';
import * as v from 'valibot';
import type { Services } from '../platform/context.ts';

// To publish is to put a file in the data folder's `releases/`: web bundles in `bundles/` as `<version>.zip`,
// installers in `installers/` under their canonical names, and the facts about those in `release.json`.

const releaseFacts = v.object({
  version: v.optional(v.string()),
  /** The share of devices that are offered the installers by the release check. */
  rolloutPercent: v.optional(v.number(), 100),
  /** By product: a phone app that is older must be replaced. */
  minVersions: v.optional(v.record(v.string(), v.string()), {}),
});

export interface ReleaseFile {
  name: string;
  path: string;
  size: number;
  publishedAt: Date;
}

export function readReleaseFacts({ releasesDir }: Services): v.InferOutput<typeof releaseFacts> {
  const file = releasesDir && join(releasesDir, 'release.json');
  return v.parse(releaseFacts, file && existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {});
}

/** Oldest first. */
function listFiles({ releasesDir }: Services, kind: 'bundles' | 'installers'): ReleaseFile[] {
  const folder = releasesDir && join(releasesDir, kind);
  if (!folder || !existsSync(folder)) return [];
  return readdirSync(folder)
    .map((name) => {
      const path = join(folder, name);
      const { size, mtime } = statSync(path);
      return { name, path, size, publishedAt: mtime };
    })
    .toSorted((first, second) => first.publishedAt.getTime() - second.publishedAt.getTime());
}

export const listInstallers = (services: Services) => listFiles(services, 'installers');

export const listBundles = (services: Services) =>
  listFiles(services, 'bundles').filter(({ name }) => name.endsWith('.zip'));

const digests = new Map<string, string>();

export function digestOf({ path, size, publishedAt }: ReleaseFile): string {
  const key = `${path} ${size} ${publishedAt.getTime()}`;
  const digest = digests.get(key) ?? createHash('sha256').update(readFileSync(path)).digest('hex');
  digests.set(key, digest);
  return digest;
}

/** Answers the function that stops watching. */
export function watchBundles({ releasesDir }: Services, onPublished: () => void): () => void {
  if (!releasesDir) return () => {};
  const folder = join(releasesDir, 'bundles');
  mkdirSync(folder, { recursive: true });
  const watcher = watch(folder, { persistent: false }, (_change, name) => {
    if (name?.endsWith('.zip')) onPublished();
  });
  return () => watcher.close();
}
