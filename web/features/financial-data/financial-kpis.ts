/*
 * Works out the headline figures of a set of books and their change against a year earlier. Each
 * figure comes from the profit and loss or the balance sheet where there is one, and otherwise
 * from the trial balance, whose debit-positive balances are turned so that income and debts come
 * out positive. `computeKPIs` does this for one set of books, and `computeKPIDeltas` runs it twice
 * and compares the results.
 */
import {
  getAccountGroup,
  isCashAccount,
  isFixedAssetAccount,
  isInventoryAccount,
  isLoanAccount,
  isSupplierDebt,
  isTradeReceivableLine,
  type AccountGroup,
} from '#contract/ledger/account-bands.ts';
import { percentChange } from '#contract/ledger/report-period.ts';
import type { StatementLine, TrialBalanceRow } from '#contract/ledger/statements.ts';
import { taxesOwed } from '#contract/ledger/vat-account.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { AccountingSnapshot } from './snapshot.ts';

type Books = Partial<Pick<AccountingSnapshot, 'profitLoss' | 'balanceSheet' | 'trialBalance'>>;

/**
 * The sum keeps the ledger's sign, so a group that normally stands in credit, such as revenue,
 * comes out negative.
 */
function sumGroupFromTB(rows: TrialBalanceRow[], group: AccountGroup): number {
  return sumBy(rows, (row) => (getAccountGroup(row) === group ? row.signedBalance : 0));
}

/** What is owned and what is owed, each positive on its usual side. The trial balance stands in for a missing balance sheet. */
function positionLines({ balanceSheet, trialBalance }: Books, side: 'assets' | 'liabilities'): StatementLine[] {
  // A balance sheet replaces the trial balance entirely; the two are never mixed, so nothing is
  // counted twice.
  if (balanceSheet) return [...balanceSheet[side].current.lines, ...balanceSheet[side].nonCurrent.lines];
  const rows = trialBalance?.rows.filter((row) => getAccountGroup(row) === side) ?? [];
  // A loan with a signed balance of -300 becomes an amount of 300.
  return rows.map((row) => ({ ...row, amount: side === 'assets' ? row.signedBalance : -row.signedBalance }));
}

/**
 * Matches English and Swahili account names. The word boundaries keep short words such as `riba`
 * from matching inside longer ones.
 */
const NOT_OPERATING = /depreciation|amorti[sz]ation|\binterest\b|\bincome tax\b|uchakavu|\briba\b/i;

/** Costs that are no part of EBITDA, where the statement names them. */
function addedBack({ profitLoss, trialBalance }: Books): number {
  // Both sources leave out cost of sales, so depreciation booked there is not added back.
  const lines =
    profitLoss?.operatingExpenses.lines ??
    (trialBalance?.rows ?? [])
      .filter((row) => getAccountGroup(row) === 'expenses')
      .map((row) => ({ ...row, amount: row.signedBalance }));
  return sumBy(lines, ({ accountName, amount }) => (NOT_OPERATING.test(accountName) ? amount : 0));
}

export function computeKPIs(books: Books) {
  const { profitLoss } = books;
  const rows = books.trialBalance?.rows ?? [];
  // The subtraction binds tighter than `??`, so it applies only to the trial balance. Subtracting
  // from 0 turns -1000 into 1000, and gives 0 rather than -0 when there is no revenue.
  const revenue = profitLoss?.revenue.total ?? 0 - sumGroupFromTB(rows, 'revenue');
  const costOfSales = profitLoss?.costOfSales.total ?? sumGroupFromTB(rows, 'cogs');
  const expenses = profitLoss?.operatingExpenses.total ?? sumGroupFromTB(rows, 'expenses');
  const grossProfit = revenue - costOfSales;
  // Without positive revenue a margin has no meaning, so it is 0 instead of infinite or of the
  // wrong sign.
  const shareOfRevenue = (amount: number) => (revenue > 0 ? (amount / revenue) * 100 : 0);
  const balanceOf = (side: 'assets' | 'liabilities', counts: (line: StatementLine) => boolean) =>
    roundMoney(sumBy(positionLines(books, side).filter(counts), (line) => line.amount));

  // A net profit stated by the report is taken as it is, so it can differ from `operatingProfit`,
  // while EBITDA is built from the operating figures. For taxes, asset lines enter as negative
  // debts so that input VAT can be set against VAT payable.
  return {
    revenue,
    costOfSales,
    grossProfit,
    /** Operating expenses, without the cost of sales. */
    expenses,
    totalExpenses: costOfSales + expenses,
    operatingProfit: grossProfit - expenses,
    ebitda: roundMoney(grossProfit - expenses + addedBack(books)),
    netProfit: profitLoss?.netProfit ?? grossProfit - expenses,
    grossMarginPercent: shareOfRevenue(grossProfit),
    operatingMarginPercent: shareOfRevenue(grossProfit - expenses),
    cashBalance: balanceOf('assets', isCashAccount),
    accountsReceivable: balanceOf('assets', isTradeReceivableLine),
    inventoryBook: balanceOf('assets', isInventoryAccount),
    fixedAssets: balanceOf('assets', isFixedAssetAccount),
    accountsPayable: balanceOf('liabilities', isSupplierDebt),
    taxLiabilities: taxesOwed([
      ...positionLines(books, 'assets').map((line) => ({ ...line, owed: -line.amount })),
      ...positionLines(books, 'liabilities').map((line) => ({ ...line, owed: line.amount })),
    ]).total,
    loans: balanceOf('liabilities', isLoanAccount),
  };
}

export type FinancialKpis = ReturnType<typeof computeKPIs>;

/** Whole percentages against a year earlier. Null means there is nothing to compare with: show no change. */
export function computeKPIDeltas(snapshot: Partial<AccountingSnapshot>) {
  const current = computeKPIs(snapshot);
  // The trial balance is of all time, so it cannot stand in for the prior year. A missing prior
  // report gives zeros, which `percentChange` turns into null.
  const prior = computeKPIs({ profitLoss: snapshot.profitLossPrior, balanceSheet: snapshot.balanceSheetPrior });
  const change = (figure: keyof FinancialKpis) => percentChange(current[figure], prior[figure]);
  return {
    revenue: change('revenue'),
    totalExpenses: change('totalExpenses'),
    netProfit: change('netProfit'),
    accountsReceivable: change('accountsReceivable'),
    accountsPayable: change('accountsPayable'),
  };
}
