/**
 * Describes the form fields that a document's details are filled in from, grouped into bilingual
 * sections, and picks some of the same values out of free text. Small builders assemble the groups
 * once, when the module loads, and the section keys, the flat field list and the selection by
 * section are all derived from that one table. The text reader does not consult the table: it
 * returns plain pairs of key and value, so its keys and fixed wordings have to be spelled as they
 * are in the groups. Both sides share the list of banks.
 */
export interface DetailField {
  /**
   * Identifies the field across all sections, and is the name under which extractDetails returns a
   * value for it.
   */
  key: string;
  label: string;
  labelSw: string;
  type?: 'text' | 'date' | 'number' | 'email' | 'textarea' | 'select' | 'select_editable' | 'check';
  required?: boolean;
  placeholder?: string;
  /** `value=Label`, or a value that is its own label. */
  options?: readonly string[];
}

/**
 * Each name is put into a regular expression as it stands, so one with a dot or a bracket would
 * change what is matched. The order counts as well, because extractDetails searches from the end.
 */
const BANKS = [
  'NMB',
  'CRDB',
  'NBC',
  'Stanbic',
  'Standard Chartered',
  'Exim',
  'DTB',
  'Equity',
  'Absa',
  'BOA',
  'PBZ',
  'TPB',
  'KCB',
];

type Traits = Omit<DetailField, 'key' | 'label' | 'labelSw'>;

/**
 * The type of the traits leaves out the key and both labels, so spreading them last cannot replace
 * the first three arguments.
 */
function field(key: string, label: string, labelSw: string, traits: Traits = {}): DetailField {
  return { key, label, labelSw, ...traits };
}

const section = (title: string, titleSw: string, fields: DetailField[]) => ({ title, titleSw, fields });
/**
 * Sets the type together with the options. A field that must also be filled in spreads this and
 * adds the required flag, as BANK does.
 */
const suggesting = (...options: string[]): Traits => ({ type: 'select_editable', options });
const REQUIRED: Traits = { required: true };
const PARAGRAPH: Traits = { type: 'textarea', required: true };
/**
 * The options read "NMB Bank", which is also how extractDetails spells a bank, so a bank found in
 * a text equals one of them.
 */
const BANK: Traits = { ...suggesting(...BANKS.map((bank) => `${bank} Bank`)), required: true };

/**
 * Has no type annotation, so that SectionKey becomes the union of exactly these keys instead of
 * any string. Field keys must stay unique across the groups, because DETAIL_FIELDS drops the
 * grouping. Renaming one affects code that reads it by name: deponentOf takes deponentName from
 * the details, and extractDetails writes bankName, loanAmount and others.
 */
