import type { SmsBalance } from '#contract/sms-credits/sms-credits.ts';
import { lang } from '#core/language.ts';
import { api } from '#core/request.ts';
import { createBackgroundResource } from '#core/resource.ts';
import { tenantId } from '#core/session/session-store.ts';

/** The sidebar shows it too: invalidate it after sending messages. */
export const smsBalance = createBackgroundResource(() =>
  api.get<SmsBalance>('/sms-credits/balance', { query: { tenantId: tenantId() } }),
);

export function smsBalanceText({ balance = 0, isWaived }: SmsBalance): string {
  return isWaived ? lang('∞ Waived', '∞ Bila malipo') : `${balance.toLocaleString()} SMS`;
}
