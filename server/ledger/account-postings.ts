import { isCashAccount } from '#contract/ledger/account-bands.ts';
import type { Account } from '#contract/ledger/account.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { isVatAccount, type PostedVat } from '#contract/ledger/vat-account.ts';
import { fromMinorUnits } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { selectPlaces } from '#server/platform/store/database.ts';
import { accounts } from './accounts.ts';
import { entryConditions, type LedgerScope } from './journal-tables.ts';
import { linesAt } from './journal.ts';
import './ledger-sums.ts';

const POSTED = { status: 'posted' };

/** Sums that look like entries: one for each account, with its number of lines. */
export function entriesByAccount(context: TenantContext, scope: LedgerScope): JournalEntry[] {
  const { sql, values } = entryConditions(context, scope);
  const sums = context.db.all<{ accountId: string; debit: number; credit: number; count: number }>(
    `SELECT account_id AS accountId, total(debit) AS debit, total(credit) AS credit, sum(postings) AS count
     FROM (SELECT * FROM ledger_sums WHERE postings > 0) AS entry WHERE ${sql} GROUP BY account_id`,
    ...values,
  );
  const chart = new Map(accounts.list(context).map((account) => [account.accountId, account]));
  return sums.map(({ accountId, debit, credit, count }, place) => {
    const { accountCode = '', name: accountName = '' } = chart.get(accountId) ?? {};
    const [debitAmount, creditAmount] = [fromMinorUnits(debit), fromMinorUnits(credit)];
    return {
      journalEntryId: `sum-${place}`,
      journalEntryNumber: '',
      postedAt: '',
      narration: '',
      status: 'posted',
      branchId: '',
      projectId: null,
      referenceType: null,
      referenceId: null,
      totalDebit: debitAmount,
      totalCredit: creditAmount,
      lines: [{ accountId, accountCode, accountName, description: '', debitAmount, creditAmount }],
      summedCount: count,
    };
  });
}

/** What was posted to an account, oldest first: each line with its entry, and what the lines before them come to. */
export function postingsOf(
  context: TenantContext,
  scope: LedgerScope,
  { accountId, limit, offset }: { accountId: string; limit: number; offset: number },
): { entries: JournalEntry[]; broughtForward: number } {
  const { sql, values } = entryConditions(context, { ...scope, ...POSTED });
  const first = (columns: string) => `SELECT ${columns} FROM journal_entries AS entry
    JOIN journal_lines AS line ON line.entry_id = entry.id AND line.account_id = ?
    WHERE ${sql} ORDER BY entry.day, entry.rowid, line.rowid LIMIT ?`;
  const before = context.db.first<{ amount: number }>(
    `SELECT total(amount) AS amount FROM (${first('line.amount')})`,
    accountId,
    ...values,
    offset,
  );
  const places = selectPlaces(
    context.db,
    `${first('line.rowid AS place')} OFFSET ?`,
    accountId,
    ...values,
    limit,
    offset,
  );
  return { entries: linesAt(context, places), broughtForward: fromMinorUnits(before?.amount ?? 0) };
}

const idsOf = (some: Account[]) => JSON.stringify(some.map(({ accountId }) => accountId));

const IN = 'IN (SELECT value FROM json_each(?))';

/** What `postedVat` says of the scope's entries. */
export function vatIn(context: TenantContext, scope: LedgerScope): PostedVat {
  const chart = accounts.list(context);
  const ofVat = chart.filter(({ accountCode, name }) => isVatAccount({ accountCode, accountName: name }));
  const [vat, vatOrCash] = [idsOf(ofVat), idsOf([...ofVat, ...chart.filter(isCashAccount)])];
  const inputVat = idsOf(ofVat.filter(({ accountCode }) => accountCode.startsWith('1')));
  const kept = entryConditions(context, scope);
  const posted = entryConditions(context, { ...scope, ...POSTED });
  const sums = context.db.all<{ accountId: string; credited: number }>(
    `SELECT accountId, total(credited) AS credited FROM (
       SELECT account_id AS accountId, credit - debit AS credited FROM ledger_sums AS entry
       WHERE account_id ${IN} AND ${kept.sql}
       UNION ALL
       -- Less what settled the accounts with the tax authority.
       SELECT account_id, amount FROM journal_entries AS entry JOIN journal_lines AS line ON line.entry_id = entry.id
       WHERE account_id ${IN} AND ${posted.sql}
         AND NOT EXISTS (SELECT 1 FROM journal_lines WHERE entry_id = entry.id AND NOT account_id ${IN})
         AND EXISTS (SELECT 1 FROM journal_lines
           WHERE entry_id = entry.id AND account_id ${IN} AND NOT (amount > 0 AND account_id ${IN})))
     GROUP BY accountId`,
    vat,
    ...kept.values,
    vat,
    ...posted.values,
    vatOrCash,
    vat,
    inputVat,
  );
  const creditedOn = (side: string) =>
    sums
      .filter(({ accountId }) => chart.find((account) => account.accountId === accountId)?.accountCode.startsWith(side))
      .reduce((sum, { credited }) => sum + credited, 0);
  return { output: fromMinorUnits(creditedOn('2')), input: fromMinorUnits(-creditedOn('1')) };
}
