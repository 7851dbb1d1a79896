import { signal } from '@preact/signals';
import {
  deponentOf,
  type DocumentInput,
  type Recipient,
  type SignatureEntry,
  type Signer,
} from '#contract/filing-pro/business-document.ts';
import { needsAttendees, needsRecipient, needsWitness } from '#contract/filing-pro/document-types.ts';
import { designForType } from '#contract/filing-pro/letterhead-designs.ts';
import { textIn } from '../ai-replies.ts';
import { createDocumentSave } from '../document-requests.ts';
import { companyFields, savedDefault, startingDesign } from '../letterhead-settings.ts';
import { currentPerson, currentSettings, defaultSignatoryName, withSignature } from '../signatures.ts';
import { type Answers, type Question, recipientFacts } from './interview.ts';
import type { PickedSigner } from './kept-signers.ts';

/** What a saved default fills in. */
const LOOK = ['template', 'headerText', 'footerText', 'signatureName'] as const;
const PLAIN_LOOK = { template: 'vexla_classic', headerText: '', footerText: '', signatureName: '' };

export function createSmartDraft(documentType: string) {
  return {
    documentType: signal(documentType),
    aiPicked: signal(false),
    /** The person has chosen the type, and the AI may not choose again. */
    isOverridden: signal(false),
    template: signal(PLAIN_LOOK.template),
    purpose: signal(''),
    heading: signal(''),
    body: signal(''),
    recipient: signal<Recipient>(),
    lacksRecipient: signal(false),
    /** Each tells whether a search box holds a text that was not chosen. */
    leftOver: new Set<() => string | undefined>(),
    signatories: signal<PickedSigner[]>([]),
    signatoryMode: signal('single'),
    witness: signal<SignatureEntry & Pick<PickedSigner, 'isUnsigned'>>(),
    attendees: signal<PickedSigner[]>([]),
    resolutionType: signal(''),
    /** By document type. */
    clarifications: signal<Record<string, Answers>>({}),
    aiQuestions: signal<Question[]>([]),
    docId: signal<string>(),
    /** What the stored document was last saved from. */
    savedContent: signal(''),
    generating: signal(false),
    isClosed: signal(false),
    headerText: signal(''),
    footerText: signal(''),
    signatureName: signal(''),
    /** The look that was filled in last. Whatever differs from it was chosen or typed. */
    filledLook: signal(PLAIN_LOOK),
    save: createDocumentSave(),
  };
}

export type SmartDraft = ReturnType<typeof createSmartDraft>;

export function applySavedDefault(draft: SmartDraft, { keepsEdits = false } = {}) {
  const settings = currentSettings();
  const saved = savedDefault(settings, draft.documentType.value);
  const look = {
    ...saved,
    template: startingDesign(settings, draft.documentType.value),
    signatureName: saved.signatureName || defaultSignatoryName(),
  };
  for (const key of LOOK) {
    if (!keepsEdits || draft[key].value === draft.filledLook.value[key]) draft[key].value = look[key];
  }
  draft.filledLook.value = look;
}

export function changeType(draft: SmartDraft, typeKey: string) {
  draft.documentType.value = typeKey;
  draft.template.value = designForType(draft.template.value, typeKey);
}

/** The deponent of an affidavit; else those picked, the directors present at a resolution, or the default signatory. */
export function signersOf(draft: SmartDraft): Signer[] {
  if (needsWitness(draft.documentType.value))
    return [deponentOf({ signatory: { signatories: draft.signatories.value } }, draft.body.value)];
  if (draft.signatories.value.length > 0) return draft.signatories.value;
  if (needsAttendees(draft.documentType.value) && draft.attendees.value.length > 0) return draft.attendees.value;
  const name = draft.signatureName.value.trim();
  return name ? [withSignature({ name, title: name === currentPerson()?.name ? currentPerson()?.title : '' })] : [];
}

export function directorsOf(draft: SmartDraft): string[] {
  return (draft.attendees.value.length > 0 ? draft.attendees : draft.signatories).value.map(({ name }) => name);
}

/** The block is what is printed. Its parts let the wizard edit the address later. */
function addresseeOf(recipient: Recipient): DocumentInput['recipient'] {
  const { rawBlock, email, phone } = recipient;
  const { institution, contactTitle, branch } = recipientFacts(recipient);
  const isNamed = (line: string) => [institution, contactTitle, branch].includes(line);
  const address = rawBlock
    .split('\n')
    .map(textIn)
    .filter((line) => line && !isNamed(line))
    .join(', ');
  return { institution, title: contactTitle, branch, address, rawBlock, email, phone };
}

function witnessOf({ personName, qualification, title, postalAddress, signatureImage, sealImage }: SignatureEntry) {
  return { name: personName, title: qualification || title, postalAddress, signatureImage, sealImage };
}

export function buildSmartInput(draft: SmartDraft): DocumentInput {
  const documentType = draft.documentType.value;
  const recipient = needsRecipient(documentType) ? draft.recipient.value : undefined;
  const witness = needsWitness(documentType) ? draft.witness.value : undefined;
  return {
    documentType,
    aiGeneratedHeading: draft.heading.value,
    body: draft.body.value,
    company: companyFields(currentSettings()),
    subject: { purpose: draft.purpose.value },
    recipient: recipient && addresseeOf(recipient),
    meeting: needsAttendees(documentType)
      ? { resolutionType: draft.resolutionType.value, directorsPresent: directorsOf(draft) }
      : undefined,
    signatory: {
      signatories: signersOf(draft).map(({ name, title, signatureImage }) => ({ name, title, signatureImage })),
      mode: draft.signatoryMode.value,
    },
    witness: witness && witnessOf(witness),
    clarifications: draft.clarifications.value[documentType],
    headerText: draft.headerText.value,
    footerText: draft.footerText.value,
  };
}

const ARTWORK = new Set(['signatureImage', 'sealImage']);

/**
 * The company's own details are left out, since a change in the settings is no edit of the document. So are signatures:
 * their names stand for them.
 */
export const contentOf = (draft: SmartDraft) =>
  JSON.stringify([draft.template.value, { ...buildSmartInput(draft), company: undefined }], (key, value) =>
    ARTWORK.has(key) ? undefined : value,
  );

export const hasUnsavedWork = (draft: SmartDraft) =>
  draft.purpose.value.trim() !== '' && contentOf(draft) !== draft.savedContent.value;
