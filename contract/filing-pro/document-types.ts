/*
 * Lists the documents that can be written, each with its category, its wording in two languages, a
 * layout hint and the sections of detail fields it asks for. The lookups below start from a
 * document type's key, find its entry and go on to its category or its sections. They accept a key
 * that is not in the list: such a document counts as a letter and keeps only the sections that
 * every document has. The yes-or-no helpers at the end look at the category alone, so a new entry
 * gets its behaviour from the category it is placed in.
 */
import type { SectionKey } from './detail-fields.ts';

/**
 * The first entry is also the fallback of categoryOf, so reordering changes what an unknown
 * document counts as. Each type is the key of an entry in DOC_TYPES that belongs to the same
 * category. The const assertion keeps the keys literal, which lets the compiler reject a misspelt
 * category in DOC_TYPES.
 */
export const CATEGORIES = [
  { key: 'corporate_letters', name: 'Letter', nameSw: 'Barua', type: 'general_corporate_letter', code: 'LTR' },
  { key: 'legal_declarations', name: 'Legal', nameSw: 'Kisheria', type: 'affidavit_deed_poll', code: 'LEG' },
  {
    key: 'board_resolutions',
    name: 'Board Resolution',
    nameSw: 'Azimio la Bodi',
    type: 'general_board_resolution',
    code: 'RES',
  },
] as const;

export type Category = (typeof CATEGORIES)[number];

export interface DocumentType {
  key: string;
  category: Category['key'];
  name: string;
  nameSw: string;
  description: string;
  descriptionSw: string;
  /** Tells the AI how the body is laid out. */
  formatHint: string;
  /** What the wizard asks between the company and the signatories. */
  sections: SectionKey[];
  /**
   * The key of another entry in DOC_TYPES: the bank account letter points to the bank account
   * resolution. The link runs one way, and as a plain string it is not checked by the compiler, so
   * a renamed key has to be changed here too.
   */
  companion?: string;
}

/**
 * Keys must be unique, since a lookup stops at the first match. A letter and its companion
 * resolution share a section, bank or loan, and therefore the same field keys, so values entered
 * for one fit the other.
 */
