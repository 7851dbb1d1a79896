/*
 * Serves the routes that draft, store, edit, print and send a company's business documents. A
 * stored document keeps the form's input beside what is derived from it: its category and title,
 * its wording and its reference number. The create and update routes build that record, and the
 * PDF is made from it on each request. Sending turns the document final, which from then on blocks
 * its deletion and fixes its number, while its text can still be edited.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { emailAddress, optionalLongText, optionalText } from '#contract/field-shapes.ts';
import type { BusinessDocument, DocumentInput, SendOutcome } from '#contract/filing-pro/business-document.ts';
import { categoryOf, documentTypeOf } from '#contract/filing-pro/document-types.ts';
import { findDesign } from '#contract/filing-pro/letterhead-designs.ts';
import { noticePhone } from '#contract/phone-number.ts';
import { sendEmail } from '#server/email/send-email.ts';
import { sendSms } from '#server/messaging/text-messages.ts';
import { defineArea } from '#server/platform/area.ts';
import { auditChange } from '#server/platform/audit.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { fileHeaders } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { documentPdf } from './document-pdf.ts';
import { writeDocument } from './document-texts.ts';

const documents = defineCollection<BusinessDocument, 'documentId'>({
  name: 'filing-pro-documents',
  module: 'filing_pro',
  noun: 'document',
  idField: 'documentId',
  // Short, since the page names a downloaded PDF after the id's first eight characters.
  idPrefix: 'fp',
});

/**
 * The limit of 100,000 characters holds for the body, each clarification, each detail that is not
 * a boolean, and the text edited by hand.
 */
const bodyText = v.pipe(v.string(), v.maxLength(100_000));
/**
 * Keys are open and only the values are checked, so a block such as company or loan can gain a
 * field without a change here.
 */
const texts = v.optional(v.record(v.string(), optionalText));
const signer = v.object({ name: v.string(), title: optionalLongText, signatureImage: optionalText });

/**
 * v.object drops keys that it does not list, so a new top-level input has to be added here before
 * it can reach the store or the writer.
 */
const documentInput = v.object({
  documentType: optionalText,
  aiGeneratedHeading: optionalLongText,
  headerText: optionalLongText,
  footerText: optionalLongText,
  body: v.optional(bodyText),
  company: texts,
  recipient: texts,
  subject: texts,
  loan: texts,
  legalDeclaration: texts,
  meeting: v.optional(
    v.object({
      resolutionTitle: optionalLongText,
      resolutionType: optionalLongText,
      directorsPresent: v.optional(v.array(v.string())),
    }),
  ),
  signatory: v.optional(v.object({ signatories: v.optional(v.array(signer)), mode: optionalText })),
  witness: v.optional(v.object({ ...signer.entries, postalAddress: optionalLongText, sealImage: optionalText })),
  details: v.optional(v.record(v.string(), v.union([bodyText, v.boolean()]))),
  clarifications: v.optional(v.record(v.string(), bodyText)),
});

/**
 * The type and design must be known before anything is stored. The preview route takes
 * documentInput alone, so the type given there is not held against the known ones.
 */
const saveInput = v.object({
  documentType: v.pipe(
    v.string(),
    v.check((key) => Boolean(documentTypeOf(key)), inBoth(['Unknown document type.', 'Aina ya hati haijulikani.'])),
  ),
  templateDesign: v.pipe(
    v.string(),
    v.check((key) => Boolean(findDesign(key)), inBoth(['Unknown design.', 'Muundo haujulikani.'])),
  ),
  input: documentInput,
});

/**
 * The phone number is not checked as Tanzanian here but in sendNotice, so a wrong one fails the
 * SMS alone and not the whole request.
 */
const sendInput = v.object({
  recipientEmail: emailAddress,
  ccEmail: v.optional(emailAddress),
  recipientPhone: optionalText,
  sendSms: v.optional(v.boolean(), false),
});

/**
 * On a day in 2025, a category with the code "AB" gives the prefix "AB/2025/". Code and year come
 * from the moment of the call, so a number reflects the type that the document had when it was
 * numbered.
 */
const numberFor = (context: TenantContext, typeKey: string) =>
  nextNumber(context, `${categoryOf(typeKey).code}/${today().slice(0, 4)}/`);

/**
 * Derives the category and title that are stored with the input. Creating and updating both go
 * through here, so the two follow every change of type, company or recipient.
 */
function described(context: TenantContext, { documentType, templateDesign, input }: v.InferOutput<typeof saveInput>) {
  // A company name typed into the form wins over the one in the settings, and || lets an empty one
  // fall back too. Missing parts are dropped before joining: "Reference letter", "Kili Ltd" and no
  // institution give "Reference letter — Kili Ltd".
  const names = [
    documentTypeOf(documentType)?.name,
    input.company?.companyName || readSettings(context).companyName,
    input.recipient?.institution,
  ];
  return {
    documentType,
    templateDesign,
    input,
    category: categoryOf(documentType).key,
    title: names.filter(Boolean).join(' — '),
  };
}

/**
 * Gives only the wording. The heading is not stored by these routes, and sendDocument works it out
 * again when it needs it.
 */
const writeText = (context: TenantContext, documentType: string, input: DocumentInput) =>
  writeDocument(documentType, input, readSettings(context).companyName).text;

/** A list needs what titles a document, and none of its artwork. */
function listed({ input = {}, ...document }: BusinessDocument): BusinessDocument {
  const { aiGeneratedHeading, recipient, subject, meeting, loan, legalDeclaration } = input;
  // Company, signatory and witness stay out because they can carry a logo, signatures and a seal.
  // Fields outside the input, such as generatedText, are still listed.
  const titling: DocumentInput = { aiGeneratedHeading, recipient, subject, meeting, loan, legalDeclaration };
  return { ...document, input: titling };
}

