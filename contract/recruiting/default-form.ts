/*
 * Builds the list of fields that a new application form starts with, passing each label and the
 * help text through a function that gets the English and the Swahili wording. Without that
 * function the labels are in English alone. Placeholders, ids and accepted file types do not
 * depend on the language.
 */
import type { FormField } from './library.ts';

type Wording = (english: string, swahili: string) => string;

export const EXAMPLE_EMAIL = 'asha@example.com';

/** What every new application form asks. The consent stands last. */
export function defaultFormFields(words: Wording = (english) => english): FormField[] {
  // Each call makes a new array with new objects, so a caller that edits its form does not change
  // another's. The ids must stay distinct, because applicationFormInput rejects a form that
  // repeats one.
  return [
    {
      fieldId: 'full_name',
      type: 'short_text',
      label: words('Full name', 'Jina kamili'),
      required: true,
      placeholder: 'Asha Mwakyusa',
    },
    {
      fieldId: 'email',
      type: 'email',
      label: words('Email', 'Barua pepe'),
      required: true,
      placeholder: EXAMPLE_EMAIL,
    },
    { fieldId: 'phone', type: 'phone', label: words('Phone', 'Simu'), placeholder: '+255 7XX XXX XXX' },
    {
      fieldId: 'resume',
      type: 'file',
      label: words('Resume / CV', 'Wasifu (CV)'),
      required: true,
      accept: '.pdf,.doc,.docx',
      helpText: words('PDF or Word document', 'Hati ya PDF au Word'),
    },
    { fieldId: 'cover_letter', type: 'long_text', label: words('Cover letter', 'Barua ya maombi') },
    {
      fieldId: 'consent',
      type: 'consent',
      label: words(
        'I consent to my data being processed for this application',
        'Nakubali taarifa zangu zitumike kwa ajili ya maombi haya',
      ),
      required: true,
    },
  ];
}