export const DOC_TYPES: readonly DocumentType[] = [
  {
    key: 'general_corporate_letter',
    category: 'corporate_letters',
    name: 'General Letter',
    nameSw: 'Barua ya Kawaida',
    description: 'General-purpose official letter with company letterhead',
    descriptionSw: 'Barua rasmi ya jambo lolote yenye nembo ya kampuni',
    formatHint: 'An opening that refers to the heading, one to three paragraphs on the matter, and a courteous close.',
    sections: ['recipient', 'subject'],
  },
  {
    key: 'authorization_letter',
    category: 'corporate_letters',
    name: 'Authorization',
    nameSw: 'Ruhusa',
    description: 'Letter authorizing a person to act on behalf of the company',
    descriptionSw: 'Barua ya kumruhusu mtu kuiwakilisha kampuni',
    formatHint: '[Company Name] authorizes [Person], holder of [ID Number]; what they may do; until when.',
    sections: ['recipient', 'authorization'],
  },
  {
    key: 'reference_letter',
    category: 'corporate_letters',
    name: 'Reference',
    nameSw: 'Utambulisho',
    description: 'Business or employee reference letter',
    descriptionSw: 'Barua ya kumtambulisha mfanyakazi au biashara',
    formatHint: 'Who is referred, in what capacity and since when; their conduct; a recommendation.',
    sections: ['recipient', 'reference'],
  },
  {
    key: 'bank_account_letter',
    category: 'corporate_letters',
    name: 'Bank Account',
    nameSw: 'Kufungua Akaunti',
    description: 'Formal letter requesting to open a new bank account',
    descriptionSw: 'Barua rasmi ya kuomba kufungua akaunti ya benki',
    formatHint:
      '[Company Name], [BRN], asks [Bank Name], [Branch], for an account of a type and currency; the signing mandate; enclosures.',
    sections: ['recipient', 'bank'],
    companion: 'bank_account_resolution',
  },
  {
    key: 'loan_application_letter',
    category: 'corporate_letters',
    name: 'Loan Application',
    nameSw: 'Maombi ya Mkopo',
    description: 'Formal letter applying for a business loan or credit facility',
    descriptionSw: 'Barua rasmi ya kuomba mkopo wa biashara',
    formatHint:
      '[Company Name] applies for [Loan Amount]; its purpose; the repayment period; the security offered; enclosures.',
    sections: ['recipient', 'loan'],
    companion: 'loan_application_resolution',
  },
  {
    key: 'affidavit_deed_poll',
    category: 'legal_declarations',
    name: 'Affidavit / Deed Poll',
    nameSw: 'Kiapo / Hati ya Mabadiliko',
    description: 'Sworn affidavit or deed poll for legal declarations',
    descriptionSw: 'Kiapo au hati ya mabadiliko ya jina',
    formatHint:
      '"I, [Deponent], of [Address], do solemnly declare", numbered paragraphs beginning "THAT", and a verification.',
    sections: ['recipient', 'declaration', 'witness'],
  },
  {
    key: 'general_board_resolution',
    category: 'board_resolutions',
    name: 'General Resolution',
    nameSw: 'Azimio la Kawaida',
    description: 'General-purpose board resolution for any decision',
    descriptionSw: 'Azimio la bodi kwa uamuzi wowote',
    formatHint:
      'The meeting of [Company Name], its day and place; "IT WAS RESOLVED THAT:"; numbered decisions; "Signed by the Directors:".',
    sections: ['meeting', 'decision'],
  },
  {
    key: 'bank_account_resolution',
    category: 'board_resolutions',
    name: 'Bank Account Resolution',
    nameSw: 'Azimio la Akaunti ya Benki',
    description: 'Board resolution authorizing opening of a bank account',
    descriptionSw: 'Azimio la bodi la kuidhinisha kufungua akaunti ya benki',
    formatHint:
      'The meeting; numbered decisions to open an account at [Bank Name], [Branch], and who operates it; "Signed by the Directors:".',
    sections: ['meeting', 'bank'],
  },
  {
    key: 'loan_application_resolution',
    category: 'board_resolutions',
    name: 'Loan Resolution',
    nameSw: 'Azimio la Mkopo',
    description: 'Board resolution approving a loan application',
    descriptionSw: 'Azimio la bodi la kuidhinisha maombi ya mkopo',
    formatHint:
      'The meeting; numbered decisions to borrow [Loan Amount] from [Bank Name], the security and who signs; "Signed by the Directors:".',
    sections: ['meeting', 'loan'],
  },
];

/**
 * Gives undefined for a missing or unknown key, which the callers below turn into their own
 * defaults.
 */
export const documentTypeOf = (key: string | undefined) => DOC_TYPES.find((type) => type.key === key);

/**
 * With an unknown key there is no category to compare, so the search finds nothing and the first
 * category, letters, is returned. The result is therefore never undefined.
 */
export function categoryOf(typeKey: string | undefined): Category {
  return CATEGORIES.find(({ key }) => key === documentTypeOf(typeKey)?.category) ?? CATEGORIES[0];
}

/**
 * The loan application letter gives company, recipient, loan, signatory; an unknown key gives
 * company and signatory. Entries in DOC_TYPES must not list those two themselves, or they would
 * appear twice. The array is new on each call, so changing it leaves the table as it was.
 */
export function sectionsOf(typeKey: string | undefined): SectionKey[] {
  return ['company', ...(documentTypeOf(typeKey)?.sections ?? []), 'signatory'];
}

/**
 * Also true for an unknown key, through the fallback in categoryOf.
 */
export const isLetter = (typeKey: string) => categoryOf(typeKey).key === 'corporate_letters';
export const needsWitness = (typeKey: string) => categoryOf(typeKey).key === 'legal_declarations';
export const needsAttendees = (typeKey: string) => categoryOf(typeKey).key === 'board_resolutions';
/**
 * True for letters and legal declarations. It does not read the sections, so the two have to
 * agree: the entries outside board resolutions list a recipient section, and the resolutions list
 * a meeting instead.
 */
export const needsRecipient = (typeKey: string) => !needsAttendees(typeKey);
