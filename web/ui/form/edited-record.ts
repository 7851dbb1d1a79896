import { lang, language } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { joinChanges, type JoinRules, withOwnSave } from '#core/saves/join.ts';
import type { RecordVersion } from '#core/saves/save.ts';

/** What a form may say of its record beside how its fields are joined. */
interface RecordRules<Values> extends JoinRules<Values> {
  /** A figure that nobody may save unseen, such as a document's total. */
  total?: (values: Values) => unknown;
  /** What another value says, for a field that is no single control or shows other words than it keeps. */
  inWords?: { readonly [Name in keyof Values]?: (other: Values[Name], onScreen: Values[Name]) => string };
}

const deletedText = () =>
  lang(
    'This was deleted meanwhile, so it was not saved. What you typed is still here to copy.',
    'Hii imefutwa wakati unaandika, kwa hiyo haikuhifadhiwa. Ulichoandika bado kipo hapa ili ukinakili.',
  );

const contestedText = () =>
  lang(
    'Somebody else has changed the same thing meanwhile. Take theirs, or save again to keep yours.',
    'Mtu mwingine amebadilisha kitu hichohicho. Tumia ya kwake, au hifadhi tena ili yako ibaki.',
  );

const newTotalText = () =>
  lang(
    'Somebody else has changed this meanwhile, and the total with it. Check it, then save again.',
    'Mtu mwingine amebadilisha hapa, na jumla imebadilika. Ikague, kisha hifadhi tena.',
  );

/** It comes with the record, so that a public page, whose forms have none, does not load it. */
const joining = { joinChanges, withOwnSave, deletedText, contestedText, newTotalText };

/** The record that a form edits, so that a save changes only what the person changed. Made by `editedRecord`. */
export interface EditedRecord<Values> extends RecordRules<Values> {
  joining: typeof joining;
  /** The record as the form found it. */
  before: Partial<Values>;
  /** As it stands now. */
  read: () => Promise<Result<{ values: Partial<Values>; version?: RecordVersion | undefined }>>;
}

interface Reloadable<Data> {
  reload: (how: { quietly: boolean }) => Promise<Result<Data>>;
}

const readAll = <Data>(source: Reloadable<Data> | (() => Promise<Result<Data>>)) =>
  typeof source === 'function' ? source() : source.reload({ quietly: true });

/** Answers one record by its id, or the list that it stands in. */
type Source<Row> = ((id: string) => Promise<Result<Row | Row[]>>) | Reloadable<Row[]>;

/** The record's id field; a function where a server may name it in two ways. */
type IdOf<Row> = keyof Row | ((row: Row) => string);

const idIn = <Row extends object>(row: Row, id: IdOf<Row>) => (typeof id === 'function' ? id(row) : String(row[id]));

async function readFrom<Row extends object>(source: Source<Row>, idField: IdOf<Row>, id: string): Promise<Result<Row>> {
  const found = await (typeof source === 'function' ? source(id) : readAll(source));
  if (!found.ok) return found;
  const { data } = found;
  const row = Array.isArray(data) ? data.find((one) => idIn(one, idField) === id) : data;
  return row ? { ...found, data: row } : { ok: false, status: 404, data: {} };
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
  idField: IdOf<Row>,
  stored: Row | undefined,
  toValues: (stored: Row) => Values,
  rules: RecordRules<NoInfer<Values>> = {},
): EditedRecord<Values> | undefined {
  if (!stored) return undefined;
  const id = idIn(stored, idField);
  const before = toValues(stored);
  const opened = { in: language.peek(), at: versionOf(stored, id)?.updatedAt };
  return {
    ...rules,
    joining,
    before,
    read: async () =>
      mapResult(await readFrom(source, idField, id), (current) => {
        const version = versionOf(current, id);
        // The server's own texts come in the page's language. Read in the other one, the same record is no change.
        const isSame = opened.in !== language.peek() && version && version.updatedAt === opened.at;
        return { values: isSame ? before : toValues(current), version };
      }),
  };
}

/** The same for what there is only one of, such as a module's settings. */
export function editedSettings<Settings, Values extends object>(
  source: Reloadable<Settings> | (() => Promise<Result<Settings>>),
  stored: Settings,
  toValues: (stored: Settings) => Values,
  rules: RecordRules<NoInfer<Values>> = {},
): EditedRecord<Values> {
  return {
    ...rules,
    joining,
    before: toValues(stored),
    read: async () => mapResult(await readAll(source), (current) => ({ values: toValues(current) })),
  };
}
