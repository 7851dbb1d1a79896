/*
 * Checks a new helpdesk case and types the stored one, whose status comes from a picklist that
 * serves as both check and type.
 */
import * as v from 'valibot';
import { longText, optionalLongText, requiredLongText } from '#contract/field-shapes.ts';
import type { OfEmployee } from './employee.ts';

export const caseStatus = v.picklist(['open', 'in-progress', 'resolved', 'closed']);

export type CaseStatus = v.InferOutput<typeof caseStatus>;

/**
 * Has no status field, and `v.object` drops unknown keys, so one sent along is lost.
 */
export const caseInput = v.object({
  subject: requiredLongText,
  category: v.optional(longText, 'general'),
  priority: v.optional(v.picklist(['low', 'medium', 'high', 'urgent']), 'medium'),
  description: optionalLongText,
});

export type CaseInput = v.InferOutput<typeof caseInput>;

export interface HelpdeskCase extends CaseInput, OfEmployee {
  caseId: string;
  caseNumber: string;
  status: CaseStatus;
}
