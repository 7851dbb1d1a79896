import { roundMoney, sumBy } from '../money.ts';
import { getAccountGroup } from './account-bands.ts';
import { ACCOUNT } from './account-codes.ts';
import { STANDARD_CHART } from './standard-accounts.ts';
import type { TrialBalance, TrialBalanceRow } from './statements.ts';

const RESULTS = new Set(['revenue', 'cogs', 'expenses']);

/** Revenue and costs, which start afresh in each financial year. */
export const isResult = (account: Parameters<typeof getAccountGroup>[0]): boolean =>
  RESULTS.has(getAccountGroup(account) ?? '');

function rowOf(head: Omit<TrialBalanceRow, 'signedBalance' | 'netBalance' | 'balanceSide'>): TrialBalanceRow {
  const signedBalance = roundMoney(head.totalDebit - head.totalCredit);
  return {
    ...head,
    signedBalance,
    netBalance: Math.abs(signedBalance),
    balanceSide: signedBalance < 0 ? 'credit' : 'debit',
  };
}

/**
 * A trial balance adds up all that was ever posted. In a financial year, revenue and costs start afresh, and what was
 * earned before it stands in Retained Earnings. `before` is the balance on the day before the year began.
 */
export function balanceInYear(ever: TrialBalance, before: TrialBalance): TrialBalance {
  const earlier = new Map(before.rows.filter(isResult).map((row) => [row.accountCode, row]));
  const earned = roundMoney(-sumBy([...earlier.values()], (row) => row.signedBalance));
  const addEarned = (row: Parameters<typeof rowOf>[0]) =>
    rowOf({
      ...row,
      totalDebit: roundMoney(row.totalDebit + Math.max(-earned, 0)),
      totalCredit: roundMoney(row.totalCredit + Math.max(earned, 0)),
    });
  const rows = ever.rows.map((row) => {
    if (row.accountCode === ACCOUNT.retainedEarnings) return addEarned(row);
    const old = earlier.get(row.accountCode);
    if (!old) return row;
    return rowOf({
      ...row,
      totalDebit: roundMoney(row.totalDebit - old.totalDebit),
      totalCredit: roundMoney(row.totalCredit - old.totalCredit),
    });
  });
  if (earned !== 0 && !rows.some(({ accountCode }) => accountCode === ACCOUNT.retainedEarnings)) {
    const accountCode = ACCOUNT.retainedEarnings;
    const [accountName] = STANDARD_CHART[accountCode] ?? [''];
    rows.push(
      addEarned({ accountId: '', accountCode, accountName, category: 'equity', totalDebit: 0, totalCredit: 0 }),
    );
    rows.sort((one, other) => one.accountCode.localeCompare(other.accountCode));
  }
  return {
    rows,
    totalDebit: roundMoney(sumBy(rows, (row) => Math.max(row.signedBalance, 0))),
    totalCredit: roundMoney(sumBy(rows, (row) => Math.max(-row.signedBalance, 0))),
  };
}
