import { rolesOf } from '#contract/auth/role-access.ts';
import { lensOf } from '#contract/microfinance/reports/portfolio.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { actor } from '#core/session/session-store.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { percent } from '../loans/loan-words.ts';
import { dashboard } from './dashboard-data.ts';
import { LENSES } from './lenses.ts';
import { KPIS } from './work-figures.tsx';

export function figures(): HomeFigures {
  const { portfolio, figures: work } = dashboard.data ?? {};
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
    ticker:
      work &&
      LENSES[lensOf(rolesOf(actor.value))].kpis
        .map((key) => KPIS[key](work))
        .map(({ label, value }) => ({ label, value })),
  };
}
