/*
 * Follows a change of payment instructions through the places where a customer reads them. An
 * invoice is stored with the former account, the instructions are changed in a second tab, and the
 * first tab then has to print, prefill and save the new ones without being reloaded. The customer
 * portal is looked at last, through a session opened directly on the server.
 */
import { today } from '#contract/calendar-day.ts';
import { openedBy } from '#e2e/documents/showcase.ts';
import { fromMenu, toastOf } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { openSession } from '#server/customer-portal/visitors.ts';
import { addCustomer, addDocument, INVOICE_LIST, sheetLine, storedDocuments } from './books.ts';

test('an account that is given up while the books are open is named on no paper, old or new', async ({
  page,
  company,
}) => {
  const former = '<div>CRDB 0150</div>';
  // Both settings start with the former account, and the invoice below carries its own copy of it,
  // so the old text sits in the settings and in the document.
  await company.api.patch('/api/tenants/settings', { paymentDetails: former, invoicePaymentDetails: former });
  const { customerId } = await addCustomer(company);
  const invoice = await addDocument(company, { customerId, paymentDetails: former, dueDate: today() });
  await page.goto(INVOICE_LIST);
  const row = page.getByRole('row', { name: invoice.referenceNumber });
  // The list must have been read before the settings change. Otherwise the page could start out
  // with the new details, and the test would prove nothing about books that were already open.
  await expect(row).toBeVisible();

  // A second page in the same context shares the login, while the first keeps what it has loaded.
  const settings = await page.context().newPage();
  await settings.goto('/settings/#payment-details');
  await settings.getByRole('textbox', { name: 'Payment instructions' }).fill('NMB 2071');
  await settings.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(toastOf(settings)).toHaveText('Settings saved.');

  const printed = await openedBy(page, () => fromMenu(row, 'Print'));
  await expect(printed.locator('body')).toContainText('NMB 2071');
  await expect(printed.locator('body')).not.toContainText('CRDB');

  for (const [tab, title, save, type] of [
    ['Invoices', 'New Invoice', 'Save Invoice', 'invoice'],
    ['Quotes', 'New Quotation', 'Save Quotation', 'estimate'],
  ] as const) {
    await page.getByRole('link', { name: tab, exact: true }).click();
    await page
      .getByRole('main')
      .getByRole('button', { name: /^New (Invoice|Quot)/ })
      .click();
    const editor = page.getByRole('dialog', { name: title });
    await editor.getByRole('button', { name: 'More options' }).click();
    const details = editor.getByRole('textbox', { name: 'Payment Details' });
    await expect(details).toHaveText('NMB 2071');
    // Typing the former account back in brings up the warning, and restoring the new one has to
    // take it away again before the document is saved.
    await details.fill('CRDB 0150');
    await expect(editor).toContainText('These are your former details.');
    await details.fill('NMB 2071');
    await expect(editor).not.toContainText('These are your former details.');
    await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
    await sheetLine(editor, 0).item.fill('Doors');
    await sheetLine(editor, 0).rate.fill('5000');
    await editor.getByRole('button', { name: save }).click();
    await expect(editor).toBeHidden();
    expect((await storedDocuments(company, type))[0]?.paymentDetails).toContain('NMB 2071');
  }

  // The session is made in the server's own store, so no sign-in link has to be requested and
  // followed.
  await page.goto(`/portal/customer/?session=${openSession(company.context, { customerId }, 'magic_link').sessionId}`);
  await page.getByRole('tab', { name: 'Invoices & Payments' }).click();
  await page.getByRole('button', { name: 'Pay now' }).first().click();
  await expect(page.getByRole('dialog')).toContainText('NMB 2071');
  await expect(page.getByRole('dialog')).not.toContainText('CRDB');
});
