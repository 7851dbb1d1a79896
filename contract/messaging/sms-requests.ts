import type { SmsHistory, SmsRecipient } from '../documents/sms-history.ts';
import type { OfTenant } from '../requests.ts';
import type { AudienceGroup } from './audience.ts';

export interface NewSmsCampaign {
  name: string;
  audienceSegment: string;
  groupKeys: string[];
  estimatedRecipients: number;
  senderId: string;
  body: string;
  scheduledFor?: string | undefined;
  requestedByUserId: string;
}

export interface SmsCampaign extends Partial<NewSmsCampaign> {
  campaignId?: string;
  id?: string;
  _id?: string;
  deliveredCount?: number;
  failedCount?: number;
  skippedCount?: number;
  /** Why a scheduled campaign could not go out. */
  failureReason?: string | undefined;
  createdAt?: string;
  /** When it went out. Production: may be absent. */
  executedAt?: string;
  status?: string;
}

export interface CampaignResult {
  dispatched: number;
  skipped: number;
  failed: number;
}

export interface ListedSms {
  messageId?: string;
  recipientPhoneNumber: string;
  status?: string;
  createdAt?: string;
  sentAt?: string;
  segmentCount?: number;
  provider?: string | { displayName?: string };
}

export interface ReportColumn {
  key: string;
  label: string;
  /** A weight beside the other columns', 1 when absent. */
  width?: number;
  align?: string;
}

export type ReportRow = Record<string, string | number | undefined>;

export interface DeliveryReport {
  meta: [label: string, value: string | number][];
  columns: ReportColumn[];
  rows: ReportRow[];
}

export interface ReportQuery {
  /** `json` for a preview; `xlsx`, `pdf` and `csv` answer with the file. */
  format: string;
  from?: string | undefined;
  to?: string | undefined;
  companyName?: string | undefined;
  preparedBy?: string | undefined;
}

export interface SmsReceipt {
  status?: string;
  provider?: { displayName?: string };
  providerStatus?: { name?: string; groupName?: string };
  providerSendReference?: string;
}

interface ReportEntry<Filters = unknown> {
  query: OfTenant & ReportQuery & Filters;
  reply: { report?: DeliveryReport } | Response;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Production: whoever may not open HR reads nothing of an SMS that HR or recruiting has sent, nor lending's without
     * lending: neither the text nor whom it went to. So it is in each list, report and file of this table.
     */
    'GET /bulk-sms/recipients/:phone/history': {
      query: OfTenant & { limit: number; from?: string; to?: string };
      reply: Partial<SmsHistory>;
    };
    'GET /messaging/contact-groups': { query: OfTenant & { channel?: 'email' }; reply: { groups?: AudienceGroup[] } };
    /**
     * Production: refuse a member who holds no module that deals with outsiders, here and for letters and WhatsApp. The
     * `messageGroup` names the screen: `hr-…`, `recruiting-…` and `microfinance-…` are for members of that module alone.
     */
    'POST /bulk-sms/messages': {
      /** Without `senderId` the company's saved sender name is used. The last is a law firm's test message. */
      body:
        | (OfTenant & { recipientPhoneNumber: string; senderId: string; body: string; requestedByUserId: string })
        | (OfTenant & { recipientPhoneNumber: string; body: string; messageGroup: string; requestedByUserId: string })
        | (OfTenant & { to: string; body: string });
      reply: SmsReceipt;
    };
    /** From a given sender: an invitation goes out under the platform's own. */
    'POST /messaging/bulk-sms/send': {
      body: OfTenant & { recipientPhoneNumber: string; message: string; senderId: string };
    };
    'GET /bulk-sms/messages': { query: OfTenant; reply: { messages?: ListedSms[] } };
    'POST /bulk-sms/messages/:messageId/check-status': {
      body: OfTenant;
      reply: { message?: { status?: string }; deliveryReport?: { status?: string } };
    };
    'GET /bulk-sms/campaigns': { query: OfTenant; reply: { campaigns?: SmsCampaign[] } };
    /** Production: one that would go out more than 12 hours after `scheduledFor` ends as `failed`. */
    'POST /bulk-sms/campaigns': { body: OfTenant & NewSmsCampaign; reply: { campaignId: string } };
    /** Production: refuse with the code `already_sent` once it is being sent. */
    'PUT /bulk-sms/campaigns/:campaignId': { body: OfTenant & NewSmsCampaign; own: true };
    'DELETE /bulk-sms/campaigns/:campaignId': {};
    'POST /bulk-sms/campaigns/:campaignId/execute': {
      body: OfTenant & { groupKeys?: string[]; senderId?: string };
      reply: CampaignResult;
    };
    'GET /bulk-sms/recipients': {
      query: OfTenant & { q: string; limit: number };
      reply: { recipients?: SmsRecipient[] };
    };
    'GET /bulk-sms/reports/campaigns': ReportEntry;
    'GET /bulk-sms/reports/campaigns/:campaignId': ReportEntry;
    'GET /bulk-sms/reports/recipients/:phone': ReportEntry<{ state?: string; query?: string }>;
    'GET /bulk-sms/retention': { query: OfTenant; reply: { retention?: { years?: number } } };
  }
}
