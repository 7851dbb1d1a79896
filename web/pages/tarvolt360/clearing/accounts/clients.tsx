/*
 * Lists what each client owes, above the ledger entries behind those balances. The upper table has
 * no records of its own: clearingClients folds jobs and ledger entries into one row per client
 * whenever the rows are asked for. The lower one shows the stored entries one by one.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { DerivedList } from '../../register/derived-list.tsx';
import { label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { rowsOf } from '../../register/records.ts';
import { RegisterList, statusColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { jobColumn } from '../clearing-data.ts';
import { clearingClients } from './account-rows.ts';

/**
 * Taken from what clearingClients returns, so a field renamed there fails to compile in the
 * columns here.
 */
type Account = ReturnType<typeof clearingClients>[number];

export function View() {
  // Rows are keyed by client name, so clearingClients must return each name once. The words for an
  // unassigned client are put in for display alone, and the key stays the empty name. Both source
  // types are named in `from` because the rows callback reads both, and a source added to the
  // callback belongs there too.
  return (
    <Screen
      title={lang('Client accounts', 'Akaunti za wateja')}
      mainAction={newAction('clientLedger', lang('Ledger entry', 'Ingizo la leja'))}
    >
      <DerivedList<Account>
        from={['clearing_job', 'client_ledger_entry']}
        rows={() => clearingClients(rowsOf('clearing_job'), rowsOf('client_ledger_entry'))}
        rowKey={(client) => client.name}
        search={lang('Search client…', 'Tafuta mteja…')}
        empty={lang(
          'No clients yet — clients link from CRM when you create clearing jobs.',
          'Bado hakuna wateja — huunganishwa kutoka CRM unapofungua kazi.',
        )}
        columns={[
          textColumn(TRADE.client(), (client) => client.name || lang('Unassigned client', 'Mteja asiyetajwa'), {
            strong: true,
          }),
          numberColumn(lang('Jobs', 'Kazi'), (client) => client.jobs),
          numberColumn(lang('Open', 'Wazi'), (client) => client.open),
          amountColumn(lang('Debits', 'Madai'), (client) => client.debits, { total: true, phone: 'hidden' }),
          amountColumn(lang('Disbursements', 'Malipo kwa niaba'), (client) => client.disbursements, {
            total: true,
            phone: 'hidden',
          }),
          amountColumn(WORDS.balance(), (client) => client.balance, { total: true, strong: true }),
        ]}
      />
      <RegisterList<'client_ledger_entry'>
        type="client_ledger_entry"
        needs={['clearing_job']}
        heading={lang('Client ledger', 'Leja ya wateja')}
        searchText={(entry) => entry.reference}
        emptyAction={false}
        empty={lang('No ledger entries yet.', 'Bado hakuna maingizo ya leja.')}
        columns={[
          dateColumn(WORDS.date(), (entry) => entry.entryDate),
          textColumn(TRADE.client(), (entry) => entry.clientName, {
            phone: 'title',
            // The reference has no column of its own. It appears as a detail of the client name,
            // and searchText offers it to the search.
            detail: (entry) => entry.reference,
          }),
          jobColumn(),
          textColumn(WORDS.type(), (entry) => label(entry.entryType)),
          amountColumn(lang('Debit', 'Deni'), (entry) => entry.debitAmount),
          amountColumn(lang('Credit', 'Malipo'), (entry) => entry.creditAmount),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
