/*
 * Drives the invoice editor in a browser and checks both what it shows and what gets stored. A
 * test first seeds its company through the helpers or company.api, then works in the editor as a
 * user would, and several end by reading the books back through storedInvoices. The order matters
 * twice: records have to exist before the editor looks for them, and the stored invoices are read
 * once, so a wait for the editor to close comes first. Where a late or failed answer is the point,
 * a route holds or replaces it. Locators look up their element at each use, so one editor constant
 * serves for several openings.
 */
import { today } from '#contract/calendar-day.ts';
import { openedBy } from '#e2e/documents/showcase.ts';
import { choose } from '#e2e/harness/fields.ts';
import { seriousAccessibilityFindings, sidewaysOverflow } from '#e2e/harness/screen-problems.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { addCustomer, addDocument, addItem, INVOICE_LIST, openNewInvoice, sheetLine, storedInvoices } from './books.ts';

test('an invoice with a discount totals the same in the editor, after a reload and in print', async ({
  page,
  company,
}) => {
  await Promise.all([addCustomer(company), addItem(company)]);
  const editor = await openNewInvoice(page);
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await editor.getByLabel('Issue Date').fill('31/01/2026');
  await choose(editor.getByRole('combobox', { name: 'Terms' }), 'Net 30');
  // Net 30 counts days, not a calendar month: 31 January plus 28 days is 28 February, and two more
  // give 2 March.
  await expect(editor.getByLabel('Due Date')).toHaveValue('02/03/2026');

  const [cement, delivery] = [sheetLine(editor, 0), sheetLine(editor, 1)];
  await choose(cement.item, 'Cement');
  await cement.quantity.fill('10');
  await choose(cement.tax, 'VAT 18%');
  await editor.getByLabel('This document has a discount').check();
  await cement.discount.fill('7.5');
  await editor.getByRole('button', { name: 'Add line' }).click();
  await delivery.item.fill('Delivery');
  await delivery.rate.fill('25000');
  // Cement is 18,000 less 7.5%, so 16,650 each and 166,500 for ten. VAT is taken on that alone,
  // 29,970. The untaxed delivery of 25,000 makes the net 191,500 and the total 221,470. The same
  // pattern is matched again in the detail dialog, in print and in the reopened editor.
  const totals = /TSh 191,500.*TSh 29,970.*TSh 221,470/;
  await expect(editor.locator('.document-totals')).toHaveText(totals);
  expect(await seriousAccessibilityFindings(page)).toEqual([]);

  // A double click sends two clicks at once, and the empty twins below prove that they store one
  // invoice.
  await editor.getByRole('button', { name: 'Save Invoice' }).dblclick();
  await expect(editor).toBeHidden();
  const [invoice, ...twins] = await storedInvoices(company);
  expect(twins).toEqual([]);
  // The stored unitPrice is the price after the discount, 18,000 × 0.925 = 16,650, with the rate
  // kept beside it as a fraction. The empty object asks nothing of the delivery line but that it
  // is there, since toMatchObject compares the length of an array.
  expect(invoice).toMatchObject({
    dueDate: '2026-03-02',
    totalAmount: 221_470,
    lines: [{ unitPrice: 16_650, lineDiscountRate: 0.075 }, {}],
  });

  await page.goto(`/accounting?invoice=${invoice?.invoiceId}`);
  const detail = page.getByRole('dialog', { name: `Invoice ${invoice?.referenceNumber}` });
  await expect(detail.locator('.document-totals')).toHaveText(totals);
  const printed = await openedBy(page, () => detail.getByRole('button', { name: 'Print' }).click());
  await expect(printed.locator('body')).toContainText(totals);

  await detail.getByRole('button', { name: 'Edit' }).click();
  const reopened = page.getByRole('dialog', { name: 'Edit Invoice' });
  // The editor has to get back to the price before the discount. Showing the stored 16,650 here
  // would take the 7.5% off a second time on the next save.
  await expect(sheetLine(reopened, 0).rate).toHaveValue('18,000');
  await expect(sheetLine(reopened, 0).discount).toHaveValue('7.5');
  await expect(reopened.locator('.document-totals')).toHaveText(totals);
  await reopened.getByRole('button', { name: 'Cancel' }).click();
  await expect(reopened).toBeHidden();
});

