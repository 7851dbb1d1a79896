import { endOfMonth, lastSixMonths, today } from '#contract/calendar-day.ts';
import { filterByRange } from '#contract/ledger/account-bands.ts';
import { ALL_TIME } from '#contract/ledger/report-period.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { isVatAccount } from '#contract/ledger/vat-account.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { fmtCurrency } from '#features/financial-data/figure-formats.ts';
import { computeKPIs } from '#features/financial-data/financial-kpis.ts';
import { type AccountingSnapshot, loadData, snapshotResult } from '#features/financial-data/snapshot.ts';
import { fetchTrialBalance } from '#features/financial-data/statement-requests.ts';

const FIRST_TAX_CODE = 2100;
const LAST_TAX_CODE = 2199;

export const books = createResource(async () => snapshotResult(await loadData()));

export const taxOwed = (snapshot: AccountingSnapshot) => fmtCurrency(computeKPIs(snapshot).taxLiabilities);

/** VAT that was paid to suppliers comes off what is owed. */
const isInputVat = (account: { accountCode: string; accountName?: string }) =>
  account.accountCode.startsWith('1') && isVatAccount(account);

export function taxBreakdown({ accounts }: AccountingSnapshot): string {
  const inputVat = accounts.filter(({ accountCode, name }) => isInputVat({ accountCode, accountName: name }));
  const taxAccounts = [...filterByRange(accounts, FIRST_TAX_CODE, LAST_TAX_CODE), ...inputVat];
  if (taxAccounts.length === 0) {
    return lang(
      'No tax accounts found. Add accounts 2100-2199 in Accounting.',
      'Hakuna akaunti za kodi. Ongeza akaunti 2100-2199 kwenye Uhasibu.',
    );
  }
  const parts = taxAccounts
    .filter(({ balance }) => balance !== 0)
    .map(
      ({ name, balance }) =>
        `${shownAccountName(name) || lang('Tax', 'Kodi')}: ${inputVat.some((account) => account.name === name) ? '−' : ''}${fmtCurrency(Math.abs(balance))}`,
    );
  return parts.join(' | ') || lang('No tax liabilities recorded', 'Hakuna madeni ya kodi yaliyorekodiwa');
}

function taxOn({ rows }: TrialBalance): number {
  return sumBy(rows, (row) => {
    const code = Number(row.accountCode.replaceAll(/\D/gu, ''));
    const isTax = (code >= FIRST_TAX_CODE && code <= LAST_TAX_CODE) || isInputVat(row);
    return isTax ? row.totalCredit - row.totalDebit : 0;
  });
}

/** The running tax balance at each of the last six month ends. It only decorates a figure, so it comes last. */
export const taxBalances = follow(
  createResource(async () => {
    await afterFirstReads();
    const ends = lastSixMonths(today()).map(endOfMonth);
    const read = await Promise.all(ends.map((end) => fetchTrialBalance({ start: ALL_TIME.start, end })));
    const balances: number[] = [];
    for (const month of read) {
      if (!month.ok) return month;
      balances.push(Math.abs(taxOn(month.data)));
    }
    return succeed(balances);
  }),
  '/accounting',
);
