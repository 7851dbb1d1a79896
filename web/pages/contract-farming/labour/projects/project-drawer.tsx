/*
 * Shows one project in a drawer with tabs for its facts, tasks, timeline, work entries, map and
 * attachments. A single request for the project detail feeds the header, the actions and most of
 * the tabs. Spending is worked out separately, from the work logs and expense groups that the
 * labour screens share, and then narrowed to this project. Editing and advancing the stage are
 * handed to the dialogs of the project form module.
 */
import { MapPin } from 'lucide-preact';
import type { FarmProject, ProjectDetail } from '#contract/farming/labour/projects.ts';
import { pinOf } from '#contract/farming/map/coordinates.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { editAction } from '../../manage/actions.ts';
import { acresText, FARM_WORDS } from '../../manage/terms.ts';
import { EmbeddedMap } from '../../map/outside-maps.tsx';
import { kept } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { workLogs } from '../../store/farm-view.ts';
import { customFacts, useFieldDefs } from '../custom-fields/custom-values.tsx';
import { expenseGroups } from '../labour-data.ts';
import { LABOUR_WORDS, spanText } from '../labour-terms.ts';
import { logWorkAction } from '../open.ts';
import { EntriesOf } from '../work-log/entry-list.tsx';
import { openAdvanceStage, openProjectDialog } from './project-dialog.tsx';
import { ProjectFiles } from './project-files.tsx';
import { PinLinks } from './project-location.tsx';
import { TaskTree } from './project-tasks.tsx';
import { PROJECT_WORDS, projectStatuses, stageLabel } from './project-terms.ts';

/**
 * Distance in degrees from the pin to each edge of the map, so the box spans 0.01 degrees each
 * way. From north to south that is about 1.1 km; from east to west it shrinks with distance from
 * the equator.
 */
const MAP_REACH_DEGREES = 0.005;

/**
 * Brings work logs and expense groups to one shape, a project id with an amount, so that they can
 * be added up together. Disputed work is left out, while logs in other states count. The list
 * covers all projects; Spending picks out its own.
 */
const costs = joined([workLogs, expenseGroups], () => [
  ...(workLogs.data ?? [])
    .filter(({ status }) => status !== 'disputed')
    .map((entry) => ({ projectId: entry.projectId, amount: entry.computedAmountTzs })),
  ...(expenseGroups.data ?? []).map((group) => ({ projectId: group.projectId, amount: group.totalAmountTzs })),
]);

/**
 * Waits for the joined costs through Loaded, so the sum is not taken from one of the two sources
 * alone.
 */
function Spending({ project: { projectId, budgetTzs } }: { project: FarmProject }) {
  const label = lang('Spent so far', 'Zilizotumika hadi sasa');
  return (
    <Loaded resource={costs}>
      {(all) => {
        // Costs of other projects count as 0. With entries of 300 and 200 for this project and 900
        // for another, the result is 500.
        const spent = sumBy(all, (cost) => (cost.projectId === projectId ? cost.amount : 0));
        // A missing budget and a budget of 0 are treated alike: the amount is shown as a plain
        // fact, since a bar needs a maximum above zero to mean anything.
        if (!budgetTzs) return <Facts facts={[{ label, value: formatMoney(spent), wide: true }]} />;
        const detail = `${formatMoney(spent)} / ${formatMoney(budgetTzs)}`;
        // The bar changes tone only above the budget: spending 1,000 of 1,000 keeps the accent
        // tone, and 1,001 turns it to danger.
        return (
          <Progress
            label={label}
            value={spent}
            max={budgetTzs}
            tone={spent > budgetTzs ? 'danger' : 'accent'}
            detail={detail}
          />
        );
      }}
    </Loaded>
  );
}

/**
 * Description and notes put a falsy value in the list when they are blank, in place of a fact. An
 * area of 0 or none is likewise replaced by an empty string beside the plot label. The custom
 * facts receive whatever definitions have arrived so far.
 */
function Overview({ project }: { project: FarmProject }) {
  const defs = useFieldDefs('project');
  return (
    <>
      <Facts
        facts={[
          { label: PROJECT_WORDS.crop(), value: dotted(project.cropName, project.cropVariety) },
          { label: PROJECT_WORDS.stage(), value: stageLabel(project.currentStage) },
          {
            label: FARM_WORDS.plot(),
            value: dotted(project.linkedPlotLabel, project.areaAcres ? acresText(project.areaAcres) : ''),
          },
          { label: WORDS.period(), value: spanText(project.plannedStartDate, project.plannedEndDate) },
          ...customFacts(defs.data, project.customFields),
          project.description && { label: WORDS.description(), value: project.description, wide: true },
          project.notes && { label: lang('Notes', 'Dondoo'), value: project.notes, wide: true },
        ]}
      />
      <Spending project={project} />
    </>
  );
}

