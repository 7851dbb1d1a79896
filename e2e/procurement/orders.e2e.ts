/*
 * Drives the purchase order list in a browser and judges the outcome by rows, toasts, printed
 * pages and what the API has stored. Orders are seeded through addOrder before the page opens, so
 * the first list already holds them. A colleague is played by company.api: a change sent after the
 * list has loaded leaves the page with an outdated copy. Rows are found by the text they show,
 * such as a status or an order number, so a test keeps just one row in the status it looks for.
 */
import { openedBy } from '#e2e/documents/showcase.ts';
import { agree, fromMenu, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addOrder, addSupplier, ORDERS } from './procurement-page.ts';

/**
 * 10 × 10 is 100, plus 7.5% tax makes 107.50, which at addOrder's rate of 2,850 is TSh 306,375.
 * The line break and the fractional percentage are there because a form could easily lose either.
 */
const TAXED = { lines: [{ description: 'Pipe\nClass B', quantity: 10, unitCost: 10, taxRate: 0.075 }] };

test('an order keeps its currency, rate and odd tax when reopened and cloned', async ({ page, company }) => {
  const { purchaseOrderNumber } = await addOrder(company, TAXED);
  await page.goto('/procurement/');
  await fromMenu(rowOf(page, purchaseOrderNumber), 'Edit');
  await expect(topDialog(page).locator('#po_grandTotal')).toHaveText('USD 107.50 (≈ TSh 306,375)');
  // Saved without touching a field, so anything the form drops or rounds while loading the order
  // would end up in the stored copy compared below.
  await press(topDialog(page), 'Save Purchase Order');
  await expect(toastOf(page)).toHaveText('Purchase order updated.');
  await fromMenu(rowOf(page, purchaseOrderNumber), 'Clone');
  await agree(page);
  // Waiting for two rows makes sure the clone is stored before the API is read.
  await expect(rowOf(page, 'USD 107.50')).toHaveCount(2);

  // Array lengths must agree in toMatchObject, so listing the object twice also proves that there
  // are exactly two orders.
  const kept = { exchangeRate: 2850, lines: [{ description: 'Pipe\nClass B', taxRate: 0.075 }] };
  expect(await company.api.get(ORDERS)).toMatchObject({ purchaseOrders: [kept, kept] });
});

test('a draft is edited and approved as a colleague left it, and no longer once they approved it', async ({
  page,
  company,
}) => {
  const order = await addOrder(company, { notes: 'Gate 1' });
  await page.goto('/procurement/');
  // The list must have been read before the colleague's change. Otherwise the page could load the
  // new version and the approval would meet no conflict.
  await expect(rowOf(page, 'Draft')).toBeVisible();
  // Sends the whole order with new notes and lines. The total goes from 100 to 3 × 100 = 300,
  // which shows in the row which version the page holds.
  await company.api.put(order.path, {
    ...order,
    notes: 'Gate 2',
    lines: [{ description: 'Survey', quantity: 3, unitCost: 100 }],
  });
  await rowAction(rowOf(page, 'Draft'), 'Approve');
  await expect(toastOf(page)).toContainText('Somebody else has changed this meanwhile.');
  // The refused approval also brings the row up to date. Waiting for 300 here means that Edit
  // starts from the colleague's version.
  await expect(rowOf(page, 'Draft')).toContainText('USD 300.00');
  await fromMenu(rowOf(page, 'Draft'), 'Edit');
  await expect(topDialog(page).getByLabel('Notes')).toHaveValue('Gate 2');
  await expect(topDialog(page).locator('#po_grandTotal')).toContainText('USD 300.00');
  await press(topDialog(page), 'Cancel');

  // Approved behind the page's back: the row still reads Draft and still offers Edit, so the
  // refusal has to come after the click.
  await company.api.post(`${order.path}/approve`);
  await fromMenu(rowOf(page, 'Draft'), 'Edit');
  await expect(toastOf(page)).toHaveText('Only draft purchase orders can be edited');
});

test('whoever edits a draft can approve it at once, while the list is still being read', async ({ page, company }) => {
  const { path } = await addOrder(company);
  await page.goto('/procurement/');
  await fromMenu(rowOf(page, 'Draft'), 'Edit');
  // The handler never answers, so a list requested from here on stays pending. It is set up after
  // the row was found, since the first load would hang as well.
  await page.route('**/api/procurement/purchase-orders?*', () => {});
  await topDialog(page).getByLabel('Notes').fill('Gate 2');
  await press(topDialog(page), 'Save Purchase Order');
  // With the list pending, Approve has to work from what the save left on the page. An outdated
  // copy would be refused as in the test above.
  await rowAction(rowOf(page, 'Draft'), 'Approve');
  // The toast of the save may still be showing, hence the last one.
  await expect(toastOf(page).last()).toHaveText('PO approved');
  expect(await company.api.get(path)).toMatchObject({ status: 'approved', notes: 'Gate 2' });
});

