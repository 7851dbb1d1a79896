import type { Page } from '@playwright/test';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { typeTaxedLine } from '#e2e/accounting/books.ts';
import { agree, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addSupplier } from '#e2e/procurement/procurement-page.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { warehouses } from '#server/platform/company/locations.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { holdings } from '#server/stock/stock-records.ts';
import { addItem, runRowAction } from './inventory-page.ts';

/** A branch with two shops that hold 140 and 100 bags, the second of them chosen. */
async function twoShops(company: SignedIn, signInAs: (who: SignedIn, stored: Record<string, string>) => Promise<void>) {
  const { context, branchId, warehouseId: first } = company;
  const shop = { name: 'Sokoni', kind: 'shop', code: 'S', branchId, isDefault: false, status: 'active' } as const;
  const { warehouseId: second } = warehouses.insert(context, shop);
  const { itemId } = await addItem(company, { name: 'Saruji', standardCost: 15_500, quantity: 140 });
  await company.api.post('/api/inventory/stock-movements', {
    itemId,
    movementType: 'adjustment_in',
    quantity: 100,
    warehouseId: second,
  });
  const choosing = (warehouseId: string) =>
    signInAs(company, {
      [`activeWarehouse:${company.tenantId}`]: warehouseId,
      [`vexla-warehouses:${company.tenantId}`]: JSON.stringify(warehouses.list(context)),
    });
  await choosing(second);
  const held = () => [first, second].map((id) => holdings.findBy(context, { warehouseId: id, itemId })?.quantity);
  return { itemId, first, second, choosing, held };
}

async function countOf(page: Page, name: string, counted: string, system: string) {
  await page.getByLabel(`Count of ${name}`).fill(counted);
  await expect(topDialog(page).getByRole('row').filter({ hasText: name })).toContainText(system);
}

test('what is sold, added, counted and corrected in one shop leaves the other alone', async ({
  page,
  company,
  signInAs,
}) => {
  const { itemId, first, choosing, held } = await twoShops(company, signInAs);
  const sell = async (quantity: number) => {
    const lines = [{ description: 'Saruji', productId: itemId, quantity, unitPrice: 17_000 }];
    const body = { tenantId: company.tenantId, documentType: 'invoice', status: 'sent', customerName: 'Juma', lines };
    // As the page's own requests do.
    return company.api
      .withHeaders({
        'x-active-warehouse': String(warehouses.findBy(company.context, { name: 'Sokoni' })?.warehouseId),
      })
      .post<AccountingDocument>('/api/accounting/invoices', body);
  };

  await page.goto('/inventory/?tab=products');
  await expect(rowOf(page, 'Saruji')).toContainText('100');
  await page.locator('#invBranchFilter').selectOption('Head Office');
  await expect(rowOf(page, 'Saruji')).toContainText('240');

  await runRowAction(page, 'Saruji', 'Adjust Stock');
  const dialog = page.getByRole('dialog', { name: 'Adjust Stock' });
  await expect(dialog).toContainText('Current stock in this location: 100');
  await choose(dialog.getByRole('combobox', { name: 'Adjustment' }), 'Add stock');
  await page.getByLabel('Quantity to add').fill('7');
  await press(dialog, 'Record');
  await expect.poll(held).toEqual([140, 107]);

  await page.goto('/inventory/?action=openStockTake');
  await expect(topDialog(page).getByRole('row').filter({ hasText: 'Saruji' })).toContainText('107');
  const { invoiceId } = await sell(10);
  await countOf(page, 'Saruji', '95', '97');
  await sell(3);
  await press(topDialog(page), 'Submit & Reconcile');
  await expect(toastOf(page)).toContainText('1 adjustment made');
  expect(held()).toEqual([140, 92]);

  await choosing(first);
  await page.goto('/accounting/?tab=invoices');
  await rowAction(rowOf(page, 'Juma').last(), 'Void');
  await agree(page);
  await expect.poll(held).toEqual([140, 102]);
  expect(await company.api.get(`/api/accounting/invoices/${invoiceId}`)).toMatchObject({ status: 'voided' });
});

