/*
 * Holds the SMS link and balance that the events pages share, puts the balance into words and
 * opens the sheet for buying more. When the sheet is done, the balance is invalidated.
 */
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { follow } from '#core/requests/changes.ts';
import { companyData } from '#core/session/company-data.ts';

/** The platform's own sender, which alone takes SMS credits. */
export const OWN_GATEWAY = 'vexlasms';

// The company's one SMS link and balance, which both events pages use.
export const smsLink = companyData.resource('GET /solvane/settings/sms');
export const eventsSmsBalance = follow(companyData.resource('GET /solvane/settings/sms-balance'), '/sms-credits');

export function balanceText(): string {
  // Until there is a reply, the empty object leads to the dash. A waived balance wins over any
  // number, and a balance of 0 is still shown as a number.
  const { balance, isWaived } = eventsSmsBalance.data ?? {};
  if (isWaived) return lang('∞ Waived', '∞ Bila malipo');
  return balance === undefined ? '—' : `${formatNumber(balance)} SMS`;
}

export const buySmsLabel = () => lang('Buy SMS', 'Nunua SMS');

export async function buySms(): Promise<void> {
  // A failed import becomes undefined instead of a rejection, which leads to the alert below.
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
