/** The reply to two portions of one request: counts are added up, and lists joined. */
export function together<Reply extends object>(one: Reply, other: Reply): Reply {
  const earlier = new Map<string, unknown>(Object.entries(one));
  const joined = Object.entries(other).map(([field, value]: [string, unknown]) => {
    const held = earlier.get(field);
    if (typeof held === 'number' && typeof value === 'number') return [field, held + value];
    return [field, Array.isArray(held) && Array.isArray(value) ? [...held, ...value] : value];
  });
  return { ...one, ...Object.fromEntries(joined) };
}
