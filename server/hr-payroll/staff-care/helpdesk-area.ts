/*
 * Keeps the questions and complaints that employees bring to HR as numbered cases. HR's route and
 * the employee portal both file them through openCase, and HR alone moves them on from here. The
 * order of the options in caseStatus is the path a case follows, so reordering that list changes
 * which moves are allowed.
 */
import * as v from 'valibot';
import type { OfEmployee } from '#contract/hr-payroll/employee.ts';
import { caseInput, caseStatus, type CaseInput, type HelpdeskCase } from '#contract/hr-payroll/helpdesk-case.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInEnglish, statusInSwahili } from '#server/platform/status-words.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { HR_AREA } from '../hr-access.ts';
import { forEmployee } from '../people/employees.ts';

export const cases = defineCollection<HelpdeskCase, 'caseId'>({
  name: 'hr-cases',
  module: 'hr_payroll',
  noun: 'case',
  idField: 'caseId',
});

/**
 * Number and status are set after the input and the employee, so every new case starts as open
 * whatever the request holds.
 */
export function openCase(context: TenantContext, employee: OfEmployee, input: CaseInput): HelpdeskCase {
  return cases.insert(context, { ...input, ...employee, caseNumber: nextNumber(context, 'HRC-'), status: 'open' });
}

export const helpdeskArea = defineArea({
  ...HR_AREA,
  routes: [
    serve('GET /hr-payroll/cases', (context) => {
      // The filter is optional: with no status in the query, all cases are listed.
      const { status } = context.query;
      return {
        cases: cases
          .list(context)
          .filter((record) => !status || record.status === status)
          .toReversed(),
      };
    }),

    serve('POST /hr-payroll/cases', { body: v.object({ ...caseInput.entries, employeeId: v.string() }) }, (context) =>
      reply(201, openCase(context, forEmployee(context, context.body.employeeId), context.body)),
    ),

    serve('POST /hr-payroll/cases/:caseId/status', { body: v.object({ status: caseStatus }) }, (context) => {
      const { caseId, status } = cases.get(context, context.params.caseId);
      // The one status allowed next. For a case at the last option this is undefined, which no
      // validated status can equal, so a finished case is refused any further move.
      const next = caseStatus.options[caseStatus.options.indexOf(status) + 1];
      // Skipping a step, going back and repeating the current status all end in this 409.
      if (context.body.status !== next)
        refuse(409, 'case_out_of_step', [
          `This case is ${statusInEnglish(status)}, and moves one step at a time.`,
          `Hali ya suala hili ni "${statusInSwahili(status)}", na hubadilika hatua moja baada ya nyingine.`,
        ]);
      // The body schema has just the status, so nothing else on the case can change through this
      // route.
      return cases.update(context, caseId, context.body);
    }),
  ],
});
