import type { AttendanceRecord, AttendanceStatus } from '#contract/hr-payroll/attendance.ts';
import { readList } from '#core/session/tenant-api.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const attendanceStatuses = vocabulary<AttendanceStatus>({
  present: ['Present', 'Yupo', 'success'],
  absent: ['Absent', 'Hayupo', 'danger'],
  half: ['Half Day', 'Nusu Siku', 'warning'],
});

export function loadAttendance(period: { date: string } | { month: string }) {
  return readList<AttendanceRecord>('/hr-payroll/attendance', 'attendance', period);
}
