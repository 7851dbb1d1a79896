/*
 * Lists the savings accounts with a search, a filter by type and totals for the money columns.
 * Accounts come from the shared savingsAccounts resource, while client numbers are joined in from
 * clientsById. A click on a row and the Details action open the same drawer, and the money and
 * edit actions are the ones the drawer offers too.
 */
import type { SavingsAccount } from '#contract/microfinance/office/savings.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { savingsKinds } from '#features/microfinance/office-terms.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { savingsAccounts } from '../lending-data.ts';
import { clientName, clientNumbers, clientsById } from '../names.ts';
import { editAction, moneyActions } from './account-actions.ts';
import { SAVINGS_WORDS } from './savings-words.ts';

/**
 * Imports the drawer when it is first asked for. If forDialog yields nothing, no drawer opens and
 * the click has no further effect.
 */
const viewAccount = async ({ savingsAccountId }: SavingsAccount) =>
  (await forDialog(import('./account-view.tsx')))?.viewSavingsAccount(savingsAccountId);

export function View() {
  useFresh(savingsAccounts);
  // Reading the signal during the render ties the screen to it: when clients arrive after the
  // accounts, the screen is drawn again and their numbers appear under the names.
  const people = clientsById.value;
  return (
    <Screen
      title={lang('Savings Accounts', 'Akaunti za Akiba')}
      mainAction={
        mfCan('record_payment') && {
          label: lang('Open account', 'Fungua akaunti'),
          // Runs without an account, unlike the row actions, so it stands on the screen itself.
          // Without the permission mainAction is false.
          run: async () => void (await import('./account-forms.tsx')).openSavingsAccount(),
        }
      }
    >
      <RecordList<SavingsAccount>
        id="savings-cards"
        source={savingsAccounts}
        rowKey={({ savingsAccountId }) => savingsAccountId}
        searchText={(account) => [clientName(account), account.accountNumber, savingsKinds.label(account.accountType)]}
        filters={[
          {
            label: WORDS.type(),
            all: lang('All types', 'Aina zote'),
            options: savingsKinds.options(),
            // Returns the type itself and not its label, because the options come from the same
            // vocabulary and the wording changes with the language.
            value: (account) => account.accountType,
          },
        ]}
        columns={[
          textColumn<SavingsAccount>(lang('Client', 'Mteja'), clientName, {
            strong: true,
            // An account knows its client by id, so the client's numbers are looked up in the map
            // read above; an unknown client gives undefined there.
            detail: ({ clientId, accountNumber, accountType }) =>
              dotted(clientNumbers(people.get(clientId)), accountNumber, savingsKinds.label(accountType)),
          }),
          amountColumn(WORDS.balance(), (account) => account.currentBalance, { total: true, strong: true }),
          amountColumn(SAVINGS_WORDS.available(), (account) => account.availableBalance, { total: true }),
          amountColumn(SAVINGS_WORDS.deposits(), (account) => account.totalDeposits, { total: true }),
          badgeColumn(WORDS.status(), (account) => statusLook(account.status)),
        ]}
        onRowClick={viewAccount}
        rowActions={(account) => [
          ...moneyActions(account),
          { label: lang('Details', 'Maelezo'), run: () => viewAccount(account) },
          editAction(account),
        ]}
        empty={lang('No savings accounts yet.', 'Bado hakuna akaunti za akiba.')}
      />
    </Screen>
  );
}
