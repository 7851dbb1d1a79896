import type { Account } from '#contract/ledger/account.ts';
import { periodBounds, type Period } from '#contract/ledger/report-period.ts';
import type { BalanceSheet, ProfitAndLoss, TrialBalance } from '#contract/ledger/statements.ts';
import type { ExecutiveDashboard } from '#contract/reporting/executive-dashboard.ts';
import { dashboardFrom } from '#contract/reporting/served-dashboard.ts';
import type { PerBranch } from '#contract/requests.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { EVERY_BRANCH, branchOnPaper } from '../branch-select.tsx';
import {
  type DatedCashFlow,
  readAccounts,
  readBalanceSheet,
  readCashFlow,
  readProfitAndLoss,
  readTrialBalance,
} from './statement-replies.ts';

/** As Accounting's own reads: one that fails while the server restarts is tried once more. */
const booksData = createModuleData({ supplies: () => ({ tenantId: tenantId() }), retryReadsAfterMs: 1500 });

let ownQuery: () => PerBranch = () => ({});

/** Adds the page's own query, such as its branch filter, to every read of figures. */
export function scopeStatementReads(query: typeof ownQuery): void {
  ownQuery = query;
}

export const pageQuery = () => ownQuery();

let ownHeaders: typeof EVERY_BRANCH | undefined;

/** For a page that speaks to an authority or an auditor: its figures are the whole company's, whichever branch is chosen. */
export function readEveryBranch(): void {
  ownHeaders = EVERY_BRANCH;
}

export const pageScope = () => ({ query: pageQuery(), headers: ownHeaders });

/** The branch that the page's figures are of. Empty for the whole company. */
export const branchOfPage = () => branchOnPaper(ownHeaders && '');

/** A period in a page's own words. */
interface Bounds {
  periodStart: string;
  periodEnd: string;
}

type Read<Report> = (period?: Period, query?: Bounds) => Promise<Result<Report>>;

/** The company's id is supplied by `companyData`. */
function scoped(period?: Period, query?: Bounds) {
  return { query: { ...pageQuery(), ...(period && periodBounds(period)), ...query }, headers: ownHeaders };
}

export async function fetchAccounts(): Promise<Result<Account[]>> {
  return mapResult(await booksData.call('GET /accounting/accounts', scoped()), readAccounts);
}

export const fetchTrialBalance: Read<TrialBalance> = async (...scope) =>
  mapResult(await booksData.call('GET /accounting/trial-balance', scoped(...scope)), readTrialBalance);

export const fetchProfitAndLoss: Read<ProfitAndLoss> = async (...scope) =>
  mapResult(await booksData.call('GET /accounting/reports/profit-loss', scoped(...scope)), readProfitAndLoss);

export const fetchBalanceSheet: Read<BalanceSheet> = async (...scope) =>
  mapResult(await booksData.call('GET /accounting/reports/balance-sheet', scoped(...scope)), readBalanceSheet);

/** Of the month to date, without a period. */
export const fetchCashFlow: Read<DatedCashFlow> = async (...scope) =>
  mapResult(await booksData.call('GET /accounting/reports/cash-flow', scoped(...scope)), readCashFlow);

/** The figures of the overview. */
export async function fetchExecutiveDashboard(period: Period): Promise<Result<ExecutiveDashboard>> {
  const query = { ...pageQuery(), ...periodBounds(period) };
  return mapResult(
    await booksData.call('GET /reporting/executive-dashboard', { query, headers: ownHeaders }),
    dashboardFrom,
  );
}
