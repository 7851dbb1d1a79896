import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { fromMenu, rowAction } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addCustomer, addDocument, INVOICE_LIST, sheetLine, storedInvoices } from './books.ts';

test('a new recurring invoice is checked, issues its first invoice, and is edited with its schedule', async ({
  page,
  company,
}) => {
  await addCustomer(company);
  await page.goto('/accounting/?tab=recurring-invoices&action=openNewRecurringInvoiceModal');
  const editor = page.getByRole('dialog', { name: /Recurring Invoice/ });
  const save = editor.getByRole('button', { name: /Recurring Invoice/ });
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await sheetLine(editor, 0).item.fill('Yard rent');
  await sheetLine(editor, 0).rate.fill('400000');
  await choose(editor.getByLabel('Billing cycle'), 'Custom');
  await editor.getByLabel('Every (days)').fill('366');
  await editor.getByLabel('CC', { exact: true }).fill('boss@example.test, Boss@example.test,, nobody');
  await save.click();
  await expect(editor).toContainText(/between 1 and 365\..*Not a valid email address: nobody/);
  expect(await storedInvoices(company)).toEqual([]);

  await editor.getByLabel('Every (days)').fill('10');
  await editor.getByLabel('CC', { exact: true }).fill('boss@example.test, Boss@example.test');
  await page.route('**/recurring', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await save.click();
  await expect(editor.getByRole('alert')).toHaveText('Failed to create recurring invoice: Unknown error');
  await save.click();
  const row = page.getByRole('row', { name: /Yard rent/ });
  await expect(row).toContainText(/CC: boss@example.test\s*Every 10 days/);
  expect((await storedInvoices(company)).map(({ status }) => status)).toEqual(['sent', 'draft']);

  await rowAction(row, 'Edit');
  const schedules = '/api/accounting/recurring-invoices';
  const { recurringInvoices } = await company.api.get<{ recurringInvoices: RecurringSchedule[] }>(schedules);
  await company.api.put(`${schedules}/${recurringInvoices[0]?.recurringId}`, { billingCycle: 'yearly' });
  await choose(editor.getByLabel('Billing cycle'), 'Quarterly');
  await save.click();
  await expect(editor.getByRole('alert')).toContainText('The other schedule: Yearly');
  await save.click();
  await expect(row).toContainText('Quarterly');
  await rowAction(row, 'Pause');
  await expect(row).toContainText('Paused');
  expect((await storedInvoices(company)).map(({ status }) => status)).toEqual(['sent', 'draft']);
});

test('an invoice that already recurs keeps its schedule', async ({ page, company }) => {
  await addDocument(company);
  await page.goto(INVOICE_LIST);
  for (const outcome of ['Recurring invoice created!', 'This invoice already recurs — kept the existing schedule.']) {
    await fromMenu(page.getByRole('row', { name: /Juma Builders/ }), 'Make Recurring');
    await page.getByRole('button', { name: 'Create Schedule' }).click();
    await expect(page.getByText(outcome)).toBeVisible();
  }
});
