/*
 * Checks and gathers what an applicant enters in a form whose fields are data. `collectAnswers`
 * reduces the input to the form's own questions, `answerProblem` and `fileProblem` name the first
 * problem of a field or nothing, and `applicantOf` finds the person among the collected answers.
 */
import { isReachablePhone } from '../phone-number.ts';
import type { FormField } from './library.ts';

export const MAX_FILE_MEGABYTES = 5;
/**
 * In bytes: 5 * 1024 * 1024 = 5,242,880.
 */
export const MAX_FILE = MAX_FILE_MEGABYTES * 1024 * 1024;

/**
 * The domain needs a dot with text on both sides, so `asha@` fails.
 */
const EMAIL = /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/u;
const WEB_ADDRESS = /^(https?:\/\/)?[\w-]+(\.[\w-]+)+(:\d+)?([/?#]\S*)?$/iu;

export type Answer = string | number | boolean | string[];
export type Answers = Record<string, Answer>;

export interface JobApplication {
  applicant: { fullName: string; email: string; phone: string };
  answers: Answers;
  attachments: {
    type: 'resume' | 'other';
    fieldId: string;
    filename: string;
    contentType: string;
    dataBase64: string;
  }[];
}

export type ApplicationProblem =
  | 'required'
  | 'invalidEmail'
  | 'invalidPhone'
  | 'invalidUrl'
  | 'fileTooBig'
  | 'fileType';

/**
 * Returns a sorted copy. Fields without an order count as 0, and equal ones keep their given
 * sequence.
 */
export function inFormOrder(fields: readonly FormField[]): FormField[] {
  return fields.toSorted((first, second) => (first.order ?? 0) - (second.order ?? 0));
}

/** A section asks nothing, and a file travels as an attachment. */
export const takesAnswer = ({ type }: FormField) => type !== 'section' && type !== 'file';

/**
 * False and 0 count as unanswered too, so a required consent has to be ticked.
 */
export function isUnanswered(answer: Answer | undefined): boolean {
  return Array.isArray(answer) ? answer.length === 0 : !answer;
}

function blankAnswer({ type }: FormField): Answer {
  if (type === 'multiselect') return [];
  return type === 'consent' ? false : '';
}

/** One answer for each question of the form, texts trimmed, and nothing else. */
export function collectAnswers(fields: readonly FormField[], given: Answers): Answers {
  const entries = fields.filter(takesAnswer).map((field): [string, Answer] => {
    // `??` keeps a given false or 0; only a missing answer becomes blank.
    const answer = given[field.fieldId] ?? blankAnswer(field);
    return [field.fieldId, typeof answer === 'string' ? answer.trim() : answer];
  });
  return Object.fromEntries(entries);
}

export function answerProblem(field: FormField, answer: Answer | undefined): ApplicationProblem | undefined {
  // An optional field left blank skips the format checks below.
  if (isUnanswered(answer)) return field.required ? 'required' : undefined;
  if (field.type === 'email' && !EMAIL.test(String(answer))) return 'invalidEmail';
  if (field.type === 'phone' && !isReachablePhone(String(answer))) return 'invalidPhone';
  if (field.type === 'url' && !WEB_ADDRESS.test(String(answer))) return 'invalidUrl';
  return undefined;
}

interface FileFacts {
  name: string;
  type: string;
  size: number;
}

function acceptsFile(accept: string, file: FileFacts): boolean {
  const type = file.type.toLowerCase();
  return accept.split(',').some((written) => {
    const entry = written.trim().toLowerCase();
    if (entry.startsWith('.')) return file.name.toLowerCase().endsWith(entry);
    if (entry.indexOf('/*') > 0) return type.startsWith(entry.slice(0, entry.indexOf('*')));
    // Without the first test, an empty entry would equal the empty type of an unknown file.
    return entry !== '' && entry === type;
  });
}

export function fileProblem(field: FormField, file: FileFacts | undefined): ApplicationProblem | undefined {
  if (!file) return field.required ? 'required' : undefined;
  // Size comes first, so a file that is also of the wrong type reports `fileTooBig`.
  if (file.size > MAX_FILE) return 'fileTooBig';
  return field.accept && !acceptsFile(field.accept, file) ? 'fileType' : undefined;
}

/** Who applies, told by the fields' ids and types. A field such as `company_name` is the last resort for the name. */
export function applicantOf(fields: readonly FormField[], answers: Answers): JobApplication['applicant'] {
  function firstAnswer(matches: (id: string, type: FormField['type']) => boolean): string {
    const texts = fields
      .filter((field) => matches(field.fieldId.toLowerCase(), field.type))
      .map((field) => answers[field.fieldId]);
    // Expects trimmed texts, as `collectAnswers` gives them; a lone space would count as an
    // answer.
    return texts.filter((answer) => typeof answer === 'string').find(Boolean) ?? '';
  }
  return {
    fullName:
      firstAnswer((id) => id.includes('full_name') || id === 'name') ||
      firstAnswer((id, type) => type === 'short_text' && id.includes('name')),
    email: firstAnswer((id, type) => type === 'email' || id.includes('email')),
    phone: firstAnswer((id, type) => type === 'phone' || id.includes('phone')),
  };
}
