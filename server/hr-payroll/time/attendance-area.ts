import { attendanceDayInput, clockInput } from '#contract/hr-payroll/attendance.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { HR_AREA } from '../hr-access.ts';
import { clockIn, clockOut, listAttendance, markAttendance } from './attendance.ts';

export const attendanceArea = defineArea({
  ...HR_AREA,
  routes: [
    serve('GET /hr-payroll/attendance', (context) => ({ attendance: listAttendance(context, context.query) })),

    serve('POST /hr-payroll/attendance', { body: attendanceDayInput }, (context) => {
      const { date, records } = context.body;
      return {
        attendance: records.map(({ employeeId, status, notes }) =>
          markAttendance(context, { employeeId, date, status, notes }),
        ),
      };
    }),

    serve(
      'POST /hr-payroll/attendance/clock-in',
      { body: clockInput },
      ({ body: { employeeId, ...place }, ...context }) => clockIn(context, employeeId, place),
    ),

    serve(
      'POST /hr-payroll/attendance/clock-out',
      { body: clockInput },
      ({ body: { employeeId, ...place }, ...context }) => clockOut(context, employeeId, place),
    ),
  ],
});
