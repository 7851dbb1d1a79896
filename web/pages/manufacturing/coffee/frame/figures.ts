/*
 * Turns record details into the sums and texts that the coffee screens show. Amounts pass through
 * netWorth in the record's own currency and are restated in shillings by worthOf before they are
 * added, since records may differ in currency. At a VAT rate of 0.18, 100 kg at 1,180 is worth
 * 118,000 / 1.18 = 100,000 net.
 */
import { detailNumber, type Details, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { stageNamed } from '#contract/manufacturing/coffee/stock.ts';
import { moistureBand, PRICE_KEY, twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import { vatRateIn } from '#contract/manufacturing/trade-lines.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { percentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { restated } from '#features/manufacturing-records/record-money.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { settings } from './works.ts';

export type Records = readonly ManufacturingAction[];

export const kgText = (kg: number) => `${formatQuantity(twoPlaces(kg))} kg`;

/**
 * Zero gets no sign, and a negative number already brings its own.
 */
export const plusSign = (value: number) => (value > 0 ? '+' : '');

/** With one decimal. */
export const shareText = (part: number, whole: number) => `${percentOf(part, whole).toFixed(1)}%`;

/**
 * An empty list would divide zero by zero and show NaN, so it gives a dash.
 */
export const meanText = (values: readonly number[]) =>
  values.length > 0 ? (sumBy(values, (value) => value) / values.length).toFixed(1) : '—';

/**
 * Keeps the order of the records, on which callers that take the last one rely.
 */
export const ofType = (records: Records, ...types: string[]) =>
  records.filter(({ actionType }) => types.includes(actionType));

/**
 * Rounds the finished sum and not each record, so small rounding errors do not add up.
 */
export const totalOf = (records: Records, ...keys: string[]) =>
  twoPlaces(sumBy(records, ({ details }) => detailNumber(details, ...keys)));

/** Kilograms at the record's price without its VAT, in the record's currency. */
export const netWorth = (details: Details, kgKey: string) =>
  roundMoney((detailNumber(details, kgKey) * detailNumber(details, PRICE_KEY)) / (1 + vatRateIn(details)));

/** In shillings. */
export const worthOf = (records: Records, kgKey: string) =>
  sumBy(records, ({ details }) => restated(netWorth(details, kgKey), details));

/** A company's own product form is shown as it was typed. So is dry cherry, which is only stocked with the parchment. */
export function stageLabel(stored: string): string {
  // A name that matches no stage falls through to the trimmed text, as buni is made to do here.
  const stage = nameKey(stored) === 'buni' ? undefined : stageNamed(stored);
  return stage ? lang(stage.en, stage.sw) : stored.trim();
}

const moistureVerdicts = vocabulary({
  target: ['Target range', 'Kiwango kinachotakiwa', 'success'],
  acceptable: ['Acceptable', 'Inakubalika', 'warning'],
  wet: ['Too wet — keep drying', 'Ina unyevu mwingi — endelea kukausha', 'danger'],
  dry: ['Too dry — risk of cracking', 'Kavu kupita kiasi', 'danger'],
});

/**
 * Reads the settings at each call, so a changed moisture band applies to the next verdict.
 */
export const moistureVerdict = (reading: number) => moistureVerdicts.look(moistureBand(settings(), reading));
