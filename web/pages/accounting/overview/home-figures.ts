/*
 * Puts together the figures for the phone's home screen from the books of the chosen timeframe:
 * revenue as the headline, profit with its margin, and a ticker of three more. Amounts come from
 * `overviewFigures`, and changing the period writes to the shared `timeframe`.
 */
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { timeframeBooks } from '../timeframe/timeframe-books.ts';
import { timeframe, timeframeOptions } from '../timeframe/timeframe.ts';
import { changeText, debtorsOpener, figureLabel, type FigureName, overviewFigures } from './overview-figures.ts';

/**
 * The ticker shows them in this order.
 */
const TICKS: FigureName[] = ['expenses', 'receivables', 'payables'];

function margin(profit: number, revenue: number): string | undefined {
  // A profit of 30 on a revenue of 120 gives '+25.0%', and a loss of 30 gives '-25.0%', whose
  // minus comes from the number itself. Without revenue above zero there is no margin, which also
  // avoids dividing by zero.
  return revenue > 0 ? `${profit >= 0 ? '+' : ''}${((profit / revenue) * 100).toFixed(1)}%` : undefined;
}

export function figures(): HomeFigures {
  const books = timeframeBooks.value.data;
  // Undefined until the books are there. Labels are returned all the same, with their values left
  // undefined.
  const known = books && overviewFigures(books);
  // A ticker's note depends on `change` being a number, not on its being truthy, so a change of 0
  // still gets its text.
  return {
    words: {
      name: lang('Accounting summary', 'Muhtasari wa uhasibu'),
      greeting: lang('Welcome back,', 'Karibu tena,'),
      hide: lang('Hide amounts', 'Ficha kiasi'),
      ticker: lang('Live books', 'Hesabu za sasa'),
    },
    headline: { label: lang('Total revenue', 'Jumla ya mapato'), value: known && formatMoney(known.revenue.amount) },
    pill: {
      label: lang('profit', 'faida'),
      value: known && formatMoney(known.profit.amount),
      note: known && margin(known.profit.amount, known.revenue.amount),
    },
    ticker: TICKS.map((name) => ({
      label: figureLabel(name),
      value: known && formatMoney(known[name].amount),
      note: typeof known?.[name].change === 'number' ? changeText(known[name].change) : undefined,
      open: name === 'receivables' ? debtorsOpener() : undefined,
    })),
    period: {
      value: timeframe.value.type,
      options: timeframeOptions(),
      // A new object is assigned so that the signal notices, and the timeframe's other parts are
      // carried over.
      onChange: (type) => (timeframe.value = { ...timeframe.value, type }),
    },
  };
}
