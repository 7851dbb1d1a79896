import type { Employee } from '#contract/hr-payroll/employee.ts';
import { lang } from '#core/language.ts';
import { titleOf } from '#features/hr/people.ts';
import { employeeStatuses } from '#features/hr/terms.ts';
import { Avatar } from '#ui/avatar.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Row } from '#ui/layout.tsx';
import { amountColumn, badgeColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { Text } from '#ui/text.tsx';

export function employeeColumns() {
  const name: Column<Employee> = {
    header: WORDS.employee(),
    value: (employee) => employee.fullName,
    cell: ({ fullName, photoUrl }) => (
      <Row wrap={false}>
        <Avatar name={fullName} src={photoUrl} size="small" />
        <Text strong>{fullName || '—'}</Text>
      </Row>
    ),
  };
  return {
    name,
    number: textColumn<Employee>(lang('Number', 'Namba'), (employee) => employee.employeeNumber, { nowrap: true }),
    title: textColumn<Employee>(lang('Job Title', 'Cheo'), titleOf),
    salary: amountColumn<Employee>(lang('Base Salary', 'Mshahara wa Msingi'), (employee) => employee.baseSalary ?? 0),
    status: badgeColumn<Employee>(WORDS.status(), (employee) => employeeStatuses.look(employee.status || 'inactive')),
  };
}
