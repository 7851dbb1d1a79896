/*
 * Follows the awkward names out of the program, into CSV files, search results and printed papers.
 * Every test starts from the same records, with one customer, supplier, item and employee for each
 * name, so the number of names is also the number of rows to expect. The tests check that a name
 * comes out whole, is plain text and not markup or a formula, and stays within the page.
 */
import type { Page } from '@playwright/test';
import { parseCsv } from '#contract/files/csv.ts';
import { storedInvoices } from '#e2e/accounting/books.ts';
import { openedBy } from '#e2e/documents/showcase.ts';
import { fromMenu, press, topDialog } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { sidewaysOverflow } from '#e2e/harness/screen-problems.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { addAwkwardRecords, AWKWARD_NAMES } from './awkward-records.ts';
import { spilledText } from './spilled-text.ts';

const NAMES = Object.values(AWKWARD_NAMES);

const exportButton = (page: Page) => press(page.getByRole('main'), 'Export CSV');
const wholeBook = (page: Page) => fromMenu(page.getByRole('main'), 'Download everything as CSV', 'Export');

async function exportUnderMore(page: Page) {
  await press(page.getByRole('main'), 'More');
  await page.getByRole('menuitem', { name: 'Export CSV' }).click();
}

/**
 * Pairs each list with its own way to the export, since the pages keep it behind a menu, under
 * More or on a button.
 */
const LISTS = [
  { address: '/accounting/?tab=customers', exportCsv: wholeBook },
  { address: '/accounting/?tab=invoices', exportCsv: wholeBook },
  { address: '/accounting/?tab=vendors', exportCsv: wholeBook },
  { address: '/inventory/?tab=products', exportCsv: exportUnderMore },
  { address: '/inventory/?tab=vendors', exportCsv: exportButton },
  { address: '/hr-payroll/?tab=employees', exportCsv: exportButton },
];

test.beforeEach(({ company }) => addAwkwardRecords(company));

for (const { address, exportCsv } of LISTS) {
  test(`${address} exports each name whole but starts no formula, and finds it as typed`, async ({ page }) => {
    await page.goto(address);
    const rows = page.locator('main tbody tr');
    // Waits for the full list, so that the export does not start on a page that is still loading.
    await expect(rows).toHaveCount(NAMES.length);

    const { bytes } = await downloadedBy(page, () => exportCsv(page));
    // No cell may begin with the formula, at the start of a line or after a separator, with or
    // without an opening quote.
    expect(bytes.toString()).not.toMatch(/(^|[,;])"?=HYPERLINK/m);
    const cells = parseCsv(bytes.toString()).flat();
    // The end of the cell is compared, which leaves room for a guarding character before the
    // equals sign but none for a name that was cut short.
    expect(NAMES.filter((name) => !cells.some((cell) => cell.endsWith(name)))).toEqual([]);

    for (const name of NAMES) {
      await page.getByRole('main').getByRole('searchbox').first().fill(name);
      await expect(rows).toContainText([name]);
      // The check above passes when some row among several holds the name, so the count is what
      // rules out the others.
      await expect(rows).toHaveCount(1);
    }
  });
}

test('the search in the top bar finds each name, and fits a phone', async ({ page }) => {
  await page.goto('/accounting/?tab=customers');
  await expect(page.getByText(AWKWARD_NAMES.quotes).first()).toBeVisible();
  // The search is opened at desktop size and the window is narrowed afterwards, so the open panel
  // has to adapt.
  await page.keyboard.press('Control+k');
  await page.setViewportSize(PHONE);
  for (const name of NAMES) {
    await page.getByRole('combobox', { name: 'Search pages, actions and records' }).fill(name);
    await expect(page.getByRole('option', { name }).first()).toBeVisible();
    expect(await spilledText(page)).toEqual([]);
  }
});

/**
 * Takes the action that opens the paper, not an opened paper, because the new page must be awaited
 * while the action runs.
 */
async function expectSoundPaper(page: Page, print: () => Promise<void>, names: string[]) {
  const paper = await openedBy(page, print);
  for (const name of names) await expect(paper.locator('body')).toContainText(name);
  // Print styles and paper size are set before measuring, since the layout on the screen may
  // differ from the printed one.
  await paper.emulateMedia({ media: 'print' });
  await paper.setViewportSize({ width: 794, height: 1123 });
  // Being soft, this still lets the paper be closed and the remaining ones be checked.
  expect.soft([...(await sidewaysOverflow(paper)), ...(await spilledText(paper))], page.url()).toEqual([]);
  await paper.close();
}

test('invoices and reports print each name as text, inside the paper', async ({ page, company }) => {
  for (const { invoiceId, customerName } of await storedInvoices(company)) {
    await page.goto(`/accounting/?invoice=${invoiceId}`);
    await expectSoundPaper(page, () => press(topDialog(page), 'Print'), [customerName]);
  }
  // These two reports list all the records, so each must hold every name at once.
  for (const address of ['/accounting/?tab=rpt:ar-aging', '/inventory/?tab=valuation']) {
    await page.goto(address);
    await expectSoundPaper(page, () => press(page, 'Print'), NAMES);
  }
});
