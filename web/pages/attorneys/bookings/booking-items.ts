/*
 * Turns the firm's calendar answer into one time-ordered list of items for the calendar widget.
 * Proceedings, appointments and bookings shared from other modules each have their own converter,
 * and collectBookings joins the results. Item ids are built as kind and record id, and this form
 * is relied on twice: to drop shared copies of the firm's own events, and to find an item again
 * from the screen.
 */
import type { Appointment } from '#contract/attorneys/appointment.ts';
import type { FirmCalendar } from '#contract/attorneys/booking-requests.ts';
import { isOwnAppointment } from '#contract/attorneys/booking-rights.ts';
import type { ListedHearing } from '#contract/attorneys/case-records.ts';
import type { SharedBooking } from '#contract/hr-payroll/leave.ts';
import { inOrder } from '#contract/in-order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import type { BookingItem } from '#widgets/bookings-calendar/booking-rules.ts';
import { may, roleView } from '../access.ts';
import { shownName } from '../labels/human-label.ts';
import { proceedingTitle } from '../labels/own-terms.ts';
import { appointmentTypes } from '../labels/terms.ts';
import { personLabel } from '../pickers/team.ts';
import { canSeeAllBookings } from '../roles/role-view.ts';

/**
 * The source appointment travels with its item, so the screen can edit it or resend its notice
 * without another read.
 */
export interface FirmBooking extends BookingItem {
  appointment?: Appointment;
}

/**
 * An empty status also becomes scheduled here, whereas appointmentItem replaces just a null or
 * absent one.
 */
function proceedingItem(proceeding: ListedHearing): FirmBooking {
  const { hearingId, scheduledAt, venue, matterId, status, matterNo, matterTitle } = proceeding;
  return {
    id: `hearing:${hearingId}`,
    kind: 'hearing',
    title: dotted(proceedingTitle(proceeding), shownName(matterTitle) || matterNo),
    startsAt: scheduledAt,
    location: shownName(venue),
    matterId,
    status: status || 'scheduled',
    source: 'attorneys',
  };
}

/**
 * Editing needs the write permission and also either a role that sees all bookings or an
 * appointment that is the user's own. A notice can be sent while the appointment is not cancelled
 * and has at least one assigned person.
 */
function appointmentItem(appointment: Appointment): FirmBooking {
  const { appointmentId, title, type, startsAt, endsAt, location, matterId, status, purpose } = appointment;
  const { assignedUserIds = [] } = appointment;
  return {
    id: `appointment:${appointmentId}`,
    kind: 'appointment',
    title: shownName(title) || appointmentTypes.label(type) || lang('Appointment', 'Miadi'),
    startsAt,
    endsAt,
    location: shownName(location),
    matterId,
    status: status ?? 'scheduled',
    detail: purpose,
    assigneeNames: assignedUserIds.map(personLabel),
    editable:
      may('appointments.write') && (canSeeAllBookings(roleView.value) || isOwnAppointment(appointment, actingUserId())),
    canNotify: status !== 'cancelled' && assignedUserIds.length > 0,
    source: 'attorneys',
    appointment,
  };
}

/**
 * The spread comes first so that the cleaned fields after it win. Without a bookingId, the module
 * and source id together form the id.
 */
function sharedItem(booking: SharedBooking): FirmBooking {
  const { bookingId, sourceModule, sourceId = '', kind = 'task', title, startsAt = '', location } = booking;
  return {
    ...booking,
    id: `booking:${bookingId ?? `${sourceModule ?? ''}:${sourceId}`}`,
    kind,
    title: shownName(title) || lang('Booking', 'Ratiba'),
    startsAt,
    location: shownName(location),
    source: sourceModule ?? 'teamwork',
  };
}

/** A shared booking that stands for one of the firm's own events is left out. */
export function collectBookings({ hearings = [], appointments = [], bookings = [] }: FirmCalendar): FirmBooking[] {
  const own = [...hearings.map(proceedingItem), ...appointments.map(appointmentItem)];
  const ownIds = new Set(own.map(({ id }) => id));
  // An appointment a1 has the id appointment:a1, so a shared booking of kind appointment with
  // sourceId a1 is dropped. The raw kind is compared, before sharedItem defaults it to task.
  const others = bookings.filter(({ kind, sourceId }) => !ownIds.has(`${kind}:${sourceId}`)).map(sharedItem);
  return [...own, ...others].sort((first, second) => inOrder(first.startsAt, second.startsAt));
}
