import type { FarmBlob } from './farm-records.ts';

const UNIT_FIELDS = new Set(['unit', 'unitQty', 'quantityUnit', 'inputUnit', 'outcomeUnit']);

export function unitKey(unit: string | undefined): string {
  return (unit ?? '').trim().toLowerCase();
}

/** With kg renamed to kilo, "25kg" becomes "25 kilo" and "TSh/kg" "TSh/kilo". Renaming bag leaves "sandbag" alone. */
function renamedUnit(value: string, from: string, to: string): string {
  const text = value.trim();
  const key = unitKey(from);
  if (!key || !unitKey(text).endsWith(key)) return value;
  const before = text.slice(0, -key.length);
  if (/(^|[\s/])$/u.test(before)) return before + to;
  return /[\d.]$/u.test(before) ? `${before} ${to}` : value;
}

/** The unit fields of a record that the rename changes, with their new values. */
export function unitChanges(record: object, from: string, to: string): Record<string, string> {
  const changes: Record<string, string> = {};
  for (const [field, value] of Object.entries(record)) {
    if (!UNIT_FIELDS.has(field) || typeof value !== 'string') continue;
    const renamed = renamedUnit(value, from, to);
    if (renamed !== value) changes[field] = renamed;
  }
  return changes;
}

/** The lists after the rename, or nothing when no record uses the unit. */
export function withUnitRenamed(blob: FarmBlob, from: string, to: string): Partial<FarmBlob> | undefined {
  let changed = 0;
  function rename<Row extends object>(record: Row): Row {
    const changes = unitChanges(record, from, to);
    changed += Object.keys(changes).length;
    return { ...record, ...changes };
  }

  const lists = {
    revenues: blob.revenues.map(rename),
    expenses: blob.expenses.map(rename),
    activities: blob.activities.map(rename),
    plants: blob.plants.map((plant) => ({
      ...rename(plant),
      ...(plant.practices && { practices: plant.practices.map(rename) }),
      ...(plant.defaultActivities && { defaultActivities: plant.defaultActivities.map(rename) }),
    })),
  };
  return changed > 0 ? lists : undefined;
}
