/*
 * Field shapes for request bodies: a phone number that is checked before it is rewritten, fields
 * that accept null, and the reason that goes with an edit.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, documentDay, optionalLongText, requiredLongText, shortText } from '#contract/field-shapes.ts';
import { isTanzanianPhone, tanzanianPhone } from '#contract/microfinance/clients/identity.ts';

export const phoneNumber = v.pipe(
  v.string(),
  v.check(
    isTanzanianPhone,
    inBoth([
      'Phone number must be 255 followed by 9 digits.',
      'Namba ya simu lazima ianze na 255, ikifuatiwa na tarakimu 9.',
    ]),
  ),
  v.transform(tanzanianPhone),
);

/** Null clears these. */
export const clearableText = v.nullish(shortText);
export const clearableDay = v.nullish(documentDay);
export const clearableAmount = v.nullish(amount);

/**
 * Bare entries and not a schema, so that they can be spread into a v.object beside other fields.
 */
export const withReason = { editReason: requiredLongText };
export const withAnyReason = { editReason: optionalLongText };
