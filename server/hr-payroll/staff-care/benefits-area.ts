/*
 * Keeps the benefit plans of a company and the enrolments of employees in them. An enrolment is
 * checked against its plan and against the employee's active enrolments before it is stored, and
 * it carries its own copy of the plan's name and type. It is ended by a change of status and not
 * deleted, so the record of it stays.
 */
import {
  benefitPlanInput,
  enrolmentInput,
  type BenefitEnrolment,
  type BenefitPlan,
} from '#contract/hr-payroll/benefit.ts';
import { defineArea } from '#server/platform/area.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { HR_AREA } from '../hr-access.ts';
import { forEmployee } from '../people/employees.ts';

const plans = defineCollection<BenefitPlan, 'planId'>({
  name: 'hr-benefit-plans',
  module: 'hr_payroll',
  noun: 'benefit plan',
  idField: 'planId',
});

const enrolments = defineCollection<BenefitEnrolment, 'enrolmentId'>({
  name: 'hr-benefit-enrolments',
  module: 'hr_payroll',
  noun: 'enrolment',
  idField: 'enrolmentId',
});

export const benefitsArea = defineArea({
  ...HR_AREA,
  routes: [
    serveCollection(plans, {
      path: '/hr-payroll/benefit-plans',
      listKey: 'plans',
      body: benefitPlanInput,
      omit: ['read', 'update', 'delete'],
    }),

    serveCollection(enrolments, {
      path: '/hr-payroll/benefit-enrolments',
      listKey: 'enrolments',
      omit: ['read', 'update', 'delete'],
      body: enrolmentInput,
      // Runs before an enrolment is stored, and what it returns is the record that is kept.
      prepare(context, input) {
        const { employeeId, planId } = input;
        const plan = plans.get(context, planId);
        // Only an active enrolment stands in the way, so an employee whose enrolment in this plan
        // has ended can join again.
        if (enrolments.findBy(context, { employeeId, planId, status: 'active' })) {
          refuse(409, 'already_enrolled', [
            'This employee is already in this plan.',
            'Mfanyakazi huyu tayari yuko kwenye mpango huu.',
          ]);
        }
        // The input is spread first, so the employee details, plan details and status set here win
        // over fields of the same name in the request.
        return {
          ...input,
          ...forEmployee(context, employeeId),
          planName: plan.name,
          benefitType: plan.type,
          status: 'active' as const,
        };
      },
    }),

    serve('POST /hr-payroll/benefit-enrolments/:enrolmentId/end', (context) =>
      enrolments.update(context, context.params.enrolmentId, { status: 'ended' }),
    ),
  ],
});
