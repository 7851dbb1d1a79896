/*
 * Lists the filings that have been filed, with the latest filing date first, and lets the user
 * export them. The rows are a filtered and sorted view of the shared filings resource, so a filing
 * moves in or out of this list as its status changes there. Its actions and detail drawer are the
 * same as on the list of active filings.
 */
import { Download } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { type Filing, filingIdOf, financialStartYear, isFiled } from '#contract/filing-pro/filing.ts';
import { inOrder } from '#contract/in-order.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { FILING_WORDS } from '../words.ts';
import { filingActions } from './filing-actions.ts';
import { filingName, filings, filingStatuses, showFiling } from './filing-data.ts';
import { exportHistory } from './filing-exports.ts';

/**
 * The arguments to inOrder are swapped to get descending dates: a filing from 2025-06-02 comes
 * before one from 2025-05-20. Filtering has already made a new array, and toSorted makes another,
 * so the shared list keeps its own order.
 */
const filed = partOf(filings, (all) =>
  all.filter(isFiled).toSorted((first, second) => inOrder(second.filedOn, first.filedOn)),
);

export function View() {
  useFresh(filings);
  // The start year is that of the financial year containing today, so a start of 2025 is shown as
  // 'FY 2025/2026'.
  const start = financialStartYear(today());
  const year = `FY ${start}/${start + 1}`;
  // Open is put first in the row menu by hand, so filingActions is called without its open option;
  // passing it as well would show the entry twice. The export action receives the rows from
  // RecordList and passes them on as they are.
  return (
    <Screen id="tab-history" title={lang(`Filing History — ${year}`, `Historia ya Mawasilisho — ${year}`)}>
      <RecordList<Filing>
        source={filed}
        rowKey={filingIdOf}
        empty={lang('Nothing has been filed yet', 'Bado hakuna kilichowasilishwa')}
        moreActions={(rows) => [{ label: WORDS.export(), icon: Download, run: () => exportHistory(rows) }]}
        columns={[
          textColumn(FILING_WORDS.filingType(), filingName, { strong: true, detail: (filing) => filing.description }),
          textColumn(WORDS.period(), (filing) => filing.period),
          dateColumn(FILING_WORDS.filedOn(), (filing) => filing.filedOn),
          amountColumn(WORDS.amount(), (filing) => filing.amount, { total: true }),
          textColumn(FILING_WORDS.filedBy(), (filing) => filing.filedByName, { phone: 'hidden' }),
          textColumn(WORDS.reference(), (filing) => filing.reference, { phone: 'hidden' }),
          badgeColumn(WORDS.status(), (filing) => filingStatuses.look(filing.status)),
        ]}
        onRowClick={showFiling}
        rowActions={(filing) => [{ label: WORDS.open(), run: () => showFiling(filing) }, ...filingActions(filing)]}
      />
    </Screen>
  );
}
