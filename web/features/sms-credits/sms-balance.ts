/*
 * Keeps the company's SMS credit balance in one shared resource that follows changes announced
 * under `/sms-credits`, and words it for display.
 */
import type { SmsBalance } from '#contract/sms-credits/sms-credits.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { follow } from '#core/requests/changes.ts';
import { createBackgroundResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';

/** The sidebar shows it too. */
export const smsBalance = follow(
  createBackgroundResource(() => companyData.call('GET /sms-credits/balance')),
  '/sms-credits',
);

/**
 * Waiving wins over any figure; a missing balance reads as 0.
 */
export function smsBalanceText({ balance = 0, isWaived }: SmsBalance): string {
  return isWaived ? lang('∞ Waived', '∞ Bila malipo') : `${formatNumber(balance, 3)} SMS`;
}
