/*
 * Builds and runs the two kinds of journey that a funnel record can carry: a chain of videos and a
 * follow-up of visitors and contacts. A story is first stored as drafts, and publishing later
 * launches its campaign and marks its steps as wired. A follow journey is running from the start
 * and can be synced again and again. The shape of the stored journey tells them apart: steps
 * belong to a story, audiences to a follow journey.
 */
import * as v from 'valibot';
import type { Funnel } from '#contract/ads-manager/automation.ts';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import {
  longText,
  optionalLongText,
  optionalText,
  positiveAmount,
  requiredName,
  shortText,
  wholeNumber,
} from '#contract/field-shapes.ts';
import { roundMoney } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { contacts } from '#server/crm/contacts.ts';
import { logActivity } from './activity-log.ts';
import { launchCampaign } from './delivery.ts';
import { funnelEvents } from './funnel-runs.ts';
import { enforceCeiling } from './guardrails.ts';
import { type Account, accounts, ads, adSets, campaigns, funnels } from './records.ts';
import { type AdsContext, getInScope, refuseAds, scopedBody } from './scope.ts';
import { tagState } from './targeting/site-tags.ts';

const step = v.object({
  mediaId: shortText,
  headline: shortText,
  primaryText: longText,
  destinationUrl: optionalLongText,
  callToAction: optionalText,
});

/**
 * These bounds are relied on further down: at least two steps means the budget is never divided by
 * zero.
 */
export const storyBody = scopedBody({
  adAccountId: shortText,
  name: requiredName(),
  budgetTzs: positiveAmount,
  threshold: wholeNumber(3, 100),
  retentionDays: wholeNumber(1, 365),
  targeting: v.object({
    geoLocations: v.optional(v.array(shortText)),
    ageMin: v.optional(v.number()),
    ageMax: v.optional(v.number()),
  }),
  steps: v.pipe(
    v.array(step),
    v.minLength(2, inBoth(['A story needs at least two videos.', 'Hadithi inahitaji angalau video mbili.'])),
    v.maxLength(10),
  ),
});

export const followBody = scopedBody({
  name: requiredName(),
  url: longText,
  retentionDays: wholeNumber(1, 365),
  adAccountIds: v.pipe(v.array(shortText), v.nonEmpty()),
});

/** One campaign with an ad set for each video; the steps share the daily budget. */
export function createStory(context: AdsContext, story: v.InferOutput<typeof storyBody>) {
  const { adAccountId, name, budgetTzs, threshold, retentionDays, targeting, steps } = story;
  const { platform, currency } = getInScope(context, accounts, adAccountId);
  // The refusal comes before the first insert, so a story on another platform leaves no drafts
  // behind.
  if (platform !== 'meta')
    refuseAds(422, 'ads_platform_unsupported', [
      'A video story runs on Meta only.',
      'Hadithi ya video huonyeshwa Meta pekee.',
    ]);
  // The whole budget is checked, before it is split. No budget type is given, so the lifetime
  // exception does not apply.
  enforceCeiling({ budgetTzs }, currency);
  const draft = { adAccountId, status: 'draft' };
  const { campaignId } = campaigns.insert(context, {
    ...draft,
    name,
    platform,
    objective: 'video_views',
    budgetLevel: 'adset',
  });
  // Each video gets its own ad set and ad under one shared name, numbered from 1. A budget of
  // 90,000 over three videos gives each ad set 30,000 a day.
  for (const [index, { mediaId, ...words }] of steps.entries()) {
    const part = { ...draft, campaignId, name: `${name} ${index + 1}` };
    const { adSetId } = adSets.insert(context, {
      ...part,
      targeting,
      budgetType: 'daily',
      budgetTzs: roundMoney(budgetTzs / steps.length),
    });
    ads.insert(context, { ...part, adSetId, creative: { ...words, layout: 'single', mediaIds: [mediaId] } });
  }
  logActivity(context, 'Story created', { name, platform, adAccountId });
  // Every step starts unwired; publishing replaces them all at once.
  const journey = { kind: 'video_sequence', threshold, retentionDays, steps: steps.map(() => ({ wired: false })) };
  return funnels.insert(context, { ...draft, name, platform, campaignId, createdBy: 'user', journey });
}

