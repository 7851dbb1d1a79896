import { expect, it } from 'vitest';
import { addDays, addMonths, today } from '#contract/calendar-day.ts';
import type { BotReturn } from '#contract/microfinance/reports/bot-return.ts';
import { type GeneratedReport, REPORT_TYPES } from '#contract/microfinance/reports/generated-report.ts';
import type { Dashboard } from '#contract/microfinance/reports/portfolio.ts';
import { noteInSwahili, reportTextInSwahili } from '#contract/microfinance/reports/report-words.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { portfolioOf } from '../portfolio/figures.ts';
import { lateBy, paidOutLoan } from '../testing/paid-out-loan.ts';
import { twoLoans } from '../testing/two-loans.ts';
import { returnTables } from './bot-return.ts';
import { periodBook } from './period-book.ts';

async function lender() {
  const company = await testCompany();
  await twoLoans(company);
  return company;
}

const PARTICULARS = {
  institutionName: 'Pesa',
  licenseNumber: '1',
  physicalAddress: 'Sokoni',
  hqRegion: 'Pwani',
  hqDistrict: 'Kibaha',
  branchCount: 1,
  totalStaffCount: 2,
  loanOfficerCount: 1,
  openingGrossLoanPortfolio: 0,
  personnelCosts: 1,
  otherOperatingExpenses: 1,
  loanLossProvisionExpense: 1,
  period: addMonths(today(), -1).slice(0, 7),
};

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

it("adds up in the central bank's return after a write-off, a recovery, a prepayment and a rescheduling", async () => {
  const { api, context } = await testCompany();
  const pay = (loanId: string, amount: number) =>
    api.post('/api/mf/payments', { loanId, amount, method: 'cash', paymentDate: today() });
  const [lost, ahead] = [paidOutLoan(context, lateBy(10)), paidOutLoan(context, { daysAgo: 20 })];
  await api.patch('/api/tenants/settings', { mfAutoWriteoffDays: 9 });
  await api.post(`/api/mf/loans/${lost.loanId}/update-arrears`, {});
  await pay(lost.loanId, 112_000);
  await pay(ahead.loanId, 424_000);
  const terms = { duration: 6, durationUnit: 'months', interestRatePerAnnum: 24, reason: 'Flood' };
  await api.post(`/api/mf/loans/${ahead.loanId}/reschedule`, terms);

  const book = periodBook(context, { start: addDays(today(), -90), end: today() });
  const costs = { personnelCosts: 0, otherOperatingExpenses: 0, loanLossProvisionExpense: 0 };
  const tables = returnTables(book, { ...PARTICULARS, ...costs }, readSettings(context));
  const figures = new Map(tables.flatMap(({ rows = [] }) => rows.map((row) => [row.Item, Number(row.Amount)])));
  const figure = (name: string) => figures.get(name) ?? NaN;
  const repaid = figure('Principal repaid');
  expect(repaid).toBeGreaterThan(400_000);
  expect(figure('Closing portfolio')).toBeCloseTo(1_200_000 - 600_000 - repaid);
  const { trend } = await api.get<Dashboard>('/api/mf/dashboard');
  expect(trend.at(-1)?.amount).toBe(figure('Closing portfolio'));
  expect(figure('Recoveries of loans written off')).toBe(112_000 - 12_000 - 5000);
  // All that was received and is no repayment, and the fees that were withheld at the payouts.
  expect(figure('Total income')).toBeCloseTo(112_000 + 424_000 - repaid + 24_000);

  const ofToday = returnTables(
    periodBook(context, { start: today(), end: today() }),
    PARTICULARS,
    readSettings(context),
  );
  expect(JSON.stringify(ofToday)).toContain('{"Item":"Opening portfolio","Amount":1200000}');
});

/** What a page would have to put into Swahili: titles, headings, labels and the words in cells. */
function textsOf({ title = '', presentation: { charts = [], tables = [] } = {} }: Partial<GeneratedReport>) {
  const ofCharts = charts.flatMap(({ title: heading, slices = [], labels = [], series = [] }) => [
    heading,
    ...labels,
    ...[...slices, ...series].map((part) => ('label' in part ? part.label : part.name)),
  ]);
  const ofTables = tables.flatMap(({ title: heading, columns = [], rows = [] }) => [
    heading,
    ...columns.map(({ label }) => label),
    ...rows.flatMap((row) => columns.map(({ key, format }) => (format === 'text' ? row[key] : ''))),
  ]);
  return [title, ...ofCharts, ...ofTables].filter((text) => typeof text === 'string');
}

it('has Swahili for every text of every report', async () => {
  const company = await testCompany();
  const { api } = company;
  const { loanId } = (await twoLoans(company)).paying;
  for (const method of ['mobile_money', 'bank_transfer', 'cheque'])
    await api.post('/api/mf/payments', { loanId, paymentDate: today(), method, amount: 1000 });

  const { returnId } = await api.post<BotReturn>('/api/mf/bot-returns/generate', PARTICULARS);
  const reports = [await api.get<Partial<GeneratedReport>>(`/api/mf/bot-returns/${returnId}`)];
  for (const reportType of REPORT_TYPES)
    reports.push(await api.post<GeneratedReport>('/api/mf/reports/generate', { reportType, ...lastMonth }));

  const isName = (text: string) =>
    /^(Amina Hassan|Pesa|Sokoni|Kibaha, Pwani|Pwani|Biashara|Asha .*|LN-.*|PAR\d+|[\d+-]*)$/.test(text);
  const english = reports.flatMap(textsOf).filter((text) => !isName(text) && !reportTextInSwahili(text));
  const notes = reports.flatMap(({ presentation }) => presentation?.narrative ?? []);
  expect([...new Set(english), ...notes.filter((note) => !noteInSwahili(note))]).toEqual([]);
});

it.each([
  ['has not begun yet', { periodFrom: addDays(today(), 1), periodTo: addDays(today(), 9) }],
  ['ends before it begins', { periodFrom: today(), periodTo: addDays(today(), -1) }],
])('refuses a period that %s', async (reason, period) => {
  const { api } = await lender();
  const asked = api.post('/api/mf/reports/generate', { reportType: 'aging_analysis', ...period });
  await expect(asked).rejects.toThrow(reason);
});
