/*
 * Exports a stock report to Excel and Word, prints the management report, and compares the results
 * with the figures on screen. Each test starts with the company's name and `tin` set and the Stock
 * Valuation report open, which is why the letterhead and file name can be checked exactly.
 */
import { read, utils } from '@e965/xlsx';
import type { Page } from '@playwright/test';
import { press } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { openedBy } from './showcase.ts';

async function exportAs(page: Page, name: RegExp) {
  await press(page, 'Export');
  await page.getByRole('menuitem', { name }).click();
}

test.beforeEach(async ({ page, company }) => {
  await company.api.patch('/api/tenants/settings', { companyName: 'Duka Kuu', tin: '123' });
  await page.goto('/kit/?tab=report-center');
  await page.getByRole('button', { name: /Stock Valuation/ }).click();
});

test('the exports hold the figures on screen', async ({ page }) => {
  await expect(page.getByRole('row', { name: 'Cement 42.5R In stock 1,240 TSh 22,320,000' })).toBeVisible();

  const excel = await downloadedBy(page, () => exportAs(page, /Excel/));
  const { Sheets } = read(excel.bytes);
  // `header: 1` gives each row as an array. A missing sheet is read as an empty one, so the
  // comparison fails and shows what was expected.
  const rowsOf = (name: string) => utils.sheet_to_json(Sheets[name] ?? {}, { header: 1 });
  expect(excel.name).toMatch(/^Duka_Kuu_Stock_Valuation_\d{4}-\d\d-\d\d\.xlsx$/);
  expect(rowsOf('Summary')).toEqual(
    expect.arrayContaining([['STOCK VALUATION'], ['TIN: 123'], ['Stock value', 30_410_000]]),
  );
  // The amounts must be numbers, not formatted text, and add up: 22,320,000 + 8,060,000 + 30,000 =
  // 30,410,000.
  expect(rowsOf('Stock Valuation')).toEqual([
    ['Item', 'Status', 'Quantity', 'Value'],
    ['Cement 42.5R', 'In stock', 1240, 22_320_000],
    ['Iron sheets, gauge 28', 'In stock', 310, 8_060_000],
    ['Bolts <10mm, nuts >5mm', 'Low', 12, 30_000],
    ['Total', '', '', 30_410_000],
  ]);

  const word = await downloadedBy(page, () => exportAs(page, /Word/));
  // The file must begin with a byte order mark, and the `<` in an item's name must arrive escaped.
  // The `s` flag lets the pattern run across line breaks.
  expect(word.bytes.toString()).toMatch(/^\uFEFF<html xmlns:o=.*<table[^>]* style=".*Bolts &lt;10mm.*TSh 30,410,000/s);
});

test('the management report bundles the allowed reports on the letterhead', async ({ page }) => {
  await page.getByRole('combobox', { name: 'Period' }).selectOption({ label: 'All time' });
  const report = await openedBy(page, () => page.getByRole('button', { name: /^Management Report/ }).click());

  await expect(report.getByRole('heading')).toHaveText([
    'Stock Reports — Management Report',
    'Stock Valuation',
    'Stock Movements',
  ]);
  await expect(report.locator('body')).toContainText(/Duka Kuu.*All time.*TSh 30,410,000.*No data/);
});

test('a report that failed is neither shown as empty nor exported', async ({ page }) => {
  const report = page.getByRole('combobox', { name: 'Report' });
  // A report that is merely empty comes first, so that its message can be told apart from the
  // failure below, which gives a reason and blocks the export.
  await report.selectOption({ label: 'Stock Movements' });
  await expect(page.getByText('No data for this period.')).toBeVisible();

  await report.selectOption({ label: 'Expiring Stock' });
  await expect(page.getByText('The stock service did not answer.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Export' })).toBeDisabled();
});
