import type { InferInput } from 'valibot';
import type { OfTenant, PageFacts, PageQuery } from '../requests.ts';
import type { JournalEntry, JournalLine } from './journal-entry.ts';
import type { exchangeInput, JournalInput } from './ledger-input.ts';
import type { BalanceSheetReply, CashFlowReply, ProfitAndLossReply, TrialBalanceReply } from './served-books.ts';
import type { TransactionLock } from './transaction-lock.ts';
import type { PostedVat } from './vat-account.ts';

/** Amounts may come as numeric text. */
export interface ServedJournalLine extends Partial<Omit<JournalLine, 'debitAmount' | 'creditAmount'>> {
  debitAmount?: number | string;
  creditAmount?: number | string;
  /** The same in older entries. */
  debit?: number | string;
  credit?: number | string;
}

/** Older entries go by other names, and lack their totals. */
export interface ServedEntry extends Partial<Omit<JournalEntry, 'lines'>> {
  id?: string;
  referenceNumber?: string;
  date?: string;
  createdAt?: string;
  lines?: ServedJournalLine[];
}

/** What a list can be sorted by, beside its usual order with the latest first. */
export const ENTRY_ORDERS = ['postedAt', 'journalEntryNumber'] as const;
export type EntryOrder = (typeof ENTRY_ORDERS)[number];

/** Instants in UTC, or calendar days. A page may narrow its figures to a branch. */
interface PeriodQuery extends OfTenant {
  periodStart?: string;
  periodEnd?: string;
  branchId?: string | undefined;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/trial-balance': { query: PeriodQuery; reply: TrialBalanceReply };
    'GET /accounting/reports/profit-loss': { query: PeriodQuery; reply: ProfitAndLossReply };
    'GET /accounting/reports/balance-sheet': { query: PeriodQuery; reply: BalanceSheetReply };
    /** Of the month to date, without a period. */
    'GET /accounting/reports/cash-flow': { query: PeriodQuery; reply: CashFlowReply };

    /**
     * A server may ignore the period, so whoever gives one sifts the reply too. Production: the status and the order are
     * our own server's. With an `offset`, it also counts what lies `outside` the period. `summed` by `account` gives one
     * entry for each account, with the sums of what was posted to it, and by `vat` no entries but `vat`: what they put on
     * the VAT accounts. Of an `accountId` come the lines that were posted to it, oldest first and each in an entry of its
     * own, and as `broughtForward` what those before the page come to, debit positive.
     */
    'GET /accounting/journal-entries': {
      query: PeriodQuery &
        PageQuery & {
          referenceType?: string;
          referenceId?: string;
          status?: string;
          sortBy?: EntryOrder;
          descending?: 1;
          summed?: 'account' | 'vat';
          accountId?: string;
        };
      reply: { entries?: ServedEntry[]; vat?: PostedVat; broughtForward?: number } & PageFacts;
    };
    'POST /accounting/journal-entries': { body: OfTenant & JournalInput; own: true };
    'PUT /accounting/journal-entries/:journalEntryId': { body: OfTenant & JournalInput; own: true };
    'DELETE /accounting/journal-entries/:journalEntryId': {};
    /** Money moved between two accounts of the company's own. */
    'POST /accounting/currency-exchanges': { body: OfTenant & InferInput<typeof exchangeInput>; own: true };

    'GET /accounting/transaction-lock': { query: OfTenant; reply: TransactionLock; own: true };
    'PUT /accounting/transaction-lock': { body: OfTenant & TransactionLock; own: true };
  }
}
