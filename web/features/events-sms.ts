import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { tenantId } from '#core/session/session-store.ts';

const linkData = createModuleData({ supplies: () => ({ tenantId: tenantId() }) });

// The company's one SMS link and balance, which both events pages use.
export const smsLink = linkData.resource('GET /solvane/settings/sms');
export const eventsSmsBalance = linkData.resource('GET /solvane/settings/sms-balance');

export function balanceText(): string {
  const { balance, isWaived } = eventsSmsBalance.data ?? {};
  if (isWaived) return lang('∞ Waived', '∞ Haijaliwi');
  return balance === undefined ? '—' : `${formatNumber(balance)} SMS`;
}

export const buySmsLabel = () => lang('Buy SMS', 'Nunua SMS');

export async function buySms(): Promise<void> {
  const sheet = await import('./sms-credits/top-up-sheet.tsx').catch(() => undefined);
  if (sheet) return sheet.openSmsTopUp().then(() => eventsSmsBalance.invalidate());
  const { vxAlert } = await import('#ui/overlay/questions.tsx');
  await vxAlert(
    lang(
      'Could not open the SMS top-up window. Please refresh the page and try again.',
      'Imeshindikana kufungua dirisha la kununua SMS. Tafadhali onyesha upya ukurasa (refresh) ujaribu tena.',
    ),
  );
}
