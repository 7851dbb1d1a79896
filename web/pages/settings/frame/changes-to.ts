import { isSame } from '#contract/same-value.ts';

/** What a form has to send. The rest stands as it was opened, blank or filled, unless a colleague has changed it since. */
export function changesTo<Value>(opened: object, written: Record<string, Value>): Record<string, Value> {
  const before = new Map<string, unknown>(Object.entries(opened));
  return Object.fromEntries(Object.entries(written).filter(([key, value]) => !isSame(value, before.get(key) ?? '')));
}
