/*
 * Writes the heading and text of letters, affidavits and board resolutions from the details a user
 * has filled in. writeDocument merges the parts of the input into one flat record, draftDocument
 * picks the template by type, and the template reads the record through the helpers of factsOf.
 * Those helpers settle what an empty field does: it leaves a visible placeholder, drops a phrase
 * or gives way to a default. Templates may therefore return empty paragraphs, which are removed at
 * the end. A heading or body already in the input takes the place of the drafted one.
 */
import type { DocumentInput } from '#contract/filing-pro/business-document.ts';
import { DETAIL_FIELDS } from '#contract/filing-pro/detail-fields.ts';

/**
 * Text fields are read as strings through given, tick boxes as booleans through has. A tick stored
 * as the string "true" does not count as ticked.
 */
export type Details = Record<string, string | boolean | undefined>;

/**
 * A paragraph may be false or empty when its details are missing; draftDocument removes such
 * entries, so templates can write conditions inline.
 */
interface Draft {
  heading: string;
  paragraphs: (string | false)[];
}

/**
 * A day without a time is parsed as midnight UTC. Formatting in UTC too keeps the day the same on
 * a server whose own zone is behind UTC.
 */
const LONG_DATE = new Intl.DateTimeFormat('en-GB', { dateStyle: 'long', timeZone: 'UTC' });
const CLOSE = 'We thank you for your cooperation and look forward to your reply.';

/**
 * Text that is not a date comes back unchanged, so a typed "next Monday" survives instead of
 * raising an error.
 */
export const longDate = (day: string) => (Number.isNaN(Date.parse(day)) ? day : LONG_DATE.format(new Date(day)));

function factsOf(details: Details) {
  // Trims the value and turns anything that is not a string into an empty one. Only a value that
  // is entirely a year-first day is written out as a long date, and only a loan amount made of
  // digits alone gets separators: 25000000 becomes 25,000,000, while "25 million" stays as typed.
  function given(key: string): string {
    const value = details[key];
    const text = typeof value === 'string' ? value.trim() : '';
    if (/^\d{4}-\d\d-\d\d$/u.test(text)) return longDate(text);
    return key === 'loanAmount' && /^\d+$/u.test(text) ? Number(text).toLocaleString('en-US') : text;
  }
  /** The first of the keys that has a value, else a placeholder named after the first. */
  function needed(key: string, ...others: string[]): string {
    // A key without a listed field lends its own name, so the gap still shows: an unlisted
    // deponentName would print as [DEPONENTNAME].
    const label = DETAIL_FIELDS.find((field) => field.key === key)?.label ?? key;
    return [key, ...others].map(given).find(Boolean) ?? `[${label.toUpperCase()}]`;
  }
  /** A phrase around a value, or nothing without it. */
  const phrase = (before: string, key: string, after = '') =>
    given(key) && `${before}${given(key).replace(/\.$/u, '')}${after}`;
  // The name on the document wins over ownCompany. Without a registration number the whole bracket
  // disappears, not just the number.
  const company = `${needed('companyName', 'ownCompany')}${phrase(' (registration number ', 'companyRegNo', ')')}`;
  return { given, needed, phrase, company, has: (key: string) => details[key] === true };
}

type Facts = ReturnType<typeof factsOf>;

const sentence = (text: string) => (/[.!?]$/u.test(text) ? text : `${text}.`);
/** Whoever types facts often numbers them and begins with "That" or "Kwamba", as the document does by itself. */
const TYPED_THAT = /^(\d+[.)]\s+)?((that|kwamba)\s+)?/iu;
/**
 * Empty lines are dropped before counting, so the numbers have no gaps: of three lines with the
 * second missing, the third becomes number 2.
 */
const numbered = (lines: (string | false)[]) => lines.filter(Boolean).map((line, index) => `${index + 1}. ${line}`);
const linesOf = (text: string) =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);

/**
 * The word "branch" is cut from the typed value because the text adds it: "Samora branch" and
 * "Samora" both give ", Samora Branch". With no branch known, the comma goes too.
 */
