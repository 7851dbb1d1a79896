/*
 * Declares the stored collections of the ads manager. They go through one helper, so they share
 * the module name and the way collection names are formed. Other files reuse that helper for
 * collections of their own, such as the media library and the rule proposals.
 */
import type { AdAccount, AdsConnection } from '#contract/ads-manager/account.ts';
import type { AutomationRule, BrandBrief, Funnel, TrackingObject } from '#contract/ads-manager/automation.ts';
import type { Ad, AdSet, Campaign } from '#contract/ads-manager/campaign.ts';
import { type Noun, RECORD_NAMES, replaced } from '#contract/record-names.ts';
import { defineAgency } from '#server/agency/define-agency.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/** A record of an ad account belongs to whichever client has that account; any other names its client itself. */
export interface Owned {
  adAccountId?: string | undefined;
  clientId?: string | undefined;
}

/**
 * Callers write both type arguments because Row cannot be inferred from the parameters, and
 * TypeScript does not infer just one of two. The id field is therefore named twice, and the
 * compiler checks that both agree.
 */
export function adsCollection<Row extends object, Id extends keyof Row & string>(noun: Noun, idField: Id) {
  // The name comes from the record's wording: 'ad account' would give 'ads-ad-account'. Changing
  // that wording would change the collection's name too.
  const name = `ads-${replaced(RECORD_NAMES[noun][0], ' ', '-')}` as const;
  return defineCollection<Row, Id>({ name, module: 'ads_manager', noun, idField });
}

export type Connection = AdsConnection & Owned & { hasAdsAccess?: boolean };
export type Account = AdAccount & { currency: string; name: string; connectionId: string };

export const agency = defineAgency('ads', 'ads_manager');
export const connections = adsCollection<Connection, 'connectionId'>('connection', 'connectionId');
export const accounts = adsCollection<Account, 'adAccountId'>('ad account', 'adAccountId');
export const campaigns = adsCollection<Campaign, 'campaignId'>('campaign', 'campaignId');
export const adSets = adsCollection<AdSet, 'adSetId'>('ad set', 'adSetId');
export const ads = adsCollection<Ad, 'adId'>('ad', 'adId');
export const trackingObjects = adsCollection<TrackingObject, 'trackingId'>('tracking object', 'trackingId');
/**
 * Owned gives a rule its clientId, which rule-runs uses to narrow the campaigns it watches.
 */
export const rules = adsCollection<AutomationRule & Owned, 'ruleId'>('rule', 'ruleId');
export const funnels = adsCollection<Funnel, 'pipelineId'>('funnel', 'pipelineId');
export const brandBriefs = adsCollection<BrandBrief & Owned, 'brandBriefId'>('brand brief', 'brandBriefId');
