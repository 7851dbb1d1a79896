import { attendanceDayInput, clockInput } from '#contract/hr-payroll/attendance.ts';
import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';
import { HR_AREA } from '../hr-access.ts';
import { clockIn, clockOut, listAttendance, markAttendance } from './attendance.ts';

export const attendanceArea = defineArea({
  ...HR_AREA,
  routes: [
    route('GET /attendance', (context) => ({ attendance: listAttendance(context, context.query) })),

    route('POST /attendance', { body: attendanceDayInput }, (context) => {
      const { date, records } = context.body;
      return {
        attendance: records.map(({ employeeId, status, notes }) =>
          markAttendance(context, { employeeId, date, status, notes }),
        ),
      };
    }),

    route('POST /attendance/clock-in', { body: clockInput }, ({ body: { employeeId, ...place }, ...context }) =>
      clockIn(context, employeeId, place),
    ),

    route('POST /attendance/clock-out', { body: clockInput }, ({ body: { employeeId, ...place }, ...context }) =>
      clockOut(context, employeeId, place),
    ),
  ],
});
