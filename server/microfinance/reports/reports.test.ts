import { expect, it } from 'vitest';
import { addDays, addMonths, today } from '#contract/calendar-day.ts';
import { type GeneratedReport, REPORT_TYPES } from '#contract/microfinance/reports/generated-report.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { portfolioOf } from '../portfolio/figures.ts';
import { twoLoans } from '../testing/two-loans.ts';
import { periodBook } from './period-book.ts';

async function lender() {
  const company = await testCompany();
  await twoLoans(company);
  return company;
}

const lastMonth = { periodFrom: addMonths(today(), -1), periodTo: today() };

it.each([
  ['today, for a period that runs on', 9, { grossLoanPortfolio: 1_000_000, par30Ratio: 60, activeLoans: 2 }],
  ['before the repayment', -1, { grossLoanPortfolio: 1_200_000, par30Ratio: 50, activeLoans: 2 }],
  [
    'before the second payout, and not yet 30 days late',
    -21,
    { grossLoanPortfolio: 600_000, par30Ratio: 0, activeLoans: 1 },
  ],
])('takes the loans as they stood %s', async (_when, days, figures) => {
  const { context } = await lender();
  const book = periodBook(context, { start: addDays(today(), -90), end: addDays(today(), days) });
  expect(portfolioOf(book.loans)).toMatchObject(figures);
});

it('generates each kind of report with its notes', async () => {
  const { api } = await lender();
  const notes = [];
  for (const reportType of REPORT_TYPES) {
    const { presentation } = await api.post<GeneratedReport>('/api/mf/reports/generate', { reportType, ...lastMonth });
    notes.push(...(presentation?.narrative ?? []));
  }
  expect(notes).toEqual([
    'Portfolio quality remains outside the healthy PAR30 target.',
    `40% of the portfolio is current as of ${today()}.`,
    'Collections in the selected period totaled TSh 212,000 across 1 confirmed transactions.',
    'Average ticket size over the selected period was TSh 600,000.',
    `1 officers are included in this performance cut for ${lastMonth.periodFrom} to ${today()}.`,
    'The portfolio is diversified across 1 active product lines.',
    '0% of active borrowers are women in the selected period.',
    'Latest month-end PAR30 is 60%.',
  ]);
});

it.each([
  ['has not begun yet', { periodFrom: addDays(today(), 1), periodTo: addDays(today(), 9) }],
  ['ends before it begins', { periodFrom: today(), periodTo: addDays(today(), -1) }],
])('refuses a period that %s', async (reason, period) => {
  const { api } = await lender();
  const asked = api.post('/api/mf/reports/generate', { reportType: 'aging_analysis', ...period });
  await expect(asked).rejects.toThrow(reason);
});
