/*
 * Lists the open project's tasks as an indented table, with the project's overall progress above
 * it. One request brings both the tasks and that overall percentage. Users who may edit the plan
 * can add a task from the screen's main action or edit one from its row, both through the plan
 * task form.
 */
import type { OutlinedTask, Project } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { figureColumn, pct, qty } from '../project-columns.tsx';
import { may } from '../project-data.ts';
import { ProjectScreen } from '../project-screen.tsx';
import { TITLES } from '../project-sections.ts';
import { planStatuses, PROJECT_WORDS } from '../project-terms.ts';
import { editTaskModal, openPlanTaskForm } from './plan-task-form.tsx';

/**
 * Pixels for each level of depth, so a task at depth 2 starts 28 pixels in.
 */
const INDENT = 14;

/**
 * Top-level tasks have depth 0: they are not indented and are drawn strong.
 */
function IndentedTitle({ task }: { task: OutlinedTask }) {
  return (
    <div style={{ paddingLeft: `${task.depth * INDENT}px` }}>
      {task.isMilestone && <span title={lang('Milestone', 'Hatua muhimu')}>◆ </span>}
      <Text strong={task.depth === 0}>{task.title}</Text>
    </div>
  );
}

/**
 * Tests for a number and not for truthiness, so that a progress of 0 shows as 0.0% and only a
 * missing one gets the "no tasks" wording.
 */
function progressText(percent: number | undefined): string {
  const none = lang('— (no tasks with progress yet)', '— (bado hakuna kazi yenye maendeleo)');
  return `${PROJECT_WORDS.progress()}: ${typeof percent === 'number' ? pct(percent) : none}`;
}

/**
 * In the progress column a task's own percentage comes first, even when it is 0. A completed task
 * without one shows 100%, and one in another status shows as not reported.
 */
function Breakdown({ project }: { project: Project }) {
  // The whole answer is kept, not just its list, because `percentComplete` sits beside `tasks`.
  // `partOf` then hands the table the tasks alone.
  const plan = companyData.useResource('GET /teamwork/projects/:projectId/wbs', {
    params: { projectId: project.projectId },
  });
  return (
    <RecordList<OutlinedTask>
      source={partOf(plan, ({ tasks }) => tasks)}
      rowKey={(task) => task.taskId}
      pageSize={100}
      actions={plan.data && <Text strong>{progressText(plan.data.percentComplete)}</Text>}
      empty={lang('No tasks on this project yet.', 'Bado hakuna kazi kwenye mradi huu.')}
      failed={lang('The work breakdown could not be loaded.', 'Mchanganuo wa kazi haukupakiwa.')}
      columns={[
        textColumn('WBS', (task) => task.wbsCode, { tone: () => 'neutral', phone: 'hidden' }),
        {
          header: WORDS.description(),
          phone: 'title',
          // The plain title, without the indent and the milestone mark that `cell` draws around
          // it.
          value: (task) => task.title,
          cell: (task) => <IndentedTitle task={task} />,
        },
        badgeColumn(WORDS.status(), (task) => planStatuses.look(task.status)),
        textColumn(lang('Assignee', 'Mhusika'), (task) => task.assignedToName, { phone: 'hidden' }),
        figureColumn(lang('Duration', 'Muda'), (task) => task.durationDays, {
          // `qty` keeps up to three decimals, so half a day is not rounded away.
          format: (days) => lang(`${qty(days)}d`, `siku ${qty(days)}`),
          unset: lang('No duration recorded', 'Muda haujarekodiwa'),
        }),
        figureColumn(
          PROJECT_WORDS.progress(),
          (task) => task.percentComplete ?? (task.status === 'completed' ? 100 : undefined),
          { format: pct, unset: lang('Not reported', 'Hayajaripotiwa') },
        ),
        dateColumn(PROJECT_WORDS.start(), (task) => task.startDate, { phone: 'hidden' }),
        dateColumn(PROJECT_WORDS.due(), (task) => task.dueDate),
      ]}
      rowActions={(task) => [
        may('editPlan') && { label: WORDS.edit(), run: () => editTaskModal(project, task.taskId) },
      ]}
    />
  );
}

/**
 * `ProjectScreen` calls `run` with the open project and nothing else. `openPlanTaskForm` therefore
 * gets no stored task and opens a blank form.
 */
export function View() {
  return (
    <ProjectScreen
      title={TITLES.wbs()}
      mainAction={may('editPlan') && { label: lang('Add Tasks', 'Ongeza Kazi'), run: openPlanTaskForm }}
      Body={Breakdown}
    />
  );
}
