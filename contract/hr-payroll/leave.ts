import * as v from 'valibot';
import { daysBetween } from '#contract/calendar-day.ts';
import { day, optionalLongText } from '#contract/field-shapes.ts';
import type { OfEmployee } from './employee.ts';

const leaveType = v.picklist(['annual', 'sick', 'maternity', 'paternity', 'compassionate', 'unpaid']);

export type LeaveType = v.InferOutput<typeof leaveType>;

export const leaveInput = v.object({ leaveType, startDate: day, endDate: day, reason: optionalLongText });

/** What HR may change. The number of days may come as the text of its field. */
export const leaveChanges = v.object({
  leaveType: v.optional(leaveType),
  startDate: v.optional(day),
  endDate: v.optional(day),
  days: v.optional(v.pipe(v.union([v.string(), v.number()]), v.transform(Number), v.integer(), v.minValue(1))),
  hrNote: optionalLongText,
});

export type LeaveChanges = v.InferOutput<typeof leaveChanges>;

export interface LeaveRequest extends v.InferOutput<typeof leaveInput>, OfEmployee {
  leaveRequestId: string;
  days: number;
  status: 'pending' | 'approved' | 'rejected' | 'cancelled';
  /** What the employee asked for, kept once HR changes it. */
  requestedDays?: number;
  requestedStartDate?: string;
  requestedEndDate?: string;
  hrNote?: string;
  rejectionReason?: string;
  reviewedByUserId?: string;
  createdAt?: string;
}

type Dated = Pick<LeaveRequest, 'leaveRequestId' | 'startDate' | 'endDate'>;

/** A request as a server may give it: an older one has shorter names, and may lack its end and its days. */
export type ServedLeave = Omit<LeaveRequest, keyof Dated | 'days'> &
  Partial<Dated> & { days?: number | string; id?: string; type?: LeaveType; start?: string; end?: string };

export function leaveFrom({ id = '', type, start = '', end, ...served }: ServedLeave): LeaveRequest {
  const { leaveRequestId = id, startDate = start, endDate = end || startDate, requestedDays } = served;
  return {
    ...(type && { leaveType: type }),
    ...served,
    leaveRequestId,
    startDate,
    endDate,
    // What HR last saved may come back as the text that it was typed as.
    days: Number(served.days ?? daysBetween(startDate, endDate) + 1),
    requestedDays: requestedDays == null ? undefined : Number(requestedDays),
  };
}

/** Days of this calendar year. */
export interface LeaveBalance extends OfEmployee {
  annual: number;
  sick: number;
  remainingAnnual: number;
  remainingSick: number;
  usedAnnual: number;
  usedSick: number;
  usedOther: number;
}

/** Something that another module has put on the company's calendar. */
export interface SharedBooking {
  bookingId?: string;
  sourceId?: string;
  kind?: string;
  title?: string;
  startsAt?: string;
  endsAt?: string;
  location?: string;
  status?: string;
  sourceModule?: string;
  href?: string;
  matterId?: string;
}
