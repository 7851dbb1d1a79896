/**
 * Gives each row the key under which it is drawn. A row that arrives takes over the elements of one that left, which
 * is much quicker than making them. A row that the user has touched may hold the focus or a busy button, so its
 * elements leave with it.
 */
export function createRowSlots() {
  let slots = new Map<string, number>();
  let slotsMade = 0;
  const touched = new Set<string>();

  function assign(keys: readonly string[]): ReadonlyMap<string, number> {
    const staying = new Set(keys);
    const free = [...slots].filter(([key]) => !staying.has(key) && !touched.has(key));
    slots = new Map(keys.map((key) => [key, slots.get(key) ?? free.shift()?.[1] ?? (slotsMade += 1)]));
    return slots;
  }

  return { assign, touch: (key: string) => void touched.add(key) };
}
