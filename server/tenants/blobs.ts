/*
 * Keeps free-form JSON objects per company under a chosen key. Rights are left to the callers,
 * since neither function checks them.
 */
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

interface TenantBlob {
  key: string;
  data: Record<string, unknown>;
}

const blobs = defineCollection<TenantBlob, 'key'>({
  name: 'tenant-blobs',
  module: 'tenant',
  noun: 'blob',
  idField: 'key',
});

export function readBlob(context: TenantContext, key: string) {
  const blob = blobs.find(context, key);
  return { data: blob?.data ?? null, updatedAt: blob?.updatedAt ?? null };
}

export function writeBlob(context: TenantContext, key: string, data: TenantBlob['data']) {
  // The given data replaces the old object whole, and the returned updatedAt is the version of
  // this write.
  const { updatedAt } = blobs.find(context, key)
    ? blobs.update(context, key, { data })
    : blobs.insert(context, { key, data });
  return { updatedAt };
}
