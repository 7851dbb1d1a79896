/*
 * Holds the chart of accounts for the page and puts names to the ways of paying. A stored source
 * is either a plain method or a ledger account. It is normalised first, and a ledger account is
 * then named by what it holds or from the chart. Until the chart has loaded, lists are empty and
 * names fall back to the code.
 */
import { holderOn } from '#contract/accounting/holding-accounts.ts';
import { isLedgerSource, normalisePaymentSource, sourceAccountCode } from '#contract/accounting/payment-source.ts';
import type { Account } from '#contract/ledger/account.ts';
import { isCashAccount } from '#contract/ledger/cash-account-rules.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { fetchAccounts } from '#features/financial-data/statement-requests.ts';
import { booksResource } from '../accounting-api.ts';

/** Money received, or money paid. */
export type Direction = 'in' | 'out';

/** The chart of accounts, for every account picker of the page. */
export const chartAccounts = booksResource(() => fetchAccounts());

/**
 * False while the chart is loading or loaded, so the result can be used directly as a condition.
 */
export function chartFailure(): string | false {
  const state = chartAccounts.state.value;
  return (
    state.status === 'failed' &&
    failureText(state.failure, lang('Could not load the accounts.', 'Imeshindwa kupakia akaunti.'))
  );
}

export function getCashLedgerAccounts(): Account[] {
  // Ordered by account code. The filter makes a new array, so the shared chart is not touched.
  return (chartAccounts.data ?? [])
    .filter(isCashAccount)
    .toSorted((first, second) => (first.accountCode < second.accountCode ? -1 : 1));
}

/**
 * A function and not a constant, so the labels follow the language in use at each call.
 */
export function paymentMethods() {
  return [
    { value: 'cash', label: lang('Cash on Hand', 'Fedha Taslimu') },
    { value: 'mobile_money', label: lang('Mobile Money', 'Pesa kwa Simu') },
    { value: 'bank_transfer', label: lang('Bank Account', 'Akaunti ya Benki') },
    { value: 'card', label: lang('Card', 'Kadi') },
  ];
}

/** The name alone, since one list holds both methods and ledger accounts. `withCode` is for choosing among accounts. */
export function paymentMethodLabel(stored: string | undefined, { withCode = false } = {}): string {
  const source = normalisePaymentSource(stored ?? '');
  // An unknown method is shown as it was stored, and a missing one as empty text.
  if (!isLedgerSource(source)) return paymentMethods().find(({ value }) => value === source)?.label ?? stored ?? '';
  const code = sourceAccountCode(source);
  // Asked before the chart, since money held for someone is named by its kind and not by its
  // account.
  const holder = holderOn(code);
  if (holder === 'customer_advance') return lang('Deposit held', 'Amana iliyoshikiliwa');
  if (holder) return lang('Credit', 'Krediti');
  const account = chartAccounts.data?.find(({ accountCode }) => accountCode === code);
  if (!account) return lang(`Account ${code}`, `Akaunti ${code}`);
  // With the code, an account 1010 named Till reads "1010 — Till".
  return (withCode ? `${code} — ` : '') + shownAccountName(account.name);
}
