/**
 * Joins what several devices have changed in one document that is stored whole. Its lists of records are joined record
 * by record and field by field, its lists of plain values by what was added and taken away.
 */
import { type Fields, fieldsOf, firstText, isFields } from '#contract/fields.ts';
import { isSame, namesIn } from '#contract/same-value.ts';
import { type Decide, joinLists, joinValues } from '#contract/three-way-join.ts';

/** A device that has heard nothing of its push looks for it among so many that the document names. */
export const PUSHES_NAMED = 200;

interface Identified extends Fields {
  id: string;
}

/** A record or another member of the document, as it stood before and as it stands now. A missing one is `undefined`. */
export interface Change {
  was?: unknown;
  now?: unknown;
  /** In milliseconds. */
  at: number;
  /** When those fields were changed that the latest change left alone. */
  olderFields?: Record<string, number>;
}

/** By the member's name; for one record by `member/id`. */
export type Changes = Record<string, Change>;

/** Two people gave a field different values. */
export interface Clash {
  member: string;
  /** The record as it was changed here, where the member is a list of records. */
  record?: unknown;
  /** Empty when the whole record had been deleted for good. */
  field: string;
  own: unknown;
  theirs: unknown;
  /** What was changed here is the later of the two, and has replaced the other. */
  hasReplaced?: true;
}

const isIdentified = (value: unknown): value is Identified => isFields(value) && typeof value.id === 'string';

/** An empty list, and one that is not there yet, may become a list of records. */
const isRecordList = (value: unknown): value is unknown[] | undefined =>
  value === undefined || (Array.isArray(value) && (value.length === 0 || value.some(isIdentified)));

/** An entry without an id stands for itself. */
const byId = (records: unknown[] = []) =>
  new Map(records.map((record): [unknown, unknown] => [isIdentified(record) ? record.id : record, record]));

/**
 * What was changed between two states of the document. Members that are missing from the later one were not looked at,
 * and records that are still the same object cost nothing.
 */
export function changesBetween(before: Fields, after: Fields, at: number): Changes {
  const changes: Changes = {};
  for (const member of Object.keys(after)) {
    const [was, now] = [before[member], after[member]];
    if (was === now) continue;
    if (!isRecordList(was) || !isRecordList(now)) {
      if (!isSame(was, now)) changes[member] = { was, now, at };
      continue;
    }
    const [earlier, later] = [byId(was), byId(now)];
    for (const id of new Set([...earlier.keys(), ...later.keys()])) {
      const change = { was: earlier.get(id), now: later.get(id), at };
      if (typeof id === 'string' && !isSame(change.was, change.now)) changes[`${member}/${id}`] = change;
    }
  }
  return changes;
}

function olderFields(earlier: Change, later: Change): Record<string, number> {
  const hasChanged = ({ was, now }: Change, name: string) => !isSame(fieldsOf(was)[name], fieldsOf(now)[name]);
  const names = namesIn(fieldsOf(earlier.was), fieldsOf(earlier.now));
  const older = names.filter((name) => hasChanged(earlier, name) && !hasChanged(later, name));
  return Object.fromEntries(older.map((name) => [name, earlier.olderFields?.[name] ?? earlier.at]));
}

type Step = Pick<Change, 'was' | 'now'>;

const rowName = (row: unknown) => firstText(row, ['action', 'name']);
const isNamedRows = (value: unknown): value is unknown[] => Array.isArray(value) && value.every(rowName);

/** Rows without ids, as a plant's steps, are told apart by what they are called, and joined one by one. */
function byRows(choose: Decide): Decide {
  const decide: Decide = (mine, theirs, field, before = []) =>
    isNamedRows(mine) && isNamedRows(theirs) && isNamedRows(before)
      ? joinLists({ before, mine, theirs }, rowName, decide)
      : choose(mine, theirs, field);
  return decide;
}

const keepMine = byRows((mine) => mine);
const keepTheirs = byRows((_mine, theirs) => theirs);

/**
 * Two changes of one value as a single one. Between them the device may have taken in what others had changed, which is
 * then no change of its own; and a tab may not have heard yet of the first.
 */
