/*
 * Serves the records of farm workers and their groups, and the figures drawn from a worker's log.
 * Membership lives in a collection of its own, where a record ties a worker to a group and holds
 * role and weight; addMember makes or changes it. Saving a worker with a new default group adds
 * the membership as well. Worker and group numbers are drawn on creation and kept through later
 * saves.
 */
import * as v from 'valibot';
import {
  groupInput,
  type GroupMember,
  memberInput,
  workerInput,
  type WorkerPerformance,
  type WorkLogEntry,
} from '#contract/farming/labour/labour-records.ts';
import { sumBy } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { storePicture } from '#server/platform/files.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { keptRecords, requireRight } from '../farming-rights.ts';
import { bytesOfDataUrl } from './data-url.ts';
import {
  advances,
  farmWorkers,
  groupMembers,
  listing,
  weeklySettlements,
  workerGroups,
  workLog,
} from './labour-collections.ts';

function performanceOf(entries: WorkLogEntry[]): WorkerPerformance {
  const earned = (some: WorkLogEntry[]) => sumBy(some, (entry) => entry.computedAmountTzs);
  // Several entries on one day count as one day, so avgPerDay is per day worked and not per entry.
  const distinctDays = new Set(entries.map(({ workDate }) => workDate)).size;
  const breakdown = [...Map.groupBy(entries, (entry) => entry.pieceRateJobId).values()].map((ofJob) => {
    // Entries without a rating drop out and do not pull the average down: ratings of 4 and 5 among
    // three entries average 4.5. With none at all the divisor becomes 1 and the result is 0, not
    // NaN.
    const ratings = ofJob.flatMap(({ qualityRating }) => qualityRating ?? []);
    return {
      jobName: ofJob[0]?.pieceRateJobName,
      unit: ofJob[0]?.unit,
      qty: sumBy(ofJob, ({ unitQty }) => unitQty),
      amount: earned(ofJob),
      logs: ofJob.length,
      avgRating: sumBy(ratings, (rating) => rating) / (ratings.length || 1),
    };
  });
  // 10,000 earned over 3 days gives 3,333, and a worker without entries gets 0.
  const avgPerDay = Math.round(earned(entries) / (distinctDays || 1));
  return { totalAmountTzs: earned(entries), distinctDays, avgPerDay, totalLogs: entries.length, breakdown };
}

/** Adding a member again changes their role and weight. */
function addMember(context: TenantContext, groupId: string, member: GroupMember): void {
  farmWorkers.get(context, member.workerId);
  const known = groupMembers.findBy(context, { groupId, workerId: member.workerId });
  if (known) groupMembers.update(context, known.id, member);
  else groupMembers.insert(context, { ...member, groupId });
}

