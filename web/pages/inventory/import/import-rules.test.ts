/*
 * Checks how the text of a Location cell becomes an id or a fault, and how the same problem in
 * many rows is summed up in one line.
 */
import { expect, it } from 'vitest';
import { problemLines, serverProblem } from '#features/item-import/import-report.ts';
import type { StockLocation } from '#features/stock-locations/location-rules.ts';
import { placeNamed } from './place-named.ts';

function shopIn(branchName: string): StockLocation {
  const place = { name: 'Duka', kind: 'shop', branchIsHq: false, isDefault: true } as const;
  return { ...place, id: `wh-${branchName}`, label: `Duka — ${branchName}`, branchId: branchName, branchName };
}

it.each([
  ['duka - arusha', true, /^wh-Arusha$/],
  ['Duka', true, /more than one place — write "Duka — Arusha" or "Duka — Moshi"/],
  ['Ghala', true, /is not one of your shops/],
  ['wh-any', false, /^wh-any$/],
  ['Duka', false, /Could not check/],
])('takes the Location "%s" (list known: %s)', (cell, isKnown, outcome) => {
  // The search is wrapped in a function because toThrow has to call it itself. An outcome that
  // starts with "^" marks a returned id, the others a thrown message.
  const find = () => placeNamed(cell, isKnown ? [shopIn('Arusha'), shopIn('Moshi')] : undefined);
  if (outcome.source.startsWith('^')) expect(find()).toMatch(outcome);
  else expect(find).toThrow(outcome);
});

it('says once what went wrong in many rows', () => {
  // The rows run from 2 to 438 and differ in number and item name, so the summary has to group
  // them by the reason alone.
  const errors = Array.from({ length: 437 }, (_, index) => ({
    index,
    error: `Row ${index + 2} ("Item ${index}"): no price`,
  }));
  expect(problemLines(errors.map(serverProblem))).toEqual(['437 rows (2, 3, 4, 5, 6, …): no price']);
});
