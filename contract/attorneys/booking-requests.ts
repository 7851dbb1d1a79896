/*
 * Types the calls behind a firm's calendar: one read over a span of dates brings three kinds of
 * entry, while the writes concern appointments alone.
 */
import type { SharedBooking } from '../hr-payroll/leave.ts';
import type { Appointment, AppointmentInput } from './appointment.ts';
import type { ListedHearing } from './case-records.ts';

export interface FirmCalendar {
  hearings?: ListedHearing[];
  appointments?: Appointment[];
  bookings?: SharedBooking[];
}

declare module '#contract/requests.ts' {
  // PATCH takes the whole input, so a change must also send the required fields that stay the
  // same.
  interface Requests {
    'GET /attorneys/calendar': { query: { from: string; to: string }; reply: FirmCalendar };
    'POST /attorneys/appointments': { body: AppointmentInput };
    'PATCH /attorneys/appointments/:appointmentId': { body: AppointmentInput };
    'DELETE /attorneys/appointments/:appointmentId': {};
    'POST /attorneys/appointments/:appointmentId/notify': { body: {}; reply: { notified?: number }; sends: true };
  }
}
