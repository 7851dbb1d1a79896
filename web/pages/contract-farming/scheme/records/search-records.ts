/*
 * Turns a typed query into search entries for farmers, contracts, intakes and settlements. The
 * four kinds load side by side, and each entry opens its record through openRecord.
 */
import type { SchemeRecord } from '#contract/farming/scheme.ts';
import { holdsTyped } from '#contract/search-text.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { openRecord } from './record-drawer.tsx';
import { contractKind, farmerKind, intakeKind, type RecordKind, settlementKind } from './record-kinds.ts';

const MOST_OF_A_KIND = 5;

async function matches<Row extends SchemeRecord>(kind: RecordKind<Row>, query: string): Promise<SearchRecord[]> {
  const result = await kind.source.load();
  // A kind whose source fails to load counts as empty, so the other kinds still give their
  // matches.
  return (result.ok ? result.data : [])
    .filter((row) => holdsTyped([kind.idOf(row), kind.title(row), kind.subtitle(row)].join(' '), query))
    .slice(0, MOST_OF_A_KIND)
    .map((row) => ({
      title: kind.title(row),
      sub: kind.subtitle(row),
      badge: kind.noun(),
      open: () => openRecord(kind, kind.idOf(row)),
    }));
}

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  const found = [
    matches(farmerKind, query),
    matches(contractKind, query),
    matches(intakeKind, query),
    matches(settlementKind, query),
  ];
  // Promise.all keeps the order of the array, so farmers stand first and settlements last,
  // whichever load ends first.
  return (await Promise.all(found)).flat();
}
