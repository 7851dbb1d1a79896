/*
 * Lists journal entries with search, status, month and period filters, CSV export and actions on
 * each row. Rows come from the shared journalEntries source, and the chosen month lives in a
 * signal outside the component, so it has to be reset when the screen is left. Viewing and editing
 * load their dialogs on demand, while deleting asks first and then sends the request. Entries that
 * carry a referenceId can only be viewed here, because they are changed through their document.
 */
import { useEffect } from 'preact/hooks';
import { calendarDay } from '#contract/calendar-day.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { lang } from '#core/language.ts';
import { formatDecimal } from '#core/money.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { isNetworkFailure } from '#core/requests/request.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { MonthField } from '#ui/form/date-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { CsvButton } from '../import-export/list-csv.tsx';
import { listPeriod } from '../timeframe/list-period.tsx';
import { activeRange } from '../timeframe/timeframe.ts';
import { entriesLike, journalEntries, journalMonth, latestEntries, removeJournalEntry } from './journal-requests.ts';
import { accountsOn, entryBadge, entryStatuses } from './journal-rules.ts';

/**
 * The dialog module is loaded at the first click. If forDialog yields nothing, the optional call
 * does nothing, and void discards the dialog's own result.
 */
const view = async (entry: JournalEntry) =>
  void (await forDialog(import('./journal-detail.tsx')))?.viewJournalEntry(entry);
const edit = async (entry: JournalEntry) =>
  void (await forDialog(import('./journal-dialog.tsx')))?.editJournalEntry(entry);

function deleteJournalEntry(entry: JournalEntry) {
  // Takes the first that is not empty, so the question always names the entry somehow, in the last
  // resort by its id.
  const name = entry.journalEntryNumber || entry.narration || entry.journalEntryId;
  return runRequest({
    confirm: {
      message: lang(
        `Delete journal entry "${name}"? This cannot be undone.`,
        `Futa ingizo la jarida "${name}"? Hili haliwezi kutenduliwa.`,
      ),
      danger: true,
    },
    request: () => removeJournalEntry(entry),
    success: lang('Journal entry deleted.', 'Ingizo la jarida limefutwa.'),
    failure: {
      opening: lang('Failed to delete: ', 'Imeshindwa kufuta: '),
      fallback: lang('unknown error', 'hitilafu isiyojulikana'),
      unreachable: lang('Network error deleting entry.', 'Hitilafu ya mtandao wakati wa kufuta ingizo.'),
    },
  });
}

function rowActions(entry: JournalEntry): Action[] {
  const open = { label: WORDS.view(), run: () => view(entry) };
  // The disabled item stands in for Edit and Delete and gives the reason as its hint. Its run does
  // nothing and is there only to fulfil the Action type.
  if (entry.referenceId) {
    const hint = lang(
      'Posted by a document — edit or void the document instead',
      'Limeingizwa na hati — hariri au batilisha hati yenyewe',
    );
    return [open, { label: lang('From document', 'Kutoka hati'), hint, disabled: true, run: () => undefined }];
  }
  // Reached only by entries without a referenceId, which are the ones that may be edited or
  // deleted directly.
  return [
    open,
    { label: WORDS.edit(), run: () => edit(entry) },
    { label: WORDS.delete(), danger: true, run: () => deleteJournalEntry(entry) },
  ];
}

/**
 * Called on each render, so that the headers follow the language. The table and the CSV file both
 * use it, so a column added here appears in both.
 */
const columns = (): Column<JournalEntry>[] => [
  dateColumn(WORDS.date(), (entry) => entry.postedAt, { sortKey: 'postedAt' }),
  textColumn(lang('Ref #', 'Kumb. #'), (entry) => entry.journalEntryNumber, {
    sortKey: 'journalEntryNumber',
    strong: true,
    nowrap: true,
    phone: 'title',
  }),
  textColumn(WORDS.description(), (entry) => entry.narration),
  textColumn(lang('Account Dr', 'Akaunti Dr'), (entry) => accountsOn(entry, 'debitAmount')),
  textColumn(lang('Account Cr', 'Akaunti Cr'), (entry) => accountsOn(entry, 'creditAmount')),
  numberColumn(lang('Debit', 'Debiti'), (entry) => entry.totalDebit, { format: formatDecimal }),
  numberColumn(lang('Credit', 'Krediti'), (entry) => entry.totalCredit, { format: formatDecimal }),
  badgeColumn(WORDS.status(), entryBadge),
];

