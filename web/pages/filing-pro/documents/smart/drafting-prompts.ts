/*
 * Builds the two prompts of a smart draft: one asks the AI to choose a document type and name
 * missing details, the other asks it to write the body. Both carry a context made of the facts on
 * file and the recipient's address block, and the drafting one adds the person's answers. The fact
 * list is exported as well, because generate.tsx uses it to drop questions whose answer is already
 * known. Each prompt ends with a JSON shape that generate.tsx reads back, so shape and reader have
 * to change together.
 */
import { today } from '#contract/calendar-day.ts';
import type { Recipient } from '#contract/filing-pro/business-document.ts';
import { DOC_TYPES, documentTypeOf } from '#contract/filing-pro/document-types.ts';
import { companyFields } from '../letterhead-settings.ts';
import { currentPerson, currentPosition, currentSettings } from '../signatures.ts';
import { type Answers, confirmedDetails, type KnownFact, recipientFacts } from './interview.ts';
import { directorsOf, signersOf, type SmartDraft } from './smart-state.ts';

/**
 * Keyed by the values of signatoryMode. A mode without an entry here yields undefined, which turns
 * into an empty fact and vanishes from the prompt.
 */
const MANDATES: Record<string, string> = {
  single: 'any one signatory',
  two: 'any two signatories jointly',
  all: 'all signatories jointly',
};

/**
 * `asks` is pattern source that isKnown in interview.ts anchors at both ends and tests against a
 * probe. Probes are lower case, without punctuation and with single spaces, so a pattern must be
 * written that way too: "P.O. Box" has to appear as "po box".
 */
const fact = (label: string, value: string | undefined, asks?: string): KnownFact => ({
  label,
  value: value ?? '',
  asks,
});

function factsOfRecipient(recipient: Recipient): KnownFact[] {
  const { institution, contactTitle, branch, poBox, city } = recipientFacts(recipient);
  // Lets one pattern catch the usual names for the addressee. "What is the bank's name?" is
  // reduced to "bank name", which the institution pattern accepts.
  const whose = '(?:recipient|bank|lender)';
  return [
    fact('Recipient institution', institution, `${whose}(?: name| institution)?|name of (?:the )?${whose}`),
    fact('Recipient title', contactTitle, `${whose} title|addressee`),
    fact('Recipient branch', branch, `(?:${whose} )?branch(?: name)?`),
    fact('Recipient P.O. Box', poBox, `${whose} (?:po box|(?:postal )?address)`),
    fact('Recipient city', city, `${whose} city`),
    fact('Recipient email', recipient.email, `${whose} email`),
    fact('Recipient phone', recipient.phone, `${whose} phone(?: number)?`),
  ];
}

export function knownFacts(draft: SmartDraft): KnownFact[] {
  const company = companyFields(currentSettings());
  const signers = signersOf(draft).map(({ name, title }) => (title ? `${name} (${title})` : name));
  // The trailing space belongs to the group, so `${ours}?` makes the whole prefix optional: both
  // "tin" and "company tin" match. Name, address, phone and email demand the prefix, because a
  // bare "address" does not tell whose address is meant.
  const ours = '(?:(?:company|business) )';
  // Empty facts are filtered out at the end together with their patterns. A company without a
  // stored TIN may therefore still be asked for it.
  return [
    fact('Company name', company.companyName, `${ours}name|name of (?:the )?company`),
    fact('Registration number', company.companyRegNo, `${ours}?(?:brn|registration (?:number|no))`),
    fact('TIN', company.companyTin, `${ours}?(?:tin|tax(?:payer)? identification)(?: number)?`),
    fact('Company address', company.companyAddress, `${ours}(?:postal |physical )?address`),
    fact('Company phone', company.companyPhone, `${ours}phone(?: number)?`),
    fact('Company email', company.companyEmail, `${ours}email(?: address)?`),
    fact('Company website', company.companyWebsite, `${ours}?website`),
    ...(draft.recipient.value ? factsOfRecipient(draft.recipient.value) : []),
    fact('Signatories', signers.join(', '), '(?:authori[sz]ed )?signator(?:y|ies)(?: names?)?'),
    fact('Signing mandate', MANDATES[draft.signatoryMode.value], '(?:signing )?mandate'),
    fact('Directors present', directorsOf(draft).join(', '), 'directors(?: present)?|attendees'),
    fact('Witness name', draft.witness.value?.personName, 'witness(?: name)?|commissioner for oaths'),
    fact('Resolution type', draft.resolutionType.value, 'resolution type'),
    fact('Prepared by', currentPerson()?.name, '(?:sender|author) name'),
    fact('Position of the author', currentPosition(), '(?:(?:sender|signatory) )?(?:position|job title|designation)'),
    fact('Document date', today()),
  ].filter(({ value }) => value);
}

