import type { OfTenant } from '../requests.ts';
import type { AttendanceRecord, ClockPlace } from './attendance.ts';
import type { LeaveBalance, LeaveRequest, ServedLeave, SharedBooking } from './leave.ts';
import type { TimesheetEntry, TimesheetSummary } from './timesheet.ts';

type Mark = Pick<AttendanceRecord, 'employeeId' | 'date' | 'status' | 'notes'>;
type Clocking = OfTenant & { employeeId: string; source: 'web' } & Pick<ClockPlace, 'lat' | 'lng'>;

/** Known once the employee has clocked out. */
export type WorkedTime = Pick<AttendanceRecord, 'workedMinutes' | 'overtimeMinutes'>;

/** As typed: the number of days is a text, too. */
export type LeaveTerms = Pick<LeaveRequest, 'leaveType' | 'startDate' | 'endDate'> & { days: string; hrNote: string };
type Reviewed = OfTenant & { reviewedByUserId: string };

declare module '#contract/requests.ts' {
  interface Requests {
    /** One day's records, or one month's. */
    'GET /hr-payroll/attendance': {
      query: OfTenant & ({ date: string } | { month: string });
      reply: { attendance?: AttendanceRecord[] };
    };
    /** The whole day, with a record for each active employee. */
    'POST /hr-payroll/attendance': { body: OfTenant & { date: string; records: (OfTenant & Mark)[] } };
    'POST /hr-payroll/attendance/clock-in': { body: Clocking; reply: WorkedTime };
    'POST /hr-payroll/attendance/clock-out': { body: Clocking; reply: WorkedTime };

    'GET /hr-payroll/timesheets': {
      query: OfTenant;
      reply: { entries?: TimesheetEntry[]; summary?: Partial<TimesheetSummary> };
    };
    'POST /hr-payroll/timesheets': {
      body: OfTenant & Omit<TimesheetEntry, 'entryId' | 'employeeName'> & { createdByUserId: string };
    };
    'DELETE /hr-payroll/timesheets/:entryId': { query: OfTenant; own: true };

    'GET /hr-payroll/leave-requests': { query: OfTenant; reply: { leaveRequests?: ServedLeave[] } };
    'POST /hr-payroll/leave-requests/:leaveRequestId/approve': {
      body: Reviewed & Partial<LeaveTerms>;
      reply: { days?: number };
    };
    'POST /hr-payroll/leave-requests/:leaveRequestId/update': { body: OfTenant & LeaveTerms; updates: boolean };
    /** Production: also rejects an approved request, whose days go back to the employee's balance. */
    'POST /hr-payroll/leave-requests/:leaveRequestId/reject': { body: Reviewed & { rejectionReason?: string } };
    'POST /hr-payroll/leave-requests/:leaveRequestId/delete': { body: OfTenant };
    /** Those of the active employees. */
    'GET /hr-payroll/leave-balances': { query: OfTenant; reply: { balances: LeaveBalance[] }; own: true };
    'GET /hr-payroll/bookings': {
      query: OfTenant & { from: string; to: string };
      reply: { bookings?: SharedBooking[] };
    };
  }
}
