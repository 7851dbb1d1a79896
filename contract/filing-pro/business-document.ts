import { isSameName } from '#contract/name-key.ts';
export interface Signer {
  name: string;
  title?: string | undefined;
  signatureImage?: string | undefined;
}

export interface Recipient {
  recipientId: string;
  displayName: string;
  /** The address as it is printed, line for line. */
  rawBlock: string;
  email?: string | undefined;
  phone?: string | undefined;
}

export interface NewSignatureEntry {
  kind: 'signatory' | 'witness';
  personName: string;
  title: string;
  signatureImage: string;
  qualification?: string;
  postalAddress?: string;
  sealImage?: string;
}

export interface SignatureEntry extends NewSignatureEntry {
  signatureId: string;
}

type Texts<Name extends string> = { [Key in Name]?: string | undefined };

export type CompanyField =
  `company${'Name' | 'RegNo' | 'Tin' | 'Address' | 'PoBox' | 'City' | 'Email' | 'Phone' | 'Website' | 'LogoUrl' | 'SealUrl' | 'SignatureUrl'}`;

/** What a document is written from. The wizard and the smart create both send this shape. */
export interface DocumentInput extends Texts<'documentType' | 'aiGeneratedHeading' | 'headerText' | 'footerText'> {
  /** A finished body, in place of the one that the server would write. */
  body?: string | undefined;
  company?: Texts<CompanyField> | undefined;
  recipient?: Texts<'institution' | 'title' | 'branch' | 'address' | 'rawBlock' | 'email' | 'phone'> | undefined;
  subject?: Texts<'subject' | 'purpose'> | undefined;
  meeting?: (Texts<'resolutionTitle' | 'resolutionType'> & { directorsPresent?: string[] | undefined }) | undefined;
  loan?: Texts<'purpose' | 'projectActivity' | 'lenderName'> | undefined;
  legalDeclaration?: Texts<'newName' | 'declarationText'> | undefined;
  signatory?: { signatories?: Signer[] | undefined; mode?: string | undefined } | undefined;
  witness?: (Signer & Texts<'postalAddress' | 'sealImage'>) | undefined;
  /** The values of the detail fields, by their keys. */
  details?: Record<string, string | boolean> | undefined;
  clarifications?: Record<string, string> | undefined;
}

const DEPONENT = /(?:^|\n)\s*(?:I,|Mimi,?)\s+([^,[\]\n]+),/u;

/** An affidavit is signed by whoever swears it: "I, Amina Hassan, an adult of Arusha". Without a name, by hand. */
export function deponentOf({ details, signatory }: DocumentInput, text = ''): Signer {
  const { deponentName } = details ?? {};
  const name = (typeof deponentName === 'string' && deponentName.trim()) || DEPONENT.exec(text)?.[1]?.trim() || '';
  const [first, ...others] = signatory?.signatories ?? [];
  const isSame = (signer: Signer | undefined) => isSameName(signer?.name, name);
  return { name, ...(name ? [first, ...others].find(isSame) : first), title: 'Deponent' };
}

export interface BusinessDocument {
  documentId: string;
  documentType: string;
  templateDesign?: string;
  category?: string;
  status: string;
  referenceNumber?: string;
  title?: string;
  generatedText?: string;
  input?: DocumentInput;
  inputData?: DocumentInput;
  createdAt: string;
}

export interface SendOutcome {
  status?: string;
  error?: string;
}

/** The domain of a website, or empty when the text names none. */
export function websiteDomain(website?: string | null): string {
  const [host = ''] = (website ?? '')
    .trim()
    .toLowerCase()
    .replace(/^[a-z][a-z\d+.-]*:\/\//u, '')
    .split(/[/?#]/u);
  const domain = host.replace(/^www\./u, '').replace(/\.+$/u, '');
  return /^(?:[a-z\d-]+\.)+[a-z]{2,}$/u.test(domain) ? domain : '';
}

/** The address that a letterhead carries. */
export function officialEmail(website: string | undefined, otherwise: string): string {
  const domain = websiteDomain(website);
  return domain ? `info@${domain}` : otherwise;
}

const OFFICE_ROLES = new Set(
  'company_admin super_admin owner admin tenant_admin director mf_director ceo mf_ceo'.split(' '),
);

/** The letterhead's address of last resort. */
export function administratorEmail(members: readonly { email?: string; roles?: string[]; role?: string }[]): string {
  const reachable = members.filter(({ email }) => email);
  const chief = reachable.find(({ roles, role = '' }) => (roles ?? [role]).some((key) => OFFICE_ROLES.has(key)));
  return (chief ?? reachable[0])?.email ?? '';
}
