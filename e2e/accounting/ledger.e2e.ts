/*
 * Drives the accounting pages from entry to report: documents are added through the API, journals,
 * payments and loans through the forms, and the resulting figures are compared with sums that can
 * be worked out by hand. Balances from `ledgerBalances` are debits less credits, so income and
 * debts come out negative. Steps within a test build on each other's postings, so an amount
 * changed early on shifts the figures expected later.
 */
import type { Locator, Page } from '@playwright/test';
import { addMonths, today } from '#contract/calendar-day.ts';
import { agree, fromMenu } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { addDocument, ledgerBalances, storedInvoices } from './books.ts';

/**
 * The rate is a fraction: `sale(1_000_000, 0.18)` comes to 1,180,000 with tax.
 */
const sale = (unitPrice: number, taxRate = 0) => [{ description: 'Cement', quantity: 1, unitPrice, taxRate }];

/**
 * Locators are looked up when used, so these can be made before the dialog has drawn its rows.
 * `exact` keeps a label from also matching longer ones that contain it.
 */
function journalLine(dialog: Locator, index: number) {
  const cell = (name: string) => dialog.locator('.rows-row').nth(index).getByLabel(name, { exact: true });
  return { account: cell('Account'), debit: cell('Debit'), credit: cell('Credit') };
}

/**
 * Debits 5,000,000 and credits whatever is passed, then presses Save without waiting for success.
 * The caller gets the dialog back to check that it closed, or that it stayed open with a
 * complaint.
 */
async function typeCapital(page: Page, credited: string): Promise<Locator> {
  await page.goto('/accounting/?tab=journals&action=openNewJournalEntryModal');
  const dialog = page.getByRole('dialog', { name: 'New Journal Entry' });
  const [first, second] = [journalLine(dialog, 0), journalLine(dialog, 1)];
  await dialog.getByLabel('Description').fill('Capital paid in');
  await choose(first.account, 'Bank Account');
  await first.debit.fill('5000000');
  await choose(second.account, "Owner's Capital");
  await second.credit.fill(credited);
  await dialog.getByRole('button', { name: 'Save' }).click();
  return dialog;
}

/**
 * Stops once the rows are ticked, so that a caller can first set up a failure or go on to
 * `applyBulk`.
 */
async function tickInvoicesAsPaid(page: Page): Promise<void> {
  await page.goto('/accounting/?tab=bulk-update');
  await choose(page.getByLabel('Document Type'), 'Invoices');
  await choose(page.getByLabel('New Status'), 'Paid');
  await choose(page.getByRole('combobox', { name: 'Paid From' }), 'Bank Account');
  await page.getByRole('checkbox', { name: 'Select all rows on this page' }).check();
}

/**
 * The first `agree` answers the question, the second dismisses the outcome. The text has to be
 * checked between them, while the alert is still there.
 */
async function applyBulk(page: Page, outcome: string): Promise<void> {
  await page.getByRole('button', { name: 'Apply to Selected' }).click();
  await agree(page);
  await expect(page.getByRole('alertdialog')).toContainText(outcome);
  await agree(page);
}

test('a month of trading shows in the overview and the chart', async ({ page, company }) => {
  // The two documents leave 1,180,000 owed by the customer and cash at −400,000, since nothing was
  // in the till before the expense.
  await addDocument(company, { lines: sale(1_000_000, 0.18) });
  await addDocument(company, { documentType: 'expense', status: 'paid', paymentMethod: 'cash', lines: sale(400_000) });
  // Both sides are equal, so the dialog closes. Capital is no income and must leave the revenue
  // below at 1,000,000.
  await expect(await typeCapital(page, '5000000')).toBeHidden();

  await page.goto('/accounting/');
  // The list fixes number and order: the sale before tax, the expense, their difference of
  // 600,000, the sale with tax, and the tax alone.
  await expect(page.locator('#tab-overview .kpi-value')).toHaveText([
    'TSh 1,000,000',
    'TSh 400,000',
    'TSh 600,000',
    'TSh 1,180,000',
    'TSh 180,000',
  ]);
  await expect(page.locator('#kpi-revenue')).toContainText('no prior-year data');
  await expect(page.getByText('A cash account is below zero')).toBeVisible();

  await page.goto('/accounting/?tab=currency-adjustments');
  await choose(page.getByRole('combobox', { name: 'From account' }), 'Bank Account');
  await choose(page.getByRole('combobox', { name: 'To account' }), 'Cash on Hand');
  await page.locator('#ex_from_amt').fill('500000');
  // Equal amounts make this a plain transfer. Bank falls from 5,000,000 to 4,500,000 and cash
  // rises from −400,000 to 100,000.
  await page.locator('#ex_to_amt').fill('500000');
  await expect(page.locator('#ex_rate_hint')).toContainText('A straight transfer');
  await page.getByRole('button', { name: 'Record exchange' }).click();
  await expect(page.getByText('Exchange recorded.')).toBeVisible();
  await expect(page.locator('#ex_to_amt')).toHaveValue('');

  await tickInvoicesAsPaid(page);
  await applyBulk(page, 'Updated 1 transaction(s).');
  await page.goto('/accounting/?tab=coa');
  // The space before the amount keeps 100,000 from matching the end of a longer or negative
  // figure. Bank is 4,500,000 plus the paid invoice of 1,180,000, which brings 1200 to zero.
  await expect(page.getByRole('row', { name: /^1000 .* 100,000 Active/ })).toBeVisible();
  await expect(page.getByRole('row', { name: /^1100 .* 5,680,000 Active/ })).toBeVisible();
  await expect(page.getByRole('row', { name: /^1200 .* 0 Active/ })).toBeVisible();
  await page.getByRole('button', { name: 'Asset' }).click();
  await expect(page.getByRole('row', { name: /^1000 / })).toBeHidden();
});

