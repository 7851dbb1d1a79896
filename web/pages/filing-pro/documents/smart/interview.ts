/*
 * Decides which of the AI's questions reach the person, and words the answers for the next prompt.
 * Raw questions are checked and shaped one by one, then repeated and already answered ones drop
 * out, and the rest are sorted and cut to a limit. Whether a question is already answered is
 * judged by reducing its wording to a short probe and matching that against patterns that come
 * with the known facts. The recipient's address block is split here as well, since its parts
 * become such facts.
 */
import type { Recipient } from '#contract/filing-pro/business-document.ts';
import { isRecord, listIn, textIn } from '../ai-replies.ts';
import { poBoxIn } from '../letterhead-settings.ts';

const QUESTION_TYPES = ['text', 'textarea', 'select', 'date'] as const;
/**
 * The classifying prompt names the same limit; this one holds even when the AI returns more.
 */
const MOST_QUESTIONS = 3;

export interface Question {
  key: string;
  label: string;
  type: (typeof QUESTION_TYPES)[number];
  required: boolean;
  placeholder?: string | undefined;
  options: string[];
}

/**
 * Maps the key of a question to the text entered.
 */
export type Answers = Record<string, string>;

export interface KnownFact {
  label: string;
  value: string;
  /** The wordings of a question that asks for this very fact, as a pattern for the whole probe. */
  asks?: string | undefined;
}

/** What the page layout supplies. */
const NEVER_ASK =
  '(?:letter |document |todays )?date|date (?:of|on) (?:the |this )?(?:letter|document)|(?:our )?ref(?:erence)?(?: number| no)?|salutation|closing|signatures?|quorum|letterhead';

/**
 * Anchored at the start, so "The Branch Manager" counts as a title but "Central Branch" does not.
 */
const TITLE_LINE =
  /^(?:the\s+)?(?:(?:branch|general|regional|country|relationship) manager|managing director|director|registrar|secretary|manager|chief \w+|ceo|mrs?|ms|dr|prof|hon)\b/iu;

export function recipientFacts({ rawBlock, displayName }: Pick<Recipient, 'rawBlock' | 'displayName'>) {
  const facts = { poBox: '', contactTitle: '', branch: '', institution: '', city: '' };
  for (const line of rawBlock.split('\n').map(textIn).filter(Boolean)) {
    // The order of the tests matters: "Branch Manager" also contains "branch" and would be taken
    // for the branch if titles were not tried first. Of the lines left over, the first is the
    // institution, the second the city, and later ones are ignored. "Branch Manager", "Example
    // Bank", "Central Branch", "Arusha" fill title, institution, branch and city.
    if (!facts.poBox && poBoxIn(line)) facts.poBox = poBoxIn(line);
    else if (!facts.contactTitle && TITLE_LINE.test(line)) facts.contactTitle = line;
    else if (!facts.branch && /\bbranch\b/iu.test(line)) facts.branch = line;
    else if (facts.institution) facts.city ||= line;
    else facts.institution = line;
  }
  return { ...facts, institution: facts.institution || displayName };
}

const optionText = (option: unknown) =>
  textIn(isRecord(option) ? option.label || option.value || option.text || option.name : option);

/**
 * Returns a list of one or none, so that flatMap drops unusable entries. An unknown type such as
 * "number" becomes "text".
 */
function normalised(raw: unknown): Question[] {
  if (!isRecord(raw)) return [];
  const [key, label] = [textIn(raw.key), textIn(raw.label)];
  const type = QUESTION_TYPES.find((known) => known === textIn(raw.type).toLowerCase()) ?? 'text';
  const options = type === 'select' ? listIn(raw.options).map(optionText).filter(Boolean) : [];
  return key && label
    ? [
        {
          key,
          label,
          type,
          options,
          required: Boolean(raw.required),
          placeholder: textIn(raw.placeholder) || undefined,
        },
      ]
    : [];
}

/** "What is the company's TIN (9 digits)?" becomes "company tin". */
function probeOf(text: string): string {
  // Dots vanish without leaving a space, so "P.O. Box" becomes "po box" and "T.I.N." becomes
  // "tin". Other punctuation turns into spaces.
  const words = text
    .toLowerCase()
    .replaceAll(/\(.*?\)|['’]s\b|\./gu, '')
    .replaceAll(/[^a-z\d]+/gu, ' ')
    .trim();
  return words.replace(/^(?:(?:what|who|is|are|please|enter|provide|the|your) )+/u, '');
}

function isKnown({ key, label }: Question, facts: readonly KnownFact[]): boolean {
  // The pattern must cover the whole probe: "company tin" is known, "company tin certificate" is
  // not.
  const known = new RegExp(`^(?:${[NEVER_ASK, ...facts.flatMap(({ asks }) => asks ?? [])].join('|')})$`, 'u');
  // The key is tried too, split at its capitals: "companyTin" is read as "company tin" even if the
  // label is worded unusually.
  return [label, key.replaceAll(/([a-z\d])([A-Z])/gu, '$1 $2')].some((text) => known.test(probeOf(text)));
}

/** The few of the AI's questions that are worth asking, the required ones first. */
export function interviewOf(raw: unknown, facts: readonly KnownFact[]): Question[] {
  const questions = listIn(raw).flatMap(normalised);
  // Known questions go before the cut, so they take no place from useful ones. The sort is stable
  // and keeps the AI's order among equals.
  return questions
    .filter((question) => question === questions.find(({ key }) => key.toLowerCase() === question.key.toLowerCase()))
    .filter((question) => !isKnown(question, facts))
    .toSorted((first, second) => Number(second.required) - Number(first.required))
    .slice(0, MOST_QUESTIONS);
}

export function confirmedDetails(answers: Answers, questions: readonly Question[]): string {
  // Drops a closing hint in brackets, so "Loan amount (TZS)" becomes "Loan amount". An answer
  // whose question is gone is listed under its key.
  const labelOf = (key: string) =>
    (questions.find((question) => question.key === key)?.label ?? key).replace(/\s*\(.*\)\s*$/u, '');
  const lines = Object.entries(answers).flatMap(([key, answer]) =>
    answer.trim() ? `- ${labelOf(key)}: ${answer}` : [],
  );
  if (lines.length === 0) return '';
  return [
    'USER-CONFIRMED DETAILS (do NOT invent or replace these values — use them verbatim where relevant):',
    ...lines,
  ].join('\n');
}
