/*
 * Opens one form dialog for both adding and editing an employee; whether a stored employee is
 * passed in decides the titles, the starting values and the request. Lists that the form and its
 * hints read are loaded before it opens. A new employee is checked against known colleagues and
 * posted whole, while an edit puts only the fields that differ. After an edit that dismisses
 * somebody, a warning about a login that is still open may follow.
 */
import { today } from '#contract/calendar-day.ts';
import { hasLeft, lacksLastDay } from '#contract/hr-payroll/earned-salary.ts';
import { nextEmployeeNumber } from '#contract/hr-payroll/employee-number.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { lang } from '#core/language.ts';
import { branches } from '#core/session/locations.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { startingBranchId } from '#features/branch-select.tsx';
import { EmployeePhoto } from '#features/hr/employee-photo.tsx';
import { filledIn } from '#features/hr/filled-in.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { isEmployedText, knownColleague } from '#features/hr/known-colleague.ts';
import { catalogueDepartment } from '#features/hr/people-fields.tsx';
import { employees, titleOf } from '#features/hr/people.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { payrollRuns } from '../payroll/payroll-data.ts';
import {
  BLANK_EMPLOYEE,
  EmploymentFields,
  PayFields,
  PersonalFields,
  StatutoryFields,
  type EmployeeValues,
} from './employee-fields.tsx';
import { otherAddressHint, tellOfOpenLogin } from './employee-login.ts';

/**
 * Lays the stored values over the blank ones, so that each form field has a value. Fields the form
 * does not know are dropped, as are null and undefined, while 0, false and '' are kept. The job
 * title is set last and therefore comes from titleOf.
 */
function valuesOf(stored: Employee): EmployeeValues {
  const known = Object.entries(stored).filter(([name, value]) => name in BLANK_EMPLOYEE && value != null);
  return { ...BLANK_EMPLOYEE, ...Object.fromEntries(known), jobTitle: titleOf(stored) };
}

/** An edit sends only what it changed, so it cannot undo what somebody else saved meanwhile. */
function changesBetween(before: EmployeeValues, after: EmployeeValues): Partial<EmployeeValues> {
  // Values are compared by identity, which suffices for the strings, numbers and booleans of this
  // form. A salary changed from 500000 to 600000 gives { baseSalary: 600000 }, and an emptied
  // field is sent as ''.
  const earlier = new Map<string, unknown>(Object.entries(before));
  return Object.fromEntries(Object.entries(after).filter(([name, value]) => value !== earlier.get(name)));
}

/**
 * Returns the message to show, or false when the day is acceptable. It is asked only when the
 * status changes to one that counts as having left, which for a new employee is any such status.
 */
function lastDayProblem(status: string, contractEndDate: string) {
  if (!contractEndDate)
    return lang(
      'Enter the last day at work, up to which payroll pays.',
      'Weka siku ya mwisho kazini, ambayo mshahara unalipwa hadi hapo.',
    );
  // The slice leaves the current month, so '2025-03-14' is passed as '2025-03'.
  return (
    lacksLastDay({ status, contractEndDate }, today().slice(0, 7)) &&
    lang(
      'Enter the last day at work, up to which payroll pays. Whoever works beyond this month stays “Active” until then.',
      'Weka siku ya mwisho kazini, ambayo mshahara unalipwa hadi hapo. Anayeendelea kazi baada ya mwezi huu abaki “Yupo kazini” hadi siku hiyo.',
    )
  );
}

export async function openEmployeeEditor(stored?: Employee): Promise<void> {
  // Team members are read only for an employee with a login, since the address hint needs them;
  // Promise.all passes the undefined or empty userId of the others through as it is.
  const read = await forDialog(
    Promise.all([employees.load(), branches.load(), payrollRuns.load(), stored?.userId && teamMembers.load()]),
  );
  if (!read) return;
  // Only the employee list's result is looked at. If it failed, the form still opens, but without
  // a suggested number.
  const [colleagues] = read;
  const suggestedNumber = colleagues.ok ? nextEmployeeNumber(colleagues.data, today().slice(0, 4)) : '';
  const initial = stored
    ? valuesOf(stored)
    : { ...BLANK_EMPLOYEE, employeeNumber: suggestedNumber, branchId: startingBranchId() };
  const addLabel = lang('Add Employee', 'Ongeza Mfanyakazi');

  await openFormDialog<EmployeeValues, unknown>({
    title: stored ? lang('Edit Employee', 'Hariri Mfanyakazi') : addLabel,
    size: 'large',
    submitLabel: stored ? lang('Save Changes', 'Hifadhi Mabadiliko') : addLabel,
    busyLabel: WORDS.saving(),
    initial,
    record: editedRecord(employees, 'employeeId', stored, valuesOf),
    // Payroll pays whoever has left up to that day, and nothing of the last month without it.
    validate: ({ status, contractEndDate }) => ({
      contractEndDate: hasLeft({ status }) && status !== stored?.status && lastDayProblem(status, contractEndDate),
    }),
    // Returning a text instead of a response refuses the submission: a new name that matches a
    // known colleague ends here, before anything is sent. An edit skips this check, as the
    // employee would match their own name.
    async submit(values, found) {
      const known = stored ? undefined : await knownColleague(values.fullName);
      if (known) return isEmployedText(known);
      // Runs before the employee is saved, and only if the department differs from the one found.
      if (values.department !== found.department) await catalogueDepartment(values.department);
      // These three are kept out of filledIn and sent explicitly, so a base salary of 0 still
      // reaches the server.
      const { fullName, baseSalary, status, ...details } = values;
      if (!stored) {
        return hrData.call('POST /hr-payroll/employees', {
          body: {
            ...filledIn(details),
            fullName: fullName.trim(),
            baseSalary,
            status,
            createdByUserId: actingUserId(),
          },
        });
      }
      // Compares with `found`, not with `stored`, which was handed over when the dialog opened.
      const body = changesBetween(found, values);
      const saved = await hrData.call('PUT /hr-payroll/employees/:employeeId', { params: stored, body });
      // The body holds a status only if this edit changed it, so correcting the phone number of
      // somebody already dismissed brings no warning.
      if (saved.ok && body.status === 'terminated') await tellOfOpenLogin(stored);
      return saved;
    },
    success: stored
      ? lang('Employee updated', 'Mfanyakazi amesasishwa')
      : lang('Employee added', 'Mfanyakazi ameongezwa'),
    // A new photo changes only the form value here and is sent with the other fields on submit.
    body: ({ fields, set }) => (
      <>
        <EmploymentFields fields={fields} employeeId={stored?.employeeId} />
        <PersonalFields fields={fields} loginHint={otherAddressHint(stored, fields.email.value)} />
        <EmployeePhoto
          name={fields.fullName.value}
          photoUrl={fields.photoUrl.value}
          onChange={(photoUrl) => set({ photoUrl })}
        />
        <PayFields fields={fields} />
        <StatutoryFields fields={fields} />
      </>
    ),
  });
}
