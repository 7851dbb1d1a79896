/*
 * Lets a form field pick an account from the chart, or create one without leaving the form.
 * `AccountField` turns the loaded chart into sorted, searchable options, and `accountCreator`
 * links a picker's typed name to the dialog and turns the new account into an option. `holds`
 * decides whether ids or codes are stored, and must be the same for listed and created accounts.
 */
import { inOrder } from '#contract/in-order.ts';
import type { Account } from '#contract/ledger/account.ts';
import { EVERYDAY_WORDS } from '#contract/ledger/everyday-words.ts';
import { lang } from '#core/language.ts';
import { accountNames, shownAccountName } from '#features/financial-data/account-name.ts';
import type { Field } from '#ui/form/field.ts';
import type { PickerProps } from '#ui/form/options/combobox.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { chartAccounts, chartFailure } from '../cash-accounts/cash-accounts.ts';
import { categoryLabel } from './account-codes.ts';
import type { AccountWish } from './account-dialog.tsx';

/**
 * An expense account without a name to show gets the word for its category, so the label doesn't
 * end at the dash.
 */
export const accountLabel = ({ accountCode, name, category }: Account) =>
  `${accountCode} — ${shownAccountName(name) || (category === 'expense' ? lang('Expense', 'Matumizi') : '')}`;

/** A picker's `create`: adds the typed name to the chart, and answers it as the picker's option. */
export function accountCreator(wish: AccountWish, valueOf: (account: Account) => string) {
  return async (name: string): Promise<Option | undefined> => {
    const { openNewAccountModal } = await import('./account-dialog.tsx');
    // The typed name comes last, so it wins over one in `wish`.
    const account = await openNewAccountModal({ ...wish, name });
    // When the dialog gives no account, undefined passes through and there is no option to choose.
    return account && { value: valueOf(account), label: accountLabel(account) };
  };
}

interface AccountFieldProps extends Omit<PickerProps<Option>, 'options'>, Omit<AccountWish, 'name'> {
  field: Field<string>;
  /** What the field holds of the chosen account. */
  holds: 'accountId' | 'accountCode';
  /** Which accounts are offered: by default those in use, of the scope's category. */
  offers?: (account: Account) => boolean;
  clearable?: boolean;
}

/** Searches the chart, or adds to it. A stored account stays on offer when it no longer would be. */
export function AccountField({ holds, scope, base, offers, ...props }: AccountFieldProps) {
  const chosen = props.field.value;
  const isOffered =
    offers ?? ((account: Account) => account.status !== 'inactive' && (!scope || account.category === scope));
  // The chosen account passes the filter even if inactive or outside the scope; otherwise an old
  // record would open with its account missing from the options.
  const options: Option[] = (chartAccounts.data ?? [])
    .filter((account) => account[holds] === chosen || isOffered(account))
    .toSorted((first, second) => inOrder(first.accountCode, second.accountCode))
    .map((account) => ({
      value: account[holds],
      label: accountLabel(account),
      also: [account.accountCode, ...accountNames(account.name)],
      keywords: `${account.name} ${EVERYDAY_WORDS[account.name] ?? ''}`,
      group: scope ? undefined : categoryLabel(account.category),
    }));
  // A code can still be shown when the chart lacks it or hasn't loaded: 1010 becomes "1010 —
  // posted account". An id would mean nothing to the reader, so it gets no such option.
  const isUnlisted = chosen !== '' && holds === 'accountCode' && !options.some(({ value }) => value === chosen);

  return (
    <SearchSelectField
      placeholder={lang('Search account…', 'Tafuta akaunti…')}
      limit={60}
      error={chartFailure()}
      madeFrom={chartAccounts}
      create={accountCreator({ scope, base }, (account) => account[holds])}
      {...props}
      options={
        isUnlisted
          ? [...options, { value: chosen, label: `${chosen} — ${lang('posted account', 'akaunti iliyotumika')}` }]
          : options
      }
    />
  );
}
