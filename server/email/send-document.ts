/*
 * Sends a stored document to its customer or supplier by email, SMS and WhatsApp, and reports a
 * result for each channel. The document comes from a finder registered for its type, or from the
 * accounting book when there is none. Contacts and wording are then worked out once and shared by
 * the channels. Each channel runs through attempt, so a refusal becomes a result, and the document
 * is told when its email went out.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { shownSettlement } from '#contract/accounting/shown-sums.ts';
import { inBoth } from '#contract/both-languages.ts';
import { documentNames } from '#contract/documents/document-type.ts';
import type { Channel, ChannelResult, SendDocumentRequest } from '#contract/documents/sending.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { customers, vendors } from '#server/accounting/parties/party-books.ts';
import { sendSms, sendWhatsApp } from '#server/messaging/text-messages.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { letterText, sendEmail } from './send-email.ts';

/** What sending needs to know of a stored document. */
export interface SendableDocument {
  referenceNumber: string;
  /** In the customer book or the supplier book. */
  partyId: string | undefined;
  email?: string | undefined;
  phone?: string | undefined;
  /** What is left to pay on it, with its currency. */
  owed?: string | undefined;
  /** Keeps on the document that it went out by e-mail. */
  noteMailed?: () => unknown;
}

type FindDocument = (context: MemberContext, documentId: string) => SendableDocument;

/**
 * Filled by defineSendableDocuments. A type must be registered before it is sent, as an
 * unregistered one is looked up in the accounting book. Registering a type again replaces its
 * finder.
 */
const sources = new Map<string, FindDocument>();

/** For an area that keeps documents of a type outside the accounting book, such as purchase orders. */
export function defineSendableDocuments(documentType: string, find: FindDocument): void {
  sources.set(documentType, find);
}

/**
 * Gives text for unpaid invoices alone; a settled invoice or another type gives undefined, and the
 * message then leaves out the balance sentence. An invoice of 18,000 in the base currency with
 * 8,000 paid gives 'TSh 10,000', while other currencies show their code.
 */
function owedOn(document: AccountingDocument): string | undefined {
  const { outstandingAmount } = shownSettlement(document, document.currencyCode);
  if (document.documentType !== 'invoice' || outstandingAmount <= 0) return undefined;
  const currency = document.currencyCode === BASE_CURRENCY ? 'TSh' : document.currencyCode;
  return `${currency} ${outstandingAmount.toLocaleString('en-US')}`;
}

const accountingDocument: FindDocument = (context, documentId) => {
  // Looked up through the branch scope of the member, and not straight from the collection.
  const document = getInScope(context, documents, documentId);
  const { referenceNumber, customerId, customerEmail, customerPhone } = document;
  return {
    referenceNumber,
    partyId: customerId,
    email: customerEmail,
    phone: customerPhone,
    owed: owedOn(document),
  };
};

const whatsAppSends = defineCollection<{ sendKey: string }, 'sendKey'>({
  name: 'whatsapp-send-keys',
  module: 'messaging',
  noun: 'send key',
  idField: 'sendKey',
});

/**
 * The key is recorded after the send, so a refused send leaves no key behind and can be tried
 * again. A repeated key returns quietly, and attempt reports it as sent. Without a key nothing is
 * recorded, and each request sends.
 */
function once(context: MemberContext, sendKey: string | undefined, send: () => void): void {
  if (whatsAppSends.find(context, sendKey)) return;
  send();
  if (sendKey) whatsAppSends.insert(context, { sendKey });
}

/** One channel's refusal is its own result, and does not stop the others. */
function attempt(send: () => unknown): ChannelResult {
  // The send is not awaited, so it has to refuse by throwing at once. Errors other than a Refusal
  // are passed on and end the whole request.
  try {
    send();
    return { status: 'sent' };
  } catch (error) {
    if (error instanceof Refusal) return { status: 'failed', error: error.error };
    throw error;
  }
}

export function sendDocument(context: MemberContext, request: SendDocumentRequest) {
  const document = (sources.get(request.documentType) ?? accountingDocument)(context, request.documentId);
  // The party id may belong to either book, so customers are tried first and then vendors.
  const party = customers.find(context, document.partyId) ?? vendors.find(context, document.partyId);
  // What the request names comes first, then the party's current contact, then the one on the
  // document. The || operator also passes over empty strings, and an empty result makes the
  // channel skip.
  const recipientEmail = request.toEmails?.[0] || request.recipientEmail || party?.email || document.email || '';
  const recipientPhone = request.recipientPhone || party?.phone || document.phone || '';

  const { referenceNumber, owed } = document;
  const [english, swahili] = documentNames(request.documentType);
  const [sender, recipient] = [companyOf(context).displayName, request.recipientName || party?.displayName];
  const subject =
    request.subject ||
    inBoth([`${english} ${referenceNumber} from ${sender}`, `${swahili} ${referenceNumber} kutoka ${sender}`]);
  // This sentence is the SMS and WhatsApp text, and also the letter when the request brings no
  // body of its own.
  const body = inBoth([
    `Dear ${recipient || 'Customer'}, here is ${english} ${referenceNumber} from ${sender}.${owed ? ` Balance due: ${owed}.` : ''}`,
    `Ndugu ${recipient || 'Mteja'}, hii hapa ${swahili.toLowerCase()} ${referenceNumber} kutoka ${sender}.${owed ? ` Deni: ${owed}.` : ''}`,
  ]);
  const pdf = [`${document.referenceNumber}.pdf`];
  // Only an explicit false leaves the PDF out, so an unset setting still attaches it. This
  // concerns invoices sent by email; WhatsApp gets the PDF either way.
  const omitsPdf = request.documentType === 'invoice' && readSettings(context).invoiceAttachPdfToEmail === false;
  const letter = { ...request, subject, toEmails: request.toEmails?.length ? request.toEmails : [recipientEmail] };
  const text = { to: recipientPhone, body, messageGroup: 'document-send', aboutId: request.documentId };

  // A channel is on unless the request sets it to false, so leaving out notifyChannels tries each
  // one that has a contact. A customer with just a phone gets 'skipped' for email.
  const on = (channel: Channel, contact: string, send: () => unknown): ChannelResult =>
    contact && request.notifyChannels?.[channel] !== false ? attempt(send) : { status: 'skipped' };
  const channelResults = {
    email: on('email', recipientEmail, () =>
      sendEmail(context, letter, letterText(request.bodyHtml) || body, omitsPdf ? [] : pdf, {
        aboutId: request.documentId,
      }),
    ),
    sms: on('sms', recipientPhone, () => sendSms(context, text)),
    whatsapp: on('whatsapp', recipientPhone, () =>
      once(context, request.sendKey, () => sendWhatsApp(context, text, pdf)),
    ),
  };

  // Runs on a real email send alone, and finders that have nothing to note leave the method out.
  if (channelResults.email.status === 'sent') document.noteMailed?.();

  // Skipped and failed channels do not count: email and SMS sent with WhatsApp switched off gives
  // 2.
  const sentChannelCount = Object.values(channelResults).filter(({ status }) => status === 'sent').length;
  return { channelResults, sentChannelCount, recipientEmail, recipientPhone };
}
