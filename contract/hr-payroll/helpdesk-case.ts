import * as v from 'valibot';
import type { OfEmployee } from './employee.ts';
import { optionalText, requiredText, text } from './input-fields.ts';

export const caseStatus = v.picklist(['open', 'in-progress', 'resolved', 'closed']);

export type CaseStatus = v.InferOutput<typeof caseStatus>;

export const caseInput = v.object({
  subject: requiredText,
  category: v.optional(text, 'general'),
  priority: v.optional(v.picklist(['low', 'medium', 'high', 'urgent']), 'medium'),
  description: optionalText,
});

export type CaseInput = v.InferOutput<typeof caseInput>;

export interface HelpdeskCase extends CaseInput, OfEmployee {
  caseId: string;
  caseNumber: string;
  status: CaseStatus;
}
