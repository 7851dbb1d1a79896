import { type AdAccount, canAdvertise } from '#contract/ads-manager/account.ts';
import { platformOf } from '#contract/ads-manager/campaign.ts';
import { BASE_CURRENCY, currencyCode } from '#contract/money.ts';
import type { DraftChange, LoadedDraft } from './draft.ts';
import { networks } from './goals.ts';

/** One campaign that the draft makes, or the one that it adds to. */
export interface Target {
  account: AdAccount | undefined;
  platform: string;
  channel?: string;
  /** One of several Google networks. */
  multi?: boolean;
}

export const distinct = <Item>(items: readonly Item[]) => [...new Set(items)];

export function defaultAccount(accounts: readonly AdAccount[], preferredPlatform?: string): AdAccount | undefined {
  const usable = accounts
    .filter(canAdvertise)
    .toSorted((first, second) => Number(Boolean(first.deliveryIssue)) - Number(Boolean(second.deliveryIssue)));
  const firstOn = (wanted?: string) => usable.find(({ platform }) => platform === wanted);
  return firstOn(preferredPlatform) ?? firstOn('meta') ?? usable[0];
}

export function accountsOf({ campaign, accountIds, accounts }: LoadedDraft): AdAccount[] {
  const ids = campaign ? [campaign.adAccountId] : accountIds;
  return ids.flatMap((id) => accounts.find(({ adAccountId }) => adAccountId === id) ?? []);
}

export function platformsOf(draft: LoadedDraft): string[] {
  return draft.campaign ? [platformOf(draft.campaign)] : distinct(accountsOf(draft).map(({ platform }) => platform));
}

export const goalOf = ({ objective, campaign }: LoadedDraft) => objective || (campaign?.objective ?? '');

/** An app campaign stands alone. */
export function networksOf({ campaign, channels, accountIds }: LoadedDraft): string[] {
  if (campaign) return [campaign.channel ?? 'search'];
  const ticked = distinct(channels).filter((channel) => networks.values.some((known) => known === channel));
  const kept = ticked.length > 1 || accountIds.length > 1 ? ticked.filter((channel) => channel !== 'app') : ticked;
  return kept.length > 0 ? kept : ['search'];
}

/** The network that asks most of the pictures. */
export function leadingNetwork(draft: LoadedDraft): string {
  return ['display', 'demand_gen', 'app'].find((network) => networksOf(draft).includes(network)) ?? 'search';
}

export function targetsOf(draft: LoadedDraft): Target[] {
  const channels = networksOf(draft);
  const on = (platform: string, account: AdAccount | undefined): Target[] =>
    platform === 'google'
      ? channels.map((channel) => ({ account, platform, channel, multi: channels.length > 1 }))
      : [{ account, platform }];
  if (draft.campaign) return on(platformOf(draft.campaign), accountsOf(draft)[0]);
  return accountsOf(draft).flatMap((account) => on(account.platform, account));
}

/** Several campaigns from one budget. */
export const isPooled = (draft: LoadedDraft) => targetsOf(draft).length > 1;

/** The platform of a draft that makes one campaign. */
export const onlyPlatform = (draft: LoadedDraft) => (isPooled(draft) ? undefined : platformsOf(draft)[0]);

export const isCarousel = (draft: LoadedDraft) => draft.layout === 'carousel' && onlyPlatform(draft) === 'meta';

/** With `none` the money is already on the campaign that the draft adds to. */
export function budgetLevel(draft: LoadedDraft, platform = platformsOf(draft)[0]): 'campaign' | 'adset' | 'none' {
  if (platform === 'linkedin') return 'adset';
  const alwaysOnCampaign = platform === 'google' || platform === 'x';
  if (draft.mode === 'new') return alwaysOnCampaign || draft.shareBudget ? 'campaign' : 'adset';
  return alwaysOnCampaign || draft.campaign?.budgetLevel === 'campaign' ? 'none' : 'adset';
}

/** A pool is counted in shillings, since its accounts may differ. */
export function currencyOf(draft: LoadedDraft): string {
  return isPooled(draft) ? BASE_CURRENCY : currencyCode(accountsOf(draft)[0]?.currency);
}

/** An amount typed in one currency is never spent in another. */
export function keepCurrency(former: LoadedDraft, draft: LoadedDraft): DraftChange | undefined {
  if (currencyOf(former) === currencyOf(draft)) return undefined;
  return { budget: '', budgetNote: '', plan: undefined, poolAmounts: {} };
}

export const totalOf = ({ budget }: LoadedDraft) => Number(budget) || 0;

export function amountFor(draft: LoadedDraft, platform: string): number {
  if (!isPooled(draft)) return totalOf(draft);
  if (!draft.poolAuto) return draft.poolAmounts[platform] ?? 0;
  return draft.plan?.shares?.find((share) => share.platform === platform)?.amount ?? 0;
}

/** A platform's amount is divided among its campaigns, in whole shillings or cents, and the first takes what is left over. */
export function amountOfTarget(draft: LoadedDraft, { account, platform, channel }: Target): number {
  const siblings = targetsOf(draft).filter((target) => target.platform === platform);
  const unit = currencyOf(draft) === BASE_CURRENCY ? 100 : 1;
  const cents = Math.round((amountFor(draft, platform) * 100) / unit) * unit;
  const each = Math.floor(cents / siblings.length / unit) * unit;
  const isFirst = siblings[0]?.account === account && siblings[0]?.channel === channel;
  return (isFirst ? cents - each * (siblings.length - 1) : each) / 100;
}

/** In a pool, a platform without money gets no campaign. */
export function fundedTargets(draft: LoadedDraft): Target[] {
  return targetsOf(draft).filter(({ platform }) => !isPooled(draft) || amountFor(draft, platform) > 0);
}
