/*
 * Builds and cleans the field list of an application form while it is being edited. A draft starts
 * from a stored form or from the default fields, and grows by hand-picked types or generated
 * questions. Before storing or previewing, savedFields settles order, labels and options. Ids are
 * given when a field enters a draft and carried along from then on, so relabelling or moving a
 * field does not change its identity.
 */
import { inFormOrder } from '#contract/recruiting/application.ts';
import { defaultFormFields } from '#contract/recruiting/default-form.ts';
import type { GeneratedField } from '#contract/recruiting/library-requests.ts';
import type { ApplicationForm, FormField } from '#contract/recruiting/library.ts';
import { lang } from '#core/language.ts';
import { randomUuid } from '#core/uuid.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const FIELD_TYPES = vocabulary<FormField['type']>({
  short_text: ['Short text', 'Maandishi mafupi'],
  long_text: ['Long text', 'Maandishi marefu'],
  email: ['Email', 'Barua pepe'],
  phone: ['Phone', 'Simu'],
  url: ['Web address', 'Anwani ya tovuti'],
  number: ['Number', 'Namba'],
  date: ['Date', 'Tarehe'],
  select: ['Drop-down', 'Chagua moja'],
  multiselect: ['Multiple choice', 'Chagua nyingi'],
  yes_no: ['Yes / No', 'Ndiyo / Hapana'],
  rating: ['Rating', 'Alama za nyota'],
  file: ['File upload', 'Pakia faili'],
  consent: ['Consent', 'Ridhaa'],
  section: ['Section heading', 'Kichwa cha sehemu'],
});

export type FormDraft = Pick<ApplicationForm, 'title' | 'fields'>;

export const hasOptions = ({ type }: Pick<FormField, 'type'>) => type === 'select' || type === 'multiselect';

const newFieldId = () => `f_${randomUuid().slice(0, 8)}`;
const firstOption = () => lang('Option 1', 'Chaguo la 1');

/** A stored form keeps its field ids, under which applicants' answers are filed. */
export function formDraft(stored?: FormDraft): FormDraft {
  // Just a missing list falls back to the defaults; a stored form whose list is empty stays empty.
  const fields = inFormOrder(stored?.fields ?? defaultFormFields(lang));
  return {
    title: stored?.title ?? '',
    fields: fields.map((field) => ({ ...field, fieldId: field.fieldId || newFieldId() })),
  };
}

export function newField(type: FormField['type']): FormField {
  // A choice starts with two options to edit; for other types the key is present but undefined.
  const options = hasOptions({ type }) ? [firstOption(), lang('Option 2', 'Chaguo la 2')] : undefined;
  return { fieldId: newFieldId(), type, label: FIELD_TYPES.label(type), options };
}

export function defaultFormTitle(jobTitle: string): string {
  return lang('Apply — ', 'Omba — ') + (jobTitle.trim() || lang('this role', 'kazi hii'));
}

/** A choice always keeps one option: a required one without any could never be answered. */
function savedOptions(field: FormField): string[] | undefined {
  if (!hasOptions(field)) return undefined;
  // A blank option becomes an empty array, which flatMap drops, and the Set removes repeats after
  // trimming: ['A', ' A ', ''] ends as ['A'].
  const options = new Set(field.options?.flatMap((option) => option.trim() || []));
  return options.size > 0 ? [...options] : [firstOption()];
}

/** The fields as they are stored, which is also how the live preview draws them. */
export function savedFields(fields: readonly FormField[]): FormField[] {
  // The spread comes first so that the cleaned values replace the raw ones. The order follows the
  // array position, whatever number the field held before: the third field gets 2.
  return fields.map((field, order) => ({
    ...field,
    order,
    label: field.label.trim() || FIELD_TYPES.label(field.type),
    required: field.required === true,
    placeholder: field.placeholder || undefined,
    helpText: field.helpText || undefined,
    accept: field.accept || undefined,
    options: savedOptions(field),
  }));
}

/** Generated questions go between the standard ones and the consent, without repeating any of those. */
export function withGeneratedFields(generated: readonly GeneratedField[]): FormField[] {
  const standard = defaultFormFields(lang);
  // Labels are collected from the standard fields built both with and without lang, so a question
  // that matches either set is left out, whatever its letter case.
  const taken = new Set([...standard, ...defaultFormFields()].map(({ label }) => label.toLowerCase()));
  // A type that FIELD_TYPES does not know becomes short_text. The label is completed before the
  // filter runs, so the comparison uses the label that would be shown.
  const added = generated
    .map((field) => ({
      fieldId: newFieldId(),
      type: FIELD_TYPES.values.find((type) => type === field.type) ?? 'short_text',
      label: field.label || lang('Field', 'Sehemu'),
      required: field.required === true,
      options: field.options,
      placeholder: field.placeholder,
      helpText: field.helpText,
      accept: field.accept,
    }))
    .filter(({ label }) => !taken.has(label.toLowerCase()));
  // Index -1 inserts before the last standard field: A, B, consent plus X gives A, B, X, consent.
  // This relies on the consent being last in the default form.
  return standard.toSpliced(-1, 0, ...added);
}
