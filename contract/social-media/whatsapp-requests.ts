/*
 * Declares the typed contract of the WhatsApp endpoints: connecting a number, listing its senders,
 * managing templates and drafts, sending messages and reading conversations. The interfaces give
 * the shapes of bodies and replies, and the module declaration merges the routes into the shared
 * `Requests` map under keys of method and path. A template goes either straight to
 * `templates/create`, or through a stored draft that is later submitted by its id. Nothing here
 * runs, so no shape is checked when a reply arrives.
 */
import type { OfTenant } from '../requests.ts';
import type { ClientScope } from './social-requests.ts';
import type { TemplateDraft, TemplatePayload } from './template-payload.ts';
import type { WhatsAppTemplate } from './whatsapp-template.ts';

export interface SenderLine {
  phoneNumberId: string;
  label?: string;
  /** Where a sandbox number can be written to as a customer. */
  sandboxUrl?: string;
}

/**
 * `quotedMessageId` and `reaction` are both optional, so a plain message has neither. `isOwnReply`
 * is required and tells the two sides of a conversation apart.
 */
export interface ConversationMessage {
  messageId: string;
  body: string;
  mediaUrl?: string | undefined;
  reaction?: string | undefined;
  quotedMessageId?: string | undefined;
  isOwnReply: boolean;
  timestamp: string;
  waStatus?: string | undefined;
}

export interface WhatsAppConversation {
  phone: string;
  name: string;
  saved: boolean;
  unread: boolean;
  last: string;
  ts: string;
  connectionId?: string | undefined;
  /** Oldest first. */
  messages: ConversationMessage[];
}

/**
 * `type` is a plain string, so the compiler doesn't tie it to the field that carries the value: a
 * parameter of type `image` without `image.link` still compiles.
 */
export interface TemplateParameter {
  type: string;
  text?: string;
  coupon_code?: string;
  image?: { link: string };
  video?: { link: string };
  document?: { link: string };
}

export interface FilledComponent {
  type: 'header' | 'body' | 'button';
  sub_type?: string;
  index?: number;
  parameters: TemplateParameter[];
}

/**
 * Joined to each kind of message below, so `to` is required whatever is sent, while both ways of
 * naming the sending line may be left out.
 */
type Addressed = { to: string; connectionId?: string | undefined; phoneNumberId?: string };

/**
 * A union told apart by `type`: checking it narrows the message to the fields of that kind. A
 * reaction must name the message it answers in `contextMessageId`, and a template carries its
 * values already sorted into components.
 */
export type WhatsAppMessage = Addressed &
  (
    | { type: 'text'; text: string; messageGroup?: string }
    | { type: 'reaction'; contextMessageId: string; emoji: string }
    | { type: 'template'; templateName: string; templateLanguage: string; templateComponents: FilledComponent[] }
  );

export interface ConnectReply {
  success?: boolean;
  error?: string;
  detail?: string;
  phoneDisplay?: string;
  phoneNumberId?: string;
}

/** A refusal may come under a status of success, without `ok`. */
interface Verdict {
  /**
   * Because `ok` is optional, a caller has to test that it is true. Testing for `false` would let
   * a refusal without the field pass as a success.
   */
  ok?: boolean;
  status?: string;
}

/**
 * Interface merging adds these keys to the ones that other modules declare. A key declared twice
 * with different types is a compile error.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'POST /social-media/whatsapp/connect-manual': {
      body: OfTenant & Record<'createdByUserId' | 'phoneNumberId' | 'wabaId' | 'accessToken', string>;
      reply: ConnectReply;
    };
    'POST /social-media/whatsapp/embedded-signup': {
      body: OfTenant & { createdByUserId: string; code: string; accessToken?: string | undefined };
      reply: ConnectReply;
    };
    'GET /social-media/whatsapp/lead-senders': {
      query: OfTenant & { limit: number };
      reply: { numbers?: SenderLine[] };
    };
    'GET /social-media/whatsapp/templates': {
      query: Partial<OfTenant> & { phoneNumberId: string; components?: 1 };
      reply: { templates: WhatsAppTemplate[]; sandboxUrl?: string };
    };
    'POST /social-media/whatsapp/templates/create': {
      /**
       * The template's fields lie flat beside the tenant's here, whereas a draft keeps them
       * together under `payload`.
       */
      body: OfTenant & TemplatePayload & { phoneNumberId: string };
      reply: Verdict;
    };
    'DELETE /social-media/whatsapp/templates': { query: { phoneNumberId: string; name: string }; reply: Verdict };
    'GET /social-media/whatsapp/template-drafts': { query: OfTenant; reply: { drafts?: TemplateDraft[] } };
    'POST /social-media/whatsapp/template-drafts': {
      /**
       * `draftId` is optional, so a draft can be posted before it has an id.
       */
      body: OfTenant & { payload: TemplatePayload; draftId?: string | undefined };
      reply: Verdict;
    };
    'DELETE /social-media/whatsapp/template-drafts': { query: OfTenant & { draftId: string }; reply: Verdict };
    'POST /social-media/whatsapp/template-drafts/submit': {
      /**
       * Carries no template content: the draft is named by its id, so edits that weren't saved to
       * it first are not part of this request.
       */
      body: OfTenant & { draftId: string; phoneNumberId: string };
      reply: Verdict;
    };
    /** Production: what `POST /bulk-sms/messages` says of a `messageGroup` holds here too. It may be ignored. */
    'POST /social-media/whatsapp/send': {
      body: OfTenant & WhatsAppMessage;
      reply: { success?: boolean; message?: string; error?: string };
    };
    'GET /social-media/whatsapp/messages': {
      query: OfTenant & ClientScope;
      reply: { conversations?: WhatsAppConversation[] };
      own: true;
    };
    'POST /social-media/whatsapp/messages/read': { body: OfTenant & { phone: string }; own: true };
    /** The publish sheet sends no query. */
    'POST /social-media/media/upload': {
      query: Partial<OfTenant>;
      form: OfTenant & { file: Blob };
      reply: { url?: string; filename?: string; contentType?: string; error?: string };
    };
  }
}