test('an invoice can be entered by keyboard alone', async ({ page, company }) => {
  await Promise.all([addCustomer(company), addItem(company, { taxRate: 0.18 })]);
  const editor = await openNewInvoice(page);
  const { keyboard } = page;
  // Presses Tab until the target itself has the focus, so the test doesn't depend on how many
  // fields lie between. It has no limit of its own: a target that Tab can't reach runs into the
  // test's timeout.
  async function tabTo(target: ReturnType<typeof page.locator>) {
    while (!(await target.evaluate((element) => element === document.activeElement))) await keyboard.press('Tab');
  }

  await expect(editor.getByRole('combobox', { name: 'Customer' })).toBeFocused();
  await keyboard.type('juma');
  // Enter picks from the list, so it must not be pressed before the search has brought the option.
  await page.getByRole('option', { name: /^Juma Builders/ }).waitFor();
  await keyboard.press('Enter');
  await tabTo(sheetLine(editor, 0).item);
  await keyboard.type('cem');
  await page.getByRole('option', { name: /^Cement/ }).waitFor();
  // The first Enter takes the item, 4 goes into its quantity, and the next two lead past the rate
  // to the item field of a second line.
  for (const key of ['Enter', '4', 'Enter', 'Enter']) await keyboard.press(key);
  await expect(sheetLine(editor, 1).item).toBeFocused();
  // Each line break is typed as Enter: the first leaves the item, the second passes the quantity
  // untouched, and 5000 lands in the rate.
  await keyboard.type('Offloading\n\n5000');
  await tabTo(editor.getByRole('button', { name: 'Save Invoice' }));
  await keyboard.press('Enter');

  // Four bags at 18,000 are 72,000, with 18% tax 84,960. One offloading at 5,000 without tax
  // brings it to 89,960.
  await expect(page.getByRole('row', { name: /Juma Builders/ })).toContainText('TSh 89,960');
});

test('a typed customer takes the place of the walk-in one, and Tab goes on from there', async ({ page, company }) => {
  await addCustomer(company);
  // Types without clicking or clearing first, so it passes only if the field has the focus and the
  // typed text replaces what stood there. The lower-case name must come back in its stored
  // spelling after Tab.
  const typeCustomer = async () => {
    await expect(page.getByRole('dialog').getByRole('combobox', { name: 'Customer' })).toBeFocused();
    await page.keyboard.type('juma builders');
    await page.keyboard.press('Tab');
    await expect(page.getByRole('combobox', { name: 'Customer' })).toHaveValue('Juma Builders');
  };
  await page.goto('/accounting/?action=openNewSalesReceiptModal');
  await typeCustomer();
  await page.goto('/accounting/?action=openNewCreditNoteModal');
  await typeCustomer();
  // Tab both accepts the customer and moves on by one field. Focus that stayed on the customer, or
  // got lost while the match was taken over, would fail here.
  await expect(page.getByRole('combobox', { name: 'Credited Invoice' })).toBeFocused();
});

test('numbers follow the counter, also past one that another tab took', async ({ page, company }) => {
  await addCustomer(company);
  await company.api.patch('/api/tenants/settings', { invoiceNumberPrefix: 'FAC', invoiceNextNumber: 41 });
  // The three zeros are fixed text, so this builds a five-digit number only for counters of two
  // digits: 41 gives 00041. The year is that of today.
  const number = (counter: number) => `FAC-${today().slice(0, 4)}-000${counter}`;
  const editor = await openNewInvoice(page);

  // Saves one invoice and opens the next editor, so it expects an editor to be open when called
  // and leaves one open for the following call.
  async function saveOne(previewed: number, stored: number) {
    await expect(editor.getByLabel('Invoice #')).toHaveValue(number(previewed));
    await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
    await sheetLine(editor, 0).item.fill('Transport');
    await sheetLine(editor, 0).rate.fill('1000');
    // Runs after the preview has been checked, so the new document takes the number that the open
    // editor still shows. With (42, 43) the editor shows 42, the other document gets it, and the
    // save must move on to 43.
    if (stored > previewed) await addDocument(company);
    await editor.getByRole('button', { name: 'Save Invoice' }).click();
    await expect(page.getByText(`Invoice ${number(stored)} saved.`)).toBeVisible();
    await page.getByRole('main').getByRole('button', { name: 'New Invoice' }).click();
  }

  await saveOne(41, 41);
  await saveOne(42, 43);
  // The preview follows the number that was really given, 43, and not the one that was shown
  // before, which would lead to 43 again.
  await expect(editor.getByLabel('Invoice #')).toHaveValue(number(44));
});

