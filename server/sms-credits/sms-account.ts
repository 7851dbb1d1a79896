import type { SmsBalance } from '#contract/sms-credits/sms-credits.ts';
import type { SmsScheme } from '#contract/sms-credits/sms-pricing.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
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

/** Asked before the first of several texts: a sending that the balance does not cover reaches nobody. */
export function requireCredits(context: TenantContext, needed: number): void {
  const { balance } = smsAccount.read(context);
  if (needed <= balance) return;
  const [wanted, left] = [needed.toLocaleString('en-US'), balance.toLocaleString('en-US')];
  refuse(402, 'insufficient_sms_credits', [
    `There are not enough SMS credits: ${wanted} are needed and ${left} are left. Nothing was sent.`,
    `Salio la SMS halitoshi: zinahitajika ${wanted}, zimebaki ${left}. Hakuna kilichotumwa.`,
  ]);
}
