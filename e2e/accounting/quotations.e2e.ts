import { addDays, today } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import { agree, fromMenu, rowAction } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import {
  addCustomer,
  addDocument,
  addItem,
  ledgerBalances,
  openNewInvoice,
  storedDocuments,
  storedInvoices,
  typeTaxedLine,
} from './books.ts';

const QUOTES = '/accounting/?tab=quotes';

test('a quotation is written, accepted, linked from an invoice and then reads as invoiced', async ({
  page,
  company,
}) => {
  await addCustomer(company);
  await company.api.patch('/api/tenants/settings', {
    quoteNumberPrefix: 'NK-',
    quoteValidityDays: 14,
    quoteTermsAndConditions: 'Ex yard.',
  });
  await page.goto(`${QUOTES}&action=openNewQuoteModal`);
  const editor = page.getByRole('dialog', { name: 'New Quotation' });
  const typeDate = (label: string, day: string) => editor.getByLabel(label).fill(day.split('-').toReversed().join('/'));
  await expect(editor.getByLabel('Valid Until')).toHaveValue(addDays(today(), 14).split('-').toReversed().join('/'));
  await typeDate('Quote Date', '2026-01-31');
  await expect(editor.getByLabel('Valid Until')).toHaveValue('14/02/2026');
  await typeDate('Valid Until', '2099-06-30');
  await typeDate('Quote Date', today());
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await typeTaxedLine(editor, 'Roofing sheets', 5, 40_000);
  await editor.getByRole('button', { name: 'Save Quotation' }).click();

  const row = page.getByRole('row', { name: /Juma Builders/ });
  await expect(row).toContainText(/TSh 236,000\s*Draft/);
  expect(await storedDocuments(company, 'estimate')).toMatchObject([
    { dueDate: '2099-06-30', termsAndConditions: 'Ex yard.' },
  ]);
  await rowAction(row, 'View');
  await page.getByRole('dialog').getByRole('button', { name: 'Accept' }).click();
  await expect(row).toContainText('Accepted');
  expect(ledgerBalances(company)).toEqual({});

  const invoice = await openNewInvoice(page);
  await choose(invoice.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await choose(invoice.getByLabel('Order Reference'), 'NK-');
  await expect(invoice.locator('#inv_grandTotal')).toHaveText('TSh 236,000');
  await invoice.getByRole('button', { name: 'Save Invoice' }).click();
  await expect(invoice).toBeHidden();
  await page.goto(QUOTES);
  await expect(row).toContainText('Invoiced');
  await expect(row.getByRole('button', { name: 'Convert' })).toHaveCount(0);
});

test('a quotation of an item that was entered twice sells the one that is left', async ({ page, company }) => {
  const [{ itemId: productId }, twin] = [await addItem(company), await addItem(company, { name: 'Cement 2' })];
  const lines = [{ description: 'Cement', productId: twin.itemId, quantity: 2, unitPrice: 17_000, taxRate: 0 }];
  await addDocument(company, { documentType: 'quotation', lines });
  await company.api.delete(`/api/inventory/items/${twin.itemId}`);
  await page.goto(QUOTES);
  await fromMenu(page.getByRole('row', { name: /Juma Builders/ }), 'Convert');
  const invoice = page.getByRole('dialog', { name: 'New Invoice' });
  await invoice.getByRole('button', { name: 'Save Invoice' }).click();
  await expect(invoice).toBeHidden();
  expect(await storedInvoices(company)).toMatchObject([{ lines: [{ productId, quantity: 2, unitPrice: 17_000 }] }]);
});

test('a dollar quotation keeps its currency and rate when saved again, copied and converted', async ({
  page,
  company,
}) => {
  const lines = [{ description: 'Survey\nTwo plots', quantity: 2, unitPrice: 50, taxRate: 0.075 }];
  const kept = { currencyCode: 'USD', exchangeRate: 2512.5, totalAmount: 107.5, lines };
  const source = await addDocument(company, {
    ...kept,
    documentType: 'quotation',
    subject: 'Plots',
    dueDate: '2099-01-01',
  });
  await page.goto(QUOTES);
  const row = page.getByRole('row', { name: source.referenceNumber });
  const detail = page.getByRole('dialog', { name: source.referenceNumber });

  await rowAction(row, 'View');
  await fromMenu(detail, 'Edit');
  await page.getByRole('button', { name: 'Update Quotation' }).click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await rowAction(row, 'View');
  await fromMenu(detail, 'Clone');
  await page.getByRole('button', { name: 'Save Quotation' }).click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(await storedDocuments(company, 'estimate')).toMatchObject([
    { ...kept, subject: 'Plots (Copy)', status: 'draft', dueDate: addDays(today(), 30) },
    { ...kept, subject: 'Plots', status: 'sent', dueDate: '2099-01-01' },
  ]);

  // Its goods have come into the catalogue since it was written.
  const { itemId: productId } = await company.api.post<Item>('/api/inventory/items', { name: 'Survey' });
  await page.reload();
  await rowAction(row, 'Convert');
  await page.getByRole('button', { name: 'Save Invoice' }).click();
  await expect(row).toContainText('Invoiced');
  const sold = [{ ...lines[0], productId }];
  expect(await storedInvoices(company)).toMatchObject([{ ...kept, lines: sold, customerName: 'Juma Builders' }]);

  await rowAction(row, 'View');
  await fromMenu(detail, 'Delete');
  await agree(page);
  await expect(page.getByText('Quotation deleted successfully.')).toBeVisible();
  await expect(row).toHaveCount(0);
});

test('a quotation of which an invoice was made is marked as invoiced, and not billed again', async ({
  page,
  company,
}) => {
  const quotation = await addDocument(company, { documentType: 'quotation', status: 'accepted' });
  const invoice = await addDocument(company, { convertedFromQuoteId: quotation.invoiceId });
  // As a conversion leaves it that was cut off before its second step.
  await company.api.put(`/api/accounting/invoices/${quotation.invoiceId}`, { status: 'accepted' });
  await page.goto(QUOTES);
  const row = page.locator('.table-row');
  await rowAction(row, 'Convert');
  await expect(page.locator('.toast')).toContainText(`Invoice ${invoice.referenceNumber} had already been made`);
  await expect(row).toContainText('Invoiced');
});
