import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

interface TenantBlob {
  key: string;
  data: Record<string, unknown>;
  /** When it was written, in milliseconds. Pages compare it to notice a change, so no two writes share one. */
  version: number;
}

const blobs = defineCollection<TenantBlob, 'key'>({
  name: 'tenant-blobs',
  module: 'tenant',
  noun: 'blob',
  idField: 'key',
});

export function readBlob(context: TenantContext, key: string) {
  const blob = blobs.find(context, key);
  return { data: blob?.data ?? null, updatedAt: blob ? new Date(blob.version).toISOString() : null };
}

export function writeBlob(context: TenantContext, key: string, data: TenantBlob['data']) {
  const previous = blobs.find(context, key);
  const version = Math.max(Date.now(), (previous?.version ?? 0) + 1);
  if (previous) blobs.update(context, key, { data, version });
  else blobs.insert(context, { key, data, version });
  return { updatedAt: new Date(version).toISOString() };
}
