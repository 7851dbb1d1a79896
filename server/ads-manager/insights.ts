/*
 * Plays the sandbox's ad delivery and sums it up for the console. Each day, a live campaign's
 * spend is worked out from its budget, turned into impressions, clicks and results, and stored as
 * one played day. Those days feed back into the next day's spend, because a lifetime budget is
 * reduced by what was already played. Reading goes through the synced days, which are then added
 * up by account, campaign, ad set and ad.
 */
import { type Campaign, isLive, platformOf } from '#contract/ads-manager/campaign.ts';
import { addCounts, type Counts, type InsightPeriod, type InsightRow } from '#contract/ads-manager/insight.ts';
import { calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { Where } from '#server/platform/store/collection.ts';
import { budgetHolders } from './delivery.ts';
import { shillingsPer } from './guardrails.ts';
import { type Account, accounts, ads, adsCollection, campaigns } from './records.ts';

/** One campaign's delivery on one day, as the sandbox platform holds it. */
export interface PlayedDay {
  dayId: string;
  date: string;
  campaignId: string;
  adAccountId: string;
  platform: string;
  currency: string;
  spend: number;
  impressions: number;
  clicks: number;
  metrics: Counts;
  /** The ads that ran, which share the figures equally. */
  ads: { adId: string; adSetId: string }[];
  /** The console sees a day only after a sync. */
  isSynced: boolean;
  /** The bill that the fee on it stands in. */
  billId?: string | undefined;
}

export const playedDays = adsCollection<PlayedDay, 'dayId'>('played day', 'dayId');

const SHILLINGS_PER_IMPRESSION = 5;
const CLICK_RATE = 0.02;
export const REACH_RATE = 0.7;
const PURCHASE_SHILLINGS = 60_000;
const OPEN_ENDED_DAYS = 30;

/** Each goal's result type, and how many of them one impression brings. */
const RESULTS: Partial<Record<string, [type: string, rate: number]>> = {
  messages: ['conversations', 0.003],
  leads: ['leads', 0.002],
  sales: ['purchases', 0.0004],
  awareness: ['reach', REACH_RATE],
  video_views: ['thruplays', 0.12],
  engagement: ['engagements', 0.04],
  app_installs: ['installs', 0.002],
};

/**
 * All figures follow from the spend. At a rate of 1, a spend of 100,000 gives 20,000 impressions
 * and 400 clicks; with the sales goal that is 8 purchases worth 480,000.
 */
function figuresFor({ objective = '', platform }: Campaign, spend: number, currency: string) {
  const impressions = Math.round((spend * shillingsPer(currency)) / SHILLINGS_PER_IMPRESSION);
  const clicks = Math.round(impressions * CLICK_RATE);
  // A goal that is not in the table counts link clicks at the click rate, so its results equal the
  // clicks.
  const [type, rate] = RESULTS[objective] ?? ['link_clicks', CLICK_RATE];
  const results = Math.round(impressions * rate);
  const metrics: Counts = { [`r:${type}`]: results, linkClicks: clicks };
  if (platform !== 'google') metrics.reactions = Math.round(clicks / 2);
  if (type === 'thruplays') metrics.videoViews = results * 3;
  // The purchase price is in shillings, so the value is divided back into the account's currency.
  if (type === 'purchases') metrics.purchaseValue = roundMoney((results * PURCHASE_SHILLINGS) / shillingsPer(currency));
  return { spend, impressions, clicks, metrics };
}

/** A lifetime budget is spread over the days that remain, and stops when it is used up. */
function daySpend(context: TenantContext, campaign: Campaign, date: string): number {
  const holders = budgetHolders(context, campaign).filter(isLive);
  const budget = sumBy(holders, ({ budgetTzs }) => budgetTzs);
  // With no live budget holder this also returns, with a sum of nothing, and the caller skips the
  // day.
  if (holders.every(({ budgetType }) => budgetType !== 'lifetime')) return budget;
  const played = playedDays.list(context, { campaignId: campaign.campaignId });
  // The end day itself still counts, hence the 1 added. With 300,000 budgeted, 100,000 spent and
  // the end three days off, four days remain and this day gets 50,000. Without an end date, each
  // day already played takes one off the thirty.
  const daysLeft = campaign.endAt
    ? daysBetween(date, calendarDay(campaign.endAt)) + 1
    : OPEN_ENDED_DAYS - played.length;
  // At least one day keeps the divisor above zero: after thirty open-ended days, whatever is left
  // goes in one day.
  return roundMoney((budget - sumBy(played, ({ spend }) => spend)) / Math.max(1, daysLeft));
}

/**
 * Stores the day with figures worked out here, so a caller supplies only date, spend, ads and sync
 * state, and the metrics cannot disagree with the spend.
 */
export function recordDay(
  context: TenantContext,
  campaign: Campaign,
  account: Account,
  day: Pick<PlayedDay, 'date' | 'spend' | 'ads' | 'isSynced'>,
): void {
  const { adAccountId, currency } = account;
  playedDays.insert(context, {
    ...day,
    ...figuresFor(campaign, day.spend, currency),
    campaignId: campaign.campaignId,
    platform: platformOf(campaign),
    adAccountId,
    currency,
  });
}

/** Every running campaign of the company spends one day's budget. */
export function playDay(context: TenantContext): void {
  const date = today();
  for (const campaign of campaigns.list(context).filter(isLive)) {
    const account = accounts.get(context, campaign.adAccountId);
    const running = ads.list(context, { campaignId: campaign.campaignId }).filter(isLive);
    // Strictly before today, so a campaign still plays on its last day, which matches the day
    // count in the spend.
    const hasEnded = !!campaign.endAt && calendarDay(campaign.endAt) < date;
    const spend = daySpend(context, campaign, date);
    // A skipped campaign leaves no record for the day. That also means an open-ended lifetime
    // budget does not lose one of its thirty days.
    if (account.deliveryIssue || hasEnded || running.length === 0 || spend <= 0) continue;
    recordDay(context, campaign, account, {
      date,
      spend,
      ads: running.map(({ adId, adSetId }) => ({ adId, adSetId })),
      isSynced: false,
    });
  }
}

/**
 * The one list gives both the fields that are read and the type below. Sync state, bill and day id
 * stay out of what the console gets.
 */
const FIGURE_FIELDS = [
  'date',
  'campaignId',
  'adAccountId',
  'platform',
  'currency',
  'spend',
  'impressions',
  'clicks',
  'metrics',
  'ads',
] as const satisfies (keyof PlayedDay)[];

type DayFigures = Pick<PlayedDay, (typeof FIGURE_FIELDS)[number]>;

/** What the console knows of: the days that have been synced. */
export const syncedDays = (context: TenantContext, where: Where<PlayedDay> = {}): DayFigures[] =>
  playedDays.listFields(context, FIGURE_FIELDS, { ...where, isSynced: true });

type Summed = Required<Omit<InsightRow, 'conversions' | 'leads'>>;

/** Each account day by day, and each campaign, ad set and ad over the whole window. */
export function summariseDays(days: readonly DayFigures[]): { insights: InsightRow[]; periods: InsightPeriod[] } {
  const rows = new Map<string, Summed>();

  function add(level: string, entityId: string, day: DayFigures, share = 1): void {
    const { date, platform, currency } = day;
    // The date in the key gives an account one row a day. Other levels share one row over the
    // window, which keeps the date of the first day met.
    const key = level === 'account' ? entityId + date : entityId;
    const row = rows.get(key) ?? {
      scope: { level, entityId },
      date,
      platform,
      currency,
      spendTzs: 0,
      impressions: 0,
      clicks: 0,
      metrics: {},
    };
    // The map holds the row object itself, so the additions below reach it after it is set.
    rows.set(key, row);
    row.spendTzs += day.spend * share;
    row.impressions += day.impressions * share;
    row.clicks += day.clicks * share;
    addCounts(
      row.metrics,
      share === 1
        ? day.metrics
        : Object.fromEntries(Object.entries(day.metrics).map(([name, value]) => [name, value * share])),
    );
  }

  for (const day of days) {
    add('account', day.adAccountId, day);
    add('campaign', day.campaignId, day);
    for (const { adId, adSetId } of day.ads) {
      // A day's figures are split equally over its ads. With 20,000 impressions and two ads, each
      // ad gets 10,000; if both sit in one ad set, its row is added to twice and ends at 20,000.
      add('adset', adSetId, day, 1 / day.ads.length);
      add('ad', adId, day, 1 / day.ads.length);
    }
  }
  const insights = [...rows.values()];
  // Account rows cover single days, so they get no figure for the period. For the others, 10,000
  // impressions give a reach of 7,000, and the fixed frequency of about 1.43 is the same ratio
  // turned round.
  const periods = insights
    .filter(({ scope }) => scope.level !== 'account')
    .map(({ scope, impressions }) => ({
      scope,
      reach: Math.round(impressions * REACH_RATE),
      frequency: 1 / REACH_RATE,
    }));
  return { insights, periods };
}
