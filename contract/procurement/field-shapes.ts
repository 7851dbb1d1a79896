/*
 * Valibot schemas for single procurement fields and for lists of lines, from which larger object
 * schemas can be put together.
 */
import * as v from 'valibot';
import { documentDay } from '../accounting/document.ts';
import { roundQuantity } from '../inventory/stock.ts';

export const text = v.optional(v.pipe(v.string(), v.trim()));
export const day = v.optional(documentDay);
export const amount = v.pipe(v.number(), v.minValue(0), v.maxValue(1e13));
export const fraction = v.pipe(v.number(), v.minValue(0), v.maxValue(1));
export const exchangeRate = v.optional(v.pipe(amount, v.gtValue(0)));
/**
 * Rounding comes before the check above 0, so 0.0004 becomes 0 and is refused instead of passing
 * as an empty quantity.
 */
export const quantity = v.pipe(amount, v.transform(roundQuantity), v.gtValue(0, 'A quantity must be at least 0.001.'));

export function requiredText(message: string) {
  return v.pipe(v.string(message), v.trim(), v.nonEmpty(message));
}

export function lineList<Line extends v.GenericSchema>(line: Line) {
  return v.pipe(v.array(line), v.minLength(1, 'Add at least one line.'), v.maxLength(2000));
}
