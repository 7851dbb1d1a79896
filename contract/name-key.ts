/** Phones write an apostrophe in their own way. */
export const APOSTROPHES = /['’‘ʼ`]/g;

/** What is compared of a typed name: "Asha  NG’OMBE" and "Asha Ng'ombe" are one person. */
export function nameKey(name?: string | null): string {
  return (name ?? '').trim().toLowerCase().replaceAll(/\s+/g, ' ').replaceAll(APOSTROPHES, "'");
}

/** The rows of each name, as the first of them has it. The name is empty for those without one. */
export function groupByName<Row>(
  rows: readonly Row[],
  nameOf: (row: Row) => string | undefined,
): [name: string, own: Row[]][] {
  return [...Map.groupBy(rows, (row) => nameKey(nameOf(row))).values()].map((own) => [
    own.map((row) => nameOf(row)?.trim() ?? '')[0] ?? '',
    own,
  ]);
}

export const isSameName = (one?: string | null, other?: string | null) => nameKey(one) === nameKey(other);

const wordsOf = (name?: string | null) => nameKey(name).split(/[ ,]+/).filter(Boolean).toSorted().join(' ');

/** People write their own names in either order: "Juma Asha" and "Asha Juma" may be one person. */
export const hasSameWords = (one?: string | null, other?: string | null) => wordsOf(one) === wordsOf(other);
