import { roundMoney, sumBy } from '../money.ts';
import type { Settlement } from './scheme.ts';

type Recoveries = NonNullable<Settlement['recoveries']>;

/** Without a price, the amount in its review is what the harvest is worth, and the inputs still come off it. */
export const isUnpriced = ({ worth, status }: Settlement) => worth === 0 && status === 'pending_review';

/** What the contract's price and the deducted inputs make of it, where the amount was changed since. */
export function calculatedNet({ worth, status, grossAmount, recoveredAmount = 0 }: Settlement): number | undefined {
  if (worth === undefined || worth === grossAmount || status === 'void') return undefined;
  return roundMoney(Math.max(0, worth - recoveredAmount));
}

/** What inputs can come off: not what a reviewer has added to the price. */
const coverOf = ({ worth, grossAmount = 0 }: Settlement) => (worth ? Math.min(worth, grossAmount) : grossAmount);

/** Approved before all of the farmer's inputs were known, it would deduct more if it were sent back. */
export const couldDeductMore = (settlement: Settlement) =>
  settlement.status === 'approved' &&
  settlement.recoveries !== undefined &&
  coverOf(settlement) > (settlement.recoveredAmount ?? 0);

/**
 * What a farmer's settlements deduct while they wait for their review: the oldest inputs from the oldest harvest, as far
 * as its worth reaches. An input's `open` amount is what no other settlement has deducted.
 */
export function deductionsOf<Waiting extends Settlement>(
  waiting: readonly Waiting[],
  inputs: readonly { inputId: string; open: number }[],
): Map<Waiting, Recoveries> {
  const open = new Map(inputs.map((input) => [input.inputId, input.open]));
  return new Map(
    waiting.map((settlement) => {
      let left = coverOf(settlement);
      const recoveries = [...open].flatMap(([inputId, most]) => {
        const amount = roundMoney(Math.min(left, most));
        if (amount <= 0) return [];
        left = roundMoney(left - amount);
        open.set(inputId, roundMoney(most - amount));
        return [{ inputId, amount }];
      });
      return [settlement, recoveries];
    }),
  );
}

export const deductedFor = (settlements: readonly Settlement[], inputId: string) =>
  sumBy(
    settlements.flatMap(({ recoveries = [] }) => recoveries).filter((recovery) => recovery.inputId === inputId),
    ({ amount }) => amount,
  );
