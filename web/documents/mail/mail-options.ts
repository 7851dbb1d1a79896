import type { Channel, Letter } from '#contract/documents/sending.ts';
import type { SenderApi } from './sender-api.ts';

/** What the sheet hands to `send`; it can be spread into a document send request as it is. */
export interface DocMailFields extends Required<Letter> {
  notifyChannels: Record<Channel, boolean>;
  recipientPhone: string;
}

export interface CompanyIdentity {
  companyName?: string;
  companyEmail?: string;
}

export interface LetterFacts extends CompanyIdentity {
  /** An accounting kind such as `invoice` or `sales_order`, or `message`. */
  docType: string;
  ref?: string;
  customerName?: string;
  /** Already formatted, with its currency. */
  amount?: string;
  /** The formatted due date, or a quotation's last valid day. */
  date?: string;
  subject?: string;
  /** An opening paragraph for a message, escaped by the caller. */
  bodyHtml?: string;
  messageOnly?: boolean;
  /** The marketing template will wrap the text, and greets and signs off by itself. */
  branded?: boolean;
}

export interface DocMailOptions extends LetterFacts {
  email?: string;
  phone?: string;
  smsOn?: boolean;
  waOn?: boolean;
  waLabel?: string;
  files?: File[];
  /** What to know before it goes out. */
  warning?: string | undefined;
  /** Without it the sheet offers the company's address only. */
  senderApi?: SenderApi;
  /** The sheet stays open, with what was typed, when this resolves with `any` or `ok` false, or with e-mail as `failed`. */
  send: (
    fields: DocMailFields,
    channels: Channel[],
  ) => Promise<{ any?: boolean; ok?: boolean; failed?: Channel[]; why?: string } | void>;
}
