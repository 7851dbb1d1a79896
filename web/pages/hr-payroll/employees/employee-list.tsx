/*
 * Shows the employees screen: a searchable table with filters for department and status, a button
 * to add somebody and a CSV export. A click on a row opens the employee's drawer by id, and the
 * row's own actions offer the same view and a message. The department filter is built on each
 * render from the names in use and the catalogue.
 */
import { Download, UserPlus } from 'lucide-preact';
import { calendarDay } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { lang } from '#core/language.ts';
import { formatMonth } from '#core/time/dates.ts';
import { departments, employees } from '#features/hr/people.ts';
import { employeeStatuses } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { orDash } from '#ui/present.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { couldNotLoad, noRecordsYet } from '../common-words.ts';
import { byStatus } from '../status-filter.ts';
import { exportEmployeesCSV, sendEmployeeMessage } from './employee-actions.tsx';
import { employeeColumns } from './employee-columns.tsx';
import { viewEmployee } from './employee-detail.tsx';
import { openEmployeeEditor } from './employee-editor.tsx';

/**
 * Merges both sources because either may lack a name: an employee can have a department that is
 * not catalogued, and a catalogued one may have no employees.
 */
function departmentNames(): string[] {
  // Data that has not loaded counts as empty, so the screen can be drawn before either list is
  // there.
  const names = [
    ...(employees.data ?? []).map(({ department = '' }) => department),
    ...(departments.data ?? []).map(({ name }) => name),
  ];
  // Removes duplicates and blanks before sorting: 'Kitchen', '' and 'Kitchen' from employees with
  // 'Bar' from the catalogue give 'Bar', 'Kitchen'. Names that differ only in case remain
  // separate.
  return [...new Set(names)].filter(Boolean).toSorted();
}

export function View() {
  const names = departmentNames();
  const allDepartments = lang('All Departments', 'Idara Zote');
  const columns = employeeColumns();

  return (
    <Screen
      id="tab-employees"
      title={lang('Employees', 'Wafanyakazi')}
      mainAction={{
        label: lang('Add Employee', 'Ongeza Mfanyakazi'),
        icon: UserPlus,
        // Called without an argument, which is what makes the editor add an employee instead of
        // editing one.
        run: () => void openEmployeeEditor(),
      }}
      moreActions={[{ label: lang('Export CSV', 'Hamisha CSV'), icon: Download, run: exportEmployeesCSV }]}
    >
      <RecordList<Employee>
        source={employees}
        rowKey={(employee) => employee.employeeId}
        searchId="emp-search"
        searchText={({ fullName, employeeNumber, employeeId }) => [fullName, employeeNumber, employeeId]}
        filters={[
          {
            id: 'emp-dept-filter',
            label: allDepartments,
            all: allDepartments,
            options: names.map((name) => ({ value: name, label: name })),
            // Uses the department exactly as stored, the same text from which the options were
            // gathered.
            value: (employee) => employee.department,
          },
          byStatus('emp-status-filter', employeeStatuses.options()),
        ]}
        failed={couldNotLoad()}
        empty={noRecordsYet('Bado hakuna wafanyakazi — ongeza wa kwanza.')}
        columns={[
          columns.name,
          columns.number,
          textColumn(WORDS.department(), (employee) => employee.department),
          columns.title,
          columns.salary,
          columns.status,
          {
            ...dateColumn<Employee>(lang('Added', 'Aliongezwa'), (employee) => employee.createdAt, { phone: 'hidden' }),
            // Replaces only the cell of the date column, to show a short month in place of the
            // full date; the column's other settings stay those of dateColumn.
            cell: ({ createdAt }) => orDash(formatMonth(calendarDay(createdAt), 'short')),
          },
        ]}
        onRowClick={({ employeeId }) => void viewEmployee(employeeId)}

        rowActions={(employee) => [
          { label: WORDS.view(), run: () => void viewEmployee(employee.employeeId) },
          { label: lang('Send SMS/Mail', 'Tuma SMS/Barua pepe'), run: () => void sendEmployeeMessage(employee) },
        ]}
      />
    </Screen>
  );
}
