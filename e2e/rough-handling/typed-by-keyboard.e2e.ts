/*
 * Works forms with bare key presses, as a fast typist or a scanner would, and checks what the
 * typed names turn into. Several tests hold back the list that a box looks names up in: a route
 * waits on a promise, the test goes on typing, and resolving the promise lets the reply through.
 * That fixes the order of typing and lookup, which would otherwise depend on speed. Results are
 * read from the boxes on screen and, in several tests, from the API too, which shows what was
 * really stored.
 */
import type { Locator, Page } from '@playwright/test';
import { addCustomer, addItem, openNewInvoice, sheetLine, storedInvoices } from '#e2e/accounting/books.ts';
import { fromMenu, press, rowAction, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addOrder } from '#e2e/procurement/procurement-page.ts';
import { paidOutLoan } from '#server/microfinance/testing/paid-out-loan.ts';

/**
 * An entry that is exactly Tab, Enter or Backspace is pressed as that key, and anything else is
 * typed letter by letter, so those three words cannot be typed as text. The keys go to whatever
 * has the focus, so a caller must focus the first box itself, and a Tab decides where the next
 * entry lands.
 */
async function typeKeys(page: Page, keys: readonly string[]) {
  for (const key of keys)
    await (/^(Tab|Enter|Backspace)$/.test(key) ? page.keyboard.press(key) : page.keyboard.type(key));
}

/** Takes the last letter of a name away, and types it again. */
async function slipIn(box: Locator) {
  // The name is read from the box, so the caller need not know it: "Flour" becomes "Flou", then
  // "Flour" again. The Tab matters as much as the letters, because leaving the box is what makes
  // the form take the name.
  const name = await box.inputValue();
  await box.press('End');
  await typeKeys(box.page(), ['Backspace', name.slice(-1), 'Tab']);
}

test('names typed in full are the customer and the item, also while the list is on its way', async ({
  page,
  company,
}) => {
  const { itemId } = await addItem(company, { taxRate: 0.18, standardCost: 12_000, quantity: 50 });
  const { customerId } = await addCustomer(company);
  // Requests for the item list wait on this promise. Once it is resolved, later ones pass straight
  // through, so the route can stay in place.
  const late = Promise.withResolvers<void>();
  await page.route('**/api/inventory/items?*', (route) => late.promise.then(() => route.fallback()));
  const editor = await openNewInvoice(page);
  await expect(editor.getByRole('combobox', { name: 'Customer' })).toBeFocused();
  // The name is typed in small letters and still has to find Juma Builders, as the stored
  // customerId shows below.
  await typeKeys(page, ['juma builders', 'Tab']);
  const line = sheetLine(editor, 0);
  await line.item.focus();
  await typeKeys(page, ['cement', 'Tab']);
  // Quantity and rate are filled before the item is known, so the late reply has a chance to
  // overwrite them.
  await line.quantity.fill('2');
  await line.rate.fill('20000');
  late.resolve();
  await expect(line.item).toHaveValue('Cement');
  // The item must fill in its own name without replacing the rate typed meanwhile.
  await expect(line.rate).toHaveValue('20000');
  await press(editor, 'Save Invoice');

  // 2 × 20,000 is 40,000, and the item's tax of 18% adds 7,200. The total thus shows that the tax
  // rate came from the item while the rate came from the keyboard.
  await expect(rowOf(page, 'Juma Builders')).toContainText('TSh 47,200');
  expect(await storedInvoices(company)).toMatchObject([{ customerId, lines: [{ productId: itemId }] }]);
  // The 2 sold leave 48 of the 50 in stock, which happens only if the line is tied to the item and
  // is not mere text.
  expect(await company.api.get(`/api/inventory/items/${itemId}`)).toMatchObject({ quantityOnHand: 48 });
});

