import type { Fields } from '#contract/fields.ts';
import { isSame, namesIn } from '#contract/same-value.ts';
import { type Decide, joinLists, joinValues, type States } from '#contract/three-way-join.ts';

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

/** A new entry that the server already holds, as after a lost reply, is the one that got its id there. */
function knownEntries({ before, mine, theirs }: States<readonly Fields[]>, idField: string): readonly Fields[] {
  const oldIds = new Set(before.map((row) => row[idField]));
  const ownIds = new Set(mine.map((row) => row[idField]));
  const added = theirs.filter((row) => row[idField] && !oldIds.has(row[idField]) && !ownIds.has(row[idField]));
  return mine.map((row) => {
    const names = Object.keys(row).filter((name) => name !== idField && row[name] !== undefined);
    const isStored = (other: Fields) => names.every((name) => isSame(row[name], other[name]));
    const found = row[idField] || names.length === 0 ? -1 : added.findIndex(isStored);
    return found === -1 ? row : (added.splice(found, 1)[0] ?? row);
  });
}

const keepMine: Decide = (mine) => mine;

/** Puts the entries that the person added, changed or removed on a list as it stands now. */
export function joinEntries<Row extends object>(lists: States<readonly Row[]>, idField: string, decide?: Decide): Row[];
export function joinEntries(lists: States<readonly Fields[]>, idField: string, decide = keepMine) {
  // New steps of the same name have no ids yet.
  return joinLists({ ...lists, mine: knownEntries(lists, idField) }, (row) => row[idField] ?? row, decide);
}

const rowsIn = (value: unknown): Fields[] => (Array.isArray(value) ? value : []);

function isSameField({ compared = {} }: JoinRules<Fields>, name: string, one: Fields, other: Fields): boolean {
  const shown = compared[name] ?? ((value: unknown) => value);
  return isSame(shown(one[name]), shown(other[name]));
}

/** `before`, with what a save without a reply has evidently stored: that is nobody else's change. */
export function withOwnSave<Values extends object>(
  states: { before: Values; sent: Values; theirs: Values },
  rules: JoinRules<Values>,
): Values;
export function withOwnSave(
  { before, sent, theirs }: { before: Fields; sent: Fields; theirs: Fields },
  rules: JoinRules<Fields>,
) {
  const stored = namesIn(theirs).filter((name) => isSameField(rules, name, sent, theirs));
  return { ...before, ...Object.fromEntries(stored.map((name) => [name, theirs[name]])) };
}

/** Puts only what the person changed on the record as it stands now. */
export function joinChanges<Values extends object>(
  states: States<Values>,
  rules?: JoinRules<Values>,
): JoinedValues<Values>;
export function joinChanges(
  { before, mine, theirs }: States<Fields>,
  rules: JoinRules<Fields> = {},
): JoinedValues<Fields> {
  const { together = [], entries = {} } = rules;
  const values = { ...mine };
  const contested = new Set<string>();
  let hasTheirs = false;

  const groups = [together, ...namesIn(theirs).flatMap((name) => (together.includes(name) ? [] : [[name]]))];
  for (const names of groups) {
    const differing = (one: Fields, other: Fields) => names.filter((name) => !isSameField(rules, name, one, other));
    const other = differing(theirs, mine);
    if (other.length === 0 || differing(theirs, before).length === 0) continue;

    const [name = '', ...more] = names;
    const decide: Decide = (own) => {
      contested.add(name);
      return own;
    };
    if (differing(mine, before).length === 0) {
      for (const field of names) values[field] = theirs[field];
    } else if (more.length > 0) {
      for (const field of other) contested.add(field);
    } else if (entries[name]) {
      const lists = { before: rowsIn(before[name]), mine: rowsIn(mine[name]), theirs: rowsIn(theirs[name]) };
      values[name] = joinEntries(lists, entries[name], decide);
    } else {
      values[name] = joinValues({ before: before[name], mine: mine[name], theirs: theirs[name] }, decide);
    }
    hasTheirs ||= !other.some((field) => contested.has(field));
  }
  return { values, hasTheirs, contested: [...contested] };
}
