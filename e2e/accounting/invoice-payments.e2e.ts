/*
 * Tests how payments are recorded, deleted, restored and undone, in the dialog opened from a row
 * as well as in the one opened by an address. Most tests compare ledger balances by account
 * number: debits are positive, credits negative, and an account at zero is left out, so a full set
 * adds up to zero. The ledger is read once and without retry, so a change on the page is awaited
 * before it. Routes are held back with a promise where the order of two answers matters, and
 * replaced where the server has to refuse.
 */
import type { Route } from '@playwright/test';
import { agree, fromMenu, press, rowAction, rowOf } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addCustomer, addDocument, INVOICE_LIST, INVOICES, ledgerBalances } from './books.ts';

test('an invoice is paid in two parts, and its payments go to the Trash and back', async ({ page, company }) => {
  const lines = [
    { description: 'Cement', quantity: 10, unitPrice: 16_650, taxRate: 0.18 },
    { description: 'Delivery', quantity: 1, unitPrice: 25_000, taxRate: 0 },
  ];
  await addDocument(company, { lines });
  // What the sale itself posts: 166,500 for cement and 25,000 for delivery make 191,500, and 18%
  // on the cement is 29,970. Payments must leave both untouched, so this is spread into each
  // expected ledger.
  const sale = { 2100: -29_970, 4000: -191_500 };
  await page.goto(INVOICE_LIST);
  const row = page.getByRole('row', { name: /Juma Builders/ });
  const dialog = page.getByRole('dialog', { name: 'Record Payment' });
  const record = dialog.getByRole('button', { name: 'Record Payment' });

  await row.getByRole('button', { name: 'Pay' }).click();
  await dialog.getByLabel('Amount').fill('300000');
  await record.click();
  // Both faults are shown by one attempt: the amount is above 191,500 + 29,970 = 221,470, and no
  // account has been chosen.
  await expect(dialog).toContainText(/Only TSh 221,470 is left to pay\..*Choose the account the money went into\./);
  await dialog.getByLabel('Amount').fill('2,5');
  await record.click();
  // A comma can separate thousands or decimals, so 2,5 is refused with a hint instead of being
  // read as 25 or 2.5.
  await expect(dialog).toContainText('with a point before decimals: 2.5');
  await dialog.getByLabel('Amount').fill('100000');
  await choose(dialog.getByLabel('Deposit To'), 'Bank Account');
  await dialog.getByLabel('The customer withheld tax').check();
  await dialog.getByLabel('Withholding tax').fill('5000');
  // A typed amount is left alone when tax is withheld. Only an amount that the dialog filled in
  // itself is lowered, as the expense test below shows with 90,000.
  await expect(dialog.getByLabel('Amount')).toHaveValue('100,000');
  await dialog.getByLabel('The customer withheld tax').uncheck();
  await expect(dialog.locator('#payPreview')).toContainText(/Partially Paid.*Remaining\s*TSh 121,470/);
  await record.click();
  await expect(row).toContainText(/TSh 100,000\s*TSh 121,470\s*Part paid/);
  // The withholding was switched off again, so its 5,000 leaves no trace: 100,000 is in the bank,
  // and 221,470 − 100,000 = 121,470 is still owed.
  expect(ledgerBalances(company)).toEqual({ ...sale, 1100: 100_000, 1200: 121_470 });

  await row.getByRole('button', { name: 'Pay' }).click();
  // Nothing is typed for the second part. The dialog offers the remaining 121,470, and the ledger
  // below shows that it also kept the bank account of the first part.
  await expect(dialog.locator('#payPreview')).toContainText('Fully Paid');
  await record.click();
  await expect(row).toContainText(/TSh 0\s*Paid/);
  expect(ledgerBalances(company)).toEqual({ ...sale, 1100: 221_470 });

  await fromMenu(row, 'Delete payments');
  await agree(page);
  await expect(row).toContainText(/TSh 221,470\s*Sent/);
  // Deleting the payments moves the whole 221,470 back from the bank to what is owed, and the
  // status returns to Sent.
  expect(ledgerBalances(company)).toEqual({ ...sale, 1200: 221_470 });

  await page.goto('/accounting/?tab=trash');
  // A single Restore brings back both parts, as the full 221,470 in the bank shows at the end.
  await page.getByRole('table', { name: 'Deleted payments' }).getByRole('button', { name: 'Restore' }).click();
  await expect(page.getByText('No deleted payments.')).toBeVisible();
  await page.goto(INVOICE_LIST);
  await expect(row).toContainText(/TSh 0\s*Paid/);
  expect(ledgerBalances(company)).toEqual({ ...sale, 1100: 221_470 });
});

