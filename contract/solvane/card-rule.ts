import type { EventSettings } from './event.ts';
import { type Guest, paidOf } from './guest.ts';

/** The amounts paid from which a guest earns each card; 0 means not set. */
export interface CardCuts {
  singleFromTzs: number;
  doubleFromTzs: number;
}

function cutOf(setting: unknown): number {
  const amount = Number(setting);
  return Number.isFinite(amount) && amount > 0 ? Math.round(amount) : 0;
}

export function cardCutsFromSettings(settings: EventSettings | undefined): CardCuts {
  const [single, double] = [cutOf(settings?.cardSingleFromTzs), cutOf(settings?.cardDoubleFromTzs)];
  const isReversed = double > 0 && double < single;
  return { singleFromTzs: isReversed ? double : single, doubleFromTzs: isReversed ? single : double };
}

/** A double ticket holds a double card from the single amount up. */
export function contributionCardType(guest: Guest, cuts: CardCuts): 'double' | 'single' | '' {
  const reaches = (cut: number) => cut > 0 && paidOf(guest) >= cut;
  if (reaches(cuts.doubleFromTzs)) return 'double';
  if (!reaches(cuts.singleFromTzs)) return '';
  return guest.ticketType === 'double' ? 'double' : 'single';
}
