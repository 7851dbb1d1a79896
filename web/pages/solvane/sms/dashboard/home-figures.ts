/*
 * Builds the labelled figures for the dashboard and rearranges the same four for the home page, so
 * both show equal numbers.
 */
import { Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { balanceText, eventsSmsBalance } from '#features/events-sms.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { overview } from '../bulk-data.ts';
import { sendStatuses } from '../campaigns/delivery-words.ts';
import { BULK_WORDS } from '../words.ts';

export function dashboardFigures() {
  // Until the overview has loaded, its missing data is passed on as the value instead of a
  // formatted zero. The balance checks its own resource and can appear earlier or later than the
  // rest.
  const { data } = overview;
  return {
    sent: { label: lang('Sent this month', 'Zilizotumwa mwezi huu'), value: data && formatNumber(data.sentThisMonth) },
    contacts: { label: BULK_WORDS.contacts(), value: data && formatNumber(data.contacts) },
    balance: { label: lang('SMS balance', 'Salio la SMS'), value: eventsSmsBalance.data && balanceText() },
    scheduled: { label: sendStatuses.label('scheduled'), value: data && formatNumber(data.scheduled.length) },
  };
}

/**
 * This function starts no loading itself.
 */
export function figures(): HomeFigures {
  const { sent, contacts, balance, scheduled } = dashboardFigures();
  return { headline: balance, pill: { ...contacts, icon: Users, tone: 'info' }, ticker: [sent, scheduled] };
}