export const SECTION_GROUPS = {
  company: section('Company Details', 'Taarifa za Kampuni', [
    field('companyName', 'Company name', 'Jina la kampuni', REQUIRED),
    field('companyRegNo', 'Registration number', 'Namba ya usajili'),
    field('companyTin', 'TIN', 'TIN'),
    field('companyAddress', 'Company address', 'Anwani ya kampuni'),
    field('companyPoBox', 'P.O. Box', 'S.L.P.'),
    field('companyCity', 'City', 'Mji'),
    field('companyPhone', 'Company phone', 'Simu ya kampuni'),
    field('companyEmail', 'Company email', 'Barua pepe ya kampuni', { type: 'email' }),
  ]),
  recipient: section('Recipient', 'Mpokeaji', [
    field(
      'recipientTitle',
      'Recipient title',
      'Cheo cha mpokeaji',
      suggesting('The Branch Manager', 'The Managing Director', 'The Registrar', 'The Commissioner'),
    ),
    field('recipientInstitution', 'Recipient institution', 'Taasisi ya mpokeaji', REQUIRED),
    field('recipientBranch', 'Recipient branch', 'Tawi la mpokeaji'),
    field('recipientAddress', 'Recipient address', 'Anwani ya mpokeaji', {
      placeholder: 'P.O. Box 9213, Dar es Salaam',
    }),
  ]),
  subject: section('Subject', 'Mada', [
    field('purpose', 'What the letter says', 'Maelezo ya barua', PARAGRAPH),
    field('subject', 'Subject', 'Mada', REQUIRED),
  ]),
  authorization: section('Authorization', 'Ruhusa', [
    field('authorizedName', 'Authorized person', 'Anayeruhusiwa', REQUIRED),
    field('authorizedId', 'ID number', 'Namba ya kitambulisho', REQUIRED),
    field('authorizedScope', 'Authorized acts', 'Anachoruhusiwa kufanya', {
      ...PARAGRAPH,
      placeholder: 'collect our tax clearance certificate',
    }),
    field('validUntil', 'Valid until', 'Inatumika hadi', { type: 'date' }),
  ]),
  reference: section('Reference', 'Utambulisho', [
    field('referredName', 'Person or business', 'Mtu au biashara', REQUIRED),
    field('referredRole', 'Capacity', 'Uhusiano', {
      ...suggesting('an employee', 'a supplier', 'a customer'),
      required: true,
    }),
    field('referredSince', 'Known since', 'Anajulikana tangu', { placeholder: '2021' }),
    field('referredRemarks', 'Remarks', 'Maoni', { type: 'textarea' }),
  ]),
  bank: section('Bank Account', 'Akaunti ya Benki', [
    field('bankName', 'Bank name', 'Jina la benki', BANK),
    field('bankBranch', 'Bank branch', 'Tawi la benki'),
    field('accountType', 'Account type', 'Aina ya akaunti', {
      ...suggesting('Current Account', 'Savings Account', 'Fixed Deposit Account'),
      required: true,
    }),
    field('accountCurrency', 'Currency', 'Sarafu', { type: 'select', options: ['TZS', 'USD', 'EUR', 'GBP'] }),
    field(
      'mandate',
      'Signing mandate',
      'Mamlaka ya kusaini',
      suggesting('any one signatory', 'any two signatories jointly', 'all signatories jointly'),
    ),
    field('wantsChequeBook', 'Cheque book', 'Kitabu cha hundi', { type: 'check' }),
    field('wantsOnlineBanking', 'Internet banking', 'Benki mtandaoni', { type: 'check' }),
  ]),
  loan: section('Loan', 'Mkopo', [
    field('lenderName', 'Lender', 'Mkopeshaji', BANK),
    field('lenderBranch', 'Lender branch', 'Tawi la mkopeshaji'),
    field('loanType', 'Loan type', 'Aina ya mkopo', suggesting('Business Loan', 'Overdraft', 'Asset Finance Loan')),
    field('loanAmount', 'Loan amount', 'Kiasi cha mkopo', { type: 'number', required: true }),
    field('loanMonths', 'Repayment months', 'Miezi ya marejesho', { type: 'number', required: true }),
    field('loanSecurity', 'Security offered', 'Dhamana'),
    field('loanPurpose', 'Loan purpose', 'Lengo la mkopo', PARAGRAPH),
    field('projectActivity', 'Business activity', 'Shughuli ya biashara'),
  ]),
  declaration: section('Declaration', 'Tamko', [
    field('deponentName', 'Deponent name', 'Jina la anayeapa', REQUIRED),
    field('deponentAddress', 'Deponent address', 'Anwani ya anayeapa', REQUIRED),
    field('declarationText', 'Facts declared', 'Yanayotamkwa', { type: 'textarea' }),
    field('newName', 'New name', 'Jina jipya'),
  ]),
  witness: section('Witness', 'Shahidi', [
    field('witnessName', 'Witness name', 'Jina la shahidi'),
    field('witnessTitle', 'Qualification', 'Sifa', suggesting('Commissioner for Oaths', 'Advocate of the High Court')),
    field('witnessAddress', 'Witness address', 'Anwani ya shahidi'),
  ]),
  meeting: section('Board Meeting', 'Kikao cha Bodi', [
    field('meetingDate', 'Meeting date', 'Tarehe ya kikao', { type: 'date', required: true }),
    field('meetingVenue', 'Meeting venue', 'Mahali pa kikao'),
    field('directorsPresent', 'Directors present (one on each line)', 'Wakurugenzi waliohudhuria (mmoja kila mstari)', {
      type: 'textarea',
    }),
  ]),
  decision: section('Resolution', 'Azimio', [
    field('resolutionText', 'Decisions', 'Maamuzi', PARAGRAPH),
    field('resolutionTitle', 'Resolution title', 'Kichwa cha azimio', REQUIRED),
  ]),
  signatory: section('Signatories', 'Wasaini', []),
};

