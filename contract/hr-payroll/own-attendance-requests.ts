/*
 * Merges an employee's own attendance requests into the shared `Requests` interface: a month's
 * records, today's record, and clocking in and out with a place.
 */
import type { AttendanceRecord, ClockPlace } from './attendance.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /hr-payroll/me/attendance': { query: { month: string }; reply: { attendance?: AttendanceRecord[] } };
    'GET /hr-payroll/me/attendance/today': { reply: { record?: AttendanceRecord | null } };
    'POST /hr-payroll/me/attendance/clock-in': { body: ClockPlace; own: true };
    'POST /hr-payroll/me/attendance/clock-out': { body: ClockPlace; own: true };
  }
}
