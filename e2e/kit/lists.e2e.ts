import { expect, test } from '#e2e/harness/test.ts';

test.beforeEach(({ page }) => page.goto('/kit/?tab=lists'));

test('ticks survive paging and filters, and a new filter starts at the first page', async ({ page }) => {
  const tick = (reference: string) =>
    page
      .getByRole('row', { name: `${reference} ` })
      .getByRole('checkbox')
      .check();
  await tick('INV-20');
  await page.getByRole('button', { name: 'Next page' }).click();
  // Below the window's edge, where rows are drawn after the others.
  await expect(page.getByRole('row', { name: 'INV-40 ' })).toBeAttached();
  await page.getByRole('button', { name: '3', exact: true }).click();
  await expect(page.getByText('Showing 41–57 of 57')).toBeVisible();
  await tick('INV-41');

  await page.getByLabel('Rows per page').selectOption('10');
  await page.getByRole('button', { name: 'Next page' }).click();
  await page.getByRole('button', { name: 'Paid' }).click();
  await expect(page.getByText('Showing 1–10 of 19')).toBeVisible();

  await page.getByRole('button', { name: 'Move to Trash' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('Delete INV-20, INV-41?');
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(page.getByText('2 selected')).toBeHidden();
});

test('a failure is not an empty list', async ({ page }) => {
  await page.getByLabel('Sample').selectOption('A failure');
  await expect(page.getByRole('alert')).toContainText('The server is busy.');
  await expect(page.getByText('No invoices yet')).toBeHidden();
});

test('all of 50,000 rows can be reached while few are drawn', async ({ page }) => {
  await page.getByLabel('Sample').selectOption('50,000 rows');
  await page.getByLabel('Rows per page').selectOption('All');
  await page.getByText('Showing 1–50,000 of 50,000').scrollIntoViewIfNeeded();
  await expect(page.getByText('INV-50000')).toBeAttached();
  expect(await page.locator('.table-row').count()).toBeLessThan(700);

  await page.getByRole('searchbox').fill('neema inv-49995');
  await expect(page.getByText('Showing 1–1 of 1')).toBeVisible();
});

test('a paged source is asked for each page, filter and search, and a miss keeps the controls', async ({ page }) => {
  await page.getByLabel('Let the server page the rows').check();
  await page.getByRole('row', { name: 'INV-2 ' }).getByRole('checkbox').check();
  await page.getByRole('button', { name: '5', exact: true }).click();
  await expect(page.getByText('Showing 41–45 of 45')).toBeVisible();
  await page.getByRole('row', { name: 'INV-45 ' }).getByRole('checkbox').check();
  await page.getByRole('button', { name: 'Remind' }).click();
  await expect(page.getByText('Reminded INV-2, INV-45.')).toBeVisible();

  await page.getByLabel('Status', { exact: true }).selectOption('Paid');
  await expect(page.getByText('Showing 1–10 of 15')).toBeVisible();
  await page.getByRole('searchbox').fill('Nobody');
  await expect(page.getByText('No matching results.')).toBeVisible();
  await page.getByRole('searchbox').fill('Neema');
  await expect(page.getByText('Showing 1–3 of 3')).toBeVisible();
});
