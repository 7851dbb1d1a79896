import type { Account } from '#contract/ledger/account.ts';
import { periodBounds, type Period } from '#contract/ledger/report-period.ts';
import type { BalanceSheet, ProfitAndLoss, TrialBalance } from '#contract/ledger/statements.ts';
import type { ExecutiveDashboard } from '#contract/reporting/executive-dashboard.ts';
import { api, mapResult, type Query, type Result } from '#core/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { tenantId } from '#core/session/session-store.ts';
import {
  type DatedCashFlow,
  readAccounts,
  readBalanceSheet,
  readCashFlow,
  readProfitAndLoss,
  readTrialBalance,
} from './statement-replies.ts';

let pageQuery: () => { branchId?: string } = () => ({});

/** Adds the page's own query, such as its branch filter, to every read of figures. */
export function scopeStatementReads(query: typeof pageQuery): void {
  pageQuery = query;
}

export function baseQuery(): Query {
  return { tenantId: tenantId(), ...pageQuery() };
}

type Read<Report> = (period?: Period, query?: Query) => Promise<Result<Report>>;

/** The company's id is supplied by `companyData`. */
function scoped(period?: Period, query?: Query) {
  return { query: { ...pageQuery(), ...(period && periodBounds(period)), ...query } };
}

export async function fetchAccounts(): Promise<Result<Account[]>> {
  return mapResult(await companyData.call('GET /accounting/accounts', { query: pageQuery() }), readAccounts);
}

export const fetchTrialBalance: Read<TrialBalance> = async (...scope) =>
  mapResult(await companyData.call('GET /accounting/trial-balance', scoped(...scope)), readTrialBalance);

export const fetchProfitAndLoss: Read<ProfitAndLoss> = async (...scope) =>
  mapResult(await companyData.call('GET /accounting/reports/profit-loss', scoped(...scope)), readProfitAndLoss);

export const fetchBalanceSheet: Read<BalanceSheet> = async (...scope) =>
  mapResult(await companyData.call('GET /accounting/reports/balance-sheet', scoped(...scope)), readBalanceSheet);

/** Of the month to date, without a period. */
export const fetchCashFlow: Read<DatedCashFlow> = async (...scope) =>
  mapResult(await companyData.call('GET /accounting/reports/cash-flow', scoped(...scope)), readCashFlow);

/** The figures of the overview. */
export const fetchExecutiveDashboard: Read<ExecutiveDashboard> = (period, query) =>
  api.get<ExecutiveDashboard>('/reporting/executive-dashboard', {
    query: { ...baseQuery(), ...(period && periodBounds(period)), ...query },
  });
