import { signal } from '@preact/signals';
import {
  type BusinessDocument,
  deponentOf,
  type DocumentInput,
  type Signer,
} from '#contract/filing-pro/business-document.ts';
import { fieldsOfSections, SECTION_GROUPS } from '#contract/filing-pro/detail-fields.ts';
import { needsWitness, sectionsOf } from '#contract/filing-pro/document-types.ts';
import { textIn } from '../ai-replies.ts';
import { createDocumentSave } from '../document-requests.ts';
import { recordIn } from '../letterhead-settings.ts';
import { withSignature } from '../signatures.ts';

export type Details = Record<string, string | boolean>;

export interface ComposerMessage {
  role: 'ai' | 'user';
  text: string;
  /** Where the chat stood when it was said. */
  sectionIndex: number;
}

/** The detail fields that an input also carries as keys of its members. */
const MEMBER_FIELDS = {
  recipient: {
    institution: 'recipientInstitution',
    title: 'recipientTitle',
    branch: 'recipientBranch',
    address: 'recipientAddress',
  },
  subject: { subject: 'subject', purpose: 'purpose' },
  loan: { purpose: 'loanPurpose', projectActivity: 'projectActivity', lenderName: 'lenderName' },
  legalDeclaration: { newName: 'newName', declarationText: 'declarationText' },
  meeting: { resolutionTitle: 'resolutionTitle' },
  witness: { name: 'witnessName', title: 'witnessTitle', postalAddress: 'witnessAddress' },
};

const MEMBERS = ['recipient', 'subject', 'loan', 'legalDeclaration', 'meeting', 'witness'] as const;

/** Each is the printed heading, where a type asks for it. A draft of the smart create has its heading ready. */
const HEADING_FIELDS = ['subject', 'resolutionTitle'] as const;

function detailsOf(input: DocumentInput): Details {
  const fromMembers = MEMBERS.flatMap((member) => {
    const stored = new Map(Object.entries(input[member] ?? {}));
    return Object.entries(MEMBER_FIELDS[member]).map(([key, field]) => [field, textIn(stored.get(key))] as const);
  });
  const company = Object.entries(input.company ?? {}).map(([key, value]) => [key, value ?? ''] as const);
  const directorsPresent = input.meeting?.directorsPresent?.join('\n') ?? '';
  const details: Details = { ...Object.fromEntries([...company, ...fromMembers]), directorsPresent, ...input.details };
  const heading = input.aiGeneratedHeading ?? '';
  return { ...details, ...Object.fromEntries(HEADING_FIELDS.map((key) => [key, details[key] || heading])) };
}

export interface Content {
  text: string;
  templateDesign: string;
  input: DocumentInput;
}

export function createWizard(stored?: BusinessDocument) {
  const input = { ...(stored?.inputData ?? stored?.input), documentType: stored?.documentType };
  return {
    /** From 0. */
    step: signal(stored ? 3 : 0),
    documentId: signal(stored?.documentId),
    documentType: signal(stored?.documentType ?? ''),
    /** Empty until one is chosen: the settings decide meanwhile. */
    chosenDesign: signal(stored?.templateDesign ?? ''),
    storedInput: signal(input),
    details: signal(detailsOf(input)),
    signatories: signal<Signer[]>(input.signatory?.signatories?.length ? input.signatory.signatories : [{ name: '' }]),
    text: signal(stored?.generatedText ?? ''),
    /** The text as the server last wrote it here. */
    writtenText: signal(''),
    /** The input that the text was written from. */
    writtenFrom: signal<string>(),
    /** The document has been stored, but still with the server's own draft in place of this text. */
    owesText: signal(false),
    messages: signal<ComposerMessage[]>([]),
    sectionIndex: signal(0),
    isThinking: signal(false),
    /** Typed to the AI and not sent yet. */
    unsent: signal(''),
    /** The content, as JSON, before anything was typed. */
    openedWith: signal(''),
    /** As it was at the last try to save changes, unless that succeeded. */
    sent: signal<Content>(),
    save: createDocumentSave(),
  };
}

export type Wizard = ReturnType<typeof createWizard>;

export const fieldsOfWizard = (wizard: Wizard) => fieldsOfSections(sectionsOf(wizard.documentType.value));

