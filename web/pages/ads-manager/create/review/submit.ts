/*
 * Turns a draft into requests and sends them: for each funded target it makes the records, then
 * launches the campaign if publishing. Targets are worked one after another and their replies
 * collected, so one failure doesn't stop the rest. When at least one campaign was made, the draft
 * is forgotten, several campaigns are joined in a budget pool, and the chosen audiences, rules and
 * funnel are applied. The caller gets the overall outcome together with the single replies.
 */
import type { SetUpResult } from '#contract/ads-manager/ai-requests.ts';
import type { NewCampaign } from '#contract/ads-manager/creation.ts';
import { instantOf } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import type { Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { adsData } from '../../ads-data.ts';
import { friendlyError } from '../../frame/failures.ts';
import { creativeFor } from '../draft/creative.ts';
import type { LoadedDraft } from '../draft/draft.ts';
import { goals, networks } from '../draft/goals.ts';
import { placesFor, targetingFor } from '../draft/targeting.ts';
import {
  accountsOf,
  amountOfTarget,
  budgetLevel,
  currencyOf,
  fundedTargets,
  isPooled,
  type Target,
  totalOf,
} from '../draft/targets.ts';
import type { Flow } from '../flow.ts';
import { type Outcome, outcomeOf, type TargetResult } from './outcome.ts';

const LONGEST_NAME = 120;

export interface Submitted {
  outcome: Outcome;
  results: TargetResult[];
  /** A flow that added to a campaign returns to that campaign's page by itself. */
  isNew: boolean;
  pool?: Result | undefined;
  setUp?: Result<{ results?: SetUpResult[] }> | undefined;
}

const campaignName = (draft: LoadedDraft) => draft.name.trim() || goals.label(draft.objective);

/**
 * Gives the campaign fields that depend on the channel: the network switches go with search and
 * the app details with app. Other channels, and targets without one, send just `channel`.
 */
function googleOptions(
  { searchPartners, displayExpansion, appId, appStore }: LoadedDraft,
  channel: string | undefined,
) {
  if (channel === 'search') return { channel, searchPartners, displayExpansion };
  return channel === 'app' ? { channel, appId: appId.trim(), appStore } : { channel };
}

/**
 * Builds the full set of records for one target, whatever the mode. `make` then sends the parts
 * that the mode calls for.
 */
function recordsFor(draft: LoadedDraft, target: Target): NewCampaign {
  const { account, platform, channel } = target;
  const adAccountId = account?.adAccountId ?? '';
  const creative = creativeFor(draft, target);
  const endAt = draft.endDate ? instantOf(`${draft.endDate}T23:59`) : undefined;
  const budget = { amount: amountOfTarget(draft, target), currency: currencyOf(draft), type: draft.budgetType };
  // Puts the budget on the one level that `budgetLevel` names and leaves it undefined on the
  // other. When the level is 'none', neither record carries a budget.
  const budgetOn = (level: string) => (budgetLevel(draft, platform) === level ? budget : undefined);
  const places = placesFor(draft, platform).map(({ name }) => name);
  // An unnamed ad set is named after its places and ages. Blank ages, or 0, read as 18 and 65.
  const setName = draft.setName.trim() || dotted(places.join(', '), `${draft.ageMin || 18}–${draft.ageMax || 65}`);
  const name = dotted(campaignName(draft), target.multi && networks.label(channel));
  // The ad takes the first of these texts that isn't empty, ending with the campaign's name, which
  // falls back to the objective's label. So the ad has a name even before any words are written.
  const adName = creative.headlines?.[0] || creative.headline || creative.primaryText || name;

  // `draftKey` is the same each time this draft is sent for the same account and channel, and
  // differs between the targets of one submit.
  return {
    draftKey: [draft.draftId, adAccountId, channel].join(':'),
    campaign: {
      adAccountId,
      name,
      objective: draft.objective,
      budget: budgetOn('campaign'),
      endAt,
      ...googleOptions(draft, channel),
    },
    adSet: {
      name: setName.slice(0, LONGEST_NAME),
      targeting: targetingFor(draft, platform),
      budget: budgetOn('adset'),
      endAt,
    },
    ad: { name: adName.slice(0, LONGEST_NAME), creative },
  };
}

function make(draft: LoadedDraft, target: Target) {
  const body = recordsFor(draft, target);
  const { draftKey, adSet, ad } = body;
  // An added ad sends no campaign or ad set. The draft itself is passed as `params` to fill the
  // ids in the path.
  if (draft.mode === 'ad')
    return adsData.call('POST /ads-manager/adsets/:adSetId/ads', { params: draft, body: { draftKey, ad } });
  if (draft.mode === 'new') return adsData.call('POST /ads-manager/campaigns', { body });
  return adsData.call('POST /ads-manager/campaigns/:campaignId/adsets', {
    params: draft,
    body: { draftKey, adSet, ad },
  });
}

async function workTarget(draft: LoadedDraft, target: Target, publish: boolean): Promise<TargetResult> {
  const made = await make(draft, target);
  // Without `launched`, a saved draft and a failed creation look alike in that field, so readers
  // tell them apart by `made`.
  if (!made.ok || !publish) return { target, made };
  const launched = await adsData.call('POST /ads-manager/campaigns/:id/launch', {
    params: { id: made.data.campaignId },
    body: {},
  });
  return { target, made, launched };
}

/**
 * Puts the campaigns just made under one shared budget, with the draft's whole total rather than
 * the share of a target.
 */
function joinInPool(draft: LoadedDraft, campaignIds: string[]) {
  const { objective, budgetType, poolAuto: autoRebalance, plan } = draft;
  const money = { total: totalOf(draft), budgetType, currency: currencyOf(draft) };
  const body = { name: campaignName(draft), objective, ...money, campaignIds, autoRebalance, plan };
  return saveOnce(() => adsData.call('POST /ads-manager/budget/pools', { body }));
}

/** Audiences are built in the account whose own tag is on the site, where there is one. */
function applySetUp(draft: LoadedDraft, made: { platform: string; campaignId: string }[]) {
  const { setup = {}, setupOff } = draft;
  // The switches are keyed by position in the unfiltered list, so `a0` turns off the first
  // audience and `r2` the third rule. Reordering the lists would move the switches to other items.
  const audiences = setup.audiences?.filter((_, index) => !setupOff[`a${index}`]) ?? [];
  const rules = setup.rules?.filter((_, index) => !setupOff[`r${index}`]) ?? [];
  const funnel = setupOff.f ? undefined : setup.funnel;
  if (audiences.length + rules.length === 0 && !funnel) return undefined;

  const accounts: Record<string, string> = {};
  const campaigns: Record<string, string> = {};
  for (const { platform, adAccountId } of accountsOf(draft)) {
    // The first account of a platform is taken, and a later one replaces it only if it owns the
    // tag. With accounts A and B, and B as owner, the result is B; with A as owner, A stays.
    if (!accounts[platform] || draft.tagOwners[platform] === adAccountId) accounts[platform] = adAccountId;
  }
  // One campaign stands for each platform. If several channels made campaigns there, the first is
  // kept.
  for (const { platform, campaignId } of made) campaigns[platform] ??= campaignId;
  return saveOnce(() =>
    adsData.call('POST /ads-manager/ai/setup/apply', { body: { accounts, campaigns, audiences, rules, funnel } }),
  );
}

/** Answers nothing when the draft's one campaign could not be made: that is toasted, and the step stays. */
export async function submitDraft(flow: Flow, publish: boolean): Promise<Submitted | undefined> {
  const { draft } = flow;
  flow.save();
  const results: TargetResult[] = [];
  for (const target of fundedTargets(draft)) results.push(await workTarget(draft, target, publish));

  const first = results[0]?.made;
  // Outside a pool the submit stops at this failure. In a pool the failed targets stay in
  // `results` and are told through the outcome.
  if (!isPooled(draft) && first && !first.ok) {
    toast(friendlyError(first), 'error');
    return undefined;
  }
  const submitted = { outcome: outcomeOf(results, publish), results, isNew: draft.mode === 'new' };
  const made = results.flatMap(({ target, made: reply }) =>
    reply.ok ? [{ platform: target.platform, campaignId: reply.data.campaignId }] : [],
  );
  // With nothing made, the return comes before `flow.forget()`, so the draft is still there for
  // another try.
  if (made.length === 0) return submitted;

  flow.forget();
  // A pool needs at least two campaigns. If two targets were tried and one failed, the remaining
  // campaign stays on its own and `pool` is undefined.
  const pool =
    made.length > 1
      ? await joinInPool(
          draft,
          made.map(({ campaignId }) => campaignId),
        )
      : undefined;
  return { ...submitted, pool, setUp: await applySetUp(draft, made) };
}
