/*
 * Runs what a company buys through the browser: bills, expenses, supplier credits, recurring bills
 * and suppliers. Most tests seed documents through the API, act in a dialog, and then compare the
 * ledger balances with sums worked out by hand. In those balances a debit is positive and a credit
 * negative, so a full set adds up to zero, and an account that is back at zero is not listed. The
 * save helper closes a dialog and waits for it, so that the ledger is read after the save has
 * finished. The last tests turn to failed saves and refused reads.
 */
import type { Page } from '@playwright/test';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { agree, fromMenu, rowAction, rowOf } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { seriousAccessibilityFindings } from '#e2e/harness/screen-problems.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { addDocument, addItem, INVOICES, ledgerBalances, sheetLine, storedDocuments, typeTaxedLine } from './books.ts';

const RENT = '6100';
const FUEL = '6710';

/**
 * One untaxed line unless more says otherwise: it is spread last and so wins, as in costLine(RENT,
 * 10_000, { quantity: 5 }), which comes to 50,000. The line break in the description is there to
 * be kept when a document is reopened and saved.
 */
const costLine = (accountCode: string, unitPrice: number, more = {}) => ({
  description: 'Yard rent\nNorth plot',
  quantity: 1,
  unitPrice,
  taxRate: 0,
  accountCode,
  ...more,
});

/** What a save must leave alone when nothing was edited. */
const substance = ({ lines, status, totalAmount, payments, accountCode, exchangeRate }: AccountingDocument) => ({
  lines,
  status,
  totalAmount,
  payments,
  accountCode,
  exchangeRate,
});

