import { letOthersIn } from './turns.ts';

/** A longer list is sent while it is read. */
export const LONG_LIST = 2000;
const PORTION = 500;

/** Reads the rows of these places some hundred at a time. */
export function* portionsOf<Place, Row>(
  places: readonly Place[],
  read: (some: Place[]) => readonly Row[],
): Generator<readonly Row[]> {
  for (let start = 0; start < places.length; start += PORTION) yield read(places.slice(start, start + PORTION));
}

/** Works through much, and lets others in after each portion. */
export async function gather<Row, Kept>(
  portions: Iterable<readonly Row[]>,
  keep: (rows: readonly Row[]) => readonly Kept[],
): Promise<Kept[]> {
  const kept: Kept[] = [];
  for (const rows of portions) {
    for (const row of keep(rows)) kept.push(row);
    // oxlint-disable-next-line no-await-in-loop -- others get their turn
    await letOthersIn();
  }
  return kept;
}

/** A list that grows with trade, to be sent while it is read. `rest` are the reply's other fields, at least one. */
export class LongList {
  readonly name: string;
  readonly portions: Iterator<readonly object[]>;
  readonly rest: object;

  constructor(
    name: string,
    portions: Iterator<readonly object[]>,
    rest: { total: number; offset?: number | undefined },
  ) {
    this.name = name;
    this.portions = portions;
    this.rest = rest;
  }
}
