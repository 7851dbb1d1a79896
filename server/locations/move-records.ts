import type { TenantContext } from '#server/platform/context.ts';

/** The ids of the locations that go, each with the id that takes its place. */
export type Replacements = ReadonlyMap<string, string>;

/** One record's changed fields: enough to put them back. */
export interface MovedRecord {
  collection: string;
  id: string;
  fields: { path: string; before: string; after: string }[];
}

/** The locations themselves, and what only tells of the past. */
const UNMOVED = ['branches', 'warehouses', 'location-trash', 'audit'];

/** Every record that names a location, in any module and at any depth. Those keyed by it are its own, and stay. */
function recordsNaming({ db, tenantId }: TenantContext, locationIds: string[]) {
  return db.all<{ collection: string; id: string; data: string }>(
    `SELECT collection, id, data FROM records
     WHERE tenant_id = ?1 AND collection NOT IN (SELECT value FROM json_each(?2))
       AND EXISTS (SELECT 1 FROM json_each(?3) WHERE instr(records.data, json_quote(value)))
       AND NOT EXISTS (SELECT 1 FROM json_each(?3) WHERE instr(records.id, value))`,
    tenantId,
    JSON.stringify(UNMOVED),
    JSON.stringify(locationIds),
  );
}

export const countRecordsAt = (context: TenantContext, locationIds: string[]) =>
  recordsNaming(context, locationIds).length;

export const isReferredTo = (context: TenantContext, locationId: string) => countRecordsAt(context, [locationId]) > 0;

/** The fields of a value that name a replaced location. A list of ids, such as a member's branches, is one field. */
function changedFields(value: unknown, path: string, replacements: Replacements): MovedRecord['fields'] {
  const replaced = (one: unknown) => (typeof one === 'string' ? replacements.get(one) : undefined);
  const change = (after: unknown) => [{ path, before: JSON.stringify(value), after: JSON.stringify(after) }];

  if (replaced(value)) return change(replaced(value));
  if (Array.isArray(value)) {
    if (value.some(replaced)) return change([...new Set(value.map((one): unknown => replaced(one) ?? one))]);
    return value.flatMap((one, index) => changedFields(one, `${path}[${index}]`, replacements));
  }
  if (typeof value !== 'object' || value === null) return [];
  return Object.entries(value).flatMap(([key, one]) =>
    changedFields(one, `${path}.${JSON.stringify(key)}`, replacements),
  );
}

/** A field that no longer holds `from` has been changed by someone since, and is left as they made it. */
function swapField({ db, tenantId }: TenantContext, record: MovedRecord, path: string, from: string, to: string): void {
  db.run(
    `UPDATE records SET data = json_set(data, ?1, json(?3))
     WHERE collection = ?4 AND tenant_id = ?5 AND id = ?6 AND data -> ?1 = ?2`,
    path,
    from,
    to,
    record.collection,
    tenantId,
    record.id,
  );
}

export function moveRecords(context: TenantContext, replacements: Replacements): MovedRecord[] {
  return recordsNaming(context, [...replacements.keys()]).map(({ collection, id, data }) => {
    const record = { collection, id, fields: changedFields(JSON.parse(data), '$', replacements) };
    for (const { path, before, after } of record.fields) swapField(context, record, path, before, after);
    return record;
  });
}

export function returnRecords(context: TenantContext, records: MovedRecord[]): void {
  for (const record of records) {
    for (const { path, before, after } of record.fields) swapField(context, record, path, after, before);
  }
}
