/*
 * Lists the projects with their progress and, for those who may see cost, money totals above and
 * money columns beside. One resource feeds both the totals and the list, so they work from the
 * same rows. The `viewCost` permission is asked once per render and decides both. Clicking a row
 * makes that project the selected one and moves to its overview.
 */
import { FileCheck, FileText, FolderKanban, TrendingDown } from 'lucide-preact';
import { sumBy } from '#contract/money.ts';
import type { Project, ProjectFigures } from '#contract/teamwork/project.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { figureColumn, pct } from '../project-columns.tsx';
import { may, selectProject } from '../project-data.ts';
import { newProjectModal } from '../project-screen.tsx';
import { TITLES } from '../project-sections.ts';
import { PROJECT_WORDS, projectStatuses } from '../project-terms.ts';

/**
 * A portfolio row is the project and its figures in one flat object, so columns can read
 * `row.name` and `row.profit` alike.
 */
type Row = Project & ProjectFigures;

const portfolio = companyData.list('GET /teamwork/projects/portfolio', 'projects');

/**
 * The money cards leave out cancelled projects but count every other status: live contracts of 200
 * and 300 beside a cancelled one of 400 give 500. The first card is narrower and counts only
 * 'active', so a planned or held project adds to the money without adding to that number.
 */
function Totals({ rows }: { rows: Row[] }) {
  const live = rows.filter(({ status }) => status !== 'cancelled');
  // If no live row has the figure, the result is undefined and not a formatted zero, so an unknown
  // total can't be read as nothing spent. One known figure, even 0, is enough for a sum.
  const total = (figure: (row: Row) => number | undefined) =>
    live.some((row) => figure(row) !== undefined) ? formatMoney(sumBy(live, figure)) : undefined;
  return (
    <KpiStrip>
      <KpiCard
        label={lang('Active projects', 'Miradi inayoendelea')}
        icon={FolderKanban}
        tone="info"
        value={rows.filter(({ status }) => status === 'active').length}
      />
      <KpiCard
        label={lang('Contracts', 'Mikataba')}
        icon={FileText}
        tone="highlight"
        value={total((row) => row.revisedContract)}
      />
      <KpiCard
        label={PROJECT_WORDS.certified()}
        icon={FileCheck}
        tone="success"
        value={total((row) => row.certifiedTotal)}
      />
      <KpiCard
        label={PROJECT_WORDS.actualCost()}
        icon={TrendingDown}
        tone="danger"
        value={total((row) => row.actualCost)}
      />
    </KpiStrip>
  );
}

/**
 * The selection is made before the move, so the overview opens with the clicked project already
 * chosen.
 */
function open({ projectId }: Row): void {
  selectProject(projectId);
  showSection('overview');
}

/**
 * Totals need both the permission and at least one loaded row, so nothing stands above the list
 * while it is loading or empty.
 */
export function View() {
  useFresh(portfolio);
  const seesCost = may('viewCost');
  return (
    <Screen
      title={TITLES.portfolio()}
      mainAction={may('manageProjects') && { label: PROJECT_WORDS.newProject(), run: newProjectModal }}
    >
      {seesCost && portfolio.data?.length ? <Totals rows={portfolio.data} /> : null}
      <RecordList<Row>
        source={portfolio}
        rowKey={(row) => row.projectId}
        filters={[statusFilter(projectStatuses.options())]}
        empty={PROJECT_WORDS.noProjects()}
        onRowClick={open}
        columns={[
          textColumn(PROJECT_WORDS.project(), (row) => row.name, {
            strong: true,
            detail: (row) => dotted(row.code, row.clientName),
          }),
          badgeColumn(WORDS.status(), (row) => projectStatuses.look(row.status)),
          figureColumn(PROJECT_WORDS.progress(), (row) => row.percentComplete, { format: pct }),
          seesCost && figureColumn(PROJECT_WORDS.contract(), (row) => row.revisedContract),
          seesCost && figureColumn(PROJECT_WORDS.certified(), (row) => row.certifiedTotal),
          seesCost && figureColumn(PROJECT_WORDS.actualCost(), (row) => row.actualCost),
          seesCost &&
            figureColumn(PROJECT_WORDS.profit(), (row) => row.profit, {
              phone: 'hidden',
              // A missing profit defaults to 0 and stays unmarked. Only a loss gets the tone: -50
              // gives 'danger', while 0 gives false.
              tone: ({ profit = 0 }) => profit < 0 && 'danger',
            }),
        ]}
      />
    </Screen>
  );
}
