import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { day, optionalLongText, positiveAmount, requiredLongText } from '#contract/field-shapes.ts';
import type { OfEmployee } from './employee.ts';

export const timesheetInput = v.object({
  employeeId: requiredLongText,
  date: day,
  project: requiredLongText,
  client: optionalLongText,
  hours: v.pipe(positiveAmount, v.maxValue(24, inBoth(['A day has at most 24 hours.', 'Siku haizidi saa 24.']))),
  billable: v.optional(v.boolean(), true),
});

export interface TimesheetEntry extends v.InferOutput<typeof timesheetInput>, OfEmployee {
  entryId: string;
}

export interface TimesheetSummary {
  totalHours: number;
  billableHours: number;
  nonBillableHours: number;
  utilizationPct: number;
}
