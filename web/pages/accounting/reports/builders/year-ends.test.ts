/*
 * Puts three sales through two year ends and checks the running balances of a revenue account,
 * Retained Earnings and an asset. The opening balances and sales go through `withYearEnds` into
 * `ledgerReport`, whose rows then serve as the expected answer for `longLedger`, fed with yearly
 * sums and a reader of postings.
 */
import { expect, it } from 'vitest';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { succeed } from '#core/requests/request.ts';
import { cellValue, type Report } from '#documents/reports/report.ts';
import { ledgerReport, longLedger } from './ledger-reports.ts';
import { withYearEnds, yearsIn } from './year-ends.ts';

/**
 * Begins in December and ends in January, so that it crosses two year ends with a full year
 * between them.
 */
const PERIOD = { start: '2022-12-01', end: '2024-01-31' };
const OPENING: TrialBalance = {
  rows: [
    ['1000', 100],
    ['4000', -100],
  ].map(([code, balance]) => ({
    accountId: String(code),
    accountCode: String(code),
    accountName: '',
    category: code === '1000' ? 'asset' : 'revenue',
    totalDebit: Math.max(Number(balance), 0),
    totalCredit: Math.max(-Number(balance), 0),
    signedBalance: Number(balance),
    netBalance: 100,
    balanceSide: Number(balance) < 0 ? 'credit' : 'debit',
  })),
  totalDebit: 100,
  totalCredit: 100,
};

/**
 * The date doubles as the entry's id, so two sales here need different dates.
 */
const sale = (postedAt: string, amount: number): JournalEntry => ({
  journalEntryId: postedAt,
  journalEntryNumber: '',
  postedAt,
  narration: 'Sale',
  status: 'posted',
  branchId: '',
  projectId: null,
  referenceType: null,
  referenceId: null,
  totalDebit: amount,
  totalCredit: amount,
  lines: [
    { accountId: '1000', accountCode: '1000', accountName: '', description: '', debitAmount: amount, creditAmount: 0 },
    { accountId: '4000', accountCode: '4000', accountName: '', description: '', debitAmount: 0, creditAmount: amount },
  ],
});

/**
 * The first sale falls on the last day of its year and must still count in that year's result.
 */
const SALES = [sale('2022-12-31', 20), sale('2023-05-05', 30), sale('2024-01-05', 7)];

const balancesIn = ({ rows = [] }: Pick<Report, 'rows'>, account: string) => {
  const cells = rows.map((row) => row.map(cellValue));
  const start = cells.findIndex(([title]) => String(title).startsWith(account));
  // Other accounts have a closing row too, so the search begins after this account's title.
  const end = cells.findIndex(([title], place) => place > start && title === 'Closing balance');
  return cells.slice(start, end + 1).map((row) => row.at(-1));
};

it('starts revenue afresh in each year that a ledger goes through, and keeps what was earned', async () => {
  const report = ledgerReport(OPENING, withYearEnds(OPENING, SALES, PERIOD, []));
  // Opening -100, less 20 is -120, then the year end brings it to 0. The next year goes to -30 and
  // back to 0, and the last, still open, stays at -7.
  expect(balancesIn(report, '4000')).toEqual([-100, -120, 0, -30, 0, -7, -7]);
  expect(balancesIn(report, '3100')).toEqual([0, -120, -150, -150]);
  expect(balancesIn(report, '1000')).toEqual([100, 120, 150, 157, 157]);

  // A long ledger has the sums of each year, and reads its postings apart.
  const years = yearsIn(PERIOD, '2022-12-31');
  const inYear = (end: string) => SALES.filter(({ postedAt }) => postedAt.slice(0, 4) === end.slice(0, 4));
  // One summed entry for each line, dated at the end of its piece of the period, in place of the
  // dated sales.
  const sums = years.flatMap(({ end }) =>
    inYear(end).flatMap((entry) =>
      entry.lines.map((line) => ({ ...entry, postedAt: end, lines: [line], summedCount: 1 })),
    ),
  );
  const { longRows } = longLedger(OPENING, withYearEnds(OPENING, sums, PERIOD, []), (sum) => {
    const rows = inYear(sum.entry.postedAt).map((entry) => ({
      ...entry,
      lines: entry.lines.filter(({ accountId }) => accountId === sum.accountId),
    }));
    return Promise.resolve(succeed({ rows }));
  });
  // Read in one go, the long rows must equal those of the short report, year ends included.
  expect(await longRows.read(0, longRows.total)).toMatchObject({ ok: true, data: { rows: report.rows } });
});
