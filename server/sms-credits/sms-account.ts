import type { SmsBalance } from '#contract/sms-credits/sms-credits.ts';
import type { SmsScheme } from '#contract/sms-credits/sms-pricing.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

export const rateCard = {
  isDefault: true,
  currency: 'TZS',
  tiers: [
    { minQuantity: 1, maxQuantity: 999, pricePerSms: 30 },
    { minQuantity: 1000, maxQuantity: 4999, pricePerSms: 25 },
    { minQuantity: 5000, maxQuantity: 100_000, pricePerSms: 20 },
  ],
} satisfies SmsScheme;

/** A new company starts with a hundred messages to try. */
export const smsAccount = defineCompanyValue<Required<SmsBalance>>(
  'sms-credit-account',
  { balance: 100, isWaived: false },
  { inBackups: false },
);

export function addSmsCredits(context: TenantContext, quantity: number): void {
  smsAccount.merge(context, { balance: smsAccount.read(context).balance + quantity });
}
