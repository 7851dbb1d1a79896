/*
 * Keeps values in the phone's `Preferences` plugin, or in local storage under a prefix where there
 * is none. With the plugin, the session is copied there from local storage and can be brought back
 * when local storage has lost it. The device id lives in the same place, and works with or without
 * the plugin.
 */
import { AUTH_KEYS, applySnapshot, shouldRestore, snapshotFromStorage } from '#contract/app/auth-snapshot.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { randomUuid } from '#core/uuid.ts';
import { phonePlugins } from './surface.ts';

const LOCAL_PREFIX = 'vexla-keychain:';
const SESSION_PREFIX = 'session.';
const DEVICE_ID_KEY = 'vexla.device_id';

async function keychainGet(key: string): Promise<string | null> {
  const plugin = phonePlugins().Preferences;
  if (plugin) return (await plugin.get({ key })).value;
  return readStored(LOCAL_PREFIX + key);
}

async function keychainSet(key: string, value: string): Promise<void> {
  const plugin = phonePlugins().Preferences;
  if (plugin) await plugin.set({ key, value });
  else writeStored(LOCAL_PREFIX + key, value);
}

async function keychainDelete(key: string): Promise<void> {
  const plugin = phonePlugins().Preferences;
  if (plugin) await plugin.remove({ key });
  else writeStored(LOCAL_PREFIX + key, null);
}

export async function keychainClearAll(): Promise<void> {
  const plugin = phonePlugins().Preferences;
  // This takes the device id too, as does the loop below, so the next request for one mints
  // another.
  if (plugin) return plugin.clear();
  try {
    // `Object.keys` lists the keys beforehand, so removing some during the loop skips none.
    for (const key of Object.keys(localStorage)) if (key.startsWith(LOCAL_PREFIX)) localStorage.removeItem(key);
  } catch {
    // Storage that cannot be listed holds nothing of ours.
  }
}

export async function persistAuthToKeychain(): Promise<void> {
  if (!phonePlugins().Preferences) return;
  const session = snapshotFromStorage(readStored);
  await Promise.all(
    AUTH_KEYS.map((key) => {
      const value = session[key];
      // Deleting what the session lacks keeps entries of a former one from being restored with it.
      return value ? keychainSet(SESSION_PREFIX + key, value) : keychainDelete(SESSION_PREFIX + key);
    }),
  );
}

/** Answers whether it wrote a session into local storage. */
export async function restoreAuthFromKeychain(): Promise<boolean> {
  if (!phonePlugins().Preferences) return false;
  // A token in local storage wins: the keychain is brought into line with it, not the reverse.
  if (snapshotFromStorage(readStored)['vexla-auth-token']) {
    persistAuthToKeychain().catch(() => {});
    return false;
  }
  const values = await Promise.all(AUTH_KEYS.map((key) => keychainGet(SESSION_PREFIX + key)));
  // `Promise.all` keeps the order of `AUTH_KEYS`, so a key's index finds its value.
  const kept = snapshotFromStorage((key) => values[AUTH_KEYS.indexOf(key)]);
  // Local storage is read afresh, as a sign-in may have happened during the wait.
  if (!shouldRestore(snapshotFromStorage(readStored), kept)) return false;
  return applySnapshot(writeStored, kept) > 0;
}

async function readOrMintDeviceId(): Promise<string> {
  const stored = await keychainGet(DEVICE_ID_KEY);
  if (stored) return stored;
  const minted = randomUuid();
  await keychainSet(DEVICE_ID_KEY, minted);
  return minted;
}

let deviceIdRead: Promise<string> | undefined;

/** Callers that ask together share one read, so that an installation never mints two ids. */
export function getOrCreateDeviceId(): Promise<string> {
  // Cleared on failure too, so that a later call can try again.
  deviceIdRead ??= readOrMintDeviceId().finally(() => {
    deviceIdRead = undefined;
  });
  return deviceIdRead;
}
