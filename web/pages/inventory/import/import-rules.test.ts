import { describe, expect, it } from 'vitest';
import { parseCsv } from '#contract/files/csv.ts';
import type { StockLocation } from '../locations/location-rules.ts';
import { problemLines, serverProblem } from './import-report.ts';
import { parseImportExpiry, rowsToItems } from './import-rows.ts';

function shopIn(branchName: string): StockLocation {
  const place = { name: 'Duka', kind: 'shop', branchIsHq: false, isDefault: true } as const;
  return { ...place, id: `wh-${branchName}`, label: `Duka — ${branchName}`, branchId: branchName, branchName };
}

it.each([
  ['2027-06-30', '2027-06-30'],
  ['30.06/2027', '2027-06-30'],
  ['2027-6-3T00:00', '2027-06-03'],
  ['', ''],
  ['25000', null],
  ['06/31/2027', null],
  ['31/02/2027', null],
  ['2027/06/30', null],
])('reads the expiry cell "%s" as %s', (cell, day) => {
  expect(parseImportExpiry(cell)).toBe(day);
});

describe('rows', () => {
  it('are read by their Swahili headers, and a bad one does not stop the rest', () => {
    const file =
      'Jina;Bei;Idadi;Tarehe ya kuisha\nMaziwa;TSh 1,500/=;0,125;30/06/2099\n;5;1;\nChumvi;bure;1;\nSukari;1.234,56;1;';
    expect(rowsToItems(parseCsv(file), [])).toMatchObject({
      items: [
        { row: 2, name: 'Maziwa', sellingPrice: 1500, quantity: 0.125, tracksExpiry: true, expiryDate: '2099-06-30' },
      ],
      errors: [
        { row: 3, problem: 'Name is required' },
        { row: 4, problem: 'SellingPrice is not a number' },
        { row: 5, problem: 'SellingPrice is not a number' },
      ],
    });
  });

  it.each([
    ['duka - arusha', true, /^wh-Arusha$/],
    ['Duka', true, /more than one place — write "Duka — Arusha" or "Duka — Moshi"/],
    ['Ghala', true, /is not one of your shops/],
    ['wh-any', false, /^wh-any$/],
    ['Duka', false, /Could not check/],
  ])('take the Location "%s" (list known: %s)', (cell, isKnown, outcome) => {
    const { items, errors } = rowsToItems(
      [
        ['Name', 'Location'],
        ['Chai', cell],
      ],
      isKnown ? [shopIn('Arusha'), shopIn('Moshi')] : undefined,
    );
    expect(items[0]?.warehouseId ?? errors[0]?.problem).toMatch(outcome);
  });
});

it('says once what went wrong in many rows', () => {
  const errors = Array.from({ length: 437 }, (_, index) => ({
    index,
    error: `Row ${index + 2} ("Item ${index}"): no price`,
  }));
  expect(problemLines(errors.map(serverProblem))).toEqual(['437 rows (2, 3, 4, 5, 6, …): no price']);
});
