/*
 * Works out the facts the plan shows for a target: its name, where its ads can appear, the budget
 * behind it and the money that budget gives per day. The daily figure builds on `budgetOf`, and
 * `estimateBand` turns an exact estimate into a rounded range. Nothing here changes the draft.
 */
import { platformLabel } from '#contract/ads-manager/account.ts';
import { daysBetween, today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import type { LoadedDraft } from '../draft/draft.ts';
import { networks } from '../draft/goals.ts';
import { metaPlacements } from '../draft/targeting.ts';
import { amountOfTarget, budgetLevel, isPooled, type Target } from '../draft/targets.ts';

export function targetName({ platform, channel }: Pick<Target, 'platform' | 'channel'>): string {
  return channel ? `${platformLabel(platform)} ${networks.label(channel)}` : platformLabel(platform);
}

function placesOnMeta(draft: LoadedDraft): string[] {
  const isManual = draft.placementMode === 'manual' && !isPooled(draft);
  // Ticked positions count only in manual mode and outside a pool. With none left after the
  // filter, the full list of Meta's apps is named instead.
  const chosen = metaPlacements().filter(
    ({ publisher, position }) => isManual && draft.positions[publisher]?.includes(position),
  );
  return chosen.length > 0
    ? chosen.map(({ label }) => label)
    : ['Facebook', 'Instagram', 'Messenger', 'Threads', lang('partner apps', 'programu washirika')];
}

function placesOnGoogle({ searchPartners, displayExpansion }: LoadedDraft, channel: string | undefined): string[] {
  const display = lang('Display network', 'Mtandao wa mabango');
  if (channel === 'display')
    return [lang('Websites and apps (Display network)', 'Tovuti na programu (mtandao wa mabango)')];
  if (channel === 'demand_gen') return ['YouTube', 'Discover', 'Gmail'];
  if (channel === 'app') return ['Google Search', 'Google Play', 'YouTube', display];
  const partners = lang('Search partner sites', 'Tovuti washirika za utafutaji');
  return ['Google Search', ...(searchPartners ? [partners] : []), ...(displayExpansion ? [display] : [])];
}

export function placesOf(draft: LoadedDraft, { platform, channel }: Target): string[] {
  if (platform === 'meta') return placesOnMeta(draft);
  if (platform === 'google') return placesOnGoogle(draft, channel);
  if (platform === 'x') return [lang('X timelines, profiles and search', 'Milisho, wasifu na utafutaji wa X')];
  return [platform === 'linkedin' ? lang('LinkedIn feed', 'Mlisho wa LinkedIn') : platformLabel(platform)];
}

/** The target's own budget, or the one that it joins. */
export function budgetOf(draft: LoadedDraft, target: Target) {
  const joins = draft.mode === 'ad' || budgetLevel(draft, target.platform) === 'none';
  if (!joins) return { budgetTzs: amountOfTarget(draft, target), budgetType: draft.budgetType, joins };
  // A campaign without a budget, or with one of 0, passes the question on to the ad set. With
  // neither, the amount is 0.
  const { budgetTzs = 0, budgetType } = (draft.campaign?.budgetTzs ? draft.campaign : draft.adSet) ?? {};
  return { budgetTzs, budgetType, joins };
}

export function moneyPerDay(draft: LoadedDraft, target: Target): number {
  const { budgetTzs, budgetType, joins } = budgetOf(draft, target);
  if (budgetType !== 'lifetime') return budgetTzs;
  // The 1 added counts today as well: 70,000 ending six days from now is spread over 7 days,
  // 10,000 a day. A joined budget has no day count here, so a lifetime one gives 0, as does a
  // missing or past end date.
  const days = draft.endDate && !joins ? daysBetween(today(), draft.endDate) + 1 : 0;
  return days > 0 ? budgetTzs / days : 0;
}

/** A fifth to either side, in round figures: 10,000 is "≈ 8,000–12,000". */
export function estimateBand(figure: number): string {
  // `toPrecision(2)` can answer in exponent form, such as "1.2e+4", which `Number` turns back into
  // 12000 before formatting. A figure of 1,234 gives 990 and 1,500.
  const [low, high] = [0.8, 1.2].map((share) => formatNumber(Number((figure * share).toPrecision(2))));
  return low === high ? `≈ ${low}` : `≈ ${low}–${high}`;
}
