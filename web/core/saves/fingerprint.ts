function spelledOut(_name: string, value: unknown): unknown {
  if (value instanceof File) return [value.name, value.size, value.lastModified];
  if (value instanceof Blob) return [value.type, value.size];
  if (value instanceof FormData || value instanceof Map || value instanceof Set) return [...value];
  return value;
}

/** A text that is equal for equal values. Plain JSON would show every file as `{}`. */
export function fingerprint(value: unknown): string {
  return JSON.stringify(value, spelledOut);
}
