/*
 * Validates what is entered for a referral partner, a referral and a fee, and derives the types
 * from the same schemas. Each input type is inferred from its schema, and the stored record
 * extends it with ids and other fields that are not entered. A field added to a schema thus
 * reaches the record's type as well.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, optionalLongText, optionalText, positiveAmount, requiredName } from '#contract/field-shapes.ts';

/**
 * `feeDefaultPct` is in percent with both ends allowed: 12.5 is an eighth of the sum, while 0.125
 * also passes but means an eighth of one percent.
 */
export const partnerInput = v.object({
  firmName: requiredName(inBoth(['Firm name is required.', 'Jina la kampuni linahitajika.'])),
  contactName: optionalText,
  phone: optionalText,
  email: optionalText,
  practiceAreas: v.optional(v.array(v.string())),
  jurisdictions: v.optional(v.array(v.string())),
  feeDefaultPct: v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(100))),
  notes: optionalLongText,
});
/**
 * `InferOutput` gives the shape that parsing returns, after the pipes have run, not the shape that
 * goes in.
 */
export type PartnerInput = v.InferOutput<typeof partnerInput>;

/**
 * `v.object` drops keys it does not know, so `partnerId` and `portalToken` do not come through
 * `partnerInput` even when a body holds them.
 */
export interface ReferralPartner extends PartnerInput {
  partnerId: string;
  portalToken?: string | undefined;
}

const referralStatus = v.picklist(['draft', 'sent', 'accepted', 'declined', 'in_progress', 'completed']);

/**
 * `responseDueAt` has to be a full ISO timestamp with its zone. A date alone, or the bare value of
 * a `datetime-local` input, is refused, so a form must convert it first.
 */
export const referralInput = v.object({
  partnerId: v.string(),
  direction: v.picklist(['out', 'in']),
  matterId: optionalText,
  subject: requiredName(inBoth(['Subject is required.', 'Mada inahitajika.'])),
  summary: optionalLongText,
  feeFixedTzs: v.optional(amount),
  matterValueTzs: v.optional(amount),
  status: referralStatus,
  responseDueAt: v.optional(v.pipe(v.string(), v.isoTimestamp())),
});
export type ReferralInput = v.InferOutput<typeof referralInput>;

export interface Referral extends ReferralInput {
  referralId: string;
  matterNo?: string | undefined;
  matterTitle?: string | undefined;
  createdAt?: string;
}

/**
 * Has no status: that belongs to the stored fee, so a new fee cannot be entered as already paid.
 */
export const feeInput = v.object({
  referralId: v.string(),
  kind: v.picklist(['payable', 'receivable']),
  amountTzs: positiveAmount,
  notes: optionalLongText,
});
export type FeeInput = v.InferOutput<typeof feeInput>;

/**
 * `partnerId` is not entered with the fee; the input names only the referral.
 */
export interface ReferralFee extends FeeInput {
  feeId: string;
  partnerId: string;
  status: 'accrued' | 'invoiced' | 'paid' | 'written_off' | 'cancelled';
  /** The bill or the invoice that the fee became. */
  accountingLinkId?: string | undefined;
}
