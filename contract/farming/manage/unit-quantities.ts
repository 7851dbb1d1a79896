/*
 * Sums what the rows from `flowOf` handled, unit by unit: in total, and in the day, week and month
 * around a given day. Rows are filtered, then grouped by `unitKey`, so "Kg" and " kg " fall
 * together, and each group becomes one statistic. Nothing is converted between units.
 */
import { inPeriod, periodAround, type PeriodUnit } from '../../ledger/report-period.ts';
import { sumBy } from '../../money.ts';
import { type Entity, flowOf, type FlowRow } from './activity-flow.ts';
import type { FarmIndex } from './farm-index.ts';
import { unitKey } from './unit-rename.ts';

export interface UnitStatistic {
  unit: string;
  label: string;
  rows: FlowRow[];
  total: number;
  today: number;
  week: number;
  month: number;
  amount: number;
}

function statisticOf(unit: string, rows: FlowRow[], day: string): UnitStatistic {
  function handledIn(length: PeriodUnit): number {
    const period = periodAround(length, day);
    // A row without a date still counts in `total` and `amount`, but in no period.
    return sumBy(rows, (row) => (row.date && inPeriod(row.date, period) ? row.quantity : 0));
  }

  return {
    unit,
    label: rows[0]?.unit.trim() ?? unit,
    rows,
    total: sumBy(rows, (row) => row.quantity),
    today: handledIn('day'),
    week: handledIn('week'),
    month: handledIn('month'),
    amount: sumBy(rows, (row) => row.cost),
  };
}

/** How much of each unit the activities and the work log handled, the largest total first. */
export function unitStatistics(index: FarmIndex, day: string, scope?: Entity): UnitStatistic[] {
  // A row of quantity 0 is dropped with its cost, so `amount` leaves that cost out.
  const measured = flowOf(index, scope).filter((row) => row.quantity !== 0 && unitKey(row.unit));
  return [...Map.groupBy(measured, (row) => unitKey(row.unit))]
    .map(([unit, rows]) => statisticOf(unit, rows, day))
    .sort((first, second) => second.total - first.total);
}
