/**
 * Cuts errors, values and addresses down to a size and shape that fit a report. `diagnosticValue`
 * and `reduceMember` call each other down an object, passing the depth along.
 */
const SECRET_KEY = /authorization|cookie|password|secret|token|csrf/i;
const DEEPEST_LEVEL = 3;

export function diagnosticError(error: unknown): { name: string; message: string } {
  return error instanceof Error
    ? { name: error.name, message: error.message.slice(0, 800) }
    : { name: 'Error', message: String(error).slice(0, 800) };
}

function reduceMember(holder: object, key: string, depth: number): unknown {
  // The name alone decides, in any letter case: `csrfToken` is redacted before its value is read.
  if (SECRET_KEY.test(key)) return '[redacted]';
  // A getter may throw, which then costs this member and not the whole object.
  try {
    return diagnosticValue(Reflect.get(holder, key), depth + 1);
  } catch {
    return '[unreadable]';
  }
}

/** A bounded form of any value, with its secrets taken out. */
export function diagnosticValue(value: unknown, depth = 0): unknown {
  // This also ends circular references. In `{a: {b: {c: {d: 1}}}}`, `c` is at depth 3 and kept,
  // but `d` becomes `[truncated]`.
  if (depth > DEEPEST_LEVEL) return '[truncated]';
  if (typeof value === 'string') return value.slice(0, 1600);
  if (typeof value === 'function' || typeof value === 'bigint' || typeof value === 'symbol') {
    // `JSON.stringify` would throw on a bigint.
    return value.toString().slice(0, 800);
  }
  if (typeof value !== 'object' || value === null) return value;
  if (value instanceof Error) return diagnosticError(value);
  if (Array.isArray(value)) {
    return value.slice(0, 12).map((item) => diagnosticValue(item, depth + 1));
  }
  const keys = Object.keys(value).slice(0, 24);
  return Object.fromEntries(keys.map((key) => [key, reduceMember(value, key, depth)]));
}

/** `/pay/?token=abc&tab=due#code` becomes `/pay/?token&tab`. */
export function withoutQueryValues(address: string): string {
  return address.replace(/#.*/s, '').replaceAll(/([?&][^=&]*)=[^&]*/g, '$1');
}

export function diagnosticUrl(address: string) {
  try {
    const { host, pathname, protocol, searchParams } = new URL(address);
    return { host, pathname, protocol, queryKeys: [...searchParams.keys()].slice(0, 20) };
  } catch {
    // A relative address lands here, since `URL` has no base for it.
    return { raw: withoutQueryValues(address).slice(0, 300) };
  }
}
