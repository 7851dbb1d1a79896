/*
 * Lists the candidates in a table with search, a stage filter and a menu on each row. Rows come
 * from the shared `candidates` list, which the drawer also reads, and a click passes on just the
 * row's id. The row menu joins the general candidate menu with the stages that the candidate can
 * be moved to.
 */
import type { ServedCandidate } from '#contract/recruiting/candidate-requests.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { candidates, recruitingRecords } from '../recruiting-records.ts';
import { SOURCES, STAGES } from '../recruiting-terms.ts';
import { stageChoices } from './candidate-actions.ts';
import { openNewCandidate } from './candidate-dialogs.tsx';
import { candidateMenu, openCandidateDrawer } from './candidate-drawer.tsx';

/**
 * A function and not a constant, because `lang` is called for the headings on each render. A
 * rating of 0 or none becomes null, so that no '0 / 5' is formatted; a rating of 4 reads '4 / 5'.
 */
const columns = (): Column<ServedCandidate>[] => [
  textColumn(lang('Candidate', 'Mwombaji'), (row) => row.fullName, { strong: true, detail: (row) => row.email }),
  textColumn(lang('Job', 'Kazi'), (row) => row.requisitionTitle),
  badgeColumn(lang('Stage', 'Hatua'), (row) => STAGES.look(row.stage)),
  numberColumn(lang('Rating', 'Alama'), (row) => row.rating || null, { format: (stars) => `${stars} / 5` }),
  textColumn(lang('Source', 'Chanzo'), (row) => SOURCES.label(row.source), { phone: 'hidden' }),
  dateColumn(lang('Applied', 'Aliomba'), (row) => row.createdAt),
];

function rowActions(candidate: ServedCandidate) {
  // The heading belongs to the group but is carried by its first entry. With the choices A, B and
  // C, a copy of A gets the heading and starts the group, while B and C follow unchanged. With no
  // choices `first` is undefined, and that falsy value takes its place in the menu.
  const [first, ...others] = stageChoices(candidate);
  const heading = lang('Move to', 'Hamishia');
  return [...candidateMenu(candidate), first && { ...first, heading, startsGroup: true }, ...others];
}

export function View() {
  useFresh(recruitingRecords);
  // The arrow around `openNewCandidate` keeps whatever the button passes to `run` from reaching it
  // as an argument.
  return (
    <Screen
      id="rec-view-candidates"
      title={lang('Candidates', 'Waombaji')}
      mainAction={{ label: lang('Add Candidate', 'Ongeza Mwombaji'), run: () => openNewCandidate() }}
    >
      <RecordList
        source={candidates}
        rowKey={(row) => row.candidateId}
        columns={columns()}
        search={lang('Search candidates…', 'Tafuta waombaji…')}
        filters={[
          {
            label: lang('Stage', 'Hatua'),
            all: lang('All stages', 'Hatua zote'),
            options: STAGES.options(),
            value: (row) => row.stage,
          },
        ]}
        onRowClick={(row) => openCandidateDrawer(row.candidateId)}
        rowActions={rowActions}
        empty={lang('No candidates yet.', 'Bado hakuna waombaji.')}
      />
    </Screen>
  );
}
