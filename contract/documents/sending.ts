import * as v from 'valibot';

export type Channel = 'email' | 'sms' | 'whatsapp';

export interface ChannelResult {
  status: 'sent' | 'skipped' | 'failed';
  /** A reason code, or the service's own words. */
  error?: string;
}

export type ChannelResults = Partial<Record<Channel, ChannelResult>>;

const text = v.optional(v.pipe(v.string(), v.trim()));
const flag = v.optional(v.boolean());
const address = v.pipe(v.string(), v.trim(), v.regex(/^[^\s@]+@[^\s@]+\.[^\s@]+$/, 'Not a valid email address.'));
const addresses = v.optional(v.array(address));

/** What the Send Mail sheet composes. */
const letter = v.object({
  toEmails: addresses,
  ccEmails: addresses,
  bccEmails: addresses,
  subject: text,
  bodyHtml: text,
  attachments: v.optional(v.array(v.object({ filename: v.string(), contentBase64: v.string() }))),
  fromMode: v.optional(v.picklist(['company', 'me'])),
});

export type Letter = v.InferOutput<typeof letter>;

export const sendDocumentRequest = v.object({
  ...letter.entries,
  documentType: v.string(),
  documentId: v.string(),
  recipientEmail: text,
  recipientName: text,
  recipientPhone: text,
  /** A channel whose flag is absent counts as asked for. */
  notifyChannels: v.optional(v.object({ email: flag, sms: flag, whatsapp: flag })),
  /** New for every click; a repeated key is not sent on WhatsApp again. */
  sendKey: text,
});

export type SendDocumentRequest = v.InferOutput<typeof sendDocumentRequest>;

export interface SendDocumentReply {
  channelResults: ChannelResults;
  sentChannelCount: number;
  /** The contact that the service used; empty when it had none. */
  recipientEmail: string;
  recipientPhone: string;
}

export const sendMessageRequest = v.object({
  ...letter.entries,
  toEmails: v.pipe(v.array(address), v.nonEmpty('Add at least one recipient.')),
  recipientName: text,
  /** Wraps the text in the company's marketing template, which greets and signs off. */
  branded: flag,
  messageGroup: text,
  source: text,
});

export const mySenderRequest = v.object({
  email: address,
  displayName: v.string(),
  host: v.pipe(v.string(), v.nonEmpty('The SMTP server is required.')),
  port: v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(65_535)),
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
