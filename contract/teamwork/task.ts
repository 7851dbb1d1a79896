import * as v from 'valibot';
import { documentDay, requiredText } from '../field-shapes.ts';

export const taskStatus = v.picklist(['pending', 'in_progress', 'completed', 'cancelled']);

export const taskInput = v.object({
  title: requiredText(),
  assignedToUserId: v.string(),
  dueDate: v.optional(documentDay),
  priority: v.optional(v.picklist(['low', 'medium', 'high', 'urgent']), 'medium'),
  sourceModule: v.optional(v.string()),
});

export interface TaskAttachment {
  filename?: string;
  contentType?: string;
  /** The bytes, in base64. */
  fileData?: string;
}

export interface TeamworkTask extends v.InferOutput<typeof taskInput> {
  taskId: string;
  status: v.InferOutput<typeof taskStatus>;
  completedByUserId?: string;
  /** The record that the task is about, such as the expense whose receipt it carries. */
  sourceEntityId?: string;
  attachments?: TaskAttachment[];
}
