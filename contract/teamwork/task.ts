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

export const taskAttachment = v.object({
  filename: v.pipe(v.string(), v.nonEmpty(), v.maxLength(255)),
  contentType: v.optional(v.string()),
  fileData: v.pipe(v.string(), v.nonEmpty()),
});

/** `fileData` is the file's bytes in Base64. */
export interface TaskAttachment extends v.InferOutput<typeof taskAttachment> {
  /** Of a receipt that was fetched from the tax authority's portal. */
  verificationCode?: string;
}

export interface TeamworkTask extends v.InferOutput<typeof taskInput> {
  taskId: string;
  /** Only the server sets `failed`, on a task that it raised for work it could not do. */
  status: v.InferOutput<typeof taskStatus> | 'failed';
  description?: string;
  createdAt?: string;
  updatedAt?: string;
  completedAt?: string;
  completedByUserId?: string;
  /** The record that the task is about, such as the expense whose receipt it carries. */
  sourceEntityId?: string;
  attachments?: TaskAttachment[];
}
