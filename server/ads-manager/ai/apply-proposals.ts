/*
 * Turns proposals that arrive in a request body into ads-manager records. applySetUp makes
 * audiences, a funnel and rules, each as a step with its own result, so that one refusal doesn't
 * stop the others. applyBlueprint drafts a campaign, then its ad sets, then their ads, and a
 * refusal there ends the whole call. A set-up finds its accounts and campaigns through maps from
 * platform to id, which the body has to bring along.
 */
import * as v from 'valibot';
import type { SetUpResult } from '#contract/ads-manager/ai-requests.ts';
import { budgetType, creativeInput, targetingInput } from '#contract/ads-manager/creation.ts';
import { amount, optionalText, requiredName, shortText } from '#contract/field-shapes.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { AI_ACTOR, logActivity } from '../activity-log.ts';
import { AUDIENCE_TYPES, FUNNEL_SOURCES } from '../audiences/audience-types.ts';
import { createAudience } from '../audiences/audiences.ts';
import { draftAd, draftAdSet, draftCampaign } from '../creation/drafts.ts';
import { tryStep } from '../creation/try-step.ts';
import { accounts, campaigns, funnels, rules } from '../records.ts';
import { type AdsContext, getInScope, refuseAds, scopedBody } from '../scope.ts';

/**
 * A proposed stage has only a name, so each one gets this target.
 */
const POOL_TARGET = 500;

const named = v.object({ name: requiredName() });
/**
 * Keyed by platform, as in { meta: 'a1', google: 'a2' }.
 */
const idByPlatform = v.record(v.string(), shortText);

/**
 * A missing list of audiences or rules becomes an empty one, so applySetUp can spread both without
 * a check. The funnel has no default: when it is absent, none is made.
 */
export const setUpBody = scopedBody({
  accounts: idByPlatform,
  campaigns: idByPlatform,
  audiences: v.optional(
    v.array(v.object({ ...named.entries, platform: shortText, type: shortText, pixelId: optionalText })),
    [],
  ),
  funnel: v.optional(v.object({ ...named.entries, stages: v.pipe(v.array(named), v.minLength(2), v.maxLength(5)) })),
  rules: v.optional(v.array(named), []),
});

type SetUp = v.InferOutput<typeof setUpBody>;

function accountFor(context: AdsContext, setUp: SetUp, platform: string) {
  // Inside applySetUp this refusal comes back from tryStep as a value, so only the audience of
  // that platform fails.
  const id =
    setUp.accounts[platform] ??
    refuseAds(422, 'account_missing', [
      'There is no ad account for this platform.',
      'Hakuna akaunti ya matangazo ya jukwaa hili.',
    ]);
  return getInScope(context, accounts, id);
}

function makeAudience(
  context: AdsContext,
  setUp: SetUp,
  { name, platform, type, pixelId }: SetUp['audiences'][number],
) {
  const { adAccountId } = accountFor(context, setUp, platform);
  // A platform or type that isn't in the table is not refused. It becomes a saved interest, and
  // the spec still keeps the type as it was sent.
  const kind = AUDIENCE_TYPES[platform]?.find((known) => known.type === type)?.kind ?? 'saved_interest';
  createAudience(context, {
    adAccountId,
    platform,
    name,
    kind,
    spec: { type, pixelId },
    funnelStage: 'warm',
    createdBy: 'ai',
  });
}

function makeFunnel(context: AdsContext, setUp: SetUp, funnel: NonNullable<SetUp['funnel']>) {
  // A funnel belongs to one campaign, so the first entry is taken: { meta: 'c1', google: 'c2' }
  // ties it to c1 and to the sources of meta.
  const [platform = '', id = ''] = Object.entries(setUp.campaigns)[0] ?? [];
  const { campaignId, adAccountId } = getInScope(context, campaigns, id);
  const sources = FUNNEL_SOURCES[platform] ?? [];
  // Sources are matched to stages by position. If the platform lists two and the funnel has three
  // stages, the third falls back to website_visitors.
  const stages = funnel.stages.map(({ name }, index) => ({
    stageId: `s${index + 1}`,
    index,
    name,
    poolSource: sources[index] ?? 'website_visitors',
    poolTarget: POOL_TARGET,
  }));
  const made = funnels.insert(context, {
    name: funnel.name,
    platform,
    adAccountId,
    campaignId,
    stages,
    status: 'draft',
    createdBy: 'ai',
  });
  logActivity(context, 'Funnel created', made, AI_ACTOR);
}

