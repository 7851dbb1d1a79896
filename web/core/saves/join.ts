import { fingerprint } from './fingerprint.ts';

/** How the fields of one kind of record are joined, where each does not simply stand for itself. */
export interface JoinRules<Values> {
  /** Fields that only make sense together, such as a price and its currency: they count as one. */
  together?: readonly (keyof Values & string)[];
  /** Lists that are joined entry by entry, each with the member that names an entry. */
  entries?: { readonly [Name in keyof Values]?: string };
  /** What to compare in place of a field, where the form keeps more in it than is saved. */
  compared?: { readonly [Name in keyof Values]?: (value: Values[Name]) => unknown };
}

export interface JoinedValues<Values> {
  values: Values;
  /** Somebody else has changed a field that the person left alone. */
  hasTheirs: boolean;
  /** The fields that both have changed, and not to the same. They hold the person's own value. */
  contested: (keyof Values & string)[];
}

type Entry = Record<string, unknown>;

const isSame = (one: unknown, other: unknown) => fingerprint(one) === fingerprint(other);

/** Three states of one thing: as the person found it, as he left it, and as it stands now. */
interface States<Value> {
  before: Value;
  mine: Value;
  theirs: Value;
}

function fieldsIn(...records: object[]): string[] {
  return [...new Set(records.flatMap((record) => Object.keys(record)))];
}

const isRecord = (value: unknown): value is Entry => Object.prototype.toString.call(value) === '[object Object]';

/** Ticked modules, tags and the like: each text names itself. */
const isListOfTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((entry) => typeof entry === 'string');

/** What both sides changed is joined part by part, as far as it has any. The rest is the person's own. */
function joinValue({ before, mine, theirs }: States<unknown>): { value: unknown; isContested: boolean } {
  if (isSame(mine, theirs) || isSame(theirs, before)) return { value: mine, isContested: false };
  if (isSame(mine, before)) return { value: theirs, isContested: false };
  if (isListOfTexts(before) && isListOfTexts(mine) && isListOfTexts(theirs)) {
    const named = (texts: string[]) => texts.map((text) => ({ text }));
    const lists = { before: named(before), mine: named(mine), theirs: named(theirs) };
    return { value: joinEntries(lists, 'text').rows.map(({ text }) => text), isContested: false };
  }
  if (!isRecord(mine) || !isRecord(theirs)) return { value: mine, isContested: true };

  const old = isRecord(before) ? before : {};
  const value: Entry = {};
  let isContested = false;
  for (const name of fieldsIn(theirs, mine)) {
    const joined = joinValue({ before: old[name], mine: mine[name], theirs: theirs[name] });
    value[name] = joined.value;
    isContested ||= joined.isContested;
  }
  return { value, isContested };
}

/** A new entry that the server already holds, as after a lost reply, is the one that got its id there. */
function knownEntries({ before, mine, theirs }: States<readonly Entry[]>, idField: string): readonly Entry[] {
  const oldIds = new Set(before.map((row) => row[idField]));
  const ownIds = new Set(mine.map((row) => row[idField]));
  const added = theirs.filter((row) => row[idField] && !oldIds.has(row[idField]) && !ownIds.has(row[idField]));
  return mine.map((row) => {
    const names = Object.keys(row).filter((name) => name !== idField && row[name] !== undefined);
    const isStored = (other: Entry) => names.every((name) => isSame(row[name], other[name]));
    const found = row[idField] || names.length === 0 ? -1 : added.findIndex(isStored);
    return found === -1 ? row : (added.splice(found, 1)[0] ?? row);
  });
}

/**
 * Puts the entries that the person added, changed or removed on a list as it stands now. An entry that one side removed
 * stays if the other has changed it.
 */
