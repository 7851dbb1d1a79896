import { useSignal } from '@preact/signals';
import { Download, UserPlus } from 'lucide-preact';
import { calendarDay } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { lang } from '#core/language.ts';
import { departments, employees } from '#features/hr/people.ts';
import { employeeStatuses } from '#features/hr/terms.ts';
import { Button } from '#ui/button.tsx';
import { Screen } from '#ui/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { couldNotLoad, noRecordsYet } from '../common-words.ts';
import { ListFilter } from '../list-filter.tsx';
import { exportEmployeesCSV, sendEmployeeMessage } from './employee-actions.tsx';
import { employeeColumns } from './employee-columns.tsx';
import { viewEmployee } from './employee-detail.tsx';
import { openEmployeeEditor } from './employee-editor.tsx';

function departmentNames(): string[] {
  const names = [
    ...(employees.data ?? []).map(({ department = '' }) => department),
    ...(departments.data ?? []).map(({ name }) => name),
  ];
  return [...new Set(names)].filter(Boolean).toSorted();
}

export function View() {
  const [chosenDepartment, status] = [useSignal(''), useSignal('')];
  const names = departmentNames();
  const department = names.includes(chosenDepartment.value) ? chosenDepartment.value : '';
  const columns = employeeColumns();

  const actions = (
    <>
      <Button icon={Download} onClick={exportEmployeesCSV}>
        {lang('Export CSV', 'Hamisha CSV')}
      </Button>
      <Button variant="primary" icon={UserPlus} onClick={() => void openEmployeeEditor()}>
        {lang('Add Employee', 'Ongeza Mfanyakazi')}
      </Button>
    </>
  );
  const filters = (
    <>
      <ListFilter
        id="emp-dept-filter"
        all={lang('All Departments', 'Idara Zote')}
        chosen={chosenDepartment}
        options={names.map((name) => ({ value: name, label: name }))}
      />
      <ListFilter id="emp-status-filter" chosen={status} options={employeeStatuses.options()} />
    </>
  );

  return (
    <Screen id="tab-employees" title={lang('Employees', 'Wafanyakazi')} controls={actions}>
      <RecordList<Employee>
        source={employees}
        rowKey={(employee) => employee.employeeId}
        searchId="emp-search"
        searchText={({ fullName, employeeNumber, employeeId }) => [fullName, employeeNumber, employeeId]}
        controls={filters}
        filter={(employee) =>
          (!department || employee.department === department) && (!status.value || employee.status === status.value)
        }
        filterKey={department + status.value}
        failed={couldNotLoad()}
        empty={noRecordsYet()}
        columns={[
          columns.name,
          columns.number,
          textColumn(lang('Department', 'Idara'), (employee) => employee.department),
          columns.title,
          columns.salary,
          columns.status,
          textColumn(lang('Added', 'Aliongezwa'), ({ createdAt }) => calendarDay(createdAt).slice(0, 7), {
            nowrap: true,
            phone: 'hidden',
          }),
        ]}
        onRowClick={({ employeeId }) => void viewEmployee(employeeId)}

        rowActions={(employee) => [
          { label: lang('View', 'Angalia'), run: () => void viewEmployee(employee.employeeId) },
          { label: lang('Send SMS/Mail', 'Tuma SMS/Barua pepe'), run: () => void sendEmployeeMessage(employee) },
        ]}
      />
    </Screen>
  );
}
