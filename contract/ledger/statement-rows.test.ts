/*
 * Checks that the label of a statement line follows the account's stored name and not its code.
 */
import { expect, test } from 'vitest';
import { profitAndLossStatement } from './statement-rows.ts';

test('a Swahili statement translates the standard accounts, and leaves a renamed one alone', () => {
  const none = { lines: [], total: 0 };
  // 4010 is a standard code, but its name here is not the standard one, so it must stay
  // `Tailoring`.
  const lines = [
    { accountCode: '4000', accountName: 'Sales Revenue', amount: 1 },
    { accountCode: '4010', accountName: 'Tailoring', amount: 1 },
  ];
  const figures = { costOfSales: none, operatingExpenses: none, grossProfit: 2, operatingProfit: 2, netProfit: 2 };
  const { rows } = profitAndLossStatement({ revenue: { lines, total: 2 }, ...figures }, (_english, swahili) => swahili);
  expect(rows.slice(0, 3).map(({ label }) => label)).toEqual(['Mapato', 'Mapato ya Mauzo', 'Tailoring']);
});
