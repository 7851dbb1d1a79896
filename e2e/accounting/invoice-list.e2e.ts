/*
 * Tests what can be done with invoices from their list, and the Trash, the lock date and the
 * detail dialog that go with it. Documents are seeded through the API, an action is started from a
 * row or a button, and the result is read from the page, the ledger or the server's outbox. Page
 * checks retry until they hold, but ledgerBalances is read once, so a visible message has to come
 * before it. Some tests change or refuse data behind the page to see that it neither trusts an old
 * list nor hides a failure.
 */
import { addDays, formatDayFirst, today } from '#contract/calendar-day.ts';
import { openedBy } from '#e2e/documents/showcase.ts';
import { agree, fromMenu, rowAction, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addCustomer, addDocument, INVOICE_LIST, INVOICES, ledgerBalances } from './books.ts';

test('a bulk void counts what failed and leaves it ticked', async ({ page, company }) => {
  // Created by itself because its id is needed for the route that refuses it with 409. The other
  // documents can be made side by side.
  const stubborn = await addDocument(company, { customerName: 'Stubborn Ltd' });
  await Promise.all([addDocument(company), addDocument(company), addDocument(company, { documentType: 'bill' })]);
  await page.route(`**/invoices/${stubborn.invoiceId}*`, (route) =>
    route.fulfill({ status: 409, json: { error: 'locked' } }),
  );
  await page.goto(INVOICE_LIST);
  await page.getByRole('checkbox', { name: 'Select all rows on this page' }).check();
  // Names match by part and without regard to case, so without exact this would also find the
  // Voided button.
  await page.getByRole('button', { name: 'Void', exact: true }).click();
  // Four documents were added, but the bill is not in this list, so three are ticked.
  await expect(page.getByRole('alertdialog')).toContainText('Void 3 invoices? They stay listed under Voided.');
  await agree(page);

  await expect(page.getByRole('alert')).toHaveText('Voided 2, 1 failed.');
  await expect(page.getByText('1 invoice selected')).toBeVisible();
  // The one that failed is still listed, and still ticked, so it can be tried again without
  // looking for it. The two others have moved to Voided.
  await expect(page.locator('.table-row')).toHaveText([/Stubborn Ltd/]);
  await page.getByRole('button', { name: 'Voided' }).click();
  await expect(page.locator('.table-row')).toHaveCount(2);
});

test('the Trash finds both kinds of quotation, and restores invoices and customers', async ({ page, company }) => {
  const [quotation, customer] = await Promise.all([
    addDocument(company, { documentType: 'estimate' }),
    addCustomer(company, 'Old Client'),
    addDocument(company),
  ]);
  await company.api.delete(`/api/accounting/invoices/${quotation.invoiceId}`);
  await company.api.delete(`/api/accounting/customers/${customer.customerId}`);
  // Takes the name of the deleted customer in other letter case. Restoring the old one further
  // down must then be refused, which shows that names are compared without regard to case.
  await addCustomer(company, 'old client');
  await page.goto(INVOICE_LIST);
  await fromMenu(page.getByRole('row', { name: /Juma Builders/ }), 'Delete');
  await agree(page);
  await expect(page.getByText('No records yet — create your first one above.')).toBeVisible();
  // Deleting the invoice takes its entries out of the ledger, and accounts without a balance are
  // not listed, so nothing is left.
  expect(ledgerBalances(company)).toEqual({});

  await page.goto('/accounting/?tab=trash');
  const documents = page.getByRole('table', { name: 'Deleted documents' });
  await documents
    .getByRole('row', { name: /Invoice/ })
    .getByRole('button', { name: 'Restore' })
    .click();
  await expect(page.getByText('Restored.')).toBeVisible();
  // Restoring posts the same entries again. Debits are positive and credits negative, so the
  // balances add up to zero.
  expect(ledgerBalances(company)).toEqual({ 1200: 100_000, 4000: -100_000 });
  // The deleted quotation is looked for under the Quotations filter. Once it is gone for good, the
  // Trash has nothing more to show for this filter.
  await page.locator('#trashTypeFilter').selectOption({ label: 'Quotations' });
  await fromMenu(documents.getByRole('row', { name: quotation.referenceNumber }), 'Delete forever');
  await agree(page);
  await expect(page.getByText('Trash is empty.')).toBeVisible();

  await page.getByRole('table', { name: 'Deleted customers' }).getByRole('button', { name: 'Restore' }).click();
  await expect(page.getByRole('alert')).toContainText('Another customer or supplier already has this name.');
});

