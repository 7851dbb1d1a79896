import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { percent } from '../loans/loan-words.ts';
import { dashboard } from './dashboard-data.ts';

export function figures(): HomeFigures {
  const { portfolio, figures: today } = dashboard.data ?? {};
  return {
    headline: {
      label: lang('Gross loan portfolio', 'Jumla ya mikopo hai'),
      value: portfolio && formatMoney(portfolio.grossLoanPortfolio),
    },
    pill: {
      label: 'PAR 30',
      value: portfolio && percent(portfolio.par30Ratio),
      tone: portfolio?.par30Ratio ? 'warn' : 'pos',
    },
    ticker: [
      { label: lang('Due today', 'Zinadaiwa leo'), value: today && formatMoney(today.dueTodayAmount) },
      { label: lang('Collected today', 'Makusanyo ya leo'), value: today && formatMoney(today.collectedTodayAmount) },
    ],
  };
}
