/** The stored session as the unit that the auth vault and the phone keychain copy. */

export const AUTH_KEYS = [
  'vexla-auth-token',
  'vexla-auth-actor',
  'vexla-auth-tenant',
  'vexla-auth-expires-at',
] as const;

type AuthKey = (typeof AUTH_KEYS)[number];

export type AuthSnapshot = Partial<Record<AuthKey, string>>;

export function shouldPersistKey(key: unknown): boolean {
  return AUTH_KEYS.some((authKey) => authKey === key);
}

export function snapshotFromStorage(getItem: (key: AuthKey) => unknown): AuthSnapshot {
  const snapshot: AuthSnapshot = {};
  for (const key of AUTH_KEYS) {
    try {
      const value = getItem(key);
      if (typeof value === 'string' && value) snapshot[key] = value;
    } catch {
      // A value that cannot be read counts as absent.
    }
  }
  return snapshot;
}

/** Answers how many keys it wrote. It never removes one. */
export function applySnapshot(
  setItem: (key: AuthKey, value: string) => void,
  snapshot: AuthSnapshot | undefined,
): number {
  let written = 0;
  for (const key of AUTH_KEYS) {
    const value = snapshot?.[key];
    if (!value) continue;
    setItem(key, value);
    written += 1;
  }
  return written;
}

export function parseVault(raw: unknown): AuthSnapshot {
  try {
    const parsed: unknown = typeof raw === 'string' ? JSON.parse(raw) : null;
    if (typeof parsed !== 'object' || parsed === null) return {};
    return snapshotFromStorage((key) => Reflect.get(parsed, key));
  } catch {
    return {};
  }
}

export function serializeVault(snapshot: AuthSnapshot | undefined): string {
  return JSON.stringify(snapshot ?? {});
}

/** A token in local storage is always the newer one. */
export function shouldRestore(local: AuthSnapshot, kept: AuthSnapshot): boolean {
  return Boolean(kept['vexla-auth-token']) && !local['vexla-auth-token'];
}
