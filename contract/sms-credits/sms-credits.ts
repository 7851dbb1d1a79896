import * as v from 'valibot';

export interface SmsBalance {
  balance?: number;
  /** The company's messages are not charged. */
  isWaived?: boolean;
}

export const smsCheckoutRequest = v.object({
  tenantId: v.optional(v.string()),
  quantity: v.pipe(v.number(), v.integer(), v.minValue(1)),
  /** Where the payment page returns the buyer. */
  redirectUrl: v.string(),
  customerName: v.optional(v.string()),
  customerEmail: v.optional(v.string()),
  customerPhone: v.optional(v.string()),
  requestedByUserId: v.optional(v.string()),
});

export type SmsCheckoutRequest = v.InferInput<typeof smsCheckoutRequest>;
