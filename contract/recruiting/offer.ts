import * as v from 'valibot';
import { amount, optionalDay, optionalLongText, requiredLongText } from '#contract/field-shapes.ts';
import { currencyCode } from './requisition.ts';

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

export interface Offer extends v.InferOutput<typeof offerInput> {
  offerId: string;
  status: 'draft' | OfferStep | 'expired';
  candidateName?: string;
  requisitionTitle?: string;
  createdAt?: string;
}
