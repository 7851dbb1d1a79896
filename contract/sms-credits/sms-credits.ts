import * as v from 'valibot';
import { wholeNumber } from '../field-shapes.ts';

export interface SmsBalance {
  balance?: number;
  /** The company's messages are not charged. */
  isWaived?: boolean;
}

export const smsCheckoutRequest = v.object({
  tenantId: v.optional(v.string()),
  quantity: wholeNumber(1),
  /** Where the payment page returns the buyer. */
  redirectUrl: v.string(),
  customerName: v.optional(v.string()),
  customerEmail: v.optional(v.string()),
  customerPhone: v.optional(v.string()),
  requestedByUserId: v.optional(v.string()),
});

export type SmsCheckoutRequest = v.InferInput<typeof smsCheckoutRequest>;