async function save(page: Page, button: string) {
  await page.getByRole('button', { name: button, exact: true }).click();
  // A refused save leaves its dialog open and so fails here. Callers rely on this wait before they
  // read the ledger or use the page beneath.
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

test('a bill posts to its line’s account, and cannot be edited once paid', async ({ page, company }) => {
  await page.goto('/accounting/?tab=bills&action=openNewBillModal');
  const editor = page.getByRole('dialog', { name: 'New Bill' });
  await editor.getByRole('combobox', { name: 'Supplier' }).fill('Mwenge Properties');
  const line = sheetLine(editor, 0);
  await typeTaxedLine(editor, 'Yard rent', 2.5, 100_000);
  await expect(editor.locator('#bill_grandTotal')).toHaveText('TSh 295,000');
  // This first save is meant to be refused, as the line has no account yet. The message has to
  // appear in the line's own row.
  await editor.getByRole('button', { name: 'Save Bill' }).click();
  await expect(line.row).toContainText('Choose an account.');
  await choose(line.row.getByRole('combobox', { name: 'Account' }), 'Rent');
  expect(await seriousAccessibilityFindings(page)).toEqual([]);
  await save(page, 'Save Bill');
  // 2.5 × 100,000 is 250,000 of rent, 18% of that is 45,000 of input VAT, and the supplier is owed
  // both together.
  expect(ledgerBalances(company)).toEqual({
    [RENT]: 250_000,
    [ACCOUNT.inputVat]: 45_000,
    [ACCOUNT.payables]: -295_000,
  });

  await page.goto('/accounting/?tab=payments-made');
  await page.getByRole('main').getByRole('button', { name: 'Pay a Bill' }).click();
  // Pressed with nothing chosen, to see that the form asks for a bill before it records a payment.
  await page.getByRole('button', { name: 'Record Payment' }).click();
  await expect(page.getByText('Please select a bill or expense.')).toBeVisible();
  await choose(page.getByRole('combobox', { name: 'Bill or expense' }), 'Mwenge Properties');
  await choose(page.getByRole('combobox', { name: 'Paid From' }), ACCOUNT.bank);
  await save(page, 'Record Payment');
  await expect(rowOf(page, 'Mwenge Properties')).toContainText('TSh 295,000');

  await page.goto('/accounting/?tab=bills');
  await fromMenu(rowOf(page, 'Mwenge Properties'), 'Edit');
  await expect(page.getByText('A paid bill cannot be edited.')).toBeVisible();
});

test('a bill or an expense that is reopened and saved stays as it was', async ({ page, company }) => {
  // Amounts that do not come out even: 3 × 33.33 is 99.99, and 7.5% of that is 7.49925, at a rate
  // of 2512.5. A form that rounded on loading or saving would change the stored lines or the
  // books.
  const lines = [costLine(RENT, 33.33, { quantity: 3, taxRate: 0.075 }), costLine('1400', 50)];
  const foreign = { currencyCode: 'USD', exchangeRate: 2512.5, lines };
  await addDocument(company, { ...foreign, documentType: 'bill', customerName: 'Billed' });
  // This bill is kept out of the list of bills, which is checked further down by its row count of
  // 0.
  await addDocument(company, { documentType: 'bill', customerName: 'Mirrored', referenceNumber: 'PI-EXP-1' });
  await addDocument(company, { ...foreign, documentType: 'expense', customerName: 'At once', status: 'paid' });
  // Dated yesterday and paid by a separate call, unlike the expense that is created as paid.
  // Saving it again must leave that payment as it is.
  const late = await addDocument(company, {
    documentType: 'expense',
    customerName: 'Later',
    issueDate: addDays(today(), -1),
  });
  await company.api.post(`${INVOICES}/${late.invoiceId}/pay`, { paidAmount: 100_000, paymentReference: 'FT1' });
  // Read once before and once after the edits. Bills come first and expenses second both times, so
  // that the two results can be compared place by place.
  const stored = async () => [
    ...(await storedDocuments(company, 'bill')),
    ...(await storedDocuments(company, 'expense')),
  ];
  const before = await stored();
  const books = ledgerBalances(company);

  await page.goto('/accounting/?tab=bills');
  await fromMenu(rowOf(page, 'Billed'), 'Edit');
  // Waits for the account of the second line to be filled in, so that the save does not run on a
  // half-loaded form. The pattern checks only the start, where the code stands.
  await expect(sheetLine(page.getByRole('dialog'), 1).row.getByRole('combobox', { name: 'Account' })).toHaveValue(
    /^1400/,
  );
  await save(page, 'Update Bill');
  await expect(rowOf(page, 'Mirrored')).toHaveCount(0);
  await page.goto('/accounting/?tab=expenses');
  // On New Year's Day, yesterday's expense is not of this year.
  await page.locator('#accountingFySelect').selectOption('');
  for (const name of ['At once', 'Later']) {
    await fromMenu(rowOf(page, name), 'Edit');
    await save(page, 'Update Expense');
  }

  expect((await stored()).map(substance)).toMatchObject(before.map(substance));
  // The ledger must match too: an update that posted a second time, or at another exchange rate,
  // would leave the documents alike and the books different.
  expect(ledgerBalances(company)).toEqual(books);
});

test('a split expense sums as it is typed, and leaves the books when deleted', async ({ page, company }) => {
  await page.goto('/accounting/?tab=expenses&action=openNewExpenseModal');
  const editor = page.getByRole('dialog', { name: 'New Expense' });
  await choose(editor.getByRole('combobox', { name: 'Expense Account' }), 'Fuel');
  await editor.getByLabel('Description').fill('Diesel');
  await editor.locator('#exp_amount').fill('1500');
  // Splitting turns the single amount of 1,500 into the first line. The added line is the last
  // one, hence last() below, and its 700 brings the total to 2,200.
  await editor.getByRole('button', { name: 'Split into lines' }).click();
  await editor.getByRole('button', { name: 'Add line' }).click();
  await editor.getByLabel('Line description').last().fill('Oil');
  await editor.getByLabel('Line amount').last().fill('700');
  await expect(editor.locator('#exp_amount')).toHaveValue('2,200');
  expect(await seriousAccessibilityFindings(page)).toEqual([]);
  await save(page, 'Save Expense');
  // Both lines land on the account that was chosen before the split.
  expect(ledgerBalances(company)).toEqual({ [FUEL]: 2200, [ACCOUNT.cash]: -2200 });

  const row = rowOf(page, 'Transport and Fuel');
  await fromMenu(row, 'Edit');
  await page.getByLabel('Notes').fill('Lorry');
  await save(page, 'Update Expense');
  await fromMenu(row, 'Delete');
  await agree(page);
  await expect(page.getByText('Expense deleted.')).toBeVisible();
  // The expense was edited before it was deleted, so the books are empty only if nothing from
  // either save is left behind.
  expect(ledgerBalances(company)).toEqual({});
});

test('VAT that is paid as a new expense is no cost, and leaves no debt', async ({ page, company }) => {
  // The sale brings in 1,180,000, of which 180,000 is VAT. The bill below carries 18,000 of VAT
  // that is set against it, so 162,000 is due.
  await addDocument(company, { status: 'paid', lines: [costLine('', 1_000_000, { taxRate: 0.18 })] });
  await addDocument(company, { documentType: 'bill', lines: [costLine(RENT, 100_000, { taxRate: 0.18 })] });
  await page.goto('/accounting/?tab=expenses&action=openNewExpenseModal');
  const expense = page.getByRole('dialog', { name: 'New Expense' });
  // Filled rather than chosen, since the search has to offer a hint instead of an account. Picking
  // it leads out of the expense and into a journal entry.
  await expense.getByRole('combobox', { name: 'Expense Account' }).fill('VAT for November');
  await page.getByRole('option', { name: /is no cost/ }).click();
  await page.getByLabel('How much was paid?').fill('162000');
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.getByRole('dialog', { name: 'New Journal Entry' }).getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // Account 1000 holds 1,180,000 less the 162,000 paid. No VAT account is left in the list, and
  // the rent stays at its 100,000 without tax.
  expect(ledgerBalances(company)).toEqual({ 1000: 1_018_000, 2000: -118_000, 4000: -1_000_000, [RENT]: 100_000 });
});

test('what is paid on a loan as a new expense is a repayment of that loan', async ({ page, company }) => {
  // At a flat 12% a year, each of the 12 periods costs 100,000 of principal and 12,000 of
  // interest, which is the 112,000 typed below.
  const loan = { providerName: 'NMB', principal: 1_200_000, termPeriods: 12, startDate: '2026-01-15', autoPost: true };
  await company.api.post('/api/accounting/loans', { ...loan, annualRate: 0.12, interestMethod: 'flat' });
  await page.goto('/accounting/?tab=expenses&action=openNewExpenseModal');
  const expense = page.getByRole('dialog', { name: 'New Expense' });
  await expense.getByLabel('Amount').fill('112000');
  await expense.getByRole('combobox', { name: 'Expense Account' }).fill('loan');
  await page.getByRole('option', { name: 'Paying a loan back is no cost' }).click();
  // The amount is not typed again, so the 112,000 must have been carried over from the expense
  // form.
  await page.getByRole('button', { name: 'Record payment' }).click();
  await expect(page.getByText('Repayment recorded.')).toBeVisible();
  // The debt falls from 1,200,000 to 1,100,000, and only the 12,000 of interest counts as a cost.
  expect(ledgerBalances(company)).toEqual({ 1000: -112_000, 1100: 1_200_000, 2500: -1_100_000, 6610: 12_000 });
});

test('goods that are bought as an expense come into the stock at what was paid', async ({ page, company }) => {
  // The standard cost differs from the 15,000 actually paid per unit, so the test can tell which
  // of the two is offered.
  await addItem(company, { standardCost: 14_000 });
  await page.goto('/accounting/?tab=expenses&action=openNewExpenseModal');
  const editor = page.getByRole('dialog', { name: 'New Expense' });
  await choose(editor.getByRole('combobox', { name: 'Expense Account' }), 'Cost of Goods Sold');
  await expect(editor).toContainText('The goods must still be added to the stock.');
  await editor.getByLabel('Description').fill('Cement');
  await editor.locator('#exp_amount').fill('150000');
  await save(page, 'Save Expense');
  await page.getByRole('button', { name: 'Add stock' }).click();

  const stock = page.getByRole('dialog', { name: 'Adjust Stock' });
  await choose(stock.getByRole('combobox', { name: 'Product' }), 'Cement');
  await stock.getByLabel('Quantity to add').fill('10');
  // 150,000 divided by the 10 units just typed.
  await expect(stock.getByLabel('Unit cost')).toHaveValue('15,000');
  await save(page, 'Record');
  // The expense puts 150,000 on cost of sales, and the stock adjustment takes the same sum off
  // again on its own account. What remains in total is stock bought with cash.
  expect(ledgerBalances(company)).toEqual({
    [ACCOUNT.cash]: -150_000,
    [ACCOUNT.inventory]: 150_000,
    [ACCOUNT.costOfSales]: 150_000,
    [ACCOUNT.stockAdjustments]: -150_000,
  });
});

test('a receipt that is not a PDF or a picture is saved, never shown', async ({ page, company }) => {
  // The expense points to its receipt by a task id, and the route below answers with that task.
  await addDocument(company, { documentType: 'expense', paymentDetails: '{"receiptTaskId":"task-1"}' });
  const attachments = [{ filename: 'receipt.html', contentType: 'text/html', fileData: btoa('<script>1</script>') }];
  await page.route('**/api/teamwork/tasks?*', (route) =>
    route.fulfill({
      json: { tasks: route.request().url().includes('=bills') ? [{ taskId: 'task-1', attachments }] : [] },
    }),
  );
  await page.goto('/accounting/?tab=expenses');
  await page.getByRole('cell', { name: 'Juma Builders' }).click();
  // Waited for from before the click. If the page displayed the file instead, no download would
  // start and the test would time out.
  const download = page.waitForEvent('download');
  await page.getByRole('dialog', { name: 'Expense Details' }).getByRole('button', { name: 'View Receipt' }).click();
  expect((await download).suggestedFilename()).toBe('receipt.html');
});

test('a supplier credit comes off its bill and reverses its cost', async ({ page, company }) => {
  const bill = await addDocument(company, { documentType: 'bill', lines: [costLine(RENT, 10_000, { quantity: 5 })] });
  await page.goto('/accounting/?tab=vendor-credits&action=openNewVendorCreditModal');
  const editor = page.getByRole('dialog', { name: 'New Supplier Credit' });
  await choose(editor.getByRole('combobox', { name: 'Credited Bill' }), bill.referenceNumber);
  // The bill's line must have been copied in before the quantity is changed, or the copying could
  // overwrite the 2.
  await expect(sheetLine(editor, 0).quantity).toHaveValue('5');
  await sheetLine(editor, 0).quantity.fill('2');
  await save(page, 'Save Supplier Credit');

  await expect(rowOf(page, 'Juma Builders')).toContainText('TSh 20,000');
  expect(await storedDocuments(company, 'bill')).toMatchObject([{ outstandingAmount: 30_000 }]);
  // Crediting 2 of the 5 units takes 20,000 off the 50,000, in the cost as well as in the debt.
  expect(ledgerBalances(company)).toEqual({ [RENT]: 30_000, [ACCOUNT.payables]: -30_000 });
});

test('what a supplier gave back can be deleted, and is owed again', async ({ page, company }) => {
  const lines = [costLine(RENT, 10_000)];
  const bill = await addDocument(company, { documentType: 'bill', lines });
  await company.api.post(`${INVOICES}/${bill.invoiceId}/pay`, { paidAmount: 10_000 });
  // The bill is paid in full and then credited in full, so the supplier now owes 10,000 back. That
  // state is kept in owed, for comparison after the deletion.
  await addDocument(company, { documentType: 'vendor_credit', linkedDocumentId: bill.invoiceId, lines });
  const owed = ledgerBalances(company);

  await page.goto('/accounting/?tab=vendor-credits');
  const row = rowOf(page, 'Juma Builders');
  await rowAction(row, 'Money back');
  const back = page.getByRole('dialog', { name: 'Money back from supplier' });
  await choose(back.getByLabel('Deposit To'), 'Cash on Hand');
  await save(page, 'Record money back');
  // With the money back in the account it was paid from, bill, payment, credit and refund cancel
  // out, and no balance remains.
  expect(ledgerBalances(company)).toEqual({});
  await rowAction(row, 'Delete money back');
  await agree(page);
  await expect(page.getByText('Money back deleted.')).toBeVisible();
  expect(ledgerBalances(company)).toEqual(owed);
});

test('a recurring bill records its first bill, and can be edited and paused', async ({ page, company }) => {
  await page.goto('/accounting/?tab=recurring-bills&action=openNewRecurringBillModal');
  // The pattern leaves the start of the title open, so that the same locator also finds the dialog
  // when the profile is edited.
  const editor = page.getByRole('dialog', { name: /Recurring Bill/ });
  await editor.getByRole('combobox', { name: 'Supplier' }).fill('Mwenge Properties');
  await editor.getByLabel('Profile Name').fill('Premises');
  const line = sheetLine(editor, 0);
  await line.item.fill('Yard rent');
  await line.rate.fill('400000');
  await choose(line.row.getByRole('combobox', { name: 'Account' }), 'Rent');
  await save(page, 'Save Recurring Bill');
  const row = rowOf(page, 'Premises');
  await expect(row).toContainText('TSh 400,000');
  // Saving the profile has already posted its first bill, without waiting for a later run.
  expect(ledgerBalances(company)).toEqual({ [RENT]: 400_000, [ACCOUNT.payables]: -400_000 });

  await rowAction(row, 'Edit');
  await choose(editor.getByLabel('Billing cycle'), 'Quarterly');
  await save(page, 'Update Recurring Bill');
  await expect(row).toContainText('Quarterly');
  await rowAction(row, 'Pause');
  await expect(page.getByText('Recurring bill paused')).toBeVisible();
});

test('a save that fails says so where it can be read, also when a field was emptied meanwhile', async ({
  page,
  company: _company,
}) => {
  // Holds back the reply to the save until the test has emptied the name field. Without it the
  // error could arrive first, and the overlap would not be tested.
  const reply = Promise.withResolvers<void>();
  await page.route('**/accounting/vendors', async (route) => {
    if (route.request().method() !== 'POST') return route.continue();
    await reply.promise;
    return route.fulfill({ status: 500, json: {} });
  });
  await page.setViewportSize(PHONE);
  await page.goto('/accounting/?tab=suppliers&action=openNewVendorModal');
  await page.getByLabel('Supplier name').fill('Wazo Cement');
  await page.getByRole('button', { name: 'Save Supplier' }).click();
  await page.getByLabel('Supplier name').fill('');
  reply.resolve();
  // On a phone's small screen the alert must be within view without scrolling; merely being on the
  // page is not enough.
  await expect(page.getByRole('dialog').getByRole('alert')).toBeInViewport();
});

test('a supplier is added, has a field cleared, and is deleted', async ({ page, company }) => {
  await page.goto('/accounting/?tab=vendors&action=openNewVendorModal');
  await page.getByRole('button', { name: 'Save Supplier' }).click();
  await expect(page.getByText('Display name is required.')).toBeVisible();
  // The angle brackets must come back as plain text in the cell and in the dialog's title, not be
  // taken for markup.
  await page.getByLabel('Supplier name').fill('Wazo <Cement>');
  await page.getByLabel('City').fill('Tanga');
  await save(page, 'Save Supplier');

  await page.getByRole('cell', { name: 'Wazo <Cement>' }).click();
  await page.getByRole('dialog', { name: 'Supplier: Wazo <Cement>' }).getByRole('button', { name: 'Edit' }).click();
  // An emptied field has to be sent as empty, not left out, or Tanga would stay. The country was
  // never typed and must survive the edit.
  await page.getByLabel('City').fill('');
  await save(page, 'Save Changes');
  expect(await company.api.get('/api/accounting/vendors')).toMatchObject({
    vendors: [{ city: '', country: 'Tanzania' }],
  });

  await fromMenu(rowOf(page, 'Wazo'), 'Delete');
  await agree(page);
  await expect(page.getByText('No vendors yet. Add your first vendor.')).toBeVisible();
});

test('a refused read shows as a failure, never as an empty list', async ({ page, company: _company }) => {
  // The pattern covers the four endpoints behind the six tabs and matches only addresses with a
  // query. Each tab must answer the 403 with an alert, since an empty list would tell the user
  // that there are no records.
  await page.route(
    /\/api\/(accounting\/(invoices|vendors|recurring-invoices)|procurement\/purchase-orders)\?/,
    (route) => route.fulfill({ status: 403, json: { error: 'forbidden' } }),
  );
  for (const tab of ['vendors', 'expenses', 'bills', 'purchase-orders', 'recurring-bills', 'vendor-credits']) {
    await page.goto(`/accounting/?tab=${tab}`);
    await expect(page.getByRole('alert').filter({ hasText: 'Could not load' })).toBeVisible();
  }
});
