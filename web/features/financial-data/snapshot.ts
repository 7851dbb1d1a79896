import { today, type DayInput } from '#contract/calendar-day.ts';
import type { Account } from '#contract/ledger/account.ts';
import { dayOfBound, priorPeriod, type Period } from '#contract/ledger/report-period.ts';
import type { BalanceSheet, ProfitAndLoss, TrialBalance } from '#contract/ledger/statements.ts';
import { type Failure, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { tenantId } from '#core/session/session-store.ts';
import { invalidateCache, writesSoFar } from './cached-since.ts';
import { fetchAccounts, fetchBalanceSheet, fetchProfitAndLoss, fetchTrialBalance } from './statement-requests.ts';

const FRESH_FOR_MS = 15_000;

export interface AccountWithBalance extends Account {
  /** Debit positive. */
  balance: number;
}

/** The books of one period, beside those of the same period a year earlier. */
export interface AccountingSnapshot {
  accounts: AccountWithBalance[];
  /** Of all time, whatever the period. */
  trialBalance: TrialBalance;
  profitLoss: ProfitAndLoss | null;
  balanceSheet: BalanceSheet | null;
  profitLossPrior: ProfitAndLoss | null;
  balanceSheetPrior: BalanceSheet | null;
  /** Set when a read of the period itself failed: the empty slot is then unknown, not zero. */
  failure?: Failure;
}

const EMPTY_SNAPSHOT: AccountingSnapshot = {
  accounts: [],
  trialBalance: { rows: [], totalDebit: 0, totalCredit: 0 },
  profitLoss: null,
  balanceSheet: null,
  profitLossPrior: null,
  balanceSheetPrior: null,
};

const dataOf = <Data>(result: Result<Data>) => (result.ok ? result.data : null);

function withBalances(accounts: Account[], { rows }: TrialBalance): AccountWithBalance[] {
  const byId = new Map(rows.map((row) => [row.accountId, row]));
  const byCode = new Map(rows.map((row) => [row.accountCode, row]));
  return accounts.map((account) => ({
    ...account,
    balance: (byId.get(account.accountId) ?? byCode.get(account.accountCode))?.signedBalance ?? 0,
  }));
}

async function readSnapshot(period: Period): Promise<AccountingSnapshot> {
  if (!tenantId()) return EMPTY_SNAPSHOT;
  const [accounts, trial, profitLoss, balanceSheet, profitLossPrior, balanceSheetPrior] = await Promise.all([
    fetchAccounts(),
    fetchTrialBalance(),
    fetchProfitAndLoss(period),
    fetchBalanceSheet(period),
    fetchProfitAndLoss(priorPeriod(period)),
    fetchBalanceSheet(priorPeriod(period)),
  ]);
  const trialBalance = dataOf(trial) ?? EMPTY_SNAPSHOT.trialBalance;
  return {
    accounts: withBalances(dataOf(accounts) ?? [], trialBalance),
    trialBalance,
    profitLoss: dataOf(profitLoss),
    balanceSheet: dataOf(balanceSheet),
    profitLossPrior: dataOf(profitLossPrior),
    balanceSheetPrior: dataOf(balanceSheetPrior),
    failure: [accounts, trial, profitLoss, balanceSheet].find((result) => !result.ok),
  };
}

let shared: AccountingSnapshot | undefined;
let latestRead:
  | { scope: string; writes: number; freshUntil: number; snapshot: Promise<AccountingSnapshot> }
  | undefined;

export function currentYear(): Period {
  const year = today().slice(0, 4);
  return { start: `${year}-01-01`, end: `${year}-12-31` };
}

/** As much of the current year as `computeKPIs` needs. */
export interface YearsResults {
  profitLoss: ProfitAndLoss;
  balanceSheet: BalanceSheet;
}

export async function readYearsResults(): Promise<Result<YearsResults>> {
  const [profitLoss, balanceSheet] = await Promise.all([
    fetchProfitAndLoss(currentYear()),
    fetchBalanceSheet(currentYear()),
  ]);
  if (!profitLoss.ok) return profitLoss;
  return mapResult(balanceSheet, (position) => ({ profitLoss: profitLoss.data, balanceSheet: position }));
}

/** The current calendar year. Callers within 15 seconds share one set of reads, unless it failed. */
export async function loadData(force = false): Promise<AccountingSnapshot> {
  const scope = `${tenantId()} ${getActiveBranchId()}`;
  const isFresh = latestRead?.scope === scope && latestRead.writes === writesSoFar();
  if (!force && latestRead && isFresh && Date.now() < latestRead.freshUntil) return latestRead.snapshot;

  const read = { scope, writes: writesSoFar(), freshUntil: Infinity, snapshot: readSnapshot(currentYear()) };
  latestRead = read;
  try {
    const snapshot = await read.snapshot;
    read.freshUntil = snapshot.failure ? 0 : Date.now() + FRESH_FOR_MS;
    if (latestRead === read && read.writes === writesSoFar()) shared = snapshot;
    return snapshot;
  } catch (error) {
    read.freshUntil = 0;
    throw error;
  }
}

/** Any other period. The shared snapshot is neither read nor replaced. */
export function loadDataForRange(range?: { start?: DayInput; end?: DayInput }): Promise<AccountingSnapshot> {
  const [start, end] = [dayOfBound(range?.start), dayOfBound(range?.end)];
  return start && end ? readSnapshot({ start, end }) : loadData(true);
}

export function getData(): AccountingSnapshot | undefined {
  return shared;
}

/** For a resource, which must show a failed read as a failure: `createResource(() => loadData().then(snapshotResult))`. */
export function snapshotResult(snapshot: AccountingSnapshot): Result<AccountingSnapshot> {
  return snapshot.failure ?? succeed(snapshot);
}

// Captured, so that the snapshot is already stale when the resources that this event reloads ask for it.
globalThis.addEventListener?.('vexla:data-changed', invalidateCache, { capture: true });
