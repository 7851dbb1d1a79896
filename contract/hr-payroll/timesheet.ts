import * as v from 'valibot';
import type { OfEmployee } from './employee.ts';
import { day, optionalText, positiveAmount, requiredText } from './input-fields.ts';

export const timesheetInput = v.object({
  employeeId: requiredText,
  date: day,
  project: requiredText,
  client: optionalText,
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