test('a draft is issued before it is sent, and takes attachments', async ({ page, company, server }) => {
  const { customerId } = await addCustomer(company, 'Juma Builders', {
    email: 'juma-send@example.test',
    phone: '+255754000111',
  });
  // Only the customer's id is given here, so the address that the mail goes to is the one entered
  // with the customer.
  const { invoiceId } = await addDocument(company, { customerId, status: 'draft' });
  await page.goto(`/accounting?invoice=${invoiceId}`);
  const detail = page.locator('#invoiceDetailModal');
  await detail.locator('input[type=file]').setInputFiles(fileOf('order.txt', 'LPO 17'));
  await expect(detail.getByText('order.txt')).toBeVisible();

  await detail.getByRole('button', { name: 'Send', exact: true }).click();
  // The outbox is on the server and not in the page, so it is polled until the mail turns up. The
  // badge then shows that the draft was issued on the way.
  await expect.poll(() => server.outbox().some(({ to }) => to === 'juma-send@example.test')).toBe(true);
  await expect(detail.locator('.badge')).toHaveText('Sent');
});

test('a failed lookup is a load error, and a verified receipt wins over a failed attempt', async ({
  page,
  company,
}) => {
  const { referenceNumber: receiptNumber } = await addDocument(company, { status: 'paid' });
  await page.goto(INVOICE_LIST);
  const row = page.getByRole('row', { name: /Juma Builders/ });
  // The row has to be there before the failing route is set, so that only the lookups started from
  // its menu can run into it.
  await row.waitFor();
  await page.route(/tra-vfd\/receipts|documentType=credit_note/, (route) => route.fulfill({ status: 500, json: {} }));
  await fromMenu(row, 'Receipt');
  // A lookup that failed must not be reported as if there were no receipts, since those are
  // different things to the user.
  await expect(page.getByRole('alert')).toHaveText('Could not load the fiscal receipts.');
  await fromMenu(row, 'Credit Note');
  await expect(page.getByRole('alert')).toHaveText('Could not load the credit notes.');

  // The failed attempt stands first on purpose: taking the first match for this number would miss
  // the verification code of the second.
  const receipts = [
    { receiptRecordId: 'first', receiptNumber, status: 'failed' },
    { receiptRecordId: 'second', receiptNumber, verificationCode: '7F3A21' },
  ];
  // Of several routes that match, the one added last is asked first, so this answer replaces the
  // 500 for receipts.
  await page.route(/tra-vfd\/receipts\?/, (route) => route.fulfill({ json: { receipts } }));
  const printed = await openedBy(page, () => fromMenu(row, 'Receipt'));
  await expect(printed.locator('body')).toContainText('7F3A21');
});

test('a locked period refuses a void until the lock is cleared', async ({ page, company }) => {
  await addDocument(company);
  // The lock covers the days before its date and leaves out the date itself, so it takes tomorrow
  // to lock what is dated today.
  const tomorrow = addDays(today(), 1);
  const dayFirst = formatDayFirst(tomorrow);
  await page.goto('/accounting/?tab=transaction-locking');
  await page.getByLabel('Lock All Transactions Before').fill(tomorrow);
  await page.getByLabel('Reason for Locking').fill('Audit');
  await page.getByRole('button', { name: 'Set Lock Date' }).click();
  await agree(page);
  await expect(page.locator('#currentLockDate')).toHaveText(`Locked before ${dayFirst} — Audit`);

  await page.goto(INVOICE_LIST);
  await fromMenu(page.getByRole('row', { name: /Juma Builders/ }), 'Void');
  await agree(page);
  // The refusal names the same date as the lock, in the day-first form.
  await expect(page.getByRole('alert')).toHaveText(`Transactions before ${dayFirst} are locked.`);

  await page.goto('/accounting/?tab=transaction-locking');
  await page.getByRole('button', { name: 'Clear Lock' }).click();
  await agree(page);
  await expect(page.locator('#currentLockDate')).toHaveText('No lock date set');
});

test('a letter names the sum that its invoice has now', async ({ page, company }) => {
  const { invoiceId, lines } = await addDocument(company);
  await page.goto(INVOICE_LIST);
  const row = rowOf(page, 'Juma Builders');
  await expect(row).toContainText('TSh 100,000');
  // Changes the invoice while the list still shows TSh 100,000. Its one line has a quantity of 1
  // and no tax, so the new total is 777.
  await company.api.put(`${INVOICES}/${invoiceId}`, { lines: lines.map((line) => ({ ...line, unitPrice: 777 })) });
  await rowAction(row, 'Send Mail');
  // The old sum here would mean that the letter was written from the row and not from the invoice
  // as it stands.
  await expect(topDialog(page)).toContainText('for TSh 777.');
});
