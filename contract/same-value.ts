import { type Fields, isFields } from '#contract/fields.ts';

/** A file is told apart by being the same one. */
export const isRecord = (value: unknown): value is Fields => isFields(value) && !(value instanceof Blob);

export const namesIn = (...records: object[]) => [...new Set(records.flatMap((record) => Object.keys(record)))];

/** Whether two values are stored alike. The order of fields does not count. */
export function isSame(one: unknown, other: unknown): boolean {
  if (one === other || Object.is(one, other)) return true;
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((entry, place) => isSame(entry, other[place]));
  }
  return isRecord(one) && isRecord(other) && namesIn(one, other).every((name) => isSame(one[name], other[name]));
}
