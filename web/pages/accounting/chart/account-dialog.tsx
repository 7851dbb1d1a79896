/*
 * Opens the form that adds an account to the chart and resolves to the created account, which lets
 * a picker select it at once. The chart is loaded first, because the proposed code is worked out
 * from the codes already in it. `proposal` supplies the sub-type and code together, both for the
 * first values and after a change of type or sub-type.
 */
import type { Account, AccountCategory } from '#contract/ledger/account.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { accountingData } from '../accounting-api.ts';
import { chartAccounts } from '../cash-accounts/cash-accounts.ts';
import { categoryOptions, getNextCodeInRange, subTypeOptions } from './account-codes.ts';

/** What a picker asks of the account that it creates. */
export interface AccountWish {
  scope?: AccountCategory | 'cash';
  /** The first code of the sub-type to start with. */
  base?: number;
  name?: string;
}

/**
 * Falls back to the scope's first sub-type when none is wanted or found. With scope `cash` and
 * base 1100 the bank option wins, as it stands before mobile money; if 1100 is the highest code in
 * that hundred, the code becomes 1110.
 */
function proposal(scope: AccountCategory | 'cash', isWanted: (option: { value: string; base: number }) => boolean) {
  const options = subTypeOptions(scope);
  const { value = '', base = 0 } = options.find(isWanted) ?? options[0] ?? {};
  return { subType: value, accountCode: getNextCodeInRange(base, chartAccounts.data ?? []) };
}

export async function openNewAccountModal({ scope, base, name = '' }: AccountWish = {}): Promise<Account | undefined> {
  // Without the chart, `proposal` would count no code as taken and could offer one already in use.
  if (!(await forDialog(chartAccounts.load()))) return undefined;
  const category = !scope || scope === 'cash' ? 'asset' : scope;

  return openFormDialog({
    title: lang('Add Account', 'Ongeza Akaunti'),
    initial: { name, category, description: '', ...proposal(scope ?? category, (option) => option.base === base) },
    // The sub-type is left out of the request: it has done its work by choosing the code.
    async submit({ subType: _chosen, description, ...account }) {
      const result = await accountingData.call('POST /accounting/accounts', {
        body: {
          ...account,
          normalBalance: account.category === 'asset' || account.category === 'expense' ? 'debit' : 'credit',
          description: description.trim() || null,
          createdByUserId: actingUserId(),
        },
      });
      // The reply may be the account itself or an object that wraps it; callers get the bare
      // account in both cases.
      return mapResult(result, (reply) => ('account' in reply ? reply.account : reply));
    },
    success: lang('Account added.', 'Akaunti imeongezwa.'),
    failure: lang('Could not add the account.', 'Imeshindwa kuongeza akaunti.'),
    // Changing either select proposes a new code, replacing one typed by hand. Sub-types are
    // compared by value because bank and mobile money share base 1100.
    body: ({ fields, values, set }) => (
      <>
        <TextField label={lang('Account Name', 'Jina la Akaunti')} field={fields.name} required wide autoFocus />
        <SelectField<AccountCategory>
          id="acct_type"
          label={WORDS.type()}
          field={fields.category}
          options={categoryOptions()}
          disabled={scope !== undefined}
          onChange={(chosen) => set(proposal(chosen, () => true))}
        />
        <SelectField
          id="acct_subtype"
          label={lang('Sub-Type', 'Aina Ndogo')}
          field={fields.subType}
          options={subTypeOptions(scope ?? values.category)}
          onChange={(chosen) => set(proposal(values.category, ({ value }) => value === chosen))}
        />
        <TextField
          label={lang('Code', 'Namba')}
          field={fields.accountCode}
          inputMode="numeric"
          required
          hint={lang('The code decides where it stands in the reports.', 'Namba huamua mahali pake kwenye ripoti.')}
        />
        <TextAreaField label={WORDS.description()} field={fields.description} rows={2} />
      </>
    ),
  });
}
