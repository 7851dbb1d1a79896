/*
 * Checks automation rules against campaign figures and turns matches into proposals that a person
 * can approve. A timed pass picks the rules that are due, each run tests the live campaigns in the
 * rule's scope, and matches are stored as open recommendations. Campaign status and budgets change
 * only when a proposal is applied. The tables of operators and actions serve both the check on a
 * new rule and its later runs, so the two accept the same terms.
 */
import type { AutomationRule, Recommendation, RuleInput } from '#contract/ads-manager/automation.ts';
import { changedBudget } from '#contract/ads-manager/budget-change.ts';
import { type Campaign, isLive } from '#contract/ads-manager/campaign.ts';
import { rowResults } from '#contract/ads-manager/insight.ts';
import { RULE_METRICS, RULE_OPERATORS } from '#contract/ads-manager/rule-terms.ts';
import { inBoth } from '#contract/both-languages.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { HOUR_MS } from '#contract/durations.ts';
import { sumBy } from '#contract/money.ts';
import type { Words } from '#contract/wording.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { AI_ACTOR, logActivity } from './activity-log.ts';
import { budgetHolders, setBudget } from './delivery.ts';
import { isDryRun, shillingsPer } from './guardrails.ts';
import { type PlayedDay, playedDays } from './insights.ts';
import { adsCollection, campaigns, type Owned, rules } from './records.ts';
import { type AdsContext, inScope, refuseAds } from './scope.ts';

type Rule = AutomationRule & Owned;
type Condition = RuleInput['conditions'][number];
type Proposal = Omit<Recommendation, 'payload'> &
  Owned & { ruleId: string; payload: { campaignId: string; type: string; value?: number | undefined } };

export const proposals = adsCollection<Proposal, 'recId'>('recommendation', 'recId');

/**
 * The keys double as the list of operators that requireKnownTerms accepts, so a new one is added
 * here.
 */
const COMPARISONS: Partial<Record<string, (figure: number, value: number) => boolean>> = {
  '>': (figure, value) => figure > value,
  '>=': (figure, value) => figure >= value,
  '<': (figure, value) => figure < value,
  '<=': (figure, value) => figure <= value,
};

const ACTIONS: Partial<Record<string, [kind: string, verb: Words]>> = {
  pause: ['pause', ['Pause', 'Sitisha']],
  increase_budget: ['budget change', ['Raise the budget of', 'Ongeza bajeti ya']],
  decrease_budget: ['budget change', ['Lower the budget of', 'Punguza bajeti ya']],
  notify: ['alert', ['Look at', 'Angalia']],
};

const METRICS: Partial<Record<string, Words>> = RULE_METRICS;
const OPERATORS: Partial<Record<string, Words>> = RULE_OPERATORS;

function conditionText({ metric, operator, value }: Condition): string {
  // A metric or operator without wording is shown by its raw key in both languages.
  const [name = [metric, metric], comparison = [operator, operator]] = [METRICS[metric], OPERATORS[operator]];
  const figure = value.toLocaleString('en-US');
  return inBoth([`${name[0]} ${comparison[0]} ${figure}`, `${name[1]} ${comparison[1]} ${figure}`]);
}

/** Money is in shillings, so that one rule serves accounts of any currency. */
function figuresOf(days: PlayedDay[]): Partial<Record<string, number>> {
  const spend = sumBy(days, (day) => day.spend * shillingsPer(day.currency));
  const impressions = sumBy(days, (day) => day.impressions);
  const clicks = sumBy(days, (day) => day.clicks);
  // Adds up results of every type, so cpr is the cost per result of whatever kind.
  const results = sumBy(days, (day) => sumBy(Object.values(rowResults(day)), (count) => count));
  const value = sumBy(days, (day) => (day.metrics.purchaseValue ?? 0) * shillingsPer(day.currency));
  // Nothing guards against division by zero. 0 / 0 is NaN, which fails every comparison; spend
  // with no clicks makes cpc Infinity, so "cpc > 500" holds. With 30 clicks on 1,500 impressions,
  // ctr is 2.
  return {
    spend,
    impressions,
    clicks,
    results,
    ctr: (clicks / impressions) * 100,
    cpc: spend / clicks,
    cpr: spend / results,
    roas: value / spend,
  };
}

export function requireKnownTerms({ conditions, actions }: RuleInput): void {
  // Called with no days just for its keys, which are the metrics a condition may name; the values
  // are not used.
  const metrics = figuresOf([]);
  // Object.hasOwn keeps inherited names such as 'toString' from passing as known terms.
  const isKnown =
    conditions.every(
      ({ metric, operator }) => Object.hasOwn(metrics, metric) && Object.hasOwn(COMPARISONS, operator),
    ) &&
    actions.every(({ type, value = 0 }) => Object.hasOwn(ACTIONS, type) && (type !== 'decrease_budget' || value < 100));
  // `every` is true for an empty list, so empty conditions and actions need their own checks.
  if (!isKnown || conditions.length === 0 || actions.length === 0) {
    refuseAds(422, 'ads_rule_invalid', [
      'Choose a condition and an action from the lists. A budget can be lowered by less than 100%.',
      'Chagua sharti na hatua kutoka kwenye orodha. Bajeti hupunguzwa kwa chini ya 100%.',
    ]);
  }
}

