/*
 * Opens a dialog listing the employees of one department. The rows are a filtered part of the
 * shared employees resource, matched by department name because that is what an employee record
 * holds. Clicking a row opens that employee's details.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { employees } from '#features/hr/people.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { employeeColumns } from '../employees/employee-columns.tsx';
import { viewEmployee } from '../employees/employee-detail.tsx';

export function showDepartmentStaff(department: string) {
  // Only four of the shared columns are taken; the employee number is shown as a detail of the
  // name column instead of in its own.
  const { name, title, salary, status } = employeeColumns();
  return openDialog(() => (
    <Dialog title={department} size="large">
      <RecordList<Employee>
        id="deptEmployeesTbody"
        source={partOf(employees, (all) => all.filter((employee) => isSameName(employee.department, department)))}
        rowKey={(employee) => employee.employeeId}
        search={false}
        empty={lang('No employees in this department', 'Hakuna wafanyakazi katika idara hii')}
        columns={[{ ...name, detail: (employee) => employee.employeeNumber }, title, salary, status]}
        onRowClick={({ employeeId }) => void viewEmployee(employeeId)}
      />
    </Dialog>
  ));
}