export const workersArea = defineArea({
  modules: ['contract_farming'],
  routes: keptRecords([
    serve('GET /contract-farming/workers', (context) => {
      const { type, status, groupId } = context.query;
      // Without a groupId this stays falsy and the filter below lets everyone pass. A group with
      // no members gives an empty set, which is truthy and lets nobody pass.
      const members = groupId && new Set(groupMembers.list(context, { groupId }).map(({ workerId }) => workerId));
      const found = farmWorkers
        .list(context, {}, listing({ q: context.query.q }, 'fullName', 'phoneNumber', 'workerNumber'))
        .filter((worker) => (!type || worker.workerType === type) && (!status || worker.status === status))
        .filter(({ workerId }) => !members || members.has(workerId));
      // The limit from the query is applied here, after the filters and the reversal. Cutting to
      // it earlier would let workers who are then dropped use up places.
      return { workers: found.toReversed().slice(0, listing(context.query).limit) };
    }),
    serveCollection(farmWorkers, {
      path: '/contract-farming/workers',
      listKey: 'workers',
      recordKey: 'worker',
      omit: ['list', 'read', 'delete'],
      body: workerInput,
      prepare: (context, input, previous) => ({
        ...input,
        workerNumber: previous?.workerNumber ?? nextNumber(context, 'WKR-'),
      }),
      afterSave(context, { workerId, defaultGroupId }, previous) {
        // Other saves must not touch memberships: a worker taken out of the default group would
        // otherwise be put back at the next edit.
        if (!defaultGroupId || defaultGroupId === previous?.defaultGroupId) return;
        const { groupId } = workerGroups.get(context, defaultGroupId);
        // An existing membership is left alone, as addMember would reset its role and weight to
        // the values given here. The membership of a former default group stays too.
        if (!groupMembers.findBy(context, { groupId, workerId })) {
          addMember(context, groupId, { workerId, role: 'member', shareWeight: 1 });
        }
      },
    }),
    serve('GET /contract-farming/workers/:workerId', (context) => {
      const { workerId } = context.params;
      return {
        worker: farmWorkers.get(context, workerId),
        logs: workLog.list(context, { workerId }, { descending: true }),
        advances: advances.list(context, { workerId }, { descending: true }),
        recentSettlements: weeklySettlements.latest(context, 20, { workerId }),
      };
    }),
    serve('DELETE /contract-farming/workers/:workerId', { body: v.object({ reason: v.string() }) }, (context) => {
      requireRight(context, 'worker.delete', [
        'Only owner/admin, farm manager or accountant can delete workers.',
        'Ni mmiliki, msimamizi, meneja wa shamba au mhasibu pekee anayeweza kufuta wafanyakazi.',
      ]);
      const { workerId } = context.params;
      // A membership left behind would still give the worker a share when the group's pay is
      // split.
      for (const { id } of groupMembers.list(context, { workerId })) groupMembers.remove(context, id);
      return { worker: farmWorkers.trash(context, workerId) };
    }),
    serve('POST /contract-farming/workers/:workerId/photo', { body: v.object({ dataUrl: v.string() }) }, (context) => {
      const { url } = storePicture(context, { name: 'photo', bytes: bytesOfDataUrl(context.body.dataUrl, 4) });
      return { worker: farmWorkers.update(context, context.params.workerId, { photoUrl: url }) };
    }),
    serve('GET /contract-farming/workers/:workerId/performance', (context) => {
      const { workerId } = farmWorkers.get(context, context.params.workerId);
      // Entries still waiting for approval count here; disputed ones do not.
      return performanceOf(workLog.list(context, { workerId, status: { not: 'disputed' } }));
    }),

    serveCollection(workerGroups, {
      path: '/contract-farming/worker-groups',
      listKey: 'groups',
      recordKey: 'group',
      omit: ['read', 'delete'],
      body: groupInput,
      prepare: (context, input, previous) => ({
        ...input,
        groupNumber: previous?.groupNumber ?? nextNumber(context, 'GRP-'),
      }),
      // Counted from the memberships when a group is shown, so there is no stored number to keep
      // in step with them.
      present: (context, group) => ({ ...group, memberCount: groupMembers.count(context, { groupId: group.groupId }) }),
    }),
    serve('GET /contract-farming/worker-groups/:groupId', (context) => {
      const { groupId } = context.params;
      return {
        group: workerGroups.get(context, groupId),
        groupMembers: groupMembers
          .list(context, { groupId })
          .map((member) => ({ ...member, workerName: farmWorkers.find(context, member.workerId)?.fullName })),
        logs: workLog.list(context, { groupId }, { descending: true }),
      };
    }),
    serve(
      'POST /contract-farming/worker-groups/:groupId/members',
      { body: v.object({ members: v.array(memberInput) }) },
      (context) => {
        const { groupId } = workerGroups.get(context, context.params.groupId);
        // Members are handled in turn, so if a worker is listed twice the later role and weight
        // stand.
        for (const member of context.body.members) addMember(context, groupId, member);
        return { ok: true };
      },
    ),
    serve('DELETE /contract-farming/worker-groups/:groupId/members/:workerId', (context) => {
      // The route's params are groupId and workerId, the same pair by which addMember finds a
      // membership, so they serve as the filter unchanged.
      groupMembers.remove(context, groupMembers.findBy(context, context.params)?.id ?? '');
      return { ok: true };
    }),
  ]),
});
