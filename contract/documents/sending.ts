import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { emailAddress, optionalText, wholeNumber } from '../field-shapes.ts';

export type Channel = 'email' | 'sms' | 'whatsapp';

export interface ChannelResult {
  status: 'sent' | 'skipped' | 'failed';
  /** A reason code, or the service's own words. */
  error?: string;
}

export type ChannelResults = Partial<Record<Channel, ChannelResult>>;

const flag = v.optional(v.boolean());
const addresses = v.optional(v.array(emailAddress));

/** What the Send Mail sheet composes. */
export const letter = v.object({
  toEmails: addresses,
  ccEmails: addresses,
  bccEmails: addresses,
  subject: optionalText,
  bodyHtml: optionalText,
  attachments: v.optional(v.array(v.object({ filename: v.string(), contentBase64: v.string() }))),
  fromMode: v.optional(v.picklist(['company', 'me'])),
});

export type Letter = v.InferOutput<typeof letter>;

export const sendDocumentRequest = v.object({
  ...letter.entries,
  documentType: v.string(),
  documentId: v.string(),
  recipientEmail: optionalText,
  recipientName: optionalText,
  recipientPhone: optionalText,
  /** A channel whose flag is absent counts as asked for. */
  notifyChannels: v.optional(v.object({ email: flag, sms: flag, whatsapp: flag })),
  /** New for every click; a repeated key is not sent on WhatsApp again. */
  sendKey: optionalText,
});

export type SendDocumentRequest = v.InferOutput<typeof sendDocumentRequest>;

export interface SentDocument {
  channelResults?: ChannelResults;
  sentChannelCount?: number;
  /** The contact that the service used; empty when it had none. */
  recipientEmail?: string;
  recipientPhone?: string;
  /** Why the request as a whole failed. */
  error?: string;
}

export const sendMessageRequest = v.object({
  ...letter.entries,
  toEmails: v.pipe(
    v.array(emailAddress),
    v.nonEmpty(inBoth(['Add at least one recipient.', 'Weka angalau mpokeaji mmoja.'])),
  ),
  recipientName: optionalText,
  /** Wraps the text in the company's marketing template, which greets and signs off. */
  branded: flag,
  messageGroup: optionalText,
  source: optionalText,
});

export const mySenderRequest = v.object({
  email: emailAddress,
  displayName: v.string(),
  host: v.pipe(v.string(), v.nonEmpty(inBoth(['The SMTP server is required.', 'Seva ya SMTP inahitajika.']))),
  port: wholeNumber(1, 65_535),
  secure: v.boolean(),
  user: v.string(),
  /** Empty keeps the stored password. */
  pass: v.string(),
});

export type MySender = v.InferOutput<typeof mySenderRequest>;

export interface SenderState {
  /** The member's own mailbox, once connected. */
  sender: (Partial<Omit<MySender, 'pass'>> & { email: string }) | null;
  signatureHtml: string;
  defaultSignatureHtml: string;
  profile: { fullName?: string; email?: string } | null;
}

export interface BrandingReply {
  branding: { companyName: string; companyEmail: string; companyLogo: string };
  tenantSmtpConfigured: boolean;
  platformFallbackAvailable: boolean;
}