test('the timeframe narrows the figures and the lists', async ({ page, company }) => {
  const lastYear = addMonths(today(), -12);
  await addDocument(company, { lines: sale(88_000) });
  await addDocument(company, { lines: sale(100_000), issueDate: lastYear, customerName: 'Old Client' });
  // Two years back lies outside both this year and the one it is compared with, so the expense
  // panel stays empty.
  await addDocument(company, { documentType: 'expense', lines: sale(5000), issueDate: addMonths(today(), -24) });
  await page.goto('/accounting/');
  // 88,000 against last year's 100,000 is a fall of 12%.
  await expect(page.locator('#kpi-revenue')).toContainText('Revenue · This YearTSh 88,000▼ 12%');

  await expect(page.getByText('No expenses in this period')).toBeVisible();

  const timeframe = page.locator('#accountingFySelect');
  await timeframe.selectOption('');
  // All time adds both sales, 88,000 + 100,000, and has no earlier period to compare with.
  await expect(page.locator('#kpi-revenue')).toContainText('Revenue · All TimeTSh 188,000no prior-year data');
  await timeframe.selectOption(`FY ${lastYear.slice(0, 4)}`);
  await page.getByRole('region', { name: 'Recent Transactions' }).getByRole('button', { name: 'View all' }).click();
  // A list of one pattern demands exactly one row, which shows that the chosen year was carried
  // over to the journals.
  await expect(page.getByRole('table', { name: 'Journal Entries' }).locator('.table-row')).toHaveText([/Old Client/]);

  await page.goto('/accounting/?tab=invoices');
  const old = page.getByRole('row', { name: /Old Client/ });
  await expect(page.getByText('1 more outside This Year, TSh 100,000 unpaid.')).toBeVisible();
  await expect(old).toBeHidden();
  // A search looks beyond the timeframe. It is emptied again so that the next appearance of the
  // row is due to the button.
  await page.getByPlaceholder('Search invoices…').fill('100,000');
  await expect(old).toBeVisible();
  await page.getByPlaceholder('Search invoices…').fill('');
  await page.getByRole('button', { name: 'Show all' }).click();
  await expect(old).toBeVisible();
});

test('the overview follows a posting made elsewhere', async ({ page, company }) => {
  // Must come before the page loads, so that the timers of the page run on the clock that the test
  // moves.
  await page.clock.install();
  await page.goto('/accounting/');
  await expect(page.locator('#kpi-revenue')).toContainText('TSh 0');
  // Each round adds another invoice and moves the clock on by a minute. As revenue may then be
  // 100,000, 200,000 or more, only the ending is matched, and the short timeout leaves time for
  // further rounds.
  await expect(async () => {
    await addDocument(company);
    await page.clock.fastForward('01:00');
    await expect(page.locator('#kpi-revenue')).toContainText('00,000', { timeout: 1000 });
  }).toPass();
});

