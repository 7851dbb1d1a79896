import { addDays, calendarDay, daysBetween } from '#contract/calendar-day.ts';
import type { LeaveRequest, SharedBooking } from '#contract/hr-payroll/leave.ts';
import { lang } from '#core/language.ts';
import { leaveTypes } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BookingItem } from '#widgets/bookings-calendar/booking-rules.ts';

/** An item of the bookings board, with what the small grid says of it. */
export interface CalendarEntry extends BookingItem {
  day: string;
  name: string;
  /** The leave's type, or the booking's kind. */
  type: string;
}

type Leave = Pick<LeaveRequest, 'leaveRequestId' | 'employeeName' | 'leaveType' | 'startDate' | 'endDate' | 'status'>;

function leaveDays({ leaveRequestId, employeeName, leaveType, startDate, endDate, status }: Leave): CalendarEntry[] {
  const start = calendarDay(startDate);
  if (!start) return [];
  const name = employeeName || WORDS.employee();
  const type = leaveType ? leaveTypes.label(leaveType) : lang('Leave', 'Likizo');
  const title = `${name} — ${type.toLowerCase()}`;
  return Array.from({ length: daysBetween(start, calendarDay(endDate) || start) + 1 }, (_, index) => {
    const day = addDays(start, index);
    // A bare day, so that the board shows no clock time and no time zone moves it.
    return {
      id: `leave:${leaveRequestId}:${day}`,
      kind: 'leave',
      title,
      startsAt: day,
      status,
      source: 'hr',
      href: '/hr-payroll/',
      day,
      name,
      type: leaveType,
    };
  });
}

function sourcePage({ href, matterId, sourceModule }: SharedBooking): string {
  if (href) return href;
  if (matterId) return '/attorneys/';
  return sourceModule === 'teamwork' ? '/teamwork/' : '/hr-payroll/';
}

function bookingEntry(booking: SharedBooking, index: number): CalendarEntry[] {
  const { startsAt, kind = 'appointment' } = booking;
  if (!startsAt || kind === 'leave') return [];
  const title = booking.title || lang('Booking', 'Ratiba');
  const id = `booking:${booking.bookingId ?? booking.sourceId ?? index}`;
  return [
    {
      ...booking,
      id,
      kind,
      title,
      startsAt,
      source: booking.sourceModule,
      href: sourcePage(booking),
      day: calendarDay(startsAt),
      name: title,
      type: kind,
    },
  ];
}

/** One entry for each day of approved leave, then the bookings of the other modules. */
export function collectHrBookings(requests: readonly Leave[], bookings: readonly SharedBooking[]): CalendarEntry[] {
  return [
    ...requests.filter(({ status }) => status === 'approved').flatMap(leaveDays),
    ...bookings.flatMap(bookingEntry),
  ];
}
