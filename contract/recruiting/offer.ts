/*
 * Checks the terms of an offer and separates the statuses that a request may set from all those
 * that an offer can have.
 */
import * as v from 'valibot';
import { amount, optionalDay, optionalLongText, requiredLongText } from '#contract/field-shapes.ts';
import { currencyCode } from './requisition.ts';

/**
 * Without a salary or currency the result holds 0 and `TZS`.
 */
export const offerInput = v.object({
  candidateId: requiredLongText,
  baseSalary: v.optional(amount, 0),
  currency: v.optional(currencyCode, 'TZS'),
  startDate: optionalDay,
  expiryDate: optionalDay,
  note: optionalLongText,
});

/** The statuses that a person sets. */
export const offerStep = v.picklist(['sent', 'accepted', 'declined']);

export type OfferStep = v.InferOutput<typeof offerStep>;

export type OfferInput = v.InferOutput<typeof offerInput>;

export interface Offer extends OfferInput {
  offerId: string;
  /**
   * `draft` and `expired` are not in offerStep, so a status request cannot carry them.
   */
  status: 'draft' | OfferStep | 'expired';
  requisitionTitle?: string;
  createdAt?: string;
}
