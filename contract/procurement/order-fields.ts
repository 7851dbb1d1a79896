/*
 * Valibot schemas for the fields and line lists that procurement inputs share, with their own
 * messages in English and Swahili.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, documentDay } from '../field-shapes.ts';
import { roundQuantity } from '../inventory/stock.ts';
import { MAX_AMOUNT } from '../money.ts';

export const day = v.optional(documentDay);
/**
 * An absent rate passes, but a rate of 0 is refused.
 */
export const exchangeRate = v.optional(v.pipe(amount, v.gtValue(0)));
export const quantity = v.pipe(
  amount,
  v.transform(roundQuantity),
  v.gtValue(0, inBoth(['A quantity must be at least 0.001.', 'Idadi lazima iwe angalau 0.001.'])),
);
/** Below 0, it takes something back. */
export const signedQuantity = v.pipe(
  v.number(),
  v.minValue(-MAX_AMOUNT),
  v.maxValue(MAX_AMOUNT),
  v.transform(roundQuantity),
  v.check((change) => change !== 0, inBoth(['A quantity must be at least 0.001.', 'Idadi lazima iwe angalau 0.001.'])),
);

/**
 * Generic over the line's schema, so that the inferred output keeps the exact type of the lines
 * passed in.
 */
export function lineList<Line extends v.GenericSchema>(line: Line) {
  return v.pipe(
    v.array(line),
    v.minLength(1, inBoth(['Add at least one line.', 'Ongeza angalau mstari mmoja.'])),
    v.maxLength(2000),
  );
}
