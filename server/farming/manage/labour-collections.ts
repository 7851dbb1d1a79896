import type { FarmWorker, WorkLogEntry } from '#contract/farming/manage/labour-records.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const farmWorkers = defineCollection<FarmWorker, 'workerId'>({
  name: 'farming-workers',
  module: 'contract_farming',
  noun: 'worker',
  idField: 'workerId',
});

export const workLog = defineCollection<WorkLogEntry, 'logId'>({
  name: 'farming-work-log',
  module: 'contract_farming',
  noun: 'work log entry',
  idField: 'logId',
  idPrefix: 'log',
});
