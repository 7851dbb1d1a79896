/*
 * Describes the ledger's reports as plain data: a trial balance by account, a profit and loss, a
 * balance sheet and a cash flow. Lines and their totals are stored side by side, and nothing here
 * ties them together, so whoever builds a report must keep them in step.
 */
import type { AccountCategory } from './account.ts';

export interface TrialBalanceRow {
  accountId: string;
  accountCode: string;
  accountName: string;
  category: AccountCategory;
  /**
   * Gross, unlike the totals in `TrialBalance`: debits of 1400 and credits of 800 leave a
   * `signedBalance` of 600.
   */
  totalDebit: number;
  totalCredit: number;
  /** Debit positive. */
  signedBalance: number;
  netBalance: number;
  balanceSide: 'debit' | 'credit';
}

export interface TrialBalance {
  rows: TrialBalanceRow[];
  /** Of the net balances. */
  totalDebit: number;
  totalCredit: number;
}

export interface StatementLine {
  accountCode: string;
  accountName: string;
  amount: number;
}

export interface StatementSection {
  lines: StatementLine[];
  total: number;
}

export interface ProfitAndLoss {
  revenue: StatementSection;
  costOfSales: StatementSection;
  grossProfit: number;
  operatingExpenses: StatementSection;
  operatingProfit: number;
  netProfit: number;
}

interface SplitSection {
  current: StatementSection;
  nonCurrent: StatementSection;
  total: number;
}

export interface BalanceSheet {
  assets: SplitSection;
  liabilities: SplitSection;
  equity: StatementSection;
}

export interface CashActivity {
  lines: { description: string; amount: number }[];
  total: number;
}

export interface CashFlow {
  openingCash: number;
  operating: CashActivity;
  investing: CashActivity;
  financing: CashActivity;
  netChange: number;
  closingCash: number;
}
