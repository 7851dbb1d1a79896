/*
 * Condenses the dashboard into the few figures of the phone home: a headline, a risk pill, a
 * ticker and perhaps a next step. It reads the same `dashboard` resource and lenses as the full
 * screen, so the two agree. It starts no request itself and shows whatever has been loaded.
 */
import { rolesOf } from '#contract/auth/role-access.ts';
import { type DashboardFigures, lensOf } from '#contract/microfinance/reports/portfolio.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { actor } from '#core/session/session-store.ts';
import type { HomeFigure, HomeFigures } from '#shell/page-declaration.ts';
import type { NextStep } from '#ui/feedback/next-step.tsx';
import { mfCan } from '../access.ts';
import { products } from '../lending-data.ts';
import { percent } from '../loans/loan-words.ts';
import { dashboard } from './dashboard-data.ts';
import { LENSES } from './lenses.ts';
import { KPIS, PROFIT_KPIS } from './work-figures.tsx';

/** Nobody can apply before there is something to lend. */
export function nextStep(): NextStep | undefined {
  // While the products are still unknown, `data?.length` is undefined, which is also not 0. The
  // prompt therefore waits until the list is known to be empty and does not flash up during
  // loading.
  if (products.data?.length !== 0 || !mfCan('manage_products')) return undefined;
  return {
    text: lang(
      'Set up your first loan product to start lending.',
      'Weka bidhaa yako ya kwanza ya mkopo ili uanze kukopesha.',
    ),
    label: lang('New loan product', 'Bidhaa mpya ya mkopo'),
    run: async () => void (await import('../products/product-form.tsx')).newProduct(),
  };
}

/**
 * Takes the lens's work figures first and adds the profit figures where the lens shows profit. An
 * officer gets four entries; the institution lens gets its four plus `PROFIT_KPIS`.
 */
function tickerFigures(work: DashboardFigures): HomeFigure[] {
  const { kpis, shows } = LENSES[lensOf(rolesOf(actor.value))];
  // The cards carry more than a ticker needs, so each is cut down to label and value.
  return [...kpis, ...(shows.includes('profit') ? PROFIT_KPIS : [])]
    .map((key) => KPIS[key](work))
    .map(({ label, value }) => ({ label, value }));
}

export function figures(): HomeFigures {
  // Before the data arrives both are undefined: the labels still appear, the values stay undefined
  // and the ticker is empty.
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
    nextStep: nextStep(),
    ticker: work ? tickerFigures(work) : [],
  };
}
