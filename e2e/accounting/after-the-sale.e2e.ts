/*
 * Drives the accounting screens in a browser through what follows a sale: credit notes, advances,
 * receipts, packing slips, delivery notes and refunds. The tests set up their records through the
 * helpers of books.ts, work the dialogs as a user would, and compare the result on screen, in the
 * stored documents or in the ledger. Stored documents, stock and ledger balances are read once and
 * not retried, so those reads come after a wait for something visible, such as a closed editor.
 * Ledger comparisons list each account with a balance, so one stray posting fails them.
 */
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { agree, fromMenu, rowAction } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { seriousAccessibilityFindings } from '#e2e/harness/screen-problems.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { holdings } from '#server/stock/stock-records.ts';
import {
  addCustomer,
  addDocument,
  addItem,
  INVOICES,
  ledgerBalances,
  sheetLine,
  storedDocuments,
  storedInvoices,
  typeTaxedLine,
} from './books.ts';

test('a credit note reduces its invoice, is unchanged by a second save, and is undone by deleting it', async ({
  page,
  company,
}) => {
  // Ten bags at 10,000 make 100,000, and 18% tax brings the invoice to 118,000. The line break in
  // the description has to survive the editor too, because the stored credit note is compared with
  // this same line.
  const lines = [{ description: 'Cement\n50 kg bags', quantity: 10, unitPrice: 10_000, taxRate: 0.18 }];
  await addCustomer(company);
  const invoice = await addDocument(company, { lines });
  await page.goto('/accounting/?tab=credit-notes&action=openNewCreditNoteModal');
  const editor = page.getByRole('dialog', { name: /Credit Note/ });
  await choose(editor.getByRole('combobox', { name: 'Credited Invoice' }), invoice.referenceNumber);
  // Only the quantity is typed, as choosing the invoice has already filled in the description,
  // price and tax. Two bags are 20,000 plus 3,600 tax, which gives the TSh 23,600 looked for in
  // the row below.
  await sheetLine(editor, 0).quantity.fill('2');
  await editor.getByRole('button', { name: 'Save Credit Note' }).click();

  await page.getByPlaceholder('Search credit notes…').fill(invoice.referenceNumber);
  const row = page.getByRole('row', { name: /Juma Builders.*TSh 23,600/ });
  await rowAction(row, 'Edit');
  // Waiting for the chosen invoice to appear makes sure the editor has loaded the saved note
  // before it is saved again with nothing changed.
  await expect(editor.getByRole('combobox', { name: 'Credited Invoice' })).toHaveValue(/Juma Builders/);
  await editor.getByRole('button', { name: 'Update Credit Note' }).click();
  await expect(editor).toBeHidden();
  // A matched array must have the same length, so this also fails if the second save left two
  // credit notes.
  expect(await storedDocuments(company, 'credit_note')).toMatchObject([{ lines: [{ ...lines[0], quantity: 2 }] }]);
  expect(await storedInvoices(company)).toMatchObject([{ outstandingAmount: 94_400 }]);
  // The note takes 23,600 off 118,000, so 1200 keeps 94,400, equal to the outstanding amount. In
  // 2100 the tax drops from 18,000 to 14,400, and 4000 goes from 100,000 to 80,000. Had the second
  // save booked the note again, 1200 would hold 70,800.
  expect(ledgerBalances(company)).toEqual({ 1200: 94_400, 2100: -14_400, 4000: -80_000 });

  await fromMenu(row, 'Delete');
  await agree(page);
  await expect(page.getByText('Credit note deleted.')).toBeVisible();
  // Deleting the note gives its 23,600 back to the invoice: 94,400 + 23,600 = 118,000.
  expect(await storedInvoices(company)).toMatchObject([{ outstandingAmount: 118_000 }]);
});

