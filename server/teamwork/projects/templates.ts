/*
 * Saves the plan of one project as a template and builds it again in another. Saving turns task
 * dates into days from the project's start, and applying adds those days to the start of the new
 * project. The old task ids stay in the template merely to tie its tasks together, and are
 * exchanged for new ones when it is applied. Bill items and budget lines are copied along with the
 * tasks.
 */
import * as v from 'valibot';
import { addDays, daysBetween } from '#contract/calendar-day.ts';
import { type BoqItemInput, boqItemInput, type BudgetLine, currentBudget } from '#contract/teamwork/project-money.ts';
import type { Project, templateInput } from '#contract/teamwork/project.ts';
import { plannedDays } from '#contract/teamwork/task-plan.ts';
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { newId } from '#server/platform/store/ids.ts';
import { tasks } from '../tasks.ts';
import { boqItems, budgetLines } from './project-records.ts';

type TemplateInput = v.InferOutput<typeof templateInput>;

/** What is planned of a task, with its dates as days from the project's start. */
function asPlanned(task: TeamworkTask, projectStart: string | undefined) {
  // Status and assignee are not picked, so a template carries no progress and no people.
  const { taskId, title, description, durationDays, sectionName, isMilestone, parentTaskId, predecessorIds } = task;
  // A task that starts on 4 March in a project from 1 March gets an offset of 3. Without either
  // date there is no offset.
  const offset = (day?: string) => (projectStart && day ? daysBetween(projectStart, day) : undefined);
  return {
    fields: { title, description, durationDays, sectionName, isMilestone },
    links: { taskId, parentTaskId, predecessorIds },
    startOffset: offset(task.startDate),
    dueOffset: offset(task.dueDate),
  };
}

interface Template extends TemplateInput {
  templateId: string;
  tasks: ReturnType<typeof asPlanned>[];
  items: BoqItemInput[];
  budget: BudgetLine[];
}

export const templates = defineCollection<Template, 'templateId'>({
  name: 'teamwork-templates',
  module: 'teamwork',
  noun: 'template',
  idField: 'templateId',
});

export function saveTemplate(context: TenantContext, { projectId, startDate }: Project, input: TemplateInput) {
  const planned = tasks.list(context, { projectId });
  // Stands in for a missing project start. The days are sorted as text, tasks without planned days
  // add nothing, and with none planned the result is undefined, which leaves the offsets out.
  const [firstPlannedDay] = planned.flatMap((task) => plannedDays(task)?.start ?? []).sort();
  return templates.insert(context, {
    ...input,
    tasks: planned.map((task) => asPlanned(task, startDate || firstPlannedDay)),
    items: boqItems.list(context, { projectId }).map((item) => v.parse(boqItemInput, item)),
    budget: budgetLines
      .list(context, { projectId })
      .map((line) => ({ costCode: line.costCode, budgetAmount: currentBudget(line) })),
  });
}

export function applyTemplate(context: TenantContext, { projectId, startDate }: Project, templateId: string): void {
  const template = templates.get(context, templateId);
  // The new ids are made before the first insert, since a task may name a parent or predecessor
  // that comes later in the list.
  const newIds = new Map(template.tasks.map(({ links }) => [links.taskId, newId('task')]));
  // The offset is compared with undefined because 0, the first day of the project, is a valid one.
  // A project without a start date gets its tasks undated.
  const dayAt = (offset?: number) => (startDate && offset !== undefined ? addDays(startDate, offset) : undefined);

  // A link to a task that is not in the template finds no new id: such a parent becomes undefined,
  // and such a predecessor is dropped from the list.
  for (const { fields, links, startOffset, dueOffset } of template.tasks) {
    tasks.insert(context, {
      ...fields,
      projectId,
      status: 'pending',
      taskId: newIds.get(links.taskId),
      parentTaskId: newIds.get(links.parentTaskId ?? ''),
      predecessorIds: links.predecessorIds?.flatMap((id) => newIds.get(id) ?? []),
      startDate: dayAt(startOffset),
      dueDate: dayAt(dueOffset),
    });
  }
  for (const item of template.items) boqItems.insert(context, { ...item, projectId });
  for (const line of template.budget) budgetLines.insert(context, { ...line, projectId });
}
