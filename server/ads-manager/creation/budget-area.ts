/*
 * Answers three budget questions for the ad creation steps: how to split a budget over platforms,
 * how to keep campaigns in a shared pool, and what money has bought lately. A plan goes through
 * the ads model with a proposed weighted split, or else is a plain equal split, and both end in
 * the same splitting function. Rates are computed at request time from recorded days. Pools are
 * only stored here; the daily work registered with the area moves their money.
 */
import {
  type BudgetPlan,
  type DeliveryRates,
  planQuestion,
  type PlanQuestion,
  poolInput,
} from '#contract/ads-manager/creation.ts';
import { rowResults } from '#contract/ads-manager/insight.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY, sumBy } from '#contract/money.ts';
import { hasLanguageModel } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { logActivity } from '../activity-log.ts';
import { askAdsModel } from '../ai/ads-model.ts';
import { shillingsPer } from '../guardrails.ts';
import { type PlayedDay, playedDays, REACH_RATE } from '../insights.ts';
import { type Account, accounts, campaigns } from '../records.ts';
import { type AdsContext, getInScope, inScope, scopedBody } from '../scope.ts';
import { budgetPools, rebalancePools } from './budget-pools.ts';
import { LEAST_DAILY_SHILLINGS, splitBudget, splitEqually } from './budget-split.ts';
import { restate } from './drafts.ts';

const ESTIMATE_DAYS = 30;
const STARTING_SHILLINGS = 20_000;
const STARTING_DAYS = 14;

const WHY = {
  en: ['Best suited to this goal.', 'Reaches people whom the others miss.', 'Enough for a first week of results.'],
  sw: [
    'Inafaa zaidi lengo hili.',
    'Inawafikia ambao wengine hawawafikii.',
    'Inatosha kupata matokeo ya wiki ya kwanza.',
  ],
};

/**
 * The floor is kept in shillings and restated into the currency of the question, so shares and
 * floor are compared in one unit.
 */
const leastShare = ({ currency = BASE_CURRENCY }: PlanQuestion) =>
  restate(LEAST_DAILY_SHILLINGS, BASE_CURRENCY, currency);

function proposeSplit(question: PlanQuestion): BudgetPlan {
  const { objective, platforms, budgetType, currency = BASE_CURRENCY, language } = question;
  const [forBest, forOthers, forTotal] = language === 'sw' ? WHY.sw : WHY.en;
  // The starting figure is per platform and per day. Two platforms on a lifetime budget give
  // 20,000 × 2 × 14 = 560,000 shillings; on a daily budget they give 40,000.
  const starting = STARTING_SHILLINGS * platforms.length * (budgetType === 'lifetime' ? STARTING_DAYS : 1);
  // A total of 0 means that the user named none, so the starting figure is used, rounded up after
  // conversion. The returned note then explains the figure.
  const total = question.total || Math.ceil(restate(starting, BASE_CURRENCY, currency));
  const best = objective === 'sales' || objective === 'traffic' ? 'google' : 'meta';
  const weighed = platforms.map((platform) => ({ platform, weight: platform === best ? 1.5 : 1 }));
  // For a goal that favours meta, 12,000 shillings over meta and google weigh out at 7,200 and
  // 4,800. The second is below the 5,000 floor, so google is dropped and meta gets all 12,000.
  const { shares, dropped } = splitBudget(total, weighed, leastShare(question));
  const explained = shares.map((share) => Object.assign(share, { why: share.platform === best ? forBest : forOthers }));
  return { ai: true, total, dropped, shares: explained, note: question.total ? undefined : forTotal };
}

function planBudget(context: AdsContext, question: PlanQuestion): BudgetPlan {
  // A zero total takes this path even without a language model, because only proposeSplit can
  // suggest a figure. An equal split of 0 would put each share below the floor and drop every
  // platform.
  if (question.ai && (hasLanguageModel(context) || question.total === 0)) {
    const { sandboxNote, note, ...plan } = askAdsModel(context, question, proposeSplit);
    // join writes an undefined note as nothing, and trim takes off the space that it leaves
    // behind.
    return { ...plan, note: [note, sandboxNote].join(' ').trim() };
  }
  const { shares, dropped } = splitEqually(question.total, question.platforms, leastShare(question));
  return {
    ai: false,
    total: question.total,
    dropped,
    shares: shares.map((share) => Object.assign(share, { reason: 'equal' })),
  };
}

/** Results count only from campaigns with the same goal. */
function deliveryRates(context: AdsContext, account: Account, objective: string, currency: string): DeliveryRates {
  const since = { above: addDays(today(), -ESTIMATE_DAYS) };
  const onPlatform = inScope(context, playedDays.list(context, { platform: account.platform, date: since }));
  const own = onPlatform.filter(({ adAccountId }) => adAccountId === account.adAccountId);
  // The account's own days win, even if there are few. Without any, the other accounts on the
  // platform stand in. The array itself is kept, not a copy, because the basis below is told by
  // comparing it with `own`.
  const days = own.length > 0 ? own : onPlatform;
  if (days.length === 0) return { basis: 'none', days: ESTIMATE_DAYS };

  const sameGoal = new Set(campaigns.list(context, { objective }).map(({ campaignId }) => campaignId));
  function perUnit(rows: PlayedDay[], count: (day: PlayedDay) => number) {
    // Rows can come from accounts in different currencies, so each spend is turned into shillings
    // before adding, and the sum is then restated. At 2,500 shillings to the unit, 50,000 spent is
    // 20 units, and 400 clicks make a rate of 20 per unit.
    const spent = sumBy(rows, (day) => day.spend * shillingsPer(day.currency)) / shillingsPer(currency);
    // Without spend there is no rate. Undefined says so, where a division would give Infinity or
    // NaN.
    return spent > 0 ? sumBy(rows, count) / spent : undefined;
  }
  // Impressions, reach and clicks use all the chosen days. Results use only days of campaigns with
  // the same goal, for both the count and the spend, so they can be undefined while the other
  // rates are known.
  return {
    basis: days === own ? 'account' : 'platform',
    days: ESTIMATE_DAYS,
    impressions: perUnit(days, ({ impressions }) => impressions),
    reach: perUnit(days, ({ impressions }) => impressions * REACH_RATE),
    clicks: perUnit(days, ({ clicks }) => clicks),
    results: perUnit(
      days.filter(({ campaignId }) => sameGoal.has(campaignId)),
      (day) => Object.values(rowResults(day))[0] ?? 0,
    ),
  };
}

export const adsBudgetArea = defineArea({
  modules: ['ads_manager'],
  dueWork: [rebalancePools],
  routes: [
    serve('POST /ads-manager/budget/plan', { body: scopedBody(planQuestion.entries) }, (context) =>
      planBudget(context, context.body),
    ),

    serve('POST /ads-manager/budget/pools', { body: scopedBody(poolInput.entries) }, (context) => {
      // Called for its refusal alone. Each campaign is checked before the log entry and the
      // insert, so a pool is not stored with a campaign that the caller may not reach.
      for (const campaignId of context.body.campaignIds) getInScope(context, campaigns, campaignId);
      logActivity(context, 'Budget pool created', context.body);
      return budgetPools.insert(context, context.body);
    }),

    serve('GET /ads-manager/budget/rates', (context) => {
      const { adAccountId = '', objective = '', currency = BASE_CURRENCY } = context.query;
      return deliveryRates(context, getInScope(context, accounts, adAccountId), objective, currency);
    }),
  ],
});
