/*
 * Shows the state of all tasks on one screen: four key figures with trends, the next due tasks, a
 * chart by status, the task groups and recent activity on this device. The sections read the
 * shared task store themselves instead of passing tasks down, so they work from the same list. The
 * sorting into done, active, overdue and in progress comes from taskStanding, which the home page
 * figures use as well. Rows lead to dialogs, where the editing takes place.
 */
import { CircleCheck, ListTodo, Loader, TriangleAlert } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { Menu } from '#ui/actions/menu.tsx';
import { DonutChart } from '#ui/charts/donut-chart.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { GroupDot } from '../tasks/group-dot.tsx';
import { byDueDate, isDone, isOverdue } from '../tasks/local-task.ts';
import { openProjectModal, openTaskDetail } from '../tasks/open-dialogs.ts';
import { TaskScreen } from '../tasks/task-screen.tsx';
import { activityLog, serverTasks, type TaskGroup, taskGroups, tasks } from '../tasks/task-store.ts';
import { assigneeLabel, statuses } from '../tasks/task-terms.ts';
import { completedOn, taskStanding, trendSeries } from './task-figures.ts';

/**
 * Each card draws its line from a different date: creation, completion, due date or last change.
 * The line covers only the last 14 days while the number covers all tasks, so the two need not
 * meet: with 40 tasks, 5 of them created in that time, the card says 40 and its line ends at 5.
 */
function Kpis() {
  const { all } = tasks;
  const { done, active, overdue, inProgress } = taskStanding(all, today());
  const trend = (days: (string | undefined)[]) => trendSeries(days, today());
  // With 3 of 12 tasks done this is 25. For an empty list the caption is withheld, so no share of
  // nothing is shown.
  const share = wholePercentOf(done.length, all.length);
  return (
    <div class="vxmh-repeat">
      <KpiStrip>
        <KpiCard
          id="kpi-total"
          label={lang('Total tasks', 'Jumla ya kazi')}
          icon={ListTodo}
          tone="info"
          value={formatNumber(all.length)}
          caption={active.length > 0 && lang(`${active.length} active`, `${active.length} ziko wazi`)}
          series={trend(all.map((task) => task.createdAt))}
        />
        <KpiCard
          id="kpi-done"
          label={lang('Completed', 'Zimekamilika')}
          icon={CircleCheck}
          tone="success"
          value={formatNumber(done.length)}
          caption={all.length > 0 && lang(`${share}% done`, `${share}% zimekamilika`)}
          series={trend(done.map(completedOn))}
        />
        <KpiCard
          id="kpi-overdue"
          label={lang('Overdue', 'Zimechelewa')}
          icon={TriangleAlert}
          tone="danger"
          value={formatNumber(overdue.length)}
          caption={
            overdue.length > 0
              ? lang('attention needed', 'zinahitaji uangalizi')
              : lang('all on track', 'zote ziko sawa')
          }
          series={trend(overdue.map((task) => task.dueDate))}
        />
        <KpiCard
          id="kpi-progress"
          label={lang('In progress', 'Zinaendelea')}
          icon={Loader}
          tone="warning"
          value={formatNumber(inProgress.length)}
          caption={
            inProgress.length > 0 && lang(`${inProgress.length} in flight`, `${inProgress.length} zinafanyiwa kazi`)
          }
          series={trend(inProgress.map((task) => task.updatedAt || task.createdAt))}
        />
      </KpiStrip>
    </div>
  );
}

