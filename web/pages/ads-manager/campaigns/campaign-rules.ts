import type { AdAccount } from '#contract/ads-manager/account.ts';
import {
  type Ad,
  type AdSet,
  type Campaign,
  isLive,
  statusKey,
  type Targeting,
} from '#contract/ads-manager/campaign.ts';
import { lang } from '#core/language.ts';

/** Why a campaign that is on does not deliver; empty when it does. */
export function deliveryIssue(campaign: Campaign, account: AdAccount | undefined, ads: readonly Ad[] = []): string {
  if (!isLive(campaign)) return '';
  const troubled = ads.find((ad) => isLive(ad) && ad.deliveryIssues?.length);
  return account?.deliveryIssue?.text || (troubled?.deliveryIssues?.[0]?.summary ?? '');
}

/** What is neither running nor paused cannot be switched on or off. */
export const canSwitch = ({ status }: { status: string }) => ['live', 'paused'].includes(statusKey(status));

/** What is on under a parent that is off takes that parent's state. */
export function stateUnder(own: string, ...parents: string[]) {
  const state = statusKey(own);
  const above = state === 'live' ? parents.map((status) => statusKey(status)).find((key) => key !== 'live') : undefined;
  return { state: above ?? state, isOffAbove: !!above };
}

/** The ad sets whose budgets may be added up: one a day is never added to one in total, nor to one that has ended. */
export function budgetGroups(adSets: readonly AdSet[]): AdSet[][] {
  const funded = adSets.filter(({ budgetTzs, status }) => budgetTzs && statusKey(status) !== 'archived');
  return [...Map.groupBy(funded, ({ budgetType }) => budgetType === 'lifetime').values()];
}

export function whereText({ geoSpec = {}, geoLocations = [] }: Targeting = {}): string {
  const { countries = [], regions = [], cities = [], customLocations = [] } = geoSpec;
  const named = [
    ...countries,
    ...[...regions, ...cities].map(({ name, key }) => name || key),
    ...customLocations.map(({ name }) => name || lang('Map pin', 'Alama ya ramani')),
  ];
  const places = named.length > 0 ? named : geoLocations;
  return (
    places.slice(0, 3).join(', ') + (places.length > 3 ? ` +${places.length - 3}` : '') || lang('Anywhere', 'Popote')
  );
}

export function whoText({ genders = [], ageMin = 18, ageMax = 65 }: Targeting = {}): string {
  const named = genders.filter((gender) => gender !== 'all');
  const one = named[0] === 'male' ? lang('Men', 'Wanaume') : lang('Women', 'Wanawake');
  return `${named.length === 1 ? one : lang('Everyone', 'Kila mtu')} · ${ageMin}–${ageMax}`;
}

/** Takes the frame out of Meta's snippet, if it is Meta's own preview on one of the hosts. */
export function parseMetaPreview(snippet: string, hosts: readonly string[]) {
  const address = URL.parse(/\bsrc="([^"]*)"/.exec(snippet)?.[1]?.replaceAll('&amp;', '&') ?? '');
  if (address?.protocol !== 'https:' || !hosts.includes(address.host)) return undefined;
  if (address.pathname !== '/ads/api/preview_iframe.php' || !address.search) return undefined;
  const size = (name: string) => Number(new RegExp(`\\b${name}="(\\d+)`).exec(snippet)?.[1]);
  return {
    src: address.href,
    width: Math.min(size('width') || 320, 540),
    height: Math.min(size('height') || 560, 1100),
  };
}
