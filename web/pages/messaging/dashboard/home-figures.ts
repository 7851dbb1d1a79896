/*
 * Turns the raw log figures, campaign count and template count into labelled, formatted text for
 * the home page and the messaging dashboard. It reads signals each time it is called, so a caller
 * that renders with it follows the chosen period.
 */
import { Wallet } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { notificationTemplates } from '../templates/templates.ts';
import { campaignsInPeriod, logFigures, periodDays, periodOptions } from './log-figures.ts';

/**
 * Keeps unknown apart from zero: undefined stays undefined for the caller to show as missing,
 * while 0 is formatted as a real count.
 */
const count = (value: number | undefined) => (value === undefined ? undefined : formatNumber(value));

export function figures() {
  // Undefined until the log is complete, hence the optional reads below.
  const known = logFigures.value;
  return {
    headline: { label: lang('Messages sent', 'Ujumbe uliotumwa'), value: count(known?.sent) },
    pill: {
      label: lang('SMS cost', 'gharama ya SMS'),
      value: known?.smsCost === undefined ? undefined : formatMoney(known.smsCost),
      icon: Wallet,
      tone: 'info',
    },
    ticker: [
      { label: 'WhatsApp', value: count(known?.whatsApp) },
      { label: lang('SMS sent', 'SMS zilizotumwa'), value: count(known?.smsSent) },
      { label: lang('Campaigns', 'Kampeni'), value: count(campaignsInPeriod.value) },
      { label: lang('Failed', 'Zilizoshindikana'), value: count(known?.smsFailed) },
      { label: lang('Templates', 'Violezo'), value: count(notificationTemplates.data?.length) },
    ],
    period: { value: periodDays.value, options: periodOptions(), onChange: (days) => (periodDays.value = days) },
  } satisfies HomeFigures;
}