test('a new person’s name chooses nobody whose name merely begins so', async ({ page, company }) => {
  // "Asha Juma" is the beginning of "Asha Jumanne" but stops inside the surname, so a match on the
  // first letters alone would pick the wrong person.
  await addCustomer(company, 'Asha Jumanne');
  await company.api.post('/api/hotel/guests', { firstName: 'Asha', lastName: 'Jumanne', phone: '0754100200' });
  const editor = await openNewInvoice(page);
  const customer = editor.getByRole('combobox', { name: 'Customer' });
  await expect(customer).toBeFocused();
  await typeKeys(page, ['Asha Juma', 'Tab']);
  await press(editor, 'Create “Asha Juma”');
  await expect(topDialog(page).getByLabel('Display Name')).toHaveValue('Asha Juma');

  await page.goto('/hotel/?tab=stays&action=new-reservation');
  const guest = topDialog(page).getByRole('combobox', { name: 'Guest' });
  await guest.fill('Asha Juma');
  await guest.press('Tab');
  await expect(topDialog(page)).toContainText('Not chosen yet.');
  // A whole first name that fits one guest is enough to choose her, in small letters too. Only the
  // half surname above was refused.
  await guest.fill('asha');
  await guest.press('Tab');
  await expect(guest).toHaveValue('Asha Jumanne');

  await page.goto('/accounting/?tab=sales-receipts&action=openNewSalesReceiptModal');
  // Here a name that matches nobody fully is kept as typed, and the form says so.
  await topDialog(page).getByRole('combobox', { name: 'Customer' }).fill('ash');
  await expect(page.getByText('“ash” will be used')).toBeVisible();
});

test('a name is not lost when its box is opened again while a save still looks it up', async ({ page, company }) => {
  await company.api.post('/api/tarvolt360/vehicles', { plateNumber: 'T 100 AAA' });
  const late = Promise.withResolvers<void>();
  await page.route('**/api/tarvolt360/vehicles*', (route) => late.promise.then(() => route.fallback()));
  await page.goto('/tarvolt360/?mode=fleet&tab=trips&action=new-trip');
  const trip = page.getByRole('dialog');
  const vehicle = trip.getByRole('combobox', { name: 'Vehicle' });
  await trip.getByLabel('Customer').fill('Mwananchi Builders');
  // This plate is not the stored one, so the lookup, once it gets its reply, finds no vehicle for
  // it.
  await vehicle.fill('T 777 XYZ');
  await vehicle.press('Tab');
  await press(trip, 'Save');
  // The save is still waiting for the list when the box is opened again. This is the moment at
  // which the typed plate could be dropped and the trip saved without a vehicle.
  await vehicle.click();
  late.resolve();
  // Save becomes usable again when the waiting attempt has ended, so the checks below do not run
  // ahead of it.
  await expect(trip.getByRole('button', { name: 'Save' })).toBeEnabled();
  await vehicle.press('Tab');
  await expect(trip).toContainText('Choose from the list, or press Create.');
  // An empty list proves that the attempt ended without storing a trip that lacks its vehicle.
  expect(await company.api.get('/api/tarvolt360/trips')).toMatchObject({ trips: [] });
});

test('a save that still looks up a name sends no figure that is being typed meanwhile', async ({ page, company }) => {
  const late = Promise.withResolvers<void>();
  await page.route('**/api/tarvolt360/crm/customers*', (route) => late.promise.then(() => route.fallback()));
  await page.goto('/tarvolt360/?mode=fleet&tab=trips&action=new-trip');
  const trip = page.getByRole('dialog');
  await trip.getByLabel('Customer').fill('Mwananchi Builders');
  await trip.getByLabel('Destination').fill('Tanga');
  await press(trip, 'Save');
  // This stands for an allowance caught halfway: 50 on the way to 50000. The first save is already
  // waiting when it is typed.
  await trip.getByLabel('Driver allowance').fill('50');
  late.resolve();
  await expect(trip.getByRole('button', { name: 'Save' })).toBeEnabled();
  await trip.getByLabel('Driver allowance').fill('50000');
  await press(trip, 'Save');
  await expect(trip).toBeHidden();
  // The array must match in length as well, so a first save that had gone through with 50 would
  // fail here, either as a second trip or as the wrong amount.
  expect(await company.api.get('/api/tarvolt360/trips')).toMatchObject({ trips: [{ driverAllowanceAmount: 50_000 }] });
});