function bankOf({ needed, given }: Facts, nameKey: string, branchKey: string): string {
  const branch = (given(branchKey) || given('recipientBranch')).replace(/\s*branch$/iu, '');
  return `${needed(nameKey, 'recipientInstitution')}${branch && `, ${branch} Branch`}`;
}

const accountOf = (facts: Facts) =>
  `a ${facts.needed('accountType')} in ${facts.given('accountCurrency') || 'TZS'} with ${bankOf(facts, 'bankName', 'bankBranch')}`;

const mandateOf = ({ given }: Facts) =>
  `The account shall be operated by ${given('mandate') || 'the signatories named below'}.`;

/**
 * Gives an empty string when neither box is ticked, and callers test for that to leave out the
 * whole sentence.
 */
function servicesOf({ has }: Facts): string {
  return [has('wantsChequeBook') && 'a cheque book', has('wantsOnlineBanking') && 'internet banking']
    .filter(Boolean)
    .join(' and ');
}

const loanOf = (facts: Facts) =>
  `a facility${facts.phrase(' (', 'loanType', ')')} of TZS ${facts.needed('loanAmount')} from ${bankOf(facts, 'lenderName', 'lenderBranch')}, repayable over ${facts.needed('loanMonths')} months`;

/**
 * The clause on how long the resolution holds is added after the caller's decisions, so it takes
 * the last number: two decisions make it number 3. The line about the Directors must stay last and
 * keep its opening words, which document-pdf.ts looks for to keep it with the signatures.
 */
function resolution(facts: Facts, heading: string, decisions: (string | false)[]): Draft {
  const venue = facts.given('meetingVenue') || 'the registered office';
  return {
    heading,
    paragraphs: [
      `At a meeting of the Board of Directors of ${facts.company}, duly convened and held at ${venue} on ${facts.needed('meetingDate')}, a quorum being present, IT WAS RESOLVED THAT:`,
      ...numbered([...decisions, 'This resolution remains in force until the Board amends or revokes it in writing.']),
      'Signed by the Directors:',
    ],
  };
}

/**
 * Also the fallback for a type without a template, so an unknown type yields a letter, not an
 * error.
 */
const generalLetter = ({ given, needed, company }: Facts): Draft => ({
  heading: given('subject') || 'Official communication',
  paragraphs: [
    `We write on behalf of ${company} with reference to the heading above.`,
    sentence(needed('purpose')),
    CLOSE,
  ],
});

