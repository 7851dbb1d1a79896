/*
 * Pins the rules on which the report's figures rest: how a period becomes days, which columns are
 * totalled, how costs are divided among sheets, and that no cost is counted twice. The scope is
 * built by the real `reportScope` from a few plain records, so the cost test covers the path from
 * records to rows.
 */
import { expect, test } from 'vitest';
import type { RecordOf, RecordType } from '#contract/fleet/record-types.ts';
import { type DatedType, reportScope } from '#contract/fleet/report-scope.ts';
import { sumBy } from '#contract/money.ts';
import { floatTotals } from '../trips/dispatch-rules.ts';
import { NO_FILTERS, resolveFleetReportRange } from './report-range.ts';
import { ledgerRows, vehicleSummaryRows } from './scope-rows.ts';
import { fleetSheets, sheetOf } from './workbook-sheets.ts';

// 15 June 2025 is a Sunday, so the first case proves that weeks run from Monday. The second meets
// a leap year, and the third has its days in reverse.
test.each([
  [{ period: 'week', referenceDate: '2025-06-15' }, '2025-06-09', '2025-06-15'],
  [{ period: 'month', referenceDate: '2024-02-10' }, '2024-02-01', '2024-02-29'],
  [{ period: 'custom', startDate: '2025-03-31', endDate: '2025-03-01' }, '2025-03-01', '2025-03-31'],
])('%o runs from %s to %s', (filters, from, to) => {
  expect(resolveFleetReportRange({ ...NO_FILTERS, ...filters })).toEqual({ from, to });
});

test('the totals row adds amounts, and leaves rates empty', () => {
  const row = { plate: 'T 1', profit: 100, costPerKm: 7, DailyRate: 5 };
  // Two rows with a profit of 100 make 200. `costPerKm` is known as a rate by its own spelling,
  // `DailyRate` only once lowercased, so the row tests both ways.
  expect(sheetOf('Trips', [row, row]).rows.at(-1)).toEqual(['Total', 200, '', '']);
  // A header and two records: the summary sheet gets no totals row.
  expect(sheetOf('Summary', [row, row]).rows).toHaveLength(3);
});

test('a reply with only other costs has them shared out among the sheets', () => {
  const otherCosts = ['night_allowance', 'driver_wage', 'vehicle_expense'].map((sourceType) => ({ sourceType }));
  // The header row is cut off. One record makes no totals row either, so what remains is the bare
  // cost.
  const sheets = new Map(fleetSheets({ details: { otherCosts } }, []).map(({ name, rows }) => [name, rows.slice(1)]));
  expect(sheets.get('Driver Allowances')).toEqual([['night_allowance']]);
  expect(sheets.get('Other Expenses')).toEqual([['vehicle_expense']]);
  expect(sheets.get('Details')?.flat()).not.toContain('vehicle_expense');
  expect(sheets.get('Fuel')).toEqual([['No rows in selected report scope']]);
});

test('a vehicle costs its repairs and all of their parts once, and no estimate of a damage', () => {
  const of = { vehicleId: 'T 1', createdAt: '2027-01-02' };
  const clutch = { ...of, workOrderId: 'clutch', partsCostAmount: 530_000, laborCostAmount: 100_000 };
  const records: Partial<Record<RecordType, object[]>> = {
    vehicle: [{ ...of, plateNumber: 'T 1' }],
    work_order: [{ ...clutch, totalCostAmount: 630_000 }],
    parts_usage: [
      { ...of, workOrderId: 'clutch', quantity: 1, itemName: 'Seal', totalCostAmount: 30_000 },
      { ...of, quantity: 1, itemName: 'Oil filter', totalCostAmount: 20_000 },
    ],
    fleet_incident: [{ ...of, incidentType: 'accident', estimatedCostAmount: 800_000 }],
    maintenance: [{ ...of, costAmount: 750_000 }],
  };
  const read = <Type extends DatedType | 'vehicle'>(type: Type) => (records[type] ?? []) as RecordOf<Type>[];
  const scope = reportScope(read, { from: '2027-01-01', to: '2027-01-31' });
  // Parts are 30,000 and 20,000 as used, plus the 500,000 of the order's 530,000 that no usage row
  // accounts for. With 100,000 of labour and 750,000 of maintenance that makes 1,400,000; the
  // accident's 800,000 is absent.
  expect(vehicleSummaryRows(scope)).toMatchObject([{ partsCost: 550_000, otherCost: 0, totalCost: 1_400_000 }]);
  // The combined list must reach the same 550,000 for parts as the vehicle's row does.
  const parts = ledgerRows(scope).filter(({ list }) => list === 'parts');
  expect(sumBy(parts, ({ cost }) => cost)).toBe(550_000);
});

test('cancelled cash on delivery is neither collected nor to reconcile', () => {
  const floats = (['collected', 'reconciled', 'cancelled'] as const).map((status) => ({
    driverFloatId: status,
    floatType: 'cod_collection' as const,
    amount: 30_000,
    status,
  }));
  // Collected and reconciled cash make 60,000, and only the 30,000 not yet reconciled is left to
  // do.
  expect(floatTotals(floats)).toEqual({ outstanding: 0, collected: 60_000, toReconcile: 30_000 });
});
