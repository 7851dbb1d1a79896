import type { OfTenant } from '../requests.ts';
import type { Channel, Letter, MySender, SenderState, SentDocument } from './sending.ts';

type ChannelFlags = { [Name in Channel]?: boolean | undefined };

interface DocumentSend extends Letter {
  documentType: string;
  documentId: string;
  /** A hint: the service looks the contact up itself. */
  recipientEmail?: string | undefined;
  /** Empty when the document names nobody. */
  recipientName: string;
  recipientPhone?: string | undefined;
  /** A channel whose flag is absent counts as asked for. */
  notifyChannels: ChannelFlags;
  /** New for every click; a repeated key is not sent on WhatsApp again. */
  sendKey: string;
}

interface PersonLetter extends Letter {
  toEmails: string[];
  recipientName?: string | undefined;
  /** Wraps the text in the company's marketing template, which greets and signs off. */
  branded?: boolean;
  messageGroup?: string;
  source?: string | undefined;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Production: an invoice's PDF names the present payment details where it holds a copy of one of the settings'
     * `formerPaymentDetails`.
     */
    'POST /email/send-document': { body: OfTenant & DocumentSend; reply: SentDocument };
    /** A letter to people, with no document of the books. */
    'POST /email/send-message': { body: OfTenant & PersonLetter; own: true };

    'GET /email/my-sender': { query: OfTenant; reply: Partial<SenderState> };
    'PUT /email/my-sender': { query: OfTenant; body: MySender };
    'DELETE /email/my-sender': { query: OfTenant };
    'PUT /email/my-signature': { query: OfTenant; body: { signatureHtml: string } };
  }
}
