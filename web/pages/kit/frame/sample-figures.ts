/*
 * Supplies fixed sample figures for the frame page's phone home.
 */
import { TrendingUp } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';

/**
 * Built afresh at each call, so labels follow the language in use then.
 */
export function figures(): HomeFigures {
  return {
    headline: { label: lang('Received this month', 'Mapato ya mwezi huu'), value: formatMoney(1_210_000) },
    pill: { label: lang('profit', 'faida'), value: formatMoney(340_000), icon: TrendingUp },
    ticker: [
      { label: lang('Owed to you', 'Unadai'), value: formatMoney(4_820_000) },
      { label: lang('Open invoices', 'Ankara wazi'), value: '12' },
    ],
  };
}
