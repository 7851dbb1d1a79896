import * as v from 'valibot';
import { optionalDay, optionalText, requiredText } from '#contract/hr-payroll/input-fields.ts';

export const recruitingTaskInput = v.object({
  title: requiredText,
  dueDate: optionalDay,
  assignedToUserId: optionalText,
  status: v.optional(v.picklist(['todo', 'in_progress', 'overdue', 'done']), 'todo'),
});

export interface RecruitingTask extends v.InferOutput<typeof recruitingTaskInput> {
  taskId: string;
}
