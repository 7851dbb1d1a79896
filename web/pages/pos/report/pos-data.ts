import { computed, signal } from '@preact/signals';
import { today } from '#contract/calendar-day.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { type Period, periodBetween } from '#contract/ledger/report-period.ts';
import type { PosReport } from '#contract/pos/pos-records.ts';
import { rateFor } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { branches } from '#core/session/locations.ts';
import { inBranch, startingBranchId } from '#features/branch-select.tsx';
import {
  initialPeriod,
  type PeriodChoice,
  periodLabel,
  type PeriodOption,
  PERIODS,
} from '#ui/period/period-options.ts';

interface Scope extends PeriodChoice {
  /** Empty for all branches; absent until one is chosen. */
  branchId?: string;
}

export interface Dashboard extends PosReport {
  balances: StockBalance[];
}

export const scope = signal<Scope>({ ...initialPeriod('today'), start: today() });

export const scopeBranchId = () => scope.value.branchId ?? startingBranchId();

export function periodOptions(): PeriodOption[] {
  const { yesterday, weekToDate, monthToDate, lastMonth, custom } = PERIODS;
  return [PERIODS.today(), yesterday(), weekToDate(), monthToDate(), lastMonth(), custom()];
}

export const scopeDays = (): Period => periodBetween(scope.value.start, scope.value.end) ?? scope.value;

async function readDashboard({ start: from, end: to }: Period, branchId: string) {
  const { query, headers } = inBranch(branchId);
  const [report, stock] = await Promise.all([
    companyData.call('GET /pos/report', { query: { ...query, from, to }, headers }),
    companyData.rows('GET /inventory/stock-balances', 'balances', { query, headers }),
  ]);
  return report.ok ? mapResult(stock, (balances): Dashboard => ({ ...report.data, balances })) : report;
}

/** A new resource for each scope, so that one period's figures never stand under another's dates. */
export const dashboard = computed(() => {
  const [chosen, branchId] = [scopeDays(), scopeBranchId()];
  return createResource(() => readDashboard(chosen, branchId));
});

export const reloadDashboard = () => dashboard.peek().reload();

export const itemRate = ({ currencyCode }: StockBalance) => rateFor(currencyCode, 1);

export const memberName = (userId: string | undefined) => dashboard.value.data?.members[userId ?? ''] ?? '—';

export const branchName = (id: string) => branches.data?.find(({ branchId }) => branchId === id)?.name ?? '—';

export function scopeSummary(): string {
  const branchId = scopeBranchId();
  return `${periodLabel(scopeDays())} · ${branchId ? branchName(branchId) : lang('All branches', 'Matawi yote')}`;
}
