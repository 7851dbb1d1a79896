import { expect, test } from 'vitest';
import { addDays } from '#contract/calendar-day.ts';
import { readCashFlow } from '#features/financial-data/statement-replies.ts';
import { customersAndLeads, fiscalCompliance, moneyReceived, receiptsOnInvoices } from './kpi-rules.ts';
import { cashMovement, purchasing, receiptStates } from './module-rules.ts';
import { fmtTsh } from './overview-formats.ts';
import { companyWealth, wealthPeriodPoints, wealthSeries } from './wealth-rules.ts';

const TODAY = '2026-03-20';

test.each([
  [2_442_836_057, 'TSh 2.4B'],
  [-1_500_000, 'TSh -1.5M'],
  [-2500, 'TSh -3K'],
  [999_999, 'TSh 1000K'],
  [undefined, 'TSh 0'],
])('%s is written %s', (amount, text) => {
  expect(fmtTsh(amount)).toBe(text);
});

test('money received counts each payment in its own month, and an invoice paid twice once', () => {
  const paid = (paidOn: string, amount: number) => ({ invoiceId: 'one', paidOn, amount });
  const thisMonth = [paid('2026-03-02', 30_000), paid('2026-03-09', 10_000), paid('2025-03-02', 9)];
  expect(moneyReceived(thisMonth, TODAY)).toMatchObject({ thisMonth: 40_000, invoices: 1, change: 100 });
  expect(moneyReceived([...thisMonth, paid('2026-02-28', 50_000)], TODAY)).toMatchObject({
    change: -20,
    series: [0, 0, 0, 0, 50_000, 40_000],
  });
  const deposits = { paidOn: '2026-03-01', amount: 5000, count: 2, isDeposit: true };
  const sums = [{ ...paid('2026-03-01', 40_000), count: 7 }, deposits];
  expect(moneyReceived(sums, TODAY)).toMatchObject({ thisMonth: 45_000, invoices: 7, deposits: 2 });
});

test('without the payments, the invoices tell what was received', () => {
  const paid = { status: 'paid', paidDate: TODAY, paidAmount: 40_000 };
  const invoices = [paid, { ...paid, paidAmount: 0 }, { ...paid, status: 'voided' }];
  expect(moneyReceived(receiptsOnInvoices(invoices), TODAY)).toMatchObject({ thisMonth: 40_000, invoices: 1 });
});

test('customers and leads grow from the level before the six months', () => {
  const customers = [{ createdAt: '2020-01-01' }, { createdAt: '2026-02-10' }];
  expect(customersAndLeads(customers, [{ status: 'WON' }, { createdAt: TODAY }], TODAY)).toEqual({
    customers: 2,
    activeLeads: 1,
    series: [1, 1, 1, 1, 2, 3],
  });
});

test('compliance is measured on issued invoices', () => {
  const invoices = [
    { status: 'sent', fiscalReceiptNumber: 'A1' },
    { status: 'paid', fiscalizationStatus: 'failed' },
    { status: 'sent' },
    { status: 'sent', isImported: true as const },
    { status: 'paid', totalAmount: 10, creditedAmount: 10 },
    {},
  ];
  expect(fiscalCompliance(invoices, TODAY)).toMatchObject({
    issued: 3,
    fiscalised: 1,
    failed: 1,
    pending: 1,
    rate: 33,
  });
});

test("the other modules' figures", () => {
  const lines = [500_000, -200_000].map((amount) => ({ description: '', amount }));
  expect(cashMovement(readCashFlow({ operating: { lines }, investing: -100_000 }))).toEqual({
    inflow: 500_000,
    outflow: 300_000,
    net: 200_000,
  });
  expect(
    purchasing(['paid', 'fully_received', 'draft', 'cancelled'].map((status) => ({ status, amount: 10 }))),
  ).toMatchObject({ open: 2, spend: 20 });
  expect(receiptStates(['success', 'submitted', 'Pending', 'failed'])).toEqual({
    issued: 2,
    pending: 1,
    failed: 1,
    rate: '50%',
  });
});

test('wealth leaves receivables out, and prefers the live stock value', () => {
  const position = {
    cashBalance: 100,
    inventoryBook: 50,
    fixedAssets: 0,
    accountsPayable: 30,
    loans: 20,
    accountsReceivable: 40,
  };
  expect(companyWealth(position, 0)).toMatchObject({ wealth: 100, ifCollected: 140, ownShare: expect.closeTo(66.67) });
  expect(companyWealth(position, 80).wealth).toBe(130);
});

const daysWith = (length: number, isActive: (day: number) => boolean) =>
  Array.from({ length }, (_, index) => ({
    date: addDays('2026-01-01', index),
    revenue: Number(isActive(index + 1)),
    expense: 0,
    netWorth: 0,
  }));

test.each([
  [40, (day: number) => day === 40, 7],
  [20, (day: number) => day === 1 || day === 5, 20],
  [40, (day: number) => day >= 15, 27],
  [40, () => true, 30],
])('the daily chart of %i days (case %#)', (length, isActive, points) => {
  expect(wealthPeriodPoints(daysWith(length, isActive), 'daily')).toHaveLength(points);
});

test('weeks begin on Monday, close on their last day, and are drawn from the first', () => {
  const days = daysWith(5, () => true).map((day, index) => ({ ...day, netWorth: 100 + index }));
  const weeks = wealthPeriodPoints(days, 'weekly');
  expect(weeks.map((week) => week.date)).toEqual(['2025-12-29', '2026-01-05']);
  expect(wealthSeries(weeks)).toMatchObject({ netWorthChange: [0, 1], revenue: [4, 5] });
});
