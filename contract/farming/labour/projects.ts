/*
 * Describes farm projects with their tasks, stage events, attachments and custom fields, as
 * schemas for sending and types for reading. Tasks are a flat list in which each may name its
 * parent, and `taskTree` puts them in display order with their depth. What a task depends on is
 * sent inside the task but read back as separate pairs beside the tasks.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { day, optionalLongText, optionalText, requiredName, shortText } from '../../field-shapes.ts';
import { clearableAmount, clearableDay, customValues } from './labour-records.ts';

/**
 * The limit holds on both sides and is itself allowed: `degrees(90)` takes -90 to 90 and refuses
 * 90.1. Null or a missing value means no position.
 */
const degrees = (most: number) => v.nullish(v.pipe(v.number(), v.minValue(-most), v.maxValue(most)));

export const projectInput = v.object({
  name: requiredName(inBoth(['Project name is required', 'Jina la mradi linahitajika'])),
  code: optionalText,
  seasonLabel: optionalText,
  cropName: optionalText,
  cropVariety: optionalText,
  areaAcres: clearableAmount,
  description: optionalLongText,
  gpsLat: degrees(90),
  gpsLng: degrees(180),
  plannedStartDate: clearableDay,
  plannedEndDate: clearableDay,
  budgetTzs: clearableAmount,
  status: v.optional(shortText, 'draft'),
  currentStage: optionalText,
  linkedPlotLabel: optionalText,
  notes: optionalLongText,
  customFields: customValues,
});

export type FarmProject = v.InferOutput<typeof projectInput> & { projectId: string };

/**
 * A task sent without them gets the status `pending` and an empty `dependsOn`. `percentComplete`
 * may be missing but not null, unlike the dates and costs.
 */
export const taskInput = v.object({
  name: requiredName(inBoth(['Task name is required', 'Jina la kazi linahitajika'])),
  parentTaskId: optionalText,
  wbsCode: optionalText,
  plannedStartDate: clearableDay,
  plannedEndDate: clearableDay,
  percentComplete: v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(100))),
  plannedCostTzs: clearableAmount,
  actualCostTzs: clearableAmount,
  status: v.optional(shortText, 'pending'),
  /** The tasks that must finish before this one starts. */
  dependsOn: v.optional(v.array(v.string()), []),
});

export type ProjectTask = Omit<v.InferOutput<typeof taskInput>, 'dependsOn'> & { taskId: string };

/**
 * One record for each prerequisite: task `c` that depends on `a` and `b` takes two.
 */
export interface TaskDependency {
  taskId: string;
  dependsOnTaskId: string;
}

export const stageInput = v.object({
  stage: requiredName(),
  title: requiredName(),
  description: optionalLongText,
  eventDate: day,
});

/**
 * A stage that was sent in has the same shape as an event that is read back. `inputName` is not
 * part of that request, so it may be missing.
 */
export type AgronomicEvent = v.InferOutput<typeof stageInput> & { eventId: string; inputName?: string };

export const attachmentInput = v.object({
  projectId: v.string(),
  name: requiredName(),
  fileName: requiredName(),
  mimeType: shortText,
  dataUrl: v.string(),
  gpsLat: degrees(90),
  gpsLng: degrees(180),
});

/**
 * The content is left out here. It is fetched by `attachmentId` through a request of its own,
 * which replies with a Blob.
 */
export interface ProjectAttachment extends Omit<v.InferOutput<typeof attachmentInput>, 'dataUrl'> {
  attachmentId: string;
  size?: number;
}

/**
 * Only the project is certain. `agronomicEvents` and `events` hold the same type, and a reader has
 * to allow for either being absent.
 */
export interface ProjectDetail {
  project: FarmProject;
  tasks?: ProjectTask[];
  dependencies?: TaskDependency[];
  agronomicEvents?: AgronomicEvent[];
  events?: AgronomicEvent[];
  attachments?: ProjectAttachment[];
}

/** Each task followed by those under it. */
export function taskTree(tasks: readonly ProjectTask[]): { task: ProjectTask; depth: number; isParent: boolean }[] {
  // Tasks without a parent are grouped under the empty string, where the walk starts. Grouping
  // once makes each step down a lookup instead of another search.
  const children = Map.groupBy(tasks, ({ parentTaskId }) => parentTaskId || '');
  // Goes depth first and stops where a task has no children. A task whose parent is not in the
  // list, or whose parents form a circle, is never reached and so is left out. The return type is
  // written out because the function calls itself.
  const under = (parentId: string, depth: number): ReturnType<typeof taskTree> =>
    (children.get(parentId) ?? []).flatMap((task) => [
      { task, depth, isParent: children.has(task.taskId) },
      ...under(task.taskId, depth + 1),
    ]);
  // With B under A, and C on its own, the result is A at depth 0, B at 1 and C at 0, and only A is
  // a parent.
  return under('', 0);
}

/**
 * `isRequired` has no default and must be sent, while a missing `fieldType` becomes `text`.
 */
export const fieldDefInput = v.object({
  entityType: requiredName(),
  fieldLabel: requiredName(inBoth(['Field label required', 'Jina la sehemu linahitajika'])),
  fieldLabelSw: optionalText,
  fieldType: v.optional(shortText, 'text'),
  optionsJson: v.optional(v.array(shortText)),
  defaultValue: optionalText,
  isRequired: v.boolean(),
});

export interface CustomFieldDef extends Omit<v.InferOutput<typeof fieldDefInput>, 'optionsJson'> {
  fieldDefId: string;
  fieldKey: string;
  /**
   * Either a bare list or one wrapped in an object, so a reader has to check which it got. The
   * inherited field is omitted above because an interface cannot widen it.
   */
  optionsJson?: string[] | { options?: string[] };
  helpText?: string;
}
