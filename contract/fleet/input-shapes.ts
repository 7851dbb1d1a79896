import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, shortText } from '../field-shapes.ts';
import { roundMoney } from '../money.ts';
import { momentOf } from './rental/rental-pricing.ts';

const anyFile = v.pipe(v.string(), v.maxLength(4_000_000));

/** In whole cents, as the books keep it: less than that is nothing. */
const rounded = v.pipe(amount, v.transform(roundMoney));
export const money = v.optional(rounded);
export const someMoney = v.pipe(
  rounded,
  v.gtValue(0, inBoth(['Enter an amount above 0.', 'Weka kiasi kinachozidi 0.'])),
);

/** A reference, the address of an upload, or the file itself as a data address. */
export const fileRef = v.optional(anyFile);
export const fileRefs = v.optional(v.pipe(v.array(anyFile), v.maxLength(50)));

export const requiredMoment = v.pipe(
  shortText,
  v.check((text) => !Number.isNaN(momentOf(text)), inBoth(['Enter a date and a time.', 'Weka tarehe na saa.'])),
);
export const moment = v.optional(requiredMoment);

export const oneOf = (choices: readonly string[] = []) => v.optional(v.picklist(choices));
