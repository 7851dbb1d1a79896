import { today } from '#contract/calendar-day.ts';
import { openedBy, SHOWCASE } from '#e2e/documents/showcase.ts';
import { toastOf } from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { storeSession } from '#e2e/harness/sign-in.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { card, refuseRequests } from './settings-page.ts';

const SETTINGS = /\/api\/tenants\/settings/;

test('the overview leads to an unfinished area, and counts it once it is saved', async ({ page, company }) => {
  await page.goto('/settings/');
  await card(page, 'Company profile').getByRole('button', { name: 'Set up now' }).click();
  await page.getByLabel('TIN', { exact: true }).fill('128-456-789');
  await page.getByLabel('Address').fill('Kariakoo, Dar es Salaam');
  const byColleague = { website: 'https://amani.test', legalName: 'Amani Traders Limited' };
  await company.api.patch('/api/tenants/settings', byColleague);
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(toastOf(page)).toHaveText('Settings saved. What somebody else changed meanwhile was kept.');
  await page.goBack();
  await expect(card(page, 'Company profile')).toContainText('Configured');
  expect(await company.api.get('/api/tenants/settings')).toMatchObject({
    settings: { tin: '128-456-789', ...byColleague },
  });
});

test('nothing can be saved over settings that could not be read', async ({ page, company }) => {
  await company.api.patch('/api/tenants/settings', {
    templateSettings: { perDoc: { invoice: { headerText: 'Karibu' } } },
  });
  const recover = await refuseRequests(page, 'GET', SETTINGS);
  await page.goto('/settings/#templates');
  await expect(page.getByText('Could not load the settings.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Save template' })).toHaveCount(0);
  await recover();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByLabel('Header text')).toHaveValue('Karibu');
});

test("a switch follows the server, not the browser's cache, and springs back when refused", async ({
  page,
  company,
  signInAs,
}) => {
  await signInAs(company, {
    'vexla-settings-section': 'modules',
    [`vexla-setting-modules-ecommerce:${company.tenantId}`]: 'false',
  });
  await page.goto('/settings/#backups');
  const store = page.getByRole('switch', { name: /^Ecommerce/ });
  await expect(store).toBeChecked();

  const recover = await refuseRequests(page, 'PATCH', SETTINGS);
  await store.click();
  await expect(toastOf(page)).toHaveText('The server is busy.');
  await expect(store).toBeChecked();
  await expect(page.getByText('Delivery Zones')).toBeVisible();

  await recover();
  await store.click();
  await expect(toastOf(page)).toHaveText('Setting saved.');
  await expect(page.getByText('Delivery Zones')).toHaveCount(0);
});

test('a footer saved on the quotation marks only that row, and prints on a quotation', async ({ page, company }) => {
  await page.goto('/settings/?tab=templates');
  const preview = page.frameLocator('.template-preview iframe');
  await expect(preview.locator('.doc-summary-card')).toContainText('4,115,840');

  await page.getByRole('tab', { name: 'Quotation' }).click();
  await page.getByRole('button', { name: /^Classic/ }).click();
  await page.getByLabel('Footer text').fill('Bei hizi ni za wiki mbili.');
  await expect(preview.locator('[data-design=classic] .doc-footer')).toHaveText('Bei hizi ni za wiki mbili.');
  await page.getByRole('button', { name: 'Save template' }).click();
  await expect(page.getByRole('row').filter({ hasText: 'Customized' })).toHaveText([/^Quotation/]);

  await page.goto(SHOWCASE);
  await page.getByRole('button', { name: 'Invoice', exact: true }).waitFor();
  const print = `VexlaDocumentPrint.openHtmlDocument({ documentType: 'quotation', tenantId: '${company.tenantId}' })`;
  const quotation = await openedBy(page, () => page.evaluate(`void ${print}`));
  await expect(quotation.locator('.doc-footer')).toHaveText('Bei hizi ni za wiki mbili.');
});

test('an uploaded signature is saved at once, and serves the delivery note too', async ({
  page,
  company: _company,
}) => {
  await page.goto('/settings/?tab=templates');
  await page.getByRole('switch', { name: 'Signature' }).check();
  const clearPicture = await page.evaluate(() => document.createElement('canvas').toDataURL().replace(/^.*,/, ''));
  const signature = card(page, 'Authorized signature');
  await signature
    .locator('[type=file]')
    .setInputFiles(fileOf('saini.png', Buffer.from(clearPicture, 'base64'), 'image/png'));
  await expect(toastOf(page)).toHaveText('Settings saved.');

  await page.reload();
  await page.getByRole('tab', { name: 'Delivery Note' }).click();
  await expect(signature.getByAltText('Authorized signature')).toBeVisible();
});

test('own exchange rates are saved beside the taxes and units', async ({ page, company }) => {
  const blob = '/api/tenants/blob/accounting-lookups';
  await company.api.put(blob, { data: { customUnits: ['debe'] } });
  await page.goto('/settings/?tab=currencies');
  await page.getByLabel('Your USD rate').fill('2,600');
  await page.getByRole('button', { name: 'Save rates' }).click();
  await expect(toastOf(page)).toHaveText('Exchange rates saved.');
  expect(await company.api.get(blob)).toMatchObject({
    data: { customUnits: ['debe'], exchangeRates: { USD: 2600, EUR: 0, date: today() } },
  });
});

test('a financial year that begins in July holds on another device too', async ({ page, browser, server, company }) => {
  await page.goto('/settings/#company');
  await choose(page.getByLabel('Financial year begins in'), 'July');
  const kept = page.waitForResponse((reply) => Boolean(reply.request().postData()?.includes('vexla-fy-start-month')));
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await kept;

  const elsewhere = await browser.newContext({ baseURL: server.url });
  await storeSession(elsewhere, server.url, company);
  const books = await elsewhere.newPage();
  await books.goto('/accounting/');
  await expect(books.locator('#accHeroEyebrow')).toHaveText(/^Financial year \d{4}\/\d{4} · /);
  await elsewhere.close();
});
