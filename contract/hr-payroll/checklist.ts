/*
 * Checks the start of an onboarding or offboarding journey and the status change of a task in it.
 */
import * as v from 'valibot';
import { requiredLongText } from '#contract/field-shapes.ts';

export const journeyInput = v.object({
  employeeId: requiredLongText,
  journeyType: v.picklist(['onboarding', 'offboarding']),
});

export type JourneyType = v.InferOutput<typeof journeyInput>['journeyType'];

export const taskStatusInput = v.object({ status: v.picklist(['pending', 'completed']) });

/**
 * Both checked shapes are merged, so each task repeats its employee and journey type.
 */
export interface LifecycleTask extends v.InferOutput<typeof journeyInput>, v.InferOutput<typeof taskStatusInput> {
  taskId: string;
  title: string;
  assigneeRole: string;
  dueDate?: string;
  completedByUserId?: string;
}
