/*
 * Turns the weights and moisture typed on a delivery into the kilograms accepted and the shillings
 * they are worth. Moisture is taken off first and the sack's tare second; `weightChain` and
 * `correctedChain` differ in where the percentages come from, and both finish in `chainAt`.
 * Smaller helpers judge a moisture reading and work out shortages, transport legs and bag weights.
 * Everything is computed from the arguments, and nothing is stored.
 */
import { isSameName, nameKey } from '#contract/name-key.ts';
import { roundMoney } from '../../money.ts';
import { clamp } from '../../numbers.ts';
import { detailNumber, type Details, detailText, plainNumber } from '../action.ts';
import type { CoffeeSettings } from './settings.ts';

/** Kilograms and percentages are kept to two decimals at every step. */
export const twoPlaces = roundMoney;

export const PRICE_KEY = 'Price per kg (TZS)';

export interface WeightChain {
  weighed: number;
  deductionPct: number;
  /** What the moisture rule leaves. It is not the scale's reading. */
  gross: number;
  tarePct: number;
  tare: number;
  net: number;
}

/**
 * A 0 under `Cherry kg` is a number too, so it is taken and `Parchment kg` is not read.
 */
export const weighedKg = (delivery: Details) => Math.max(0, detailNumber(delivery, 'Cherry kg', 'Parchment kg'));

/**
 * Falls back to the weight as typed where no net was recorded.
 */
export const acceptedKg = (delivery: Details) => detailNumber(delivery, 'Net kg', 'Cherry kg', 'Parchment kg');

export const settlementTypeOf = (delivery: Details) => nameKey(detailText(delivery, 'Settlement type')) || 'outright';

export const isConsigned = (delivery: Details) => settlementTypeOf(delivery) === 'consignment';

/** What the delivery was worth at intake, before any advance was taken off. */
export function outrightAmount(delivery: Details): number {
  const isBought = !isConsigned(delivery) && settlementTypeOf(delivery) !== 'own-harvest';
  // Consigned coffee and the company's own harvest come to 0 here. Bought coffee of 975.1 kg at
  // 4,000 comes to 3,900,400.
  return isBought ? roundMoney(acceptedKg(delivery) * detailNumber(delivery, PRICE_KEY)) : 0;
}

function deductionOf(settings: CoffeeSettings, delivery: Details): number {
  // Without a threshold nothing exceeds it, so nothing is deducted. `moistureBands` falls back to
  // 13 instead.
  const threshold = plainNumber(settings.moistureAcceptThreshold) ?? Infinity;
  const excess = detailNumber(delivery, 'Intake moisture %') - threshold;
  const source = nameKey(detailText(delivery, 'Supplier class'));
  if (excess <= 0 || settings.deductionWaivedForSources?.some((waived) => nameKey(waived) === source)) return 0;
  // With a threshold of 13 and a rate of 1.5, a reading of 15 deducts 3%. The cap of 100 keeps the
  // gross from falling below zero.
  return clamp(twoPlaces(excess * (plainNumber(settings.deductionRatePerPoint) ?? 0)), 0, 100);
}

export function sackNamed({ bagTareStandards }: CoffeeSettings, name: string) {
  return name ? bagTareStandards?.find((sack) => isSameName(sack.name, name)) : undefined;
}

/** 1,000 kg less 2% is 980 gross; less 0.5% of tare, 975.1 are accepted. */
export function chainAt(weighed: number, deductionPct: number, tarePct: number): WeightChain {
  const gross = twoPlaces(weighed * (1 - deductionPct / 100));
  // Tare is taken from the gross, not from the weighed figure, and is rounded before it is
  // subtracted, so the stored figures add up.
  const tare = twoPlaces((gross * tarePct) / 100);
  return { weighed, deductionPct, gross, tarePct, tare, net: twoPlaces(gross - tare) };
}

export function weightChain(settings: CoffeeSettings, delivery: Details): WeightChain {
  // A bag type that is blank or not in the settings has no tare.
  const tarePct = plainNumber(sackNamed(settings, detailText(delivery, 'Bag type'))?.tarePct) ?? 0;
  return chainAt(weighedKg(delivery), deductionOf(settings, delivery), clamp(tarePct, 0, 100));
}

/** The rules may have changed since: a correction of something else keeps the percentages of the day. */
export function correctedChain(settings: CoffeeSettings, before: Details, after: Details): WeightChain {
  // Compared as texts: 13 and "13" are the same, but "13.0" counts as a change.
  const isKept = ['Intake moisture %', 'Supplier class', 'Bag type'].every(
    (key) => detailText(before, key) === detailText(after, key),
  );
  if (!isKept) return weightChain(settings, after);
  // Only the weight is new. At 2% and 0.5%, a correction to 1,200 kg gives 1,176 gross, 5.88 tare
  // and 1,170.12 net.
  return chainAt(weighedKg(after), detailNumber(after, 'Deduction %'), detailNumber(after, 'Tare %'));
}

export function moistureBands({ moistureTarget, moistureAcceptThreshold }: CoffeeSettings) {
  const min = plainNumber(moistureTarget?.min) ?? 10;
  const max = plainNumber(moistureTarget?.max) ?? 12;
  return { min, max, okLow: min - 2, accept: plainNumber(moistureAcceptThreshold) ?? 13 };
}

/**
 * The target is tested first, so it wins even where `accept` lies below `max`. With the fallback
 * limits 11 is `target`, 12.5 and 9 are `acceptable`, 13.5 is `wet` and 7.5 is `dry`.
 */
export function moistureBand(settings: CoffeeSettings, reading: number) {
  const { min, max, okLow, accept } = moistureBands(settings);
  if (reading >= min && reading <= max) return 'target';
  if (reading > accept) return 'wet';
  return reading >= okLow ? 'acceptable' : 'dry';
}

/**
 * A load heavier than declared gives 0, not a negative shortage.
 */
export const shortageKg = (ticket: Details) =>
  Math.max(0, twoPlaces(detailNumber(ticket, 'Declared kg') - detailNumber(ticket, 'Actual kg')));

/** A typed gross goes before a typed net. */
export function legNetKg(leg: Details): number {
  const gross = detailNumber(leg, 'Gross kg');
  return gross > 0 ? Math.max(0, twoPlaces(gross - detailNumber(leg, 'Tare kg'))) : detailNumber(leg, 'Net kg');
}

/** Each stage that turns one weight into another, with the details that hold the two. */
export const CONVERSIONS = {
  'coffee-wet-mill': ['Cherry input kg', 'Pulped kg'],
  'coffee-redry': ['Parchment kg in', 'Parchment kg out'],
  'coffee-milling': ['Parchment kg in', 'Green bean kg out'],
  'coffee-roasting': ['Green kg in', 'Roasted kg out'],
  'coffee-grinding': ['Roasted kg in', 'Ground kg out'],
} as const;

export type Conversion = keyof typeof CONVERSIONS;

/**
 * Not rounded. Without a bag count it gives 0 instead of dividing by zero.
 */
export function kgPerBag(bagging: Details = {}): number {
  const bags = detailNumber(bagging, 'Bag count', 'Bags');
  return bags > 0 ? detailNumber(bagging, 'Net kg') / bags : 0;
}
