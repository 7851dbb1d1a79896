/*
 * Keeps the goals of employees and the check-ins on them. A goal's first status follows from its
 * progress, and a check-in may move it on by progress alone or name a status outright.
 */
import { checkInInput, goalInput, type Goal } from '#contract/hr-payroll/goal.ts';
import { defineArea } from '#server/platform/area.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { HR_AREA } from '../hr-access.ts';
import { forEmployee } from '../people/employees.ts';

export const goals = defineCollection<Goal, 'goalId'>({
  name: 'hr-goals',
  module: 'hr_payroll',
  noun: 'goal',
  idField: 'goalId',
});

const firstStatus = (progress: number): Goal['status'] => (progress > 0 ? 'in-progress' : 'not-started');

export const goalsArea = defineArea({
  ...HR_AREA,
  routes: [
    serveCollection(goals, {
      path: '/hr-payroll/goals',
      listKey: 'goals',
      filters: ['employeeId'],
      omit: ['read', 'update'],
      body: goalInput,
      // The status is worked out after the input is spread, so a goal created with progress 20
      // starts as in-progress and one with 0 as not-started.
      prepare: (context, input) => ({
        ...input,
        ...forEmployee(context, input.employeeId),
        status: firstStatus(input.progress),
      }),
    }),

    serve('PATCH /hr-payroll/goals/:goalId', { body: checkInInput }, (context) => {
      const goal = goals.get(context, context.params.goalId);
      const { progress, status, note } = context.body;
      // Progress can start a goal but not send it back: not-started with progress 30 becomes
      // in-progress, while an in-progress goal set to 0 stays as it is.
      const kept = goal.status === 'not-started' ? firstStatus(progress) : goal.status;
      // A status in the request wins over the derived one, and an empty note keeps the earlier
      // note.
      return goals.update(context, goal.goalId, { progress, status: status ?? kept, note: note || goal.note });
    }),
  ],
});
