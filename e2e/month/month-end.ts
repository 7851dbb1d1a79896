/*
 * Opens the reports of every module after the month's trading and checks that they tell the same
 * story. The constants hold the expected results, worked out by hand from the amounts entered in
 * the earlier steps, and `SHOWN` says where each must appear. A changed price, quantity or payment
 * in those steps has to be carried through here.
 */
import { expect } from '#e2e/harness/test.ts';
import type { Owner } from './owner.ts';

/**
 * Of 100 + 200 bags 250 were sold, and of 40 sheets 10.
 */
const STOCK = '1,550,000'; // 50 bags at 16,000 and 30 sheets at 25,000
const RECEIVABLE = '1,900,000'; // 5,900,000 − 4,000,000
const PAYABLE = '1,894,000'; // 3,894,000 − 2,000,000
/**
 * Wages leave the bank as the 516,000 taken home, while the profit below bears their full cost of
 * 684,000.
 */
const CASH = '11,711,600'; // 10,000,000 + 4,000,000 + 377,600 − 2,000,000 − 150,000 − 516,000
const RECEIVED = '4.4M'; // 4,000,000 + 377,600
/**
 * Sales are taken before VAT: 5,000,000 for cement and 320,000 for sheets. Their cost is 4,000,000
 * + 250,000.
 */
const PROFIT = '236,000'; // 5,320,000 − 4,250,000 − 150,000 − 684,000

/** By address: each figure that must stand beside its label there. */
const SHOWN: Record<string, Record<string, string>> = {
  '/inventory/?tab=dashboard': { 'Stock value': STOCK },
  '/inventory/?tab=valuation': { TOTAL: STOCK },
  '/inventory/?report=supplier-credit': { 'Wazo Cement': PAYABLE },
  '/procurement/?tab=invoices': { 'W-17': PAYABLE },
  '/hr-payroll/?tab=dashboard': { 'Monthly payroll': '600,000' },
  '/accounting/?tab=overview': { 'Net Profit': PROFIT, 'Accounts Receivable': RECEIVABLE, 'Accounts Payable': PAYABLE },
  '/accounting/?tab=bills': { 'W-17': PAYABLE },
  '/accounting/?tab=expenses': { 'Staff salaries': '516,000' },
  '/accounting/?report=pnl': {
    'Net Profit': PROFIT,
    'Salaries and Wages': '600,000',
    'Cost of Goods Sold': '4,250,000',
  },
  '/accounting/?report=pnl-detail': { 'Net Profit': PROFIT, Cement: '4,000,000' },
  '/accounting/?report=profit-by-item': { Cement: '1,000,000' },
  '/accounting/?report=vat-summary': { 'Net VAT': '363,600', Total: '3,450,000' },
  '/accounting/?report=bs': {
    'Bank Account': CASH,
    Inventory: STOCK,
    'Accounts Receivable': RECEIVABLE,
    'Accounts Payable': PAYABLE,
  },
  '/accounting/?report=cf': { 'Closing Cash Balance': CASH },
  '/accounting/?report=ar-aging': { 'Juma Builders': RECEIVABLE },
  '/accounting/?report=ap-aging': { 'Wazo Cement': PAYABLE },
  '/dashboard/?tab=overview': {
    'Cash & bank': CASH,
    Inventory: STOCK,
    Receivables: RECEIVABLE,
    'Less payables': PAYABLE,
    'Net profit': '236K',
    'Money received': RECEIVED,
    Inflow: '14.4M', // with the capital
    Employees: '600K',
    'TRA compliance': '50%',
  },
  '/reporting/?tab=executive': { 'Net Profit': PROFIT, EBITDA: PROFIT },
  '/reporting/?tab=rep:expenses': { Rent: '150,000', 'Salaries and Wages': '516,000' },
  '/reporting/?tab=operations': {
    'Cash & bank': CASH,
    'Stock on hand': STOCK,
    'Owed by customers': RECEIVABLE,
    'Owed to suppliers': PAYABLE,
  },
  '/ai-cpa/?tab=statements': { 'Net Profit': PROFIT, 'Cash Position': CASH },
};

export async function readReports({ page, words, look }: Owner): Promise<void> {
  const figures = page.getByRole('main').locator('tr, .kpi-card, .fact, .progress');
  for (const [address, shown] of Object.entries(SHOWN)) {
    await page.goto(address);
    // Makes a picture name of the address: `/accounting/?report=pnl` becomes
    // `accounting-report-pnl`.
    await look(address.replaceAll(/\W+/g, '-').slice(1));
    if (address.endsWith('=bs')) await expect(page.getByRole('main')).toContainText(/As at|Kufikia/);
    for (const [label, amount] of Object.entries(shown)) {
      // Refuses an amount that is part of a longer one: 236,000 is not found in 1,236,000 or in
      // 236,000,000.
      const wholeAmount = new RegExp(`(?<![\\d,])${amount}(?!,)`);
      const figure = figures.filter({ hasText: words(label) }).filter({ hasText: wholeAmount });
      // Label and amount must stand in the same element. The soft check lets the remaining figures
      // be read after a mismatch, so one run reports them all.
      await expect.soft(figure, `${label} is ${amount} at ${address}`).not.toHaveCount(0);
    }
  }
}

export async function readOperations({ page, named, look }: Owner): Promise<void> {
  await page.goto('/dashboard/?tab=overview');
  await page.getByRole('tab', { name: named('Operations') }).click();
  const card = (title: string) => page.locator('#dash-atab-operations').getByRole('region', { name: named(title) });
  // The values must come in this order. The 3.9M is the full purchase of 3,894,000, not the part
  // still unpaid.
  await expect(card('Procurement').locator('dd')).toHaveText(['1', 'TSh 3.9M', '1']);
  await expect(card('HR & Payroll').locator('dd')).toHaveText(['1', 'TSh 600K']);
  await expect(card('Fiscal Receipts').locator('dd')).toHaveText(['1', '0', '0', '100%']);
  await look('operations');
}
