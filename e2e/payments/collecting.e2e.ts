/*
 * Takes payments in from three sides: typed in by staff, paid by a customer through a link, and
 * listed and exported in bulk. Each test puts its invoice into the company's books first, acts
 * through the pages, then reads the result from the stored invoices, the list or the exported
 * text. Order matters inside a test, since later steps rest on the invoice, gateway or link made
 * before them.
 */
import { addCopies, addDocument, storedInvoices } from '#e2e/accounting/books.ts';
import { downloadFrom } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';

test('a recorded payment settles its invoice, and a failed save keeps the form', async ({ page, company }) => {
  // The leading = would make a spreadsheet read the name as a formula. The export at the end must
  // put an apostrophe before it, which turns it into plain text.
  await addDocument(company, { customerName: '=Juma Builders' });
  await page.goto('/payments/?action=openRecordPaymentModal');
  const dialog = page.getByRole('dialog', { name: 'Record Payment' });
  const save = dialog.getByRole('button', { name: 'Save Payment' });
  const [invoice, amount] = [dialog.getByLabel('Invoice'), dialog.getByLabel('Amount')];
  await choose(invoice, 'Juma');
  await expect(amount).toHaveValue('100,000');
  // The amount follows the invoice until someone types one: choosing fills in 100,000, changing
  // the invoice text takes that away, but a typed 40,000 survives the next choice.
  await invoice.fill('Asha');
  await expect(amount).not.toHaveValue('100,000');
  await amount.fill('40000');
  await choose(invoice, 'Juma');
  await expect(amount).toHaveValue('40,000');
  await amount.fill('100000');
  await dialog.getByLabel('Reference').fill('QK12AB');

  // times: 1 fails the first save alone. The second click sends the form as it stands, so it
  // passes only if the dialog kept its fields.
  await page.route('**/payments/records', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await save.click();
  await expect(dialog).toContainText('Failed to record payment');
  await save.click();

  await expect(page.getByRole('row', { name: /QK12AB/ })).toContainText('TSh 100,000');
  await expect(page.getByRole('group', { name: 'Collected today' })).toContainText('TSh 100,000');
  expect(await storedInvoices(company)).toMatchObject([{ status: 'paid' }]);
  const { text } = await downloadFrom(page.getByRole('button', { name: 'Export', exact: true }));
  expect(text).toContain("'=Juma Builders");
});

test('a customer pays an invoice through a payment link', async ({ page, context, company }) => {
  await addDocument(company);
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.goto('/payments/?tab=gateways');
  const gateway = page.getByRole('region', { name: 'ClickPesa' });
  await gateway.getByRole('button', { name: 'Configure' }).click();
  await page.getByLabel('API Key / Merchant ID').fill('merchant-1');
  await page.getByRole('button', { name: 'Save Configuration' }).click();
  await expect(gateway).toContainText('Status: verified · Mode: sandbox');

  await page.goto('/payments/?action=openCreateCheckoutSessionModal');
  await choose(page.getByRole('dialog').getByLabel('Invoice'), 'Juma');
  await page.getByRole('button', { name: 'Create Link' }).click();
  await expect(page.getByRole('heading', { name: 'Payment Links (1)' })).toBeVisible();
  await page.getByRole('button', { name: 'Copy' }).click();
  await expect(page.getByText('Copied to clipboard')).toBeVisible();

  // Follows the copied text itself, which needs the clipboard permissions granted above and proves
  // that Copy wrote a working address.
  await page.goto(await page.evaluate(() => navigator.clipboard.readText()));
  await page.getByRole('button', { name: 'Pay' }).click();
  await expect(page.getByText('Paid', { exact: true })).toBeVisible();
  expect(await storedInvoices(company)).toMatchObject([{ status: 'paid' }]);

  await page.goto('/payments/?tab=webhooks');
  await expect(page.getByRole('row', { name: /payment.completed/ })).toContainText('ClickPesa');
});

test('a long list of payments comes in pages, and its export holds all that it finds', async ({ page, company }) => {
  const { invoiceId } = await addDocument(company);
  await company.api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 100_000 });
  const [paid] = await storedInvoices(company);
  if (paid) addCopies(company, paid);
  await page.goto('/payments/');
  await expect(page.getByText('Showing 1–20 of 521')).toBeVisible();
  // 521 payments of 100,000 come to 52,100,000, so the total covers the whole list and not just
  // the 20 rows on the page.
  await expect(page.getByRole('group', { name: 'Collected today' })).toContainText('TSh 52,100,000');
  const rowsOfExport = async () => {
    const { text } = await downloadFrom(page.getByRole('button', { name: 'Export', exact: true }));
    // Takes off the heading row; trim() first drops a closing newline, which would count as one
    // more row.
    return text.trim().split('\n').length - 1;
  };
  expect(await rowsOfExport()).toBe(521);
  await page.getByRole('searchbox', { name: 'Search payer or reference…' }).fill('copy-100 juma');
  await expect(page.getByText('Showing 1–9 of 9')).toBeVisible();
  expect(await rowsOfExport()).toBe(9);
});
