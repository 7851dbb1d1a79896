import type { Channel } from '../documents/sending.ts';
import type { OfTenant } from '../requests.ts';
import type { TemplateFields } from './templates.ts';

export interface NotificationTemplate {
  id: string;
  key?: string;
  name?: string;
  body: string;
  category?: string | undefined;
  channels?: Channel[];
  variables?: string[];
}

export interface Delivery {
  createdAt?: string;
  sentAt?: string;
  dispatchedAt?: string;
  channel?: string;
  recipientPhone?: string | undefined;
  recipientEmail?: string | undefined;
  renderedSubject?: string | undefined;
  templateKey?: string | undefined;
  provider?: string;
  status?: string;
  messageId?: string | undefined;
}

interface TemplatedMessage {
  templateKey: string;
  channel: Channel;
  recipientPhone: string;
  recipientEmail?: string | undefined;
  recipientName?: string;
  /** Without them it is a test, which the server fills with samples. */
  variables?: Record<string, string | number>;
  priority?: string;
  metadata?: object;
  requestedByUserId?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /notifications': { query: OfTenant; reply: { deliveries?: Delivery[] } };
    /** Production: a text that is still a built-in one reads and goes out in the language of whoever uses it. */
    'GET /notifications/templates': { reply: { templates: NotificationTemplate[] } };
    'POST /notifications/templates': { body: OfTenant & TemplateFields };
    'PUT /notifications/templates': { body: OfTenant & TemplateFields };
    /**
     * Production: a member of Teamwork alone may send `task_assigned`, by SMS or WhatsApp, to the number of a colleague,
     * and nothing else.
     */
    'POST /notifications/send': { body: OfTenant & TemplatedMessage };
  }
}
