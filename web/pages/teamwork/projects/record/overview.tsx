/*
 * Shows one project's overview: work figures, stage tracker, particulars and, for those who may
 * see cost, a profit card. `ProjectScreen` hands the body a project, from which only the id is
 * used to request the full detail. Everything on the page is then drawn from that one reply, so
 * the figures and the project beside them belong together. The stage tracker can also open the
 * project's activity in a drawer.
 */
import { ChartGantt, ListTree, Wrench } from 'lucide-preact';
import type { Project, ProjectFigures } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { AdDrawer } from '#widgets/activity-drawer/activity-drawer.tsx';
import { StageTracker } from '#widgets/stage-tracker.tsx';
import { ProfitCard } from '../money/profit-card.tsx';
import { pct } from '../project-columns.tsx';
import { may } from '../project-data.ts';
import { ProjectScreen } from '../project-screen.tsx';
import { PROJECT_WORDS, projectStatuses } from '../project-terms.ts';

/**
 * Keyed by the `kind` of an activity event; `openActivity` uses the label as the row's name.
 */
const eventKinds = vocabulary({
  created: ['Project started', 'Mradi umeanza'],
  task: ['Task completed', 'Kazi imekamilika'],
  claim: ['Claim certified', 'Dai limethibitishwa'],
  variation: ['Change raised', 'Badiliko limependekezwa'],
  diary: ['Daily log', 'Kumbukumbu ya siku'],
  snag: ['Snag raised', 'Kasoro imeripotiwa'],
});

/**
 * The title and eyebrow are known at once, so only the rows are left to the loader. The loader
 * returns a result rather than bare rows, with the events reshaped inside it: one with kind
 * 'claim' becomes a row named 'Claim certified', dated by its `at` and with its `text` as the
 * note.
 */
export function openActivity(project: Project) {
  return AdDrawer.openWithLoader({ title: project.name, eyebrow: lang('Activity', 'Shughuli') }, async () =>
    mapResult(
      await companyData.rows('GET /teamwork/projects/:projectId/activity', 'events', { params: project }),
      (events) => ({
        rows: events.map(({ at, kind, text }) => ({ date: at, name: eventKinds.label(kind), note: text })),
      }),
    ),
  );
}

/**
 * Each card leads to the section where its number can be worked on. The ids given to `showSection`
 * must exist in `PROJECT_SECTIONS`.
 */
function WorkFigures({ figures }: { figures: ProjectFigures }) {
  return (
    <KpiStrip>
      <KpiCard
        label={lang('Work done', 'Kazi iliyofanyika')}
        icon={ChartGantt}
        tone="success"
        value={pct(figures.percentComplete)}
        onClick={() => showSection('gantt')}
      />
      <KpiCard
        label={lang('Open tasks', 'Kazi zilizo wazi')}
        icon={ListTree}
        tone="info"
        value={figures.openTaskCount}
        onClick={() => showSection('wbs')}
      />
      <KpiCard
        label={lang('Open snags', 'Kasoro zilizo wazi')}
        icon={Wrench}
        tone="warning"
        value={figures.openSnagCount}
        onClick={() => showSection('snags')}
      />
    </KpiStrip>
  );
}

/**
 * Optional values are guarded with `&&`, so a missing date is passed on as it is and never reaches
 * `formatCalendarDate`. A missing description leaves a falsy entry in the array instead of a fact
 * with an empty value.
 */
function Particulars({ project }: { project: Project }) {
  const { startDate, endDate, description } = project;
  return (
    <Card title={project.name}>
      <Facts
        facts={[
          { label: PROJECT_WORDS.client(), value: project.clientName },
          { label: WORDS.status(), value: projectStatuses.label(project.status) },
          { label: lang('Start date', 'Tarehe ya kuanza'), value: startDate && formatCalendarDate(startDate) },
          { label: lang('End date', 'Tarehe ya kumaliza'), value: endDate && formatCalendarDate(endDate) },
          { label: PROJECT_WORDS.retention(), value: pct(project.retentionPercent) },
          { label: PROJECT_WORDS.withholdingTax(), value: pct(project.whtPercent) },
          description && { label: WORDS.description(), value: description, wide: true },
        ]}
      />
    </Card>
  );
}

/**
 * The project handed in is renamed `listed` to keep it apart from the `project` in the reply. Use
 * the latter below: it comes with the stages and figures of the same read.
 */
function Overview({ project: listed }: { project: Project }) {
  const detail = companyData.useResource('GET /teamwork/projects/:projectId', {
    params: { projectId: listed.projectId },
  });
  return (
    <Loaded resource={detail}>
      {({ project, stages, figures }) => (
        <>
          <WorkFigures figures={figures} />
          <StageTracker stages={stages} onActivity={() => openActivity(project)} />
          <Grid>
            <Particulars project={project} />
            {may('viewCost') && <ProfitCard project={project} figures={figures} />}
          </Grid>
        </>
      )}
    </Loaded>
  );
}

export function View() {
  return <ProjectScreen title={WORDS.overview()} Body={Overview} />;
}