test('what was typed while an item was still looked up stays, and the item fills in the rest', async ({
  page,
  company,
}) => {
  await company.api.post('/api/tra-vfd/profiles', {
    provider: 'totalvfd',
    tin: '123-456-789',
    credentials: { serial: '1', apiKey: 'key' },
  });
  // The price of 8,500 differs from the one typed below, and the zero tax shows later as "No VAT",
  // so it can be told which values came from the item.
  await addItem(company, { name: 'Flour', sellingPrice: 8500, taxRate: 0 });
  const late = Promise.withResolvers<void>();
  await page.route('**/api/inventory/items?*', (route) => late.promise.then(() => route.fallback()));
  await page.goto('/tra-vfd/?action=openIssueReceiptModal');
  const receipt = page.getByRole('dialog', { name: 'Issue Receipt' });
  await receipt.getByLabel('Description').focus();
  // Tab leads from the description to the quantity and on to the price, so this fills all three
  // while the list is held back.
  await typeKeys(page, ['Flour', 'Tab', '3', 'Tab', '18500']);
  late.resolve();
  await expect(receipt.getByLabel('VAT', { exact: true })).toHaveText('No VAT');
  await expect(receipt.getByLabel('Price before VAT')).toHaveValue('18500');
  // 3 × 18,500 is 55,500. Had the item's own price won, the total would be 25,500.
  await expect(receipt.locator('dl')).toContainText(/TotalTSh 55,500/);

  await page.goto('/tra-vfd/?action=openIssueReceiptModal');
  await receipt.getByLabel('Description').focus();
  await typeKeys(page, ['Flour', 'Tab', '3', 'Tab']);
  // The list is no longer held back, so the price left untouched is filled in from the item. The
  // next steps change it and then choose the same item again, which must not bring 8,500 back.
  await expect(receipt.getByLabel('Price before VAT')).toHaveValue('8,500');
  await receipt.getByLabel('Price before VAT').fill('7000');
  await slipIn(receipt.getByLabel('Description'));
  await expect(receipt.getByLabel('VAT', { exact: true })).toHaveText('No VAT');
  await expect(receipt.getByLabel('Price before VAT')).toHaveValue('7,000');
});

test('a save that still looks up a name can be given up', async ({ page, company }) => {
  const { loanNumber } = paidOutLoan(company.context);
  const late = Promise.withResolvers<void>();
  await page.goto('/microfinance/?tab=payments&action=recordPayment');
  const payment = page.getByRole('dialog', { name: 'Record payment' });
  await payment.getByLabel('Loan').waitFor();
  // The route is set only once the Loan box is there, so the dialog opens normally and just the
  // later lookup is held.
  await page.route('**/api/mf/loans?*', (route) => late.promise.then(() => route.fallback()));
  await payment.getByLabel('Loan').focus();
  await typeKeys(page, [loanNumber, 'Tab', '50000']);
  await press(payment, 'Record payment');
  // Cancel is pressed while the save waits. It asks before dropping what was typed, and "Keep
  // editing" returns to the form, but the waiting save is given up all the same.
  await press(payment, 'Cancel');
  await page.getByRole('button', { name: 'Keep editing' }).click();
  late.resolve();
  // The borrower's name shows that the lookup did finish, so the empty list of payments below is
  // not merely a matter of checking too early.
  await expect(payment).toContainText('Asha Mrisho');
  await expect(payment.getByRole('button', { name: 'Record payment' })).toBeEnabled();
  expect(await company.api.get('/api/mf/payments')).toEqual({ payments: [] });
});

test('a scanner fills a basket, one line for each code', async ({ page, company }) => {
  await addItem(company, { name: 'Soap', barcode: '6001234567890' });
  await addItem(company, { name: 'Nyama ya ng’ombe', barcode: '6009876543210' });
  const editor = await openNewInvoice(page);
  await sheetLine(editor, 0).item.focus();
  // A code ended by Tab or Enter takes the writer on to the next line's item box, so the second
  // code needs no focus of its own. The third entry is a name without its apostrophe, which must
  // still find the item and gets a line of its own though that item is already in the basket.
  await typeKeys(page, ['6001234567890', 'Tab', '6009876543210', 'Enter', 'ngombe', 'Enter']);
  for (const [place, name] of ['Soap', 'Nyama ya ng’ombe', 'Nyama ya ng’ombe'].entries()) {
    await expect(sheetLine(editor, place).item).toHaveValue(name);
    await expect(sheetLine(editor, place).quantity).toHaveValue('1');
  }
  // After a name, unlike after a code, the focus goes to the quantity, where a person would type
  // next.
  await expect(sheetLine(editor, 2).quantity).toBeFocused();

  const late = Promise.withResolvers<void>();
  await page.route('**/api/inventory/items?*', (route) => late.promise.then(() => route.fallback()));
  await openNewInvoice(page);
  await sheetLine(editor, 0).item.focus();
  // All three codes are entered before the list has arrived. They must be kept apart and in order,
  // and Soap, scanned twice, must fill two lines.
  await typeKeys(page, ['6001234567890', 'Enter', '6009876543210', 'Enter', '6001234567890', 'Enter']);
  late.resolve();
  for (const [place, name] of ['Soap', 'Nyama ya ng’ombe', 'Soap'].entries())
    await expect(sheetLine(editor, place).item).toHaveValue(name);
});

