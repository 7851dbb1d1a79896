/*
 * Reads the attendance records of one day or of one month, with the given period as the query.
 */
import type { AttendanceRecord } from '#contract/hr-payroll/attendance.ts';
import { readList } from '#core/session/tenant-api.ts';

export function loadAttendance(period: { date: string } | { month: string }) {
  return readList<AttendanceRecord>('/hr-payroll/attendance', 'attendance', period);
}
