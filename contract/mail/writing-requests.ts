/*
 * Adds the mail routes for attachments, sending, drafts, signatures and transcription to the
 * shared `Requests` interface by declaration merging. Each key joins a method and a path to the
 * types of its query, body and reply, and only types are declared, so nothing runs.
 */
import type { MailPlace } from './messenger-requests.ts';
import type { OutgoingLetter } from './outgoing-letter.ts';
import type { Signature, SignatureDesign, SignatureKind, SignatureTemplate } from './signature.ts';

interface SignatureBasics {
  id?: string;
  name: string;
  html: string;
  isDefault: boolean;
}

/**
 * Posting one of these needs the mailbox, the kind and the design as well as the basics, while the
 * bare basics are also accepted by `POST /mail/signatures`.
 */
export type BuiltSignature = SignatureBasics & SignatureDesign & { mailboxEmail: string; kind: SignatureKind };

declare module '#contract/requests.ts' {
  // A key that another declaration of `Requests` gives a different type fails to compile.
  interface Requests {
    'GET /mail/messenger/messages/:uid/attachment': { query: MailPlace & { index: number; inline?: 1 }; reply: Blob };
    'GET /mail/messenger/messages/:uid/attachments.zip': { query: MailPlace; reply: Blob };

    'POST /mail/messenger/send': { body: OutgoingLetter & { fromName?: string } };
    'POST /mail/messenger/drafts': { body: OutgoingLetter };

    'GET /mail/signatures': { query: { reuseFor?: string }; reply: { signatures?: Signature[] } };
    'POST /mail/signatures': { body: SignatureBasics | BuiltSignature; updates: boolean };
    'DELETE /mail/signatures': { query: { id: string } };
    'POST /mail/signatures/preview': { body: SignatureDesign & { kind: 'html' }; reply: { html?: string } };
    'POST /mail/signatures/disclaimer': {
      body: { locale: 'en' | 'sw'; company: string; senderName: string };
      reply: { text?: string };
    };
    'POST /mail/signatures/reuse': { body: { fromId: string; toMailbox: string } };
    'GET /mail/signature-templates': { reply: { templates?: SignatureTemplate[] } };

    'POST /mail/ai/transcribe': {
      body: { locale: string; transcriptHint?: string; audioBase64?: string; audioMimeType?: string };
      reply: { transcript?: string };
    };
  }
}
