/*
 * Holds basic field checks, with the stricter ones built on the looser ones.
 */
import * as v from 'valibot';
import { documentDay } from '../field-shapes.ts';

export const text = v.pipe(v.string(), v.trim(), v.maxLength(4000));
export const optionalText = v.optional(text);
/**
 * `text` trims before this check, so blanks alone count as empty and fail.
 */
export const requiredText = v.pipe(text, v.nonEmpty());

export const day = v.pipe(documentDay, v.nonEmpty());
export const optionalDay = v.optional(documentDay);
export const month = v.pipe(v.string(), v.regex(/^\d{4}-(0[1-9]|1[0-2])$/u, 'Expected a month as YYYY-MM.'));

export const amount = v.pipe(v.number(), v.minValue(0), v.maxValue(1e12));
/**
 * Refuses 0, which `amount` accepts.
 */
export const positiveAmount = v.pipe(amount, v.gtValue(0));
