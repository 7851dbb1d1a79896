import { mapResult, type Result } from '#core/requests/request.ts';
import type { JoinRules } from '#core/saves/join.ts';
import type { RecordVersion } from '#core/saves/save.ts';

/** What a form may say of its record beside how its fields are joined. */
interface RecordRules<Values> extends JoinRules<Values> {
  /** A figure that nobody may save unseen, such as a document's total. */
  total?: (values: Values) => unknown;
  /** What another value says that the one on screen does not, for a field that is no single control. */
  inWords?: { readonly [Name in keyof Values]?: (other: Values[Name], onScreen: Values[Name]) => string };
}

/** The record that a form edits, so that a save changes only what the person changed. Made by `editedRecord`. */
export interface EditedRecord<Values> extends RecordRules<Values> {
  /** The record as the form found it. */
  before: Partial<Values>;
  /** As it stands now. */
  read: () => Promise<Result<{ values: Partial<Values>; version?: RecordVersion | undefined }>>;
}

/** One record by its id, or the list that it stands in. */
type Source<Row> =
  | ((id: string) => Promise<Result<Row>>)
  | { reload: (how: { quietly: boolean }) => Promise<Result<Row[]>> };

async function readFrom<Row extends object>(source: Source<Row>, idField: keyof Row, id: string): Promise<Result<Row>> {
  if (typeof source === 'function') return source(id);
  const list = await source.reload({ quietly: true });
  if (!list.ok) return list;
  const row = list.data.find((one) => String(one[idField]) === id);
  return row ? { ...list, data: row } : { ok: false, status: 404, data: {} };
}

function versionOf(record: object, id: string): RecordVersion | undefined {
  return 'updatedAt' in record && typeof record.updatedAt === 'string'
    ? { id, updatedAt: record.updatedAt }
    : undefined;
}

/**
 * Names the record that a form edits: where it is read, its id field, the record as the form opens on it, and how it
 * fills the fields. Nothing for a new one. At each save it is read again, and only what was changed is put on it.
 */
export function editedRecord<Row extends object, Values extends object>(
  source: Source<Row>,
  idField: keyof Row,
  stored: Row | undefined,
  toValues: (stored: Row) => Values,
  rules: RecordRules<NoInfer<Values>> = {},
): EditedRecord<Values> | undefined {
  if (!stored) return undefined;
  const id = String(stored[idField]);
  return {
    ...rules,
    before: toValues(stored),
    read: async () =>
      mapResult(await readFrom(source, idField, id), (current) => ({
        values: toValues(current),
        version: versionOf(current, id),
      })),
  };
}
