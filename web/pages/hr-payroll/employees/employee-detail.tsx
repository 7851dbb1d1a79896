/*
 * Opens one employee's record in a drawer, with the actions and tabs that belong to it. The
 * employee list is loaded first, and a failed load or an unknown id ends in an error toast instead
 * of a drawer. The drawer receives a source bound to the id, and turns the employee found there
 * into a name, badge, action menu, summary and tabs. The dialog's close function is handed down to
 * that description, because deleting the employee has to end the drawer as well.
 */
import { KeyRound, Pencil } from 'lucide-preact';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { branches } from '#core/session/locations.ts';
import { hasBranchChoice } from '#features/branch-select.tsx';
import { EmployeeFacts } from '#features/hr/employee-facts.tsx';
import { EmployeePhoto } from '#features/hr/employee-photo.tsx';
import { employees, findEmployee, titleOf } from '#features/hr/people.ts';
import { employeeStatuses } from '#features/hr/terms.ts';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { openChecklist } from './checklist-dialog.tsx';
import { deleteEmployee, openSalaryAdjust, saveEmployeePhoto, sendEmployeeMessage } from './employee-actions.tsx';
import { openEmployeeEditor } from './employee-editor.tsx';
import { AttendanceHistory, EmployeeLetters, LeaveHistory, PayHistory } from './employee-history.tsx';
import { openFinalSettlement } from './final-settlement-dialog.tsx';
import { portalActions } from './portal-access.tsx';

/**
 * A function, so that the language is asked for when the text is needed, not once when the module
 * loads.
 */
const notFound = () => lang('Employee not found', 'Mfanyakazi hakupatikana');

/**
 * A branch name of undefined means that the company has no branch choice, while '' means that
 * there is one but no loaded branch matches this employee's branchId.
 */
function employeeTabs(employee: Employee): RecordLook['tabs'] {
  return [
    {
      id: 'details',
      label: lang('Details', 'Taarifa'),
      content: (
        <EmployeeFacts
          employee={employee}
          managerName={findEmployee(employee.managerId)?.fullName}
          branchName={
            hasBranchChoice()
              ? (branches.data?.find(({ branchId }) => branchId === employee.branchId)?.name ?? '')
              : undefined
          }
        />
      ),
    },
    { id: 'attendance', label: lang('Attendance', 'Mahudhurio'), content: <AttendanceHistory employee={employee} /> },
    { id: 'payhistory', label: lang('Pay History', 'Historia ya Malipo'), content: <PayHistory employee={employee} /> },
    {
      id: 'leavehistory',
      label: lang('Leave History', 'Historia ya Likizo'),
      content: <LeaveHistory employee={employee} />,
    },
    { id: 'documents', label: lang('Documents', 'Nyaraka'), content: <EmployeeLetters employee={employee} /> },
  ];
}

/**
 * Builds what the drawer shows from one employee; `close` is used by the delete action alone, as
 * the others leave the drawer open beneath their own dialogs.
 */
function describeEmployee(employee: Employee, close: () => void): RecordLook {
  // A record with an empty status gets the look of 'inactive', so the badge has a known term to
  // show.
  return {
    name: employee.fullName,
    description: dotted(titleOf(employee), employee.department),
    badge: employeeStatuses.look(employee.status || 'inactive'),
    actions: [
      { label: WORDS.edit(), icon: Pencil, run: () => void openEmployeeEditor(employee) },
      { label: lang('Adjust Salary', 'Rekebisha Mshahara'), run: () => void openSalaryAdjust(employee) },
      { label: lang('Send SMS/Mail', 'Tuma SMS/Barua pepe'), run: () => void sendEmployeeMessage(employee) },
      { label: lang('Checklists', 'Orodha za Hatua'), run: () => void openChecklist(employee) },
      { label: lang('Final Settlement', 'Malipo ya Mwisho'), run: () => void openFinalSettlement(employee) },
      {
        label: WORDS.delete(),
        danger: true,
        startsGroup: true,
        // Closes the drawer only if deleteEmployee resolves to something truthy; otherwise the
        // record stays in view.
        run: async () => (await deleteEmployee(employee)) && close(),
      },
    ],
    summary: (
      <Row justify="between">
        <EmployeePhoto
          name={employee.fullName}
          photoUrl={employee.photoUrl}
          onChange={(photo) => saveEmployeePhoto(employee, photo)}
        />
        <Menu size="small" label={lang('Portal', 'Portal')} icon={KeyRound} actions={portalActions(employee)} />
      </Row>
    ),
    tabs: employeeTabs(employee),
  };
}

export async function viewEmployee(employeeId: string): Promise<void> {
  // The load comes before findEmployee, so that an id is not reported as missing merely because
  // the list was not there yet.
  const list = await forDialog(employees.load());
  if (!list) return;
  if (!list.ok) return toast(failureText(list), 'error');
  if (!findEmployee(employeeId)) return toast(notFound(), 'error');
  // The source looks the employee up by id again instead of holding the one found above, so the
  // drawer describes what the list has, and shows `missing` if the id is no longer in it.
  await openDialog((close) => (
    <RecordDrawer<Employee>
      id="empDetailModal"
      source={partOf(employees, () => findEmployee(employeeId))}
      kind={WORDS.employee()}
      missing={notFound()}
      describe={(employee) => describeEmployee(employee, close)}
    />
  ));
}
