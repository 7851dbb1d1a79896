import { addDays, today } from '#contract/calendar-day.ts';
import { journeyInput, taskStatusInput, type JourneyType, type LifecycleTask } from '#contract/hr-payroll/checklist.ts';
import { defineArea } from '#server/platform/area.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { HR_AREA } from '../hr-access.ts';
import { employees } from './employees.ts';

const CHECKLISTS: Record<JourneyType, [title: string, assigneeRole: string, dueInDays: number][]> = {
  onboarding: [
    ['Sign the employment contract', 'HR', 0],
    ['Collect NIDA, TIN and certificates', 'HR', 2],
    ['Issue ID card, tools and logins', 'Admin', 2],
    ['Record bank or mobile money details', 'Finance', 3],
    ['Give the safety and policy induction', 'Manager', 5],
    ['Register with NSSF and WCF', 'HR', 7],
    ['Agree goals for the probation period', 'Manager', 14],
    ['Hold the first month review', 'Manager', 30],
  ],
  offboarding: [
    ['File the resignation or termination letter', 'HR', 0],
    ['Hand over duties', 'Manager', 7],
    ['Hold the exit interview', 'HR', 10],
    ['Return company property and close logins', 'Admin', 14],
    ['Calculate and pay the final settlement', 'Finance', 14],
    ['Issue the certificate of service', 'HR', 14],
    ['Notify NSSF', 'HR', 21],
  ],
};

const tasks = defineCollection<LifecycleTask, 'taskId'>({
  name: 'hr-lifecycle-tasks',
  module: 'hr_payroll',
  noun: 'checklist task',
  idField: 'taskId',
  indexes: ['employeeId'],
});

export const checklistsArea = defineArea({
  ...HR_AREA,
  routes: [
    serve('GET /hr-payroll/lifecycle-tasks', (context) => {
      const { employeeId, journeyType } = context.query;
      return {
        tasks: tasks.list(context, { employeeId }).filter((task) => !journeyType || task.journeyType === journeyType),
      };
    }),

    serve('POST /hr-payroll/lifecycle-journeys', { body: journeyInput }, (context) => {
      const { body } = context;
      employees.get(context, body.employeeId);
      if (tasks.findBy(context, body)) refuse(409, 'journey_exists', 'This checklist has already been started.');
      const created = CHECKLISTS[body.journeyType].map(([title, assigneeRole, dueInDays]) =>
        tasks.insert(context, {
          ...body,
          title,
          assigneeRole,
          dueDate: addDays(today(), dueInDays),
          status: 'pending',
        }),
      );
      return reply(201, { tasks: created });
    }),

    serve('POST /hr-payroll/lifecycle-tasks/:taskId/status', { body: taskStatusInput }, (context) =>
      tasks.update(context, context.params.taskId, { ...context.body, completedByUserId: context.userId }),
    ),
  ],
});
