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

export interface Joined<Values> {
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

function joinEntry({ before, mine, theirs }: States<Entry>): { entry: Entry; isContested: boolean } {
  const entry = { ...theirs };
  let isContested = false;
  for (const name of fieldsIn(before, mine, theirs)) {
    if (isSame(mine[name], before[name]) || isSame(mine[name], theirs[name])) continue;
    entry[name] = mine[name];
    isContested ||= !isSame(theirs[name], before[name]);
  }
  return { entry, isContested };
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
  const byId = (rows: readonly Entry[]) => new Map(rows.map((row) => [fingerprint(row[idField] ?? row), row]));
  const [before, mine, theirs] = [byId(lists.before), byId(lists.mine), byId(lists.theirs)];
  const commonIds = (rows: typeof mine) => [...rows.keys()].filter((id) => before.has(id) && mine.has(id));
  // Whoever moved entries about decides on their order; new ones follow.
  const isMoved = !isSame(commonIds(mine), commonIds(before));
  const ids = new Set(isMoved ? [...mine.keys(), ...theirs.keys()] : [...theirs.keys(), ...mine.keys()]);

  let isContested = false;
  const rows = [...ids].flatMap((id) => {
    const [old, own, current] = [before.get(id), mine.get(id), theirs.get(id)];
    if (own && current) {
      const joined = joinEntry({ before: old ?? {}, mine: own, theirs: current });
      isContested ||= joined.isContested;
      return [joined.entry];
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

/** Puts only what the person changed on the record as it stands now. */
export function joinChanges<Values extends object>(states: States<Values>, rules?: JoinRules<Values>): Joined<Values>;
export function joinChanges({ before, mine, theirs }: States<Entry>, rules: JoinRules<Entry> = {}): Joined<Entry> {
  const { together = [], entries = {} } = rules;
  const values = { ...mine };
  const contested: string[] = [];
  let hasTheirs = false;

  const groups = [together, ...fieldsIn(theirs).flatMap((name) => (together.includes(name) ? [] : [[name]]))];
  for (const names of groups) {
    const differ = (one: Entry, other: Entry) => names.some((name) => !isSameField(rules, name, one, other));
    if (!differ(theirs, before) || !differ(theirs, mine)) continue;

    const [name = ''] = names;
    const idField = entries[name];
    const lists = [before[name], mine[name], theirs[name]];
    if (idField && lists.every((list) => Array.isArray(list))) {
      const [old = [], own = [], current = []] = lists;
      const joined = joinEntries({ before: old, mine: own, theirs: current }, idField);
      values[name] = joined.rows;
      if (joined.isContested) contested.push(name);
      else hasTheirs = true;
    } else if (differ(mine, before)) {
      contested.push(...names);
    } else {
      for (const field of names) values[field] = theirs[field];
      hasTheirs = true;
    }
  }
  return { values, hasTheirs, contested };
}
