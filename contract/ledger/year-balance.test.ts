/*
 * Checks that `balanceInYear` takes the earlier result out of revenue and costs and moves it into
 * Retained Earnings, both for open books and for books closed by hand.
 */
import { expect, it } from 'vitest';
import type { TrialBalance, TrialBalanceRow } from './statements.ts';
import { balanceInYear } from './year-balance.ts';

/**
 * Integer-like keys come out of `Object.entries` in ascending order, so the rows are sorted by
 * code however the figures are written.
 */
function balance(figures: Record<string, [debit: number, credit: number]>): TrialBalance {
  const rows = Object.entries(figures).map(([accountCode, [totalDebit, totalCredit]]): TrialBalanceRow => ({
    accountId: accountCode,
    accountCode,
    accountName: '',
    category: accountCode < '4000' ? 'asset' : 'revenue',
    totalDebit,
    totalCredit,
    signedBalance: totalDebit - totalCredit,
    netBalance: 0,
    balanceSide: 'debit',
  }));
  return { rows, totalDebit: 0, totalCredit: 0 };
}

it('starts revenue and costs with the year, and keeps what was earned before', () => {
  const before = balance({ 1000: [1000, 700], 4000: [0, 1000], 6100: [700, 0] });
  // Before the year, 1000 of revenue less 700 of costs earned 300. The row 3100 is added for it,
  // and 4000 keeps 50 - 1450 + 1000 = -400.
  const ever = balance({ 1000: [1400, 800], 4000: [50, 1450], 6100: [800, 0] });
  const { rows, ...totals } = balanceInYear(ever, before);
  expect(rows.map((row) => [row.accountCode, row.signedBalance])).toEqual([
    ['1000', 600],
    ['3100', -300],
    ['4000', -400],
    ['6100', 100],
  ]);
  expect(totals).toEqual({ totalDebit: 700, totalCredit: 700 });
  // Whoever closes the years by hand has nothing left to carry over.
  const closed = balance({ 1000: [1000, 700], 3100: [0, 300], 4000: [1000, 1000], 6100: [700, 700] });
  expect(balanceInYear(closed, closed).rows.map(({ signedBalance }) => signedBalance)).toEqual([300, -300, 0, 0]);
});
