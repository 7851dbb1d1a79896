import * as v from 'valibot';
import { amount, optionalText, requiredName, shortText } from '../../field-shapes.ts';
import type { PlaceIds } from './farm-records.ts';

export const workerInput = v.object({
  fullName: requiredName('Full name is required.'),
  phoneNumber: optionalText,
  workerType: v.optional(v.picklist(['permanent', 'vibarua']), 'vibarua'),
  status: v.optional(v.picklist(['active', 'on_leave', 'suspended', 'terminated']), 'active'),
  paymentBasis: v.optional(shortText, 'piece_rate'),
  dailyRateTzs: v.optional(amount),
});

export interface FarmWorker extends Partial<v.InferOutput<typeof workerInput>> {
  workerId: string;
  workerNumber?: string;
  customFields?: Record<string, unknown>;
}

/** So much of a piece-rate job, done by a worker or a group on one day. */
export interface WorkLogEntry extends PlaceIds {
  logId: string;
  linkedActivityId?: string;
  projectId?: string;
  workerId?: string;
  workerName?: string;
  groupId?: string;
  groupName?: string;
  pieceRateJobName?: string;
  unit?: string;
  /** A quantity here, though an activity's field of this name is a unit. */
  unitQty?: number;
  quantity?: number;
  computedAmountTzs?: number;
  status?: string;
  settlementId?: string;
  workDate?: string;
  activityDate?: string;
  createdAt?: string;
  updatedAt?: string;
}

/** What farm figures read of the labour records. */
export interface Labour {
  logs: readonly WorkLogEntry[];
  workers?: readonly FarmWorker[];
  groups?: readonly { groupId: string; groupName?: string; name?: string; groupNumber?: string }[];
  settlements?: readonly { settlementId: string; settlementNumber?: string; status?: string }[];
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
