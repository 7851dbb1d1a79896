import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { shortText } from '../field-shapes.ts';
import { momentOf } from './rental/rental-pricing.ts';

const anyFile = v.pipe(v.string(), v.maxLength(4_000_000));

/** A reference, the address of an upload, or the file itself as a data address. */
export const fileRef = v.optional(anyFile);
export const fileRefs = v.optional(v.pipe(v.array(anyFile), v.maxLength(50)));

export const requiredMoment = v.pipe(
  shortText,
  v.check((text) => !Number.isNaN(momentOf(text)), inBoth(['Expected a date and a time.', 'Weka tarehe na saa.'])),
);
export const moment = v.optional(requiredMoment);

export const oneOf = (choices: readonly string[] = []) => v.optional(v.picklist(choices));
