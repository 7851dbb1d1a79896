import { expect, test } from 'vitest';
import { floatTotals } from '../trips/dispatch-rules.ts';
import { NO_FILTERS, resolveFleetReportRange } from './report-range.ts';
import { fleetSheets, sheetOf } from './workbook-sheets.ts';

test.each([
  [{ period: 'week', referenceDate: '2025-06-15' }, '2025-06-09', '2025-06-15'],
  [{ period: 'month', referenceDate: '2024-02-10' }, '2024-02-01', '2024-02-29'],
  [{ period: 'custom', startDate: '2025-03-31', endDate: '2025-03-01' }, '2025-03-01', '2025-03-31'],
])('%o runs from %s to %s', (filters, from, to) => {
  expect(resolveFleetReportRange({ ...NO_FILTERS, ...filters })).toEqual({ from, to });
});

test('the totals row adds amounts, and leaves rates empty', () => {
  const row = { plate: 'T 1', profit: 100, costPerKm: 7, DailyRate: 5 };
  expect(sheetOf('Trips', [row, row]).rows.at(-1)).toEqual(['Total', 200, '', '']);
  expect(sheetOf('Summary', [row, row]).rows).toHaveLength(3);
});

test('a reply with only other costs has them shared out among the sheets', () => {
  const otherCosts = ['night_allowance', 'driver_wage', 'vehicle_expense'].map((sourceType) => ({ sourceType }));
  const sheets = new Map(fleetSheets({ details: { otherCosts } }, []).map(({ name, rows }) => [name, rows.slice(1)]));
  expect(sheets.get('Driver Allowances')).toEqual([['night_allowance']]);
  expect(sheets.get('Other Expenses')).toEqual([['vehicle_expense']]);
  expect(sheets.get('Details')?.flat()).not.toContain('vehicle_expense');
  expect(sheets.get('Fuel')).toEqual([['No rows in selected report scope']]);
});

test('cancelled cash on delivery is neither collected nor to reconcile', () => {
  const floats = (['collected', 'reconciled', 'cancelled'] as const).map((status) => ({
    driverFloatId: status,
    floatType: 'cod_collection' as const,
    amount: 30_000,
    status,
  }));
  expect(floatTotals(floats)).toEqual({ outstanding: 0, collected: 60_000, toReconcile: 30_000 });
});
