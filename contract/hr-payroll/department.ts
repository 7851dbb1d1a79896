import * as v from 'valibot';
import { optionalLongText, requiredLongText } from '#contract/field-shapes.ts';

export const departmentInput = v.object({
  name: requiredLongText,
  code: optionalLongText,
  costCenter: optionalLongText,
  headEmployeeId: optionalLongText,
  description: optionalLongText,
});

/** The form sends all of it, and an empty text for what was left out. */
export type DepartmentInput = Required<v.InferOutput<typeof departmentInput>>;

/** Employees carry a department's or a title's name, not its id: deleting one changes no employee. */
export interface Department extends v.InferOutput<typeof departmentInput> {
  departmentId: string;
}

export const jobTitleInput = v.object({ name: requiredLongText });

export interface JobTitle {
  jobTitleId: string;
  name: string;
}
