import { calendarDay } from '#contract/calendar-day.ts';
import type { AttendanceRecord, ClockPlace } from '#contract/hr-payroll/attendance.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { employees } from '../people/employees.ts';

const WORKING_DAY_MINUTES = 8 * 60;
const LONGEST_SHIFT_MINUTES = 24 * 60;

const attendance = defineCollection<AttendanceRecord, 'attendanceId'>({
  name: 'hr-attendance',
  module: 'hr_payroll',
  noun: 'attendance record',
  idField: 'attendanceId',
  indexes: ['employeeId', 'date'],
});

export function listAttendance(
  context: TenantContext,
  { date, month = '', employeeId }: Partial<Record<string, string>>,
) {
  return attendance.list(context, { date, employeeId }).filter((record) => record.date.startsWith(month));
}

type Mark = Omit<AttendanceRecord, 'attendanceId'>;

/** Changes only the given fields of the day's record, so that saving a day keeps its clock times. */
export function markAttendance(context: TenantContext, mark: Mark): AttendanceRecord {
  const attendanceId = `${mark.date}:${employees.get(context, mark.employeeId).employeeId}`;
  return attendance.find(context, attendanceId)
    ? attendance.update(context, attendanceId, mark)
    : attendance.insert(context, { ...mark, attendanceId });
}

export function clockIn(
  context: TenantContext,
  employeeId: string,
  place: ClockPlace,
  now = new Date(),
): AttendanceRecord {
  const date = calendarDay(now);
  const stored = attendance.findBy(context, { employeeId, date });
  if (stored?.checkInTs) refuse(409, 'already_clocked_in', ['Already clocked in today.', 'Umeshaingia kazini leo.']);
  const status = stored?.status === 'half' ? 'half' : 'present';
  return markAttendance(context, { employeeId, date, status, checkInTs: now.toISOString(), checkInPlace: place });
}

/** A night shift ends on the day after its clock-in, and belongs to the day on which it began. */
export function clockOut(
  context: TenantContext,
  employeeId: string,
  place: ClockPlace,
  now = new Date(),
): AttendanceRecord {
  const minutesSince = (moment: string) => Math.floor((now.getTime() - Date.parse(moment)) / 60_000);
  const open = attendance
    .list(context, { employeeId })
    .findLast(
      ({ checkInTs, checkOutTs }) => checkInTs && !checkOutTs && minutesSince(checkInTs) <= LONGEST_SHIFT_MINUTES,
    );
  if (!open?.checkInTs) refuse(409, 'not_clocked_in', ['Clock in first.', 'Rekodi kuingia kazini kwanza.']);

  const workedMinutes = minutesSince(open.checkInTs);
  return attendance.update(context, open.attendanceId, {
    checkOutTs: now.toISOString(),
    checkOutPlace: place,
    workedMinutes,
    overtimeMinutes: Math.max(0, workedMinutes - WORKING_DAY_MINUTES),
  });
}
