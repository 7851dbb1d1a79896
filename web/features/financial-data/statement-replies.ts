/*
 * Brings the replies of the accounting server to the fixed shapes that the rest of the code reads.
 * Each reader tries the known names of a field in order of preference, turns figures into numbers
 * and derives totals that the reply leaves out. Accounts and trial balance rows share the code and
 * category rules, while the reports are built from `readSection`. The functions keep no state and
 * do no requests.
 */
import type { Account, AccountCategory } from '#contract/ledger/account.ts';
import type {
  AccountReply,
  AccountsReply,
  BalanceSheetReply,
  CashFlowReply,
  Figure,
  NamedReply,
  ProfitAndLossReply,
  RowReply,
  SectionReply,
  SplitReply,
  TrialBalanceReply,
} from '#contract/ledger/served-books.ts';
import type {
  BalanceSheet,
  CashActivity,
  CashFlow,
  ProfitAndLoss,
  StatementSection,
  TrialBalance,
  TrialBalanceRow,
} from '#contract/ledger/statements.ts';
import { sumBy, toAmount } from '#contract/money.ts';
// Servers of different ages word these replies differently. They are brought to one shape here, and nowhere else.
import { rowsOf } from '#core/requests/list-reply.ts';

/**
 * The order matters: `categoryOf` uses the first digit of an account code as the position here,
 * with 1 for asset and 5 for expense.
 */
const CATEGORIES: AccountCategory[] = ['asset', 'liability', 'equity', 'revenue', 'expense'];
const OTHER_CATEGORY_WORDS: Partial<Record<string, AccountCategory>> = {
  income: 'revenue',
  expenses: 'expense',
  cogs: 'expense',
  cost_of_goods_sold: 'expense',
};

const codeOf = (record: NamedReply) => String(record.accountCode ?? record.code ?? record.account_code ?? '');

function categoryOf(record: NamedReply): AccountCategory {
  const word = (record.category ?? record.accountType ?? record.type ?? '').toLowerCase();
  // Digits above 5 count as expenses: '7100' gives min(7, 5) - 1 = 4. An empty code gives -1 and a
  // letter gives NaN; both find nothing, and the account ends up as an asset.
  const byCode = CATEGORIES[Math.min(Number(codeOf(record).charAt(0)), CATEGORIES.length) - 1];
  // The server's own word comes first, then its known variants, and the code only when neither is
  // recognised.
  return CATEGORIES.find((category) => category === word) ?? OTHER_CATEGORY_WORDS[word] ?? byCode ?? 'asset';
}

/** An account without a status is in use. */
function readAccount(account: AccountReply): Account {
  const category = categoryOf(account);
  const isDebit = category === 'asset' || category === 'expense';
  // The spread comes first so that the cleaned fields below replace the raw ones. `||` also skips
  // empty strings, while `??` keeps a stated `false`.
  return {
    ...account,
    accountId: account.accountId || account.id || '',
    accountCode: codeOf(account),
    name: account.name || account.accountName || '',
    category,
    accountType: account.accountType || category,
    normalBalance: account.normalBalance ?? (isDebit ? 'debit' : 'credit'),
    status: account.status ?? 'active',
    isSystem: account.isSystem ?? false,
  };
}

export function readAccounts(reply: AccountsReply): Account[] {
  return rowsOf(reply, 'accounts').map(readAccount);
}

/** Debit positive. `netBalance` is only ever a size: without a side it says nothing. */
function signedOf(row: RowReply, debit: number, credit: number): number {
  if (row.signedBalance != null) return toAmount(row.signedBalance);
  // NaN marks a row with no balance at all, which must not be confused with a balance of 0.
  const size = Math.abs(Number(row.netBalance ?? row.balance ?? row.amount ?? Number.NaN));
  if (Number.isNaN(size) || !row.balanceSide) return debit - credit;
  return row.balanceSide === 'credit' ? -size : size;
}

