/*
 * Stores the firm's appointments, reads them for a period, tells the assigned people about them
 * and shares them with the common calendar together with the hearings. Reading goes through
 * inSight, so a record of a case behind the reader's ethical wall drops out before case names are
 * added. The sharing is registered once, when the module is loaded.
 */
import type { Appointment } from '#contract/attorneys/appointment.ts';
import { notificationRule } from '#contract/attorneys/firm.ts';
import { endOfDay, startOfDay } from '#contract/calendar-day.ts';
import type { SharedBooking } from '#contract/hr-payroll/leave.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { shareBookings } from '#server/teamwork/shared-bookings.ts';
import { inSight, withCaseNames } from '../case-access.ts';
import { hearingsBetween } from '../cases/court-dates.ts';
import { defineFirmRecords, firmSettings } from '../firm-records.ts';
import { messageClient, spokenTime } from '../message-client.ts';

export const appointments = defineFirmRecords<Appointment, 'appointmentId'>('appointment', 'appointmentId');

/** The appointments between two instants, earliest first. */
export function appointmentsBetween(context: TenantContext, from: string, to: string): Appointment[] {
  return appointments
    .list(context, { startsAt: { from, to } }, { orderBy: 'startsAt' })
    .filter(inSight(context))
    .map((appointment) => withCaseNames(context, appointment));
}

/** Tells the assigned people who may know of it, and answers how many were reached. */
export function tellAssigned(context: TenantContext, appointment: Appointment, news: string): number {
  // With the rule switched off nobody is told, and 0 is the answer.
  const { enabled, channels } = notificationRule(firmSettings.read(context), 'appointment_assigned');
  if (!enabled) return 0;
  const { title, startsAt, location, matterId, assignedUserIds = [] } = appointment;
  const message = {
    matterId,
    subject: `${news}: ${title}`,
    text: `${news}: ${title}, ${spokenTime(startsAt)}${location ? `, ${location}` : ''}.`,
  };
  // The wall is tested for the person being told, not for whoever made the change, hence the
  // swapped userId. Ids without a member are dropped, and a member counts once if at least one
  // channel worked: of three assigned, one walled off and one unreachable, the answer is 1.
  return assignedUserIds
    .filter((userId) => inSight({ ...context, userId })(appointment))
    .flatMap((userId) => members.find(context, userId) ?? [])
    .filter((member) => messageClient(context, member, channels, message).some(({ ok }) => ok)).length;
}

/**
 * Without both days there is no period to look in, so the list is empty.
 */
function firmBookings(context: TenantContext, firstDay: string, lastDay: string): SharedBooking[] {
  if (!firstDay || !lastDay) return [];
  const from = startOfDay(firstDay);
  const to = endOfDay(lastDay);
  const ofProceedings = hearingsBetween(context, from, to).map((hearing) => ({
    sourceId: hearing.hearingId,
    kind: 'hearing',
    title: [hearing.matterNo, hearing.matterTitle].join(' · '),
    startsAt: hearing.scheduledAt,
    location: hearing.venue,
    status: hearing.status,
    matterId: hearing.matterId,
  }));
  const ofAppointments = appointmentsBetween(context, from, to).map(
    ({ appointmentId, title, startsAt, endsAt, location, status, matterId }) => {
      return { sourceId: appointmentId, kind: 'appointment', title, startsAt, endsAt, location, status, matterId };
    },
  );
  // bookings-area.ts filters on this sourceModule, so that its calendar does not show the firm's
  // own entries twice.
  return [...ofProceedings, ...ofAppointments].map((booking) => ({ ...booking, sourceModule: 'attorneys' }));
}

shareBookings(firmBookings);
