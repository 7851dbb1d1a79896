import { nameKey } from '#contract/name-key.ts';
import { roundMoney, sumBy } from '../../money.ts';
import type { Words } from '../../wording.ts';
import {
  detailNumber,
  type Details,
  detailText,
  entriesOf,
  groupedByName,
  type ManufacturingAction,
} from '../action.ts';
import { batchOf, DELIVERY_TYPES } from './chain.ts';
import { acceptedKg, isConsigned, outrightAmount, twoPlaces } from './weight-chain.ts';

export const ADVANCE = 'coffee-farmer-advance';

export const SETTLEMENT = 'coffee-consignment-settlement';

/** The records that put a grower in debt or clear it. */
export const ACCOUNT_TYPES = [ADVANCE, ...DELIVERY_TYPES, SETTLEMENT];

/** On a delivery: the shillings of earlier advances that were kept back from its payment. */
export const DEDUCTED_KEY = 'Advance deducted (TZS)';

/** On a delivery that paid out again what it had kept back: the most that it ever kept. */
export const KEPT_ONCE_KEY = '_keptOnce (TZS)';

export const farmerOf = (details: Details) => detailText(details, 'Farmer');

/** Deliveries and advances name their grower, so two of one name would share one account. */
export const farmerNameTaken = (name: string): Words => [
  `${name} is already registered. Add the village to tell them apart, such as "${name} (Kibosho)".`,
  `${name} ameshasajiliwa. Ongeza kijiji ili kuwatofautisha, kama "${name} (Kibosho)".`,
];

export const isGrant = (advance: Details) => nameKey(detailText(advance, 'Recovery basis')) === 'grant';

/** What was given in units comes to their quantity times their cost. */
export const unitsAmount = (advance: Details) =>
  twoPlaces(detailNumber(advance, 'Quantity') * detailNumber(advance, 'Unit cost (TZS)'));

export function contractFigures(contract: Details) {
  const fromArea = detailNumber(contract, 'Area (acres)') * detailNumber(contract, 'Expected yield per acre (kg)');
  const kg = detailNumber(contract, 'Expected yield (kg)') || twoPlaces(fromArea);
  return { kg, value: roundMoney(kg * detailNumber(contract, 'Agreed price per kg (TZS)')) };
}

export function payoutsOf(settlement: Details) {
  return entriesOf(settlement['_settlementBreakdown']).map((entry) => ({
    farmer: detailText(entry, 'farmer'),
    payout: detailNumber(entry, 'payout'),
    deducted: detailNumber(entry, 'deducted'),
    keptOnce: Math.max(detailNumber(entry, 'deducted'), detailNumber(entry, 'keptOnce')),
  }));
}

/** What a delivery or a settlement pays to each grower, and the shillings that are, or once were, kept back from it. */
export function earningsOf({ actionType, details }: ManufacturingAction): ReturnType<typeof payoutsOf> {
  if (actionType === SETTLEMENT) return payoutsOf(details);
  const deducted = detailNumber(details, DEDUCTED_KEY);
  const keptOnce = Math.max(deducted, detailNumber(details, KEPT_ONCE_KEY));
  return [{ farmer: farmerOf(details), payout: outrightAmount(details), deducted, keptOnce }];
}

function debtChanges(action: ManufacturingAction): [farmer: string, shillings: number][] {
  const { actionType, details } = action;
  if (actionType !== ADVANCE) return earningsOf(action).map(({ farmer, deducted }) => [farmer, -deducted]);
  const shillings = detailNumber(details, 'Amount (TZS)') * (detailNumber(details, 'Exchange rate') || 1);
  return isGrant(details) ? [] : [[farmerOf(details), shillings]];
}

/** What each grower, by the `nameKey`, still owes of their advances, in shillings, from the records of `ACCOUNT_TYPES`. */
export function advancesOwed(records: readonly ManufacturingAction[]): Map<string, number> {
  const owed = new Map<string, number>();
  for (const [farmer, change] of records.flatMap(debtChanges)) {
    const key = nameKey(farmer);
    owed.set(key, roundMoney((owed.get(key) ?? 0) + change));
  }
  return owed;
}

export const payoutPool = (settlement: Details) =>
  roundMoney(
    detailNumber(settlement, 'Sale revenue (TZS)') -
      detailNumber(settlement, 'Buyer costs (TZS)') -
      detailNumber(settlement, 'Buyer margin (TZS)'),
  );

/** The pool, shared among a batch's consignors by accepted weight. The shares add up to it exactly. */
export function sharePool(settlement: Details, deliveries: readonly ManufacturingAction[]) {
  const batch = batchOf(settlement);
  const consigned = deliveries.filter(({ details }) => isConsigned(details) && batchOf(details) === batch);
  const growers = groupedByName(consigned, farmerOf).map(([farmer, own]) => ({
    farmer,
    kg: twoPlaces(sumBy(own, ({ details }) => acceptedKg(details))),
  }));
  const kgOfFirst = (count: number) => sumBy(growers.slice(0, count), ({ kg }) => kg);
  const whole = kgOfFirst(growers.length);
  const shareOfFirst = (count: number) => roundMoney((payoutPool(settlement) * kgOfFirst(count)) / whole);
  if (whole <= 0) return [];
  return growers.map((grower, index) => ({
    ...grower,
    payout: roundMoney(shareOfFirst(index + 1) - shareOfFirst(index)),
  }));
}
