/*
 * Sends a WhatsApp template to the people of an audience, in batches that respect a daily
 * allowance and the campaign's sending hours. A draft is first checked: the audience is sorted
 * into verdicts, and the eligible people become the campaign's stored waiting list. After that,
 * each call of carryOn sorts the waiting list afresh, sends what fits and writes back who is left,
 * so progress lives in the stored record and not in memory. The allowance is worked out from the
 * messages already recorded, which is why campaigns on one number share it.
 */
import { inBoth } from '#contract/both-languages.ts';
import { EAST_AFRICA_OFFSET_MS, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import { type AudiencePerson, fillShortcodes, phoneOf } from '#contract/messaging/audience.ts';
import type {
  AudienceVerdict,
  CampaignCheck,
  WhatsAppCampaign,
} from '#contract/messaging/whatsapp-campaign-requests.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import type { Words } from '#contract/wording.ts';
import { restoreAtRest } from '#server/backup/restore-rules.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, type Stored } from '#server/platform/store/collection.ts';
import { findTemplate } from '#server/social-media/company-templates.ts';
import { findLine } from '#server/social-media/connections.ts';
import { templateProblem, type TemplateValues } from '#server/social-media/sandbox-templates.ts';
import { peopleWhoWrote, sendTemplateMessage, whatsAppMessages } from '#server/social-media/whatsapp-messages.ts';
import { audienceOf, stillInAudience } from './audiences.ts';
import { optOuts } from './opt-outs.ts';

/**
 * Template messages one number may send in a day. An override on a campaign can lower its own
 * share but cannot lift the number above this.
 */
const DAILY_LIMIT = 250;

interface Campaign extends Omit<WhatsAppCampaign, 'requestedByUserId'> {
  /** Who is still to be messaged. */
  waiting: AudiencePerson[];
}

export const whatsAppCampaigns = defineCollection<Campaign, 'campaignId'>({
  name: 'whatsapp-campaigns',
  module: 'messaging',
  noun: 'campaign',
  idField: 'campaignId',
});

/**
 * The changes that end a campaign. The waiting list is emptied along with the status, so nobody
 * stays queued on a failed campaign.
 */
const ended = (reason: Words) => ({ status: 'failed' as const, failureReason: inBoth(reason), waiting: [] });

// To whom it has gone since the backup is not known.
restoreAtRest(
  whatsAppCampaigns,
  ({ status }) =>
    status === 'sending' &&
    ended([
      'It was being sent when the backup was made, and was not continued.',
      'Ilikuwa inatumwa nakala ilipotengenezwa, na haikuendelea.',
    ]),
);

/**
 * Without a person the shortcodes stay as written, which is enough for problemOf to test the
 * template before anybody is chosen. With a person they are filled in, and a result that comes out
 * empty becomes a dash.
 */
function valuesFor(campaign: Campaign, person?: AudiencePerson): TemplateValues {
  // WhatsApp refuses an empty value, which a person without a company would give.
  const fill = (value: string) => (person ? fillShortcodes(value, person) || '-' : value);
  return {
    header: campaign.headerText && fill(campaign.headerText),
    body: campaign.bodyParams.map(fill),
    mediaUrl: campaign.headerMediaUrl,
  };
}

/**
 * Groups people by the first verdict that applies, and a verdict nobody received has no entry in
 * the map, so callers fall back to an empty list. Order matters: an unreachable number is not
 * remembered as seen, while a number that has opted out is. If that number is listed twice, the
 * first entry is opted_out and the second duplicate.
 */
function sortAudience(context: TenantContext, campaign: Campaign, people: AudiencePerson[]) {
  const wroteIn = new Set(peopleWhoWrote(context, campaign.phoneNumberId).map(phoneOf));
  const stopped = new Set(optOuts.list(context).map(({ phone }) => phone));
  // A rolling 24 hours, unlike the allowance, which starts again with the calendar day. No phone
  // number id or campaign id is given, so marketing messages from the company's other numbers and
  // campaigns count too.
  const lastDay = { category: 'MARKETING', createdAt: { above: new Date(now().getTime() - DAY_MS).toISOString() } };
  const isMarketing = findTemplate(context, campaign.templateName)?.category === 'MARKETING';
  // Templates of another category skip the lookup, and the empty set then caps nobody.
  const capped = new Set(isMarketing ? whatsAppMessages.list(context, lastDay).map(({ phone }) => phone) : []);
  const seen = new Set<string>();

  function verdictOn(person: AudiencePerson): AudienceVerdict {
    const phone = phoneOf(person);
    if (!isReachablePhone(phone)) return 'invalid_phone';
    if (seen.has(phone)) return 'duplicate';
    seen.add(phone);
    if (stopped.has(phone)) return 'opted_out';
    if (campaign.requireOptIn && !wroteIn.has(phone)) return 'no_opt_in';
    return capped.has(phone) ? 'marketing_frequency_cap' : 'eligible';
  }
  return Map.groupBy(people, verdictOn);
}

/**
 * Works out what may still go out today. The room is the smaller of what the number has left and
 * what the campaign has left, and not below zero. With 200 templates used on the number, an
 * override of 100 and 40 sent by this campaign, 50 and 60 are left, so the room is 50.
 */
function allowance(context: TenantContext, { campaignId, phoneNumberId, dailyLimitOverride = DAILY_LIMIT }: Campaign) {
  // Parsing the day gives midnight in UTC. Taking off the offset gives the moment the day begins
  // in East Africa, so the count starts again at local midnight.
  const createdAt = { from: new Date(Date.parse(today()) - EAST_AFRICA_OFFSET_MS).toISOString() };
  const usedToday = whatsAppMessages.count(context, { phoneNumberId, isTemplate: true, createdAt });
  const remainingToday = Math.max(0, DAILY_LIMIT - usedToday);
  const ownToday = whatsAppMessages.count(context, { campaignId, createdAt });
  const room = Math.max(0, Math.min(remainingToday, dailyLimitOverride - ownToday));
  return { usedToday, remainingToday, room, perDay: Math.min(DAILY_LIMIT, dailyLimitOverride) };
}

const NOT_CONNECTED: Words = ['The WhatsApp number is not connected.', 'Namba ya WhatsApp haijaunganishwa.'];
const TEMPLATE_GONE: Words = ['The template was deleted.', 'Kiolezo kimefutwa.'];

/**
 * Answers the first obstacle found, or undefined when the campaign may go. The status comes first,
 * so a campaign that has left draft is refused whatever its number or template looks like now.
 */
function problemOf(context: TenantContext, campaign: Campaign, eligibleCount: number): Words | undefined {
  if (campaign.status !== 'draft') return ['This campaign has already been sent.', 'Kampeni hii imeshatumwa.'];
  if (!findLine(context, { phoneNumberId: campaign.phoneNumberId })) return NOT_CONNECTED;
  const problem = templateProblem(findTemplate(context, campaign.templateName), valuesFor(campaign));
  return (
    problem ??
    (eligibleCount === 0
      ? ['Nobody in this audience can be messaged.', 'Hakuna anayeweza kutumiwa ujumbe kwenye kundi hili.']
      : undefined)
  );
}

/**
 * Changes nothing, so it serves as a preview as well as the gate in startCampaign. It also answers
 * the eligible people, so that the caller queues the same list that was counted.
 */
export function checkCampaign(
  context: TenantContext,
  campaign: Campaign,
): { check: CampaignCheck; eligible: AudiencePerson[] } {
  const sorted = sortAudience(context, campaign, audienceOf(context, campaign.groupKeys));
  const eligible = sorted.get('eligible') ?? [];
  const { usedToday, remainingToday, room, perDay } = allowance(context, campaign);
  // Today counts as one day even when there is no room left. With 600 eligible, room for 250 and
  // 250 a day, the other 350 need two more days, which makes three.
  const estimatedDays = 1 + Math.ceil(Math.max(0, eligible.length - room) / perDay);
  const problem = problemOf(context, campaign, eligible.length);
  const check = {
    valid: !problem,
    error: problem && inBoth(problem),
    counts: Object.fromEntries(Array.from(sorted, ([verdict, people]) => [verdict, people.length])),
    headroom: { dailyLimit: DAILY_LIMIT, usedToday, remainingToday, estimatedDays },
    quality: { blocksMarketing: false, rating: 'GREEN' },
    template: findTemplate(context, campaign.templateName),
  };
  return { check, eligible };
}

/** Hours may run past midnight, and equal ones mean the whole day. */
function isWithinHours({ sendWindowStartHour: start, sendWindowEndHour: end }: Campaign): boolean {
  // The clock is shifted by the offset and then read as UTC, so the server's own time zone plays
  // no part.
  const hour = new Date(now().getTime() + EAST_AFRICA_OFFSET_MS).getUTCHours();
  // The end hour itself is outside. From 20 to 6, hour 23 passes by the first test and hour 5 by
  // the second, but 6 fails both.
  return start < end ? hour >= start && hour < end : hour >= start || hour < end;
}

/**
 * Sends as many as the hours and the day's allowance permit. Whoever has since asked to stop or left the audience is
 * dropped. A number that is connected again after a day finds the campaign ended, and not people who are written to
 * months late.
 */
export function carryOn(context: TenantContext, campaign: Stored<Campaign>): void {
  const { campaignId, phoneNumberId } = campaign;
  const line = findLine(context, { phoneNumberId });
  const template = findTemplate(context, campaign.templateName);
  // Within the first day the record is left untouched, so a later call can carry on once the
  // number or template is back.
  if (!line || !template) {
    if (now().getTime() - Date.parse(campaign.updatedAt) >= DAY_MS)
      whatsAppCampaigns.update(context, campaignId, ended(line ? TEMPLATE_GONE : NOT_CONNECTED));
    return;
  }
  const { room } = allowance(context, campaign);
  if (room === 0 || !isWithinHours(campaign)) return;

  // Sorting again catches what changed since the last batch, such as a new opt-out.
  const sorted = sortAudience(context, campaign, stillInAudience(context, campaign.groupKeys, campaign.waiting));
  const ready = sorted.get('eligible') ?? [];
  const batch = ready.slice(0, room);
  for (const person of batch) {
    sendTemplateMessage(context, line, {
      to: phoneOf(person),
      template,
      values: valuesFor(campaign, person),
      campaignId,
    });
  }
  // People under the marketing cap stay queued until a later call finds them free of it. Those
  // with another verdict are in neither list and so drop out here.
  const waiting = [...ready.slice(room), ...(sorted.get('marketing_frequency_cap') ?? [])];
  const status = waiting.length > 0 ? 'sending' : 'completed';
  whatsAppCampaigns.update(context, campaignId, { waiting, status, sentCount: campaign.sentCount + batch.length });
}

/** Answers how many people it is queued for. */
export function startCampaign(context: TenantContext, campaign: Campaign): number {
  const { check, eligible: waiting } = checkCampaign(context, campaign);
  // The error already holds both languages, so the same text fills both places.
  if (check.error) refuse(409, 'campaign_not_sendable', [check.error, check.error], { counts: check.counts });
  const queuedCount = waiting.length;
  // The queue is stored before the first batch, because carryOn works from the record it is given.
  // Outside the sending hours it sends nothing, and the campaign simply waits.
  carryOn(context, whatsAppCampaigns.update(context, campaign.campaignId, { status: 'sending', waiting, queuedCount }));
  return queuedCount;
}
