/*
 * Opens a dialog that edits one stored application form. The form is read first and reduced by
 * valuesOf to what a person can change; editedRecord gets the same reader and the same reduction,
 * so stored and edited values have one shape. Submitting sends the title and the fields, passed
 * through savedFields, back to the same form id.
 */
import { lang } from '#core/language.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { FormBuilder } from '../builders/form-builder.tsx';
import { type FormDraft, formDraft, savedFields } from '../builders/form-draft.ts';

/** Without what the server adds to each question, which is nobody's change. */
function valuesOf(stored: FormDraft): FormDraft {
  // Drops `order` and turns a missing `required` into false, so a question stored without the flag
  // equals one stored with false.
  const { title, fields } = formDraft(stored);
  return {
    title,
    fields: fields.map(({ order: _order, required, ...field }) => ({ ...field, required: required === true })),
  };
}

/** The wizard's form builder on its own, for a stored form. */
export async function openFormEditor(formId: string): Promise<void> {
  const params = { formId };
  const read = () => hrData.call('GET /hr-payroll/application-forms/:formId', { params });
  const stored = await forDialog(read());
  if (!stored) return;
  if (!stored.ok) return toast(lang('Could not load form', 'Imeshindwa kupakia fomu'), 'error');

  void openFormDialog({
    title: lang('Application Form', 'Fomu ya Maombi'),
    size: 'wide',
    columns: 1,
    initial: valuesOf(stored.data),
    record: editedRecord(read, 'formId', stored.data, valuesOf, { entries: { fields: 'fieldId' } }),
    // A title of spaces alone is saved as the default title.
    submit: ({ title, fields }) =>
      hrData.call('PUT /hr-payroll/application-forms/:formId', {
        params,
        body: {
          title: title.trim() || lang('Application form', 'Fomu ya maombi'),
          fields: savedFields(fields),
        },
      }),
    failure: lang('Could not save form', 'Imeshindwa kuhifadhi fomu'),
    success: lang('Form saved', 'Fomu imehifadhiwa'),
    body(form) {
      // The builder works on an object with a readable and writable `value`. This adapter points
      // it at the dialog's own values, so what is built is what submit receives.
      const draft = {
        get value() {
          return form.values;
        },
        set value(next) {
          form.set(next);
        },
      };
      return (
        <FormBuilder draft={draft} brief={{ jobTitle: stored.data.title, jobDescription: '', requirements: [] }} />
      );
    },
  });
}
