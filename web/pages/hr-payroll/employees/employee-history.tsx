/*
 * Supplies the drawer's tabs for attendance, pay, leave and letters of one employee. Attendance
 * and leave come as lists covering more than this person and are narrowed here by employeeId,
 * whereas payslips are requested for the employee alone. The pay tab and the letters share the
 * same payslip request, which the letters receive as a function to call when needed.
 */
import { useSignal } from '@preact/signals';
import { FileText } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import type { AttendanceRecord } from '#contract/hr-payroll/attendance.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import type { LeaveRequest } from '#contract/hr-payroll/leave.ts';
import { lang } from '#core/language.ts';
import { useFresh, useResource } from '#core/requests/resource.ts';
import { formatTime } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { letterKinds, openLetter } from '#features/hr/letters/open-letter.ts';
import { PayslipList } from '#features/hr/payslip-list.tsx';
import { attendanceStatuses, leaveStatuses, leaveTypes } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Tile } from '#ui/display/card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { monthFilter } from '../attendance/month-filter.ts';
import { leaveRequests } from '../leave/leave-data.ts';

interface PanelProps {
  employee: Employee;
}

/**
 * The whole employee is passed as params, and its employeeId fills the placeholder in the path.
 */
const loadPayslips = (employee: Employee) =>
  hrData.rows('GET /hr-payroll/employees/:employeeId/payslips', 'payslips?', { params: employee });

export function AttendanceHistory({ employee: { employeeId } }: PanelProps) {
  // Starts at the current month, cut from today's date: '2025-03-14' becomes '2025-03'. The month
  // filter below shares this signal.
  const month = useSignal(today().slice(0, 7));
  // Reading month.value while rendering ties the panel to the signal, so choosing another month
  // renders it again with a new query. The query names no employee, hence the filter below.
  const records = hrData.useList('GET /hr-payroll/attendance', 'attendance?', { query: { month: month.value } });
  // The date serves as row key, which relies on one record per day for an employee. Column 0 is
  // that date, so the newest day comes first.
  return (
    <RecordList<AttendanceRecord>
      source={partOf(records, (all) => all.filter((record) => record.employeeId === employeeId))}
      rowKey={(record) => record.date}
      search={false}
      filters={[monthFilter('emp-att-month', month)]}
      initialSort={{ column: 0, direction: 'descending' }}
      empty={lang('No attendance recorded in this month.', 'Hakuna mahudhurio yaliyorekodiwa mwezi huu.')}
      columns={[
        dateColumn(WORDS.date(), (record) => record.date),
        badgeColumn(WORDS.status(), (record) => attendanceStatuses.look(record.status)),
        textColumn(lang('In', 'Kuingia'), (record) => formatTime(record.checkInTs)),
        textColumn(lang('Out', 'Kutoka'), (record) => formatTime(record.checkOutTs)),
        textColumn(lang('Note', 'Maelezo'), (record) => record.notes),
      ]}
    />
  );
}

export function PayHistory({ employee }: PanelProps) {
  // The arrow function lets useResource decide when to call the loader, instead of starting a
  // request on each render.
  return <PayslipList source={useResource(() => loadPayslips(employee))} employee={employee} />;
}

export function LeaveHistory({ employee }: PanelProps) {
  // The requests are a shared resource of the leave pages, not a list of this panel's own, so it
  // is handed to useFresh before its rows are used.
  useFresh(leaveRequests);
  return (
    <RecordList<LeaveRequest>
      id="empLeaveHistory"
      source={partOf(leaveRequests, (all) => all.filter(({ employeeId }) => employeeId === employee.employeeId))}
      rowKey={(request) => request.leaveRequestId}
      search={false}
      failed={lang('Could not load.', 'Imeshindwa kupakia.')}
      empty={lang('No leave requests found.', 'Hakuna maombi ya likizo.')}
      columns={[
        textColumn(WORDS.type(), (request) => leaveTypes.label(request.leaveType)),
        dateColumn(lang('From', 'Kuanzia'), (request) => request.startDate),
        dateColumn(lang('To', 'Hadi'), (request) => request.endDate),
        numberColumn(lang('Days', 'Siku'), (request) => request.days),
        badgeColumn(WORDS.status(), (request) => leaveStatuses.look(request.status)),
        dateColumn(WORDS.date(), (request) => request.createdAt),
      ]}
    />
  );
}

/**
 * Draws one tile for each kind in letterKinds, so a kind added there appears here without a
 * change.
 */
export function EmployeeLetters({ employee }: PanelProps) {
  // Payslips are not read when the tiles are drawn. openLetter gets the loader with the employee
  // and can call it for a letter that needs pay figures.
  return (
    <>
      {letterKinds.values.map((kind) => (
        <Tile
          key={kind}
          icon={FileText}
          title={letterKinds.label(kind)}
          description={lang('On the company letterhead, ready to sign', 'Kwenye karatasi ya kampuni, tayari kusainiwa')}
          onClick={() => openLetter(kind, { employee, loadPayslips: () => loadPayslips(employee) })}
        />
      ))}
    </>
  );
}
