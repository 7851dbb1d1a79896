/*
 * Collects the calendar entries of several modules for a span of days. The feeds stand in one list
 * for the whole process, and `sharedBookings` runs them in order and joins their results without
 * sorting. Tasks are matched by due day, leave by overlap with the span.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import type { SharedBooking } from '#contract/hr-payroll/leave.ts';
import { leaveRequests } from '#server/hr-payroll/time/leave.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { taskAccess } from './task-access.ts';
import { tasks } from './tasks.ts';

/** A module's entries between two days, both included. */
type BookingFeed = (context: MemberContext, from: string, to: string) => SharedBooking[];

/**
 * Entries are placed on the day a task is due, not the day it starts. The access filter keeps out
 * tasks that this member cannot reach.
 */
const dueTasks: BookingFeed = (context, from, to) =>
  tasks
    .list(context, { dueDate: { from, to }, status: { not: 'cancelled' } })
    .filter(taskAccess(context).reaches)
    .map(({ taskId: sourceId, title, dueDate: startsAt, status }) => {
      return { sourceId, kind: 'task', sourceModule: 'teamwork', title, status, startsAt };
    });

/** Colleagues learn who is away, and not why. */
const approvedLeave: BookingFeed = (context, from, to) =>
  leaveRequests
    .list(context, { status: 'approved' })
    .filter(({ startDate, endDate }) => startDate <= to && endDate >= from)
    .map(({ leaveRequestId, employeeName, startDate, endDate, status }) => ({
      sourceId: leaveRequestId,
      kind: 'leave',
      sourceModule: 'hr',
      title: employeeName,
      status,
      startsAt: startDate < from ? from : startDate,
      endsAt: endDate,
    }));

/**
 * `shareBookings` appends here, so a module has to register its feed before the first request that
 * should show it, and registering twice would show its entries twice.
 */
const feeds = [dueTasks, approvedLeave];

/** Adds a module's diary to the calendars that the company shares. */
export function shareBookings(feed: BookingFeed): void {
  feeds.push(feed);
}

export function sharedBookings(context: MemberContext, { from, to }: { from?: string; to?: string }): SharedBooking[] {
  return feeds.flatMap((feed) => feed(context, calendarDay(from), calendarDay(to)));
}