test('prices follow the customer and the currency, and survive a failed read of the price book', async ({
  page,
  company,
}) => {
  // The results keep the order of the calls, so wholesaler is Tegeta Hardware. The third one, the
  // default customer, is picked by name later and needs no variable.
  const [{ itemId }, wholesaler] = await Promise.all([
    addItem(company, { taxRate: 0.18 }),
    addCustomer(company, 'Tegeta Hardware'),
    addCustomer(company),
  ]);
  await company.api.put('/api/inventory/catalog-settings', {
    codeMode: 'sku',
    allowDuplicateNames: false,
    wholesalePricing: true,
  });
  // The wholesale price and the customer's place among the wholesalers are set before the editor
  // opens, so both are there when it first asks for prices.
  await company.api.put('/api/inventory/wholesale/prices', { prices: [{ itemId, wholesalePrice: 16_000 }] });
  await company.api.post('/api/inventory/wholesale/customers', wholesaler);
  const editor = await openNewInvoice(page);
  const [customer, total, line] = [
    editor.getByRole('combobox', { name: 'Customer' }),
    editor.locator('#inv_grandTotal'),
    sheetLine(editor, 0),
  ];

  await choose(customer, 'Juma Builders');
  await choose(line.item, 'Cement');
  await line.quantity.fill('10');
  // The ordinary price: 10 × 18,000 = 180,000, with 18% tax 212,400.
  await expect(total).toHaveText('TSh 212,400');
  await choose(customer, 'Tegeta Hardware');
  // Changing the customer reprices the line that is already there: 10 × 16,000 = 160,000, with tax
  // 188,800.
  await expect(total).toHaveText('TSh 188,800');
  await choose(editor.getByRole('combobox', { name: 'Currency' }), 'USD');
  await editor.getByLabel('Exchange rate').fill('2500');
  // The shilling price is divided by the rate: 188,800 / 2,500 = 75.52. The value in shillings
  // stays as it was.
  await expect(total).toHaveText('USD 75.52 (≈ TSh 188,800)');
  await choose(editor.getByRole('combobox', { name: 'Currency' }), 'EUR');
  // A rate typed for dollars must not be carried over to euros. Going back to dollars has to bring
  // 2,500 again, or the total below would not be 75.52.
  await expect(editor.getByLabel('Exchange rate')).not.toHaveValue('2,500');
  await choose(editor.getByRole('combobox', { name: 'Currency' }), 'USD');
  await expect(total).toHaveText('USD 75.52 (≈ TSh 188,800)');
  await editor.getByRole('button', { name: 'Save Invoice' }).click();
  await expect(editor).toBeHidden();

  await page.route('**/wholesale/document-pricing*', (route) => route.fulfill({ status: 500, json: {} }));
  // Puts the page's clock two minutes ahead, so that the prices read earlier are old by the time
  // the editor opens again. The page isn't reloaded, so it can still hold them.
  await page.clock.setFixedTime(Date.now() + 120_000);
  // Listening starts before the click, as the answer could otherwise arrive before anything waits
  // for it.
  const failedRead = page.waitForResponse('**/wholesale/document-pricing*');
  await page.getByRole('main').getByRole('button', { name: 'New Invoice' }).click();
  await failedRead;
  await choose(customer, 'Tegeta Hardware');
  await choose(line.item, 'Cement');
  // The new read ended in status 500, so 16,000 can only come from what was read before. Falling
  // back to the ordinary price would show 18,000.
  await expect(line.rate).toHaveValue('16,000');
});

test('a row that cannot be saved as shown stops the save, and a refused save keeps what was typed', async ({
  page,
  company,
}) => {
  await addCustomer(company);
  const editor = await openNewInvoice(page);
  const save = editor.getByRole('button', { name: 'Save Invoice' });
  const line = sheetLine(editor, 0);
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await line.rate.fill('5000');
  await line.quantity.fill('');
  await save.click();
  // Both faults of the row are named at once, and the focus goes to the first of them, the item.
  await expect(line.row).toContainText(/Name this item\..*Enter a quantity above 0\./);
  await expect(line.item).toBeFocused();

  await line.item.fill('Sand');
  await line.quantity.fill('2');
  // Takes a number that a stored document already has, so this refusal comes from the server and
  // not from the checks on the row.
  await editor.getByLabel('Invoice #').fill((await addDocument(company)).referenceNumber);
  await save.click();
  await expect(editor.getByRole('alert')).toContainText('Another document already has the number');
  await expect(editor.locator('#inv_grandTotal')).toHaveText('TSh 10,000');

  await page.keyboard.press('Escape');
  // Cancel here answers the question about unsaved changes, so the editor stays open with its
  // content.
  await page.getByRole('alertdialog', { name: 'Unsaved Changes' }).getByRole('button', { name: 'Cancel' }).click();
  await expect(line.item).toHaveValue('Sand');
});