/** One for each new campaign, so that it never proposes anything about an older one. */
function makeRule(context: AdsContext, setUp: SetUp, name: string) {
  // A single proposed rule makes two rows when there are two campaigns, yet it is one step and
  // gives one result.
  for (const id of Object.values(setUp.campaigns)) {
    const { campaignId, adAccountId } = getInScope(context, campaigns, id);
    // The proposal brings only a name, so the condition is set here. It has to agree with what
    // proposeSetUp tells the user: under 0.5% for three days, which is the 72 hours below.
    const rule = rules.insert(context, {
      name,
      adAccountId,
      status: 'active',
      mode: 'manual',
      schedule: 'daily',
      scope: { level: 'campaign', entityId: campaignId },
      conditions: [{ metric: 'ctr', operator: '<', value: 0.5, windowHours: 72 }],
      actions: [{ type: 'pause' }],
    });
    logActivity(context, 'Rule created', rule, AI_ACTOR);
  }
}

export function applySetUp(context: AdsContext, setUp: SetUp): SetUpResult[] {
  // A refusal becomes an entry with ok: false and its error. The kind and name are repeated in the
  // result so that the caller can match it to the proposal.
  function resultOf(kind: string, name: string, make: () => void): SetUpResult {
    const outcome = tryStep(context, make);
    return outcome instanceof Refusal ? { kind, name, ok: false, error: outcome.error } : { kind, name, ok: true };
  }
  const { funnel } = setUp;
  // The steps run as the array is built, in the order of the results: audiences, funnel, rules.
  // Without a funnel there is no entry for it.
  return [
    ...setUp.audiences.map((audience) =>
      resultOf('audience', audience.name, () => makeAudience(context, setUp, audience)),
    ),
    ...(funnel ? [resultOf('funnel', funnel.name, () => makeFunnel(context, setUp, funnel))] : []),
    ...setUp.rules.map(({ name }) => resultOf('rule', name, () => makeRule(context, setUp, name))),
  ];
}

/**
 * Gaps are allowed almost everywhere, because applyBlueprint fills in names, the objective and the
 * budget type. Only the account and the budget are insisted on there.
 */
export const blueprintBody = scopedBody({
  adAccountId: shortText,
  blueprint: v.object({
    campaign: v.optional(
      v.object({
        name: optionalText,
        objective: optionalText,
        budgetTzs: v.optional(amount),
        budgetType: optionalText,
      }),
      {},
    ),
    adSets: v.optional(v.array(v.object({ name: optionalText, targeting: v.optional(targetingInput, {}) })), []),
    ads: v.optional(
      v.array(
        v.object({ name: optionalText, adSetIndex: v.optional(v.number()), creative: v.optional(creativeInput, {}) }),
      ),
      [],
    ),
  }),
});

export function applyBlueprint(context: AdsContext, { adAccountId, blueprint }: v.InferOutput<typeof blueprintBody>) {
  const { name = 'Campaign', objective = 'traffic', budgetTzs, budgetType: period } = blueprint.campaign;
  if (!accounts.find(context, adAccountId))
    refuseAds(422, 'ads_account_missing', ['Connect an ad account first.', 'Unganisha akaunti ya matangazo kwanza.']);
  // A missing budget and a budget of 0 are both refused, before the first draft, so that no
  // half-made campaign stays behind.
  if (!budgetTzs)
    refuseAds(422, 'ads_budget_missing', [
      'Enter a budget, and build the blueprint again.',
      'Weka bajeti, kisha andaa mpango tena.',
    ]);
  // A period that the budgetType schema doesn't accept, or none at all, becomes 'daily'.
  const budget = { amount: budgetTzs, currency: BASE_CURRENCY, type: v.is(budgetType, period) ? period : 'daily' };
  const campaign = draftCampaign(context, { adAccountId, name, objective, budget }, AI_ACTOR);

  // The position in this list is the number that an ad's adSetIndex refers to, so the ad sets must
  // be walked in the order they were sent.
  for (const [index, planned] of blueprint.adSets.entries()) {
    const adSet = draftAdSet(context, campaign, {
      name: planned.name ?? `Ad set ${index + 1}`,
      targeting: planned.targeting,
    });
    // With adSetIndex 0, 1, 0 the first ad set gets the first and third ads. An ad whose index is
    // missing, or matches no ad set, isn't drafted.
    for (const ad of blueprint.ads.filter(({ adSetIndex }) => adSetIndex === index)) {
      draftAd(context, adSet, { name: ad.name ?? 'Ad', creative: ad.creative });
    }
  }
  return { campaignId: campaign.campaignId };
}
