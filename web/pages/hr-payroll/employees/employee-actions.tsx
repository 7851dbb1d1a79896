/*
 * Gathers what can be done with employee records: exporting them all as CSV, and messaging one
 * person, changing their salary or photo, or deleting them. Changes go to the server through
 * hrData, by way of a form dialog for the salary and runRequest for the photo and the deletion.
 * The salary and photo updates use the same address but send only their own fields, so the rest of
 * the record is not in the request.
 */
import { today } from '#contract/calendar-day.ts';
import { CSV_MEDIA_TYPE, writeCsv } from '#contract/files/csv.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { openPerson } from '#documents/document-mail.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { employees } from '#features/hr/people.ts';
import { salaryHint } from '#features/hr/terms.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';

/**
 * The order must match the array built for each row in exportEmployeesCSV, because nothing else
 * ties a value to its heading.
 */
const CSV_HEADER = 'Name,Employee Number,Department,Job Title,Base Salary,Status';

export async function exportEmployeesCSV(): Promise<void> {
  // The list is read again first, so the file does not rest on an older copy. If that fails, the
  // reason is shown and no file is saved.
  const result = await employees.reload();
  if (!result.ok) return toast(failureText(result), 'error');
  // A salary of 0 or null becomes an empty cell, not a 0.
  const lines = result.data.map(({ fullName, employeeNumber, department, jobTitle, baseSalary, status }) =>
    writeCsv([[fullName, employeeNumber, department, jobTitle, baseSalary || '', status]], 'quoted'),
  );
  await saveFile(new Blob([[CSV_HEADER, ...lines].join('\n')], { type: CSV_MEDIA_TYPE }), `employees-${today()}.csv`);
}

/**
 * The mobile money number stands in when the phone is empty or missing.
 */
export function sendEmployeeMessage({ fullName, email, phone, mobileMoneyNumber }: Employee) {
  return openPerson({ name: fullName, email, phone: phone || mobileMoneyNumber, messageGroup: 'hr-employee-message' });
}

export function openSalaryAdjust(employee: Employee) {
  // The type is widened to allow null because the number field is nullable and can be emptied
  // while editing.
  const salaryOf = ({ baseSalary }: Employee): { baseSalary: number | null } => ({ baseSalary });
  return openFormDialog({
    title: lang('Adjust Salary', 'Rekebisha Mshahara'),
    description: employee.fullName || employee.employeeNumber,
    size: 'small',
    submitLabel: lang('Update Salary', 'Sasisha Mshahara'),
    busyLabel: lang('Updating…', 'Inasasisha…'),
    initial: salaryOf(employee),
    record: editedRecord(employees, 'employeeId', employee, salaryOf),
    // An empty or negative amount is refused first, then one equal to the current salary. Zero
    // passes the first test, so it can be saved as long as the salary is not 0 already.
    validate({ baseSalary }) {
      if (baseSalary === null || baseSalary < 0)
        return { baseSalary: lang('Enter a valid salary.', 'Weka mshahara sahihi.') };
      return {
        baseSalary: baseSalary === employee.baseSalary && lang('Salary is unchanged.', 'Mshahara haujabadilika.'),
      };
    },
    // Validation has already refused null, so the fallback to 0 serves the type and does not turn
    // an empty field into a salary of 0.
    submit: ({ baseSalary }) =>
      hrData.call('PUT /hr-payroll/employees/:employeeId', {
        params: employee,
        body: { baseSalary: baseSalary ?? 0, createdByUserId: actingUserId() },
      }),
    failure: lang('Update failed.', 'Imeshindwa kusasisha.'),
    // Built from the submitted value, because the employee captured here still has the old salary.
    success: (_saved, { baseSalary }) =>
      lang(`Salary updated to ${formatMoney(baseSalary)}`, `Mshahara sasa ni ${formatMoney(baseSalary)}`),
    body: ({ fields }) => (
      <NumberField
        label={lang('New Base Salary (TSh)', 'Mshahara Mpya wa Msingi (TSh)')}
        hint={[
          `${lang('Current: ', 'Wa sasa: ')}${formatMoney(employee.baseSalary)}.`,
          salaryHint(employee.paymentFrequency),
          lang(
            'Every month whose payroll is not processed yet is paid at it in full.',
            'Kila mwezi ambao mishahara yake haijathibitishwa utalipwa wote kwa mshahara huu.',
          ),
        ]
          .filter(Boolean)
          .join(' ')}
        field={fields.baseSalary}
        nullable
        required
      />
    ),
  });
}

export function saveEmployeePhoto(employee: Employee, photoUrl: string) {
  return runRequest({
    request: () => hrData.call('PUT /hr-payroll/employees/:employeeId', { params: employee, body: { photoUrl } }),
    success: lang('Photo updated', 'Picha imesasishwa'),
    failure: lang('Could not update photo', 'Imeshindwa kusasisha picha'),
  });
}

export function deleteEmployee(employee: Employee) {
  // Missing parts are dropped before joining, so the question reads well with a name alone, a
  // number alone, or both, where the number follows in brackets.
  const who = [employee.fullName, employee.employeeNumber && `(${employee.employeeNumber})`].filter(Boolean).join(' ');
  return runRequest({
    confirm: lang(
      `Delete the record of ${who}? This cannot be undone.`,
      `Futa rekodi ya ${who}? Hili haliwezi kutenduliwa.`,
    ),
    request: () => hrData.call('DELETE /hr-payroll/employees/:employeeId', { params: employee, bare: true }),
    success: lang('Employee deleted', 'Mfanyakazi amefutwa'),
    failure: lang('Failed to delete employee', 'Imeshindwa kufuta mfanyakazi'),
  });
}
