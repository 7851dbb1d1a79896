import type { Fields } from '#contract/fields.ts';
import { createModuleData } from '../requests/module-data.ts';
import { type Failure, mapResult, type Result } from '../requests/request.ts';
import { locationHeaders } from '../session/fetch/request-headers.ts';

export const MOST_BLOB_TRIES = 5;

const blobs = createModuleData({ headers: locationHeaders });

export interface TenantBlob<Data> {
  /** Null when nothing was ever stored. */
  data: Data | null;
  updatedAt: string | null;
}

export interface ReadOptions {
  /** Past every copy that is kept on the device: for what a write is worked out from. */
  cache?: 'no-store';
}

export interface WriteOptions {
  /** Lets a small write outlive the page. */
  keepalive?: boolean;
  /** The page sends it by itself. */
  unasked?: boolean;
  headers?: Record<string, string>;
}

/** The server stores only objects, so a list or a plain value travels as `{ _value }`. */
export function wrap(value: unknown): Fields {
  return typeof value === 'object' && value && !Array.isArray(value) ? { ...value } : { _value: value };
}

export const unwrap = (data: unknown) => (isWrapped(data) ? data._value : data);

function isWrapped(data: unknown): data is { _value: unknown } {
  return typeof data === 'object' && data !== null && Object.keys(data).join() === '_value';
}

export function readTenantBlob<Data>(key: string, options?: ReadOptions): Promise<Result<TenantBlob<Data>>>;
export async function readTenantBlob(key: string, options: ReadOptions = {}): Promise<Result<TenantBlob<unknown>>> {
  const result = await blobs.call('GET /tenants/blob/:key', { params: { key }, ...options });
  return mapResult(result, ({ data = null, updatedAt = null }) => ({ data: unwrap(data), updatedAt }));
}

export function writeTenantBlob(key: string, value: unknown, options: WriteOptions = {}) {
  return blobs.call('PUT /tenants/blob/:key', { params: { key }, body: { data: wrap(value) }, ...options });
}

/** The server then refuses what was worked out from an older state, also from one in which nothing was stored. */
export function versionRead({ updatedAt }: TenantBlob<unknown>): Record<string, string> {
  return { 'X-Record-Version': updatedAt || 'none' };
}

export const OUTDATED: Failure = { ok: false, status: 409, data: { error: 'outdated' } };
export const isOutdated = (result: Result) => !result.ok && result.status === 409 && result.data.error === 'outdated';

/** Works from a fresh read, and from another one when somebody else was faster. Answers what is stored now. */
export async function changeTenantBlob<Data>(
  key: string,
  change: (stored: Data | null) => Data,
  tries = MOST_BLOB_TRIES,
): Promise<Result<Data>> {
  const stored = await readTenantBlob<Data>(key, { cache: 'no-store' });
  if (!stored.ok) return stored;
  const next = change(stored.data.data);
  const written = await writeTenantBlob(key, next, { headers: versionRead(stored.data) });
  if (isOutdated(written) && tries > 1) return changeTenantBlob(key, change, tries - 1);
  return mapResult(written, () => next);
}
