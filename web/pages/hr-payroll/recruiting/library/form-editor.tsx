import type { ApplicationForm } from '#contract/recruiting/library.ts';
import { lang } from '#core/language.ts';
import { hrApi } from '#features/hr/hr-api.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { toast } from '#ui/toast.tsx';
import { FormBuilder } from '../builders/form-builder.tsx';
import { formDraft, savedFields } from '../builders/form-draft.ts';
import { recordPath } from '../recruiting-records.ts';

/** The wizard's form builder on its own, for a stored form. */
export async function openFormEditor(formId: string, onSaved: () => void): Promise<void> {
  const path = recordPath('application-forms', formId);
  const stored = await hrApi.get<ApplicationForm>(path);
  if (!stored.ok) return toast(lang('Could not load form', 'Imeshindwa kupakia fomu'), 'error');

  void openFormDialog({
    title: lang('Application Form', 'Fomu ya Maombi'),
    size: 'wide',
    columns: 1,
    initial: { form: formDraft(stored.data) },
    submit: ({ form }) =>
      hrApi.put(path, {
        title: form.title.trim() || lang('Application form', 'Fomu ya maombi'),
        fields: savedFields(form.fields),
      }),
    failure: lang('Could not save form', 'Imeshindwa kuhifadhi fomu'),
    success: lang('Form saved', 'Fomu imehifadhiwa'),
    onSaved,
    body: ({ fields }) => (
      <FormBuilder draft={fields.form} brief={{ jobTitle: stored.data.title, jobDescription: '', requirements: [] }} />
    ),
  });
}
