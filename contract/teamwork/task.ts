import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalDay, optionalLongText, optionalText, requiredText, trimmedText } from '../field-shapes.ts';

export const taskStatus = v.picklist(['pending', 'in_progress', 'completed', 'cancelled']);
export type TaskStatus = v.InferOutput<typeof taskStatus>;

export const taskInput = v.object({
  title: v.pipe(requiredText(inBoth(['A task needs a title.', 'Kazi inahitaji kichwa.'])), v.maxLength(300)),
  description: optionalLongText,
  status: v.optional(taskStatus),
  priority: v.optional(v.picklist(['low', 'normal', 'medium', 'high', 'urgent'])),
  /** A member's id, or an employee's where they have no sign-in. Empty for nobody. */
  assignedToUserId: optionalText,
  assignedToName: optionalText,
  dueDate: optionalDay,
  sourceModule: optionalText,
  sourceEntityType: optionalText,
  /** The record that the task is about, such as the expense whose receipt it carries. */
  sourceEntityId: optionalText,

  projectId: optionalText,
  startDate: optionalDay,
  durationDays: v.optional(v.pipe(v.number(), v.minValue(0.001), v.maxValue(36_500))),
  percentComplete: v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(100))),
  sectionName: v.optional(v.pipe(trimmedText, v.maxLength(160))),
  isMilestone: v.optional(v.boolean()),
  parentTaskId: optionalText,
  predecessorIds: v.optional(v.array(v.string())),
});
export type TaskInput = v.InferOutput<typeof taskInput>;

/** What raised a task, and its project, never change. */
export const taskChanges = v.partial(
  v.omit(taskInput, ['sourceModule', 'sourceEntityType', 'sourceEntityId', 'projectId']),
);
export type TaskChanges = v.InferOutput<typeof taskChanges>;

export const taskAttachment = v.object({
  filename: v.pipe(v.string(), v.nonEmpty(), v.maxLength(255)),
  contentType: v.optional(v.string()),
  fileData: v.pipe(v.string(), v.nonEmpty()),
});

/** `fileData` is the file's bytes in Base64. */
export interface TaskAttachment extends v.InferOutput<typeof taskAttachment> {
  attachmentId?: string;
  size?: number;
  uploadedAt?: string;
  uploadedByUserId?: string;
  /** Of a receipt that was fetched from the tax authority's portal. */
  verificationCode?: string;
}

export interface TeamworkTask extends Omit<TaskInput, 'status'> {
  taskId: string;
  /** Only the server sets `failed`, on a task that it raised for work it could not do. */
  status: TaskStatus | 'failed';
  createdAt?: string;
  createdByUserId?: string | undefined;
  updatedAt?: string;
  completedAt?: string;
  completedByUserId?: string;
  baselineStart?: string | undefined;
  baselineEnd?: string | undefined;
  attachments?: TaskAttachment[];
}

/** A list that is not narrowed to one source module gives the number of files in place of the files. */
export type ListedTask = Omit<TeamworkTask, 'attachments'> & {
  attachments?: TaskAttachment[] | number;
  /** For one that stands for so many. */
  count?: number;
};

/** The record that raised a task. */
export interface TaskContext {
  title?: string;
  href?: string;
  status?: string;
  customerName?: string | undefined;
  date?: string | undefined;
  amount?: number | undefined;
  currencyCode?: string;
}

export const actionNotice = v.object({
  actionType: v.string(),
  details: v.object({
    sourceModule: v.string(),
    sourceId: requiredText(),
    title: requiredText(),
    description: v.nullish(v.string()),
    assignedTo: v.nullish(v.string()),
    assignedToName: v.nullish(v.string()),
    /** `pending`, `in-progress` or `done`. */
    status: v.nullish(v.string()),
    kind: v.nullish(v.string()),
    cost: v.nullish(v.number()),
  }),
});
export type ActionNotice = v.InferOutput<typeof actionNotice>;
