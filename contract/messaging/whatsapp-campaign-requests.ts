/*
 * Types the requests for WhatsApp campaigns and opt-outs, adding them to the shared `Requests`
 * table. A campaign is saved first, which yields its `campaignId`; preview and execute then take
 * that id in their path. Preview answers with a `CampaignCheck`, and execute with the number
 * queued.
 */
import type { OfTenant } from '../requests.ts';
import type { HeaderFormat } from '../social-media/whatsapp-template.ts';

export interface WhatsAppCampaignFields {
  /**
   * Optional here because a campaign not yet saved has no id; `WhatsAppCampaign` makes it
   * required.
   */
  campaignId?: string | undefined;
  name: string;
  phoneNumberId: string;
  templateName: string;
  templateLanguage: string;
  templateCategory: string;
  headerFormat: HeaderFormat;
  bodyParams: string[];
  groupKeys: string[];
  requireOptIn: boolean;
  sendWindowStartHour: number;
  sendWindowEndHour: number;
  dailyLimitOverride?: number | undefined;
  requestedByUserId: string;
  headerMediaUrl?: string | undefined;
  headerMediaFilename?: string | undefined;
  headerText?: string | undefined;
}

export interface WhatsAppCampaign extends WhatsAppCampaignFields {
  campaignId: string;
  status: 'draft' | 'sending' | 'completed' | 'failed';
  /** Why it ended before everybody had been messaged. */
  failureReason?: string;
  queuedCount: number;
  sentCount: number;
  createdAt: string;
}

export type AudienceVerdict =
  | 'eligible'
  | 'no_opt_in'
  | 'opted_out'
  | 'marketing_frequency_cap'
  | 'duplicate'
  | 'invalid_phone';

/**
 * A verdict may be missing, so a reader needs a fallback such as 0 before adding counts up.
 */
export type AudienceCounts = Partial<Record<AudienceVerdict, number>>;

export interface Headroom {
  /**
   * May be null, so test it before doing arithmetic with it.
   */
  dailyLimit: number | null;
  usedToday: number;
  remainingToday: number;
  estimatedDays: number;
}

export interface CampaignCheck {
  /**
   * Every field of the check is optional: an absent `valid` is not the same as false.
   */
  valid?: boolean;
  error?: string | undefined;
  counts?: AudienceCounts;
  headroom?: Headroom;
  quality?: { blocksMarketing?: boolean; rating?: string };
  template?: { name?: string; status?: string; category?: string | undefined } | undefined;
}

export interface OptOut {
  phone: string;
  /**
   * Any string when read, though the request that adds an opt-out accepts only `manual`.
   */
  source: string;
  optedOutAt: string;
}

/**
 * Merges with the existing interface instead of replacing it, so each key must be new to the table
 * or have the identical type.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /whatsapp/campaigns': { query: OfTenant; reply: { campaigns?: WhatsAppCampaign[] }; own: true };
    /** Production: refuse to change one that is being sent with the code `already_sent`. */
    'POST /whatsapp/campaigns': { body: OfTenant & WhatsAppCampaignFields; reply: { campaignId: string } };
    'POST /whatsapp/campaigns/:campaignId/preview': { body: OfTenant; reply: CampaignCheck };
    /** A refusal because of the audience carries `counts`. */
    'POST /whatsapp/campaigns/:campaignId/execute': { body: OfTenant; reply: { queued: number } };
    'GET /whatsapp/opt-outs': { query: OfTenant; reply: { optOuts?: OptOut[] } };
    'POST /whatsapp/opt-outs': { body: OfTenant & { phone: string; source: 'manual' } };
    'DELETE /whatsapp/opt-outs/:phone': { query: OfTenant; own: true };
  }
}
