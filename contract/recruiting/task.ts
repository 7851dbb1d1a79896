import * as v from 'valibot';
import { optionalDay, optionalLongText, requiredLongText } from '#contract/field-shapes.ts';

export const recruitingTaskInput = v.object({
  title: requiredLongText,
  dueDate: optionalDay,
  assignedToUserId: optionalLongText,
  status: v.optional(v.picklist(['todo', 'in_progress', 'overdue', 'done']), 'todo'),
});

export interface RecruitingTask extends v.InferOutput<typeof recruitingTaskInput> {
  taskId: string;
}
