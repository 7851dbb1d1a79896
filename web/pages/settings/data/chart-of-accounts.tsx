/*
 * Lists the company's ledger accounts and lets a member add one or delete one that is not a system
 * account. The table reads from one list source, and the same option lists that fill the form's
 * selects also translate the stored codes in the table. Adding goes through a form dialog that
 * trims what was typed before it is posted. Deleting goes through a confirmed request for the row
 * that was clicked.
 */
import type { ListedAccount } from '#contract/ledger/account-requests.ts';
import type { Account, AccountCategory } from '#contract/ledger/account.ts';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';

/**
 * Made once for the module, so every mount of the screen uses the same list source.
 */
const accounts = companyData.list('GET /accounting/accounts', 'accounts');

/**
 * A function and not a constant, so lang is asked at each use. Labels fixed when the module loads
 * would not follow a later change of language.
 */
const categories = (): Option<AccountCategory>[] => [
  { value: 'asset', label: lang('Asset', 'Mali') },
  { value: 'liability', label: lang('Liability', 'Deni') },
  { value: 'equity', label: lang('Equity', 'Mtaji') },
  { value: 'revenue', label: lang('Revenue', 'Mapato') },
  { value: 'expense', label: lang('Expense', 'Matumizi') },
];

/**
 * Built at each call for the same reason as the categories.
 */
const sides = (): Option<Account['normalBalance']>[] => [
  { value: 'debit', label: lang('Debit', 'Debiti') },
  { value: 'credit', label: lang('Credit', 'Krediti') },
];

/**
 * A code without an option is shown as it stands, so "asset" gives "Asset" but an unlisted "bank"
 * stays "bank". A missing value gives undefined.
 */
const labelOf = (options: Option[], value?: string) => options.find((option) => option.value === value)?.label ?? value;

/**
 * The description is a plain string here because a text area holds one; it becomes null only on
 * submit.
 */
type NewAccount = Pick<Account, 'accountCode' | 'name' | 'category' | 'normalBalance'> & { description: string };

/**
 * The starting category and balance must agree, as asset and debit do, because the balance is
 * otherwise set only when the category changes.
 */
function addAccount() {
  return openFormDialog<NewAccount, unknown>({
    id: 'coa-modal',
    title: lang('Add Account', 'Ongeza Akaunti'),
    initial: { accountCode: '', name: '', category: 'asset', normalBalance: 'debit', description: '' },
    // Gives false when both texts are filled, and the message otherwise. A code of two spaces
    // trims to an empty string, so it counts as missing.
    validate: ({ accountCode, name }) =>
      !(accountCode.trim() && name.trim()) &&
      lang('Account code and name are required.', 'Namba na jina la akaunti vinahitajika.'),
    // The account is spread first so that the trimmed texts replace the typed ones. A blank
    // description is sent as null rather than as an empty string.
    submit: (account) =>
      companyData.call('POST /accounting/accounts', {
        body: {
          ...account,
          accountCode: account.accountCode.trim(),
          name: account.name.trim(),
          description: account.description.trim() || null,
          createdByUserId: actingUserId(),
        },
      }),
    submitLabel: lang('Add Account', 'Ongeza Akaunti'),
    // The second argument holds the form values as typed, so they are trimmed again to match what
    // was sent.
    success(_account, { accountCode, name }) {
      const title = `${accountCode.trim()} — ${name.trim()}`;
      return lang(`Account "${title}" created.`, `Akaunti "${title}" imeundwa.`);
    },
    failure: lang('Failed to create account.', 'Imeshindwa kuunda akaunti.'),
    // Choosing a category also sets the normal balance: asset and expense give debit, the other
    // three give credit. The member can still change the balance afterwards, but choosing another
    // category overwrites that choice.
    body: ({ fields, set }) => (
      <>
        <TextField id="coa-code" field={fields.accountCode} required label={lang('Code', 'Namba')} />
        <TextField id="coa-name" field={fields.name} required label={WORDS.name()} />
        <SelectField
          id="coa-cat"
          field={fields.category}
          label={WORDS.category()}
          options={categories()}
          onChange={(category) =>
            set({ normalBalance: category === 'asset' || category === 'expense' ? 'debit' : 'credit' })
          }
        />
        <SelectField
          id="coa-bal"
          field={fields.normalBalance}
          label={lang('Normal balance', 'Upande wa salio')}
          options={sides()}
        />
        <TextAreaField id="coa-desc" rows={2} field={fields.description} label={WORDS.description()} />
      </>
    ),
  });
}

/**
 * The request sits in a function, so runRequest can ask for confirmation before anything is sent.
 */
function deleteAccount(account: ListedAccount) {
  return runRequest({
    confirm: lang('Delete this account?', 'Futa akaunti hii?'),
    // The row can be passed whole because it has an accountId, the name that the path asks for.
    request: () => serverData.call('DELETE /accounting/accounts/:accountId', { params: account }),
    success: lang('Account deleted.', 'Akaunti imefutwa.'),
    failure: lang('Cannot delete account.', 'Akaunti haiwezi kufutwa.'),
  });
}

/**
 * System accounts get a badge and no delete action; other accounts get the action and no badge.
 * The category column falls back to accountType when a row has no category, and labelOf then
 * translates either one.
 */
export function View() {
  return (
    <Screen
      title={lang('Chart of Accounts', 'Orodha ya Akaunti')}
      mainAction={{ label: lang('Add Account', 'Ongeza Akaunti'), run: () => void addAccount() }}
    >
      <RecordList<ListedAccount>
        source={accounts}
        rowKey={(account) => account.accountId}
        empty={lang(
          'No accounts configured yet. Click "+ Add Account" to set up your chart of accounts.',
          'Bado hakuna akaunti. Bofya "+ Ongeza Akaunti" kuanza orodha yako ya akaunti.',
        )}
        columns={[
          textColumn(lang('Code', 'Namba'), (account) => account.accountCode, { strong: true }),
          textColumn(WORDS.name(), (account) => shownAccountName(account.name), { phone: 'title' }),
          textColumn(lang('Normal balance', 'Upande wa salio'), (account) => labelOf(sides(), account.normalBalance)),
          textColumn(WORDS.category(), (account) => labelOf(categories(), account.category ?? account.accountType)),
          badgeColumn(lang('Kind', 'Aina'), (account) =>
            account.isSystem ? { label: lang('System', 'Mfumo') } : null,
          ),
        ]}
        rowActions={(account) => [
          !account.isSystem && { label: WORDS.delete(), danger: true, run: () => deleteAccount(account) },
        ]}
      />
    </Screen>
  );
}
