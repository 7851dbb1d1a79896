/*
 * Holds the dialogs that create or edit a department or a job title, and the confirmed requests
 * that delete them. Each editor serves both purposes: a stored record makes it an edit sent with
 * PUT, and its absence makes it a creation sent with POST. The wording is chosen by the same test,
 * so the two stay in step.
 */
import type { Department, JobTitle } from '#contract/hr-payroll/department.ts';
import { lang } from '#core/language.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { departments, jobTitles } from '#features/hr/people.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';

/**
 * A function, so lang is asked when a dialog opens and not once when the module loads.
 */
const editingWords = () => ({
  submitLabel: lang('Save Changes', 'Hifadhi Mabadiliko'),
  busyLabel: WORDS.saving(),
});

/**
 * Shared with the quick-add box on the departments screen, so both ways of adding a title announce
 * it alike.
 */
export const jobTitleAdded = (name: string) => lang(`Job title "${name}" added`, `Cheo "${name}" kimeongezwa`);

/**
 * Missing or null values become empty strings, because the text fields edit strings. The same
 * mapping gives the starting values and is handed to editedRecord, so a new field has to be added
 * here as well as in the body that submit sends. Partial lets an empty object stand for a blank
 * form.
 */
const departmentValues = (stored: Partial<Department>) => ({
  name: stored.name ?? '',
  code: stored.code ?? '',
  costCenter: stored.costCenter ?? '',
  headEmployeeId: stored.headEmployeeId ?? '',
  description: stored.description ?? '',
});

/**
 * Callers that edit should pass a freshly read department, since saving writes all five fields and
 * not just the changed ones.
 */
export function openDepartmentEditor(stored?: Department) {
  const words = stored
    ? {
        ...editingWords(),
        title: lang('Edit Department', 'Hariri Idara'),
        failure: lang('Could not save department.', 'Imeshindwa kuhifadhi idara.'),
        success: lang('Department updated', 'Idara imesasishwa'),
      }
    : {
        title: lang('New Department', 'Idara Mpya'),
        submitLabel: lang('Create Department', 'Unda Idara'),
        busyLabel: lang('Creating…', 'Inaunda…'),
        failure: lang('Could not create department.', 'Imeshindwa kuunda idara.'),
        success: lang('Department created', 'Idara imeundwa'),
      };
  return openFormDialog({
    ...words,
    initial: departmentValues(stored ?? {}),
    record: editedRecord(departments, 'departmentId', stored, departmentValues),
    // Text is trimmed before it is sent, so a name typed with spaces around it is stored without
    // them. A cleared field goes out as an empty string and is not left out of the body. The head
    // is a chosen id and is passed on untouched.
    submit(values) {
      const body = {
        name: values.name.trim(),
        code: values.code.trim(),
        costCenter: values.costCenter.trim(),
        headEmployeeId: values.headEmployeeId,
        description: values.description.trim(),
      };
      // The stored record doubles as the params, supplying the departmentId that the path names.
      return stored
        ? hrData.call('PUT /hr-payroll/departments/:departmentId', { params: stored, body })
        : hrData.call('POST /hr-payroll/departments', { body });
    },
    body: ({ fields }) => (
      <>
        <TextField
          label={WORDS.name()}
          field={fields.name}
          placeholder={lang('e.g. Finance', 'mf. Fedha')}
          required
          wide
        />
        <TextField label={lang('Code', 'Msimbo')} field={fields.code} placeholder={lang('e.g. FIN', 'mf. FIN')} />
        <TextField
          label={lang('Cost Center', 'Kituo cha Gharama')}
          field={fields.costCenter}
          placeholder={lang('e.g. CC-100', 'mf. CC-100')}
        />
        <EmployeeField label={lang('Head', 'Mkuu')} field={fields.headEmployeeId} wide />
        <TextAreaField
          label={WORDS.description()}
          field={fields.description}
          placeholder={lang('What this department does…', 'Kazi za idara hii…')}
        />
      </>
    ),
  });
}

/**
 * Employees carry their department as a name of their own, which is why the question says that the
 * label stays with them.
 */
export function deleteDepartmentRec(department: Department) {
  return runRequest({
    confirm: lang(
      `Delete department "${department.name}"? Employees keep their department label.`,
      `Futa idara "${department.name}"? Wafanyakazi watabaki na jina la idara yao.`,
    ),
    request: () => hrData.call('DELETE /hr-payroll/departments/:departmentId', { params: department, bare: true }),
    success: lang('Department deleted', 'Idara imefutwa'),
    failure: lang('Could not delete department', 'Imeshindwa kufuta idara'),
  });
}

/**
 * Follows the department editor, but with a single field, so the name is all that is compared and
 * sent.
 */
export function openJobTitleEditor(stored?: JobTitle) {
  const words = stored
    ? {
        ...editingWords(),
        title: lang('Edit Job Title', 'Hariri Cheo'),
        failure: lang('Could not save job title.', 'Imeshindwa kuhifadhi cheo.'),
      }
    : {
        title: lang('New Job Title', 'Cheo Kipya'),
        submitLabel: lang('Create Title', 'Unda Cheo'),
        busyLabel: lang('Creating…', 'Inaunda…'),
        failure: lang('Could not create job title.', 'Imeshindwa kuunda cheo.'),
      };

  return openFormDialog({
    ...words,
    size: 'small',
    initial: { name: stored?.name ?? '' },
    record: editedRecord(jobTitles, 'jobTitleId', stored, ({ name }) => ({ name })),
    submit(values) {
      const body = { name: values.name.trim() };
      return stored
        ? hrData.call('PUT /hr-payroll/job-titles/:jobTitleId', { params: stored, body })
        : hrData.call('POST /hr-payroll/job-titles', { body });
    },
    // This has to be a function because the message for a new title quotes the name as typed. It
    // is trimmed here again, since values still holds the untrimmed text and only the request body
    // was cleaned up.
    success: (_saved, { name }) =>
      stored ? lang('Job title updated', 'Cheo kimesasishwa') : jobTitleAdded(name.trim()),
    body: ({ fields }) => (
      <TextField
        label={lang('Title', 'Cheo')}
        field={fields.name}
        placeholder={lang('e.g. ZodiZadi', 'mf. ZodiZadi')}
        required
      />
    ),
  });
}

/**
 * Takes the whole title because the question needs its name and the path its jobTitleId.
 */
export function deleteJobTitleRec(title: JobTitle) {
  return runRequest({
    confirm: lang(
      `Delete job title "${title.name}"? Employees keep their title label.`,
      `Futa cheo "${title.name}"? Wafanyakazi watabaki na jina la cheo chao.`,
    ),
    request: () => hrData.call('DELETE /hr-payroll/job-titles/:jobTitleId', { params: title }),
    success: lang('Job title deleted', 'Cheo kimefutwa'),
    failure: lang('Could not delete job title', 'Imeshindwa kufuta cheo'),
  });
}
