import type { Channel } from '../documents/sending.ts';
import type { OfTenant, PageFacts, PageQuery } from '../requests.ts';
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

/** The messages of one day, channel and status. */
export interface DeliverySum extends Pick<Delivery, 'createdAt' | 'channel' | 'status'> {
  count: number;
  segmentCount: number;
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
    /**
     * Newest first. Production: all that narrows it is our own. `withSms` gives pages of every message, with the SMS that
     * no template made, and `summed` only counts them. A message of HR, recruiting or lending is listed and counted, but
     * only members who may open that module are told its subject and whom it went to. Letters written in Mail are in no
     * list.
     */
    'GET /notifications': {
      query: OfTenant & PageQuery & { channel?: string | undefined; withSms?: 1; summed?: 'day' };
      reply: { deliveries?: Delivery[]; sums?: DeliverySum[] } & PageFacts;
    };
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