test('the order prints its exact tax, and the goods received note what came', async ({ page, company }) => {
  const { path, lines } = await addOrder(company, TAXED);
  await company.api.post(`${path}/approve`);
  // Receives 6 of the 10 ordered, so the note can be told apart from the order by its quantity.
  await company.api.post(`${path}/receive`, { lines: [{ ...lines[0], quantityReceived: 6 }] });
  await page.goto('/procurement/');

  // Listening starts before the click and is awaited later; a request sent in between would
  // otherwise be missed.
  const asked = page.waitForRequest('**/document-media/generate*');
  const order = await openedBy(page, () => fromMenu(rowOf(page, 'Wazo'), 'Print'));
  await expect(order.getByText('TIN: 111-222-333')).toBeVisible();
  // The stored fraction 0.075 is sent for printing as 7.5, with a text that keeps the decimal.
  expect((await asked).postDataJSON()).toMatchObject({
    documentData: { lines: [{ taxRate: 7.5, taxRateText: '7.5%' }] },
  });

  const note = await openedBy(page, () => fromMenu(rowOf(page, 'Wazo'), 'Print GRN'));
  // nth counts from zero, so this is the third cell: the 6 received, not the 10 ordered.
  await expect(note.getByRole('row', { name: /Pipe/ }).getByRole('cell').nth(2)).toHaveText('6');
});

test('sending takes the order as a colleague left it, says whether the e-mail left, and signs it with the company', async ({
  page,
  company,
}) => {
  const order = await addOrder(company);
  await page.goto('/procurement/');
  await expect(rowOf(page, 'Draft')).toBeVisible();
  await company.api.put(order.path, { ...order, lines: [{ description: 'Survey', quantity: 2, unitCost: 40 }] });
  // Just the first send fails. The route is spent after that, and the second attempt below reaches
  // the server.
  await page.route('**/api/messaging/send*', (route) => route.abort(), { times: 1 });
  await fromMenu(rowOf(page, 'Draft'), 'Send to supplier');
  await agree(page);
  await expect(toastOf(page)).toHaveText('PO marked as sent, but not e-mailed: Network error');

  // The failed e-mail did not undo the status, so the row is now found under Sent, and an order in
  // that state can be sent again.
  await fromMenu(rowOf(page, 'Sent'), 'Send to supplier');
  await agree(page);
  await expect(toastOf(page)).toHaveText('PO sent to supplier');
  // The colleague's 2 × 40 gives the 80.00. The dot matches no line break, so a single line may
  // stand between total and signature, and the final $ leaves no room for text after the company
  // name.
  expect(company.context.outbox.messages().at(-1)?.text).toMatch(
    /Total Amount: USD 80.00\n\n.*\n\nRegards,\nAmani Traders Ltd$/,
  );
});

test('an order is cancelled, trashed, restored and deleted for ever', async ({ page, company }) => {
  const [first, second] = [await addOrder(company), await addOrder(company)];
  // With the second order trashed in advance, one Draft row remains for the steps below.
  await company.api.delete(second.path);
  await page.goto('/procurement/');
  await fromMenu(rowOf(page, 'Draft'), 'Cancel order');
  await agree(page);
  await fromMenu(rowOf(page, 'Cancelled'), 'Move to Trash');
  await agree(page);
  await expect(toastOf(page)).toHaveText('Moved to Trash');

  await page.goto('/procurement/?tab=trash');
  await expect(rowOf(page, first.purchaseOrderNumber)).toContainText('Amina Hassan');
  await press(rowOf(page, first.purchaseOrderNumber), 'Restore');
  await fromMenu(rowOf(page, second.purchaseOrderNumber), 'Delete forever');
  await agree(page);
  await expect(page.getByText('Trash is empty.')).toBeVisible();
  // The restored order comes back as a draft although it was cancelled before it was trashed. The
  // single entry also shows that the other one is gone.
  expect(await company.api.get(ORDERS)).toMatchObject({ purchaseOrders: [{ status: 'draft' }] });
});

test('a buyer has no Trash, and a refused list is not an empty one', async ({ page, company, signInAs }) => {
  await signInAs(company.addMember({ roles: ['procurement'] }));
  await page.route('**/api/procurement/receipts*', (route) =>
    route.fulfill({ status: 403, json: { message: 'Not for you.' } }),
  );
  await page.goto('/procurement/?tab=grn');
  await expect(page.getByRole('alert')).toContainText('Failed to load receipts');
  // A count of zero holds on a page that has not rendered yet, so the alert has to be awaited
  // before these two checks mean anything.
  await expect(page.getByText('No goods receipts yet.')).toHaveCount(0);
  await expect(page.getByText('Trash')).toHaveCount(0);
});

test("an emptied supplier's field is cleared", async ({ page, company }) => {
  const { vendorId } = await addSupplier(company);
  await page.goto('/procurement/?tab=vendors');
  await rowAction(page.getByRole('row').last(), 'Edit');
  await topDialog(page).getByLabel('Email').fill('');
  await press(topDialog(page), 'Save Changes');
  await expect(toastOf(page)).toHaveText('Supplier updated');
  // The e-mail is stored as an empty string, and the untouched tax number survives the same save.
  expect(await company.api.get(`/api/accounting/vendors/${vendorId}`)).toMatchObject({ email: '', tin: '111-222-333' });
});
