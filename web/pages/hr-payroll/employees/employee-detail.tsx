import { useSignal } from '@preact/signals';
import { KeyRound, Pencil } from 'lucide-preact';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/request.ts';
import { EmployeeFacts } from '#features/hr/employee-facts.tsx';
import { EmployeePhoto } from '#features/hr/employee-photo.tsx';
import { employees, findEmployee, titleOf } from '#features/hr/people.ts';
import { employeeStatuses } from '#features/hr/terms.ts';
import { Badge } from '#ui/badge.tsx';
import { Button } from '#ui/button.tsx';
import { Row, Stack } from '#ui/layout.tsx';
import { Menu } from '#ui/menu.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Tabs } from '#ui/tabs.tsx';
import { toast } from '#ui/toast.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { openChecklist } from './checklist-dialog.tsx';
import { deleteEmployee, openSalaryAdjust, saveEmployeePhoto, sendEmployeeMessage } from './employee-actions.tsx';
import { openEmployeeEditor } from './employee-editor.tsx';
import { AttendanceHistory, EmployeeLetters, LeaveHistory, PayHistory } from './employee-history.tsx';
import { openFinalSettlement } from './final-settlement-dialog.tsx';
import { portalActions } from './portal-access.tsx';

function Details({ employee }: { employee: Employee }) {
  return <EmployeeFacts employee={employee} managerName={findEmployee(employee.managerId)?.fullName} />;
}

const PANELS = {
  details: Details,
  attendance: AttendanceHistory,
  payhistory: PayHistory,
  leavehistory: LeaveHistory,
  documents: EmployeeLetters,
};

const tabs = vocabulary<keyof typeof PANELS>({
  details: ['Details', 'Taarifa'],
  attendance: ['Attendance', 'Mahudhurio'],
  payhistory: ['Pay History', 'Historia ya Malipo'],
  leavehistory: ['Leave History', 'Historia ya Likizo'],
  documents: ['Documents', 'Nyaraka'],
});

function EmployeeDetail({ employee, close }: { employee: Employee; close: () => void }) {
  const tab = useSignal<keyof typeof PANELS>('details');
  const Panel = PANELS[tab.value];
  const status = employeeStatuses.look(employee.status || 'inactive');

  const moreActions = [
    { label: lang('Adjust Salary', 'Rekebisha Mshahara'), run: () => void openSalaryAdjust(employee) },
    { label: lang('Send SMS/Mail', 'Tuma SMS/Barua pepe'), run: () => void sendEmployeeMessage(employee) },
    { label: lang('Checklists', 'Orodha za Hatua'), run: () => void openChecklist(employee) },
    { label: lang('Final Settlement', 'Malipo ya Mwisho'), run: () => void openFinalSettlement(employee) },
    {
      label: lang('Delete', 'Futa'),
      danger: true,
      startsGroup: true,
      run: async () => (await deleteEmployee(employee)) && close(),
    },
  ];

  return (
    <Drawer
      id="empDetailModal"
      size="large"
      title={employee.fullName}
      description={dotted(titleOf(employee), employee.department)}
      actions={<Badge tone={status.tone}>{status.label}</Badge>}
    >
      <Row justify="between">
        <EmployeePhoto
          name={employee.fullName}
          photoUrl={employee.photoUrl}
          onChange={(photo) => saveEmployeePhoto(employee, photo)}
        />
        <Row>
          <Menu label={lang('Portal', 'Portal')} icon={KeyRound} actions={portalActions(employee)} />
          <Menu label={lang('Manage', 'Simamia')} actions={moreActions} />
          <Button variant="primary" icon={Pencil} onClick={() => void openEmployeeEditor(employee)}>
            {lang('Edit', 'Hariri')}
          </Button>
        </Row>
      </Row>
      <Tabs
        label={employee.fullName}
        options={tabs.options()}
        value={tab.value}
        onChange={(key) => (tab.value = key)}
      />
      <Stack id={`empTab-${tab.value}`}>
        <Panel employee={employee} />
      </Stack>
    </Drawer>
  );
}

/** The drawer follows the employee list, so whatever is saved from it shows at once. */
export async function viewEmployee(employeeId: string): Promise<void> {
  const list = await employees.load();
  if (!list.ok) return toast(failureText(list), 'error');
  const opened = findEmployee(employeeId);
  if (!opened) return toast(lang('Employee not found', 'Mfanyakazi hakupatikana'), 'error');
  await openDialog((close) => <EmployeeDetail employee={findEmployee(employeeId) ?? opened} close={close} />);
}
