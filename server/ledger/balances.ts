import type { Account } from '#contract/ledger/account.ts';
import { fromMinorUnits } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { accounts } from './accounts.ts';
import { entryConditions, type LedgerScope } from './journal-tables.ts';

/** Sums in minor units. */
export interface AccountTotals {
  account: Account;
  debit: number;
  credit: number;
  /** Debit positive. */
  net: number;
}

/** The totals of every account with postings in the scope, in the order of their codes. */
export function accountTotals(context: TenantContext, scope: LedgerScope = {}): AccountTotals[] {
  const { sql, values } = entryConditions(context, { ...scope, status: 'posted' });
  // `total`, not `sum`: a sum of integers fails once it outgrows a safe number, and would take every report with it.
  const rows = context.db.all<{ accountId: string; debit: number; credit: number }>(
    `SELECT account_id AS accountId, total(max(amount, 0)) AS debit, total(max(-amount, 0)) AS credit
     FROM journal_entries AS entry JOIN journal_lines AS line ON line.entry_id = entry.id
     WHERE ${sql} GROUP BY account_id`,
    ...values,
  );
  const chart = new Map(accounts.list(context).map((account) => [account.accountId, account]));
  return rows
    .map(({ accountId, debit, credit }) => ({
      account: chart.get(accountId) ?? accounts.get(context, accountId),
      debit,
      credit,
      net: debit - credit,
    }))
    .toSorted((first, second) => first.account.accountCode.localeCompare(second.account.accountCode));
}

/** In shillings, debit positive. */
export function accountBalance(context: TenantContext, accountCode: string, scope?: LedgerScope): number {
  const totals = accountTotals(context, scope).find(({ account }) => account.accountCode === accountCode);
  return fromMinorUnits(totals?.net ?? 0);
}
