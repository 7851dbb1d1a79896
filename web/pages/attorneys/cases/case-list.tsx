/*
 * Lists the firm's cases with a text search, a status filter and counting cards, and opens a case
 * when its row is clicked. The shared matters resource feeds both the table and two of the
 * figures. The search text and the chosen status live in two signals, through which the table, its
 * filter and the server search work on the same values.
 */
import { signal } from '@preact/signals';
import type { Matter } from '#contract/attorneys/matter.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { countOf, openCases, TODAY_FIGURES } from '../figures/firm-kpis.ts';
import { firm, matters } from '../firm-data.ts';
import { FirmScreen } from '../firm-screen.tsx';
import { caseStatusTerms } from '../labels/own-terms.ts';
import { caseTitle, clientLabel } from '../labels/record-names.ts';
import { useNarrowedRows } from '../narrowed-rows.ts';
import { openCase } from '../open-case.ts';
import { matterSearch } from '../search/record-search.ts';
import { ServerSearch } from '../search/server-search.tsx';

/**
 * Both signals belong to the module and not to a component, so the search and the status are still
 * set when the screen is left and mounted again.
 */
const query = signal('');
const chosenStatus = signal('');

function CaseTable() {
  // Reading the value during render subscribes the table to the signal, so choosing another status
  // renders it again and gives useNarrowedRows the new choice and a request for that status.
  const status = chosenStatus.value;
  const source = useNarrowedRows(matters, {
    choice: status,
    read: () => firm.rows('GET /attorneys/matters', 'matters?', { query: { status } }),
    idOf: (matter) => matter.matterId,
  });
  return (
    <RecordList<Matter>
      source={source}
      rowKey={(matter) => matter.matterId}
      search={lang('Search cases…', 'Tafuta mashauri…')}
      query={query}
      searchText={matterSearch.textOf}
      filters={[
        {
          label: WORDS.status(),
          all: lang('All statuses', 'Hali zote'),
          options: caseStatusTerms.options(),
          value: (matter) => matter.status,
          chosen: chosenStatus,
        },
      ]}
      empty={lang('No cases yet. Open the first one.', 'Bado hakuna mashauri. Fungua la kwanza.')}
      columns={[
        textColumn(lang('Case', 'Shauri'), caseTitle, { strong: true, detail: (matter) => matter.matterNo }),
        textColumn(lang('Client', 'Mteja'), (matter) => clientLabel(matter.clientId), { phone: 'double' }),
        dateColumn(lang('Opened', 'Lilifunguliwa'), (matter) => matter.openedAt),
        badgeColumn(WORDS.status(), (matter) => caseStatusTerms.look(matter.status)),
      ]}
      onRowClick={(matter) => openCase(matter.matterId)}
      rowHint={lang('View case', 'Tazama shauri')}
    />
  );
}

/** Every case is in hand here, so the cards count those. */
const figures = {
  ...TODAY_FIGURES,
  'open-matters': openCases(matters),
  'intake-queue': countOf(matters, ({ status }) => status === 'intake'),
};

export const load = () => matters.load();

/**
 * The two case counts in figures stand after the TODAY_FIGURES spread, so they win over entries
 * with the same keys.
 */
export function View() {
  useFresh(matters, 1000);
  return (
    <FirmScreen section="matters" title={lang('Litigation / Cases', 'Mashauri')} figures={figures}>
      <ServerSearch query={query} among={[matterSearch]} />
      <CaseTable />
    </FirmScreen>
  );
}
