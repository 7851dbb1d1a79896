/*
 * Sums up the farm portfolio for the home page. The totals are derived from the farm index as a
 * joined resource, and figures() formats whatever that resource holds at the time.
 */
import { Wallet } from 'lucide-preact';
import { portfolioFigures } from '#contract/farming/manage/roll-ups.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { farmIndex, farmView } from '../../store/farm-view.ts';
import { FARM_WORDS } from '../terms.ts';

export const portfolio = joined([farmView], () => portfolioFigures(farmIndex()));

/**
 * A function, so that the language is looked up at each use and not once at load.
 */
export const waitingLabel = () => lang('Payments waiting', 'Malipo yanayosubiri');
export const investedLabel = () => lang('Total invested', 'Jumla iliyowekezwa');

export function figures(): HomeFigures {
  // Until the data is there, each value stays undefined. A loaded count of 0 shows as "0" and
  // keeps the "pos" tone; 3 waiting payments give "warn".
  const { data } = portfolio;
  return {
    headline: { label: investedLabel(), value: data && formatMoney(data.invested) },
    pill: {
      label: waitingLabel(),
      value: data && String(data.waiting),
      icon: Wallet,
      tone: data?.waiting ? 'warn' : 'pos',
    },
    ticker: [
      { label: FARM_WORDS.farms(), value: data && String(data.farms) },
      { label: FARM_WORDS.revenue(), value: data && formatMoney(data.revenue) },
      { label: FARM_WORDS.expected(), value: data && formatMoney(data.expected) },
    ],
  };
}