function readRow(row: RowReply): TrialBalanceRow {
  const totalDebit = toAmount(row.totalDebit ?? row.debit ?? row.debitAmount);
  const totalCredit = toAmount(row.totalCredit ?? row.credit ?? row.creditAmount);
  const signedBalance = signedOf(row, totalDebit, totalCredit);
  // Size and side are derived again from the signed balance, so the three cannot disagree even if
  // the reply's did. A balance of zero counts as debit.
  return {
    accountId: row.accountId ?? '',
    accountCode: codeOf(row),
    accountName: row.accountName || row.name || row.accountId || codeOf(row) || 'Unknown',
    category: categoryOf(row),
    totalDebit,
    totalCredit,
    signedBalance,
    netBalance: Math.abs(signedBalance),
    balanceSide: signedBalance < 0 ? 'credit' : 'debit',
  };
}

export function readTrialBalance(reply: TrialBalanceReply): TrialBalance {
  const rows = (reply.rows ?? reply.accounts ?? reply.lines ?? []).map(readRow);
  // Totals add up net balances, not turnover: an account with 900 debit and 400 credit adds 500 to
  // the debit total and nothing to the credit total.
  return {
    rows,
    totalDebit: sumBy(rows, (row) => Math.max(row.signedBalance, 0)),
    totalCredit: sumBy(rows, (row) => Math.max(-row.signedBalance, 0)),
  };
}

function readSection(section: SectionReply | undefined, olderTotal?: Figure): StatementSection {
  // The group name comes first, so lines of one group share a name and can be merged by it later.
  const lines = (section?.lines ?? []).map((line) => ({
    accountCode: codeOf(line),
    accountName: line.groupName || line.accountName || line.name || '',
    amount: toAmount(line.amount ?? line.total),
  }));
  // A stated total wins over the sum of the lines, even when it is 0. The lines are summed only
  // when neither total was sent.
  return { lines, total: toAmount(section?.total ?? olderTotal ?? sumBy(lines, (line) => line.amount)) };
}

export function readProfitAndLoss(reply: ProfitAndLossReply): ProfitAndLoss {
  const revenue = readSection(reply.revenue, reply.totalRevenue);
  const costOfSales = readSection(reply.costOfSales, reply.costOfGoodsSold);
  const operatingExpenses = readSection(reply.operatingExpenses, reply.totalExpenses);
  // Each level builds on the one above, so a stated gross profit also feeds an operating profit
  // that has to be derived.
  const grossProfit = toAmount(reply.grossProfit ?? revenue.total - costOfSales.total);
  const operatingProfit = toAmount(reply.operatingProfit ?? grossProfit - operatingExpenses.total);
  return {
    revenue,
    costOfSales,
    grossProfit,
    operatingExpenses,
    operatingProfit,
    netProfit: toAmount(reply.netProfit ?? operatingProfit),
  };
}

function readSplit(reply: SplitReply | undefined): BalanceSheet['assets'] {
  const current = readSection(reply?.current);
  const nonCurrent = readSection(reply?.nonCurrent);
  // A missing side of the balance sheet becomes empty sections with a total of 0, so readers need
  // no null checks.
  return { current, nonCurrent, total: toAmount(reply?.total ?? current.total + nonCurrent.total) };
}

export function readBalanceSheet(reply: BalanceSheetReply): BalanceSheet {
  return {
    assets: readSplit(reply.assets),
    liabilities: readSplit(reply.liabilities),
    equity: readSection(reply.equity),
  };
}

/**
 * An activity may come as a bare number, which becomes a total without lines. One left out counts
 * as 0.
 */
function readActivity(activity: CashFlowReply['operating'] = 0): CashActivity {
  return typeof activity === 'number'
    ? { lines: [], total: activity }
    : { lines: activity.lines ?? [], total: toAmount(activity.total) };
}

export type DatedCashFlow = CashFlow & Pick<CashFlowReply, 'periodStart' | 'periodEnd'>;

export function readCashFlow(reply: CashFlowReply): DatedCashFlow {
  // The spread keeps the reply's period dates. The net change is read as stated, not worked out
  // from the three activities.
  return {
    ...reply,
    openingCash: toAmount(reply.openingCash),
    operating: readActivity(reply.operating),
    investing: readActivity(reply.investing),
    financing: readActivity(reply.financing),
    netChange: toAmount(reply.netChange),
    closingCash: toAmount(reply.closingCash),
  };
}
