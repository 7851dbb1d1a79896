import type { OfTenant } from '../requests.ts';
import type { WhatsAppTemplate } from './whatsapp-template.ts';

export interface SenderLine {
  phoneNumberId: string;
  label?: string;
  /** Where a sandbox number can be written to as a customer. */
  sandboxUrl?: string;
}

export interface ConversationMessage {
  body: string;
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

type Addressed = { to: string; connectionId?: string | undefined; phoneNumberId?: string };

export type WhatsAppMessage = Addressed &
  (
    | { type: 'text'; text: string }
    | { type: 'template'; templateName: string; templateLanguage: string; templateComponents: FilledComponent[] }
  );

export interface ConnectReply {
  success?: boolean;
  error?: string;
  detail?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /social-media/whatsapp/connect-manual': {
      body: OfTenant & Record<'createdByUserId' | 'phoneNumberId' | 'wabaId' | 'accessToken', string>;
      reply: ConnectReply;
    };
    'POST /social-media/whatsapp/embedded-signup': {
      body: OfTenant & Record<'createdByUserId' | 'code' | 'accessToken', string>;
      reply: ConnectReply;
    };
    'GET /social-media/whatsapp/lead-senders': {
      query: OfTenant & { limit: number };
      reply: { numbers?: SenderLine[] };
    };
    'GET /social-media/whatsapp/templates': {
      query: OfTenant & { phoneNumberId: string; components?: 1 };
      reply: { templates?: WhatsAppTemplate[] };
    };
    'POST /social-media/whatsapp/send': {
      body: OfTenant & WhatsAppMessage;
      reply: { success?: boolean; message?: string; error?: string };
    };
    'GET /social-media/whatsapp/messages': {
      query: OfTenant;
      reply: { conversations: WhatsAppConversation[] };
      own: true;
    };
    'POST /social-media/whatsapp/messages/read': { body: OfTenant & { phone: string }; own: true };
    'POST /social-media/media/upload': {
      query: OfTenant;
      form: OfTenant & { file: Blob };
      reply: { url?: string; filename?: string; contentType?: string; error?: string };
    };
  }
}
