import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { parseDayFirst } from './calendar-day.ts';
import { isEmailAddress } from './email-address.ts';
import { MAX_AMOUNT, NEGLIGIBLE_AMOUNT } from './money.ts';

export const trimmedText = v.pipe(v.string(), v.trim());
export const optionalText = v.optional(trimmedText);

/** A name, an address or the like, no longer than the longest e-mail address. */
export const shortText = v.pipe(trimmedText, v.maxLength(254));

/** Typed text with room for a note or a description. */
export const longText = v.pipe(trimmedText, v.maxLength(4000));
export const optionalLongText = v.optional(longText);
export const requiredLongText = v.pipe(longText, v.nonEmpty());

export function requiredText(message?: string) {
  return v.pipe(v.string(message), v.trim(), v.nonEmpty(message));
}

/** Unclosed, one of these turns the text after a name around: an amount of 1,200 would read 002,1. */
const DIRECTION_OVERRIDES = /[\u202A-\u202E\u2066-\u2069]/gu;

/** A name of zero-width characters alone would leave an empty row in every list. */
const VISIBLE = /[^\s\p{Default_Ignorable_Code_Point}\p{Cc}\u2800]/u;

/** What a record is called in lists, pickers and print. */
export function requiredName(message?: string) {
  return v.pipe(
    v.string(message),
    v.transform((name) => name.replaceAll(DIRECTION_OVERRIDES, '')),
    requiredText(message),
    v.regex(VISIBLE, message),
    v.maxLength(254, inBoth(['A name can have at most 254 characters.', 'Jina linaweza kuwa na herufi 254 au chini.'])),
  );
}

export const emailAddress = v.pipe(
  trimmedText,
  v.check(isEmailAddress, inBoth(['Not a valid email address.', 'Barua pepe si sahihi.'])),
);

export const amount = v.pipe(v.number(), v.minValue(0), v.maxValue(MAX_AMOUNT));
/** Less than a cent is nothing. */
export const positiveAmount = v.pipe(amount, v.gtValue(NEGLIGIBLE_AMOUNT));

/** A price or a quantity, which is multiplied before it becomes an amount. */
export const unitAmount = v.pipe(v.number(), v.minValue(0), v.maxValue(1e12));

/** A rate: 0.18 is 18%. */
export const fraction = v.pipe(v.number(), v.minValue(0), v.maxValue(1));

export function wholeNumber(least: number, most = Number.MAX_SAFE_INTEGER) {
  return v.pipe(v.number(), v.integer(), v.minValue(least), v.maxValue(most));
}

/** A calendar day; a timestamp is cut to its day and an empty text means none. */
export const documentDay = v.pipe(
  v.string(),
  v.transform((value) => value.slice(0, 10)),
  v.check(
    (day) => parseDayFirst(day) === day,
    inBoth(['Enter the date as YYYY-MM-DD.', 'Weka tarehe kama YYYY-MM-DD.']),
  ),
);
export const day = v.pipe(documentDay, v.nonEmpty());
export const optionalDay = v.optional(documentDay);

export const month = v.pipe(
  v.string(),
  v.regex(/^\d{4}-(0[1-9]|1[0-2])$/u, inBoth(['Enter the month as YYYY-MM.', 'Weka mwezi kama YYYY-MM.'])),
);
