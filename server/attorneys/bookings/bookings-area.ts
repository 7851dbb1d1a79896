/*
 * Serves the firm's calendar and the booking, changing, cancelling and announcing of appointments.
 * A write goes through the same stages: the right to do it and the links are checked first, then
 * the store is changed, then the client's reminders are brought in line, and the assigned people
 * are told last. A refusal in the checks thus leaves nothing stored or sent. Appointments named in
 * the address are read through one helper that respects ethical walls.
 */
import { type Appointment, appointmentInput, type AppointmentInput } from '#contract/attorneys/appointment.ts';
import { isOwnAppointment } from '#contract/attorneys/booking-rights.ts';
import { EVERY_BOOKING_ROLES, firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { defineArea } from '#server/platform/area.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { sharedBookings } from '#server/teamwork/shared-bookings.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { getMatter, requireInSight } from '../case-access.ts';
import { hearingsBetween } from '../cases/court-dates.ts';
import { cancelReminders, planReminders } from '../cases/reminders.ts';
import { clients, FIRM_AREA, serviceTypes } from '../firm-records.ts';
import { proceedingTypes } from '../firm-terms-area.ts';
import { appointments, appointmentsBetween, tellAssigned } from './appointments.ts';

/**
 * Refuses by throwing, so callers need no result and must call it before they store anything. A
 * link that is empty or absent is skipped. An end equal to the start is allowed.
 */
function checkLinks(context: MemberContext, input: AppointmentInput): void {
  const { startsAt, endsAt, matterId, clientId, serviceTypeId, taskId, proceedingKind } = input;
  if (endsAt && endsAt < startsAt)
    refuse(400, 'ends_before_start', [
      'The end time is before the start time.',
      'Muda wa kuisha uko kabla ya muda wa kuanza.',
    ]);
  // getMatter refuses a case behind the member's wall as if it did not exist, so nobody can book
  // on a case that is hidden from them.
  if (matterId) getMatter(context, matterId);
  if (clientId) clients.get(context, clientId);
  if (serviceTypeId) serviceTypes.get(context, serviceTypeId);
  if (taskId && !tasks.find(context, taskId))
    refuse(400, 'invalid_task_id', ['Choose a task from the list.', 'Chagua kazi kutoka kwenye orodha.']);
  if (proceedingKind && !proceedingTypes.find(context, proceedingKind))
    refuse(400, 'proceeding_type_unknown', [
      'Choose a proceeding type from the list.',
      'Chagua aina ya kikao kutoka kwenye orodha.',
    ]);
}

/**
 * A client is reminded only of a scheduled appointment that names them and that they are to
 * attend; without a clientId the answer is false even if clientAttends is set.
 */
const remindsClient = ({ status, clientId, clientAttends }: Appointment) =>
  status === 'scheduled' && Boolean(clientId && clientAttends);

/**
 * The old reminders are cancelled before new ones are planned under the same entity id; the other
 * way round, the cancelling could hit the new ones. When no reminder is due any more, only the
 * cancelling happens, with 'appointment_cancelled' as its reason.
 */
export function replanReminders(context: TenantContext, appointment: Appointment): void {
  const { appointmentId: entityId, matterId, clientId, startsAt: at, title = '' } = appointment;
  cancelReminders(context, entityId, remindsClient(appointment) ? 'rescheduled' : 'appointment_cancelled');
  if (remindsClient(appointment))
    planReminders(context, { kind: 'appointment_reminder', entityId, matterId, clientId, at, what: title });
}

function book(context: MemberContext, input: AppointmentInput): Appointment {
  checkLinks(context, input);
  // The input is spread last, so a status it carries takes the place of 'scheduled'.
  const appointment = appointments.insert(context, { status: 'scheduled', ...input });
  replanReminders(context, appointment);
  // The number reached is not looked at: a booking stands even if nobody could be told.
  tellAssigned(context, appointment, inBoth(['New appointment', 'Miadi mpya']));
  return appointment;
}

type OneAppointment = MemberContext & { params: { appointmentId: string } };

const named = (context: OneAppointment) =>
  requireInSight(context, appointments.get(context, context.params.appointmentId));

/**
 * The appointments.write right on the route is not enough to change somebody else's appointment:
 * the member must also be an admin, hold one of the EVERY_BOOKING_ROLES, or have it as their own.
 * The walls are tested first, in `named`.
 */
function editable(context: OneAppointment): Appointment {
  const appointment = named(context);
  const seesAll = isAdmin(context.member) || context.member.roles.some((role) => EVERY_BOOKING_ROLES.includes(role));
  if (!seesAll && !isOwnAppointment(appointment, context.userId))
    refuse(403, 'permission_denied', [
      'Only those who booked it or are assigned to it can change this appointment.',
      'Ni walioweka miadi hii au waliopangiwa pekee wanaoweza kuibadilisha.',
    ]);
  return appointment;
}

/**
 * Compares the record before and after the update to decide whether reminders are planned anew and
 * who hears of it.
 */
function change(context: OneAppointment, input: AppointmentInput): Appointment {
  const before = editable(context);
  // A task that was deleted since must not stand in the way of other changes.
  checkLinks(context, { ...input, taskId: input.taskId === before.taskId ? '' : input.taskId });
  const after = appointments.update(context, before.appointmentId, input);
  const isMoved = after.startsAt !== before.startsAt;
  // Reminders depend on the time, the client and whether the client is reminded at all. A new
  // title or place alone leaves the planned ones as they are.
  if (isMoved || after.clientId !== before.clientId || remindsClient(after) !== remindsClient(before))
    replanReminders(context, after);

  // At most one kind of news goes out. Saving an already cancelled appointment again tells nobody,
  // and a move is told to all who are now assigned, newcomers included.
  if (after.status === 'cancelled' && before.status !== 'cancelled')
    tellAssigned(context, after, inBoth(['Appointment cancelled', 'Miadi imeghairiwa']));
  else if (after.status === 'scheduled' && isMoved)
    tellAssigned(context, after, inBoth(['Appointment moved', 'Miadi imehamishwa']));
  else if (after.status === 'scheduled') {
    // Only those added by this change: with A and B before and B and C now, C alone is told.
    const assignedUserIds = input.assignedUserIds.filter((userId) => !before.assignedUserIds?.includes(userId));
    // The narrowed list goes into a copy, so the answer still names everybody assigned.
    tellAssigned(context, { ...after, assignedUserIds }, inBoth(['New appointment', 'Miadi mpya']));
  }
  return after;
}

const permission = firmRoles.right('appointments.write');
const writes = { body: appointmentInput, permission };

export const firmBookingsArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/calendar', (context) => {
      // A missing day becomes an empty text, which the check below refuses like a malformed one.
      const { from = '', to = '' } = context.query;
      if (!calendarDay(from) || !calendarDay(to))
        refuse(400, 'period_required', ['Enter the start and the end.', 'Weka muda wa kuanza na wa mwisho.']);
      // The shared bookings include what this firm shared itself, already listed as hearings and
      // appointments, so those are filtered out.
      return {
        hearings: hearingsBetween(context, from, to),
        appointments: appointmentsBetween(context, from, to),
        bookings: sharedBookings(context, { from, to }).filter(({ sourceModule }) => sourceModule !== 'attorneys'),
      };
    }),
    serve('POST /attorneys/appointments', writes, (context) => reply(201, book(context, context.body))),
    serve('PATCH /attorneys/appointments/:appointmentId', writes, (context) => change(context, context.body)),

    serve('DELETE /attorneys/appointments/:appointmentId', { permission }, (context) => {
      const appointment = editable(context);
      appointments.remove(context, appointment.appointmentId);
      cancelReminders(context, appointment.appointmentId, 'appointment_cancelled');
      // The copy read before the removal is still at hand for the message. Whoever was on an
      // appointment that is no longer scheduled is not told of its deletion.
      if (appointment.status === 'scheduled')
        tellAssigned(context, appointment, inBoth(['Appointment cancelled', 'Miadi imeghairiwa']));
      return { ok: true };
    }),

    serve('POST /attorneys/appointments/:appointmentId/notify', { permission }, (context) => {
      // Uses `named` and not `editable`: a member with the write right who can see the appointment
      // may announce it without being assigned to it.
      const appointment = named(context);
      if (appointment.status === 'cancelled')
        refuse(409, 'appointment_cancelled', ['This appointment is cancelled.', 'Miadi hii imeghairiwa.']);
      return { notified: tellAssigned(context, appointment, inBoth(['Appointment', 'Miadi'])) };
    }),
  ],
});
