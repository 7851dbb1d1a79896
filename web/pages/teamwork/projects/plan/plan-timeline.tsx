/*
 * Draws the open project's tasks as bars on a Gantt chart. `PlanTimeline` loads the work
 * breakdown, and `barsOf` turns its tasks into bars, leaving out those that cannot be placed in
 * time. Opening a bar leads to the edit form for users who may edit the plan, and to the task's
 * details for others.
 */
import { daysBetween } from '#contract/calendar-day.ts';
import type { OutlinedTask, Project } from '#contract/teamwork/project.ts';
import { plannedDays, progressOf } from '#contract/teamwork/task-plan.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Toolbar } from '#ui/screen/layout.tsx';
import { type GanttBar, GanttChart, ScaleSelect } from '../../gantt/gantt-chart.tsx';
import { openTaskDetail } from '../../tasks/open-dialogs.ts';
import { may } from '../project-data.ts';
import { ProjectScreen } from '../project-screen.tsx';
import { TITLES } from '../project-sections.ts';
import { planStatuses } from '../project-terms.ts';
import { editTaskModal } from './plan-task-form.tsx';

/**
 * Keeps the order of the tasks. A baseline is handed to the chart only when both its start and its
 * end are known.
 */
function barsOf(tasks: readonly OutlinedTask[]): GanttBar[] {
  // Predecessors are stored as ids, but the bar's note names them by WBS code.
  const codes = new Map(tasks.map(({ taskId, wbsCode }) => [taskId, wbsCode]));
  return tasks.flatMap((task) => {
    const { baselineStart: start, baselineEnd: end, isMilestone, depth } = task;
    const days = plannedDays(task);
    // A bar needs planned days, and also a duration unless it is a milestone. A duration of 0
    // counts as none here, so such a task is dropped unless it is a milestone.
    if (!days || !(task.durationDays || isMilestone)) return [];
    // Days from the baseline end to the planned end. A slip of 3 adds "3d behind" and turns the
    // bar to the warning tone. Finishing on time or early, or having no baseline end, leaves the
    // bar with its status tone and no note.
    const slip = end ? daysBetween(end, days.end) : 0;
    // Ids that are not in this plan are skipped. Predecessors coded 1.2 and 1.3 give "after 1.2,
    // 1.3"; with none the text is empty or undefined, and the note is left out.
    const after = task.predecessorIds?.flatMap((id) => codes.get(id) ?? []).join(', ');
    return {
      ...days,
      id: task.taskId,
      label: `${task.wbsCode} ${task.title}`,
      detail: dotted(
        planStatuses.label(task.status),
        slip > 0 && lang(`${slip}d behind`, `nyuma siku ${slip}`),
        after && lang(`after ${after}`, `baada ya ${after}`),
      ),
      depth,
      isMilestone,
      percent: progressOf(task) ?? 0,
      tone: slip > 0 ? 'warning' : planStatuses.look(task.status).tone,
      baseline: start && end ? { start, end } : undefined,
    };
  });
}

function PlanTimeline({ project }: { project: Project }) {
  const plan = companyData.useList('GET /teamwork/projects/:projectId/wbs', 'tasks', {
    params: { projectId: project.projectId },
  });
  // Explains the baseline line, so it is shown only once some task has a baseline start.
  const key = lang('The thin grey line is the baseline.', 'Mstari mwembamba wa kijivu ni mpango wa awali.');
  return (
    <>
      <Toolbar
        actions={
          plan.data?.some((task) => task.baselineStart) && (
            <Text size="small" tone="neutral">
              {key}
            </Text>
          )
        }
      >
        <ScaleSelect />
      </Toolbar>
      <Loaded
        resource={plan}
        failed={lang('The work breakdown could not be loaded.', 'Mchanganuo wa kazi haukupakiwa.')}
      >
        {(tasks) => (
          <GanttChart
            bars={barsOf(tasks)}
            empty={lang(
              'Only tasks with a date and a duration appear on the timeline.',
              'Ratiba huonyesha kazi zenye tarehe na muda tu.',
            )}
            onOpen={(taskId) => (may('editPlan') ? editTaskModal(project, taskId) : openTaskDetail(taskId))}
          />
        )}
      </Loaded>
    </>
  );
}

export function View() {
  return <ProjectScreen title={TITLES.gantt()} Body={PlanTimeline} />;
}
