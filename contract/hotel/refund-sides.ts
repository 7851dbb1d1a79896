import { roundMoney } from '../money.ts';
import type { FolioSums } from './stays.ts';

/** A sum for each of the two who pay for a stay. */
export interface Sides {
  guest: number;
  company: number;
}

/** What each side has paid beyond its own part of the bill. */
export const surplusOf = ({ balance, companyShare = 0, companyPaid = 0 }: FolioSums): Sides => ({
  guest: Math.max(-balance, 0),
  company: companyShare > 0 ? Math.max(roundMoney(companyPaid - companyShare), 0) : 0,
});

/**
 * Whose money a refund gives back: what the guest or the company paid too much, else their latest payments. More than was
 * paid too much corrects a single payment: the company's if it overpaid most, or if only its money suffices.
 */
export function refundSides(amount: number, held: Sides, surplus: Sides): Sides {
  const given: Sides = { guest: 0, company: 0 };
  const left = () => roundMoney(amount - given.guest - given.company);
  const take = (side: keyof Sides, limit: number) => {
    given[side] = roundMoney(given[side] + Math.min(left(), limit, held[side] - given[side]));
  };
  if (amount <= roundMoney(surplus.guest + surplus.company)) {
    take('guest', surplus.guest);
    take('company', surplus.company);
  }
  const isCompanys = surplus.company > surplus.guest || (held.guest < left() && held.company >= left());
  for (const side of isCompanys ? (['company', 'guest'] as const) : (['guest', 'company'] as const)) take(side, left());
  return given;
}
