import type { Account } from '#contract/ledger/account.ts';
import { fromMinorUnits } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { accounts } from './accounts.ts';
import { entryConditions, type LedgerScope } from './journal-tables.ts';
import { LEDGER_SUMS } from './ledger-sums.ts';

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
  const { sql, values } = entryConditions(context, scope);
  // `total`, not `sum`: a sum of integers fails once it outgrows a safe number, and would take every report with it.
  const rows = context.db.all<{ accountId: string; debit: number; credit: number }>(
    `SELECT account_id AS accountId, total(debit) AS debit, total(credit) AS credit
     FROM ${LEDGER_SUMS} WHERE ${sql} GROUP BY account_id`,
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
