/*
 * Describes the reports and account lists as they arrive, before the names and amounts are made
 * uniform. Nearly everything is optional, so a reader has to try each name of a figure and convert
 * text to a number.
 */
import type { ListedAccount } from './account-requests.ts';
import type { CashActivity } from './statements.ts';

// The books as a server may give them. Older ones have some fields under another name, and amounts as text.

export type Figure = number | string | null | undefined;
type Figures<Name extends string> = Partial<Record<Name, Figure>>;

export interface NamedReply extends Figures<'accountCode' | 'code' | 'account_code'> {
  accountId?: string;
  id?: string;
  accountName?: string;
  name?: string;
  groupName?: string;
  category?: string;
  accountType?: string;
  type?: string;
}

/**
 * Three names for one figure; a row may carry any of them, or none.
 */
type Debits = 'totalDebit' | 'debit' | 'debitAmount';
type Credits = 'totalCredit' | 'credit' | 'creditAmount';
export type RowReply = NamedReply &
  Figures<Debits | Credits | 'signedBalance' | 'netBalance' | 'balance' | 'amount' | 'balanceSide'>;
export type SectionReply = { lines?: (NamedReply & Figures<'amount' | 'total'>)[]; total?: Figure };
export type SplitReply = { current?: SectionReply; nonCurrent?: SectionReply; total?: Figure };

export type AccountReply = ListedAccount & NamedReply;
/**
 * Either the bare list or the list under `accounts`, so tell them apart before reading.
 */
export type AccountsReply = AccountReply[] | { accounts?: AccountReply[] };
export type TrialBalanceReply = Partial<Record<'rows' | 'accounts' | 'lines', RowReply[]>>;
export type BalanceSheetReply = { assets?: SplitReply; liabilities?: SplitReply; equity?: SectionReply };

export type ProfitAndLossReply = Partial<Record<'revenue' | 'costOfSales' | 'operatingExpenses', SectionReply>> &
  Figures<'totalRevenue' | 'costOfGoodsSold' | 'totalExpenses' | 'grossProfit' | 'operatingProfit' | 'netProfit'>;

/**
 * An activity may be a bare number, which has no `lines` or `total` to read.
 */
export type CashFlowReply = Partial<Record<'operating' | 'investing' | 'financing', Partial<CashActivity> | number>> &
  Figures<'openingCash' | 'netChange' | 'closingCash'> & { periodStart?: string; periodEnd?: string };