test('of a refused claim, a lowered price and a return only the return moves stock, and its money goes back', async ({
  page,
  company,
}) => {
  const { customerId } = await addCustomer(company);
  const { itemId: productId } = await addItem(company, { quantity: 20, standardCost: 5000 });
  // Five at 10,000 without tax make a sale of 50,000 and leave 15 of the 20 in stock. With 30,000
  // paid below, 20,000 is still owed, and the first two credit notes use up exactly that.
  const lines = [{ description: 'Cement', productId, quantity: 5, unitPrice: 10_000, taxRate: 0 }];
  const sold = await addDocument(company, { customerId, lines });
  await company.api.post(`${INVOICES}/${sold.invoiceId}/pay`, { paidAmount: 30_000 });
  const service = await addItem(company, { name: 'Delivery', itemType: 'service' });
  const delivered = await addDocument(company, {
    lines: [{ description: 'Delivery', productId: service.itemId, quantity: 1, unitPrice: 5000, taxRate: 0 }],
  });
  // A function and not a value, so that each call reads the stock as it stands at that moment.
  const held = () => holdings.list(company.context).map(({ quantity }) => quantity);
  const editor = page.getByRole('dialog', { name: /Credit Note/ });
  const isReturn = editor.getByLabel('Put the goods back into stock');
  // Fills the first line, saves, and waits for the editor to close. Without that wait a following
  // held() could read the stock before the note is booked. The button's name is a parameter
  // because an existing note is saved with another button than a new one.
  async function credit(fill: (line: ReturnType<typeof sheetLine>) => Promise<void>, save = 'Save Credit Note') {
    await fill(sheetLine(editor, 0));
    await editor.getByRole('button', { name: save }).click();
    await expect(editor).toBeHidden();
  }
  // Starts a note on the goods invoice and checks that the return box is ticked by default, then
  // leaves the changes and the save to credit(). The box has to be checked before `fill` runs,
  // since `fill` may untick it.
  async function creditNew(fill: (line: ReturnType<typeof sheetLine>) => Promise<void>) {
    await page.getByRole('button', { name: 'New Credit Note' }).click();
    await choose(editor.getByRole('combobox', { name: 'Credited Invoice' }), sold.referenceNumber);
    await expect(isReturn).toBeChecked();
    await credit(fill);
  }

  await page.goto('/accounting/?tab=credit-notes');
  // The refused claim: one unit is credited at 10,000, but with the box unticked it does not come
  // back. The debt falls from 20,000 to 10,000 and the stock stays at 15.
  await creditNew(async ({ quantity }) => {
    await quantity.fill('1');
    await isReturn.uncheck();
  });
  // The lowered price: typing another rate unticks the return box by itself. The note comes to
  // 10,000, which fits the four units not yet credited at 2,500 each, and it clears the rest of
  // the debt.
  await creditNew(async ({ rate }) => {
    await rate.fill('2500');
    await expect(isReturn).not.toBeChecked();
  });
  expect(held()).toEqual([15]);
  // Both notes were used up by what the customer still owed, so neither has money left to give
  // back.
  await expect(page.getByRole('row', { name: /Settled/ })).toHaveCount(2);
  // The customer still has five, at 6,000 each.
  await creditNew(({ quantity }) => quantity.fill('1'));
  // The 50,000 less two notes of 10,000 leaves 30,000 over five units, hence 6,000 for the one
  // returned. Nothing is owed on the invoice any more, so the whole 6,000 is due to the customer,
  // and the stock goes from 15 to 16.
  expect(held()).toEqual([16]);
  await expect(page.getByText('TSh 6,000 is left to give back.')).toBeVisible();
  await page.getByRole('button', { name: 'Refund', exact: true }).click();
  const refund = page.getByRole('dialog', { name: 'Refund' });
  await choose(refund.getByLabel('Paid From'), 'Cash on Hand');
  await refund.getByRole('button', { name: 'Refund' }).click();
  await expect(page.getByRole('row', { name: /Settled/ })).toHaveCount(3);

  // The first one was a return after all.
  await rowAction(page.getByRole('row', { name: /CN-\d+-00001/ }), 'Edit');
  // Ticking the box on a saved note must move its one unit into stock now, from 16 to 17, without
  // touching what the other notes did.
  await credit(() => isReturn.check(), 'Update Credit Note');
  expect(held()).toEqual([17]);

  await page.getByRole('button', { name: 'New Credit Note' }).click();
  await choose(editor.getByRole('combobox', { name: 'Credited Invoice' }), delivered.referenceNumber);
  // The line has to be there before the box is looked for. A check for something hidden passes at
  // once on an editor that has not loaded yet. A service has no goods to put back, so the box is
  // not offered.
  await expect(sheetLine(editor, 0).item).toHaveValue('Delivery');
  await expect(isReturn).toBeHidden();
});

