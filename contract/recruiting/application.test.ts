/*
 * Checks the rules for answers and files on a job application form, then follows one set of
 * answers through `collectAnswers` into `applicantOf`.
 */
import { expect, test } from 'vitest';
import { answerProblem, applicantOf, collectAnswers, fileProblem, MAX_FILE, type Answer } from './application.ts';
import { defaultFormFields } from './default-form.ts';
import type { FormField } from './library.ts';

/**
 * The type doubles as id and label; `more` is spread last, so a test can override them.
 */
const field = (type: FormField['type'], more: Partial<FormField> = {}) => ({
  fieldId: type,
  type,
  label: type,
  ...more,
});

// An unticked consent and an empty choice count as no answer. A web address may lack its scheme,
// but no scheme other than http or https passes.
test.each<[FormField['type'], Answer, string | undefined]>([
  ['consent', false, 'required'],
  ['multiselect', [], 'required'],
  ['rating', '', 'required'],
  ['rating', 4, undefined],
  ['email', 'asha@', 'invalidEmail'],
  ['phone', '07123', 'invalidPhone'],
  ['phone', '0712 345 678', undefined],
  ['url', 'javascript:alert(1)', 'invalidUrl'],
  ['url', 'asha.example/work', undefined],
])('a required %s answered %j gives %s', (type, answer, problem) => {
  expect(answerProblem(field(type, { required: true }), answer)).toBe(problem);
});

// The limit itself is still allowed. The comma in `.doc,` leaves an empty entry, which must not
// match a file of unknown type.
test.each([
  ['.pdf', 'CV.PDF', '', MAX_FILE, undefined],
  ['.pdf', 'cv.pdf', '', MAX_FILE + 1, 'fileTooBig'],
  ['image/*', 'me.png', 'image/png', 1, undefined],
  ['image/*', 'cv.pdf', 'application/pdf', 1, 'fileType'],
  ['.doc,', 'run.exe', '', 1, 'fileType'],
  ['', 'notes.txt', 'text/plain', 1, undefined],
])('accept "%s" with %s', (accept, name, type, size, problem) => {
  expect(fileProblem(field('file', { accept }), { name, type, size })).toBe(problem);
});

// Also shows that unknown ids are dropped and unanswered questions stay, in the order of the form.
test('a company name placed first does not become the name of the applicant', () => {
  const fields = [field('short_text', { fieldId: 'company_name' }), ...defaultFormFields()];
  const answers = collectAnswers(fields, { company_name: 'Azania Ltd', full_name: ' Asha Juma ', stray: 'x' });

  expect(applicantOf(fields, answers)).toEqual({ fullName: 'Asha Juma', email: '', phone: '' });
  expect(Object.keys(answers)).toEqual(['company_name', 'full_name', 'email', 'phone', 'cover_letter', 'consent']);
});
