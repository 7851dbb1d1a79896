import * as v from 'valibot';
import { documentDay } from '#contract/accounting/document.ts';

export const taskStatus = v.picklist(['pending', 'in_progress', 'completed', 'cancelled']);

export const taskInput = v.object({
  title: v.pipe(v.string(), v.trim(), v.nonEmpty()),
  assignedToUserId: v.string(),
  dueDate: v.optional(documentDay),
  priority: v.optional(v.picklist(['low', 'medium', 'high', 'urgent']), 'medium'),
  sourceModule: v.optional(v.string()),
});

export interface TeamworkTask extends v.InferOutput<typeof taskInput> {
  taskId: string;
  status: v.InferOutput<typeof taskStatus>;
  completedByUserId?: string;
}