function DueNext() {
  // The filter returns a new array, so sorting it in place leaves the store's own order alone.
  // Tasks without a due date are left out, but overdue ones stay and are shown in the danger tone.
  const due = tasks.all.filter((task) => task.dueDate && !isDone(task)).sort(byDueDate);
  // Rows are cut to six before they are built, the same number that ShortList is given as its
  // limit.
  return (
    <Card title={lang('Due next', 'Zinazofuata')}>
      <ShortList most={6} empty={lang('Nothing is due.', 'Hakuna kazi inayosubiriwa.')}>
        {due.slice(0, 6).map((task) => (
          <Item
            key={task.id}
            title={task.title}
            detail={dotted(assigneeLabel(task), task.project)}
            trailing={
              <Text figure tone={isOverdue(task, today()) ? 'danger' : 'neutral'}>
                {formatCalendarDate(task.dueDate)}
              </Text>
            }
            onClick={() => openTaskDetail(task.id)}
          />
        ))}
      </ShortList>
    </Card>
  );
}

function ByStatus() {
  const label = lang('Tasks by status', 'Kazi kwa hali');
  // A status without tasks still gets a segment, with the value 0. A task whose status is not in
  // the vocabulary is counted nowhere, so the segments may add up to less than the total. The
  // colour is a CSS variable named after the tone, success becoming var(--success), so each tone
  // used needs such a variable.
  const segments = statuses.values.map((status) => ({
    label: statuses.label(status),
    value: tasks.all.filter((task) => task.status === status).length,
    color: `var(--${statuses.look(status).tone})`,
  }));
  return (
    <Card title={label}>
      <DonutChart label={label} segments={segments} format={(count) => formatNumber(count)} />
    </Card>
  );
}

function GroupItem({ group }: { group: TaskGroup }) {
  // Tasks are tied to a group by its name, not its id, so the count holds only while the two names
  // are equal.
  const own = tasks.all.filter((task) => task.project === group.name);
  // Reads '3/8' when three of eight tasks are done, and '0/0' for a group without tasks.
  const count = `${own.filter(isDone).length}/${own.length}`;
  // The form module is loaded only when Delete is chosen, which keeps it out of the dashboard's
  // first load.
  const remove = async () => (await import('../editing/group-form.tsx')).deleteProject(group);
  return (
    <Item
      leading={<GroupDot color={group.color} />}
      title={group.name}
      detail={dotted(
        lang(`${count} done`, `${count} zimekamilika`),
        group.deadline && formatCalendarDate(group.deadline),
      )}
      trailing={
        <Menu
          size="small"
          actions={[
            { label: WORDS.edit(), run: () => openProjectModal(group) },
            { label: WORDS.delete(), danger: true, run: remove },
          ]}
        />
      }
      onClick={() => openProjectModal(group)}
    />
  );
}

export function View() {
  // Counted from the local list, which may be empty before the server has answered. The
  // description therefore waits for serverTasks.data, so that an early 0 is not taken for a real
  // figure.
  const active = tasks.all.filter((task) => !isDone(task)).length;
  // The group list is allowed as many rows as there are groups, so none is held back. The activity
  // log may have nothing to read, in which case the empty text is shown; otherwise its first five
  // entries are.
  return (
    <TaskScreen
      title={WORDS.dashboard()}
      description={serverTasks.data && lang(`Active tasks: ${active}`, `Kazi zilizo wazi: ${active}`)}
    >
      <Kpis />
      <Grid columns="main-side">
        <DueNext />
        <ByStatus />
      </Grid>
      <Grid>
        <Card title={lang('Task groups', 'Makundi ya kazi')}>
          <Loaded resource={taskGroups}>
            {(groups) => (
              <ShortList most={groups.length} empty={lang('No task groups yet.', 'Bado hakuna makundi ya kazi.')}>
                {groups.map((group) => (
                  <GroupItem key={group.id} group={group} />
                ))}
              </ShortList>
            )}
          </Loaded>
        </Card>
        <Card title={lang('Your recent activity', 'Shughuli zako za karibuni')}>
          <ShortList
            most={5}
            empty={lang('What you do on this device shows here.', 'Unachofanya kwenye kifaa hiki huonekana hapa.')}
          >
            {(activityLog.read() ?? []).slice(0, 5).map(({ text, at }) => (
              <Item title={text} detail={formatDateTime(at)} />
            ))}
          </ShortList>
        </Card>
      </Grid>
    </TaskScreen>
  );
}
