/*
 * Checks the figures of the till's report page against sales, repayments and expenses recorded
 * straight into the books, then the auto-cancel setting and what a cashier sees. Cash counts on
 * the day when the money moved, which need not be the day of the sale, so one test dates its sale
 * back. Corrections to a repayment come in through both the API and the page.
 */
import { DAY_MS } from '#contract/durations.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { recordDebtPayment, recordExpense, recordSale } from '#server/pos/till-records.ts';

/**
 * One unit per sale, so the price given is also the sale's total.
 */
const costing = (unitPrice: number) => [{ description: 'Rice', quantity: 1, unitPrice }];

test('cash on hand is what came into the drawer less what left it', async ({ page, company: { context } }) => {
  recordSale(context, { lines: costing(20_000) });
  recordSale(context, { lines: costing(8000), paymentMethod: 'mobile_money' });
  const onCredit = recordSale(context, { lines: costing(15_000), paidAmount: 10_000, customerName: 'Mama Asha' });
  recordDebtPayment(context, onCredit, { amount: 5000 });
  recordExpense(context, { description: 'Lunch', amount: 4000, status: 'approved', spentAt: new Date().toISOString() });

  await page.goto('/pos/');
  // Cash in is 20,000 from the first sale, 10,000 paid down and 5,000 repaid; the lunch takes
  // 4,000 out, which leaves 31,000. The 8,000 by mobile money never reaches the drawer but does
  // count as revenue: 20,000 + 8,000 + 15,000 = 43,000.
  await expect(page.locator('#kpiNetCash')).toContainText('TSh 31,000');
  await expect(page.locator('#kpiRevenue')).toContainText('TSh 43,000');
  await page.getByRole('cell', { name: 'Mama Asha' }).click();
  await expect(page.getByRole('dialog', { name: 'Mama Asha' })).toContainText('1 × TSh 15,000 = TSh 15,000');
  await page.keyboard.press('Escape');

  await page.getByRole('button', { name: 'More', exact: true }).click();
  const [pdf] = await Promise.all([page.waitForEvent('download'), page.getByText('Export PDF').click()]);
  expect(pdf.suggestedFilename()).toMatch(/^pos-report-.*\.pdf$/);
});

test('a repayment counts on its own day, and a correction once it is approved', async ({ page, company }) => {
  // A day back puts the sale and its 10,000 into yesterday, while the repayment, recorded without
  // a date, falls on today.
  const soldAt = new Date(Date.now() - DAY_MS).toISOString();
  const sale = recordSale(company.context, { lines: costing(15_000), paidAmount: 10_000, soldAt });
  const { collectionId } = recordDebtPayment(company.context, sale, { amount: 5000 });
  const correction = { amendmentId: 'one', amount: 4000, paymentMethod: 'cash' };
  // Sent by a cashier, so it waits: cash stays at 5,000 until Approve makes it 4,000. The
  // correction that the signed-in user makes further down counts without that step.
  await company
    .addMember({ roles: ['cashier'] })
    .api.post(`/api/pos/debts/payments/${collectionId}/amendments`, correction);
  const cash = page.locator('#kpiNetCash');

  await page.goto('/pos/');
  await expect(cash).toContainText('TSh 5,000');
  await page.getByRole('button', { name: 'Approve' }).click();
  await expect(cash).toContainText('TSh 4,000');

  await page.getByRole('tab', { name: 'Debt payments' }).click();
  await page.getByRole('button', { name: 'Correct' }).click();
  await page.getByLabel('New amount').fill('1,500');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(cash).toContainText('TSh 1,500');

  // Yesterday still shows the 10,000 paid at the sale; correcting the repayment doesn't reach
  // back.
  await page.getByLabel('Period').selectOption('Yesterday');
  await expect(cash).toContainText('TSh 10,000');
});

test('the auto-cancel window asks before it is set', async ({ page, company }) => {
  await company.api.put('/api/pos/desk-settings', { autoCancelMinutes: 50 });
  await page.goto('/pos/');
  await page.getByRole('tab', { name: 'Pending payment' }).click();
  const window = page.getByRole('combobox', { name: 'Cancel waiting sales automatically' });
  await expect(window).toHaveText('After 50 minutes');

  await choose(window, 'After 1 hour');
  await expect(page.getByRole('alertdialog')).toContainText('Cancel unpaid sales automatically after 1 hour?');
  await page.getByRole('alertdialog').getByRole('button').last().click();
  await expect(window).toHaveText('After 1 hour');
});

test('without a POS app, a cashier is led to a new sales receipt', async ({ page, company, signInAs }) => {
  // This test records no sale, and the cashier gets a link to a sales receipt where the cash
  // figure would stand.
  await signInAs(company.addMember({ roles: ['cashier'] }));
  await page.goto('/pos/');
  await expect(page.locator('#kpiNetCash')).toBeHidden();
  await page.getByRole('link', { name: 'New sales receipt' }).click();
  await expect(page.getByRole('dialog', { name: 'New Sales Receipt' })).toBeVisible();
});
