import { sumBy } from '#contract/money.ts';
import { percentOf } from '#contract/numbers.ts';
import { moneyCell, type ReportCell, type ReportSection, type StyledCell } from '#documents/reports/report.ts';
import { WORDS } from '#ui/common-words.ts';

/** A header, and how the cell is worked out from some records: a row's own, or all of them for the total. */
export type Measure<Item> = [header: string, cell: (items: Item[]) => ReportCell];

export const sumCell =
  <Item>(amountOf: (item: Item) => number) =>
  (items: Item[]) =>
    moneyCell(sumBy(items, amountOf));

export function resultCell(amount: number): StyledCell {
  return { ...moneyCell(amount), tone: amount < 0 ? 'danger' : 'success' };
}

export function shareText(part: number, whole: number, decimals = 0): string {
  return `${percentOf(part, whole).toFixed(decimals)}%`;
}

export function largestFirst<Item>(
  items: Item[],
  nameOf: (item: Item) => string,
  sizeOf: (item: Item) => number,
  /** What tells the groups apart, where two may have the same name. */
  keyOf: (item: Item) => string = nameOf,
): [string, Item[]][] {
  return [...Map.groupBy(items, keyOf).values()]
    .map((own) => ({ name: own[0] ? nameOf(own[0]) : '', own, size: sumBy(own, sizeOf) }))
    .toSorted((first, second) => second.size - first.size)
    .map(({ name, own }) => [name, own]);
}

export function latestFirst<Item>(items: Item[], dayOf: (item: Item) => string): [string, Item[]][] {
  return [...Map.groupBy(items, dayOf)].toSorted(([first], [second]) => (first < second ? 1 : -1));
}

/** A row for each named group, and a total. */
export function summaryTable<Item>(
  nameHeader: string,
  groups: [string, Item[]][],
  measures: Measure<NoInfer<Item>>[],
): Omit<ReportSection, 'title'> {
  const row = (name: string, items: Item[]) => [name, ...measures.map(([, cell]) => cell(items))];
  return {
    headers: [nameHeader, ...measures.map(([header]) => header)],
    rows: groups.map(([name, items]) => row(name, items)),
    totals: row(
      WORDS.total(),
      groups.flatMap(([, items]) => items),
    ),
  };
}