test('of two payments that were asked for on a slow connection only the last one opens', async ({ page, company }) => {
  const first = await addDocument(company);
  await addDocument(company, { customerName: 'Asha Stores' });
  // Holds the answer for the first invoice until the second dialog is open, which is the order
  // that a slow connection could bring.
  const held = Promise.withResolvers<void>();
  await page.route(`**${INVOICES}/${first.invoiceId}*`, (route) => held.promise.then(() => route.continue()));
  await page.goto(INVOICE_LIST);
  // Waiting for this request makes sure that the first payment was really asked for before the
  // second one is. The wait is set up before the click, so that the request can't be missed.
  const asked = page.waitForRequest((request) => request.url().includes(first.invoiceId));
  await press(rowOf(page, 'Juma Builders'), 'Pay');
  await asked;
  await press(rowOf(page, 'Asha Stores'), 'Pay');
  const dialog = page.getByRole('dialog', { name: 'Record Payment' });
  await expect(dialog).toContainText('Asha Stores');
  // Also set up before the answer is let go. Without waiting for it, the checks below could pass
  // simply because the late answer had not come yet.
  const late = page.waitForResponse((reply) => reply.url().includes(first.invoiceId));
  held.resolve();
  await late;
  // Filling in a field shows that the open dialog can still be used after the late answer, and the
  // count that no second one was put on top.
  await dialog.getByLabel('Reference').fill('MP-10');
  await expect(dialog).toHaveCount(1);
});

test('a transfer that somebody has entered already is asked about', async ({ page, company }) => {
  const { invoiceId } = await addDocument(company);
  await company.api.post(`${INVOICES}/${invoiceId}/pay`, { paidAmount: 40_000, paymentReference: 'MP-9' });
  await page.goto(INVOICE_LIST);
  await page
    .getByRole('row', { name: /Juma Builders/ })
    .getByRole('button', { name: 'Pay' })
    .click();
  const dialog = page.getByRole('dialog', { name: 'Record Payment' });
  await dialog.getByLabel('Amount').fill('40000');
  await choose(dialog.getByLabel('Deposit To'), 'Bank Account');
  // The same amount and the same reference in small letters, so the match must not depend on
  // letter case.
  await dialog.getByLabel('Reference').fill('mp-9');
  await dialog.getByRole('button', { name: 'Record Payment' }).click();
  // The question may come as an alertdialog or as a dialog with this name, and either is accepted.
  const question = page.getByRole('alertdialog').or(page.getByRole('dialog', { name: 'Please confirm' }));
  await expect(question).toContainText('already has a payment MP-9');
  await question.getByRole('button', { name: 'Cancel' }).click();
  // Cancel records nothing and leaves the payment open, so that only the reference has to be
  // corrected.
  await expect(dialog).toBeVisible();

  await dialog.getByLabel('Reference').fill('MP-10');
  await dialog.getByRole('button', { name: 'Record Payment' }).click();
  // The 40,000 from the API and the 40,000 entered here make 80,000 paid. Had the cancelled
  // attempt been recorded as well, it would be 120,000.
  await expect(page.getByRole('row', { name: /Juma Builders/ })).toContainText('TSh 80,000');
});