function oneStep(first: Step, second: Step): Step {
  const was = joinValues({ before: first.now, mine: second.was, theirs: first.was }, keepMine);
  const changed = joinValues({ before: first.was, mine: first.now, theirs: was }, keepTheirs);
  const now = joinValues({ before: second.was, mine: second.now, theirs: changed }, keepMine);
  return { was: first.was === undefined ? undefined : was, now };
}

/** Both as one: a record that was changed twice goes from its first state to its last. */
export function combined(earlier: Changes, later: Changes): Changes {
  const changes = { ...earlier, ...later };
  for (const [key, change] of Object.entries(later)) {
    const known = earlier[key];
    if (!known) continue;
    const { was, now = was, at } = change;
    const step = oneStep(known, { was, now });
    if (change.now !== undefined) changes[key] = { ...step, at, olderFields: olderFields(known, change) };
    else changes[key] = { was: known.now === undefined ? known.was : step.was, at };
  }
  return changes;
}

const isFreed = (was: unknown, now: unknown) => isFields(was) && isFields(now) && Boolean(was.deleted) && !now.deleted;

/**
 * A record that was deleted for good here goes, unless somebody has changed it since. One that was deleted for good
 * elsewhere comes back only for somebody who has taken it out of the trash.
 */
function joinRecord({ was, now }: Change, theirs: unknown, decide: Decide): unknown {
  if (now === undefined) return isSame(was, theirs) ? undefined : theirs;
  if (theirs !== undefined) return joinValues({ before: was, mine: now, theirs }, decide);
  return was === undefined || isFreed(was, now) ? now : undefined;
}

/** What a document would have held, field by field, beside what it holds. */
export function clashesBetween(stands: Fields, wanted: Fields): Clash[] {
  return Object.entries(changesBetween(stands, wanted, 0)).flatMap(([key, { was, now }]): Clash[] => {
    const [member = '', ...id] = key.split('/');
    if (id.length === 0) return [{ member, field: member, own: now, theirs: was }];
    const [own, theirs] = [fieldsOf(now), fieldsOf(was)];
    return namesIn(own, theirs)
      .filter((name) => !isSame(own[name], theirs[name]))
      .map((name) => ({ member, record: now ?? was, field: name, own: own[name], theirs: theirs[name] }));
  });
}

export interface JoinedDocument {
  document: Fields;
  clashes: Clash[];
  /** Something that was changed here is not as it was left here. */
  isOverruled: boolean;
}

/** The document with one device's changes put on it. Of two values for one field, the later one stands; both are told. */
export function withChanges(document: Fields, changes: Changes, storedAt = 0): JoinedDocument {
  const joined = { ...document };
  const lists = new Map<string, Map<unknown, unknown>>();
  const clashes: Clash[] = [];
  let isOverruled = false;

  for (const [key, change] of Object.entries(changes)) {
    const [member = '', ...rest] = key.split('/');
    const id = rest.join('/');
    const clashOf = (own: unknown, theirs: unknown, field = id ? '' : member): Clash => ({
      member,
      record: id ? change.now : undefined,
      field,
      own,
      theirs,
    });
    const decide = byRows((own, theirs, field) => {
      const isLater = (change.olderFields?.[field ?? ''] ?? change.at) > storedAt;
      clashes.push({ ...clashOf(own, theirs, field), ...(isLater && { hasReplaced: true }) });
      return isLater ? own : theirs;
    });
    const stored = joined[member];
    if (!id) {
      joined[member] = joinValues({ before: change.was, mine: change.now, theirs: stored }, decide);
      isOverruled ||= !isSame(joined[member], change.now);
      continue;
    }

    const records = lists.get(member) ?? byId(isRecordList(stored) ? stored : []);
    lists.set(member, records);
    const record = joinRecord(change, records.get(id), decide);
    isOverruled ||= !isSame(record, change.now);
    if (record !== undefined) records.set(id, record);
    else if (!records.delete(id) && isFields(change.now) && !change.now.deleted) {
      clashes.push(clashOf(change.now, undefined));
    }
  }
  for (const [member, records] of lists) joined[member] = [...records.values()];
  return { document: joined, clashes, isOverruled };
}
