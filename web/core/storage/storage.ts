// Storage can be full, blocked or absent. A page must still work then, so nothing here throws.

export function readStored(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

function write(storage: () => Storage, key: string, value: string | null): boolean {
  try {
    if (value === null) storage().removeItem(key);
    else storage().setItem(key, value);
    return true;
  } catch {
    return false;
  }
}

/** Stores the text, or removes the key when given null. Answers whether that worked. */
export function writeStored(key: string, value: string | null): boolean {
  return write(() => localStorage, key, value);
}

export function readStoredJson<Value>(key: string): Value | null {
  try {
    return JSON.parse(readStored(key) ?? 'null');
  } catch {
    return null;
  }
}

export function writeStoredJson(key: string, value: unknown): boolean {
  return writeStored(key, JSON.stringify(value));
}

export function storedKeys(): string[] {
  try {
    return Object.keys(localStorage);
  } catch {
    return [];
  }
}

/** Like `writeStored`, for as long as this tab lives. */
export function writeForTab(key: string, value: string | null): boolean {
  return write(() => sessionStorage, key, value);
}

export function readForTab(key: string): string | null {
  try {
    return sessionStorage.getItem(key);
  } catch {
    return null;
  }
}

/**
 * What the work in this tab is about, such as the shop or the project. No other tab changes it; a new one begins with what
 * was chosen last.
 */
export function readChoice(key: string): string | null {
  const own = readForTab(key);
  if (own !== null) return own || null;
  const latest = readStored(key);
  writeForTab(key, latest ?? '');
  return latest;
}

export function writeChoice(key: string, value: string | null): boolean {
  const isKept = writeForTab(key, value ?? '');
  return writeStored(key, value) || isKept;
}
