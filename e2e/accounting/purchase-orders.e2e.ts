/*
 * Takes purchase orders through their life in the browser: saving, voiding, receiving goods,
 * invoicing, paying and mailing. The company API sets up orders and also changes them behind an
 * open page, which is how the refused receipt and the outdated sum are brought about. Results are
 * read back from the screen, from the stored goods notes and from the order itself, since a
 * receipt has to show in both the note and the order.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { agree, press, rowAction, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { seriousAccessibilityFindings } from '#e2e/harness/screen-problems.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { storedDocuments, typeTaxedLine } from './books.ts';

const ORDERS = '/api/procurement/purchase-orders';
const ORDER_LIST = '/accounting/?tab=purchase-orders';

/**
 * Comes to 10 × 15,000 + 4 × 9,000 = 186,000. The supplier is given by name only; the mail test
 * puts a stored vendor's id in its place.
 */
const order = {
  supplierId: 'Wazo Cement',
  supplierName: 'Wazo Cement',
  lines: [
    { description: 'Cement', quantity: 10, unitCost: 15_000 },
    { description: 'Lime', quantity: 4, unitCost: 9000 },
  ],
};

test('an order is saved with its tax, and a voided one is listed only under Voided', async ({
  page,
  company: _company,
}) => {
  await page.goto(`${ORDER_LIST}&action=openNewPurchaseOrderModal`);
  const editor = page.getByRole('dialog', { name: 'New Purchase Order' });
  await editor.getByRole('combobox', { name: 'Supplier' }).fill('Wazo Cement');
  await typeTaxedLine(editor, 'Cement', 1, 100_000);
  await editor.getByRole('button', { name: 'Save Purchase Order' }).click();
  // The locator is looked up anew at each use, so the same constant serves for the row being
  // there, gone, and back under another filter.
  const row = page.getByRole('row').filter({ hasText: 'Wazo Cement' });
  // 1 × 100,000 with 18% tax on top.
  await expect(row).toContainText('TSh 118,000');

  await row.getByRole('checkbox').check();
  await page.getByRole('button', { name: 'Void', exact: true }).click();
  await agree(page);
  await expect(row).toHaveCount(0);
  await page.getByLabel('Status', { exact: true }).selectOption('Voided');
  await expect(row).toContainText('Cancelled');
});

test('goods are received in part, leaving out a line of which nothing came', async ({ page, company }) => {
  const { purchaseOrderId } = await company.api.post<PurchaseOrder>(ORDERS, order);
  // Approved through the API, because this test starts where the Receive button is offered.
  await company.api.post(`${ORDERS}/${purchaseOrderId}/approve`, {});
  await page.goto(ORDER_LIST);
  await page.getByRole('button', { name: 'Receive', exact: true }).click();
  await page.getByLabel('Received Cement').fill('2.5');
  // The note must hold no line for Lime, while the order keeps both lines and records 0 received
  // for it. Cement is received as 2.5 of 10, so fractions must survive as well.
  await page.getByLabel('Received Lime').fill('0');
  expect(await seriousAccessibilityFindings(page)).toEqual([]);
  await page.getByRole('button', { name: 'Save GRN' }).click();
  await expect(page.getByText('GRN recorded.')).toBeVisible();

  await page.getByLabel('Status', { exact: true }).selectOption('Received');
  await expect(page.getByRole('row').filter({ hasText: 'Wazo Cement' })).toContainText('Part received');
  expect(await storedDocuments(company, 'grn')).toMatchObject([{ lines: [{ description: 'Cement', quantity: 2.5 }] }]);
  expect(await company.api.get(`${ORDERS}/${purchaseOrderId}`)).toMatchObject({
    lines: [{ quantityReceived: 2.5 }, { quantityReceived: 0 }],
  });

  // What came is invoiced and paid from the same row.
  const row = rowOf(page, 'Wazo Cement');
  await rowAction(row, 'Record invoice');
  await topDialog(page).getByLabel('Invoice number').fill('W-17');
  await press(topDialog(page), 'Record purchase invoice');
  await rowAction(row, 'Pay');
  await press(topDialog(page), 'Record Payment');
  await expect(page.getByText(/^Supplier paid/)).toBeVisible();
  // Both sums are those of the whole order, 186,000, although 2.5 units of Cement have come so
  // far.
  expect(await company.api.get(`${ORDERS}/${purchaseOrderId}`)).toMatchObject({
    invoicedAmount: 186_000,
    amountPaid: 186_000,
  });
});

