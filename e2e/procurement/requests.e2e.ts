/*
 * Takes order requests from draft to partial ordering and checks that the review shows what is
 * still open. The first test works entirely through the page once its item exists; the second
 * places orders through the API while the review is open, as a colleague would. Both count on a
 * request accepting several orders, each covering some lines or part of a quantity.
 */
import type { OrderRequest } from '#contract/procurement/order-request.ts';
import { press, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';

test('a request is drafted, submitted and partly ordered from a new supplier', async ({ page, company }) => {
  await company.api.post('/api/inventory/items', { name: 'Cement', itemType: 'goods', unitOfMeasure: 'bag' });
  const dialog = topDialog(page);
  await page.goto('/procurement/?tab=requests&action=openOrderRequest');
  await choose(dialog.getByLabel('Item', { exact: true }), 'Cement');
  await press(dialog, 'Add line');
  // Gloves is typed because it is not a stored item, so a request can mix both kinds of line.
  await dialog.getByLabel('Item', { exact: true }).last().fill('Gloves');
  await dialog.getByLabel('Qty').last().fill('4');
  await press(dialog, 'Save draft');
  await press(rowOf(page, 'Draft'), 'Open');
  await press(dialog, 'Submit request');
  await press(rowOf(page, 'Submitted'), 'Open');

  // No supplier exists yet. Picking the typed name opens a supplier form on top, and the dialog
  // locator means that form until it is saved.
  await dialog.getByRole('combobox', { name: 'Supplier' }).fill('Wazo');
  await page.getByRole('option', { name: /Wazo/ }).click();
  await press(dialog, 'Save Supplier');
  await dialog.getByLabel('Cost: Cement').fill('20000');
  await press(dialog, 'Create purchase order');
  // Gloves is still ticked but has no cost, which blocks the whole order. Unticking it leaves
  // Cement to be ordered alone.
  await expect(dialog.getByRole('alert')).toHaveText('Enter the purchase cost for each selected line');
  await dialog.getByRole('checkbox', { name: 'Gloves' }).uncheck();
  await press(dialog, 'Create purchase order');
  // The Cement quantity was never typed and stays at 1, so 1 × 20,000 remains unpaid.
  await expect(dialog).toContainText('Unpaid · TSh 20,000 remaining');

  await dialog
    .getByRole('table')
    .getByRole('button', { name: /^PO-.* · Wazo$/ })
    .click();
  await expect(dialog).toContainText('From order request');
  // Two dialogs are stacked: Escape closes the order, then Cancel closes the request beneath it.
  await page.keyboard.press('Escape');
  await press(dialog, 'Cancel');
  // One of the two lines has been ordered.
  await expect(rowOf(page, 'Partially ordered')).toContainText('1/2');
});

test("a colleague's order leaves what was typed into the review", async ({ page, company }) => {
  const request = await company.api.post<OrderRequest>('/api/procurement/order-requests', {
    status: 'submitted',
    lines: ['Cement', 'Gloves'].map((itemName) => ({ itemName, quantityRequested: 5 })),
  });
  const path = `/api/procurement/order-requests/${request.orderRequestId}/purchase-orders`;
  // Orders part of the Gloves line, which is the second one because the lines were sent in that
  // order.
  const orderGloves = (quantity: number) =>
    company.api.post(path, {
      supplierId: 'Wazo',
      supplierName: 'Wazo',
      lines: [{ orderRequestLineId: request.lines[1]?.orderRequestLineId, quantity, unitCost: 100 }],
    });
  // This order puts the request into Partially ordered and is the one approved from the review
  // later on.
  await orderGloves(1);
  const dialog = topDialog(page);
  await page.goto('/procurement/?tab=requests');
  await press(rowOf(page, 'Partially ordered'), 'Open');
  await dialog.getByLabel('Cost: Cement').fill('20000');
  // Placed after the cost was typed, so the open review doesn't know of it yet.
  await orderGloves(2);
  // Approving the first order from the review reads the request again.
  await dialog
    .getByRole('table')
    .getByRole('button', { name: /-00001 · Wazo/ })
    .click();
  await press(dialog, 'Approve');
  await page.keyboard.press('Escape');
  // 5 requested − 1 − 2 leaves 2, so the second order has been noticed. The typed cost must
  // survive that same refresh.
  await expect(dialog.getByLabel('To order: Gloves')).toHaveValue('2');
  await expect(dialog.getByLabel('Cost: Cement')).toHaveValue('20,000');
});
