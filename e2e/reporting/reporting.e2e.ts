/*
 * Checks the reporting pages against a fixed set of sample books, posted afresh before each test.
 * The tests follow the same figures through the overview, the export cards and a report opened
 * from the hub. One test breaks a single service to see that the rest of the overview stands, and
 * another adds a posting in the year before to prove that the year picker reaches the exports.
 */
import { today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { downloadFrom } from '#e2e/harness/downloads.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { keepSampleBooks, postTransfer } from '#server/reporting/sample-books.ts';

/**
 * Worked out once, when the module loads: a day in 2031 gives 2030.
 */
const lastYear = Number(today().slice(0, 4)) - 1;

test.beforeEach(({ company }) => keepSampleBooks(company));

test("the overview shows the year's results, and keeps the ledger's when the reporting service fails", async ({
  page,
}) => {
  await page.goto('/reporting/');
  await expect(page.getByRole('group', { name: 'Revenue', exact: true })).toContainText('TSh 1,000,000');
  // The amount and the margin are neighbouring elements, so their text runs together without a
  // space. The margin is 600,000 of 1,000,000, or 60%.
  await expect(page.getByRole('group', { name: 'Net Profit' })).toContainText('TSh 600,00060% margin');
  await expect(page.getByRole('region', { name: 'Top Customers' })).toContainText('Mwanza Fresh Fish');

  // Only this one address fails. The reload is needed because the page has already had a good
  // answer.
  await page.route('**/api/reporting/executive-dashboard*', (route) => route.fulfill({ status: 500, json: {} }));
  await page.reload();
  await expect(page.getByText('Failed to load dashboard')).toBeVisible();
  await expect(page.getByRole('region', { name: 'Top Categories' })).toContainText('TSh 1,000,000');
});

test('each card exports its own report, for the chosen year', async ({ page, company }) => {
  // Falls on the last day of the year, the edge of the range. As both reports below come to
  // exactly 77,000, none of this year's postings may leak into them.
  postTransfer(company, ACCOUNT.bank, ACCOUNT.sales, 77_000, `${lastYear}-12-31`);
  const button = (report: string, name = 'CSV') =>
    page.getByRole('region', { name: report }).getByRole('button', { name });
  await page.goto('/reporting/?tab=export');
  expect((await downloadFrom(button('VAT Report'))).text).toContain('180000');
  expect((await downloadFrom(button('Sales Summary', 'Excel'))).name).toMatch(/^sales-summary-.*\.xlsx$/);

  await page.getByLabel('Fiscal year').selectOption(`FY ${lastYear}`);
  expect((await downloadFrom(button('Profit & Loss'))).text).toContain('Net Profit,77000');
  expect((await downloadFrom(button('Cash Flow'))).text).toContain('Closing Cash Balance,77000');
});

test('a business report opens from the hub and has an address of its own', async ({ page }) => {
  await page.goto('/reporting/?tab=reports');
  await page
    .getByRole('main')
    .getByRole('button', { name: /^Sales Report/ })
    .click();
  // The 1,000,000 of revenue with 180,000 of VAT on top.
  await expect(page.getByRole('row', { name: 'Paid' })).toContainText('TSh 1,180,000');
  // Only the address survives a reload, so the report must be named there.
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Sales Report' })).toBeVisible();
});