test('a linked quotation brings its currency, rate and exact tax, which late defaults leave alone', async ({
  page,
  company,
}) => {
  const { customerId } = await addCustomer(company);
  // The same array makes the quotation and is later compared with the stored invoice, so a change
  // to the text, price or tax on the way would show. 0.075 is not the usual VAT rate, so it has to
  // be carried over as it is.
  const lines = [{ description: 'Survey\nTwo site visits', quantity: 2, unitPrice: 100, taxRate: 0.075 }];
  const quotation = await addDocument(company, {
    documentType: 'estimate',
    customerId,
    currencyCode: 'USD',
    exchangeRate: 2700,
    lines,
  });
  await company.api.patch('/api/tenants/settings', { invoicePaymentTerms: 'Net 15', invoiceDefaultNotes: 'Asante' });
  // Holds back the settings until the test resolves it, so the defaults surely arrive after the
  // user has chosen a quotation and typed a note.
  const settingsHeld = Promise.withResolvers<void>();
  await page.route('**/api/tenants/settings*', (route) => settingsHeld.promise.then(() => route.continue()));

  const editor = await openNewInvoice(page);
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await expect(editor).toContainText('1 quotation available — click to link');
  await choose(editor.getByLabel('Order Reference'), quotation.referenceNumber);
  // Two visits at 100 are 200, with 7.5% tax 215.00. At the quotation's rate of 2,700 that is TSh
  // 580,500.
  await expect(editor.locator('#inv_grandTotal')).toHaveText('USD 215.00 (≈ TSh 580,500)');
  await expect(sheetLine(editor, 0).tax).toHaveText('7.5%');
  await editor.getByLabel('Notes').fill('My own note');
  await editor.getByLabel('Issue Date').fill('01/03/2026');
  settingsHeld.resolve();
  // The late defaults fill only what was left alone: the terms become Net 15, which moves the due
  // date from 1 to 16 March, while the note stays as typed instead of turning into Asante.
  await expect(editor.getByRole('combobox', { name: 'Terms' })).toHaveText('Net 15');
  await expect(editor.getByLabel('Due Date')).toHaveValue('16/03/2026');

  await editor.getByRole('button', { name: 'Save as Draft' }).click();
  await expect(editor).toBeHidden();
  expect(await storedInvoices(company)).toMatchObject([
    { status: 'draft', notes: 'My own note', exchangeRate: 2700, lines },
  ]);
  // A draft already counts: saving it is enough to mark the quotation as invoiced.
  await expect(company.api.get(`/api/accounting/invoices/${quotation.invoiceId}`)).resolves.toMatchObject({
    status: 'invoiced',
  });
});

test('an invoice is edited as it now stands, and keeps nothing of a former customer', async ({ page, company }) => {
  const [{ customerId }] = await Promise.all([addCustomer(company), addCustomer(company, 'Tegeta Hardware')]);
  const former = { customerId, customerEmail: 'juma@example.com', customerTin: '100-200-300' };
  const { invoiceId, referenceNumber } = await addDocument(company, former);
  await addDocument(company, { documentType: 'estimate', customerId });
  await page.goto(INVOICE_LIST);
  const row = page.getByRole('row', { name: new RegExp(referenceNumber) });
  // The list must have loaded before the subject is changed behind its back. Otherwise it could
  // already hold the new subject, and the test would no longer show that Edit reads the invoice
  // afresh.
  await expect(row).toBeVisible();
  await company.api.put(`/api/accounting/invoices/${invoiceId}`, { subject: 'Second delivery' });

  await row.click();
  await page.getByRole('dialog', { name: referenceNumber }).getByRole('button', { name: 'Edit' }).click();
  const editor = page.getByRole('dialog', { name: 'Edit Invoice' });
  const order = editor.getByLabel('Order Reference');
  await expect(editor.getByLabel('Subject')).toHaveValue('Second delivery');
  await choose(order, 'QUO-');
  await expect(order).toHaveValue(/Linked: QUO-/);
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Tegeta Hardware');
  // The quotation belongs to the former customer, so the link goes with them.
  await expect(order).toHaveValue('');
  await editor.getByRole('button', { name: 'Update Invoice' }).click();
  await expect(editor).toBeHidden();
  const [stored] = await storedInvoices(company);
  // The new customer has neither an email nor a TIN here, so both must be stored as empty. Leaving
  // them out of the update would keep those of Juma Builders.
  expect(stored).toMatchObject({ customerName: 'Tegeta Hardware', customerEmail: '', customerTin: '' });
  expect(stored?.convertedFromQuoteId).toBeFalsy();
});