test('a foreign invoice is received at its own rate, less what was withheld', async ({ page, company }) => {
  const lines = [{ description: 'Survey', quantity: 1, unitPrice: 1000, taxRate: 0 }];
  await addDocument(company, { currencyCode: 'USD', exchangeRate: 2500, lines });
  await page.goto(INVOICE_LIST);
  await page.getByRole('button', { name: 'Pay', exact: true }).click();
  const untouched = page.getByRole('dialog', { name: 'Record Payment' });
  // The dialog offers today's rate of 2,850 and not the 2,500 of the invoice.
  await expect(untouched.getByLabel('Exchange rate')).toHaveValue('2,850');
  await untouched.getByRole('button', { name: 'Cancel' }).click();
  // The rate was filled in by the dialog itself, so it must not count as a change: Cancel closes
  // at once, without a question about unsaved work.
  await expect(page.getByRole('dialog')).toHaveCount(0);

  // INVOICE_LIST already has a query, so the action is joined to it with an ampersand.
  await page.goto(`${INVOICE_LIST}&action=openNewReceiptModal`);
  const dialog = page.getByRole('dialog', { name: 'Payment Received' });
  await choose(dialog.getByRole('combobox', { name: 'Invoice' }), 'Juma Builders');
  await choose(dialog.getByLabel('Deposit To'), 'Bank Account');
  await expect(dialog.getByLabel('Exchange rate')).toHaveValue('2,850');
  await dialog.getByLabel('Exchange rate').fill('2600');
  await dialog.getByLabel('The customer withheld tax').check();
  await dialog.getByLabel('Withholding tax').fill('30');
  await dialog.getByLabel('VAT withheld').fill('18');
  // The amount was not typed, so it follows what is withheld: 1,000 − 30 − 18 = 952.
  await expect(dialog.getByLabel('Amount')).toHaveValue('952');
  // The gain is counted only on the money received: 952 × (2,600 − 2,500) = 95,200.
  await expect(dialog).toContainText(/Exchange rate saving\s*TSh 95,200/);

  await dialog.getByRole('button', { name: 'Record Payment' }).click();
  await expect(page.getByText('Payment recorded successfully.')).toBeVisible();
  // The bank gets 952 × 2,600 = 2,475,200. The 48 withheld stay at the invoice's rate, 48 × 2,500
  // = 120,000. Together that is 2,595,200, which is the invoice of 2,500,000 and the gain of
  // 95,200.
  expect(ledgerBalances(company)).toEqual({ 1100: 2_475_200, 1420: 120_000, 4000: -2_500_000, 4040: -95_200 });
});

test('what an advance filled in goes with it, for another account and for another customer', async ({
  page,
  company,
}) => {
  const { customerId } = await addCustomer(company);
  const usd = { customerId, currencyCode: 'USD' };
  const lines = [{ description: 'Survey', quantity: 1, unitPrice: 1000, taxRate: 0 }];
  // The literal type has to be kept with as const, since an object like this would otherwise widen
  // documentType to string. With no lines to add up, the sum is given as totalAmount.
  const advance = { documentType: 'customer_advance' as const, totalAmount: 400, paymentMethod: 'cash', lines: [] };
  await addDocument(company, { ...usd, ...advance, exchangeRate: 2300 });
  await addDocument(company, { ...usd, exchangeRate: 2500, lines });
  await addDocument(company, { customerName: 'Asha Mushi' });
  await page.goto(`${INVOICE_LIST}&action=openNewReceiptModal`);
  const dialog = page.getByRole('dialog', { name: 'Payment Received' });
  const [amount, reference] = [dialog.getByLabel('Amount'), dialog.getByLabel('Reference')];

  await choose(dialog.getByRole('combobox', { name: 'Invoice' }), 'Juma Builders');
  await dialog.getByRole('button', { name: 'Use it' }).click();
  // The advance covers 400 of the 1,000, so the amount drops to what it holds.
  await expect(amount).toHaveValue('400');
  await choose(dialog.getByLabel('Deposit To'), 'Bank Account');
  await expect(dialog.getByLabel('Exchange rate')).toHaveValue('2,850');
  // Choosing a bank account gives up the advance, so its amount and reference must go too. Leaving
  // the 400 would record a part payment that nobody asked for.
  await expect(amount).toHaveValue('1,000');
  await expect(reference).toHaveValue('');

  await dialog.getByRole('button', { name: 'Use it' }).click();
  await expect(reference).not.toHaveValue('');
  // This time the advance is still in use when the invoice changes. It belongs to Juma Builders,
  // so the amount, the reference and the account that it set must not reach Asha Mushi.
  await choose(dialog.getByRole('combobox', { name: 'Invoice' }), 'Asha Mushi');
  await expect(amount).toHaveValue('100,000');
  await expect(reference).toHaveValue('');
  await expect(dialog.getByLabel('Deposit To')).not.toHaveValue(/Deposit held/);
});

