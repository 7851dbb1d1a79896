/*
 * Pins down the chain from a server reply to the figures on a page: replies go through the
 * statement readers, and the readers' output goes into the KPI and breakdown functions. Only the
 * last test touches the shared snapshot, which is module state, so its steps depend on each other
 * and on their order.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { isTradeReceivableLine } from '#contract/ledger/account-bands.ts';
import { getExpenseBreakdown, getRevenueBreakdown } from './breakdowns.ts';
import { invalidateCache } from './cached-since.ts';
import { fmtCurrency } from './figure-formats.ts';
import { computeKPIDeltas, computeKPIs } from './financial-kpis.ts';
import { snapshotResult, getData, loadData, loadDataForRange } from './snapshot.ts';
import { readProfitAndLoss, readTrialBalance } from './statement-replies.ts';

// Without a tenant id, `loadData` would return the empty snapshot and never call `fetch`.
vi.mock('#core/session/session-store.ts', () => ({ tenantId: () => 'tenant-1', actor: { value: null } }));
afterEach(() => vi.unstubAllGlobals());

// A size without a side falls back to debit less credit, 0 - 500 = -500. A signed balance wins
// even when it is no number: 'none' reads as 0, not 9.
test.each([
  [{ netBalance: 500, balanceSide: 'credit' }, -500],
  [{ netBalance: 500, debit: 0, credit: 500 }, -500],
  [{ signedBalance: '-12.5' }, -12.5],
  [{ signedBalance: 'none', debit: 9 }, 0],
])('the balance of %j is %d', (row, balance) => {
  expect(readTrialBalance({ lines: [row] }).rows[0]?.signedBalance).toBe(balance);
});

test.each([
  ['1200', 'Accounts Receivable', true],
  ['1310', 'Other receivables', true],
  ['1250', 'Input VAT', false],
  ['1210', 'Staff advances', false],
  ['', 'Debtors', false],
])('%s %s is customer debt: %s', (accountCode, name, expected) => {
  expect(isTradeReceivableLine({ accountCode, name })).toBe(expected);
});

// The unit is chosen before rounding, so 999,999 stays in thousands as 1000K. Halves round
// upwards: 2.5 gives 3, but -2.5 gives -2.
test.each([
  [undefined, 'TSh 0'],
  [2500, 'TSh 3K'],
  [-2500, 'TSh -2K'],
  [999_999, 'TSh 1000K'],
  [2e9, 'TSh 2.0B'],
])('%s is written %s', (amount, text) => {
  expect(fmtCurrency(amount)).toBe(text);
});

// Code 5000 counts as cost of sales here, so gross profit is 1000 - 400 = 600, or 60% of revenue.
test('figures come from the trial balance where a report is missing', () => {
  const rows = [
    { code: 1100, debit: 900 },
    { code: 2500, credit: 300 },
    { code: 4000, credit: 1000 },
    { code: 5000, debit: 400 },
  ];
  expect(computeKPIs({ trialBalance: readTrialBalance({ rows }) })).toMatchObject({
    cashBalance: 900,
    loans: 300,
    netProfit: 600,
    grossMarginPercent: 60,
  });
});

// Input VAT reduces only the VAT owed, and never below zero: 100 - 1000 leaves PAYE at 343, while
// 100 - 30 adds 70 and gives 413.
test.each([
  ['a large bill with VAT', { paye: 343, vat: 100, inputVat: 1000 }, 343],
  ['a small one', { paye: 343, vat: 100, inputVat: 30 }, 413],
  ['VAT that was overpaid', { paye: 343, vat: -20, inputVat: 30 }, 343],
])('PAYE stays owed beside %s', (_case, { paye, vat, inputVat }, owed) => {
  const rows = [
    { code: 1410, name: 'Input VAT', debit: inputVat },
    { code: 2100, name: 'VAT Payable', credit: vat },
    { code: 2110, name: 'PAYE Payable', credit: paye },
  ];
  expect(computeKPIs({ trialBalance: readTrialBalance({ rows }) }).taxLiabilities).toBe(owed);
});

// The lines sum to 272, so net profit is 1000 - 272 = 728. Adding back 60 + 12 gives 800, and rent
// stays a cost.
test('EBITDA adds back depreciation and interest, and nothing else', () => {
  const lines = [
    { name: 'Depreciation', amount: 60 },
    { name: 'Interest Expense', amount: 12 },
    { name: 'Rent', amount: 200 },
  ];
  const profitLoss = readProfitAndLoss({ totalRevenue: 1000, operatingExpenses: { lines } });
  expect(computeKPIs({ profitLoss })).toMatchObject({ netProfit: 728, ebitda: 800 });
});

// Net profit goes from -200 to 100, a rise of 300 on a size of 200, hence 150 and not -150.
test('a change needs a prior figure, and is measured against its size', () => {
  const deltas = computeKPIDeltas({
    profitLoss: readProfitAndLoss({ totalRevenue: 100 }),
    profitLossPrior: readProfitAndLoss({ totalExpenses: 200 }),
  });
  expect(deltas).toMatchObject({ revenue: null, netProfit: 150, totalExpenses: -100 });
});

test('expense slices merge by label, revenue slices keep the colour of their place, and a deduction has none', () => {
  const lines = [
    { name: 'Unused', amount: 0 },
    { groupName: 'Shop', name: 'Rent', amount: 30 },
    { groupName: 'Shop', name: 'Power', amount: -10 },
  ];
  const profitLoss = readProfitAndLoss({ revenue: { lines }, operatingExpenses: { lines } });
  expect(getExpenseBreakdown({ profitLoss })).toEqual([{ label: 'Shop', value: 20, color: 'var(--danger)' }]);
  expect(getRevenueBreakdown({ profitLoss })).toEqual([{ label: 'Shop', value: 30, color: 'var(--info)' }]);
});

test('the shared snapshot is reused until a write, and a failed one is never reused', async () => {
  let status = 500;
  // Each call builds a new response, because a body can be read only once. `status` is read at
  // call time, so changing it later affects the next reads.
  const fetch = vi.fn(async (_address: string) => Response.json({}, { status }));
  vi.stubGlobal('fetch', fetch);
  expect(snapshotResult(await loadData()).ok).toBe(false);

  status = 200;
  const [shared] = await Promise.all([loadData(), loadData()]);
  await loadData();
  // Six requests for the failed load and six for the three later calls, which share one read.
  expect(fetch).toHaveBeenCalledTimes(12);

  await loadDataForRange({ start: '2024-02-29', end: '2024-12-31T23:59:59.999Z' });
  // 29 February has no match in 2023, so the prior period starts on 1 March.
  expect(fetch.mock.lastCall?.[0]).toMatch(/periodStart=2023-03-01T.*periodEnd=2023-12-31T/);
  expect(getData()).toBe(shared);

  invalidateCache();
  expect(await loadData()).not.toBe(shared);
});
