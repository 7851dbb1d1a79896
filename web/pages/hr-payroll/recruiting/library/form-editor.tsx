import { lang } from '#core/language.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FormBuilder } from '../builders/form-builder.tsx';
import { formDraft, savedFields } from '../builders/form-draft.ts';

/** The wizard's form builder on its own, for a stored form. */
export async function openFormEditor(formId: string): Promise<void> {
  const params = { formId };
  const read = () => hrData.call('GET /hr-payroll/application-forms/:formId', { params });
  const stored = await read();
  if (!stored.ok) return toast(lang('Could not load form', 'Imeshindwa kupakia fomu'), 'error');

  void openFormDialog({
    title: lang('Application Form', 'Fomu ya Maombi'),
    size: 'wide',
    columns: 1,
    initial: { form: formDraft(stored.data) },
    record: editedRecord(read, 'formId', stored.data, (form) => ({ form: formDraft(form) })),
    submit: ({ form }) =>
      hrData.call('PUT /hr-payroll/application-forms/:formId', {
        params,
        body: {
          title: form.title.trim() || lang('Application form', 'Fomu ya maombi'),
          fields: savedFields(form.fields),
        },
      }),
    failure: lang('Could not save form', 'Imeshindwa kuhifadhi fomu'),
    success: lang('Form saved', 'Fomu imehifadhiwa'),
    body: ({ fields }) => (
      <FormBuilder draft={fields.form} brief={{ jobTitle: stored.data.title, jobDescription: '', requirements: [] }} />
    ),
  });
}
