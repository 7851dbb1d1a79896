import * as v from 'valibot';
import { day, optionalLongText, positiveAmount, requiredLongText } from '#contract/field-shapes.ts';
import type { OfEmployee } from './employee.ts';

export const timesheetInput = v.object({
  employeeId: requiredLongText,
  date: day,
  project: requiredLongText,
  client: optionalLongText,
  hours: v.pipe(positiveAmount, v.maxValue(24, 'A day has at most 24 hours.')),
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
