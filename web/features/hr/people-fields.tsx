/*
 * Provides the form fields for an employee, a department and a job title, with the helpers that
 * fill their options. The employee field holds an id and picks from existing staff, while the
 * other two hold plain names and let the user create a catalogue entry on the spot. They draw on
 * the shared lists in `people.ts`, and a quick creation reloads the list it added to.
 * `catalogueDepartment` serves forms where a department was typed but not created that way.
 */
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Field } from '#ui/form/field.ts';
import { quickCreate } from '#ui/form/options/quick-create.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';
import { hrData } from './hr-data.ts';
import { departments, employees, findEmployee, jobAndNumber, jobTitles, titleOf } from './people.ts';

/**
 * Gives the job title field something to suggest even before the catalogue or the staff list has
 * loaded.
 */
const DEFAULT_JOB_TITLES = ['Driver', 'Accountant', 'Manager', 'Clerk', 'Mechanic', 'Supervisor'];

type PeopleFieldProps = FieldProps & { field: Field<string> };

/**
 * Value and label are the same, because these fields hold the name itself and not a catalogue id.
 */
const nameOption = ({ name }: { name: string }) => ({ value: name, label: name });

async function loadEmployeeOptions() {
  return mapResult(await employees.load(), (all) =>
    all.map((employee) => ({
      value: employee.employeeId,
      label: employee.fullName,
      sub: jobAndNumber(employee),
    })),
  );
}

/** Holds an employee's id. */
export function EmployeeField(props: PeopleFieldProps) {
  // The caller's props are spread last, so they can replace any default above them, such as the
  // label. The field holds only an id, so the name to show is looked up separately.
  return (
    <PickerField
      label={WORDS.employee()}
      placeholder={lang('Search employee…', 'Tafuta mfanyakazi…')}
      load={loadEmployeeOptions}
      ofPeople
      valueLabel={findEmployee(props.field.value)?.fullName}
      {...props}
    />
  );
}

/** Holds a department's name, which may also be typed freely. */
export function DepartmentField(props: PeopleFieldProps) {
  const create = quickCreate({
    title: lang('New Department', 'Idara Mpya'),
    fields: [{ name: 'name', label: WORDS.name(), required: true }],
    endpoint: ({ name }) =>
      hrData.call('POST /hr-payroll/departments', { body: { name, createdByUserId: actingUserId() } }),
    // The reply is either the department itself or an object that wraps it; both lead to the same
    // option.
    pick: (reply) => nameOption('department' in reply ? reply.department : reply),
    reload: () => departments.reload(),
    successToast: lang('Department added', 'Idara imeongezwa'),
  });
  // Until the departments have loaded, the options are an empty list and the field can still be
  // typed in.
  return (
    <SuggestField
      label={WORDS.department()}
      placeholder={lang('Search or create a department…', 'Tafuta au unda idara…')}
      options={(departments.data ?? []).map((department) => ({ ...nameOption(department), sub: department.code }))}
      madeFrom={departments}
      create={create}
      {...props}
    />
  );
}

/** The catalogue's titles, those that employees carry and a few common ones, each once. */
export function jobTitleItems(): { name: string }[] {
  // The order decides which spelling survives below: the catalogue's comes before an employee's,
  // and both before the defaults.
  const known = [
    ...(jobTitles.data ?? []).map(({ name }) => name),
    ...(employees.data ?? []).map(titleOf),
    ...DEFAULT_JOB_TITLES,
  ];
  // Names are grouped regardless of case and blanks are dropped. With "driver" in the catalogue,
  // the default "Driver" falls into the same group, and only the first, "driver", is offered.
  const spellings = Map.groupBy(known.map((name) => name.trim()).filter(Boolean), (name) => name.toLowerCase());
  return [...spellings.values()]
    .map(([name = '']) => ({ name }))
    .toSorted((first, second) => first.name.localeCompare(second.name));
}

/** Holds a job title, which may also be typed freely. */
export function JobTitleField(props: PeopleFieldProps) {
  const create = quickCreate({
    title: lang('New Job Title', 'Cheo Kipya'),
    fields: [
      {
        name: 'name',
        label: lang('Title', 'Cheo'),
        required: true,
        placeholder: lang('e.g. ZodiZadi', 'mf. ZodiZadi'),
      },
    ],
    endpoint: ({ name }) => hrData.call('POST /hr-payroll/job-titles', { body: { name } }),
    pick: nameOption,
    reload: () => jobTitles.reload(),
    successToast: lang('Job title added', 'Cheo kimeongezwa'),
  });
  return (
    <SuggestField
      label={lang('Job Title', 'Cheo')}
      placeholder={lang('Search or create a job title…', 'Tafuta au unda cheo…')}
      options={jobTitleItems().map(nameOption)}
      madeFrom={jobTitles}
      create={create}
      {...props}
    />
  );
}

/** Puts a typed department into the catalogue. Should that fail, the employee still keeps the label. */
export async function catalogueDepartment(name: string): Promise<void> {
  // A blank name, or one that matches a loaded department by `isSameName`, sends no request, which
  // avoids a second entry for the same department.
  if (!name.trim() || departments.data?.some((department) => isSameName(department.name, name))) return;
  const body = { name: name.trim(), createdByUserId: actingUserId() };
  const result = await hrData.call('POST /hr-payroll/departments', { body });
  if (result.ok) toast(lang('Department added', 'Idara imeongezwa'));
}
