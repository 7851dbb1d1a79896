/*
 * Answers the drafting assistant's prompts by fixed rules. A rule is chosen by a prompt's opening
 * words, and its function reads the facts back out of the prompt by pattern and returns the reply
 * as text, in JSON for classifying, drafting and collecting details. The patterns rely on the
 * prompt's exact layout, such as "USER PURPOSE:" and "- label: value" lines, so a change to the
 * prompts' wording has to be matched here.
 */
import { DETAIL_FIELDS, extractDetails, fieldsOfSections } from '#contract/filing-pro/detail-fields.ts';
import { documentTypeOf } from '#contract/filing-pro/document-types.ts';
import { changeTone } from '#contract/filing-pro/tone-changes.ts';
import { type ChatAnswer, type ChatRule, defineChatRules } from '#server/outside/language-model.ts';
import { draftDocument } from './document-texts.ts';

const RESOLUTION = /\b(?:resolution|resolved?|board|azimio|bodi)\b/iu;
const LOAN = /\b(?:loan|overdraft|borrow|mkopo)\b/iu;
const ACCOUNT = /\b(?:account|akaunti)\b/iu;

/**
 * The first row whose patterns all match wins, so narrower rows must stand above wider ones.
 * "Board resolution for a loan" stops at the first row; with the general row on top, it would
 * never get there.
 */
const TYPE_WORDS: [type: string, ...words: RegExp[]][] = [
  ['loan_application_resolution', RESOLUTION, LOAN],
  ['bank_account_resolution', RESOLUTION, ACCOUNT],
  ['general_board_resolution', RESOLUTION],
  ['affidavit_deed_poll', /\b(?:affidavit|deed poll|name change|change of name|kiapo)\b/iu],
  ['authorization_letter', /\b(?:authori[sz]\w+|ruhusa)\b/iu],
  ['reference_letter', /\b(?:reference|recommend\w*|utambulisho)\b/iu],
  ['loan_application_letter', LOAN],
  ['bank_account_letter', ACCOUNT, /\b(?:open\w*|new|\w*fungua)\b/iu],
];

const lineOf = (prompt: string, name: string) => new RegExp(`^${name}: (.*)$`, 'mu').exec(prompt)?.[1] ?? '';
/**
 * The purpose may hold blank lines itself: it ends only at a blank line followed by one of the two
 * headings.
 */
const purposeOf = (prompt: string) =>
  /^USER PURPOSE: ([^]*?)\n\n(?:INSTRUCTIONS|DOCUMENT TYPES):/mu.exec(prompt)?.[1] ?? '';

/** What the prompt states in lines such as "- Loan amount: 5000000", over what its purpose lets on. */
function detailsOf(prompt: string): Record<string, string> {
  const purpose = purposeOf(prompt);
  // When a label occurs twice, the later line wins. The 4 counts "- " and ": ", so for "Loan
  // amount" the value starts at index 15.
  const stated = DETAIL_FIELDS.flatMap(({ key, label }) => {
    const line = prompt.split('\n').findLast((text) => text.startsWith(`- ${label}: `));
    return line ? [[key, line.slice(label.length + 4)] as const] : [];
  });
  return { purpose, declarationText: purpose, ...extractDetails(purpose), ...Object.fromEntries(stated) };
}

function classify(prompt: string): ChatAnswer {
  const purpose = purposeOf(prompt);
  // When no row matches, the type falls back to the prompt's CURRENT TYPE line.
  const [documentType = lineOf(prompt, 'CURRENT TYPE')] =
    TYPE_WORDS.find(([, ...words]) => words.every((word) => word.test(purpose))) ?? [];
  const details = detailsOf(prompt);
  // A named recipient institution also answers for the bank or lender, so neither is asked for
  // again.
  const isKnown = (key: string) => details[key] || (/^(?:bank|lender)Name$/u.test(key) && details.recipientInstitution);
  const questions = fieldsOfSections(documentTypeOf(documentType)?.sections ?? [])
    .filter(({ key, required }) => required && !isKnown(key))
    .map(({ key, label, type, placeholder }) => ({ key, label, type, placeholder, required: true }));
  return { text: JSON.stringify({ documentType, heading: draftDocument(documentType, details).heading, questions }) };
}

function edit(prompt: string): ChatAnswer {
  const [, current = '', instruction = ''] =
    /---START---\n([^]*)\n---END---\n\nUser instruction: "([^]*)"\n\n/u.exec(prompt) ?? [];
  return { text: changeTone(current, instruction)?.text ?? '', isVerbatim: true };
}

function compose(prompt: string): ChatAnswer {
  // Cut here so that the instructions before the user's message are not read as details.
  const fields = extractDetails(prompt.slice(prompt.indexOf('USER MESSAGE:')));
  return { text: JSON.stringify({ fields }) };
}

function rule(opening: string, answer: (prompt: string) => ChatAnswer): ChatRule {
  // The opening is regular expression source, so brackets in it must be escaped. The tail matches
  // the rest, which makes the whole prompt the first element that answer receives.
  return {
    asks: new RegExp(`^${opening}[^]*`, 'u'),
    modules: ['filing_pro'],
    answer: (_context, [prompt]) => answer(prompt),
  };
}

export const draftingRules = defineChatRules([
  rule('You are classifying a request for an official', classify),
  rule('You are drafting an official Tanzanian', (prompt) => ({
    text: JSON.stringify(draftDocument(lineOf(prompt, 'DOCUMENT TYPE'), detailsOf(prompt))),
  })),
  rule('You are editing a formal business document', edit),
  rule('You are collecting the details of a business document', compose),
  rule(String.raw`\[SYSTEM\] User confirmed section`, () => ({ text: 'Looks good!' })),
]);
