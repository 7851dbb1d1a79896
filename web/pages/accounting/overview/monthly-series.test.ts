/*
 * Checks the twelve month series against made-up balances in which each month trades alike, so
 * every month has to come out with the same figures.
 */
import { expect, it } from 'vitest';
import { readTrialBalance } from '#features/financial-data/statement-replies.ts';
import { chartedDays, monthlySeries } from './monthly-series.ts';

it('tells each month by what it added to the balances', () => {
  // Twelve months need thirteen balances, because each month is the difference between two. The
  // last is the end of March, although the day given is the 10th.
  const days = chartedDays('2026-03-10');
  expect([days.length, ...days.slice(0, 2), days.at(-1)]).toEqual([13, '2025-03-31', '2025-04-30', '2026-03-31']);

  // Every month sells for 100 on credit, of which 40 is paid, and spends 30.
  const balances = days.map((_, months) =>
    readTrialBalance({
      rows: [
        {
          accountCode: '1200',
          accountName: 'Accounts Receivable',
          totalDebit: 500 + months * 100,
          totalCredit: months * 40,
        },
        { accountCode: '4000', accountName: 'Sales', totalDebit: 0, totalCredit: 500 + months * 100 },
        { accountCode: '6000', accountName: 'Rent', totalDebit: months * 30, totalCredit: 0 },
      ],
    }),
  );
  // The opening 500 drops out in the subtraction: sales of 600 less 500 make 100 for the first
  // month.
  const { months, ...series } = monthlySeries(balances, '2026-03-10');
  expect([months[0], months.at(-1)]).toEqual(['2025-04', '2026-03']);
  const each = (amount: number) => Array.from({ length: 12 }, () => amount);
  // Receivables are 100 and not 60, as just debits count and the 40 paid is a credit. Profit is
  // 100 less 30. Payables are 0 because no liability account is among the rows.
  expect(series).toEqual({
    revenue: each(100),
    expenses: each(30),
    profit: each(70),
    receivables: each(100),
    payables: each(0),
  });
});
