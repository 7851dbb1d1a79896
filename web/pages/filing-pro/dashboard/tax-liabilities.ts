/*
 * Derives what the company owes in tax from its ledger. The current total and its breakdown come
 * from one accounting snapshot, while the history behind the figure is built from separate trial
 * balances, one for each month end. Both paths turn ledger amounts into credit-positive "owed"
 * values before taxesOwed sees them.
 */
import { endOfMonth, lastSixMonths, today } from '#contract/calendar-day.ts';
import { isTaxAccount } from '#contract/ledger/account-bands.ts';
import { ALL_TIME } from '#contract/ledger/report-period.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { isInputVat, taxesOwed } from '#contract/ledger/vat-account.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { fmtCurrency } from '#features/financial-data/figure-formats.ts';
import { computeKPIs } from '#features/financial-data/financial-kpis.ts';
import { type AccountingSnapshot, loadData, snapshotResult } from '#features/financial-data/snapshot.ts';
import { fetchTrialBalance, readEveryBranch } from '#features/financial-data/statement-requests.ts';

readEveryBranch();

export const books = createResource(async () => snapshotResult(await loadData()));

export const taxOwed = (snapshot: AccountingSnapshot) => fmtCurrency(computeKPIs(snapshot).taxLiabilities);

export function taxBreakdown({ accounts }: AccountingSnapshot): string {
  const taxAccounts = accounts.filter(isTaxAccount);
  // Input VAT is looked up apart from the tax accounts because it lowers the debt, and is listed
  // below with a minus sign.
  const inputVat = accounts.find(({ accountCode, name }) => isInputVat({ accountCode, accountName: name }));
  if (taxAccounts.length === 0 && !inputVat) {
    return lang(
      'No tax accounts found. Add accounts 2100-2199 in Accounting.',
      'Hakuna akaunti za kodi. Ongeza akaunti 2100-2199 kwenye Uhasibu.',
    );
  }
  const partOf = (name: string, amount: string) => `${shownAccountName(name) || lang('Tax', 'Kodi')}: ${amount}`;
  // Balances here are debit-positive, so the sign is flipped: a balance of -5000 on a tax account
  // means 5000 owed.
  const { deducted } = taxesOwed(
    accounts.map(({ accountCode, name, balance }) => ({ accountCode, accountName: name, owed: -balance })),
  );
  // Accounts at zero are left out. If that empties the list, the text below says nothing is
  // recorded, which differs from having no tax accounts at all.
  const parts = [
    ...taxAccounts
      .filter(({ balance }) => balance !== 0)
      .map(({ name, balance }) => partOf(name, fmtCurrency(Math.abs(balance)))),
    ...(inputVat && deducted !== 0 ? [partOf(inputVat.name, `−${fmtCurrency(deducted)}`)] : []),
  ];
  return parts.join(' | ') || lang('No tax liabilities recorded', 'Hakuna madeni ya kodi yaliyorekodiwa');
}

const taxOn = ({ rows }: TrialBalance): number =>
  taxesOwed(rows.map((row) => ({ ...row, owed: row.totalCredit - row.totalDebit }))).total;

/** The running tax balance at each of the last six month ends. It only decorates a figure, so it comes last. */
export const taxBalances = follow(
  createResource(async () => {
    await afterFirstReads();
    const ends = lastSixMonths(today()).map(endOfMonth);
    // Every read starts at the beginning of all time, so each value is a balance to date and not
    // one month's movement. Promise.all keeps the order of the month ends, which the series relies
    // on.
    const read = await Promise.all(ends.map((end) => fetchTrialBalance({ start: ALL_TIME.start, end })));
    const balances: number[] = [];
    for (const month of read) {
      // One failed month fails the whole series, since a gap would shift the later points.
      if (!month.ok) return month;
      balances.push(taxOn(month.data));
    }
    return succeed(balances);
  }),
  '/accounting',
);