test('Enter after half a word, or after one row of a delivery, saves nothing', async ({ page, company }) => {
  await addItem(company, { category: 'Clothing' });
  await page.goto('/inventory/?tab=products');
  await press(page.getByRole('main'), 'Add Item');
  const item = page.getByRole('dialog');
  await item.getByLabel('Name').fill('Shirt');
  await item.getByLabel('Category').click();
  await typeKeys(page, ['Clo', 'Enter']);
  await expect(page.getByRole('listbox')).toBeHidden();
  // "Clo" only begins a category, so Enter closes the list without completing it, and the dialog
  // stays open. The full word below is taken in its stored spelling.
  await expect(item.getByLabel('Category')).toHaveValue('Clo');
  await item.getByLabel('Category').fill('');
  await typeKeys(page, ['clothing', 'Enter']);
  await expect(item.getByLabel('Category')).toHaveValue('Clothing');

  const lines = ['Pipe', 'Tap'].map((description) => ({ description, quantity: 20, unitCost: 10 }));
  const order = await addOrder(company, { lines });
  await company.api.post(`${order.path}/approve`);
  await page.goto('/procurement/');
  await fromMenu(rowOf(page, 'Wazo'), 'Receive');
  const sheet = page.getByRole('dialog', { name: 'Receive goods' });
  await sheet.getByLabel('Receive now: Pipe').fill('18');
  await typeKeys(page, ['Enter']);
  // Enter acts as a step to the next row. After the last row it reaches the button but does not
  // press it, so a half-counted delivery is not recorded.
  await expect(sheet.getByLabel('Receive now: Tap')).toBeFocused();
  await typeKeys(page, ['Enter']);
  await expect(sheet.getByRole('button', { name: 'Record receipt' })).toBeFocused();
});

test('a slip in a chosen name that is corrected changes nothing beside it', async ({ page, company }) => {
  await addItem(company, { name: 'Flour', sellingPrice: 8500, taxRate: 0.18 });
  await addCustomer(company);
  const editor = await openNewInvoice(page);
  const line = sheetLine(editor, 0);
  await expect(editor.getByRole('combobox', { name: 'Customer' })).toBeFocused();
  await typeKeys(page, ['Juma Builders', 'Tab']);
  await line.item.focus();
  await typeKeys(page, ['Flour', 'Tab']);
  await expect(line.rate).toHaveValue('8,500');
  // The agreed price replaces the item's 8,500. Choosing the item afresh would put that back, and
  // for a moment during the slip the box holds "Flou", which is no item at all.
  await line.rate.fill('7000');
  await editor.getByLabel('Description').fill('For the wedding');
  await slipIn(line.item);
  await expect(line.rate).toHaveValue('7,000');
  await press(editor, 'Save Invoice');
  // One Flour at 7,000 with 18% tax comes to 8,260. At the item's own price it would be 10,030.
  await expect(rowOf(page, 'Juma Builders')).toContainText('TSh 8,260');
  // The item's name and the typed description are stored together, parted by a line break, and the
  // slip has neither doubled nor dropped either.
  expect(await storedInvoices(company)).toMatchObject([{ lines: [{ description: 'Flour\nFor the wedding' }] }]);

  // On a stored line nothing was typed since, and its price is the agreed one.
  await rowAction(rowOf(page, 'Juma Builders'), 'Edit');
  const stored = sheetLine(topDialog(page), 0);
  await slipIn(stored.item);
  await expect(stored.rate).toHaveValue('7,000');
});