test('tax withheld from the supplier of an expense is owed to the tax authority', async ({ page, company }) => {
  await addDocument(company, { documentType: 'expense', customerName: 'Landlord' });
  await page.goto('/accounting/?tab=expenses');
  const row = page.getByRole('row', { name: /Landlord/ });
  await rowAction(row, 'Pay');
  const dialog = page.getByRole('dialog', { name: 'Record Payment' });
  await dialog.getByLabel('We withhold tax from the supplier').check();
  await dialog.getByLabel('Withholding tax').fill('10000');
  // The supplier gets 100,000 − 10,000 = 90,000. This amount was never typed, so the dialog lowers
  // it by itself.
  await expect(dialog.getByLabel('Amount')).toHaveValue('90,000');
  await choose(dialog.getByLabel('Paid From'), 'Bank Account');
  await dialog.getByRole('button', { name: 'Record Payment' }).click();
  await expect(row).toContainText('Paid');
  // The tax withheld counts towards the expense: 90,000 paid and 10,000 withheld settle it in
  // full.
  await expect(row).not.toContainText('Part paid');
  // 90,000 leaves the bank and 10,000 stays owed in account 2120. Only these two are checked, and
  // toMatchObject lets the other accounts be.
  expect(ledgerBalances(company)).toMatchObject({ 1100: -90_000, 2120: -10_000 });
});

test('an amount that comes with its invoice is typed over, and one that was typed stays', async ({ page, company }) => {
  await addDocument(company);
  await addDocument(company, { customerName: 'Asha Mushi' });
  await page.goto(`${INVOICE_LIST}&action=openNewReceiptModal`);
  const dialog = page.getByRole('dialog', { name: 'Payment Received' });
  const [invoice, amount] = [dialog.getByRole('combobox', { name: 'Invoice' }), dialog.getByLabel('Amount')];
  // Holds the search for invoices, so that Tab reaches the amount before the invoice has been
  // found.
  const found = Promise.withResolvers<void>();
  await page.route('**/invoices?*', async (route) => {
    await found.promise;
    await route.fallback();
  });
  await invoice.fill('Juma');
  await page.keyboard.press('Tab');
  await expect(amount).toBeFocused();
  found.resolve();
  // The amount arrives in a field that already has the focus. It must come in selected, as typing
  // would otherwise add to the 100,000 instead of replacing it.
  await expect(amount).toHaveValue('100,000');
  await page.keyboard.type('40000');
  await expect(amount).toHaveValue('40000');

  // Now the amount is the user's own, so another invoice must not overwrite it. 40,000 of 100,000
  // is paid, which leaves the 60,000 checked below.
  await choose(invoice, 'Asha Mushi');
  await choose(dialog.getByLabel('Deposit To'), 'Bank Account');
  await dialog.getByRole('button', { name: 'Record Payment' }).click();
  await expect(page.getByRole('row', { name: /Asha Mushi/ })).toContainText('TSh 60,000');
});

test('a mirrored hosting invoice is reported paid with its proof', async ({ page, company }) => {
  const { invoiceId } = await addDocument(company, { notes: '[WHMCS-123] Auto-imported from WHMCS' });
  await page.goto(INVOICE_LIST);
  await fromMenu(page.getByRole('row', { name: /Juma Builders/ }), 'Mark paid in WHMCS');
  const send = page.getByRole('button', { name: 'Send paid trigger to WHMCS' });
  await page
    .locator('input[type=file]')
    .setInputFiles({ name: 'slip.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') });
  // Nothing is set up for this company, so the first attempt fails. The dialog has to stay open
  // with its file, since the second click sends without choosing it again.
  await send.click();
  await expect(page.getByRole('alert')).toContainText('WHMCS is not configured');

  await page.route('**/mark-paid*', (route) => route.fulfill({ json: {} }));
  // Waiting and clicking start together, so that the request can't go out before it is listened
  // for.
  const [request] = await Promise.all([page.waitForRequest('**/mark-paid*'), send.click()]);
  // The id 123 comes out of the bracketed mark in the notes, and is sent as text. The date carries
  // a fixed time of noon.
  expect(request.postDataJSON()).toMatchObject({ whmcsInvoiceId: '123', date: expect.stringMatching(/ 12:00:00$/) });
  await expect(page.getByText('Proof attached to invoice.')).toBeVisible();
  expect(await company.api.get(`/api/accounting/attachments?invoiceId=${invoiceId}`)).toMatchObject({
    attachments: [{ fileName: 'slip.pdf' }],
  });
});

