/*
 * Valibot schemas for creating ads, asking for a budget plan and setting up a budget pool, with
 * static types inferred from them. The three creation schemas nest by spreading: `newAdSet` takes
 * in the entries of `newAd`, and `newCampaign` those of `newAdSet`, so a field added to the
 * smallest request becomes part of the larger two. `BudgetPlan` and `DeliveryRates` are plain
 * interfaces with no schema here, so nothing in this module checks them at run time.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import {
  amount,
  longText,
  optionalText,
  positiveAmount,
  requiredName,
  shortText,
  wholeNumber,
} from '../field-shapes.ts';

/**
 * The list may be absent, but `null` is refused, because `v.optional` lets through only
 * `undefined`.
 */
const texts = v.optional(v.array(shortText));
const items = v.array(v.object({ id: shortText, name: shortText }));
/**
 * Shared by regions, cities and custom locations. `customLocations` spreads its `entries`, so it
 * has to stay a plain object schema and not a pipe.
 */
const place = v.object({
  key: optionalText,
  name: optionalText,
  countryCode: optionalText,
  radiusKm: v.optional(positiveAmount),
});

/**
 * Both ends are allowed: `degrees(90)` takes -90 and 90, but not 90.5.
 */
const degrees = (most: number) => v.optional(v.pipe(v.number(), v.minValue(-most), v.maxValue(most)));

export const geoSpecInput = v.object({
  countries: texts,
  regions: v.optional(v.array(place)),
  cities: v.optional(v.array(place)),
  customLocations: v.optional(v.array(v.object({ ...place.entries, latitude: degrees(90), longitude: degrees(180) }))),
});

/**
 * Ages are limited one by one, to 13 through 65. The keys of `positions` and `facets` may be any
 * string, so a new placement or facet passes without a change here.
 */
export const targetingInput = v.object({
  ageMin: v.optional(wholeNumber(13, 65)),
  ageMax: v.optional(wholeNumber(13, 65)),
  genders: texts,
  geoLocations: texts,
  geoSpec: v.optional(geoSpecInput),
  advantageAudience: v.optional(v.boolean()),
  includeAudienceIds: texts,
  interests: texts,
  interestNames: v.optional(items),
  locales: v.optional(items),
  keywords: v.optional(v.array(v.object({ text: shortText, matchType: shortText }))),
  placementMode: optionalText,
  positions: v.optional(v.record(v.string(), v.array(shortText))),
  facets: v.optional(v.record(v.string(), items)),
});

/**
 * The first alternative lets an empty string through, so a cleared field does not block a draft.
 * Otherwise both http and https pass in either case, with at least one character after the slashes
 * and no space anywhere.
 */
const link = v.pipe(
  longText,
  v.regex(/^$|^https?:\/\/\S+$/i, inBoth(['The link must start with https://', 'Kiungo lazima kianze na https://'])),
);

/**
 * Each card must carry its three fields, while the link of the ad itself may be left out. A card's
 * `url` can still be the empty string, which `link` accepts.
 */
export const creativeInput = v.object({
  layout: optionalText,
  headline: v.optional(shortText),
  primaryText: v.optional(longText),
  headlines: texts,
  descriptions: texts,
  longHeadline: v.optional(shortText),
  businessName: v.optional(shortText),
  destinationUrl: v.optional(link),
  callToAction: optionalText,
  mediaIds: texts,
  storyMediaId: optionalText,
  cards: v.optional(v.array(v.object({ mediaId: shortText, headline: shortText, url: link }))),
  pageId: optionalText,
  igId: optionalText,
  /** What the platform's own AI may change. */
  enhancements: texts,
});

/**
 * One list for budgets, plans and pools, so a new kind of budget added here is accepted by all of
 * them.
 */
export const budgetType = v.picklist(['daily', 'lifetime']);

/** The server restates it in the account's currency. */
const budget = v.optional(v.object({ amount: positiveAmount, currency: shortText, type: budgetType }));
/**
 * Needs a full timestamp with time and zone; a bare date fails. The check is of the format alone,
 * not of whether the moment lies ahead.
 */
const endAt = v.optional(v.pipe(v.string(), v.isoTimestamp()));

/**
 * `draftKey` is required, and through the spreads it is required for ad sets and campaigns too.
 */
export const newAd = v.object({
  /** Names what one draft makes for one target, so that sending it again makes nothing twice. */
  draftKey: shortText,
  ad: v.object({ name: requiredName(), creative: creativeInput }),
});

export const newAdSet = v.object({
  ...newAd.entries,
  adSet: v.object({ name: requiredName(), targeting: targetingInput, budget, endAt }),
});

/**
 * A budget and an end can stand on the campaign, on its ad set or on both, since each is optional
 * at either level.
 */
export const newCampaign = v.object({
  ...newAdSet.entries,
  campaign: v.object({
    adAccountId: shortText,
    name: requiredName(),
    objective: shortText,
    budget,
    endAt,
    channel: optionalText,
    searchPartners: v.optional(v.boolean()),
    displayExpansion: v.optional(v.boolean()),
    appId: optionalText,
    appStore: optionalText,
  }),
});

/**
 * At least one platform must be named. `total` uses `amount` and not `positiveAmount`, because 0
 * has a meaning here.
 */
export const planQuestion = v.object({
  objective: shortText,
  platforms: v.pipe(v.array(shortText), v.nonEmpty()),
  /** 0 asks the AI for a total. */
  total: amount,
  budgetType,
  ai: v.optional(v.boolean()),
  brief: v.optional(longText),
  currency: optionalText,
  language: optionalText,
});

/**
 * A pool moves a total between campaigns, so one id is not enough. Unlike a plan, its total must
 * be above zero.
 */
export const poolInput = v.object({
  name: requiredName(),
  objective: shortText,
  total: positiveAmount,
  budgetType,
  currency: shortText,
  campaignIds: v.pipe(v.array(shortText), v.minLength(2)),
  autoRebalance: v.boolean(),
});

/**
 * These are output types: what a value looks like after parsing, with any change the schema makes
 * already applied.
 */
export type BudgetType = v.InferOutput<typeof budgetType>;
export type GeoSpec = v.InferOutput<typeof geoSpecInput>;
export type TargetingInput = v.InferOutput<typeof targetingInput>;
export type CreativeInput = v.InferOutput<typeof creativeInput>;
export type NewAd = v.InferOutput<typeof newAd>;
export type NewAdSet = v.InferOutput<typeof newAdSet>;
export type NewCampaign = v.InferOutput<typeof newCampaign>;
export type PlanQuestion = v.InferOutput<typeof planQuestion>;
export type PoolInput = v.InferOutput<typeof poolInput>;

/**
 * Every field is optional, so a reader must cope with a plan that holds no shares at all.
 */
export interface BudgetPlan {
  shares?: { platform: string; amount: number; why?: string; reason?: string }[];
  /** Left out, because the total is below their minimum. */
  dropped?: { platform: string }[];
  ai?: boolean;
  note?: string;
  total?: number;
}

/** What one unit of the asked currency has bought lately. */
export interface DeliveryRates {
  /** `account`, `platform` where only other accounts have run, or `none`. */
  basis: string;
  days: number;
  reach?: number | undefined;
  impressions?: number | undefined;
  clicks?: number | undefined;
  results?: number | undefined;
}
