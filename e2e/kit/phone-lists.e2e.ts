import type { Page } from '@playwright/test';
import { rowAction, screenAction, topDialog, unfoldFilters } from '#e2e/harness/controls.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';

test.use({ viewport: PHONE });

/** In the first days of a year, most of the demo company's records are not of "This Year". */
async function showAllYears(page: Page): Promise<void> {
  await unfoldFilters(page);
  await page.locator('#accountingFySelect').selectOption('');
  await page.locator('.filter-toggle').click();
}

for (const address of [
  '/accounting/?tab=invoices',
  '/accounting/?tab=bills',
  '/accounting/?tab=expenses',
  '/accounting/?tab=customers',
  '/inventory/?tab=products',
  '/hr-payroll/?tab=employees',
]) {
  test(`${address} shows four whole records on a phone's first screen`, async ({ page, demo, signInAs }) => {
    await signInAs(demo);
    await page.goto(address);
    if (/invoices|bills|expenses/.test(address)) await showAllYears(page);
    const fourth = page.locator('.record-list .table-row').nth(3);
    await expect(fourth).toBeInViewport({ ratio: 1 });
    const isUncovered = await fourth.evaluate((row) => {
      const { left, bottom } = row.getBoundingClientRect();
      return row.contains(document.elementFromPoint(left + 20, bottom - 2));
    });
    expect(isUncovered).toBe(true);
    expect(await fourth.getByRole('button', { name: 'More actions' }).boundingBox()).toMatchObject({
      width: 44,
      height: 44,
    });
  });
}

test('filters, the timeframe and the lesser actions are folded away and still work', async ({
  page,
  demo,
  signInAs,
}) => {
  await signInAs(demo);
  await page.goto('/accounting/?tab=invoices');
  const rows = page.locator('.record-list tbody .table-row');
  const selectAll = page.getByLabel('Select all rows on this page');
  await expect(rows.first()).toBeVisible();
  await expect(page.locator('#accountingFySelect')).toBeHidden();
  await unfoldFilters(page);
  await expect(page.locator('#accountingFySelect')).toBeVisible();
  await page.getByLabel('Status', { exact: true }).selectOption('paid');
  await expect(rows.filter({ hasNot: page.getByText('Paid', { exact: true }) })).toHaveCount(0);

  await expect(selectAll).toBeHidden();
  await rows.first().getByRole('checkbox').check();
  await expect(selectAll).toBeVisible();

  await rowAction(rows.first(), 'View');
  await expect(topDialog(page)).toBeVisible();
  await page.keyboard.press('Escape');
  await screenAction(page, 'Import');
  await expect(topDialog(page)).toContainText('Import');
});

test('an empty list offers the main action in place of its search and filters', async ({ page, server, signInAs }) => {
  await signInAs(server.createCompany());
  await page.goto('/hr-payroll/?tab=employees');
  const list = page.locator('.record-list');
  await expect(list.locator('button, input, select')).toHaveText(['Add Employee']);
  await list.getByText('Add Employee').click();
  await expect(topDialog(page)).toBeVisible();
});