/**
 * Shows the map only when the project's coordinates give a point. Otherwise the panel offers the
 * edit form, where the location can be filled in; that button goes through kept, like the other
 * actions that change records.
 */
function MapPanel({ project }: { project: FarmProject }) {
  const point = pinOf(project);
  if (!point) {
    const add = kept(<Button onClick={() => void openProjectDialog(project)}>{lang('Add GPS', 'Weka GPS')}</Button>);
    return (
      <EmptyState icon={MapPin} action={add}>
        {lang('No GPS coordinates yet.', 'Bado hakuna viwianishi vya GPS.')}
      </EmptyState>
    );
  }
  const { lat, lng } = point;
  // For a pin at latitude -6.8271 and longitude 37.6592 the box runs from 37.6542 to 37.6642 west
  // to east, and from -6.8321 to -6.8221 south to north, with the pin in the centre.
  const box = {
    west: lng - MAP_REACH_DEGREES,
    east: lng + MAP_REACH_DEGREES,
    south: lat - MAP_REACH_DEGREES,
    north: lat + MAP_REACH_DEGREES,
  };
  return (
    <>
      <PinLinks point={point} />
      <EmbeddedMap box={box} pin={point} height={480} />
      <Text tone="neutral" size="small">
        {lang(
          'Embedded preview via OpenStreetMap. For satellite view + Google Earth fly-through, use the buttons above.',
          'Ramani hii ni ya OpenStreetMap. Kwa picha za setilaiti na Google Earth, tumia vitufe hapo juu.',
        )}
      </Text>
    </>
  );
}

/**
 * Takes agronomicEvents when the detail has that list and falls back to events only when it is
 * null or undefined. An empty agronomicEvents list therefore shows the empty state even if events
 * has entries.
 */
function Events({ detail }: { detail: ProjectDetail }) {
  const events = detail.agronomicEvents ?? detail.events ?? [];
  if (events.length === 0) return <EmptyState compact>{lang('No events yet.', 'Bado hakuna matukio.')}</EmptyState>;
  return (
    <Timeline
      entries={events.map((event) => ({
        title: event.title,
        time: formatCalendarDate(event.eventDate),
        detail: dotted(event.description, event.inputName),
      }))}
    />
  );
}

/**
 * The id alone opens the drawer; the rest comes from the detail request. The stage and work
 * actions need only that id, while the edit action passes the loaded project on to the form.
 */
function ProjectDrawer({ projectId }: { projectId: string }) {
  const source = manageData.useResource('GET /contract-farming/projects/:projectId', { params: { projectId } });
  // The attachment tab gets a loadable part of the same request, not a finished list, because the
  // attachment list takes a source. A response without attachments counts as an empty list.
  const files = <ProjectFiles projectId={projectId} source={partOf(source, ({ attachments = [] }) => attachments)} />;
  // Runs on the loaded detail, so name, badge, actions and tabs are derived from the same
  // response. The tab counts stay undefined when the response leaves out tasks or attachments.
  return (
    <RecordDrawer
      kind={LABOUR_WORDS.project()}
      source={source}
      describe={(detail) => ({
        name: detail.project.name,
        description: dotted(detail.project.code, detail.project.seasonLabel),
        badge: projectStatuses.look(detail.project.status),
        actions: [
          kept({ label: lang('Advance stage', 'Nenda hatua inayofuata'), run: () => openAdvanceStage(projectId) }),
          logWorkAction({ projectId }),
          editAction(() => openProjectDialog(detail.project)),
          { label: WORDS.dashboard(), run: () => openDashboard('project', projectId) },
        ],
        tabs: [
          { id: 'overview', label: WORDS.overview(), content: <Overview project={detail.project} /> },
          {
            id: 'tasks',
            label: lang('Tasks', 'Kazi'),
            count: detail.tasks?.length,
            content: <TaskTree detail={detail} />,
          },
          { id: 'timeline', label: lang('Timeline', 'Ratiba'), content: <Events detail={detail} /> },
          { id: 'work', label: LABOUR_WORDS.workLog(), content: <EntriesOf field="projectId" id={projectId} /> },
          { id: 'map', label: lang('Map', 'Ramani'), content: <MapPanel project={detail.project} /> },
          { id: 'files', label: lang('Attachments', 'Viambatisho'), count: detail.attachments?.length, content: files },
        ],
      })}
    />
  );
}

/**
 * Callers get nothing to wait for: the promise of the dialog is dropped on purpose with void.
 */
export function openProjectDrawer(projectId: string): void {
  void openDialog(() => <ProjectDrawer projectId={projectId} />);
}
