import type { Route } from '@playwright/test';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { fromMenu, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addCustomer, addDocument, INVOICE_LIST, INVOICES, sheetLine, storedInvoices } from './books.ts';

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

for (const [how, isStored, billed] of [
  ['never arrived', false, 250_000],
  ['lost its reply', true, 25_000],
] as const)
  test(`a recurring invoice that is corrected after its schedule ${how} is billed once, and as is said`, async ({
    page,
    company,
  }) => {
    await addCustomer(company);
    await page.goto('/accounting/?tab=recurring-invoices&action=openNewRecurringInvoiceModal');
    const editor = page.getByRole('dialog', { name: /Recurring Invoice/ });
    await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
    await sheetLine(editor, 0).item.fill('Yard rent');
    await sheetLine(editor, 0).rate.fill('25000');
    const lose = async (route: Route) => {
      if (isStored) await route.fetch();
      await route.abort();
    };
    await page.route('**/recurring', lose, { times: 1 });
    await press(editor, 'Save Recurring Invoice');
    await expect(editor.getByRole('alert')).toContainText('Network error');
    await sheetLine(editor, 0).rate.fill('250000');
    await press(editor, 'Save Recurring Invoice');
    const warning = isStored ? ' Your earlier save went through, without the changes you made after it.' : '';
    await expect(toastOf(page)).toHaveText(`Recurring invoice created!${warning}`);
    const bills = (await storedInvoices(company)).map(({ status, totalAmount }) => [status, totalAmount]);
    expect(bills).toEqual([
      ['sent', billed],
      ['draft', billed],
    ]);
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

test('a price that rises while the connection fails leaves one schedule, and the issued invoice as it was', async ({
  page,
  company,
}) => {
  const { api } = company;
  const { invoiceId } = await addDocument(company, { referenceNumber: 'RENT-1' });
  await api.post(`${INVOICES}/${invoiceId}/recurring`, {});
  // A server that knows nothing of replaced schedules: the former one is ended by a request of its own, which is lost.
  await page.route('**/recurring', (route) => {
    const { replaces: _own, ...body } = route.request().postDataJSON();
    return route.continue({ postData: JSON.stringify(body) });
  });
  await page.route('**/recurring-invoices/*', (route) => route.abort());

  await page.goto('/accounting/?tab=recurring-invoices');
  await rowAction(rowOf(page, 'RENT-1'), 'Edit');
  const editor = topDialog(page);
  await sheetLine(editor, 0).rate.fill('120000');
  await editor.getByRole('button', { name: 'Update Recurring Invoice' }).click();
  await expect(editor).toContainText('Network error.');

  await page.unrouteAll();
  await page.goto(INVOICE_LIST);
  const running = async () => {
    const schedules = '/api/accounting/recurring-invoices';
    const { recurringInvoices } = await api.get<{ recurringInvoices: RecurringSchedule[] }>(schedules);
    return recurringInvoices.filter(({ status }) => status === 'active').length;
  };
  await expect.poll(running).toBe(1);
  expect(await api.get(`${INVOICES}/${invoiceId}`)).toMatchObject({ totalAmount: 100_000, status: 'sent' });
});
