/*
 * Draws the reports of the teamwork page: tasks completed per week, hours by project, load per
 * assignee and the overdue list. View owns the one filter and applies the same project test to
 * tasks and time entries, then hands the results down. The cards keep no state and work out their
 * figures on each draw. Tasks come straight from the store, while the hours go through Loaded, so
 * waiting for them holds up that card alone.
 */
import { signal } from '@preact/signals';
import { PartyPopper } from 'lucide-preact';
import { daysBetween, today } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { DonutChart } from '#ui/charts/donut-chart.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { byDueDate, isDone, isOverdue, type LocalTask } from '../tasks/local-task.ts';
import { openTaskDetail } from '../tasks/open-dialogs.ts';
import { FILTERS } from '../tasks/task-filters.tsx';
import { TaskScreen } from '../tasks/task-screen.tsx';
import { tasks } from '../tasks/task-store.ts';
import { assigneeLabel, priorities, PROJECT_COLORS } from '../tasks/task-terms.ts';
import { timeEntries } from '../time/time-entries.ts';
import { type TimeEntry, totalHours } from '../time/time-rules.ts';
import { completedPerWeek } from './task-figures.ts';

/**
 * Kept outside the component, so the choice outlives the screen being closed and opened again.
 * Empty means no filter.
 */
const chosenGroup = signal('');

function WeeklyChart({ rows }: { rows: LocalTask[] }) {
  const title = lang('Tasks completed per week', 'Kazi zilizokamilika kwa wiki');
  // Labels and bars are all mapped from this one list, which keeps them in step by position. Short
  // labels count places from 1; the full ones show the Sunday that each entry carries.
  const weeks = completedPerWeek(rows, today());
  const format = (count: number) => formatNumber(count, 1);
  return (
    <Card id="rptWeeklyChart" title={title}>
      <BarChart
        label={title}
        labels={weeks.map((_, place) => lang(`Wk ${place + 1}`, `Wiki ${place + 1}`))}
        fullLabels={weeks.map(({ sunday }) => formatCalendarDate(sunday))}
        series={[{ name: lang('Completed', 'Zimekamilika'), values: weeks.map(({ count }) => count) }]}
        format={format}
        formatAxis={format}
      />
    </Card>
  );
}

function TimeByProject({ label, entries }: { label: string; entries: TimeEntry[] }) {
  // Entries with an empty project are pooled under the word for “Other”. Colours are given after
  // the sort, so they follow rank and not project: a project may change colour when the hours
  // shift. With more segments than colours, the palette starts over.
  const segments = [...Map.groupBy(entries, ({ project }) => project || lang('Other', 'Nyingine'))]
    .map(([name, own]) => ({ label: name, value: totalHours(own) }))
    .sort((first, second) => second.value - first.value)
    .map(({ label: name, value }, place) => ({
      label: name,
      value,
      color: PROJECT_COLORS[place % PROJECT_COLORS.length],
    }));
  // Segments keep one decimal and the centre none: two projects of 1.4 hours each sit around “3h”,
  // from 2.8.
  return (
    <DonutChart
      label={label}
      segments={segments}
      format={(hours) => `${hours.toFixed(1)}h`}
      centerText={`${totalHours(entries).toFixed(0)}h`}
      centerLabel={lang('total', 'jumla')}
      empty={lang('No time entries to show', 'Hakuna muda wa kuonyesha')}
    />
  );
}

function Workload({ rows }: { rows: LocalTask[] }) {
  // Grouped by the shown label, so assignees with equal labels share a row. The largest group
  // comes first and sets the full length of the bars. With groups of 8 and 4 tasks, 3 of the 4
  // done, the second bar is half full and reads “3/4”: the bar compares load, the text tells
  // progress.
  const groups = [...Map.groupBy(rows, assigneeLabel)].sort(([, first], [, second]) => second.length - first.length);
  return (
    <Card
      id="rptTeamWorkload"
      title={lang('Team workload', 'Mzigo wa kazi wa timu')}
      description={lang('Done, of all their tasks', 'Zilizokamilika, kati ya kazi zao zote')}
    >
      <Stack gap="small">
        {groups.length === 0 && <EmptyState compact>{lang('No data', 'Hakuna data')}</EmptyState>}
        {groups.map(([name, own]) => (
          <Progress
            key={name}
            label={name}
            tone="success"
            value={own.length}
            max={groups[0]?.[1].length}
            detail={`${own.filter(isDone).length}/${own.length}`}
          />
        ))}
      </Stack>
    </Card>
  );
}

function OverdueTasks({ rows }: { rows: LocalTask[] }) {
  const day = today();
  // Only tasks with a day before this one pass, so the lateness shown is at least 1. The filter
  // makes a new array, which leaves the store's own order alone when it is sorted.
  const overdue = rows.filter((task) => isOverdue(task, day)).sort(byDueDate);
  const lateness = (days: number) => lang(`${days}d overdue`, `imechelewa siku ${days}`);
  return (
    <Card id="rptOverdue" title={lang('Overdue tasks', 'Kazi zilizochelewa')}>
      {overdue.length === 0 && (
        <EmptyState compact icon={PartyPopper} tone="success">
          {lang('No overdue tasks!', 'Hakuna kazi zilizochelewa!')}
        </EmptyState>
      )}
      <ItemList>
        {overdue.map((task) => (
          <Item
            key={task.id}
            title={task.title}
            detail={dotted(assigneeLabel(task), priorities.label(task.priority))}
            trailing={
              <Text figure tone="danger">
                {lateness(daysBetween(task.dueDate, day))}
              </Text>
            }
            onClick={() => openTaskDetail(task.id)}
          />
        ))}
      </ItemList>
    </Card>
  );
}

export function View() {
  useFresh(timeEntries.pulled);
  const { label, all, options } = FILTERS.project('rptProject');
  // A group that has since been renamed or deleted filters nothing.
  const group = options.find(({ value }) => value === chosenGroup.value)?.value ?? '';
  // Asks for nothing but a project, so it serves tasks and time entries alike. Once a group is
  // chosen, whatever has no project drops out.
  const isInGroup = ({ project }: { project: string }) => !group || project === group;
  const rows = tasks.all.filter(isInGroup);
  const timeTitle = lang('Time by project', 'Muda kwa mradi');
  return (
    <TaskScreen
      title={WORDS.reports()}
      moreActions={[]}
      controls={
        <FilterSelect<string>
          id="rptProject"
          label={label}
          options={[{ value: '', label: all }, ...options]}
          value={group}
          onChange={(name) => (chosenGroup.value = name)}
        />
      }
    >
      <Grid>
        <WeeklyChart rows={rows} />
        <Card id="rptTimeByProject" title={timeTitle}>
          <Loaded resource={timeEntries}>
            {(entries) => <TimeByProject label={timeTitle} entries={entries.filter(isInGroup)} />}
          </Loaded>
        </Card>
        <Workload rows={rows} />
        <OverdueTasks rows={rows} />
      </Grid>
    </TaskScreen>
  );
}
