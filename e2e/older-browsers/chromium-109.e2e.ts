/*
 * Takes the app through Chromium 109 itself: the sections of each module, the public pages, then
 * single features such as printing, PDF drawing, file export, the service worker and the farm map.
 * The test object built here swaps the launched executable, so the pages used below belong to the
 * old browser. Where that browser can't run, the whole file is skipped.
 */
import type { Page } from '@playwright/test';
import { jsPDF } from 'jspdf';
import {
  addCustomer,
  addItem,
  INVOICE_LIST,
  openNewInvoice,
  sheetLine,
  storedInvoices,
} from '#e2e/accounting/books.ts';
import { fromMenu, popupOf, press } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { linkableActionOpener } from '#e2e/harness/linkable-actions.ts';
import { sidewaysOverflow } from '#e2e/harness/screen-problems.ts';
import { MODULE_TOURS, visitSections } from '#e2e/harness/sections.ts';
import { settled } from '#e2e/harness/settled.ts';
import { expect, test as base } from '#e2e/harness/test.ts';
import { findPages } from '#tooling/build/pages.ts';
import { canRunOldestChromium, OLDEST_CHROMIUM_SKIPPED, oldestChromium } from '#tooling/oldest-chromium.ts';

/**
 * launchOptions is Playwright's own option, so replacing it here is enough to change the browser
 * behind page, context and browser.
 */
const test = base.extend({
  // oxlint-disable-next-line no-empty-pattern -- Playwright reads a fixture's needs from this pattern
  launchOptions: ({}, provide) => provide({ executablePath: oldestChromium(), args: ['--disable-gpu'] }),
});

test.skip(!canRunOldestChromium, OLDEST_CHROMIUM_SKIPPED);

/**
 * Load failures and sideways overflow go into one list, so a failed toEqual([]) prints what went
 * wrong.
 */
async function problemsOn(page: Page): Promise<string[]> {
  return [...(await page.locator('.load-failure').allInnerTexts()), ...(await sidewaysOverflow(page))];
}

for (const tour of MODULE_TOURS) {
  test(`every section of ${tour.name} in Chromium 109`, async ({ page, demo: _demo }) => {
    test.setTimeout(240_000);
    const openNewActions = linkableActionOpener(page, tour);
    for await (const section of visitSections(page, tour)) {
      // Soft, so that one bad section is recorded and the tour goes on; the second argument names
      // it in the failure.
      expect.soft(await problemsOn(page), section).toEqual([]);
      for await (const action of openNewActions()) expect.soft(await problemsOn(page), action).toEqual([]);
    }
  });
}

test('every public page opens in Chromium 109', async ({ context }) => {
  for (const { address } of findPages().filter((found) => !found.signedIn && found.address.endsWith('/'))) {
    const page = await context.newPage();
    // 'commit' returns once the response begins to arrive, and the expectations below do the
    // waiting. The first of them must stay first: on a blank body the not.toContainText check
    // would pass at once.
    await page.goto(address, { waitUntil: 'commit' });
    await expect(page.locator('body'), address).toHaveText(/\S/, { useInnerText: true });
    await expect(page.locator('body'), address).not.toContainText(/too old|Something went wrong/);
    await page.close();
  }
});

test('an invoice is saved and printed in Chromium 109', async ({ browser, page, company }) => {
  // Guards the override above: without it a current Chromium could pass the rest unnoticed.
  expect(browser.version()).toMatch(/^109\./);
  await Promise.all([addCustomer(company), addItem(company)]);
  const editor = await openNewInvoice(page);
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await choose(sheetLine(editor, 0).item, 'Cement');
  await sheetLine(editor, 0).quantity.fill('10');
  await press(editor, 'Save Invoice');
  await expect(editor).toBeHidden();

  const [invoice] = await storedInvoices(company);
  await page.goto(`/accounting/?tab=invoices&invoice=${invoice?.invoiceId}`);
  const printed = await popupOf(page, () => press(page.getByRole('dialog'), 'Print'));
  await expect(printed.locator('body')).toContainText(/Juma Builders.*Cement.*TSh 180,000/);
  // A colour that the browser can't parse is dropped and the computed background stays rgba(0, 0,
  // 0, 0), so this shows that the current entry is really highlighted.
  await expect(page.locator('#sidebar [aria-current]').last()).not.toHaveCSS('background-color', 'rgba(0, 0, 0, 0)');
});

test('a PDF is drawn in Chromium 109', async ({ page }) => {
  const body = Buffer.from(new jsPDF().text('Cement', 20, 20).output('arraybuffer'));
  await page.route('/invoice.pdf', (route) => route.fulfill({ body, contentType: 'application/pdf' }));
  await page.goto('/pdf-viewer.html?src=/invoice.pdf');
  await expect(page.locator('#pages canvas')).toBeVisible();
});

test('a workbook and a captured PDF are saved in Chromium 109', async ({ page, demo: _demo }) => {
  await page.goto(INVOICE_LIST);
  const workbook = await downloadedBy(page, () =>
    fromMenu(page.getByRole('main'), 'Download everything as Excel', 'Export'),
  );
  // An Excel workbook is a zip archive, which begins with the letters PK.
  expect(workbook.bytes.toString('latin1', 0, 2)).toBe('PK');

  await page.goto('/pos/');
  await press(page, 'More');
  const pdf = await downloadedBy(page, () => page.getByText('Export PDF').click());
  expect(pdf.bytes.toString('latin1', 0, 4)).toBe('%PDF');
});

test.describe(() => {
  test.use({ serviceWorkers: 'allow' });

  test('the service worker starts and serves a page in Chromium 109', async ({ page, company: _company }) => {
    await page.goto('/dashboard/');
    // controller turns non-null once a worker has taken over the page. A reload before that could
    // go to the network and fail the check on fromServiceWorker.
    await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
    const reply = await page.reload();
    expect(reply?.fromServiceWorker()).toBe(true);
    await settled(page);
  });
});

test('the 3D view of a farm gives way to its plain drawing', async ({ page, demo: _demo }) => {
  await page.goto('/contract-farming/?tab=farm-map');
  await press(page, '3D');
  await expect(page.getByRole('img', { name: 'Farm map' })).toBeVisible();
});
