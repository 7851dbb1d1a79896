/*
 * Condenses the filing summary and the accounting books into the figures handed to the home page,
 * and decides when a first filing should be suggested. The dashboard shares the same empty check
 * and next step, so both places agree.
 */
import { TriangleAlert } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import type { NextStep } from '#ui/feedback/next-step.tsx';
import { addFiling, filings, summary } from '../filings/filing-data.ts';
import { daysText, FILING_WORDS } from '../words.ts';
import { books, taxOwed } from './tax-liabilities.ts';

/**
 * False while the list is still unread, since undefined is not 0, so no prompt to add a first
 * filing flashes up during loading.
 */
export const hasNoFilings = () => filings.data?.length === 0;

export function nextStep(): NextStep | undefined {
  if (!hasNoFilings()) return undefined;
  return {
    text: FILING_WORDS.noneEntered(),
    label: FILING_WORDS.newFiling(),
    run: () => addFiling(),
  };
}

export function figures(): HomeFigures {
  const { upcoming = 0, overdue = 0, filed = 0, nextDeadlineDays } = summary.data ?? {};
  // Keeps the zero defaults above from passing as real counts: undefined before the summary loads,
  // "0" once it reports none.
  const count = (value: number) => summary.data && String(value);
  return {
    headline: { label: FILING_WORDS.taxLiabilities(), value: books.data && taxOwed(books.data) },
    nextStep: nextStep(),
    pill: {
      label: lang('overdue filings', 'mawasilisho yaliyochelewa'),
      value: count(overdue),
      icon: TriangleAlert,
      tone: overdue > 0 ? 'neg' : 'pos',
    },
    ticker: [
      { label: FILING_WORDS.upcoming(), value: count(upcoming) },
      { label: FILING_WORDS.filedThisYear(), value: count(filed) },
      {
        label: FILING_WORDS.nextDeadline(),
        value: nextDeadlineDays === undefined ? undefined : daysText(nextDeadlineDays),
      },
    ],
  };
}