/**
 * The period filter goes by the posting date, the same field as the month filter.
 */
const entryPeriod = listPeriod<JournalEntry>(({ postedAt }) => postedAt);

/**
 * Account names are searchable both as stored and as shown, so an entry is found by either
 * wording. The names and codes of all its lines count, not just the first.
 */
const searchText = ({ journalEntryNumber, narration, lines }: JournalEntry) => [
  journalEntryNumber,
  narration,
  ...lines.flatMap((line) => [line.accountName, shownAccountName(line.accountName), line.accountCode]),
];

export function View() {
  const month = journalMonth;
  // The effect does nothing on mounting and returns a cleanup. Without it the month would still
  // narrow the list when the screen is opened again.
  useEffect(() => () => void (month.value = ''), []);
  const { current } = journalEntries;
  // Reading the signal's value here makes the view render again when loading ends or fails, which
  // the CSV button and the failure text depend on.
  const state = current.state.value;
  const title = lang('Journal Entries', 'Maingizo ya Jarida');
  // Used both for an empty list and for a search without a match.
  const noEntries = lang(
    'No journal entries match the current filters.',
    'Hakuna maingizo ya jarida yanayolingana na vichujio.',
  );

  // The month filter compares prefixes: '2024-03' lets '2024-03-15' through, and an empty month
  // lets every entry through. The filterKey joins the month with both ends of the active period,
  // so it changes whenever one of them does and must take in any further outside filter. For the
  // CSV file, a source state with 'show' gets its rows from entriesLike, based on what was last
  // answered. Otherwise the list's own rows are exported, and the button stays disabled until
  // loading is done.
  return (
    <Screen
      id="tab-journals"
      title={title}
      mainAction={{ label: lang('New Entry', 'Ingizo Jipya'), run: () => runPageAction('openNewJournalEntryModal') }}
    >
      <RecordList
        label={title}
        source={journalEntries}
        firstRows={latestEntries}
        rowKey={(entry) => entry.journalEntryId}
        columns={columns()}
        search={lang('Search by ref #, description, account…', 'Tafuta kwa kumb. #, maelezo, akaunti…')}
        searchId="jeSearchFilter"
        searchText={searchText}
        filters={[
          {
            ...statusFilter(entryStatuses.options()),
            id: 'jeStatusFilter',
            name: 'status',
            // Lower-cased so that the capitals in a stored status make no difference to the
            // filter.
            value: (entry) => entry.status.toLowerCase(),
          },
        ]}
        controls={
          <MonthField id="jeMonthFilter" aria-label={lang('Filter by month', 'Chuja kwa mwezi')} field={month} />
        }
        filter={(entry) => calendarDay(entry.postedAt).startsWith(month.value)}
        period={entryPeriod}
        isNarrowed={Boolean(month.value)}
        filterKey={[month.value, activeRange.value?.start, activeRange.value?.end].join()}
        actions={(rows) => (
          <CsvButton
            title={title}
            fileName="journal-entries"
            columns={columns()}
            rows={'show' in current ? () => entriesLike(current.answered) : rows}
            disabled={state.status !== 'loaded'}
          />
        )}
        onRowClick={view}
        rowActions={rowActions}
        rowKind={(entry) => entry.status === 'voided' && 'muted'}
        empty={noEntries}
        noMatch={noEntries}
        failed={
          state.status === 'failed' && isNetworkFailure(state.failure)
            ? lang(
                'Network error loading journal entries.',
                'Hitilafu ya mtandao wakati wa kupakia maingizo ya jarida.',
              )
            : lang('Could not load journal entries.', 'Imeshindwa kupakia maingizo ya jarida.')
        }
      />
    </Screen>
  );
}
