/*
 * Stores visas and recruiting tasks and serves both through the generic collection routes. Visas
 * get the full set of routes, while tasks have no delete route.
 */
import { recruitingTaskInput, type RecruitingTask } from '#contract/recruiting/task.ts';
import { visaInput, type Visa } from '#contract/recruiting/visa.ts';
import { HR_AREA } from '#server/hr-payroll/hr-access.ts';
import { defineArea } from '#server/platform/area.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { candidates } from './records.ts';

/**
 * The collection is not exported, unlike the candidates in `records.ts`, so code that needs visas
 * has to go through the routes below.
 */
const visas = defineCollection<Visa, 'visaId'>({
  name: 'recruiting-visas',
  module: 'hr_payroll',
  noun: 'visa',
  idField: 'visaId',
});

const tasks = defineCollection<RecruitingTask, 'taskId'>({
  name: 'recruiting-tasks',
  module: 'hr_payroll',
  noun: 'recruiting task',
  idField: 'taskId',
});

export const followUpArea = defineArea({
  ...HR_AREA,
  routes: [
    serveCollection(visas, {
      path: '/hr-payroll/visas',
      listKey: 'visas',
      body: visaInput,
      // A visa may stand without a candidate, so the lookup runs only when one is named.
      afterSave(context, { candidateId }) {
        if (candidateId) candidates.get(context, candidateId);
      },
    }),
    serveCollection(tasks, {
      path: '/hr-payroll/recruiting/tasks',
      listKey: 'tasks',
      omit: ['delete'],
      body: recruitingTaskInput,
    }),
  ],
});
