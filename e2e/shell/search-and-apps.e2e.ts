/*
 * Drives the search that opens with Control+K, and also the app filter, the starred app and the
 * appearance settings. The search helper waits for the page, opens the box and types; a test then
 * picks an option and checks which page, form or record opens. The last tests come from a table of
 * modules and records, and run against the demo company.
 */
import { existsSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { expect, test, WEB_DIR } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { payrollRuns } from '#server/hr-payroll/payroll/payroll-runs.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { purchaseOrders } from '#server/procurement/procurement-records.ts';

/**
 * Looks for the module's page in the build on disk, so that a test can expect an app or its
 * absence according to what was built.
 */
const isBuilt = (module: string) => existsSync(path.join(WEB_DIR, module, 'index.html'));

async function search(page: Page, text: string) {
  // A shortcut pressed before the page listens would be lost, so the banner is awaited first.
  await expect(page.getByRole('banner')).toBeVisible();
  await page.keyboard.press('Control+k');
  await page.getByRole('combobox', { name: 'Search pages, actions and records' }).fill(text);
}

test('Ctrl K finds pages, actions and records, by keyboard alone', async ({ page, company: _company }) => {
  await page.goto('/kit/frame/');
  await search(page, 'invoice');
  // A second Control+K while the box is open must leave the typed word and its results in place.
  await page.keyboard.press('Control+k');
  // Given a list, toHaveText demands exactly these options in this order; one more or one less
  // fails.
  await expect(page.getByRole('option')).toHaveText([
    /^Invoices.*Page$/,
    /^New Invoice.*Action$/,
    /^New Invoice.*Accounting$/,
  ]);
  // One step down goes from the Invoices page to the New Invoice action, which is what opens the
  // editor.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Invoice editor')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();

  // Typed markup has to be shown as plain text, not turned into an image element.
  await search(page, '<img src=x>');
  await expect(page.getByText('No results for “<img src=x>”')).toBeVisible();
  await page.getByRole('combobox').fill('zanzibar');
  await page.getByRole('option', { name: 'Zanzibar Spice Traders' }).click();
  await expect(page.getByText('Customer Zanzibar Spice Traders')).toBeVisible();
});

test('"mishahara" offers HR & Payroll exactly when its page is in the build', async ({ page, company: _company }) => {
  await page.goto('/kit/frame/');
  await search(page, 'mishahara');
  const answer = isBuilt('hr-payroll')
    ? page.getByRole('option', { name: 'HR & Payroll' })
    : page.getByText('No results for');
  await expect(answer).toBeVisible();
});

test('a customer is found from another page, and a list that fails is not passed off as empty', async ({
  page,
  company,
}) => {
  await company.api.post('/api/accounting/customers', { displayName: 'Tanga Cement Depot', phone: '0713000111' });
  // Only the list of vendors fails. The customer must still be found, while the notice tells that
  // the results may be incomplete.
  await page.route('**/api/accounting/vendors*', (route) => route.abort());
  await page.goto('/kit/frame/');
  // Part of the phone number is enough: 0713000 matches the stored 0713000111.
  await search(page, '0713000');
  await expect(page.getByText('Some records could not be searched.')).toBeVisible();
  await page.getByRole('option', { name: 'Tanga Cement Depot' }).click();
  await expect(page).toHaveURL(/\/accounting\/\?tab=customers/);
});

test('a record whose number was typed opens, though Enter came before the lists had answered', async ({
  page,
  company,
}) => {
  const sale = { customerName: 'Neema Laizer', totalAmount: 90_000, status: 'sent' };
  const { referenceNumber } = await company.api.post<AccountingDocument>('/api/accounting/invoices', sale);
  await page.goto('/kit/frame/');
  await search(page, referenceNumber);
  // Enter is pressed without waiting for an option, so the page has to keep the request until the
  // lists have answered.
  await page.keyboard.press('Enter');
  await expect(page.getByRole('heading', { name: `Invoice ${referenceNumber}` })).toBeVisible();
});

test('the starred app is where the next sign-in lands', async ({ page, company: _company }) => {
  await page.goto('/dashboard/');
  await page.getByRole('button', { name: 'Show sidebar' }).click();
  await page.getByRole('button', { name: 'Make Accounting your default' }).click();
  await page.getByRole('button', { name: 'Make Inventory your default' }).click();
  // Starring Inventory must take the star from Accounting, so exactly one pressed button is left.
  await expect(page.getByRole('button', { name: 'Default — opens automatically', pressed: true })).toHaveCount(1);
  await expect(page.locator('.toast')).toContainText('Inventory now opens first');
  // Undo takes back only the last choice. Accounting was starred before Inventory, so it is the
  // default again, and the sign-in page leads there.
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(page).toHaveURL('/dashboard/');

  await page.goto('/app-login/');
  await expect(page).toHaveURL('/accounting/');
});

test("the app filter and the gate keep to the member's own apps", async ({ page, company, signInAs }) => {
  // The role is company_admin, yet the access list names inventory alone, and that list has to
  // decide which apps are offered.
  await signInAs(company.addMember({ roles: ['company_admin'], moduleAccess: ['inventory'] }));
  await page.goto('/dashboard/');
  await page.getByRole('button', { name: 'Show sidebar' }).click();
  // Accounting contains "in" as well, so it would be listed here if the filter passed over the
  // member's access.
  await page.getByPlaceholder('Find an app…').fill('in');
  await expect(page.locator('.sidebar-nav').getByRole('link')).toHaveText(['Inventory']);

  await page.goto('/accounting/');
  await expect(page.getByRole('heading', { name: "You don't have access to Accounting" })).toBeVisible();
});

test('language, theme and density are kept from page to page', async ({ page, company: _company }) => {
  await page.goto('/kit/frame/');
  await page.getByRole('button', { name: 'Appearance' }).click();
  for (const name of ['Dark', 'Compact', 'Kiswahili']) await page.getByRole('button', { name, exact: true }).click();
  await page.reload();
  // Ankara is Kiswahili for invoices, so this link shows that the language outlived the reload.
  await expect(page.getByRole('link', { name: 'Ankara' })).toBeVisible();
  await expect(page.locator('html[data-theme=dark][data-density=compact]')).toBeVisible();
});

test('a product found from another page opens on its own', async ({ page, demo }) => {
  const { items } = await demo.api.get<{ items: { name: string }[] }>('/api/inventory/items');
  const name = items[0]?.name ?? '';
  await page.goto('/kit/frame/');
  await search(page, name);
  await page.getByRole('option', { name }).click();
  await expect(page.getByRole('dialog')).toContainText(name);
  await expect(page).toHaveURL('/inventory/?tab=products');
});

/** The demo company's records are dated back from now, and some of their numbers name the year. */
const numberOf: Record<string, (context: TenantContext) => string | undefined> = {
  'a quotation': (context) => documents.findBy(context, { documentType: 'estimate' })?.referenceNumber,
  'a bill': (context) => documents.findBy(context, { documentType: 'bill' })?.referenceNumber,
  'a purchase order': (context) => purchaseOrders.findBy(context, {})?.purchaseOrderNumber,
  'a payroll': (context) => payrollRuns.findBy(context, {})?.payrollRunNumber,
};

// The second entry is either a number that can be searched as it stands or a key of numberOf. The
// third, where given, is the text to expect in the dialog in place of the number.
for (const [module, record, opened] of [
  ['accounting', 'a quotation'],
  ['accounting', 'a bill'],
  ['accounting', 'JE-00001'],
  ['pos', 'POS-0001'],
  ['procurement', 'a purchase order'],
  ['hr-payroll', 'a payroll', 'Payroll'],
  ['microfinance', 'GRP-0001'],
  ['ecommerce', 'WEB-00002'],
  ['tra-vfd', 'VFD-0001'],
] as const) {
  test(`the search on /${module}/ opens ${record}`, async ({ page, demo }) => {
    // The lookup waits until the test runs, because it needs the demo's context. For example, 'a
    // bill' becomes the reference number of a stored bill, while 'JE-00001' has no entry in
    // numberOf and is typed unchanged.
    const number = numberOf[record]?.(demo.context) ?? record;
    await page.goto(`/${module}/`);
    await search(page, number);
    await page.getByRole('option', { name: number }).first().click();
    await expect(page.getByRole('dialog')).toContainText(opened ?? number);
  });
}