test('goods come in where they were ordered to, too many are taken back, and the rest is given up', async ({
  page,
  company,
  signInAs,
}) => {
  const { itemId, first, choosing, held } = await twoShops(company, signInAs);
  await page.goto('/procurement/?action=new-po');
  await expect(page.getByRole('combobox', { name: 'Deliver to' })).toHaveText(/Sokoni/);
  const order = await company.api.post<PurchaseOrder>('/api/procurement/purchase-orders', {
    supplierId: 'Twiga',
    supplierName: 'Twiga',
    branchId: company.branchId,
    warehouseId: warehouses.findBy(company.context, { name: 'Sokoni' })?.warehouseId,
    lines: [{ description: 'Saruji', itemId, quantity: 500, unitCost: 15_500 }],
  });
  await company.api.post(`/api/procurement/purchase-orders/${order.purchaseOrderId}/approve`);

  await choosing(first);
  await page.goto('/procurement/?tab=pos');
  const row = rowOf(page, order.purchaseOrderNumber);
  const receive = async (quantity: string) => {
    await rowAction(row, 'Receive');
    await topDialog(page).getByLabel('Receive now: Saruji').fill(quantity);
    await press(topDialog(page), 'Record receipt');
    await expect(topDialog(page)).toBeHidden();
  };
  await receive('300');
  expect(held()).toEqual([140, 400]);
  await receive('-10');
  expect(held()).toEqual([140, 390]);

  await rowAction(row, 'Cancel order');
  await expect(page.getByRole('alertdialog')).toContainText('Cancel the rest of this purchase order?');
  await agree(page);
  await rowAction(row, 'Record invoice');
  await topDialog(page).getByLabel('Invoice number').fill('TW-5521');
  await press(topDialog(page), 'Record purchase invoice');
  await expect(toastOf(page)).toContainText('Purchase invoice recorded');
  expect(accountBalance(company.context, ACCOUNT.goodsReceivedNotInvoiced)).toBe(0);

  await page.goto('/accounting/?action=openNewBillModal');
  const bill = topDialog(page);
  await bill.getByRole('combobox', { name: 'Supplier' }).fill('Twiga');
  await bill.getByLabel('Bill #').fill('tw 5521');
  await typeTaxedLine(bill, 'Saruji', 1, 1000);
  await choose(bill.getByRole('combobox', { name: 'Account' }), 'General Expenses');
  await press(bill, 'Save Bill');
  await expect(page.getByRole('alertdialog')).toContainText('Twiga already has a bill TW-5521');
});

test('deleting a product names the stock of all shops', async ({ page, company, signInAs }) => {
  await twoShops(company, signInAs);
  await page.goto('/inventory/?tab=products');
  await runRowAction(page, 'Saruji', 'Delete');
  await expect(page.getByRole('alertdialog')).toContainText('240 pcs in stock, worth TSh 3,720,000');
});

test('goods of another shop are returned to the supplier, and come back when the credit is deleted', async ({
  page,
  company,
  signInAs,
}) => {
  const { held } = await twoShops(company, signInAs);
  await addSupplier(company);
  await page.goto('/inventory/?tab=products');
  await runRowAction(page, 'Saruji', 'Dispose or return');
  const dialog = page.getByRole('dialog', { name: 'Dispose or return' });
  await expect(dialog.getByRole('combobox', { name: 'Location' })).toContainText('Sokoni');
  await dialog.getByText('Return to supplier').click();
  await choose(dialog.getByRole('combobox', { name: 'Location' }), 'Main Shop');
  await dialog.getByLabel('Quantity').fill('20');
  await choose(dialog.getByRole('combobox', { name: 'Supplier' }), 'Wazo Cement');
  await press(dialog, 'Confirm');
  await expect.poll(held).toEqual([120, 100]);

  await page.goto('/accounting/?tab=vendor-credits');
  await rowAction(rowOf(page, 'Wazo Cement'), 'Delete');
  await agree(page);
  await expect.poll(held).toEqual([140, 100]);
});
