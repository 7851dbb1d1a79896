import * as v from 'valibot';
import { optionalText, requiredText } from './input-fields.ts';

export const departmentInput = v.object({
  name: requiredText,
  code: optionalText,
  costCenter: optionalText,
  headEmployeeId: optionalText,
  description: optionalText,
});

/** Employees carry a department's or a title's name, not its id: deleting one changes no employee. */
export interface Department extends v.InferOutput<typeof departmentInput> {
  departmentId: string;
}

export const jobTitleInput = v.object({ name: requiredText });

export interface JobTitle {
  jobTitleId: string;
  name: string;
}