export function publishStory(context: AdsContext, { pipelineId, campaignId = '', journey }: Funnel) {
  // A follow journey has no steps and is turned away here, as is a funnel without a journey.
  if (!journey?.steps)
    refuseAds(422, 'ads_not_a_story', ['This funnel is not a video story.', 'Mfumo huu wa mauzo si hadithi ya video.']);
  const total = journey.steps.length;
  // The launch itself happens inside this condition. In a dry run the request is refused before
  // the funnel changes, so its steps stay unwired.
  if (launchCampaign(context, campaigns.get(context, campaignId), 'paused').dryRun) {
    refuseAds(422, 'ads_live_writes_off', [
      'Live publishing is switched off, so the story cannot be chained yet.',
      'Uchapishaji halisi umezimwa, kwa hiyo hadithi bado haiwezi kuunganishwa.',
    ]);
  }
  const steps = journey.steps.map(() => ({ wired: true }));
  // The old journey is spread in first to carry over its kind, threshold and retention days.
  funnels.update(context, pipelineId, {
    status: 'paused',
    journey: { ...journey, steps, wiredAt: now().toISOString() },
  });
  funnelEvents.insert(context, {
    pipelineId,
    text: inBoth([`${counted(total, 'step')} chained`, `Hatua ${total} zimeunganishwa`]),
  });
  return { wired: total, total };
}

/**
 * Answers with a code for the console, or undefined when the visitors can be followed. The tag is
 * not looked at when there is no address.
 */
function visitorsProblem(context: AdsContext, account: Account, url: string): string | undefined {
  if (!url) return 'follow_tag:no_url';
  const { state } = tagState(context, account);
  return state === 'ok' ? undefined : `follow_tag:${state}`;
}

/** On each account: the site's visitors, where its tag can see them, and the company's contacts. */
export function createFollowJourney(
  context: AdsContext,
  { name, url, retentionDays, adAccountIds }: v.InferOutput<typeof followBody>,
) {
  // Every account is looked up before anything is stored, so one outside the scope is found early.
  const chosen = adAccountIds.map((id) => getInScope(context, accounts, id));
  // Two items per account, so two accounts give four. Contacts need no tag and carry no error.
  const items = chosen.flatMap((account) => [
    {
      platform: account.platform,
      name: `${account.name}: website visitors`,
      error: visitorsProblem(context, account, url),
    },
    { platform: account.platform, name: `${account.name}: contacts`, error: undefined },
  ]);
  // A funnel holds a single platform and account, so it takes those of the first account chosen.
  // The body demands at least one.
  const { platform, adAccountId } = getInScope(context, accounts, adAccountIds[0] ?? '');
  // Audiences with a problem are left out of the journey but stay in the answer, where the console
  // can show why.
  const journey = { kind: 'follow', retentionDays, audiences: items.filter(({ error }) => !error) };
  logActivity(
    context,
    'Journey created',
    funnels.insert(context, { name, platform, adAccountId, status: 'running', createdBy: 'user', journey }),
  );
  return { items };
}

export function syncContacts(context: AdsContext, funnel: Funnel) {
  const { pipelineId, journey } = funnel;
  if (!journey?.audiences)
    refuseAds(422, 'ads_not_a_follow_journey', [
      'This funnel keeps no contact lists.',
      'Mfumo huu wa mauzo hauna orodha za anwani.',
    ]);
  // Lists are counted by platform, not by audience: four audiences on two platforms make two
  // lists.
  const sent = {
    contacts: contacts.count(context),
    lists: new Set(journey.audiences.map(({ platform }) => platform)).size,
  };
  // The journey keeps only the time of the sync; the counts go into the event and the answer.
  funnels.update(context, pipelineId, { journey: { ...journey, lastSyncAt: now().toISOString() } });
  funnelEvents.insert(context, {
    pipelineId,
    text: inBoth([
      `${counted(sent.contacts, 'contact')} sent to ${counted(sent.lists, 'list')}`,
      `Anwani ${sent.contacts} zimetumwa kwenye orodha ${sent.lists}`,
    ]),
  });
  logActivity(context, 'Contacts synced', funnel);
  return sent;
}
