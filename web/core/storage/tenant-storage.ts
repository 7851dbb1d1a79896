import { type Signal, signal } from '@preact/signals';
import { tenantId } from '../session/session-store.ts';
import { readStored, readStoredJson, writeStored } from './storage.ts';

/** A value kept on this device for the signed-in company alone. A component that reads it is drawn again when it is written. */
export interface TenantValue<Value> {
  read(): Value | null;
  /** Null removes it. Answers whether it was stored. */
  write(value: Value | null): boolean;
}

const revisions = new Map<string, Signal<number>>();

function revisionOf(key: string): Signal<number> {
  const revision = revisions.get(key) ?? signal(0);
  revisions.set(key, revision);
  return revision;
}

/** Reading the revision is what subscribes the caller. */
function watchStored(key: string): number {
  return revisionOf(key).value;
}

/** Tells the readers of a key that it has changed. */
export function announceStored(key: string): void {
  revisionOf(key).value = revisionOf(key).peek() + 1;
}

function tenantValue<Value>(
  prefix: string,
  read: (key: string) => Value | null,
  encode: (value: Value) => string,
): TenantValue<Value> {
  return {
    read() {
      if (!tenantId()) return null;
      const key = prefix + tenantId();
      watchStored(key);
      return read(key);
    },
    write(value) {
      if (!tenantId()) return false;
      const key = prefix + tenantId();
      const stored = writeStored(key, value === null ? null : encode(value));
      announceStored(key);
      return stored;
    },
  };
}

/** The key is the prefix and the tenant id, so the prefix ends in its separator: `vexla-mfg-mode:`. */
export function tenantText(prefix: string): TenantValue<string> {
  return tenantValue(prefix, readStored, String);
}

export function tenantJson<Value>(prefix: string): TenantValue<Value> {
  return tenantValue<Value>(prefix, readStoredJson, JSON.stringify);
}
