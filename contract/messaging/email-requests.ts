import type { BrandingReply } from '../documents/sending.ts';
import type { OfTenant } from '../requests.ts';

export interface AddressVerdict {
  email: string;
  ok: boolean;
  reason?: string | undefined;
}

export interface SequenceStep {
  /** Stays through edits, so that nobody gets a step twice. */
  stepId?: string | undefined;
  /** Days after the lead reached the stage, or after the sequence was made if that was later. */
  delayDays: number;
  subject: string;
  body: string;
}

interface SequenceFields {
  name: string;
  audienceStage: string;
  steps: SequenceStep[];
}

export interface EmailAutomation extends Partial<SequenceFields> {
  automationId: string;
  name: string;
}

/** As the CRM sends a file. `data` is Base64. */
interface EmailAttachment {
  filename: string;
  contentType: string;
  data: string;
  size: number;
}

interface MarketingMail {
  recipients: { email: string; name?: string | undefined }[];
  subject: string;
  bodyHtml: string;
  attachments: ({ filename: string; contentBase64: string } | EmailAttachment)[];
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /email/branding': { query: OfTenant; reply: Partial<BrandingReply> };
    /** At most 500 addresses. */
    'POST /email/validate-addresses': { body: { emails: string[] }; reply: { results?: AddressVerdict[] } };
    /** One mail for each recipient. */
    'POST /email/send-marketing': {
      body: OfTenant & MarketingMail;
      reply: { sent: number; skipped: number };
      own: true;
    };
    'GET /email/automations': { query: OfTenant; reply: { automations?: EmailAutomation[] } };
    'POST /email/automations': { body: OfTenant & SequenceFields; own: true };
    'PUT /email/automations/:automationId': { body: OfTenant & SequenceFields; own: true };
    'DELETE /email/automations/:automationId': { query: OfTenant };
    /** Production: count a step's days from when the lead reached the stage, not from when it was entered. */
    'POST /email/automations/:automationId/run': { body: OfTenant; reply: { sent: number }; own: true };
  }
}