// Naming `demo` is what makes Playwright set up that fixture, although its value goes unused.
test('the latest journals are shown while the rest is on its way', async ({ page, demo: _demo }) => {
  const rest = Promise.withResolvers<void>();
  // Holds back the journal requests that name no `periodStart` until `rest` is resolved; the
  // others pass at once.
  await page.route(/journal-entries\?(?!.*periodStart)/, (route) => rest.promise.then(() => route.continue()));
  await page.goto('/accounting/?tab=journals');
  await page.locator('#accountingFySelect').selectOption('');
  const journals = page.locator('#tab-journals');
  // The total is still unknown, hence the dots. The 21 rows are the heading and twenty entries,
  // and an export now would lack the rest.
  await expect(journals.getByText('Showing 1–20 of …')).toBeVisible();
  await expect(journals.getByRole('row')).toHaveCount(21);
  await expect(journals.getByRole('button', { name: 'CSV' })).toBeDisabled();

  // What the latest alone cannot answer waits for the rest.
  await journals.getByRole('searchbox').fill('opening');
  await expect(journals.locator('[aria-busy]')).toBeVisible();
  await expect(journals.getByText('Showing')).toBeHidden();
  // Frees the held request, and later ones no longer wait, as the promise stays resolved.
  rest.resolve();
  await expect(journals.getByRole('row', { name: /opening/i }).first()).toBeVisible();
  await journals.getByRole('searchbox').clear();
  await expect(journals.getByText(/Showing 1–20 of [\d,]+/)).toBeVisible();
});

test('a journal must balance, and only a manual one can be changed', async ({ page, company }) => {
  await addDocument(company);
  // 5,000,000 against 4,000,000 must be refused, with the dialog left open for correction.
  const dialog = await typeCapital(page, '4000000');
  await expect(dialog.getByText('Debits must equal credits.')).toBeVisible();
  await journalLine(dialog, 1).credit.fill('5000000');
  await dialog.getByRole('button', { name: 'Save' }).click();

  const manual = page.getByRole('row', { name: /Capital paid in/ });
  await fromMenu(manual, 'Edit');
  // The invoice took the first number. The refused attempt used none up, so the manual entry is
  // the second.
  const editor = page.getByRole('dialog', { name: 'Edit JE-00002' });
  // No such account exists yet, so the text is filled in and the option offered for it opens the
  // form for a new account.
  await journalLine(editor, 0).account.fill('NMB Current');
  await page.getByRole('option', { name: /NMB Current/ }).click();
  const account = page.getByRole('dialog', { name: 'Add Account' });
  await choose(account.getByLabel('Sub-Type'), 'Bank account');
  // The code is not typed but proposed by the form, and the saved account lands in the journal
  // line that asked for it.
  await expect(account.getByLabel('Code')).toHaveValue('1130');
  await account.getByRole('button', { name: 'Save' }).click();
  await expect(journalLine(editor, 0).account).toHaveValue('1130 — NMB Current');
  await editor.getByRole('button', { name: 'Save' }).click();
  await expect(manual).toContainText('NMB Current');

  await fromMenu(manual, 'Delete');
  await agree(page);
  await expect(manual).toBeHidden();
  await page
    .getByRole('row', { name: /Juma Builders/ })
    .getByRole('button', { name: 'More actions' })
    .click();
  // The entry of an invoice offers neither Edit nor Delete; the full list of menu items proves
  // their absence.
  await expect(page.getByRole('menuitem')).toHaveText(['From document']);
});

test('a bulk update that fails in part pays nothing twice, and keeps payment details', async ({ page, company }) => {
  await addDocument(company, { paymentDetails: 'CRDB 0150' });
  const stubborn = await addDocument(company, { customerName: 'Stubborn Ltd' });
  // The 409 is answered by the route itself, so the server never sees this payment. It happens
  // once, and the second round gets through.
  await page.route(`**/${stubborn.invoiceId}/pay*`, (route) => route.fulfill({ status: 409, json: {} }), { times: 1 });
  await tickInvoicesAsPaid(page);
  await applyBulk(page, 'Some updates failed.');
  await expect(page.getByRole('row', { name: /Juma Builders/ })).toContainText('Paid');

  // Ticks the invoice that is already paid as well. Paying it again would bring the bank to
  // 300,000 instead of 2 × 100,000.
  await page.getByRole('checkbox', { name: 'Select all rows on this page' }).check();
  await applyBulk(page, 'Updated 2 transaction(s).');
  expect(ledgerBalances(company)).toEqual({ 1100: 200_000, 4000: -200_000 });
  // Stubborn Ltd, added last, comes first and never had payment details; the others must outlive
  // the update.
  expect((await storedInvoices(company)).map((invoice) => invoice.paymentDetails)).toEqual([undefined, 'CRDB 0150']);

  await choose(page.getByLabel('New Status'), 'Voided');
  await page.getByRole('checkbox', { name: 'Select all rows on this page' }).check();
  await page.getByRole('button', { name: 'Apply to Selected' }).click();
  const question = page.getByRole('dialog', { name: 'Void 2 transactions' });
  await expect(question).toContainText('TSh 200,000 was paid. What became of it?');
  await question.getByText('We received it').click();
  await question.getByRole('button', { name: 'Continue' }).click();
  await expect(page.getByText('Credited 2 and kept their money on hold')).toBeVisible();
  // The income is reversed while the money stays in the bank, so 1200 now shows 200,000 in the
  // customers' favour.
  expect(ledgerBalances(company)).toEqual({ 1100: 200_000, 1200: -200_000 });
});