test('a credit note that is moved to the right invoice moves to its branch', async ({ page, company }) => {
  const { branchId } = addBranch(company.context, { name: 'Dodoma' });
  await addCustomer(company);
  // The two invoices differ in their branch only: the first is made without naming one, the second
  // belongs to Dodoma. The note starts out on the first.
  const [wrong, right] = [await addDocument(company), await addDocument(company, { branchId })];
  await addDocument(company, { documentType: 'credit_note', linkedDocumentId: wrong.invoiceId });
  await page.goto('/accounting/?tab=credit-notes');
  await rowAction(page.getByRole('row', { name: /Juma Builders/ }), 'Edit');
  const editor = page.getByRole('dialog', { name: /Credit Note/ });
  await choose(editor.getByRole('combobox', { name: 'Credited Invoice' }), right.referenceNumber);
  await editor.getByRole('button', { name: 'Update Credit Note' }).click();
  await expect(editor).toBeHidden();
  // Nobody picks a branch in the editor, so the stored branch can only have come from the newly
  // chosen invoice.
  expect(await storedDocuments(company, 'credit_note')).toMatchObject([{ branchId }]);
});

test('an advance is a liability until it is converted', async ({ page, company }) => {
  await addCustomer(company);
  await page.goto('/accounting/?tab=paid-advances&action=openNewAdvanceModal');
  const dialog = page.getByRole('dialog', { name: 'Record Advance' });
  await choose(dialog.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await dialog.getByLabel('Amount').fill('500000');
  await choose(dialog.getByLabel('Deposit To'), 'Bank Account');
  await dialog.getByRole('button', { name: 'Save Advance' }).click();

  const row = page.getByRole('row', { name: /Juma Builders/ });
  // The amounts are read in order: nothing applied yet, then the full 500,000 still held.
  await expect(row).toContainText(/TSh 0\s*TSh 500,000\s*Held/);
  await expect(page.getByRole('group', { name: 'Held for customers' })).toContainText('TSh 500,000');
  // The money is in the bank account, but against it stands a debt to the customer and no income
  // in 4000.
  expect(ledgerBalances(company)).toEqual({ 1100: 500_000, [ACCOUNT.customerDeposits]: -500_000 });

  await rowAction(row, 'Convert to invoice');
  await agree(page);
  await expect(row).toContainText(/TSh 500,000\s*TSh 0\s*Applied\s*View$/);
  // Conversion moves the 500,000 from customer deposits to 4000 and leaves the bank alone. The
  // deposits account is now at zero, and ledgerBalances drops such accounts, so it must be missing
  // here.
  expect(ledgerBalances(company)).toEqual({ 1100: 500_000, 4000: -500_000 });
});

test('a sale paid on the spot is a receipt, can be packed, and is unpaid once its payment is deleted', async ({
  page,
  company,
}) => {
  // An unpaid invoice for Juma Builders, which must turn up neither among the receipts nor as a
  // choice for the packing slip.
  await addDocument(company);
  await page.goto('/accounting/?tab=sales-receipts&action=openNewSalesReceiptModal');
  const editor = page.getByRole('dialog', { name: 'New Sales Receipt' });
  // Two at 25,000 are 50,000, and 18% tax makes the 59,000 expected in the row.
  await typeTaxedLine(editor, 'Paint', 2, 25_000);
  await choose(editor.getByLabel('Deposit To'), 'Bank Account');
  await editor.getByRole('button', { name: 'Save Receipt' }).click();
  // A locator is looked up anew at each use, so this one also finds the customer's row on the
  // packing slip and payment tabs further down.
  const row = page.getByRole('row', { name: /Walk-in Customer/ });
  await expect(row).toContainText(/TSh 59,000\s*Bank Account/);
  await expect(page.getByRole('row', { name: /Juma Builders/ })).toHaveCount(0);

  await page.goto('/accounting/?tab=packing-slips&action=openNewPackingSlipModal');
  const slip = page.getByRole('dialog', { name: 'New Packing Slip' });
  await slip.getByRole('combobox', { name: 'Paid Invoice' }).fill('Juma');
  await expect(page.getByText('No paid invoices found')).toBeVisible();
  await choose(slip.getByRole('combobox', { name: 'Paid Invoice' }), 'Walk-in');
  // Typed key by key, the decimal comma must come through: the weight is stored as the text '2,5'.
  // The packages, in contrast, are cut to a whole number, 3.7 becoming 3.
  await slip.getByLabel('Weight').pressSequentially('2,5');
  await slip.getByLabel('Packages').fill('3.7');
  expect(await seriousAccessibilityFindings(page)).toEqual([]);
  await slip.getByRole('button', { name: 'Save Packing Slip' }).click();
  await expect(row).toBeVisible();
  // The goods and their quantity are taken over from the receipt, but no price is, so the slip's
  // total is 0.
  expect(await storedDocuments(company, 'packing_slip')).toMatchObject([
    { packageCount: 3, totalAmount: 0, lines: [{ description: 'Paint', quantity: 2, weight: '2,5' }] },
  ]);

  await page.goto('/accounting/?tab=payments-received');
  await expect(row).toContainText(/TSh 59,000\s*1100 — Bank Account\s*Complete/);
  await fromMenu(row, 'Delete');
  await agree(page);
  await expect(page.getByText('No payments received yet.')).toBeVisible();
});

test('a quick invoice comes back chosen in the delivery note, and no address that is typed meanwhile is lost', async ({
  page,
  company,
}) => {
  await addCustomer(company, 'Juma Builders', { address: 'Sinza' });
  await page.goto('/accounting/?tab=delivery-notes&action=openNewDeliveryNoteModal');
  const note = page.getByRole('dialog', { name: 'New Delivery Note' });
  await note.getByRole('button', { name: 'Quick Invoice' }).click();
  const invoice = page.getByRole('dialog', { name: 'New Invoice' });
  await choose(invoice.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await typeTaxedLine(invoice, 'Timber', 6, 9000);
  await invoice.getByRole('button', { name: 'Save Invoice' }).click();

  // The ticked line shows that the new invoice has been loaded into the note, which is when its
  // address is filled in as well.
  await expect(note.getByLabel('Include Timber')).toBeChecked();
  const [chosen, address] = [note.getByRole('combobox', { name: 'Invoice' }), note.getByLabel('Delivery Address')];
  await expect(chosen).toHaveValue(/^INV.* — Juma Builders$/);
  await expect(address).toHaveValue('Sinza');
  await address.fill('Mikocheni');
  // Deletes the last letter of the invoice's text and types it again, so the field ends as it
  // began. Leaving it then counts as the same invoice, and the address typed by hand must not be
  // replaced by 'Sinza'.
  for (const key of ['End', 'Backspace', 's', 'Tab']) await chosen.press(key);
  await expect(address).toHaveValue('Mikocheni');
  // Emptying the field really does drop the invoice, and the address goes with it.
  await chosen.fill('');
  await chosen.press('Tab');
  await expect(address).toHaveValue('');

  const late = Promise.withResolvers<void>();
  // Holds back the reply for a single invoice until `late` is resolved. The pattern needs one more
  // path segment after `invoices/`, so the list that the choice is made from still loads.
  await page.route('**/api/accounting/invoices/*', (route) => late.promise.then(() => route.fallback()));
  await address.fill('Mbezi');
  await choose(chosen, 'Juma Builders');
  await address.press('End');
  // Typed while the invoice is still on its way. Once the reply is let through and the line is
  // ticked, the address must be the typed one in full, not the customer's.
  await address.pressSequentially(' Beach');
  late.resolve();
  await expect(note.getByLabel('Include Timber')).toBeChecked();
  await expect(address).toHaveValue('Mbezi Beach');
});

// The company is not used in the body, but a fixture is only set up when a test asks for it.
test('a refused read never shows as an empty list', async ({ page, company: _signedIn }) => {
  // The question mark in the pattern limits the refusal to list requests that carry a query.
  await page.route(/\/api\/accounting\/(invoices|payments|customers)\?/, (route) =>
    route.fulfill({ status: 400, json: { error: 'bad_request' } }),
  );
  for (const tab of ['customers', 'quotes', 'sales-receipts', 'payments-received', 'paid-advances', 'credit-notes']) {
    await page.goto(`/accounting/?tab=${tab}`);
    // The retry button must show first, since a check that a text is absent would pass on a page
    // still loading. The texts ruled out next are the wording of an empty list, the raw error code
    // and a zero total.
    await expect(page.getByRole('button', { name: /Retry|Try again/ })).toBeVisible();
    await expect(page.locator(`#tab-${tab}`)).not.toContainText(/yet|bad_request|TSh 0/);
  }
});

test('what a credit note leaves pays another invoice, and the rest is given back', async ({ page, company }) => {
  const { customerId } = await addCustomer(company);
  // Builds a taxed one-line sale for the same customer: 100,000 comes to 118,000 and 50,000 to
  // 59,000.
  const priced = (unitPrice: number) => ({
    customerId,
    lines: [{ description: 'Cement', quantity: 1, unitPrice, taxRate: 0.18 }],
  });
  const sold = await addDocument(company, priced(100_000));
  await company.api.post(`${INVOICES}/${sold.invoiceId}/pay`, { paidAmount: 118_000 });
  // The invoice is already paid in full, so crediting all of it leaves the whole 118,000 held for
  // the customer.
  await addDocument(company, { ...priced(100_000), documentType: 'credit_note', linkedDocumentId: sold.invoiceId });
  const next = await addDocument(company, priced(50_000));

  await page.goto('/accounting/?tab=invoices');
  await rowAction(page.getByRole('row', { name: next.referenceNumber }), 'Pay');
  const payment = page.getByRole('dialog', { name: 'Record Payment' });
  await expect(payment).toContainText('TSh 118,000 is held for this customer');
  await payment.getByRole('button', { name: 'Use it' }).click();
  await payment.getByRole('button', { name: 'Record Payment' }).click();
  await expect(page.getByText('Payment recorded successfully.')).toBeVisible();

  await page.goto('/accounting/?tab=paid-advances');
  const row = page.getByRole('row', { name: /Juma Builders/ });
  // Of the 118,000 held, 59,000 went to the second invoice and 59,000 remains. That remainder is
  // what Refund pays out.
  await expect(row).toContainText(/TSh 118,000\s*TSh 59,000\s*TSh 59,000\s*Partly applied/);
  await rowAction(row, 'Refund');
  const refund = page.getByRole('dialog', { name: 'Refund' });
  await choose(refund.getByLabel('Paid From'), 'Cash on Hand');
  expect(await seriousAccessibilityFindings(page)).toEqual([]);
  await refund.getByRole('button', { name: 'Refund' }).click();
  await expect(row).toContainText(/TSh 0\s*Applied/);
  // 118,000 came in and 59,000 went back, so 1000 keeps 59,000. The first sale and its credit note
  // cancel out, which leaves the second sale alone: 9,000 tax in 2100 and 50,000 in 4000.
  expect(ledgerBalances(company)).toEqual({ 1000: 59_000, 2100: -9000, 4000: -50_000 });
  // Money given back to a customer must not be listed as an expense.
  await page.goto('/accounting/?tab=expenses');
  await expect(page.getByText('No expenses yet.')).toBeVisible();
});

test("a cashier's Accounting opens on sales receipts, without the books", async ({ page, company, signInAs }) => {
  await signInAs(company.addMember({ roles: ['cashier'], moduleAccess: ['accounting', 'pos', 'payments'] }));
  await page.goto('/accounting/');
  await expect(page.getByRole('heading', { name: 'Sales Receipts' })).toBeVisible();
  // Asking for the journals by address gives a cashier the sales receipts again, not just a
  // missing tab.
  await page.goto('/accounting/?tab=journals');
  await expect(page.getByRole('heading', { name: 'Sales Receipts' })).toBeVisible();
});
