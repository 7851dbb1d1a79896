import { periodBounds, type Period } from '#contract/ledger/report-period.ts';
import type { ExecutiveDashboard } from '#contract/reporting/executive-dashboard.ts';
import { api, mapResult, type Query, type Result } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import {
  readAccounts,
  readBalanceSheet,
  readCashFlow,
  readProfitAndLoss,
  readTrialBalance,
} from './statement-replies.ts';

let pageQuery: () => Query = () => ({});

/** Adds the page's own query, such as its branch filter, to every read of figures. */
export function scopeStatementReads(query: () => Query): void {
  pageQuery = query;
}

export function baseQuery(): Query {
  return { tenantId: tenantId(), ...pageQuery() };
}

function reader<Reply, Report>(path: string, read: (reply: Reply) => Report) {
  return async (period?: Period, query?: Query): Promise<Result<Report>> => {
    const options = { query: { ...baseQuery(), ...(period && periodBounds(period)), ...query } };
    return mapResult(await api.get<Reply>(path, options), read);
  };
}

export const fetchAccounts = reader('/accounting/accounts', readAccounts);
export const fetchTrialBalance = reader('/accounting/trial-balance', readTrialBalance);
export const fetchProfitAndLoss = reader('/accounting/reports/profit-loss', readProfitAndLoss);
export const fetchBalanceSheet = reader('/accounting/reports/balance-sheet', readBalanceSheet);

/** Of the month to date, without a period. */
export const fetchCashFlow = reader('/accounting/reports/cash-flow', readCashFlow);

export const fetchExecutiveDashboard = reader('/reporting/executive-dashboard', (reply: ExecutiveDashboard) => reply);
