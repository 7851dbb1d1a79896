import * as v from 'valibot';
import type { OfEmployee } from './employee.ts';
import { amount, day, optionalText, requiredText, text } from './input-fields.ts';

/** Contributions are monthly. */
export const benefitPlanInput = v.object({
  name: requiredText,
  type: v.optional(text, 'other'),
  provider: optionalText,
  employerContribution: v.optional(amount, 0),
  employeeContribution: v.optional(amount, 0),
});

export interface BenefitPlan extends v.InferOutput<typeof benefitPlanInput> {
  planId: string;
}

export const enrolmentInput = v.object({
  employeeId: requiredText,
  planId: requiredText,
  effectiveDate: day,
  dependants: v.optional(v.pipe(amount, v.integer()), 0),
});

export interface BenefitEnrolment extends v.InferOutput<typeof enrolmentInput>, OfEmployee {
  enrolmentId: string;
  planName: string;
  benefitType: string;
  status: 'active' | 'ended';
}
