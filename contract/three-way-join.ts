import { isRecord, isSame, namesIn } from '#contract/same-value.ts';

/**
 * Puts together what two sides have made of one value, field by field and entry by entry. Whoever asks decides where both
 * have changed the same.
 */

/** As it was found, as it was left here, and as it stands by now. */
export interface States<Value = unknown> {
  before: Value;
  mine: Value;
  theirs: Value;
}

/** Says which of two values stands; `field` is the outermost that holds them. */
export type Decide = (mine: unknown, theirs: unknown, field?: string, before?: unknown) => unknown;

/** Of texts and numbers, which have no fields of their own. */
const isPlainList = (value: unknown): value is unknown[] =>
  Array.isArray(value) && value.every((entry) => typeof entry !== 'object' || entry === null);

export function joinValues({ before, mine, theirs }: States, decide: Decide, field?: string): unknown {
  if (isSame(theirs, before) || isSame(theirs, mine)) return mine;
  if (isSame(mine, before)) return theirs;
  if (isRecord(mine) && isRecord(theirs) && (isRecord(before) || before === undefined)) {
    const joined = namesIn(theirs, mine).map((name) => {
      const states = { before: before?.[name], mine: mine[name], theirs: theirs[name] };
      return [name, joinValues(states, decide, field ?? name)] as const;
    });
    return Object.fromEntries(joined.filter(([, value]) => value !== undefined));
  }
  if (isPlainList(mine) && isPlainList(theirs)) {
    return joinLists({ before: isPlainList(before) ? before : [], mine, theirs }, (entry) => entry, decide);
  }
  return decide(mine, theirs, field, before);
}

const inOneOrder = (_name: string, value: unknown) =>
  isRecord(value)
    ? Object.fromEntries(Object.entries(value).toSorted(([one], [other]) => (one < other ? -1 : 1)))
    : value;

/** Entries that have the same name are told apart by their order. */
function byName<Entry>(entries: readonly Entry[], nameOf: (entry: Entry) => unknown): Map<string, Entry> {
  const met = new Map<string, number>();
  return new Map(
    entries.map((entry) => {
      const name = JSON.stringify(nameOf(entry), inOneOrder);
      met.set(name, (met.get(name) ?? 0) + 1);
      return [`${name} ${met.get(name)}`, entry];
    }),
  );
}

/** An entry that one side removed stays if the other has changed it. */
export function joinLists<Entry>(
  { before, mine, theirs }: States<readonly Entry[]>,
  nameOf: (entry: Entry) => unknown,
  decide: Decide,
): unknown[] {
  const [old, own, current] = [byName(before, nameOf), byName(mine, nameOf), byName(theirs, nameOf)];
  const common = (entries: typeof own) => [...entries.keys()].filter((name) => old.has(name) && own.has(name));
  // Whoever moved entries about decides on their order; new ones follow.
  const isMoved = !isSame(common(own), common(old));
  const names = isMoved ? [...own.keys(), ...current.keys()] : [...current.keys(), ...own.keys()];
  return [...new Set(names)].flatMap((name) => {
    const states = { before: old.get(name), mine: own.get(name), theirs: current.get(name) };
    if (own.has(name) && current.has(name)) return [joinValues(states, decide)];
    const left = own.has(name) ? states.mine : states.theirs;
    return old.has(name) && isSame(left, states.before) ? [] : [left];
  });
}