export function joinEntries<Row extends object>(
  { before, mine, theirs }: States<readonly Row[]>,
  idField: string,
): { rows: Row[]; isContested: boolean };
export function joinEntries(lists: States<readonly Entry[]>, idField: string) {
  // New steps of the same name have no ids yet, so entries that look alike are told apart by their order.
  function byId(rows: readonly Entry[]) {
    const prints = rows.map((row) => fingerprint(row[idField] ?? row));
    const alike = (index: number) => prints.slice(0, index).filter((print) => print === prints[index]).length;
    return new Map(rows.map((row, index) => [`${prints[index]} ${alike(index)}`, row]));
  }
  const [before, mine, theirs] = [byId(lists.before), byId(knownEntries(lists, idField)), byId(lists.theirs)];
  const commonIds = (rows: typeof mine) => [...rows.keys()].filter((id) => before.has(id) && mine.has(id));
  // Whoever moved entries about decides on their order; new ones follow.
  const isMoved = !isSame(commonIds(mine), commonIds(before));
  const ids = new Set(isMoved ? [...mine.keys(), ...theirs.keys()] : [...theirs.keys(), ...mine.keys()]);

  let isContested = false;
  const rows = [...ids].flatMap((id) => {
    const [old, own, current] = [before.get(id), mine.get(id), theirs.get(id)];
    if (own && current) {
      const joined = joinValue({ before: old, mine: own, theirs: current });
      isContested ||= joined.isContested;
      return isRecord(joined.value) ? [joined.value] : [];
    }
    const left = own ?? current;
    return !left || (old && isSame(left, old)) ? [] : [left];
  });
  return { rows, isContested };
}

function isSameField({ compared = {} }: JoinRules<Entry>, name: string, one: Entry, other: Entry): boolean {
  const shown = compared[name] ?? ((value: unknown) => value);
  return isSame(shown(one[name]), shown(other[name]));
}

/** `before`, with what a save without a reply has evidently stored: that is nobody else's change. */
export function withOwnSave<Values extends object>(
  states: { before: Values; sent: Values; theirs: Values },
  rules: JoinRules<Values>,
): Values;
export function withOwnSave(
  { before, sent, theirs }: { before: Entry; sent: Entry; theirs: Entry },
  rules: JoinRules<Entry>,
) {
  const stored = fieldsIn(theirs).filter((name) => isSameField(rules, name, sent, theirs));
  return { ...before, ...Object.fromEntries(stored.map((name) => [name, theirs[name]])) };
}

function joinField({ before, mine, theirs }: States<unknown>, idField?: string) {
  if (!idField || !Array.isArray(before) || !Array.isArray(mine) || !Array.isArray(theirs))
    return joinValue({ before, mine, theirs });
  const { rows, isContested } = joinEntries({ before, mine, theirs }, idField);
  return { value: rows, isContested };
}

/** Puts only what the person changed on the record as it stands now. */
export function joinChanges<Values extends object>(
  states: States<Values>,
  rules?: JoinRules<Values>,
): JoinedValues<Values>;
export function joinChanges(
  { before, mine, theirs }: States<Entry>,
  rules: JoinRules<Entry> = {},
): JoinedValues<Entry> {
  const { together = [], entries = {} } = rules;
  const values = { ...mine };
  const contested: string[] = [];
  let hasTheirs = false;

  const groups = [together, ...fieldsIn(theirs).flatMap((name) => (together.includes(name) ? [] : [[name]]))];
  for (const names of groups) {
    const differ = (one: Entry, other: Entry) => names.some((name) => !isSameField(rules, name, one, other));
    if (!differ(theirs, before) || !differ(theirs, mine)) continue;

    const [name = '', ...others] = names;
    const lists = { before: before[name], mine: mine[name], theirs: theirs[name] };
    if (!differ(mine, before)) {
      for (const field of names) values[field] = theirs[field];
      hasTheirs = true;
    } else if (others.length > 0) {
      contested.push(...names.filter((field) => !isSameField(rules, field, mine, theirs)));
    } else {
      const joined = joinField(lists, entries[name]);
      values[name] = joined.value;
      if (joined.isContested) contested.push(name);
      else hasTheirs = true;
    }
  }
  return { values, hasTheirs, contested };
}
