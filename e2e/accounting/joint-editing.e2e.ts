/*
 * Plays out edits of one record by two people: the page holds a form or a list that it has already
 * loaded, while `company.api` writes to the same record behind its back. The order matters: the
 * other write has to come after the page has read the record and before its save, or nothing would
 * clash. The outcome is then read from the page or from what the server has stored.
 */
import { fromMenu, press, rowAction, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { addCustomer, addDocument, addItem, INVOICE_LIST, INVOICES, sheetLine, storedInvoices } from './books.ts';

/**
 * With no tax, the total is plainly quantity times price, so `lineAt(5, 100_000)` makes 500,000.
 */
const lineAt = (quantity: number, unitPrice: number) => [{ description: 'Cement', quantity, unitPrice, taxRate: 0 }];

test('a note goes on the quantity that a colleague has changed, once its total was seen', async ({ page, company }) => {
  await addCustomer(company);
  const { invoiceId } = await addDocument(company);
  await page.goto(INVOICE_LIST);
  await fromMenu(page.getByRole('row', { name: /Juma Builders/ }), 'Edit');
  const editor = page.getByRole('dialog', { name: 'Edit Invoice' });
  await editor.getByLabel('Notes').fill('Deliver on Monday');
  // Sends the lines alone, so the note and the quantity are changed by different people and both
  // can survive.
  await company.api.put(`${INVOICES}/${invoiceId}`, { lines: lineAt(5, 100_000) });

  const save = editor.getByRole('button', { name: 'Update Invoice' });
  await save.click();
  // The first click writes nothing yet: the editor stays open with the new total, and the second
  // click accepts it.
  await expect(editor).toContainText('the total with it');
  await expect(editor.locator('.document-totals')).toContainText('TSh 500,000');
  await save.click();
  await expect(editor).toBeHidden();
  expect(await storedInvoices(company)).toMatchObject([{ notes: 'Deliver on Monday', totalAmount: 500_000 }]);
});

test('a price that two people change is shown before it is written', async ({ page, company }) => {
  await addCustomer(company);
  const { invoiceId } = await addDocument(company);
  await page.goto(INVOICE_LIST);
  await fromMenu(page.getByRole('row', { name: /Juma Builders/ }), 'Edit');
  const editor = page.getByRole('dialog', { name: 'Edit Invoice' });
  await sheetLine(editor, 0).rate.fill('80000');
  await company.api.put(`${INVOICES}/${invoiceId}`, { lines: lineAt(1, 90_000) });

  const save = editor.getByRole('button', { name: 'Update Invoice' });
  await save.click();
  await expect(editor).toContainText('Cement: 1 × 90,000');
  // Taking theirs puts 90,000 in the field and going back restores the typed 80,000, which the
  // stored total of 1 × 80,000 confirms.
  await editor.getByRole('button', { name: 'Take theirs' }).click();
  await expect(sheetLine(editor, 0).rate).toHaveValue('90,000');
  await editor.getByRole('button', { name: 'Back to mine' }).click();
  await save.click();
  await expect(editor).toBeHidden();
  expect(await storedInvoices(company)).toMatchObject([{ totalAmount: 80_000 }]);
});

test('a phone shows the field that somebody else has changed too', async ({ page, company }) => {
  const { itemId } = await addItem(company);
  await page.setViewportSize(PHONE);
  await page.goto('/inventory/?tab=products');
  await rowAction(rowOf(page, 'Cement'), 'Edit');
  const form = topDialog(page);
  await form.getByLabel('Selling Price').fill('21000');
  await company.api.put(`/api/inventory/items/${itemId}`, { sellingPrice: 19_500 });
  await press(form, 'Save');
  // Being visible would not be enough, as Playwright also counts an element scrolled off the small
  // screen as visible.
  await expect(form.getByText('Somebody else has changed this to “19,500”.')).toBeInViewport();
});

test('two people change one journal entry and one client of a law firm, from lists opened long ago', async ({
  page,
  company,
}) => {
  const accounts = await company.api.get<{ accounts: { accountId: string }[] }>('/api/accounting/accounts');
  const [debit, credit] = accounts.accounts;
  const lines = [
    { accountId: debit?.accountId, debitAmount: 500, creditAmount: 0 },
    { accountId: credit?.accountId, debitAmount: 0, creditAmount: 500 },
  ];
  const entry = { narration: 'Rent', postedAt: '2026-03-05', status: 'draft', lines };
  const { journalEntryId } = await company.api.post<{ journalEntryId: string }>(
    '/api/accounting/journal-entries',
    entry,
  );
  await page.goto('/accounting/?tab=journals');
  // The empty option lifts the limit on the period. The entry has a fixed date, which the current
  // year need not contain.
  await page.locator('#accountingFySelect').selectOption('');
  await expect(rowOf(page, 'Rent')).toBeVisible();
  await company.api.put(`/api/accounting/journal-entries/${journalEntryId}`, { ...entry, postedAt: '2026-03-06' });
  // The row was loaded before the date moved to 6 March. Saving a new description must not bring 5
  // March back.
  await rowAction(rowOf(page, 'Rent'), 'Edit');
  await topDialog(page).getByLabel('Description', { exact: true }).fill('Rent of March');
  await press(topDialog(page), 'Save');
  await expect(rowOf(page, 'Rent of March')).toContainText('6 Mar 2026');

  const client = { clientKind: 'person', displayName: 'Asha Mrisho', phone: '0754 000 111' };
  const { clientId } = await company.api.post<{ clientId: string }>('/api/attorneys/clients', client);
  await page.goto('/attorneys/?tab=clients');
  await expect(rowOf(page, 'Asha Mrisho')).toBeVisible();
  // Posting with a `clientId` changes that client instead of adding another.
  await company.api.post('/api/attorneys/clients', {
    ...client,
    clientId,
    phone: '0754 000 222',
    kycStatus: 'verified',
  });
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Edit');
  await topDialog(page).getByLabel('Email').fill('asha@example.test');
  // The request reaches the server and is carried out, but its answer is dropped, so the page
  // reports a failure for a save that took effect. `times: 1` lets the retry through.
  await page.route('**/api/attorneys/clients', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(topDialog(page), 'Save');
  await expect(topDialog(page)).toContainText('Network error');
  // The retry thus meets both the page's own earlier write and a newer phone number.
  await company.api.post('/api/attorneys/clients', { ...client, clientId, phone: '0754 000 333' });
  await press(topDialog(page), 'Save');
  await expect(page.getByText('What somebody else changed meanwhile was kept.')).toBeVisible();
  // Lookaheads find the three values in whatever order the JSON has them, and the phone with or
  // without spaces.
  await expect
    .poll(async () => JSON.stringify(await company.api.get('/api/attorneys/clients')))
    .toMatch(/(?=.*asha@example\.test)(?=.*754000333|.*754 000 333)(?=.*verified)/);
});
