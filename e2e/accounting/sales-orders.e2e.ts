import { addDays, today } from '#contract/calendar-day.ts';
import { agree, rowAction } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import {
  addCustomer,
  addDocument,
  INVOICES,
  ledgerBalances,
  sheetLine,
  storedInvoices,
  typeTaxedLine,
} from './books.ts';

const ORDERS = '/accounting/?tab=sales-orders';

test('an order becomes an invoice, which follows an edit and is named on its delivery note', async ({
  page,
  company,
  server,
}) => {
  const email = `juma@${company.tenantId}.test`;
  await addCustomer(company, 'Juma Builders', { email, address: 'Plot 9, Tegeta' });
  await page.goto(`${ORDERS}&action=openNewSalesOrderModal`);
  const editor = page.getByRole('dialog', { name: /Sales Order/ });
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await typeTaxedLine(editor, 'Doors', 3, 50_000);
  await editor.getByRole('button', { name: 'Save & Confirm' }).click();

  const row = page.getByRole('row', { name: /Juma Builders/ });
  await rowAction(row, 'Convert to Invoice');
  await agree(page);
  await expect(row).toContainText(/TSh 177,000\s*Invoiced/);
  const [invoice] = await storedInvoices(company);
  expect(invoice).toMatchObject({ status: 'sent', totalAmount: 177_000, dueDate: addDays(today(), 30) });

  await rowAction(row, 'Edit');
  await expect(page.getByRole('alertdialog')).toContainText('already converted to an invoice');
  await agree(page);
  await sheetLine(editor, 0).quantity.fill('4');
  // A server need not answer a change with the whole record.
  await page.route(`**${INVOICES}/*`, async (route) => {
    if (route.request().method() !== 'PUT') return route.fallback();
    const response = await route.fetch();
    return route.fulfill({ response, json: { ok: response.ok() } });
  });
  await editor.getByRole('button', { name: 'Update Sales Order' }).click();
  await expect.poll(() => server.outbox().filter(({ to }) => to === email)).toHaveLength(1);
  const books = { 1200: 236_000, 2100: -36_000, 4000: -200_000 };
  expect(ledgerBalances(company)).toEqual(books);

  await page.goto('/accounting/?tab=delivery-notes&action=openNewDeliveryNoteModal');
  const note = page.getByRole('dialog', { name: 'New Delivery Note' });
  const save = note.getByRole('button', { name: 'Save Delivery Note' });
  await save.click();
  await expect(note).toContainText('Please select an invoice.');
  await choose(note.getByRole('combobox', { name: 'Invoice' }), 'Juma');
  await expect(note.getByLabel('Delivery Address')).toHaveValue('Plot 9, Tegeta');
  await note.getByLabel('Include Doors').uncheck();
  await save.click();
  await expect(note).toContainText('Select at least one item to deliver.');
  await note.getByLabel('Include Doors').check();
  await save.click();
  await expect(row).toContainText(`${invoice?.referenceNumber}`);
  expect(ledgerBalances(company)).toEqual(books);
});

test('an edited order changes its draft invoice unsent, and leaves alone one that was credited in full', async ({
  page,
  company,
  server,
}) => {
  const customerEmail = `asha@${company.tenantId}.test`;
  const { customerId } = await addCustomer(company, 'Asha Mrisho', { email: customerEmail });
  const buyer = { customerId, customerName: 'Asha Mrisho', customerEmail };
  async function orderWith(status: 'draft' | 'sent') {
    const order = await addDocument(company, { ...buyer, documentType: 'sales_order', status: 'confirmed' });
    const invoice = await addDocument(company, { ...buyer, status, linkedDocumentId: order.invoiceId });
    await company.api.put(`${INVOICES}/${order.invoiceId}`, {
      status: 'invoiced',
      linkedDocumentId: invoice.invoiceId,
    });
    return { ...invoice, orderNumber: order.referenceNumber };
  }
  const draft = await orderWith('draft');
  const credited = await orderWith('sent');
  const note = {
    ...buyer,
    documentType: 'credit_note',
    status: 'issued',
    linkedDocumentId: credited.invoiceId,
  } as const;
  await addDocument(company, note);

  await page.goto(ORDERS);
  const editor = page.getByRole('dialog', { name: /Sales Order/ });
  for (const { orderNumber } of [draft, credited]) {
    await rowAction(page.getByRole('row', { name: orderNumber }), 'Edit');
    if (orderNumber === draft.orderNumber) {
      await expect(page.getByRole('alertdialog')).toContainText('will also update the linked invoice, so');
      await agree(page);
    }
    await sheetLine(editor, 0).quantity.fill('4');
    await editor.getByRole('button', { name: 'Update Sales Order' }).click();
    await expect(editor).toBeHidden();
  }
  const totalOf = async (invoiceId: string) =>
    (await storedInvoices(company)).find((invoice) => invoice.invoiceId === invoiceId)?.totalAmount;
  await expect.poll(() => totalOf(draft.invoiceId)).toBe(400_000);
  expect(await totalOf(credited.invoiceId)).toBe(100_000);
  expect(server.outbox().filter(({ to }) => to === customerEmail)).toEqual([]);
});

test('an order without lines keeps its total, and a link that fails is reported', async ({ page, company }) => {
  const order = await addDocument(company, { documentType: 'sales_order', status: 'confirmed' });
  await page.route('**/invoices?*sales_order*', (route) =>
    route.fulfill({ json: { invoices: [{ ...order, lines: [] }] } }),
  );
  await page.route(`**${INVOICES}/${order.invoiceId}*`, (route) =>
    route.request().method() === 'GET'
      ? route.fulfill({ json: { invoice: { ...order, lines: [] } } })
      : route.fulfill({ status: 409, json: { error: 'busy' } }),
  );
  await page.goto(ORDERS);
  await rowAction(page.locator('.table-row'), 'Convert to Invoice');
  await agree(page);

  await expect(page.getByText('was created, but it could not be linked to the sales order. Busy')).toBeVisible();
  expect(await storedInvoices(company)).toMatchObject([
    { totalAmount: 100_000, lines: [{ description: `Converted from SO ${order.referenceNumber}` }] },
  ]);
});

test('an order that a colleague has deleted is not invoiced', async ({ page, company }) => {
  const order = await addDocument(company, { documentType: 'sales_order', status: 'confirmed' });
  await page.goto(ORDERS);
  await page.locator('.table-row').waitFor();
  await company.api.delete(`/api/accounting/invoices/${order.invoiceId}`);
  await rowAction(page.locator('.table-row'), 'Convert to Invoice');
  await agree(page);

  await expect(page.locator('.toast')).toContainText(/not found/i);
  expect(await storedInvoices(company)).toEqual([]);
});
