/*
 * Stores the finished end-of-day runs, which `runEndOfDay` searches by date before starting
 * another.
 */
import type { EodRun } from '#contract/microfinance/office/office-records.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const eodRuns = defineCollection<EodRun, 'eodRunId'>({
  name: 'mf-eod-runs',
  module: 'microfinance',
  noun: 'eod run',
  idField: 'eodRunId',
});
