/*
 * Shapes shared by the routes beside it; amounts are rounded and phone numbers normalised during
 * the check, so handlers get values ready to store and compare.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, positiveAmount, shortText } from '#contract/field-shapes.ts';
import { normalizePhone } from '#contract/phone-number.ts';

export const shillings = v.pipe(amount, v.transform(Math.round));
/**
 * The minimum comes after the rounding on purpose: 0.4 becomes 0 and is refused, while 0.5 becomes
 * 1.
 */
export const someShillings = v.pipe(positiveAmount, v.transform(Math.round), v.minValue(1));

/** May be empty. */
export const phoneNumber = v.pipe(
  shortText,
  v.transform((typed) => normalizePhone(typed)),
);
export const WRONG_PHONE = inBoth(['Enter a valid phone number.', 'Weka namba sahihi ya simu.']);
export const requiredPhone = v.pipe(phoneNumber, v.minLength(9, WRONG_PHONE));

export const optionalShortText = v.optional(shortText);

export const locale = v.picklist(['en', 'sw']);

/** Stored in UTC, so that moments compare as text. */
export const moment = v.pipe(
  v.string(),
  v.isoTimestamp(),
  v.check((time) => !Number.isNaN(Date.parse(time))),
  v.transform((time) => new Date(time).toISOString()),
);
