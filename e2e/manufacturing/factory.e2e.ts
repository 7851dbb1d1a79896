/*
 * Playwright tests for the production and sales side of the manufacturing pages, from receiving
 * materials and closing batches to counter sales, corrections, locations and the customer portal.
 * They work through the forms as a user would, and use server-side helpers to prepare records and
 * to read what was booked. The cost of received materials passes through issue and batch close
 * into the unit cost of the product, while purchases, sales and expenses meet in the reports. Some
 * tests intercept a request to produce a refusal, a lost reply or a missing exchange rate. Within
 * a test, the order of steps matters, because later figures rest on the stock and documents left
 * by earlier ones.
 */
import type { Page } from '@playwright/test';
import { popupOf, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { liveActions } from '#server/manufacturing/action-records.ts';
import { record, stockedItem } from '#server/manufacturing/testing/plant.ts';
import { companies } from '#server/platform/company/members.ts';
import { stockBalances } from '#server/stock/stock-balances.ts';

/**
 * Goes through the New menu, so the page that is open stays open behind the form. The search is
 * limited to the menu, because the same words can also appear on the page.
 */
async function openForm(page: Page, name: string) {
  await press(page, 'New');
  await press(page.locator('.search-menu'), name);
  return topDialog(page);
}

/**
 * Waits until no dialog is left, so a refused save fails here. It cannot be used where another
 * dialog is meant to stay open underneath.
 */
async function save(page: Page, button = 'Save') {
  await press(topDialog(page), button);
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

test('flour becomes bread, is sold, and shows in the reports', async ({ page, company }) => {
  await stockedItem(company, 'Flour');
  await page.goto('/manufacturing/?tab=food-menu');
  let form = await openForm(page, 'Receive Materials');
  await form.getByLabel('Total cost').fill('200000');
  await press(form, 'Paste a list');
  // The pasted name is in lower case while the stocked item is Flour; the balances checked further
  // down show that the two are matched.
  await form.getByRole('textbox', { name: 'Materials' }).fill('flour; 100; kg');
  await save(page);

  form = await openForm(page, 'Product');
  await form.getByLabel('Name').fill('Bread');
  await form.getByLabel('Price').fill('2500');
  await form.getByLabel('Item #1').fill('Flour');
  await form.getByLabel('Qty #1').fill('0.5');
  await save(page);
  // 200,000 / 100 kg = 2,000 a kilo, so half a kilo costs 1,000. Against a price of 2,500 that
  // leaves 1,500, or 60%.
  await expect(page.getByRole('article', { name: 'Bread' })).toContainText('Cost: TZS 1,000 · 60%');

  form = await openForm(page, 'Production order');
  await form.getByLabel('Product').fill('Bread');
  await form.getByLabel('Planned qty').fill('80');
  await save(page);
  form = await openForm(page, 'Material issue');
  await choose(form.getByLabel('Production order'), 'MO-0001');
  await press(form, 'Fill from the recipe');
  // 80 planned × 0.5 kg per loaf = 40 kg.
  await expect(form.getByLabel('Qty #1')).toHaveValue('40');
  await save(page);

  await page.goto('/manufacturing/?action=batch-close');
  await choose(page.getByRole('dialog').getByLabel('Production order'), 'MO-0001');
  await press(topDialog(page), 'Save');
  // The refused form stays open. The quality check is then recorded from the server side, and
  // saving the same form again must succeed without a reload.
  await expect(topDialog(page)).toContainText('Record a quality pass before closing this batch.');
  await record(company, 'qc-check', { 'Production order': 'MO-0001', Result: 'pass' });
  await save(page);
  // 100 - 40 leaves 60 kg of flour. The 40 kg issued are worth 80,000, spread over 80 loaves at
  // 1,000 each.
  expect(stockBalances(company.context)).toMatchObject([
    { itemName: 'Flour', quantityOnHand: 60 },
    { itemName: 'Bread', quantityOnHand: 80, averageUnitCost: 1000 },
  ]);

  form = await openForm(page, 'Counter sale');
  await form.getByRole('button', { name: 'Bread' }).click();
  await form.getByLabel('Quantity: Bread').fill('30');
  await save(page, 'Charge');
  // The ratio divides the whole 200,000 purchase by the 30 units sold, giving 6,667, and not the
  // 1,000 unit cost of the stock.
  await expect(page.locator('#ratiosWrap')).toContainText('TZS 6,667 / unit');
  await record(company, 'expense-record', { 'Expense type': 'Gas', Amount: '10000' });
  await page.goto('/manufacturing/?tab=actions');
  const issue = rowOf(page, 'Material issue');
  await expect(issue.getByRole('button', { name: /Edit|More actions/ }).first()).toBeVisible();
  await page.goto('/manufacturing/?tab=products');
  await expect(rowOf(page, 'Bread')).toContainText('TZS 75,000');
  await company.api.post('/api/inventory/items', { name: 'Soda', itemType: 'goods', quantity: 24 });
  await record(company, 'drink-item', { name: 'soda', 'Bei (TZS)': '1500' });
  await page.goto('/manufacturing/?tab=report:stock-status');
  await expect(rowOf(page, 'flour')).toContainText('60 kg');
  await expect(rowOf(page, 'Soda')).toContainText('24');
  await page.goto('/manufacturing/?tab=report:daily-pnl');
  // Sales of 30 × 2,500 = 75,000, less 200,000 of materials and 10,000 of gas. The full purchase
  // counts on the day, not just the flour used.
  await expect(page.getByRole('group', { name: 'Net' })).toContainText('-TZS 135,000');
  const printed = await popupOf(page, () => page.locator('#mfReportMgmt').click());
  await expect(printed.locator('.mgr-section-title')).toHaveCount(9);
});

test('a price includes VAT, flour is put into Inventory on the way, and a batch is corrected after it was closed', async ({
  page,
  company,
  signInAs,
}) => {
  // The company gets its VRN before the sign-in and the sale, because the sale form is expected to
  // propose 18% VAT.
  companies.update(company.context, company.context.tenantId, { vrn: '40-031245-K' });
  await signInAs(company);
  await record(company, 'menu-item', { name: 'Cake', 'Bei (TZS)': '118000' });
  await page.goto('/manufacturing/?tab=materials&action=sale-record');
  let form = topDialog(page);
  await form.getByRole('button', { name: 'Cake' }).click();
  await expect(form.getByLabel('VAT: Cake')).toHaveValue('18');
  await save(page, 'Charge');
  // The price already includes the tax: 118,000 × 18 / 118 = 18,000, so the total stays at
  // 118,000.
  expect(documents.list(company.context)).toMatchObject([{ totalAmount: 118_000, taxAmount: 18_000 }]);

  form = await openForm(page, 'Receive Materials');
  await form.getByLabel('Item #1').fill('Flour');
  await form.getByLabel('Qty #1').fill('100');
  await form.getByLabel('Cost #1').fill('295000');
  await expect(form).toContainText('An expense, not stock');
  // Opens the item form on top of the receipt. Once the item exists, the half-filled receipt below
  // must recognise it and drop the expense notice, with its entries kept.
  await press(form, 'Add to Inventory');
  await press(topDialog(page), 'Save Item');
  await expect(form).not.toContainText('An expense, not stock');
  await save(page);
  const [flour] = stockBalances(company.context);
  // 295,000 / 100 kg = 2,950 a kilo.
  expect(flour).toMatchObject({ itemName: 'Flour', quantityOnHand: 100, averageUnitCost: 2950 });

  const order = { 'Production order': 'MO-0001' };
  await record(company, 'production-order', { Product: 'Bread', 'Planned qty': '295' });
  const items = [{ name: 'Flour', qty: 90, inventoryItemId: flour?.itemId }];
  await record(company, 'material-issue', { ...order, items });
  await record(company, 'qc-check', { ...order, Result: 'pass' });
  // Deliberately ten times the planned 295. The 90 kg issued cost 265,500, so this close values a
  // loaf at 90 until the quantity is corrected.
  await record(company, 'batch-close', { ...order, 'Actual qty': '2950' });
  await page.goto('/manufacturing/?tab=orders');
  await rowAction(rowOf(page, 'Bread'), 'Edit');
  await topDialog(page).getByLabel('Actual qty').fill('295');
  await topDialog(page).getByLabel('Reason').fill('One nought too many');
  await save(page);
  await rowOf(page, 'Bread').click();
  await rowAction(topDialog(page), 'Issue forgotten materials');
  // The form is found by its own id and waited for by itself below, since save would insist that
  // the order's dialog is gone as well.
  form = page.locator('#flowOverlay');
  await form.getByLabel('Item #1').fill('Flour');
  await form.getByLabel('Qty #1').fill('10');
  await press(form, 'Save');
  await expect(form).toHaveCount(0);
  // The late 10 kg add 29,500 to the 265,500 already issued: 295,000 over the corrected 295 loaves
  // is 1,000 each. Both corrections have to reach the closed batch, as the first alone would give
  // 900.
  expect(stockBalances(company.context)).toContainEqual(
    expect.objectContaining({ itemName: 'Bread', quantityOnHand: 295, averageUnitCost: 1000 }),
  );
});

test('a recipe follows the order, rows and a pasted list are saved together, and a corrected currency asks for its rate', async ({
  page,
  company,
}) => {
  for (const [name, flour] of Object.entries({ Bread: 0.5, Cake: 0.2 })) {
    await record(company, 'menu-item', { name, items: [{ name: 'Flour', qty: flour, unit: 'kg' }] });
    await record(company, 'production-order', { Product: name, 'Planned qty': '10' });
  }
  await page.goto('/manufacturing/?tab=materials&action=material-issue');
  let form = topDialog(page);
  await choose(form.getByLabel('Production order'), 'MO-0001');
  await press(form, 'Fill from the recipe');
  await expect(form.getByLabel('Qty #1')).toHaveValue('5');
  // The recipe is not filled in again by hand: changing the order must replace 0.5 × 10 = 5 with
  // 0.2 × 10 = 2.
  await choose(form.getByLabel('Production order'), 'MO-0002');
  await expect(form.getByLabel('Qty #1')).toHaveValue('2');
  await save(page);

  form = await openForm(page, 'Receive Materials');
  await form.getByLabel('Total cost').fill('20');
  await form.getByLabel('Item #1').fill('Salt');
  // Salt sits in a row and Yeast in the pasted list. Both have to be saved, sharing the total cost
  // of 20 as 10 each.
  await press(form, 'Paste a list');
  await form.getByRole('textbox', { name: 'Materials' }).fill('Yeast');
  await save(page);
  await expect(rowOf(page, 'Yeast')).toContainText('TZS 10');
  await rowAction(rowOf(page, 'Salt'), 'Edit');
  form = topDialog(page);
  await form.getByLabel('Currency').fill('USD');
  await choose(form.getByLabel('Payment method'), 'Mobile money');
  await form.getByLabel('Reason').fill('Paid in dollars');
  await press(form, 'Save');
  await expect(form).toContainText('Enter a valid exchange rate for USD.');
  await form.getByLabel('Exchange rate').fill('2500');
  await save(page);
  await expect(rowOf(page, 'Salt')).toContainText('USD 10.00');
  // Both materials belong to one paid document of 20, so correcting the currency on the Salt row
  // changes the whole document. A separate document for the correction would make the array too
  // long.
  expect(documents.list(company.context, { status: 'paid' })).toMatchObject([
    { totalAmount: 20, exchangeRate: 2500, paymentMethod: 'mobile_money' },
  ]);

  await page.goto('/manufacturing/?tab=orders');
  await rowOf(page, 'Bread').click();
  await rowAction(topDialog(page), 'Scrap / rework');
  form = topDialog(page);
  await choose(form.getByLabel('Production order'), 'MO-0002');
  // The form was opened from the Bread order, so the product has to follow the newly chosen order.
  // The exact match keeps "Production order" from matching as well.
  await expect(form.getByLabel('Product', { exact: true })).toHaveValue('Cake');
});

test("a clerk's correction waits for the owner", async ({ page, company, signInAs }) => {
  await record(company, 'expense-record', { 'Expense type': 'Gas', Amount: '10000' });
  await signInAs(company.addMember({ roles: ['sales_ops'] }));
  await page.goto('/manufacturing/?tab=expenses');
  await rowAction(rowOf(page, 'Gas'), 'Edit');
  await topDialog(page).getByLabel('Amount').fill('12000');
  await press(topDialog(page), 'Save');
  // A correction without a reason is refused in the open dialog, so the amount typed before is
  // still there for the second attempt.
  await expect(topDialog(page)).toContainText('Give a reason.');
  await topDialog(page).getByLabel('Reason').fill('The receipt says 12,000');
  await save(page);
  await expect(toastOf(page)).toContainText('Sent for approval.');
  await expect(rowOf(page, 'Gas')).toContainText('Change pending');

  await signInAs(company);
  await page.goto('/manufacturing/?tab=amendments');
  await press(page, 'Approve');
  // The first Approve opens a dialog, and this one confirms inside it.
  await save(page, 'Approve');
  await page.goto('/manufacturing/?tab=report:daily-pnl');
  await expect(page.getByRole('group', { name: 'Net' })).toContainText('-TZS 12,000');
  // The approved amount replaces the old one in the same expense document; a second document would
  // fail the length check.
  expect(documents.list(company.context)).toMatchObject([{ documentType: 'expense', totalAmount: 12_000 }]);
});

test('a repriced drink sells at its new price, and a refused line stays in the cart', async ({ page, company }) => {
  for (const [name, price] of Object.entries({ Soda: '1500', Juice: '3000', Water: '500' })) {
    await record(company, 'drink-item', { name, 'Bei (TZS)': price });
  }
  await page.goto('/manufacturing/?mode=restaurant&tab=drinks');
  const card = page.getByRole('article', { name: 'Soda' });
  await press(card, 'Edit');
  await topDialog(page).getByLabel('Price').fill('2000');
  await save(page);
  await expect(card).toContainText('TZS 2,000');

  // Refuses just the request that mentions Juice, which works because the cart sends its lines as
  // separate requests. Requests without a body have null post data and go through.
  await page.route('**/api/manufacturing/actions', (route) =>
    route.request().postData()?.includes('Juice') ? route.fulfill({ status: 409, json: {} }) : route.continue(),
  );
  const form = await openForm(page, 'Counter sale');
  for (const name of ['Soda', 'Juice', 'Water']) await form.locator('.counter-item', { hasText: name }).click();
  // A line with an empty quantity is left out of the sale, which is why the message counts two
  // lines and not three.
  await form.getByLabel('Quantity: Water').fill('');
  await press(form, 'Charge');
  await expect(form).toContainText('1 of 2 lines sold.');
  // The sold Soda has left the cart, so the remaining total is the one Juice at 3,000.
  await expect(form.locator('#mfSaleTotal')).toHaveText('TZS 3,000');
  await page.unrouteAll();
  await save(page, 'Charge');
  // One record per drink shows that the second Charge did not sell Soda again. Its unit price is
  // the edited 2,000, not the original 1,500.
  expect(
    liveActions(company.context, 'sale-record').map(({ details }) => [details.Bidhaa, details['Unit price']]),
  ).toEqual([
    ['Soda', 2000],
    ['Juice', 3000],
  ]);
});

test('a tot leaves the bottle, market food is no stock, and a sale that TRA knows warns before it is cancelled', async ({
  page,
  company,
  signInAs,
}) => {
  companies.update(company.context, company.context.tenantId, { vrn: '40-031245-K' });
  await signInAs(company);
  const gin = { name: 'Gin', itemType: 'goods', unitOfMeasure: 'bottle', quantity: 12 };
  await company.api.post('/api/inventory/items', gin);
  // Tomatoes have no inventory item, so they are bought without becoming stock and must be absent
  // from both the balances and the stock report.
  await record(company, 'stock-receive', { 'Total cost': '90000', items: [{ name: 'Tomatoes', qty: 30 }] });
  await page.goto('/manufacturing/?mode=restaurant&tab=drinks&action=drink-item');
  let form = topDialog(page);
  await form.getByLabel('Name').fill('Gin tot');
  await form.getByLabel('Price').fill('4000');
  await choose(form.getByLabel('Item #1'), 'Gin');
  await form.getByLabel('Qty #1').fill('0.04');
  await expect(form).toContainText('Each sale takes this out of the stock, unless it is made in batches.');
  // Gin is stocked by the bottle, so the recipe quantity must be given in that unit; ml is not
  // converted.
  await form.getByLabel('Unit #1').fill('ml');
  await expect(form).toContainText('Enter it in bottle.');
  await form.getByLabel('Unit #1').fill('bottle');
  await save(page);

  form = await openForm(page, 'Counter sale');
  await form.getByRole('button', { name: 'Gin tot' }).click();
  await form.getByLabel('Quantity: Gin tot').fill('100');
  await save(page, 'Charge');
  // 100 tots × 0.04 bottle = 4 bottles, leaving 12 - 4 = 8.
  expect(stockBalances(company.context)).toMatchObject([{ itemName: 'Gin', quantityOnHand: 8 }]);
  await page.goto('/manufacturing/?mode=restaurant');
  await expect(page.getByRole('group', { name: 'Sales today' })).toContainText('400,000');
  await page.goto('/manufacturing/?mode=restaurant&tab=report:stock-status');
  await expect(rowOf(page, 'Gin')).toContainText('8');
  await expect(rowOf(page, 'Tomatoes')).toHaveCount(0);

  const [invoice] = documents.list(company.context, { documentType: 'invoice' });
  // Gives the invoice a fiscal receipt number directly in the store, which is what makes the
  // warnings below appear.
  documents.update(company.context, invoice?.invoiceId ?? '', { fiscalReceiptNumber: 'TRA-1' });
  await page.goto('/manufacturing/?mode=restaurant&tab=actions');
  for (const action of ['Edit', 'Cancel']) {
    // The drink itself is also named Gin tot, so the filter narrows the match to the sale. Backing
    // out of the Edit warning must leave that row in place for the second pass.
    await rowAction(rowOf(page, 'Gin tot').filter({ hasText: 'sale' }), action);
    await expect(topDialog(page)).toContainText(`TRA has a receipt of TSh 400,000 for ${invoice?.referenceNumber}.`);
    await press(topDialog(page), 'Cancel');
  }
});

test('a sale whose reply is lost is booked once, whatever is changed before the next try', async ({
  page,
  company,
}) => {
  await record(company, 'drink-item', { name: 'Soda', 'Bei (TZS)': '1500' });
  await page.goto('/manufacturing/?action=sale-record');
  // fetch lets the server book the sale, then abort throws the reply away. The page sees a failed
  // request although the record exists.
  await page.route('**/api/manufacturing/actions', async (route) => {
    await route.fetch();
    await route.abort();
  });
  const form = topDialog(page);
  await form.locator('.counter-item').click();
  await press(form, 'Charge');
  await expect(form).toContainText('Not confirmed');
  // The quantity of an unconfirmed line is locked, so the retry repeats the same sale instead of
  // sending a different one.
  await expect(form.getByLabel('Quantity: Soda')).toBeDisabled();
  await page.unrouteAll();
  // Adds one more Soda after the failure. It has to become a line of its own, since raising the
  // locked line to 2 would alter a sale that may already be booked.
  await form.locator('.counter-item').click();
  await form.getByLabel('Customer').fill('Asha');
  await save(page, 'Charge');
  // Two records in total: the first sale kept as it was sent, without a customer, and the new one
  // for the customer entered later. A retry booked twice would give three.
  expect(liveActions(company.context, 'sale-record')).toMatchObject([
    { details: { Quantity: 1, Customer: '' } },
    { details: { Quantity: 1, Customer: 'Asha' } },
  ]);
});

test("a new location joins another device's, and stamps a foreign expense that needs its rate", async ({
  page,
  company,
}) => {
  const blob = '/api/tenants/blob/mfg-locations';
  // With no rates on offer, the form cannot fill one in for EUR, so the refusal below can be
  // reached.
  await page.route('**/exchange-rates/current*', (route) => route.fulfill({ json: { rates: {} } }));
  await page.goto('/manufacturing/?tab=expenses&action=switch-location');
  await press(topDialog(page), 'New location');
  await topDialog(page).getByLabel('Name').fill(' Bakery ');
  // Stands for another device saving its location while this form is already open. Writing back
  // the list as it was when the form opened would lose Store.
  await company.api.put(blob, {
    data: { locations: [{ id: 'loc-1', name: 'Store', kind: 'warehouse', createdAt: 1 }] },
  });
  await press(topDialog(page), 'Save');
  // Polls because the page's save finishes in its own time. Both locations must be there, and the
  // spaces typed around Bakery are trimmed.
  await expect
    .poll(() => company.api.get(blob))
    .toMatchObject({ data: { locations: [{ name: 'Store' }, { name: 'Bakery' }] } });
  await page.keyboard.press('Escape');

  const form = await openForm(page, 'Expense');
  await form.getByLabel('Expense type').fill('Spares');
  await form.getByLabel('Amount').fill('20');
  await choose(form.getByLabel('Currency'), 'EUR');
  await press(form, 'Save');
  await expect(form).toContainText('Enter a valid exchange rate for EUR.');
  await form.getByLabel('Rate (1 EUR = ? TZS)').fill('3000');
  await save(page);
  await expect(rowOf(page, 'Spares')).toContainText('EUR 20.00');
  // The location just created has become the current one, so the expense is stamped with it
  // without being asked.
  expect(liveActions(company.context, 'expense-record')).toMatchObject([
    { details: { locationName: 'Bakery', 'Exchange rate': 3000 } },
  ]);

  await rowAction(rowOf(page, 'Spares'), 'Edit');
  await choose(topDialog(page).getByLabel('Location'), 'Store');
  await topDialog(page).getByLabel('Reason').fill('Bought for the store');
  await save(page);
  // The id, name and kind of the location have to change together, or the record would describe
  // two places at once.
  expect(liveActions(company.context, 'expense-record')).toMatchObject([
    { details: { locationId: 'loc-1', locationName: 'Store', locationKind: 'warehouse' } },
  ]);
});

test("a customer's page keeps currencies apart, and tells an expired session", async ({ page }) => {
  // The first invoice has no currency code and is shown in TSh. The two balances must stand side
  // by side, since adding them to 50,020 would mix currencies.
  const invoices = [
    { invoiceId: 'a', invoiceNumber: 'INV-1', status: 'issued', balanceAmount: 50_000 },
    { invoiceId: 'b', invoiceNumber: 'INV-2', status: 'issued', balanceAmount: 20, currencyCode: 'USD' },
  ];
  // The expired session is answered with a normal 200 status and an error in the body, so the page
  // has to read the body to notice it.
  await page.route('**/api/portals/customer/invoices*', (route) =>
    route.fulfill({ json: route.request().url().endsWith('=live') ? { invoices } : { error: 'session_expired' } }),
  );
  await page.goto('/manufacturing/portal/?sessionId=live');
  await expect(page.locator('#kpiBal')).toContainText('TSh 50,000USD 20.00');
  await page.goto('/manufacturing/portal/?sessionId=old');
  await expect(page.locator('#listHost')).toContainText('Could not load documents right now.');
});

test('a cashier at the counter sells and asks for a new price, which the owner approves', async ({
  page,
  company,
  signInAs,
}) => {
  await record(company, 'menu-item', { name: 'Chips', 'Bei (TZS)': '3000' });
  await signInAs(company.addMember({ roles: ['cashier'], moduleAccess: ['manufacturing'] }));
  await page.goto('/manufacturing/?tab=food-menu&action=sale-record');
  const form = topDialog(page);
  await form.getByRole('button', { name: 'Chips' }).click();
  await save(page, 'Charge');
  expect(documents.list(company.context)).toMatchObject([{ totalAmount: 3000, status: 'paid' }]);
  const sidebar = page.getByRole('navigation').first();
  await expect(sidebar).toContainText('Expenses');
  // A cashier may see expenses but neither costing nor reports here. In the crushing mode further
  // down, Reports does appear while Costing stays hidden, even though the address asks for that
  // tab.
  await expect(sidebar).not.toContainText(/Costing|Reports/);

  const chips = page.getByRole('article', { name: 'Chips' });
  await rowAction(chips, 'Edit');
  // form is a locator that is resolved again at each use, so it now points to the edit dialog and
  // no longer to the finished sale.
  await form.getByLabel('Price').fill('4000');
  await save(page);
  await expect(toastOf(page)).toContainText('approval');
  // Until the owner approves, the card keeps showing the old price.
  await expect(chips).toContainText('3,000');

  await page.goto('/manufacturing/?mode=crushing-minerals&tab=costing');
  await expect(sidebar).toContainText('Reports');
  await expect(sidebar).not.toContainText('Costing');

  await signInAs(company);
  await page.goto('/manufacturing/?tab=amendments');
  await press(page, 'Approve');
  await save(page, 'Approve');
  await page.goto('/manufacturing/?tab=food-menu');
  await expect(chips).toContainText('4,000');
});
