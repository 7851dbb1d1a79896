/*
 * Opens a form that adds an employee, or finds the one who already exists, and passes the result
 * to `onCreated`. Departments and job titles are reloaded as the form opens. On saving, the name
 * is checked against known colleagues before anything is created. The functions are also put on
 * `globalThis`, so code that does not import this module can call them.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { lang } from '#core/language.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { actingUserId, actor } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { filledIn } from './filled-in.ts';
import { hrData } from './hr-data.ts';
import { isEmployedText, knownColleague } from './known-colleague.ts';
import { catalogueDepartment, DepartmentField, JobTitleField, jobTitleItems } from './people-fields.tsx';
import { departments, employeeFrom, jobTitles } from './people.ts';

interface CreateOptions {
  fullName?: string;
  jobTitle?: string;
  department?: string;
  onCreated?: (employee: Employee) => unknown;
}

/**
 * Reloads first and then reads what the resource holds, giving an empty list if it has no data.
 */
async function ensureDepartments() {
  await departments.reload();
  return departments.data ?? [];
}

async function ensureJobTitles() {
  await jobTitles.reload();
  return jobTitles.data ?? [];
}

/** Adds an employee with the few fields needed to pay someone. Any page may open it. */
function openCreate({ fullName = '', jobTitle = '', department = '', onCreated }: CreateOptions = {}) {
  // Not awaited, so the form opens without waiting for the two lists.
  void Promise.all([ensureDepartments(), ensureJobTitles()]);
  // Set by `submit` and read by `success`, which has to tell a found colleague from a new one.
  let known: Employee | undefined;
  return openFormDialog({
    title: lang('Add Employee', 'Ongeza Mfanyakazi'),
    submitLabel: lang('Add Employee', 'Ongeza Mfanyakazi'),
    busyLabel: WORDS.saving(),
    initial: {
      fullName,
      employeeNumber: '',
      department,
      jobTitle,
      baseSalary: 0,
      phone: '',
      email: '',
      nationalId: '',
    },
    // The form starts with a salary of 0, which fails here, so a figure has to be entered.
    validate: ({ baseSalary }) => ({
      baseSalary: baseSalary <= 0 && lang('Base salary is required.', 'Mshahara wa msingi unahitajika.'),
    }),
    async submit({ fullName: typedName, baseSalary: salary, ...details }) {
      // A match ends the work as a success before the department is catalogued or an employee is
      // posted. This prevents a second record, and `onCreated` still receives the colleague. The
      // other details typed in the form are then not sent.
      known = await knownColleague(typedName);
      if (known) return succeed(known);
      await catalogueDepartment(details.department);
      const name = typedName.trim();
      // The optional details pass through `filledIn`, while name, salary and status are set after
      // it and so take precedence. The branch is the active one or, without that, the acting
      // user's own.
      const result = await hrData.call('POST /hr-payroll/employees', {
        body: {
          ...filledIn({ ...details, branchId: getActiveBranchId() || actor.value?.branchId }),
          fullName: name,
          baseSalary: salary,
          status: 'active',
          createdByUserId: actingUserId(),
        },
      });
      // The reply may hold the employee under `employee` or be the employee itself. In the second
      // case the typed name fills in for a missing one.
      return mapResult(result, (reply) =>
        employeeFrom('employee' in reply ? reply.employee : { ...reply, fullName: reply.fullName || name }),
      );
    },
    failure: lang('Save failed.', 'Imeshindwa kuhifadhi.'),
    success: () => (known ? isEmployedText(known) : lang('Employee added', 'Mfanyakazi ameongezwa')),
    onSaved: (employee) => onCreated?.(employee),
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Full Name', 'Jina Kamili')}
          field={fields.fullName}
          required={lang('Full name is required.', 'Jina kamili linahitajika.')}
        />
        <TextField
          label={lang('Employee Number', 'Namba ya Mfanyakazi')}
          field={fields.employeeNumber}
          placeholder={lang('Automatic', 'Kiotomatiki')}
        />
        <DepartmentField id="hre-dept" field={fields.department} />
        <JobTitleField id="hre-title" field={fields.jobTitle} />
        <MoneyField label={lang('Base Salary', 'Mshahara wa Msingi')} field={fields.baseSalary} required />
        <TextField label={WORDS.phone()} type="tel" field={fields.phone} />
        <TextField label={WORDS.email()} type="email" field={fields.email} />
        <TextField label={lang('National ID (NIDA)', 'Kitambulisho cha Taifa (NIDA)')} field={fields.nationalId} />
      </>
    ),
  });
}

export const VexlaHrEmployee = { openCreate, jobTitleItems, ensureDepartments, ensureJobTitles };

// An entry that is already there is kept, so the first one to register stays.
if (!('VexlaHrEmployee' in globalThis)) Object.assign(globalThis, { VexlaHrEmployee });