const DRAFTS: Record<string, (facts: Facts) => Draft> = {
  authorization_letter: ({ needed, phrase, company }) => ({
    heading: 'Letter of authorization',
    paragraphs: [
      `${company} hereby authorizes ${needed('authorizedName')}, holder of identity document number ${needed('authorizedId')}, to act on its behalf as follows: ${sentence(needed('authorizedScope'))}`,
      phrase('This authority is valid until ', 'validUntil', ', unless we withdraw it earlier in writing.') ||
        'This authority is valid until we withdraw it in writing.',
      'Please give the bearer all the assistance needed.',
    ],
  }),
  reference_letter: ({ given, needed, phrase, company }) => ({
    heading: `Reference${phrase(' for ', 'referredName')}`,
    paragraphs: [
      `We confirm that ${needed('referredName')} has been known to ${company} as ${needed('referredRole')}${phrase(' since ', 'referredSince')}.`,
      sentence(given('referredRemarks') || 'Throughout this time we have found them honest, diligent and reliable'),
      'We are glad to recommend them. Please contact us should you need anything further.',
    ],
  }),
  bank_account_letter: (facts) => ({
    heading: 'Application to open a bank account',
    paragraphs: [
      `We would like to apply, on behalf of ${facts.company}, to open ${accountOf(facts)}.${facts.phrase(' Our Taxpayer Identification Number is ', 'companyTin', '.')}`,
      mandateOf(facts),
      servicesOf(facts) && `Please also provide ${servicesOf(facts)}.`,
      "We enclose our certificate of registration, TIN certificate, business licence, the resolution of our Board and the signatories' identity documents.",
      CLOSE,
    ],
  }),
  loan_application_letter: (facts) => ({
    heading: 'Application for a business loan',
    paragraphs: [
      `We would like to apply, on behalf of ${facts.company}, for ${loanOf(facts)}.${facts.phrase(' The company is engaged in ', 'projectActivity', '.')}`,
      `The purpose of the loan is as follows: ${sentence(facts.needed('loanPurpose'))}`,
      `The loan will be repaid from the income of the business.${facts.phrase(' As security we offer ', 'loanSecurity', '.')}`,
      'We enclose our financial statements, business licence, TIN certificate and the resolution of our Board.',
      CLOSE,
    ],
  }),
  affidavit_deed_poll: ({ given, needed, phrase }) => ({
    heading: given('newName') ? 'Deed poll on change of name' : 'Affidavit',
    paragraphs: [
      `I, ${needed('deponentName')}, an adult of ${needed('deponentAddress')}, do solemnly and sincerely declare as follows:`,
      ...numbered([
        'THAT I am the deponent herein and know the facts stated below.',
        phrase(
          'THAT I renounce my former name and from this day assume the name ',
          'newName',
          ' in all records, deeds and dealings.',
        ),
        ...linesOf(given('newName') ? given('declarationText') : needed('declarationText')).map(
          (fact) => `THAT ${sentence(fact.replace(TYPED_THAT, ''))}`,
        ),
      ]),
      'VERIFICATION: All that is stated above is true to the best of my knowledge, and I make this declaration under the Oaths and Statutory Declarations Act.',
    ],
  }),
  // Each line typed into the resolution text becomes a separate numbered decision. The general
  // purpose serves when that text is empty.
  general_board_resolution: (facts) =>
    resolution(
      facts,
      facts.given('resolutionTitle') || 'Resolution of the Board of Directors',
      linesOf(facts.needed('resolutionText', 'purpose')).map(sentence),
    ),
  bank_account_resolution: (facts) =>
    resolution(facts, 'Resolution to open a bank account', [
      `The company shall open ${accountOf(facts)}.`,
      mandateOf(facts),
      servicesOf(facts) && `The bank shall be asked for ${servicesOf(facts)}.`,
    ]),
  loan_application_resolution: (facts) =>
    resolution(facts, 'Resolution to apply for a loan', [
      `The company shall apply for ${loanOf(facts)}.`,
      `The loan shall serve this purpose: ${sentence(facts.needed('loanPurpose'))}`,
      facts.phrase('The company shall offer as security ', 'loanSecurity', '.'),
      'The signatories named below are authorized to sign all documents of the loan.',
    ]),
};

export function draftDocument(typeKey: string, details: Details): { heading: string; paragraphs: string[] } {
  // The own-property test keeps a type such as "constructor" from picking up a function that every
  // object inherits.
  const write = (Object.hasOwn(DRAFTS, typeKey) && DRAFTS[typeKey]) || generalLetter;
  const { heading, paragraphs } = write(factsOf(details));
  return { heading: heading.toUpperCase(), paragraphs: paragraphs.flatMap((paragraph) => paragraph || []) };
}

/** The page layout draws these itself, so a placeholder for one would be a hole in a signed record. */
const LAYOUT_PLACEHOLDER =
  /[ \t]*\[(?:LIST OF )?(?:DIRECTORS(?: PRESENT)?|QUORUM|SIGNATOR(?:Y|IES)|SIGNATURES?(?: BLOCK)?|REFERENCE NUMBER)\]/gu;

/** `ownCompany` is the name of the company whose letterhead it bears. */
export function writeDocument(typeKey: string, input: DocumentInput, ownCompany?: string) {
  const { company, subject, recipient, details } = input;
  // Later spreads win, so a value in details replaces one of the same name from the company, the
  // subject or the recipient's institution.
  const draft = draftDocument(typeKey, {
    ownCompany,
    ...company,
    ...subject,
    recipientInstitution: recipient?.institution,
    ...details,
  });
  // Heading and body are replaced independently. A body that is empty, or made up only of layout
  // placeholders without other characters, falls back to the drafted paragraphs.
  return {
    heading: input.aiGeneratedHeading || draft.heading,
    text: input.body?.replaceAll(LAYOUT_PLACEHOLDER, '') || draft.paragraphs.join('\n\n'),
  };
}
