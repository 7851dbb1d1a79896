import { calendarDay, lastSixMonths, today } from '#contract/calendar-day.ts';
import { filterByRange } from '#contract/ledger/account-bands.ts';
import type { ServedEntry } from '#contract/ledger/ledger-requests.ts';
import { isVatAccount } from '#contract/ledger/vat-account.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { createResource } from '#core/requests/resource.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { fmtCurrency } from '#features/financial-data/figure-formats.ts';
import { computeKPIs } from '#features/financial-data/financial-kpis.ts';
import { type AccountingSnapshot, loadData, snapshotResult } from '#features/financial-data/snapshot.ts';
import { filingData } from '../filings/filing-data.ts';

const FIRST_TAX_CODE = 2100;
const LAST_TAX_CODE = 2199;

export const books = createResource(async () => snapshotResult(await loadData()));
export const journal = filingData.list('GET /accounting/journal-entries', 'entries?');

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

function taxMovement({ lines = [] }: ServedEntry): number {
  return sumBy(lines, ({ accountCode = '', accountName = '', creditAmount, debitAmount }) => {
    const code = Number(accountCode.replaceAll(/\D/gu, ''));
    const isTax = (code >= FIRST_TAX_CODE && code <= LAST_TAX_CODE) || isInputVat({ accountCode, accountName });
    return isTax ? toAmount(creditAmount) - toAmount(debitAmount) : 0;
  });
}

/** The running tax balance at each of the last six month ends. */
export function taxBalances(entries: readonly ServedEntry[]): number[] {
  const moves = entries.map((entry) => ({
    month: calendarDay(entry.postedAt ?? entry.createdAt).slice(0, 7),
    amount: taxMovement(entry),
  }));
  return lastSixMonths(today()).map((end) =>
    Math.abs(sumBy(moves, ({ month, amount }) => (month && month <= end.slice(0, 7) ? amount : 0))),
  );
}
