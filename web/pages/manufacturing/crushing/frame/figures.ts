/*
 * Sums crushing records and words the results for screens and key figures. Amounts sit in each
 * record's details under readable keys such as 'Input (t)', so the keys used here must match the
 * stored ones letter for letter. The helpers build on one another: totalOf and having pick and
 * add, and plantYield combines them with the output sums. Nothing here is stored or fetched.
 */
import { detailNumber, type Details, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { isFuelPurchase, PASS_KEY } from '#contract/manufacturing/crushing/chain.ts';
import { outputsOf } from '#contract/manufacturing/crushing/stock-position.ts';
import { sumBy } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { formatNumber } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';

export type Records = readonly ManufacturingAction[];

export const crushingFmt = (figure: number) => formatNumber(figure, 2);

export const tonnesText = (tonnes: number) => `${crushingFmt(tonnes)} t`;

export const litresText = (litres: number) => `${crushingFmt(litres)} L`;

export const totalOf = (records: Records, key: string) => sumBy(records, ({ details }) => detailNumber(details, key));

export const having = (records: Records, key: string, value: string) =>
  records.filter(({ details }) => detailText(details, key) === value);

export const outputOf = (details: Details) => sumBy(outputsOf(details), ({ tonnes }) => tonnes);

export const totalOutput = (runs: Records) => sumBy(runs, ({ details }) => outputOf(details));

/**
 * Undefined unless both figures are above zero. That avoids dividing by zero and lets plantYield
 * move on to its next choice with `??`.
 */
export const yieldText = (output: number, input: number) =>
  output > 0 && input > 0 ? `${wholePercentOf(output, input)}%` : undefined;

/** Rock that passed the jaw and then the cone counts once: 180 t from the cone of 200 t into the jaw is 90%. */
export function plantYield(runs: Records) {
  const primaryIn = totalOf(having(runs, 'Stage', 'primary'), 'Input (t)');
  const secondaryOut = totalOutput(having(runs, 'Stage', 'secondary'));
  // Without both a primary input and a secondary output, the yield falls back to output over input
  // of the given runs together: 80 t out of 100 t in reads 80%. A dash stands when that has no
  // answer either.
  const text = yieldText(secondaryOut, primaryIn) ?? yieldText(totalOutput(runs), totalOf(runs, 'Input (t)')) ?? '—';
  return { primaryIn, secondaryOut, text };
}

/**
 * A purchase adds its litres and any other entry takes them away: 1,000 L bought and 300 L issued
 * leave 700. The sum is not held at zero, so it can go negative.
 */
export const reservoirLitres = (fuel: Records) =>
  sumBy(fuel, ({ details }) => detailNumber(details, 'Litres') * (isFuelPurchase(details) ? 1 : -1));

/** By the action id of the pass. Of several that name one pass, the latest counts. */
export const deliveriesByPass = (deliveries: Records) =>
  new Map(deliveries.map((delivery) => [detailText(delivery.details, PASS_KEY), delivery]));

/**
 * Splits at the T and keeps hours and minutes, so a time of 14:30:00 shows as 14:30. A value
 * without a time gives the date alone, since empty parts are dropped before the comma is added.
 */
export function deliveredAt(details: Details = {}): string {
  const [day, time = ''] = detailText(details, 'Delivered at').split('T');
  return [formatCalendarDate(day), time.slice(0, 5)].filter(Boolean).join(', ');
}