test('an invoice is saved although its quotation was deleted meanwhile', async ({ page, company }) => {
  const { customerId } = await addCustomer(company);
  const quotation = await addDocument(company, { documentType: 'estimate', customerId });
  // Keeps the quotation from reaching the editor until the test has typed a line of its own. Once
  // resolved it stays so, and later requests pass straight through.
  const late = Promise.withResolvers<void>();
  await page.route(`**/api/accounting/invoices/${quotation.invoiceId}*`, (route) =>
    late.promise.then(() => route.fallback()),
  );
  const editor = await openNewInvoice(page);
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await choose(editor.getByLabel('Order Reference'), quotation.referenceNumber);
  // A line that is typed before the quotation has come stands below those of the quotation.
  await sheetLine(editor, 0).item.fill('Delivery');
  await sheetLine(editor, 0).rate.fill('25000');
  late.resolve();
  await expect(sheetLine(editor, 0).item).toHaveValue('Cement');
  await expect(sheetLine(editor, 1).item).toHaveValue('Delivery');
  // Deleted only after its lines have arrived, so the link stands in the editor and what fails is
  // the marking after the save. The invoice itself must still be stored.
  await company.api.delete(`/api/accounting/invoices/${quotation.invoiceId}`);
  await editor.getByRole('button', { name: 'Save Invoice' }).click();
  await expect(page.getByText('was saved, but its quotation could not be marked as invoiced.')).toBeVisible();
  await expect(editor).toBeHidden();
});

test('the editor fits a phone', async ({ page, company }) => {
  await addDocument(company, {
    lines: [
      {
        description: 'Cement\n50 kg bag',
        quantity: 10,
        unitPrice: 16_650,
        listPrice: 18_000,
        lineDiscountRate: 0.075,
        taxRate: 0.18,
      },
    ],
  });
  await page.setViewportSize(PHONE);
  await page.goto(INVOICE_LIST);
  await page.getByText('Juma Builders').click();
  await page.getByRole('button', { name: 'Edit' }).click();
  const editor = page.getByRole('dialog', { name: 'Edit Invoice' });
  await sheetLine(editor, 0).tax.scrollIntoViewIfNeeded();
  // A ratio of 1 asks for the whole field to be on the screen, not just a part of it.
  await expect(sheetLine(editor, 0).tax).toBeInViewport({ ratio: 1 });
  expect(await sidewaysOverflow(page)).toEqual([]);

  // The keyboard is up.
  await page.setViewportSize({ width: 360, height: 380 });
  await expect(editor.locator('.dialog-body').getByText('Send to the customer on save')).toBeAttached();
  // Of the 380 pixels more than 250 must be left for the body, so whatever stands above and below
  // it has to share less than 130. A missing box gives undefined, which fails as well.
  expect((await editor.locator('.dialog-body').boundingBox())?.height).toBeGreaterThan(250);
});

test('free text that has become an item since keeps the price that was agreed', async ({ page, company }) => {
  const lines = [{ description: 'Cement', quantity: 2, unitPrice: 17_000, taxRate: 0 }];
  const { referenceNumber } = await addDocument(company, { lines });
  // Added after the invoice, so that its line was stored as free text without a productId.
  const { itemId: productId } = await addItem(company);
  await page.goto(INVOICE_LIST);
  await page.getByRole('row', { name: new RegExp(referenceNumber) }).click();
  await page.getByRole('dialog', { name: referenceNumber }).getByRole('button', { name: 'Edit' }).click();
  const editor = page.getByRole('dialog', { name: 'Edit Invoice' });
  await choose(sheetLine(editor, 0).item, 'Cement');
  await editor.getByRole('button', { name: 'Update Invoice' }).click();
  await expect(editor).toBeHidden();
  // Choosing the item adds its productId and nothing else: the agreed 17,000 and the zero tax
  // stay, although the item has a price of its own.
  expect(await storedInvoices(company)).toMatchObject([{ lines: [{ ...lines[0], productId }] }]);
});
