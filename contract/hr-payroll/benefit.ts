/*
 * Checks benefit plans and the enrolment of employees in them. The record types extend the checked
 * output, and an enrolment carries its plan's name and type beside `planId`.
 */
import * as v from 'valibot';
import { amount, day, longText, optionalLongText, requiredLongText } from '#contract/field-shapes.ts';
import type { OfEmployee } from './employee.ts';

/** Contributions are monthly. */
export const benefitPlanInput = v.object({
  name: requiredLongText,
  type: v.optional(longText, 'other'),
  provider: optionalLongText,
  employerContribution: v.optional(amount, 0),
  employeeContribution: v.optional(amount, 0),
});

export interface BenefitPlan extends v.InferOutput<typeof benefitPlanInput> {
  planId: string;
}

/**
 * `dependants` is a count: `v.integer()` refuses 1.5, and a missing one becomes 0.
 */
export const enrolmentInput = v.object({
  employeeId: requiredLongText,
  planId: requiredLongText,
  effectiveDate: day,
  dependants: v.optional(v.pipe(amount, v.integer()), 0),
});

export interface BenefitEnrolment extends v.InferOutput<typeof enrolmentInput>, OfEmployee {
  enrolmentId: string;
  planName: string;
  benefitType: string;
  status: 'active' | 'ended';
}
