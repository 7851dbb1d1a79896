import * as v from 'valibot';
import { requiredText } from './input-fields.ts';

export const journeyInput = v.object({
  employeeId: requiredText,
  journeyType: v.picklist(['onboarding', 'offboarding']),
});

export type JourneyType = v.InferOutput<typeof journeyInput>['journeyType'];

export const taskStatusInput = v.object({ status: v.picklist(['pending', 'completed']) });

export interface LifecycleTask extends v.InferOutput<typeof journeyInput>, v.InferOutput<typeof taskStatusInput> {
  taskId: string;
  title: string;
  assigneeRole: string;
  dueDate?: string;
  completedByUserId?: string;
}
