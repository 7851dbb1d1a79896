import { computed, signal } from '@preact/signals';
import { addDays, addMonths, startOfMonth, startOfWeek, today } from '#contract/calendar-day.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import type { PosReport } from '#contract/pos/pos-records.ts';
import { formatCalendarDate } from '#core/dates.ts';
import { rateFor } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { api, mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { branches } from '#core/session/locations.ts';
import { tenantId } from '#core/session/session-store.ts';
import { startingBranchId } from '#features/branch-select.tsx';

export type Preset = 'today' | 'yesterday' | 'week' | 'month' | 'last-month' | 'custom';

interface Scope {
  preset: Preset;
  /** Calendar days, both included. */
  from: string;
  to: string;
  /** Empty for all branches; absent until one is chosen. */
  branchId?: string;
}

export interface Dashboard extends PosReport {
  balances: StockBalance[];
}

export const scope = signal<Scope>({ preset: 'today', from: today(), to: today() });

export const scopeBranchId = () => scope.value.branchId ?? startingBranchId();

export function presetDays(preset: Preset): Pick<Scope, 'from' | 'to'> {
  const day = today();
  const days = {
    today: [day, day],
    yesterday: [addDays(day, -1), addDays(day, -1)],
    week: [startOfWeek(day), day],
    month: [startOfMonth(day), day],
    'last-month': [addMonths(startOfMonth(day), -1), addDays(startOfMonth(day), -1)],
    custom: [scope.peek().from, scope.peek().to],
  } as const;
  const [from, to] = days[preset];
  return { from, to };
}

async function readDashboard({ from, to }: Scope, branchId: string) {
  const query = { tenantId: tenantId(), branchId: branchId || 'all' };
  const [report, stock] = await Promise.all([
    api.get<PosReport>('/pos/report', { query: { ...query, from, to } }),
    api.get<{ balances: StockBalance[] }>('/inventory/stock-balances', { query }),
  ]);
  return report.ok ? mapResult(stock, ({ balances }): Dashboard => ({ ...report.data, balances })) : report;
}

/** A new resource for each scope, so that one period's figures never stand under another's dates. */
export const dashboard = computed(() => {
  const [chosen, branchId] = [scope.value, scopeBranchId()];
  return createResource(() => readDashboard(chosen, branchId));
});

export const reloadDashboard = () => dashboard.peek().reload();

export const itemRate = ({ currencyCode }: StockBalance) => rateFor(currencyCode, 1);

export const memberName = (userId: string | undefined) => dashboard.value.data?.members[userId ?? ''] ?? '—';

export const branchName = (id: string) => branches.data?.find(({ branchId }) => branchId === id)?.name ?? '—';

export function scopeSummary(): string {
  const days = new Set([scope.value.from, scope.value.to].map((day) => formatCalendarDate(day)));
  const branchId = scopeBranchId();
  return `${[...days].join(' – ')} · ${branchId ? branchName(branchId) : lang('All branches', 'Matawi yote')}`;
}
