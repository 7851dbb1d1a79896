/*
 * Defines the stored collections of the farm labour module and two helpers for working with them.
 * Every collection goes through farmCollection, which gives it the same module and name prefix and
 * leaves the row type and id field to the caller. subjectOf settles whose record it is and fetches
 * the name to go with it, while listing turns query text into list options.
 */
import type {
  FarmWorker,
  GroupMember,
  PieceRateJob,
  Subject,
  WorkerGroup,
  WorkLogEntry,
} from '#contract/farming/labour/labour-records.ts';
import type { Advance, AdvanceRecovery, ExpenseGroup, WeeklySettlement } from '#contract/farming/labour/pay.ts';
import type { FarmProject } from '#contract/farming/labour/projects.ts';
import type { Noun, TableWords } from '#contract/record-names.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export function farmCollection<Row extends object, Id extends keyof Row & string>(
  name: TableWords,
  noun: Noun,
  idField: Id,
) {
  // The prefix is part of the stored name: "advances" is kept as "farming-advances".
  return defineCollection<Row, Id>({ name: `farming-${name}`, module: 'contract_farming', noun, idField });
}

export const farmWorkers = farmCollection<FarmWorker, 'workerId'>('workers', 'worker', 'workerId');
export const workerGroups = farmCollection<WorkerGroup, 'groupId'>('worker-groups', 'worker group', 'groupId');
/**
 * Membership rows carry an id of their own and the group they belong to, beyond the contract's
 * member fields.
 */
export const groupMembers = farmCollection<GroupMember & { id: string; groupId: string }, 'id'>(
  'group-members',
  'member',
  'id',
);
export const pieceRateJobs = farmCollection<PieceRateJob, 'jobId'>('piece-rate-jobs', 'job', 'jobId');
export const workLog = farmCollection<WorkLogEntry, 'logId'>('work-log', 'work log entry', 'logId');
export const advances = farmCollection<Advance, 'advanceId'>('advances', 'advance', 'advanceId');
/**
 * Recoveries are kept with the settlement, recording which advance gave how much, since the total
 * alone could not be traced back to them.
 */
export const weeklySettlements = farmCollection<WeeklySettlement & { recoveries?: AdvanceRecovery[] }, 'settlementId'>(
  'weekly-settlements',
  'settlement',
  'settlementId',
);
export const expenseGroups = farmCollection<ExpenseGroup, 'expenseGroupId'>(
  'expense-groups',
  'expense group',
  'expenseGroupId',
);
export const farmProjects = farmCollection<FarmProject, 'projectId'>('projects', 'project', 'projectId');

/** The one worker or group that a record is about. */
export function subjectOf(context: TenantContext, { workerId, groupId }: Subject) {
  // An id counts only when the other is absent, so naming both or neither reaches the refusal. An
  // empty string counts as absent.
  if (workerId && !groupId) return { workerId, workerName: farmWorkers.get(context, workerId).fullName };
  if (groupId && !workerId) return { groupId, groupName: workerGroups.get(context, groupId).groupName };
  return refuse(400, 'subject_required', [
    'Name either a worker or a group.',
    'Taja mfanyakazi au kikundi, si vyote viwili.',
  ]);
}

/** Newest first, and no more than the query's `limit`. */
export function listing<const Field extends string = never>(
  { limit, q }: { limit?: string; q?: string },
  ...searched: Field[]
) {
  // A limit of "25.9" gives 25. A missing, non-numeric, zero or negative limit becomes undefined,
  // meaning no limit is passed on. The search part is added only when there is both a text and a
  // field to look in.
  return {
    descending: true,
    limit: Math.max(0, Math.trunc(Number(limit))) || undefined,
    ...(q && searched.length > 0 && { search: { text: q, fields: searched } }),
  };
}