test('a flat-rate loan shows its true cost, and a repayment reaches the books', async ({ page, company }) => {
  await page.goto('/accounting/?tab=loans&action=openNewLoan');
  const form = page.getByRole('dialog', { name: 'New loan' });
  // Saving the empty form first shows that a lender is required.
  await form.getByRole('button', { name: 'Save loan' }).click();
  await expect(form.getByText('Who lent the money?')).toBeVisible();
  await form.getByLabel('Lender name').fill('NMB');
  await form.getByLabel('Amount borrowed').fill('1200000');
  await form.getByLabel('Interest a year').fill('12');
  await choose(form.getByLabel('Interest method'), 'Flat rate');
  await form.getByRole('button', { name: 'Add charge' }).click();
  await form.getByLabel('Charge', { exact: true }).fill('Arrangement fee');
  await form.getByLabel('% of loan').fill('2');
  await form.getByRole('button', { name: 'Save loan' }).click();

  await page.getByRole('button', { name: 'Open NMB' }).click();
  const loan = page.getByRole('dialog', { name: 'NMB' });
  // The fee of 2% takes 24,000 off the 1,200,000. Flat interest of 12% adds 144,000, and 1,344,000
  // over twelve months is 112,000 each. The twelve months are the form's own default.
  await expect(loan.getByRole('group', { name: 'Actually received' })).toContainText('TSh 1,176,000');
  await expect(loan.getByRole('group', { name: 'Total repayable' })).toContainText('TSh 1,344,000');
  await expect(loan.getByRole('cell', { name: '112,000', exact: true })).toHaveCount(12);

  await loan.getByRole('button', { name: 'Record repayment' }).click();
  // Accepts the proposed payment as it stands: 100,000 of the loan and 12,000 of interest.
  await page.getByRole('button', { name: 'Record payment' }).click();
  await expect(loan.getByRole('row', { name: /✅ Paid/ })).toHaveCount(1);
  // Bank is 1,176,000 − 112,000, the debt 1,200,000 − 100,000, and the fee and the interest have
  // accounts of their own. Together they come to zero.
  expect(ledgerBalances(company)).toEqual({ 1100: 1_064_000, 2500: -1_100_000, 6600: 24_000, 6610: 12_000 });
  await loan.getByRole('button', { name: 'Activity & progress' }).click();
  // What is outstanding is the loan alone, while what is still to pay includes future interest:
  // 1,344,000 − 112,000.
  await expect(page.getByText('Paid 112,000 · outstanding 1,100,000 · still to pay 1,232,000')).toBeVisible();

  await page.goto('/accounting/?tab=loans');
  await page.getByRole('button', { name: 'Open NMB' }).click();
  await loan.getByRole('button', { name: 'Edit loan' }).click();
  await choose(page.getByRole('dialog', { name: 'Edit loan' }).getByLabel('Status'), 'Settled');
  await page.getByRole('button', { name: 'Save changes' }).click();
  // Marking the loan as settled posts nothing, so the page says what is still owed and the
  // balances stay put.
  await expect(page.getByRole('alertdialog')).toContainText('TSh 1,100,000 of it is still owed in the books');
  expect(ledgerBalances(company)).toMatchObject({ 2500: -1_100_000, 6610: 12_000 });
});

test('the phone home hides amounts but not the margin, and unfolds its tiles', async ({ page, company }) => {
  await addDocument(company);
  await page.setViewportSize(PHONE);
  await page.goto('/accounting/');
  const home = page.getByRole('region', { name: 'Accounting summary' });
  await expect(home).toContainText('Total revenue100,000 TSh');
  await home.getByRole('button', { name: 'Hide amounts' }).click();
  await expect(home).not.toContainText('100,000');
  // Without expenses the whole revenue is profit, hence 100%. A percentage gives no amount away
  // and stays in view.
  await expect(home).toContainText('+100.0%');

  await home.getByRole('button', { name: 'View all' }).click();
  await home.getByRole('button', { name: 'Loans' }).click();
  await expect(page.getByText('No loans recorded yet.')).toBeVisible();
});
