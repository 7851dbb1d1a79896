import { batch, type Signal, signal } from '@preact/signals';
import { actingUserId, actor, tenantId } from '../session/session-store.ts';
import { type CopyPrefix, ownsCompanyCopies } from './company-copies.ts';
import { readChoice, readStored, readStoredJson, writeChoice, writeStored } from './storage.ts';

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
  store = writeStored,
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
      const stored = store(key, value === null ? null : encode(value));
      announceStored(key);
      return stored;
    },
  };
}

/** What the device refuses, as when it is full, lives on in the page until the device takes a value again. */
export function outlivesFullDevice<Value>(stored: TenantValue<Value>): TenantValue<Value> {
  const refused = new Map<string, Value | null>();
  return {
    read() {
      const kept = stored.read();
      return refused.get(tenantId()) ?? kept;
    },
    write: (value) =>
      // Its readers are drawn again only when the value stands here.
      batch(() => {
        const isStored = stored.write(value);
        if (isStored) refused.delete(tenantId());
        else if (tenantId()) refused.set(tenantId(), value);
        return isStored;
      }),
  };
}

/** The key is the prefix and the tenant id, so the prefix ends in its separator: `vexla-mfg-mode:`. */
export function tenantText(prefix: string): TenantValue<string> {
  return tenantValue(prefix, readStored, String);
}

/** Like `tenantText`, for what each tab chooses for itself. */
export function tenantChoice(prefix: string): TenantValue<string> {
  return tenantValue(prefix, readChoice, String, writeChoice);
}

export function tenantJson<Value>(prefix: string): TenantValue<Value> {
  return tenantValue<Value>(prefix, readStoredJson, JSON.stringify);
}

function whileOwned<Value>({ read, write }: TenantValue<Value>): TenantValue<Value> {
  return { read, write: (value) => ownsCompanyCopies(actor.value) && write(value) };
}

/** A copy of what the server holds. It goes when its member signs out, so nothing may be in it alone. */
export function companyCopy<Value>(prefix: `${CopyPrefix}${string}`): TenantValue<Value> {
  return whileOwned(tenantJson<Value>(prefix));
}

export function companyTextCopy(prefix: `${CopyPrefix}${string}`): TenantValue<string> {
  return whileOwned(tenantText(prefix));
}

/** Older releases did not tell colleagues apart. What they left goes to the first who looks for it. */
function adoptShared(prefix: string): void {
  const former = readStored(prefix + tenantId());
  const ownKey = `${prefix}${actingUserId()}:${tenantId()}`;
  if (former === null || readStored(ownKey) !== null) return;
  if (writeStored(ownKey, former)) writeStored(prefix + tenantId(), null);
}

/** For what goes to no server, or not yet: it stays for the member who made it, and is shown to nobody else. */
export function memberJson<Value>(prefix: string): TenantValue<Value> {
  function own() {
    adoptShared(prefix);
    return tenantJson<Value>(`${prefix}${actingUserId()}:`);
  }
  return { read: () => own().read(), write: (value) => own().write(value) };
}