test('a paid invoice is not voided with its money: that stays held, or its payment goes first', async ({
  page,
  company,
}) => {
  // Both invoices are paid in full and have a fiscal receipt. Only the first also gets a schedule,
  // so only there does the void have to ask about it.
  for (const customerName of ['Asha Mushi', 'Baraka Said']) {
    const invoice = await addDocument(company, { customerName, fiscalReceiptNumber: 'A1' });
    await company.api.post(`${INVOICES}/${invoice.invoiceId}/pay`, { paidAmount: 100_000 });
    if (customerName === 'Asha Mushi')
      await company.api.post(`${INVOICES}/${invoice.invoiceId}/recurring`, { frequency: 'monthly' });
  }
  await page.goto(INVOICE_LIST);
  const question = page.getByRole('dialog', { name: 'Void invoice' });
  await fromMenu(page.getByRole('row', { name: /Asha Mushi/ }), 'Void');
  await expect(question).toContainText('TRA has a receipt of TSh 100,000');
  await expect(question).toContainText('TSh 100,000 was paid. What became of it?');
  await question.getByRole('button', { name: 'Continue' }).click();
  // Going on without an answer is refused, as the two answers lead to different entries in the
  // ledger.
  await expect(question).toContainText('Choose what became of the money.');
  await question.getByText('We received it').click();
  await question.getByRole('button', { name: 'Continue' }).click();
  await question.getByText('End the schedule').click();
  await question.getByRole('button', { name: 'Continue' }).click();
  await page.getByRole('dialog', { name: 'New Credit Note' }).getByRole('button', { name: 'Save Credit Note' }).click();
  await expect(page.getByText('Its schedule has ended.')).toBeVisible();
  // Before this the ledger had 200,000 in account 1000 and −200,000 in 4000. The credit note takes
  // back 100,000 of the sale and leaves the money where it is, so account 1200 now shows 100,000
  // in the customer's favour.
  expect(ledgerBalances(company)).toEqual({ 1000: 200_000, 1200: -100_000, 4000: -100_000 });

  const voidUnpaid = async () => {
    await fromMenu(page.getByRole('row', { name: /Baraka Said/ }), 'Void');
    await question.getByText('It was never paid').click();
    await question.getByRole('button', { name: 'Continue' }).click();
  };
  // Refuses only PUT and lets other methods through, so the invoice can still be read. It is a
  // constant because unroute below needs the same function to take it away again.
  const refuse = (route: Route) =>
    route.request().method() === 'PUT'
      ? route.fulfill({ status: 409, json: { message: 'Not today.' } })
      : route.fallback();
  // A single star doesn't match a slash, so addresses that go on after the id, like those ending
  // in pay, are not caught.
  await page.route('**/api/accounting/invoices/*', refuse);
  await voidUnpaid();
  await expect(page.getByRole('alert')).toHaveText('Not today.');
  // A refused void must leave the payment in place. Had it been taken out all the same, account
  // 1000 would stand at 100,000 and 1200 would be gone from the list.
  expect(ledgerBalances(company)).toEqual({ 1000: 200_000, 1200: -100_000, 4000: -100_000 });

  await page.unroute('**/api/accounting/invoices/*', refuse);
  await voidUnpaid();
  await expect(page.getByText('Invoice voided.')).toBeVisible();
  // Now both the payment and the sale of Baraka Said are undone: 1000 falls by 100,000 and 4000
  // comes to zero. What remains is the money held for Asha Mushi.
  expect(ledgerBalances(company)).toEqual({ 1000: 100_000, 1200: -100_000 });
});