/** Fills only what is still empty, and tells which keys that was. */
export function fillEmpty({ details }: Wizard, values: Record<string, string>): string[] {
  const fresh = Object.entries(values).filter(([key, value]) => value && !details.value[key]);
  details.value = { ...details.value, ...Object.fromEntries(fresh) };
  return fresh.map(([key]) => key);
}

/** The bank that a letter is addressed to is also the one that it, and its companion, speak of. */
const BANK_OF_RECIPIENT: Record<string, string[]> = {
  recipientInstitution: ['bankName', 'lenderName'],
  recipientBranch: ['bankBranch', 'lenderBranch'],
};

export function takeBankFromRecipient(wizard: Wizard) {
  const values = Object.entries(BANK_OF_RECIPIENT).flatMap(([key, others]) =>
    others.map((other) => [other, textIn(wizard.details.value[key])]),
  );
  fillEmpty(wizard, Object.fromEntries(values));
}

/** A bank that was taken from the recipient goes with it. */
export function setDetail({ details }: Wizard, key: string, value: string | boolean) {
  const before = details.value[key];
  const taken = (BANK_OF_RECIPIENT[key] ?? []).filter((other) => before && details.value[other] === before);
  details.value = { ...details.value, ...Object.fromEntries([key, ...taken].map((each) => [each, value])) };
}

/** A stored member with the wizard's values. What else it holds (an address block, artwork) goes once one of `keys` changes. */
function revised(stored: object | undefined, values: Record<string, string>, keys = Object.keys(values)) {
  const before = recordIn(stored);
  return keys.every((key) => textIn(before[key]) === textIn(values[key])) ? { ...stored, ...values } : values;
}

/** Keeps whatever a stored input holds beyond the wizard's fields, such as a draft of the smart create. */
export function buildInput(wizard: Wizard): DocumentInput {
  const stored = wizard.storedInput.value;
  const asked = new Set(fieldsOfWizard(wizard).map(({ key }) => key));
  const entries = Object.entries(wizard.details.value);
  const details = Object.fromEntries(entries.filter(([key]) => asked.has(key)));
  const member = (name: (typeof MEMBERS)[number]): Record<string, string> =>
    Object.fromEntries(
      Object.entries(MEMBER_FIELDS[name]).flatMap(([key, field]) =>
        asked.has(field) ? [[key, textIn(details[field])]] : [],
      ),
    );
  const typedHeading = HEADING_FIELDS.map((key) => textIn(details[key])).find(Boolean);
  const isSameType = stored.documentType === wizard.documentType.value;
  // A draft of the smart create, which is of its own type only.
  const { body, aiGeneratedHeading }: DocumentInput = isSameType ? stored : {};
  const signers = needsWitness(wizard.documentType.value)
    ? [deponentOf({ details }, body)]
    : wizard.signatories.value.map(withSignature);
  const hasWitness = SECTION_GROUPS.witness.fields.some(({ key }) => details[key]);

  return {
    ...stored,
    body,
    aiGeneratedHeading: aiGeneratedHeading && (typedHeading ?? aiGeneratedHeading),
    documentType: wizard.documentType.value,
    details,
    company: Object.fromEntries(
      entries.filter(([key]) => key.startsWith('company')).map(([key, value]) => [key, textIn(value)]),
    ),
    // A resolution that goes with a letter would be listed under the bank that the letter was first written to.
    recipient: revised(
      isSameType || asked.has('recipientInstitution') ? stored.recipient : undefined,
      member('recipient'),
    ),
    subject: { ...stored.subject, ...member('subject') },
    loan: { ...(isSameType && stored.loan), ...member('loan') },
    legalDeclaration: { ...(isSameType && stored.legalDeclaration), ...member('legalDeclaration') },
    meeting: {
      ...stored.meeting,
      ...member('meeting'),
      directorsPresent: textIn(details.directorsPresent).split('\n').map(textIn).filter(Boolean),
    },
    witness: hasWitness ? { name: '', ...revised(stored.witness, member('witness'), ['name']) } : undefined,
    signatory: {
      ...stored.signatory,
      signatories: signers.filter(({ name }) => name.trim()),
    },
  };
}
