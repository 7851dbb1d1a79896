/*
 * Types the firm's reports and its registers of time and expenses as entries of the shared
 * `Requests`. Small helper types build the rows, so a report's totals and its rows per case or
 * partner use the same names for the same figures.
 */
import type { CaseExpense, ListedHearing, TimeEntry } from '../case-records.ts';

/**
 * `Figures<'minutes' | 'entryCount'>` is `{ minutes?: number; entryCount?: number }`. Since a
 * figure may be absent, give it a fallback before adding: `undefined + 5` is `NaN`.
 */
type Figures<Name extends string> = Partial<Record<Name, number>>;
/**
 * Either end may be left out, so the type also admits a range that is open on one side or both.
 */
type Between = { from?: string; to?: string };
type OfCase = { matterNo?: string | undefined; title?: string };
/**
 * `Partial` loosens even the fields that the row's own type requires, ids included, so a reader
 * cannot count on them here.
 */
type Registered<Row> = Partial<Row> & { matterNo?: string | undefined; createdAt?: string; note?: string };
type Wip = Figures<'unbilledMinutes' | 'unbilledTimeValueTzs' | 'unbilledExpenseTzs' | 'totalWipTzs'>;
type Fees = Figures<'completed' | 'accruedFeeTzs' | 'paidFeeTzs'>;
/**
 * `userId` stands outside `Figures` and is therefore the one field that is sure to be there, fit
 * as the key of a row.
 */
type Lawyer = { userId: string } & Figures<'minutes' | 'billableMinutes' | 'billableValueTzs' | 'entryCount'>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /attorneys/reports/hearings-week': {
      query: Between;
      reply: { hearings?: (ListedHearing & { kindLabel?: string | undefined })[] };
    };
    'GET /attorneys/reports/wip': { reply: { totals?: Wip; matters?: (OfCase & Wip)[] } };
    'GET /attorneys/reports/lawyer-utilization': { query: Between; reply: { lawyers?: Lawyer[] } };
    'GET /attorneys/reports/trust-summary': {
      reply: Figures<'totalAvailableTzs' | 'accountingHeldTzs'> & {
        matters?: (OfCase & Figures<'availableTzs' | 'accountingHeldTzs'>)[];
      };
    };
    'GET /attorneys/reports/referral-roi': {
      reply: {
        totals?: Fees & Figures<'referrals'>;
        partners?: (Fees & Figures<'outgoing' | 'incoming'> & { firmName?: string })[];
      };
    };
    'GET /attorneys/time-entries': { reply: { timeEntries?: (Registered<TimeEntry> & { workedAt?: string })[] } };
    'GET /attorneys/expenses': { reply: { expenses?: (Registered<CaseExpense> & { amount?: number })[] } };
  }
}
