import { addDays } from '#contract/calendar-day.ts';
import type { AccountCategory } from '#contract/ledger/account.ts';
import type {
  BalanceSheet,
  CashActivity,
  CashFlow,
  ProfitAndLoss,
  StatementSection,
  TrialBalance,
  TrialBalanceRow,
} from '#contract/ledger/statements.ts';
import { fromMinorUnits, roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { accountTotals, type AccountTotals } from './balances.ts';
import type { LedgerScope } from './journal-tables.ts';

type Test = (totals: AccountTotals) => boolean;

function inBand(from: number, below: number): Test {
  return ({ account }) => {
    const code = Number.parseInt(account.accountCode, 10);
    return code >= from && code < below;
  };
}

const ofCategory = (all: AccountTotals[], category: AccountCategory) =>
  all.filter(({ account }) => account.category === category);

const isCash: Test = (totals) => totals.account.category === 'asset' && inBand(1000, 1200)(totals);
const isFixedAsset = inBand(1500, 2000);
const isDepreciation = inBand(1600, 1700);
const isLongTermDebt = inBand(2500, 3000);
const isShortTermLoan = inBand(2200, 2300);
const isCostOfSales = inBand(5000, 6000);
const isResult: Test = ({ account }) => account.category === 'revenue' || account.category === 'expense';

const DEBIT = 1;
const CREDIT = -1;

const netOf = (all: AccountTotals[], side: number) => fromMinorUnits(sumBy(all, ({ net }) => net * side));

function section(all: AccountTotals[], side: number): StatementSection {
  const lines = all
    .filter(({ net }) => net !== 0)
    .map(({ account, net }) => ({
      accountCode: account.accountCode,
      accountName: account.name,
      amount: fromMinorUnits(net * side),
    }));
  return { lines, total: netOf(all, side) };
}

function split(all: AccountTotals[], side: number, isNonCurrent: Test) {
  return {
    current: section(
      all.filter((totals) => !isNonCurrent(totals)),
      side,
    ),
    nonCurrent: section(all.filter(isNonCurrent), side),
    total: netOf(all, side),
  };
}

export function trialBalance(context: TenantContext, scope?: LedgerScope): TrialBalance {
  const all = accountTotals(context, scope);
  const rows = all.map(({ account, debit, credit, net }): TrialBalanceRow => ({
    accountId: account.accountId,
    accountCode: account.accountCode,
    accountName: account.name,
    category: account.category,
    totalDebit: fromMinorUnits(debit),
    totalCredit: fromMinorUnits(credit),
    signedBalance: fromMinorUnits(net),
    netBalance: fromMinorUnits(Math.abs(net)),
    balanceSide: net < 0 ? 'credit' : 'debit',
  }));
  return {
    rows,
    totalDebit: netOf(
      all.filter(({ net }) => net > 0),
      DEBIT,
    ),
    totalCredit: netOf(
      all.filter(({ net }) => net < 0),
      CREDIT,
    ),
  };
}

export function profitAndLoss(context: TenantContext, scope?: LedgerScope): ProfitAndLoss {
  const all = accountTotals(context, scope);
  const expenses = ofCategory(all, 'expense');
  const revenue = section(ofCategory(all, 'revenue'), CREDIT);
  const costOfSales = section(expenses.filter(isCostOfSales), DEBIT);
  const netProfit = netOf(all.filter(isResult), CREDIT);
  return {
    revenue,
    costOfSales,
    grossProfit: roundMoney(revenue.total - costOfSales.total),
    operatingExpenses: section(
      expenses.filter((totals) => !isCostOfSales(totals)),
      DEBIT,
    ),
    operatingProfit: netProfit,
    netProfit,
  };
}

/** The position at the scope's last day. Years are never closed, so the result to date is a line of equity. */
export function balanceSheet(context: TenantContext, scope: LedgerScope = {}): BalanceSheet {
  const all = accountTotals(context, { ...scope, from: undefined });
  const capital = section(ofCategory(all, 'equity'), CREDIT);
  const earnings = netOf(all.filter(isResult), CREDIT);
  const earningsLines = earnings === 0 ? [] : [{ accountCode: '', accountName: 'Earnings to Date', amount: earnings }];
  return {
    assets: split(ofCategory(all, 'asset'), DEBIT, isFixedAsset),
    liabilities: split(ofCategory(all, 'liability'), CREDIT, isLongTermDebt),
    equity: { lines: [...capital.lines, ...earningsLines], total: roundMoney(capital.total + earnings) },
  };
}

function activityOf(totals: AccountTotals): 'operating' | 'investing' | 'financing' {
  if (totals.account.category === 'equity' || isShortTermLoan(totals) || isLongTermDebt(totals)) return 'financing';
  return isFixedAsset(totals) && !isDepreciation(totals) ? 'investing' : 'operating';
}

function activity(all: AccountTotals[] = []): CashActivity {
  const profit = { description: 'Net profit', amount: netOf(all.filter(isResult), CREDIT) };
  const changes = section(
    all.filter((totals) => !isResult(totals)),
    CREDIT,
  ).lines;
  const lines = [profit, ...changes.map(({ accountName, amount }) => ({ description: accountName, amount }))];
  return { lines: lines.filter(({ amount }) => amount !== 0), total: netOf(all, CREDIT) };
}

/** By the indirect method: every entry balances, so what cash gained is what the other accounts gave. */
export function cashFlow(context: TenantContext, scope: LedgerScope = {}): CashFlow {
  const all = accountTotals(context, scope);
  const before = scope.from ? accountTotals(context, { ...scope, from: undefined, to: addDays(scope.from, -1) }) : [];
  const activities = Object.groupBy(
    all.filter((totals) => !isCash(totals)),
    activityOf,
  );
  return {
    openingCash: netOf(before.filter(isCash), DEBIT),
    operating: activity(activities.operating),
    investing: activity(activities.investing),
    financing: activity(activities.financing),
    netChange: netOf(all.filter(isCash), DEBIT),
    closingCash: netOf([...before, ...all].filter(isCash), DEBIT),
  };
}
