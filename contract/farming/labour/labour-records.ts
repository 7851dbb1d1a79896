/*
 * Describes workers, groups, piece-rate jobs and work-log entries, as schemas for what is sent in
 * and as types for what comes back. Several record types are inferred from a schema's output, so a
 * changed field reaches both. The schema for a new work-log entry is built on the one for edits,
 * whereas the stored entry is written out by hand and has to be kept in step with them. The
 * clearable shapes and the subject fields are shared with the pay and project schemas.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import {
  amount,
  day,
  documentDay,
  optionalLongText,
  optionalText,
  positiveAmount,
  requiredName,
  shortText,
  unitAmount,
} from '../../field-shapes.ts';
import type { PlaceIds } from '../manage/farm-records.ts';

/** An edit sends an emptied number or date as null. */
export const clearableAmount = v.nullish(amount);
/**
 * Null and a missing field both pass and stay distinct, so clearing a date can be told from not
 * mentioning it.
 */
export const clearableDay = v.nullish(documentDay);
/**
 * The values go through unchecked, so a reader has to narrow each one before using it. Null in
 * place of the whole record is refused, unlike in the clearable fields.
 */
export const customValues = v.optional(v.record(v.string(), v.unknown()));
/**
 * Both ends are allowed: 0 and 100 pass and 100.5 fails. Null or a missing value means no figure.
 */
const percentage = v.nullish(v.pipe(v.number(), v.minValue(0), v.maxValue(100)));

/**
 * The defaults step in only for a missing field: a worker sent without type, status and payment
 * basis comes out as an active `vibarua` on `piece_rate`. A null in one of those fields is
 * refused, not replaced.
 */
export const workerInput = v.object({
  fullName: requiredName(inBoth(['Full name is required.', 'Jina kamili linahitajika.'])),
  workerType: v.optional(v.picklist(['permanent', 'vibarua']), 'vibarua'),
  status: v.optional(v.picklist(['active', 'on_leave', 'suspended', 'terminated']), 'active'),
  phoneNumber: optionalText,
  altPhone: optionalText,
  nationalIdType: optionalText,
  nationalIdNumber: optionalText,
  dateOfBirth: clearableDay,
  gender: optionalText,
  region: optionalText,
  district: optionalText,
  ward: optionalText,
  village: optionalText,
  nextOfKinName: optionalText,
  nextOfKinPhone: optionalText,
  role: optionalText,
  skillTags: v.optional(v.array(shortText)),
  paymentBasis: v.optional(shortText, 'piece_rate'),
  dailyRateTzs: clearableAmount,
  baseSalaryTzs: clearableAmount,
  mobileMoneyNumber: optionalText,
  mobileMoneyProvider: optionalText,
  defaultGroupId: optionalText,
  notes: optionalLongText,
  customFields: customValues,
});

/**
 * Partial makes every form field optional here, even the name and the fields with defaults. Only
 * `workerId` is certain, so code that shows a worker needs fallbacks that end there.
 */
export interface FarmWorker extends Partial<v.InferOutput<typeof workerInput>> {
  workerId: string;
  /** In place of `fullName` and `phoneNumber`. */
  name?: string;
  phone?: string;
  workerNumber?: string;
  photoUrl?: string;
}

/**
 * Each total and each figure of a breakdown line may be absent, so a reader must not do sums on
 * them unchecked.
 */
export interface WorkerPerformance {
  totalAmountTzs?: number;
  distinctDays?: number;
  avgPerDay?: number;
  totalLogs?: number;
  breakdown?: { jobName?: string; qty?: number; unit?: string; amount?: number; logs?: number; avgRating?: number }[];
}

/**
 * A group sent without a split rule or a status comes out as `equal` and `active`.
 */
export const groupInput = v.object({
  groupName: requiredName(inBoth(['Group name is required', 'Jina la kikundi linahitajika'])),
  leaderWorkerId: optionalText,
  paymentSplitRule: v.optional(v.picklist(['equal', 'by_qty', 'by_days', 'custom']), 'equal'),
  formedAt: clearableDay,
  status: v.optional(v.picklist(['active', 'suspended', 'dissolved']), 'active'),
  notes: optionalLongText,
});

/**
 * Built on the schema's output, so the split rule and the status are certain here although a
 * sender may leave them out.
 */
