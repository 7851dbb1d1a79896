/*
 * Keeps the chosen period and branch, and loads the report, the stock balances and the packages
 * that go with them as one Dashboard. The scope signal is the shared state: the filter writes it,
 * and dashboard is computed from it, so a change leads to a new request. Member names and the
 * summary line are read from the same signals, which keeps the words on the page in step with its
 * figures.
 */
import { computed, signal } from '@preact/signals';
import { today } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { type Period, periodBetween } from '#contract/ledger/report-period.ts';
import type { PosReport, PosSale } from '#contract/pos/pos-records.ts';
import { rateFor } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { branches } from '#core/session/locations.ts';
import { inBranch, startingBranchId } from '#features/branch-select.tsx';
import { readItemPage } from '#features/item-catalogue/read-items.ts';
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
  packages: Item[];
}

export const scope = signal<Scope>({ ...initialPeriod('today'), start: today() });

/**
 * An empty branch id is a real choice, that of all branches, so this must be ?? and not ||, which
 * would bring the starting branch back.
 */
export const scopeBranchId = () => scope.value.branchId ?? startingBranchId();

export function periodOptions(): PeriodOption[] {
  const { yesterday, weekToDate, monthToDate, lastMonth, custom } = PERIODS;
  return [PERIODS.today(), yesterday(), weekToDate(), monthToDate(), lastMonth(), custom()];
}

/**
 * When periodBetween yields nothing for the two days, they are used as they stand in the scope.
 */
export const scopeDays = (): Period => periodBetween(scope.value.start, scope.value.end) ?? scope.value;

/** The catalogue is only read for what was sold without stock of its own: a service, or a package. */
async function readPackages(sales: PosSale[], balances: StockBalance[]): Promise<Result<Item[]>> {
  const stocked = new Set(balances.map(({ itemId }) => itemId));
  // Lines without a product id drop out here; otherwise they would count as unstocked and force a
  // read of the catalogue.
  const soldItems = sales.flatMap(({ lines }) => lines.flatMap(({ productId }) => productId ?? []));
  // With rice in the balances, sales of rice alone skip the catalogue, while one sold hamper
  // without a balance brings it in. No sales at all also means no read.
  if (soldItems.every((itemId) => stocked.has(itemId))) return succeed([]);
  return mapResult(await readItemPage(), ({ items }) =>
    items.filter(({ packageComponents }) => packageComponents?.length),
  );
}

/** A server may give null for an empty list. */
const withLists = (report: PosReport): PosReport => ({
  ...report,
  sales: report.sales ?? [],
  debtPayments: report.debtPayments ?? [],
  debtActivity: report.debtActivity ?? [],
  expenses: report.expenses ?? [],
  amendments: report.amendments ?? [],
});

async function readDashboard({ start: from, end: to }: Period, branchId: string) {
  const { query, headers } = inBranch(branchId);
  // These two do not need each other and run side by side; the packages need both and come after.
  // Only the report is asked for by date, so the balances are not tied to the period.
  const [report, stock] = await Promise.all([
    companyData.call('GET /pos/report', { query: { ...query, from, to }, headers }),
    companyData.rows('GET /inventory/stock-balances', 'balances', { query, headers }),
  ]);
  // A failure of either request is returned as it is, so no dashboard is built from half the data.
  // If both fail, the report's failure is the one passed on.
  if (!report.ok) return report;
  if (!stock.ok) return stock;
  const balances = stock.data;
  const lists = withLists(report.data);
  return mapResult(await readPackages(lists.sales, balances), (packages): Dashboard => ({
    ...lists,
    balances,
    packages,
  }));
}

/** A new resource for each scope, so that one period's figures never stand under another's dates. */
export const dashboard = computed(() => {
  // Read here and not inside the callback, so that the computed depends on the scope and a reload
  // of this resource asks for the same days and branch again.
  const [chosen, branchId] = [scopeDays(), scopeBranchId()];
  return createResource(() => readDashboard(chosen, branchId));
});

/**
 * Uses peek so that a caller which runs while drawing is not subscribed to the dashboard.
 */
export const reloadDashboard = () => dashboard.peek().reload();

/** As the books carry the stock, else today's. */
export const itemRate = ({ currencyCode, exchangeRate }: StockBalance) => exchangeRate || rateFor(currencyCode, 1);

/**
 * Reads the signal's value, so a component that shows a name is redrawn once the members have
 * loaded. Until then, and for an unknown id, it shows a dash.
 */
export const memberName = (userId: string | undefined) => dashboard.value.data?.members[userId ?? ''] ?? '—';

export const branchName = (id: string) => branches.data?.find(({ branchId }) => branchId === id)?.name ?? '—';

export function scopeSummary(): string {
  const branchId = scopeBranchId();
  return `${periodLabel(scopeDays())} · ${branchId ? branchName(branchId) : lang('All branches', 'Matawi yote')}`;
}
