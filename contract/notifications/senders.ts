import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { isEmailAddress } from '../email-address.ts';
import { requiredText, wholeNumber } from '../field-shapes.ts';

const password = v.pipe(v.string(), v.nonEmpty(inBoth(['The password is required.', 'Nenosiri linahitajika.'])));
const port = wholeNumber(1, 65_535);

export const smsCredentials = v.object({
  provider: v.picklist(['nextsms', 'beam', 'twilio']),
  username: requiredText(inBoth(['The user name is required.', 'Jina la mtumiaji linahitajika.'])),
  password,
  senderName: requiredText(inBoth(['The sender name is required.', 'Jina la mtumaji linahitajika.'])),
  /** A Twilio account for numbers outside Tanzania, beside the gateway that is already saved. */
  international: v.optional(v.boolean(), false),
});

export type SmsCredentials = v.InferInput<typeof smsCredentials>;
export type SmsProvider = v.InferOutput<typeof smsCredentials>['provider'];

export interface SmsSender {
  provider: SmsProvider;
  senderName: string;
  maskedUsername: string;
}

export const mailboxAddress = v.pipe(
  v.string(),
  v.trim(),
  v.check(isEmailAddress, inBoth(['Not a valid email address.', 'Barua pepe si sahihi.'])),
);

export const emailCredentials = v.object({
  provider: v.string(),
  user: mailboxAddress,
  password,
  host: requiredText(inBoth(['The outgoing server is required.', 'Seva ya kutuma barua inahitajika.'])),
  port,
  secure: v.boolean(),
  imapHost: v.optional(v.string(), ''),
  imapPort: v.optional(port, 993),
});

export type EmailCredentials = v.InferInput<typeof emailCredentials>;
export type EmailSender = Omit<v.InferOutput<typeof emailCredentials>, 'password'>;

/** The company's own senders. Passwords never come back. */
export interface NotificationSettings {
  sms?: SmsSender | undefined;
  twilio?: { connected: boolean };
  email?: EmailSender | undefined;
}

/** Gateways answer a figure, or a text that has its own unit. */
export type Balance = number | string | null;

export interface GatewayBalance {
  provider?: string;
  balance?: Balance;
  twilio?: { connected?: boolean; balance?: Balance } | null | undefined;
}

export interface MailDiscovery {
  smtpHost?: string;
  smtpPort?: number;
  secure?: boolean;
  imapHost?: string;
  imapPort?: number;
  reachable?: boolean;
  detail?: string;
}

export interface SendingDomain {
  domain: string;
  /** `verified`, `failed`, or anything else while it is pending. */
  spfStatus?: string;
  dmarcStatus?: string;
  dnsRecords?: { dmarc?: { value?: string } };
  /** What the last check found, in words. */
  detail?: string;
}
