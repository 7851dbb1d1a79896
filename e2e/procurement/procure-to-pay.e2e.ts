/*
 * Follows purchases from order to payment in the browser and compares the amounts shown with stock
 * and account balances read directly from the server's own functions. The first test is one chain:
 * each step finds its row or dialog by what the step before left behind, so the steps can't be
 * reordered or run alone. The later tests seed their documents through the API and look at
 * exchange rate costs, withheld tax, and what a member with the procurement role gets to see.
 */
import { today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { addCopies, addDocument } from '#e2e/accounting/books.ts';
import { fromMenu, press, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { stockBalances } from '#server/stock/stock-balances.ts';
import { addOrder, addSupplier } from './procurement-page.ts';

/**
 * The bare start of a PDF is enough for the upload to be accepted in both tests that use it.
 */
const RECEIPT = fileOf('receipt.pdf', '%PDF-1.4', 'application/pdf');

test('cement is ordered, received, invoiced and paid, and the books agree', async ({ page, company }) => {
  await addSupplier(company);
  await company.api.post('/api/inventory/items', {
    name: 'Cement',
    itemType: 'goods',
    standardCost: 20_000,
    taxRate: 0.18,
  });
  // A locator is resolved at each use, so this one constant stands for whichever dialog is on top
  // at that moment.
  const dialog = topDialog(page);

  await test.step('order', async () => {
    await page.goto('/procurement/?action=new-po');
    await choose(dialog.getByRole('combobox', { name: 'Supplier' }), 'Wazo Cement');
    await choose(dialog.getByLabel('Item', { exact: true }), 'Cement');
    await dialog.getByLabel('Qty').fill('10');
    await press(dialog, 'Add line');
    // Typed rather than chosen, because no such item exists. The line is therefore plain text and
    // never reaches the stock checked at the end.
    await dialog.getByLabel('Item', { exact: true }).last().fill('Delivery');
    await dialog.getByLabel('Rate', { exact: true }).last().fill('50000');
    // Cement is 10 × 20,000 = 200,000 plus 18% tax of 36,000. Delivery adds 50,000 without tax,
    // which makes 286,000.
    await expect(dialog.locator('#po_grandTotal')).toHaveText('TSh 286,000');
    await press(dialog, 'Save Purchase Order');
    await press(rowOf(page, 'TSh 286,000'), 'Approve');
  });

  await test.step('receive six', async () => {
    await press(rowOf(page, 'Approved'), 'Receive');
    await dialog.getByLabel('Receive now: Cement').fill('6');
    // Nothing of Delivery is received, yet its 50,000 still appears on the invoice in the next
    // step.
    await dialog.getByLabel('Receive now: Delivery').fill('0');
    await press(dialog, 'Record receipt');
    await expect(rowOf(page, 'Partially received')).toContainText('Unpaid');
  });

  await test.step('invoice what came', async () => {
    await fromMenu(rowOf(page, 'Partially received'), 'Record invoice');
    await dialog.getByLabel('Invoice number').fill('W-17');
    // Seven is within the 10 ordered but above the 6 received, which shows that goods can be
    // invoiced only up to what came.
    await dialog.getByLabel('Qty: Cement').fill('7');
    await press(dialog, 'Record purchase invoice');
    await expect(dialog.getByRole('alert')).toHaveText('More than is open to invoice for Cement');
    await dialog.getByLabel('Qty: Cement').fill('6');
    await press(dialog, 'Add charge');
    await dialog.getByLabel('Amount').fill('10000');
    await choose(dialog.getByLabel('Withholding tax'), '2%');
    // Cement 6 × 20,000 = 120,000 plus 21,600 tax, Delivery 50,000 and the charge of 10,000 make
    // 201,600. The 2% is taken from 120,000 + 50,000 = 170,000, without tax or charge, so 3,400 is
    // withheld and 198,200 is left to pay.
    await expect(dialog.locator('#piTotals dd')).toContainText(['201,600', '− TSh 3,400', '198,200']);
    await press(dialog, 'Record purchase invoice');
    await expect(dialog).toContainText('+TSh 10,000');
  });

  await test.step('pay in two parts', async () => {
    await press(dialog, 'Pay TSh 198,200');
    // One shilling above the 198,200 due, to test the exact limit.
    await dialog.getByLabel('Amount').fill('198201');
    await press(dialog, 'Record Payment');
    await expect(dialog).toContainText('Amount exceeds the outstanding balance');
    await dialog.getByLabel('Amount').fill('100000');
    await dialog.locator('input[type=file]').setInputFiles(RECEIPT);
    // The upload has to finish before the payment is recorded, or the payment could be stored
    // without its receipt.
    await expect(dialog.getByRole('button', { name: 'receipt.pdf' })).toBeVisible();
    await press(dialog, 'Record Payment');
    // 198,200 − 100,000 leaves 98,200. No amount is typed this time, so the form must offer the
    // remainder by itself.
    await press(dialog, 'Pay TSh 98,200');
    await press(dialog, 'Record Payment');
    // A list given to toContainText must match in order but may skip rows, so a heading row does
    // no harm.
    await expect(dialog.getByRole('table', { name: 'Payments' }).getByRole('row')).toContainText([
      'receipt.pdf',
      'TSh 98,200',
    ]);
    await press(dialog, 'Close');
    // Withheld tax counts towards settling the invoice: 198,200 paid plus 3,400 withheld is
    // 201,600, so nothing remains.
    await expect(rowOf(page, 'W-17').getByRole('cell')).toContainText(['TSh 201,600', 'TSh 201,600', 'TSh 0', 'Paid']);
  });

  const { context } = company;
  // The charge becomes part of the stock value: 120,000 for six bags plus 10,000. Neither the tax
  // nor Delivery is included.
  expect(stockBalances(context)).toMatchObject([{ quantityOnHand: 6, inventoryValue: 130_000 }]);
  const accounts = [ACCOUNT.inventory, ACCOUNT.goodsReceivedNotInvoiced, ACCOUNT.payables, ACCOUNT.bank];
  // The figures follow the order of the accounts above. Both clearing balances return to zero once
  // everything received is invoiced and paid, and the bank has lost just the cash that left it.
  expect(accounts.map((code) => accountBalance(context, code))).toEqual([130_000, 0, 0, -198_200]);
});

test('dollars paid at a higher rate show their cost, and withheld tax leaves no remainder', async ({
  page,
  company,
}) => {
  const dates = { supplierInvoiceNumber: 'S-1', supplierInvoiceDate: today(), dueDate: today() };
  // Takes a fresh USD 100 order as far as an unpaid invoice and returns the order, whose number
  // and path the test needs afterwards.
  const invoicedOrder = async (withholdingTaxRate: number) => {
    const order = await addOrder(company);
    await company.api.post(`${order.path}/approve`);
    const lines = [{ ...order.lines[0], quantity: 1, unitPrice: 100 }];
    await company.api.post(`${order.path}/invoices`, { ...dates, lines, withholdingTaxRate });
    return order;
  };
  const [plain, withheld] = [await invoicedOrder(0), await invoicedOrder(0.05)];
  // 5% of 100 is withheld, so 95 has to settle the invoice in full.
  await company.api.post(`${withheld.path}/pay`, { amount: 95 });
  const dialog = topDialog(page);

  await page.goto('/procurement/');
  await press(rowOf(page, plain.purchaseOrderNumber), 'Pay');
  await dialog.getByLabel('Exchange rate').fill('2900');
  // The invoice was booked at 2,850 and is paid at 2,900: 100 × 50 = TSh 5,000.
  await expect(dialog.locator('.fx-settle-row')).toHaveText(/Exchange rate cost\s*TSh 5,000/);
  await press(dialog, 'Record Payment');
  await expect(toastOf(page)).toHaveText('Supplier paid - cash account updated in accounting');
  await page.getByText(plain.purchaseOrderNumber).click();
  await expect(dialog).toContainText(/Exchange rate cost\s*TSh 5,000/);

  await page.keyboard.press('Escape');
  await page.getByRole('main').getByText(withheld.purchaseOrderNumber).click();
  // Treating the withheld 5 as still owed would show USD 5.00 remaining here.
  await expect(dialog.locator('.notice')).toHaveText(/Paid in full\s*Paid USD 95.00 · Remaining USD 0.00/);
});

test('a buyer attaches proof to an expense, and sees no wages', async ({ page, company, signInAs }) => {
  // Without an account code the property is undefined and drops out of the JSON.
  const expense = (customerName: string, accountCode?: string) =>
    company.api.post('/api/accounting/invoices', {
      documentType: 'expense',
      status: 'paid',
      customerName,
      lines: [{ description: 'November', unitPrice: 40_000, accountCode }],
    });
  await expense('Tanesco');
  // Wages are seeded in two forms: this one can be recognised by its name alone, the next by its
  // account alone. Both must stay hidden from the buyer.
  await expense('Staff payroll May');
  await expense('Juma Ali', ACCOUNT.salaries);
  await signInAs(company.addMember({ roles: ['procurement'] }));
  await page.goto('/procurement/?tab=invoices');
  await press(rowOf(page, 'Tanesco'), 'Open');
  // The row opened above proves that the list has loaded, so the absence of the wages is a real
  // result.
  await expect(page.getByText(/Staff payroll|Juma Ali/)).toHaveCount(0);

  async function attach(file: typeof RECEIPT) {
    // Waiting and clicking start together, because the chooser can open before a later wait would
    // begin.
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      press(topDialog(page), 'Attach payment proof'),
    ]);
    await chooser.setFiles(file);
  }
  // The refused file comes first, to show that the same dialog still accepts a valid one
  // afterwards.
  await attach(fileOf('notes.txt', 'hello', 'text/plain'));
  await expect(toastOf(page)).toHaveText('Only images or PDF are allowed');
  await attach(RECEIPT);
  const [file] = await Promise.all([
    page.waitForResponse('**/attachments/file?*'),
    press(topDialog(page), 'receipt.pdf'),
  ]);
  // The name of the file being visible is not enough: the buyer must also be allowed to fetch it.
  expect(file.status()).toBe(200);
});

test('a buyer pages through more purchases than fit in hand, and finds no wages among them', async ({
  page,
  company,
  signInAs,
}) => {
  const lines = [{ description: 'June', quantity: 1, unitPrice: 900_000, taxRate: 0, accountCode: ACCOUNT.salaries }];
  await addDocument(company, { documentType: 'expense', status: 'paid', customerName: 'Juma Ali', lines });
  addCopies(company, await addDocument(company, { documentType: 'bill', status: 'received' }));
  await signInAs(company.addMember({ roles: ['procurement'] }));
  await page.goto('/procurement/?tab=invoices');
  // Just 20 of the 521 are on screen, so sorting and searching below have to reach beyond the rows
  // in view.
  await expect(page.getByText('Showing 1–20 of 521')).toBeVisible();
  await page.getByRole('button', { name: 'Total' }).click();
  await expect(rowOf(page, 'COPY-1001')).toBeVisible();
  // Searches for the party on the wage expense. An empty result shows that searching doesn't
  // reveal what the list leaves out.
  await page.getByRole('searchbox').last().fill('juma ali');
  await expect(page.getByText('No matching results.')).toBeVisible();
});
