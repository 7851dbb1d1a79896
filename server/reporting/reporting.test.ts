import { expect, test } from 'vitest';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { ExecutiveDashboard } from '#contract/reporting/executive-dashboard.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { keepSampleBooks, postTransfer } from './sample-books.ts';

test('the executive dashboard follows the ledger, and a transfer between own accounts is not money out', async () => {
  const company = await testCompany();
  await keepSampleBooks(company);
  postTransfer(company, ACCOUNT.cash, ACCOUNT.bank, 250_000);

  const reply = await company.api.get<ExecutiveDashboard>('/api/reporting/executive-dashboard');
  expect(reply.days.at(-1)).toMatchObject({ revenue: 1_000_000, expense: 400_000, netWorth: 5_780_000 });
  expect(reply.months.at(-1)).toMatchObject({ revenue: 1_000_000, expenses: 400_000, cash: 5_780_000 });
  expect(reply.customers).toEqual([
    { name: 'Mwanza Fresh Fish', revenue: 1_000_000, invoiceCount: 1, paymentRate: 100 },
  ]);
  expect(reply.metrics).toMatchObject({ netMarginPercent: 60, inventoryTurnover: null });
});

test("a period that ends at 23:59:59Z does not reach into the next day's books", async () => {
  const company = await testCompany();
  postTransfer(company, ACCOUNT.bank, ACCOUNT.sales, 100, '2024-12-31');
  postTransfer(company, ACCOUNT.bank, ACCOUNT.sales, 900, '2025-01-01');
  const report = await company.api.get('/api/accounting/reports/profit-loss?periodEnd=2024-12-31T23:59:59.999Z');
  expect(report.netProfit).toBe(100);
});

test.each([
  ['vat-report', 'Net VAT payable,,,,,,180000'],
  ['sales-summary', 'Mwanza Fresh Fish,1,1000000,100'],
  ['cash-flow', 'Closing Cash Balance,5780000'],
])('the %s export holds its own figures', async (reportKey, line) => {
  const company = await testCompany();
  await keepSampleBooks(company);
  expect((await company.api.post('/api/reporting/export', { reportKey })).content).toContain(line);
});

test('the VAT report names each party with its TIN, takes a credit off both columns, and counts no old debt', async () => {
  const { api } = await testCompany();
  const { customerId } = await api.post('/api/accounting/customers', { displayName: 'Juma', tin: '111-222-333' });
  const lines = [{ description: 'Cement', unitPrice: 1000, taxRate: 0.18 }];
  await api.post('/api/accounting/invoices', { documentType: 'credit_note', customerId, lines });
  const oldDebt = { description: 'Owed', unitPrice: 5000, taxRate: 0, accountCode: ACCOUNT.openingBalances };
  const inDollars = { status: 'sent', currencyCode: 'USD', exchangeRate: 2500 };
  await api.post('/api/accounting/invoices', { ...inDollars, customerName: 'Asha', lines: [...lines, oldDebt] });
  const { content } = await api.post('/api/reporting/export', { reportKey: 'vat-report' });
  expect(content).toContain('Juma,111-222-333,-1000,-180');
  expect(content).toContain('Asha,,2500000,450000');
});

test('only finance staff may export', async () => {
  const { api } = (await testCompany()).addMember({ roles: ['sales_ops'] });
  await expect(api.post('/api/reporting/export', { reportKey: 'payroll-report' })).rejects.toMatchObject({
    status: 403,
  });
});
