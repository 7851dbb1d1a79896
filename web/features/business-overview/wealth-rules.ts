import { startOfMonth, startOfWeek } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { clamp } from '#contract/numbers.ts';
import type { DayFigures } from '#contract/reporting/executive-dashboard.ts';
import type { FinancialKpis } from '#features/financial-data/financial-kpis.ts';

export type WealthPeriod = 'daily' | 'weekly' | 'monthly';

type Position = Pick<
  FinancialKpis,
  'cashBalance' | 'accountsReceivable' | 'accountsPayable' | 'inventoryBook' | 'fixedAssets' | 'loans'
>;

/** Receivables are left out until they are collected. The live stock value stands before the books', when there is one. */
export function companyWealth(position: Position, liveInventory = 0) {
  const inventory = liveInventory > 0 ? liveInventory : position.inventoryBook;
  const owned = position.cashBalance + inventory + position.fixedAssets;
  const wealth = owned - position.accountsPayable - position.loans;
  return {
    inventory,
    wealth,
    ifCollected: wealth + position.accountsReceivable,
    ownShare: owned > 0 ? clamp((wealth / owned) * 100, 0, 100) : 0,
  };
}

/** From the day before things began to happen, 30 days at most; the last week when next to nothing happened. */
function recentDays(days: readonly DayFigures[]): DayFigures[] {
  const isActive = days.map(
    (day, index) => day.revenue !== 0 || day.expense !== 0 || day.netWorth !== (days[index - 1] ?? day).netWorth,
  );
  if (isActive.filter(Boolean).length <= 1) return days.slice(-7);
  return days.slice(Math.max(0, isActive.indexOf(true) - 1, days.length - 30));
}

/** Each point is dated by the first day of its week or month. */
export function wealthPeriodPoints(days: readonly DayFigures[], period: WealthPeriod): DayFigures[] {
  if (period === 'daily') return recentDays(days);
  const dated = days.filter(({ date }) => !Number.isNaN(Date.parse(date)));
  const groups = Map.groupBy(dated, ({ date }) => (period === 'weekly' ? startOfWeek(date) : startOfMonth(date)));
  return [...groups].slice(-12).map(([date, own]) => ({
    date,
    revenue: sumBy(own, (day) => day.revenue),
    expense: sumBy(own, (day) => day.expense),
    netWorth: own.at(-1)?.netWorth ?? 0,
  }));
}

/** All three are counted from the first point. */
export function wealthSeries(points: readonly DayFigures[]) {
  const runningSum = (figure: 'revenue' | 'expense') =>
    points.map((_, index) => sumBy(points.slice(0, index + 1), (point) => point[figure]));
  return {
    netWorthChange: points.map((point) => point.netWorth - (points[0]?.netWorth ?? 0)),
    revenue: runningSum('revenue'),
    moneyOut: runningSum('expense'),
  };
}