export type SectionKey = keyof typeof SECTION_GROUPS;

/**
 * Fields come in the order of the keys given, and a key given twice yields its fields twice. The
 * signatory section adds none, as its group is empty.
 */
export const fieldsOfSections = (keys: readonly SectionKey[]) => keys.flatMap((key) => SECTION_GROUPS[key].fields);

export const DETAIL_FIELDS = Object.values(SECTION_GROUPS).flatMap(({ fields }) => fields);

/**
 * Pairs one value with several keys. A missing or empty value gives no pairs, so a detail that the
 * text does not state is absent from the result, not blank.
 */
const sameFor = (value: string | undefined, ...keys: string[]) =>
  value ? keys.map((key) => [key, value] as const) : [];

/** The field values that a sentence plainly states: "NMB, branch: Kariakoo. 1.5m" gives a bank, a branch and 1500000. */
export function extractDetails(text: string): Record<string, string> {
  // Takes a pattern, not only literal words, and ignores letter case. The word boundaries keep
  // "NBC" from matching inside a longer word; without String.raw, the \b would turn into a
  // backspace character.
  const says = (words: string) => new RegExp(String.raw`\b${words}\b`, 'iu').test(text);
  // Goes by the order of BANKS, not of the text: a sentence with both NMB and CRDB gives CRDB,
  // whichever is named first.
  const bank = BANKS.findLast(says);
  // The name may hold only letters and spaces and must run up to a comma, a full stop or the end
  // of the text. The lookahead keeps "branch manager" from giving a branch called "manager".
  const branch = /\b(?:branch|tawi)[:\s]+(?!manager\b)([a-z][a-z ]*)(?=[,.]|$)/iu.exec(text)?.[1]?.trim();
  // Only figures followed by m or million count: "1,200 million" is captured as "1,200" and
  // becomes "1200". The lookbehind forbids starting in the middle of a number, so ".5m" is not
  // taken for 5 million.
  const millions = /(?<![\d.,])(\d[\d,]*(?:\.\d+)?)\s*(?:m|million)\b/iu.exec(text)?.[1]?.replaceAll(',', '');
  // Used only when no savings account is mentioned, so a text with both kinds gives "Savings
  // Account".
  const current = says(String.raw`current\s*account`) ? 'Current Account' : undefined;
  // The && guards matter: without them a missing bank would become "undefined Bank" and a missing
  // amount "NaN". Rounding removes any fraction that the floating-point multiplication leaves.
  return Object.fromEntries([
    ...sameFor(bank && `${bank} Bank`, 'bankName', 'lenderName', 'recipientInstitution'),
    ...sameFor(branch, 'bankBranch', 'lenderBranch', 'recipientBranch'),
    ...sameFor(says(String.raw`savings?\s*account`) ? 'Savings Account' : current, 'accountType'),
    ...sameFor(says(String.raw`business\s*loan`) ? 'Business Loan' : undefined, 'loanType'),
    ...sameFor(says(String.raw`branch\s*manager`) ? 'The Branch Manager' : undefined, 'recipientTitle'),
    ...sameFor(millions && String(Math.round(Number(millions) * 1_000_000)), 'loanAmount'),
  ]);
}