function holds(days: PlayedDay[], { metric, operator, value, windowHours = 24 }: Condition): boolean {
  // Hours are rounded up to whole calendar days that include today: 24 gives today alone, 30 or 48
  // give yesterday and today.
  const since = addDays(today(), 1 - Math.ceil(windowHours / 24));
  const inWindow = days.filter(({ date }) => date >= since);
  // No days in the window means no match, so "spend < 1000" does not fire for a campaign without
  // figures. An unknown metric becomes NaN and fails as well.
  return inWindow.length > 0 && !!COMPARISONS[operator]?.(figuresOf(inWindow)[metric] ?? NaN, value);
}

function watchedCampaigns(context: TenantContext, { scope, clientId }: Rule): Campaign[] {
  // entityId may be a campaign's id or an ad account's id, which covers that account's live
  // campaigns; without one the rule watches all in scope.
  const entityId = scope?.entityId || 'all';
  // The rule's clientId is put in as the request body so that inScope narrows by the rule's client
  // and not by whoever set off the run.
  return inScope({ ...context, body: { clientId } }, campaigns.list(context)).filter(
    (campaign) => isLive(campaign) && ['all', campaign.campaignId, campaign.adAccountId].includes(entityId),
  );
}

function propose(context: TenantContext, rule: Rule, campaign: Campaign): void {
  const { campaignId, adAccountId } = campaign;
  const waiting = proposals.list(context, { ruleId: rule.ruleId, status: 'open' });
  // While this rule has an open proposal for the campaign, no other is added, so an hourly rule
  // does not pile up copies. Different rules may still each propose.
  if (waiting.some(({ payload }) => payload.campaignId === campaignId)) return;
  const reason = rule.conditions?.map(conditionText);
  for (const action of rule.actions ?? []) {
    // An action type missing from the table is put forward as an alert.
    const [kind, verb] = ACTIONS[action.type] ?? ['alert', ['Look at', 'Angalia']];
    const title = inBoth([`${verb[0]} ${campaign.name}`, `${verb[1]} ${campaign.name}`]);
    proposals.insert(context, {
      kind,
      title,
      adAccountId,
      ruleId: rule.ruleId,
      status: 'open',
      priority: 'normal',
      createdBy: inBoth([`Rule: ${rule.name}`, `Kanuni: ${rule.name}`]),
      rationale: inBoth([
        `The rule "${rule.name}" matched: ${reason?.join(' and ')}.`,
        `Kanuni "${rule.name}" imetimia: ${reason?.join(', ')}.`,
      ]),
      scope: { level: 'campaign', entityId: campaignId },
      payload: { campaignId, ...action },
    });
    logActivity(context, 'Change proposed', { ...campaign, name: title }, AI_ACTOR);
  }
}

/** A rule only proposes: nothing changes until a person approves. */
export function runRule(context: TenantContext, rule: Rule) {
  // The days are read once and grouped for all campaigns. They start 90 days back, which is as far
  // as a condition's window can reach.
  const daysOf = Map.groupBy(
    playedDays.list(context, { isSynced: true, date: { from: addDays(today(), -90), to: today() } }),
    (day) => day.campaignId,
  );
  // All conditions must hold together. A campaign with no days gets an empty list, which fails any
  // condition.
  const matching = watchedCampaigns(context, rule).filter(({ campaignId }) =>
    rule.conditions?.every((condition) => holds(daysOf.get(campaignId) ?? [], condition)),
  );
  for (const campaign of matching) propose(context, rule, campaign);
  const matched = matching.length > 0;
  // The time is saved even when nothing matched; otherwise runDueRules would find the rule due
  // again on its next pass.
  rules.update(context, rule.ruleId, { lastRunAt: now().toISOString(), lastRunMatched: matched });
  const names = matching.map(({ name }) => name).join(', ');
  return {
    matched,
    actionTaken: matched ? inBoth([`Sent for approval: ${names}`, `Zimetumwa kuidhinishwa: ${names}`]) : '',
  };
}

export function runDueRules(context: TenantContext): void {
  for (const rule of rules.list(context, { status: 'active' })) {
    // Any schedule other than 'daily' runs hourly. A rule that has never run counts from its
    // creation, so an hourly one made at 10:00 is first due at 11:00.
    const pauseMs = (rule.schedule === 'daily' ? 24 : 1) * HOUR_MS;
    if (now().getTime() - Date.parse(rule.lastRunAt ?? rule.createdAt) >= pauseMs) runRule(context, rule);
  }
}

export function applyProposal(context: AdsContext, { payload: { campaignId, type, value } }: Proposal): void {
  const campaign =
    campaigns.find(context, campaignId) ??
    refuseAds(422, 'ads_campaign_gone', ['That campaign was deleted.', 'Kampeni hiyo ilifutwa.']);
  // In a dry run, a pause leaves the stored status as it is.
  if (type === 'pause' && !isDryRun()) campaigns.update(context, campaignId, { status: 'paused' });
  for (const holder of budgetHolders(context, campaign)) {
    // An undefined result means this holder's budget stays the same. A result of 0 would still be
    // passed on, hence the explicit comparison.
    const budget = changedBudget({ type, value }, holder);
    if (budget !== undefined) setBudget(context, holder, budget);
  }
}
