/*
 * Lists the filings still waiting to be filed, with a filter by status, a total of the amounts and
 * a button for a new one. It is the counterpart of the history screen: both split the shared
 * filings resource with isFiled, so each filing is in one of the two lists. Row clicks open the
 * detail, and row menus come from filingActions.
 */
import { dueDayOf, type Filing, filingIdOf, isFiled } from '#contract/filing-pro/filing.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { FILING_WORDS } from '../words.ts';
import { filingActions } from './filing-actions.ts';
import { addFiling, filingName, filings, filingStatuses, showFiling } from './filing-data.ts';

/**
 * Derived from the merged list, so filings marked overdue are included here unless isFiled says
 * otherwise.
 */
const active = partOf(filings, (all) => all.filter((filing) => !isFiled(filing)));

/**
 * Loads the whole shared resource, from which the active part is derived.
 */
export const load = () => filings.load();

export function View() {
  useFresh(filings, 1000);
  // The filter choices go through the same isFiled test as the rows, wrapped in an object with
  // just a status, so no choice is offered that could not match a row. Open is passed to
  // filingActions as an option here, which places it after the status changes.
  return (
    <Screen
      id="tab-filings"
      title={FILING_WORDS.activeFilings()}
      mainAction={{ label: FILING_WORDS.newFiling(), run: () => addFiling() }}
    >
      <RecordList<Filing>
        source={active}
        rowKey={filingIdOf}
        filters={[statusFilter(filingStatuses.options().filter(({ value }) => !isFiled({ status: value })))]}
        empty={lang('Nothing is waiting to be filed', 'Hakuna kinachosubiri kuwasilishwa')}
        columns={[
          textColumn(FILING_WORDS.filingType(), filingName, { strong: true, detail: (filing) => filing.description }),
          textColumn(FILING_WORDS.authority(), (filing) => filing.filingSystem, { phone: 'hidden' }),
          textColumn(WORDS.period(), (filing) => filing.period),
          dateColumn<Filing>(FILING_WORDS.dueDate(), dueDayOf, {
            // Gives the date the danger tone when the merged status is 'overdue', and false,
            // meaning no tone, for the others. The status decides this, not a comparison with
            // today.
            tone: (filing) => filing.status === 'overdue' && 'danger',
          }),
          amountColumn(WORDS.amount(), (filing) => filing.amount, { total: true }),
          badgeColumn(WORDS.status(), (filing) => filingStatuses.look(filing.status)),
        ]}
        onRowClick={showFiling}
        rowActions={(filing) => filingActions(filing, { open: () => showFiling(filing) })}
      />
    </Screen>
  );
}