function contextOf(draft: SmartDraft, answers: Answers): string {
  const onFile = knownFacts(draft).map(({ label, value }) => `- ${label}: ${value}`);
  const block = draft.recipient.value?.rawBlock;
  // Sections that come out empty are dropped before joining, so the prompt shows no heading
  // without content. That covers a draft without a recipient and a call with no answers.
  return [
    `ALREADY ON FILE — treat every line as ground truth, use it verbatim, and NEVER ask the user for any of it:\n${onFile.join('\n')}`,
    block &&
      `RECIPIENT ADDRESS BLOCK (the template prints this at the top of the letter — do not repeat it in the body):\n${block}`,
    confirmedDetails(answers, draft.aiQuestions.value),
  ]
    .filter(Boolean)
    .join('\n\n');
}

/**
 * Passes no answers to the context, not even those stored from an earlier round, so the type is
 * judged from the purpose and the facts on file.
 */
export function classifyingPrompt(draft: SmartDraft): string {
  const types = DOC_TYPES.map(
    ({ key, category, name, description, formatHint }) =>
      `- ${key} (category=${category}): ${name} — ${description}\n  FORMAT: ${formatHint}`,
  );
  // interview.ts reads the keys of each question from this shape. Its options are used only when
  // the type is "select".
  return [
    'You are classifying a request for an official Tanzanian business document. Pick one document type, give a short ALL-CAPS heading, and list at most 3 details that the FORMAT needs and the context lacks. Do NOT use any tools.',
    `CURRENT TYPE: ${draft.documentType.value}`,
    `CONTEXT:\n${contextOf(draft, {})}`,
    `USER PURPOSE: ${draft.purpose.value}`,
    `DOCUMENT TYPES:\n${types.join('\n')}`,
    'Return ONLY valid JSON, no prose. Shape:\n{"documentType":"<key>","heading":"<ALL CAPS HEADING>","questions":[{"key":"","label":"","type":"text|textarea|select|date","required":true,"placeholder":"","options":[]}]}',
  ].join('\n\n');
}

/**
 * Reads the type from the draft, so the classified type has to be applied before this is called.
 * The heading is empty when the person's own choice of type overruled the AI; the prompt then
 * describes the heading wanted instead of quoting one.
 */
export function draftingPrompt(draft: SmartDraft, heading: string, answers: Answers): string {
  const typeKey = draft.documentType.value;
  // The numbers are added from the position in this list, so a line can be inserted or moved
  // without renumbering the others.
  const instructions = [
    'Follow the FORMAT hint precisely.',
    'Use the ALREADY ON FILE and USER-CONFIRMED DETAILS values verbatim — never replace, abbreviate or guess them. Where the FORMAT hint has a slot like [Company Name], [BRN], [Bank Name], [Branch] or a signatory list, fill it from those facts.',
    'Write ONLY the body — no date, no recipient address, no salutation, no "Yours faithfully" closing (those are added by the template).',
    `Keep the existing heading: ${heading || '(short ALL-CAPS heading)'}`,
    'If some detail is genuinely unknown, do NOT invent a figure, date or name — write a short ALL-CAPS placeholder in square brackets (e.g. [LOAN AMOUNT]) that the user can click and edit in the preview.',
    'NEVER put a placeholder where the template renders the data itself: the list of directors present, the quorum, the signatories, the signature block, or the reference number. End "Signed by the Directors:" with nothing after the colon — the template draws the signature cards.',
  ];
  return [
    'You are drafting an official Tanzanian business document. Use the FORMAT hint exactly — do not improvise, do not invent values for fields the user has already provided in USER-CONFIRMED DETAILS.',
    `DOCUMENT TYPE: ${typeKey}\nFORMAT:\n${documentTypeOf(typeKey)?.formatHint ?? '(no specific hint)'}`,
    `CONTEXT:\n${contextOf(draft, answers)}`,
    `USER PURPOSE: ${draft.purpose.value}`,
    `INSTRUCTIONS:\n${instructions.map((line, index) => `${index + 1}. ${line}`).join('\n')}`,
    'Return ONLY valid JSON, no prose. Shape:\n{"heading":"<ALL CAPS HEADING>","paragraphs":["paragraph 1","paragraph 2"]}',
  ].join('\n\n');
}
