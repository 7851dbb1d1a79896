/** What stays with the company, wherever in a reply it might stand. */
const WITHHELD = new Set([
  'internalNote',
  'internalNotes',
  'privateNotes',
  'staffNotes',
  'strategy',
  'conflictNotes',
  'costAmount',
  'unitCost',
  'costRate',
  'budget',
  'margin',
  'profit',
  'rateSnapshot',
  'createdByUserId',
  'updatedByUserId',
]);

/** A copy without the withheld keys, at every depth. What is null is left out too, as if it had not been sent. */
export function withoutWithheld<Value>(value: Value): Value;
export function withoutWithheld(value: unknown): unknown {
  if (Array.isArray(value)) return value.map((item) => withoutWithheld(item));
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).flatMap(([key, item]) =>
      WITHHELD.has(key) || item === null ? [] : [[key, withoutWithheld(item)]],
    ),
  );
}