/**
 * Slashes would read as folders in a file name, so "AB/2025/7" becomes "AB-2025-7.pdf". A document
 * without a number is named "document.pdf".
 */
const pdfName = ({ referenceNumber = 'document' }: BusinessDocument) => `${referenceNumber.replaceAll('/', '-')}.pdf`;

/**
 * Reports a failure as an outcome instead of throwing, since the email has already been handed
 * over by the time this runs.
 */
function sendNotice(context: TenantContext, phone: string | undefined, body: string): SendOutcome {
  const to = noticePhone(phone);
  if (!to) return { status: 'failed', error: inBoth(['Not a Tanzanian phone number', 'Si namba ya simu ya Tanzania']) };
  // attempt hands back the refusal when sendSms is refused, for instance once the SMS balance is
  // used up, and its message becomes the outcome's error.
  const refusal = attempt(context, () => void sendSms(context, { to, body, messageGroup: 'document-send' }));
  return refusal ? { status: 'failed', error: refusal.message } : { status: 'sent' };
}

/**
 * Sending a final document again is allowed: it sends another email and, if asked for, another
 * SMS.
 */
function sendDocument(context: MemberContext, documentId: string, to: v.InferOutput<typeof sendInput>) {
  const document = documents.update(context, documentId, { status: 'final' });
  // The heading comes from the type and input, not from generatedText, so an edit of the text by
  // hand does not change the email's subject.
  const { heading } = writeDocument(document.documentType, document.input ?? {});
  const text = `${readSettings(context).companyName} has sent you document ${document.referenceNumber}: ${heading}.`;
  const letter = { toEmails: [to.recipientEmail], ccEmails: to.ccEmail ? [to.ccEmail] : undefined, subject: heading };
  sendEmail(context, letter, text, [pdfName(document)]);
  auditChange(context, documents, 'sent', document);
  // The SMS only points to the email, so it names the address where the document can be found.
  const sms = to.sendSms ? sendNotice(context, to.recipientPhone, `${text} See ${to.recipientEmail}.`) : undefined;
  // This line is reached only if sendEmail did not throw, hence the fixed status. With no SMS
  // asked for, sms stays undefined, which is different from a failed one.
  return { results: { email: { status: 'sent' }, sms } };
}

export const businessDocumentsArea = defineArea({
  modules: ['filing_pro'],
  routes: [
    serve('GET /filing-pro/documents', (context) => ({ documents: documents.list(context).toReversed().map(listed) })),
    serve('POST /filing-pro/documents/preview-text', { body: documentInput }, (context) => ({
      text: writeText(context, context.body.documentType ?? '', context.body),
    })),
    serve('POST /filing-pro/documents', { body: saveInput }, (context) => {
      const { documentType, input } = context.body;
      // These fields are set by the server and are not part of saveInput, so a client cannot
      // choose its own status or number.
      const made = {
        status: 'draft',
        referenceNumber: numberFor(context, documentType),
        generatedText: writeText(context, documentType, input),
      };
      const document = documents.insert(context, { ...described(context, context.body), ...made });
      // auditChange hands back the record, which is how the reply carries the new documentId.
      return reply(201, auditChange(context, documents, 'created', document));
    }),
    serve('GET /filing-pro/documents/:documentId', (context) => documents.get(context, context.params.documentId)),
    serve(
      'PUT /filing-pro/documents/:documentId',
      { body: v.object({ ...saveInput.entries, regenerateText: v.boolean() }) },
      (context) => {
        // The stored record is needed first: its category and status decide about the number, and
        // its text is kept unless a new one is asked for.
        const stored = documents.get(context, context.params.documentId);
        const { documentType, input, regenerateText } = context.body;
        const changes = described(context, context.body);
        // A sent document keeps the number that its recipient knows it by.
        const keepsNumber = changes.category === stored.category || stored.status === 'final';
        // A draft that moves to another category gets a new number, because the prefix carries the
        // category's code. Without regenerateText the title and input change while the wording
        // stays, which protects edits made by hand.
        const document = documents.update(context, stored.documentId, {
          ...changes,
          referenceNumber: keepsNumber ? stored.referenceNumber : numberFor(context, documentType),
          generatedText: regenerateText ? writeText(context, documentType, input) : stored.generatedText,
        });
        return auditChange(context, documents, 'updated', document);
      },
    ),
    serve('PATCH /filing-pro/documents/:documentId/text', { body: v.object({ text: bodyText }) }, (context) =>
      documents.update(context, context.params.documentId, { generatedText: context.body.text }),
    ),
    serve('DELETE /filing-pro/documents/:documentId', (context) => {
      // Read before the removal, because the audit entry below still needs the whole record.
      const document = documents.get(context, context.params.documentId);
      const { documentId, status } = document;
      // The removal below relies on refuse throwing and so ending the request here.
      if (status === 'final')
        refuse(409, 'document_is_final', [
          'A document that has been sent cannot be deleted.',
          'Hati iliyotumwa haiwezi kufutwa.',
        ]);
      documents.remove(context, documentId);
      auditChange(context, documents, 'deleted', document);
      return { ok: true };
    }),
    serve('GET /filing-pro/documents/:documentId/pdf', (context) => {
      const document = documents.get(context, context.params.documentId);
      return new Response(documentPdf(context, document), {
        // Unlike a stored file, it changes with every edit.
        headers: { ...fileHeaders('application/pdf', pdfName(document)), 'cache-control': 'no-store' },
      });
    }),
    serve('POST /filing-pro/documents/:documentId/send', { body: sendInput }, (context) =>
      sendDocument(context, context.params.documentId, context.body),
    ),
  ],
});
