/*
 * Builds the menu actions of a savings account, shared by the list and the account drawer. The
 * dialogs are imported when an action runs, and if forDialog yields nothing the action simply
 * ends.
 */
import type { SavingsAccount } from '#contract/microfinance/office/savings.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mfCan } from '../access.ts';

export function moneyActions(account: SavingsAccount): Action[] {
  // Deposits and withdrawals need an active account as well as the permission. Editing below needs
  // just the permission, so an account that is not active can still have its status changed.
  if (account.status !== 'active' || !mfCan('record_payment')) return [];
  const record = (type: 'deposit' | 'withdrawal') => async () =>
    void (await forDialog(import('./transaction-forms.tsx')))?.recordSavingsTransaction(account, type);
  return [
    { label: lang('Deposit', 'Weka amana'), run: record('deposit') },
    { label: lang('Withdraw', 'Toa'), run: record('withdrawal') },
  ];
}

export function editAction(account: SavingsAccount): Action | false {
  const run = async () => void (await forDialog(import('./account-forms.tsx')))?.editSavingsAccount(account);
  return mfCan('record_payment') && { label: WORDS.edit(), run };
}
