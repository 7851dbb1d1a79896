/*
 * Stores budget pools and, once a day for each pool that asks for it, moves money from the
 * campaign with the fewest clicks per shilling to the one with the most. Each campaign is first
 * reduced to a member with its budget in shillings, so that accounts in different currencies can
 * be compared. The move is chosen in shillings and written back in each account's own currency.
 */
import { isLive } from '#contract/ads-manager/campaign.ts';
import type { PoolInput } from '#contract/ads-manager/creation.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { attempt, onceFor } from '#server/platform/scheduler.ts';
import { AI_ACTOR } from '../activity-log.ts';
import { budgetHolders, setBudget } from '../delivery.ts';
import { isDryRun, shillingsPer } from '../guardrails.ts';
import { playedDays } from '../insights.ts';
import { accounts, adsCollection, campaigns } from '../records.ts';
import { nextMove } from './budget-split.ts';

const DAYS_WEIGHED = 7;

export const budgetPools = adsCollection<PoolInput & { poolId: string }, 'poolId'>('budget pool', 'poolId');

/** A running campaign with one budget, and the clicks that each shilling of it brought lately. */
function poolMember(context: TenantContext, campaignId: string) {
  const campaign = campaigns.find(context, campaignId);
  // Only a live campaign with exactly one budget holder can take part. The others return an empty
  // list, which flatMap in rebalance removes.
  const [holder, ...others] = campaign && isLive(campaign) ? budgetHolders(context, campaign) : [];
  if (!holder?.budgetTzs || others.length > 0) return [];
  const rate = shillingsPer(accounts.get(context, holder.adAccountId).currency);
  const days = playedDays.list(context, { campaignId, date: { above: addDays(today(), -DAYS_WEIGHED) } });
  const spent = sumBy(days, ({ spend }) => spend) * rate;
  // A campaign that spent nothing counts as yielding 0, so it ranks lowest and gives money up.
  const yieldRate = spent > 0 ? sumBy(days, ({ clicks }) => clicks) / spent : 0;
  return [{ holder, rate, yieldRate, shillings: holder.budgetTzs * rate }];
}

function rebalance(context: TenantContext, { campaignIds }: PoolInput): void {
  const move = nextMove(campaignIds.flatMap((campaignId) => poolMember(context, campaignId)));
  if (!move) return;
  const { from, to } = move;
  // A whole number of cents in the dearer currency, so that the pool keeps its total exactly.
  const step = Math.max(1, from.rate / 100, to.rate / 100);
  // With rates of 2,500 and 1 the step is 25 shillings, one cent of the dearer currency. A move of
  // 10,010 becomes 10,000, which is exactly 4.00 on the dearer side.
  const moved = Math.floor(move.shillings / step) * step;
  // The raise comes first because setBudget checks the ceiling. If it refuses, the other budget
  // has not been lowered yet.
  setBudget(context, to.holder, roundMoney((to.shillings + moved) / to.rate), AI_ACTOR);
  setBudget(context, from.holder, roundMoney((from.shillings - moved) / from.rate), AI_ACTOR);
}

export function rebalancePools(context: TenantContext): void {
  // Leaves before onceFor, so a dry run does not use up the day's key.
  if (isDryRun()) return;
  for (const pool of budgetPools.list(context).filter(({ autoRebalance }) => autoRebalance)) {
    // The key joins pool and day, so this can run many times a day and still move money once. Each
    // pool has its own attempt.
    attempt(context, () => onceFor(context, `ads-pool:${pool.poolId}:${today()}`, () => rebalance(context, pool)));
  }
}
