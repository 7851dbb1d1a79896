import type { BudgetPlan } from '#contract/ads-manager/creation.ts';
import { sumBy } from '#contract/money.ts';

export const LEAST_DAILY_SHILLINGS = 5000;
const LARGEST_MOVE = 0.2;

type Weighed = { platform: string; weight: number };

/** Whole amounts that add up to the total. While a share is below `least`, the lightest platform is left out. */
export function splitBudget(total: number, platforms: readonly Weighed[], least: number) {
  const kept = [...platforms];
  const dropped: NonNullable<BudgetPlan['dropped']> = [];
  const shareOf = ({ weight }: Weighed) => (total * weight) / sumBy(kept, (entry) => entry.weight);

  while (kept.some((entry) => shareOf(entry) < least)) {
    const lightest = Math.min(...kept.map(({ weight }) => weight));
    const removed = kept.splice(
      kept.findLastIndex(({ weight }) => weight === lightest),
      1,
    );
    dropped.push(...removed.map(({ platform }) => ({ platform })));
  }
  const shares = kept.map((entry) => ({ platform: entry.platform, amount: Math.floor(shareOf(entry)) }));
  if (shares[0]) shares[0].amount += total - sumBy(shares, ({ amount }) => amount);
  return { shares, dropped };
}

export function splitEqually(total: number, platforms: readonly string[], least = LEAST_DAILY_SHILLINGS) {
  return splitBudget(
    total,
    platforms.map((platform) => ({ platform, weight: 1 })),
    least,
  );
}

/** From the one that yields least to the one that yields most; neither changes by more than a fifth. */
export function nextMove<Member extends { shillings: number; yieldRate: number }>(members: readonly Member[]) {
  const ranked = members.toSorted((first, second) => first.yieldRate - second.yieldRate);
  const [from, to] = [ranked[0], ranked.at(-1)];
  if (!from || !to || to.yieldRate <= from.yieldRate * 1.05) return undefined;
  const room = Math.min(
    from.shillings * LARGEST_MOVE,
    to.shillings * LARGEST_MOVE,
    from.shillings - LEAST_DAILY_SHILLINGS,
  );
  return room >= 1 ? { from, to, shillings: Math.floor(room) } : undefined;
}
