/*
 * Keeps the piece-rate jobs and the log of work done under them, from entry through review to the
 * point where a settlement takes it. A new entry copies the job's name, unit and rate, so later
 * edits work out the pay from the copy and not from the job. Edits, deletion and review pass
 * through unsettledEntry, which refuses an entry that a settlement holds. Renaming a unit has to
 * reach jobs, entries, expense groups and settlements, because each of them stores its own copy.
 */
import * as v from 'valibot';
import { entryChanges, entryInput, jobInput } from '#contract/farming/labour/labour-records.ts';
import { unitChanges } from '#contract/farming/manage/unit-rename.ts';
import type { FarmingPermission } from '#contract/farming/roles.ts';
import { requiredName } from '#contract/field-shapes.ts';
import { MAX_AMOUNT } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { holds, keptRecords, mayWork, requireRight } from '../farming-rights.ts';
import {
  expenseGroups,
  farmProjects,
  listing,
  pieceRateJobs,
  subjectOf,
  weeklySettlements,
  workLog,
} from './labour-collections.ts';

type EntryContext = MemberContext & { params: { logId: string } };

/**
 * Pay is a whole number: 2.5 units at 333 come to 832.5 and are stored as 833. A job without a
 * rate pays 0. The upper limit is checked after rounding.
 */
function payFor(quantity: number, rate = 0): number {
  const pay = Math.round(quantity * rate);
  return pay <= MAX_AMOUNT
    ? pay
    : refuse(400, 'amount_too_large', ['The quantity is too large.', 'Idadi ni kubwa mno.']);
}

/**
 * Checks the right before the lookup, and returns the stored entry for the caller to work on. A
 * settlement's totals were summed from its entries, so changing one afterwards would make them
 * disagree.
 */
function unsettledEntry(context: EntryContext, word: FarmingPermission) {
  requireRight(context, word);
  const entry = workLog.get(context, context.params.logId);
  if (entry.settlementId)
    refuse(409, 'log_settled', ['This log is already in a settlement.', 'Rekodi hii tayari iko kwenye malipo.']);
  return entry;
}

/**
 * Approving and disputing both start from 'logged'. A disputed entry has to be edited first, which
 * returns it to 'logged'.
 */
function review(context: EntryContext, status: 'approved' | 'disputed') {
  const entry = unsettledEntry(context, 'worklog.approve');
  if (entry.status !== 'logged')
    refuse(409, 'invalid_status', [
      `This log is already ${entry.status}.`,
      `Hali ya rekodi hii tayari ni "${statusInSwahili(entry.status ?? '')}".`,
    ]);
  return { log: workLog.update(context, entry.logId, { status }) };
}

function renameUnit(context: TenantContext, from: string, to: string): void {
  // The test is whether unitChanges puts a unit key in its result, so records that keep their unit
  // are not written.
  const isAffected = (record: object) => 'unit' in unitChanges(record, from, to);
  const renamed = <Row extends object>(record: Row): Row => ({ ...record, ...unitChanges(record, from, to) });

  for (const job of pieceRateJobs.list(context).filter(isAffected))
    pieceRateJobs.update(context, job.jobId, renamed(job));
  // Goes straight to the store, so settled entries are renamed as well. Settlement lines are
  // grouped by unit, and a mix of old and new names would split one line in two.
  for (const entry of workLog.list(context).filter(isAffected)) workLog.update(context, entry.logId, renamed(entry));
  for (const { expenseGroupId, items = [] } of expenseGroups.list(context)) {
    if (items.some(isAffected)) expenseGroups.update(context, expenseGroupId, { items: items.map(renamed) });
  }
  for (const { settlementId, breakdownJson } of weeklySettlements.list(context)) {
    if (!breakdownJson?.lines?.some(isAffected)) continue;
    const lines = breakdownJson.lines.map(renamed);
    // Rebuilds breakdownJson around the new lines, so that a group's splits are kept.
    weeklySettlements.update(context, settlementId, { breakdownJson: { ...breakdownJson, lines } });
  }
}

export const workLogArea = defineArea({
  modules: ['contract_farming'],
  routes: keptRecords([
    serveCollection(pieceRateJobs, {
      path: '/contract-farming/piece-rate-jobs',
      listKey: 'jobs',
      recordKey: 'job',
      omit: ['read', 'delete'],
      body: jobInput,
    }),

    serve('GET /contract-farming/work-log', (context) => {
      const { from, to, workerId, groupId, projectId, linkedActivityId, plotId, subPlotId, status } = context.query;
      const where = {
        workerId,
        groupId,
        projectId,
        linkedActivityId,
        plotId,
        subPlotId,
        status,
        workDate: { from, to },
      };
      // orderBy comes after the spread, so the log is ordered by the day of work whatever listing
      // returns.
      return { logs: workLog.list(context, where, { ...listing(context.query), orderBy: 'workDate' }) };
    }),
    serve('POST /contract-farming/work-log', { admits: mayWork, body: entryInput }, (context) => {
      requireRight(context, 'worklog.create');
      const { body } = context;
      const job = pieceRateJobs.get(context, body.pieceRateJobId);
      if (!job.isActive) refuse(409, 'job_inactive', ['This job is no longer active.', 'Kazi hii haitumiki tena.']);
      if (body.projectId) farmProjects.get(context, body.projectId);
      // What subjectOf and the job supply comes after the body and wins over it. Work logged by
      // someone who may approve it is approved at once, ready for a run.
      const log = workLog.insert(context, {
        ...body,
        ...subjectOf(context, body),
        pieceRateJobName: job.jobName,
        unit: job.unit,
        rateTzsSnapshot: job.rateTzs,
        computedAmountTzs: payFor(body.unitQty, job.rateTzs),
        status: holds(context, 'worklog.approve') ? 'approved' : 'logged',
      });
      return { log };
    }),
    serve('PATCH /contract-farming/work-log/:logId', { body: entryChanges }, (context) => {
      const { logId, status, rateTzsSnapshot } = unsettledEntry(context, 'worklog.edit_logged');
      // An approved entry stays approved, so changing one is as good as approving the change.
      if (status === 'approved' && !holds(context, 'worklog.approve'))
        refuse(403, 'log_approved', [
          'This log has been approved. Only someone who may approve work can change it now.',
          'Rekodi hii imeshaidhinishwa. Sasa anaweza kuibadilisha anayeruhusiwa kuidhinisha kazi tu.',
        ]);
      // The new quantity is paid at the rate copied when the work was logged: 12 units at 500 make
      // 6,000 even if the job now pays 600. A disputed entry goes back to 'logged' and can be
      // reviewed again.
      const log = workLog.update(context, logId, {
        ...context.body,
        computedAmountTzs: payFor(context.body.unitQty, rateTzsSnapshot),
        status: status === 'disputed' ? 'logged' : status,
      });
      return { log };
    }),
    serve('DELETE /contract-farming/work-log/:logId', (context) => {
      workLog.remove(context, unsettledEntry(context, 'worklog.delete').logId);
      return { ok: true };
    }),
    serve('POST /contract-farming/work-log/:logId/approve', (context) => review(context, 'approved')),
    serve('POST /contract-farming/work-log/:logId/dispute', (context) => review(context, 'disputed')),

    serve(
      'POST /contract-farming/units/rename',
      { body: v.object({ fromUnit: requiredName(), toUnit: requiredName() }) },
      (context) => {
        renameUnit(context, context.body.fromUnit, context.body.toUnit);
        return { ok: true };
      },
    ),
  ]),
});
