/*
 * Types the requests that employees make about their own records, from payslips and leave to
 * goals, claims, cases and attendance. It merges them into the shared `Requests` interface and
 * adds no runtime code. Several replies are looser than the stored types, so callers have to allow
 * for a missing list, figure or breakdown.
 */
import type { AttendanceRecord, ClockPlace } from './attendance.ts';
import type { ExpenseClaim } from './expense-claim.ts';
import type { Goal } from './goal.ts';
import type { CaseInput, HelpdeskCase } from './helpdesk-case.ts';
import type { LeaveRequest } from './leave.ts';
import type { IssuedPayslip } from './payroll-run.ts';
import type { LeaveReply, SelfReply } from './self-service.ts';

/** An employee's goal, which may have its figures under other names. */
export type OwnGoal = Omit<Goal, 'progress'> & { progress?: number; currentValue?: number };

/** A row may come without its breakdown. */
type ServedPayslip = Omit<IssuedPayslip, 'payslip'> & Partial<Pick<IssuedPayslip, 'payslip'>>;

/**
 * The four attendance requests are also declared in own-attendance-requests.ts. Merged interfaces
 * accept a repeated property only with an identical type, so a change to one has to be made in
 * both.
 */
declare module '#contract/requests.ts' {
  /** The token says whose records these are, so no request names a company or an employee. */
  interface Requests {
    'GET /hr-payroll/me': { reply: SelfReply };
    'POST /hr-payroll/me/photo': { body: { photoUrl: string } };
    /** Newest first. */
    'GET /hr-payroll/me/payslips': { reply: Partial<Record<'payslips' | 'items', ServedPayslip[]>> };
    'GET /hr-payroll/me/leave': { reply: LeaveReply };
    'POST /hr-payroll/me/leave-requests': {
      /**
       * Sends the dates without a number of days or a status, both of which `LeaveRequest`
       * requires.
       */
      body: Pick<LeaveRequest, 'leaveType' | 'startDate' | 'endDate' | 'reason'>;
    };
    'GET /hr-payroll/me/goals': { reply: { goals?: OwnGoal[] } };
    'GET /hr-payroll/me/expense-claims': { reply: { expenseClaims?: ExpenseClaim[] }; own: true };
    'POST /hr-payroll/me/expense-claims': { body: Pick<ExpenseClaim, 'category' | 'amount' | 'description'> };
    'GET /hr-payroll/me/cases': { reply: { cases?: HelpdeskCase[] } };
    'POST /hr-payroll/me/cases': { body: Required<CaseInput> };

    'GET /hr-payroll/me/attendance': { query: { month: string }; reply: { attendance?: AttendanceRecord[] } };
    'GET /hr-payroll/me/attendance/today': { reply: { record?: AttendanceRecord | null } };
    'POST /hr-payroll/me/attendance/clock-in': { body: ClockPlace; own: true };
    'POST /hr-payroll/me/attendance/clock-out': { body: ClockPlace; own: true };
  }
}
