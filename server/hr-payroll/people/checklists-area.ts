/*
 * Starts and tracks the task lists for employees who join or leave. Starting a journey copies a
 * fixed template into one stored task per step, with due dates counted from that day. From then on
 * the tasks live on their own: they are listed by employee or journey, and their status is updated
 * one at a time.
 */
import { inBoth } from '#contract/both-languages.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { journeyInput, taskStatusInput, type JourneyType, type LifecycleTask } from '#contract/hr-payroll/checklist.ts';
import { defineArea } from '#server/platform/area.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { HR_AREA } from '../hr-access.ts';
import { employees } from './employees.ts';

/**
 * Titles, roles and day counts are copied into the tasks at the start of a journey, so a change
 * here reaches only checklists started afterwards. Each title carries both languages in one
 * string.
 */
const CHECKLISTS: Record<JourneyType, [title: string, assigneeRole: string, dueInDays: number][]> = {
  onboarding: [
    [inBoth(['Sign the employment contract', 'Saini mkataba wa ajira']), 'HR', 0],
    [inBoth(['Collect NIDA, TIN and certificates', 'Kusanya NIDA, TIN na vyeti']), 'HR', 2],
    [inBoth(['Issue ID card, tools and logins', 'Toa kitambulisho, vifaa na akaunti']), 'Admin', 2],
    [inBoth(['Record bank or mobile money details', 'Rekodi taarifa za benki au pesa kwa simu']), 'Finance', 3],
    [inBoth(['Give the safety and policy induction', 'Mweleze usalama na taratibu za kazi']), 'Manager', 5],
    [inBoth(['Register with NSSF and WCF', 'Msajili NSSF na WCF']), 'HR', 7],
    [inBoth(['Agree goals for the probation period', 'Kubalianeni malengo ya kipindi cha majaribio']), 'Manager', 14],
    [inBoth(['Hold the first month review', 'Fanyeni tathmini ya mwezi wa kwanza']), 'Manager', 30],
  ],
  offboarding: [
    [inBoth(['File the resignation or termination letter', 'Hifadhi barua ya kujiuzulu au kuachishwa']), 'HR', 0],
    [inBoth(['Hand over duties', 'Kabidhi majukumu']), 'Manager', 7],
    [inBoth(['Hold the exit interview', 'Fanyeni mahojiano ya kuondoka']), 'HR', 10],
    [inBoth(['Return company property and close logins', 'Rudisha mali ya kampuni na ufunge akaunti']), 'Admin', 14],
    [inBoth(['Calculate and pay the final settlement', 'Kokotoa na ulipe stahiki za mwisho']), 'Finance', 14],
    [inBoth(['Issue the certificate of service', 'Toa cheti cha utumishi']), 'HR', 14],
    [inBoth(['Notify NSSF', 'Ijulishe NSSF']), 'HR', 21],
  ],
};

/**
 * Listing narrows by `employeeId`, hence the index.
 */
const tasks = defineCollection<LifecycleTask, 'taskId'>({
  name: 'hr-lifecycle-tasks',
  module: 'hr_payroll',
  noun: 'checklist task',
  idField: 'taskId',
  indexes: ['employeeId'],
});

/**
 * In the status route `completedByUserId` comes after the spread body, so a value sent by the
 * client cannot replace the id of the caller.
 */
export const checklistsArea = defineArea({
  ...HR_AREA,
  routes: [
    serve('GET /hr-payroll/lifecycle-tasks', (context) => {
      // The store narrows by employee, and the journey type is filtered afterwards in memory;
      // leaving it out keeps the tasks of both journeys.
      const { employeeId, journeyType } = context.query;
      return {
        tasks: tasks.list(context, { employeeId }).filter((task) => !journeyType || task.journeyType === journeyType),
      };
    }),

    serve('POST /hr-payroll/lifecycle-journeys', { body: journeyInput }, (context) => {
      const { body } = context;
      // Called for its refusal alone: an unknown employee stops the request before a task is
      // written.
      employees.get(context, body.employeeId);
      // The body serves as the filter here and is spread into every task below, so a single task
      // from an earlier start is enough to refuse a second one. Changing what is stored from the
      // body would also change what counts as already started.
      if (tasks.findBy(context, body))
        refuse(409, 'journey_exists', [
          'This checklist has already been started.',
          'Orodha hii ya kazi imeshaanzishwa.',
        ]);
      // Offsets are calendar days from today, not from a hire or leaving date. Onboarding started
      // on 2025-03-10 has the contract due that same day and the first month review on 2025-04-09.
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