test('when the order refuses the goods, the user is told that only the note was saved', async ({ page, company }) => {
  const { purchaseOrderId } = await company.api.post<PurchaseOrder>(ORDERS, order);
  await page.goto(ORDER_LIST);
  await page.getByRole('button', { name: 'Approve', exact: true }).click();
  await expect(page.getByText('Purchase order approved.')).toBeVisible();
  await page.goto(`${ORDER_LIST}&action=openNewGRNModal`);
  // Saving with no order chosen must be refused with a message, and the form stays open for the
  // choice that follows.
  await page.getByRole('button', { name: 'Save GRN' }).click();
  await expect(page.getByText('Please select a purchase order.')).toBeVisible();
  await choose(page.getByRole('combobox', { name: 'Purchase Order' }), 'Wazo Cement');
  // The order is cancelled after it was chosen, so the open form still holds it as approved. The
  // note can then be saved while the order turns the goods down.
  await company.api.post(`${ORDERS}/${purchaseOrderId}/cancel`, {});
  await page.getByRole('button', { name: 'Save GRN' }).click();

  await expect(page.getByText(/The note was saved, but the order was not updated/)).toBeVisible();
  // Checked after the failure message has shown. Earlier, a count of 0 would pass simply because
  // no message had come yet.
  await expect(page.getByText('GRN recorded.')).toHaveCount(0);

  // The same goods are then told to the order, without a second note.
  await company.api.post(`${ORDERS}/${purchaseOrderId}/restore`, { reinstate: true });
  // The form is opened afresh and saved again. One stored note at the end means that the second
  // save took up the first note instead of adding another.
  await page.goto(`${ORDER_LIST}&action=openNewGRNModal`);
  await choose(page.getByRole('combobox', { name: 'Purchase Order' }), 'Wazo Cement');
  await page.getByRole('button', { name: 'Save GRN' }).click();
  await expect(page.getByText('GRN recorded.')).toBeVisible();
  expect(await storedDocuments(company, 'grn')).toHaveLength(1);
});

test('an order is mailed to its supplier’s address, with the sum that it has now', async ({ page, company }) => {
  const supplier = { displayName: 'Wazo Cement', email: 'orders@wazo.test' };
  const { vendorId } = await company.api.post<Vendor>('/api/accounting/vendors', supplier);
  const { purchaseOrderId } = await company.api.post<PurchaseOrder>(ORDERS, { ...order, supplierId: vendorId });
  await page.goto(ORDER_LIST);
  // Waits until the list holds the order at 186,000, so that the change to 1 × 777 below happens
  // behind the page's back.
  await expect(rowOf(page, 'Wazo Cement')).toBeVisible();
  const lines = [{ description: 'Cement', quantity: 1, unitCost: 777 }];
  await company.api.put(`${ORDERS}/${purchaseOrderId}`, { ...order, supplierId: vendorId, lines });
  await rowAction(rowOf(page, 'Wazo Cement'), 'Send Mail');
  // The wait is set up before the click and awaited after it, as a quick reply could otherwise be
  // missed.
  const sent = page.waitForResponse((response) => response.url().includes('/email/send-document'));
  await page.getByRole('dialog').getByRole('button', { name: /^Send/ }).last().click();

  const response = await sent;
  expect(response.ok()).toBe(true);
  expect(response.request().postData()).toContain(supplier.email);
  // The sum from the changed order, not the 186,000 that the list had loaded.
  expect(response.request().postData()).toContain('TSh 777');
});