export interface WorkerGroup extends v.InferOutput<typeof groupInput> {
  groupId: string;
  groupNumber?: string;
  memberCount?: number;
}

/**
 * The group is not named here, because its id stands in the path of the request that sends the
 * members.
 */
export const memberInput = v.object({ workerId: v.string(), role: shortText, shareWeight: positiveAmount });
export type GroupMember = v.InferOutput<typeof memberInput>;

/**
 * The rate has to lie above nought, so 0 itself is refused. A job is active unless the sender says
 * otherwise.
 */
export const jobInput = v.object({
  jobName: requiredName(inBoth(['Job name required', 'Jina la kazi linahitajika'])),
  jobNameSw: optionalText,
  unit: requiredName(),
  rateTzs: v.pipe(unitAmount, v.gtValue(0, inBoth(['Rate must be > 0', 'Kiwango lazima kizidi 0']))),
  qualityThresholdPct: percentage,
  notes: optionalLongText,
  isActive: v.optional(v.boolean(), true),
});

export type PieceRateJob = v.InferOutput<typeof jobInput> & { jobId: string };

/** What an edit may change. The worker, the job and the rate stay. */
export const entryChanges = v.object({
  workDate: day,
  unitQty: v.pipe(unitAmount, v.gtValue(0, inBoth(['Quantity must be > 0', 'Idadi lazima izidi 0']))),
  qualityRating: percentage,
  notes: optionalLongText,
  farmId: optionalText,
  plotId: optionalText,
  subPlotId: optionalText,
  scopeLabel: optionalText,
});

/** Exactly one of the two is named. */
export const subjectFields = { workerId: optionalText, groupId: optionalText };

/**
 * The keys of this type also serve as filter names for work-log entries, advances and settlements,
 * so a key added here widens those queries.
 */
export interface Subject {
  workerId?: string;
  groupId?: string;
}

/**
 * Spreading the entries of the edit schema carries its checks over to new entries. The subject,
 * the job and the links are added only here; since `v.object` drops unknown keys, an edit that
 * names them loses them in parsing.
 */
export const entryInput = v.object({
  ...entryChanges.entries,
  ...subjectFields,
  pieceRateJobId: v.string(),
  projectId: optionalText,
  linkedActivityId: optionalText,
});

/** So much of a piece-rate job, done by a worker or a group on one day. */
export interface WorkLogEntry extends PlaceIds, Subject {
  logId: string;
  /**
   * The activity flow takes the calendar day from this activity, and also the title and the kind
   * where it can.
   */
  linkedActivityId?: string;
  projectId?: string;
  /**
   * Wins over a search in the worker list when a row says who did the work.
   */
  workerName?: string;
  groupName?: string;
  pieceRateJobId?: string;
  pieceRateJobName?: string;
  unit?: string;
  /** A quantity here, though an activity's field of this name is a unit. */
  unitQty?: number;
  /**
   * Read only when `unitQty` is null or missing. A `unitQty` of 0 still counts as a figure.
   */
  quantity?: number;
  /** The job's rate when the entry was made. */
  rateTzsSnapshot?: number;
  /**
   * The activity flow uses this as the cost and does not work it out again from quantity and rate.
   */
  computedAmountTzs?: number;
  qualityRating?: number | null;
  notes?: string;
  scopeLabel?: string;
  /** `logged`, `approved`, `disputed` or `settled`. */
  status?: string;
  settlementId?: string;
  /**
   * The first choice for the entry's date. After it come `activityDate`, `createdAt` and
   * `updatedAt`, in that order.
   */
  workDate?: string;
  activityDate?: string;
  createdAt?: string;
  updatedAt?: string;
}

/** What farm figures read of the labour records. */
export interface Labour {
  /**
   * The one list that must be there. Workers and groups serve to put a name to an id, and the
   * lookup copes without them.
   */
  logs: readonly WorkLogEntry[];
  workers?: readonly FarmWorker[];
  groups?: readonly { groupId: string; groupName?: string; name?: string; groupNumber?: string }[];
}

/** An employee as the worker pickers know one. */
export interface StaffMember {
  id?: string;
  employeeId?: string;
  name?: string;
  fullName?: string;
  role?: string;
  position?: string;
  phone?: string;
}
