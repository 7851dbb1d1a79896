/*
 * Fills a company's books through server functions, then compares what the statement panels show
 * with the files they export. Amounts are posted to the ledger before the view that should show
 * them is opened or switched to. Downloads are read back as text, so the checks cover their
 * content and not only that a file arrived.
 */
import { today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { downloadedText, downloadFrom } from '#e2e/harness/downloads.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addAccount } from '#server/ledger/accounts.ts';
import { keepSampleBooks, postTransfer } from '#server/reporting/sample-books.ts';

test('the statements agree, and a CSV holds what its panel shows', async ({ page, company }) => {
  await keepSampleBooks(company);
  await page.goto('/ai-cpa/');
  await expect(page.getByRole('group', { name: 'Total Assets' })).toContainText('TSh 5,780,000');
  await expect(page.getByRole('region', { name: 'Trial Balance' })).toContainText('Debits = Credits');
  const balanceSheet = page.getByRole('region', { name: 'Balance Sheet' });
  // The panel groups the digits, while the CSV holds the plain number, so that a spreadsheet can
  // calculate with it.
  expect((await downloadFrom(balanceSheet.getByRole('button', { name: 'CSV' }))).text).toContain(
    'Total Assets,5780000',
  );

  // A spreadsheet would run a name that starts with = as a formula. The export puts an apostrophe
  // in front of it, which the last check looks for.
  addAccount(company.context, { accountCode: '4500', name: '=SUM(A1)' });
  postTransfer(company, ACCOUNT.bank, '4500', 77_000, `${Number(today().slice(0, 4)) - 1}-05-10`);
  await page.getByLabel('Fiscal year').selectOption('previous');
  const income = page.getByRole('region', { name: 'Income Statement' });
  // Index 2 is the third option, counted from 0, and it has to cover 10 May, the day of the
  // posting.
  await income.getByLabel('Period').selectOption({ index: 2 });
  await expect(income.getByRole('row', { name: 'Net Profit' })).toContainText('77,000');
  expect((await downloadFrom(income.getByRole('button', { name: 'CSV' }))).text).toContain("'=SUM(A1),77000");
});

test('all statements are exported together, or the failure is told', async ({ page, company }) => {
  await keepSampleBooks(company);
  const files: string[] = [];
  page.on('download', (file) => files.push(file.suggestedFilename()));
  await page.route('**/api/accounting/trial-balance*', (route) => route.fulfill({ status: 500, json: {} }));
  await page.goto('/ai-cpa/');
  await page.getByRole('button', { name: 'Export All Statements' }).click();
  await expect(page.getByText('Export failed: ')).toBeVisible();

  // The failing route must be lifted before the second try.
  await page.unrouteAll();
  await page.getByRole('button', { name: 'Export All Statements' }).click();
  // Downloads arrive as events, so the list is polled. It has been filling since before the failed
  // try, so exactly three names also prove that the failure left no file behind. Cutting at '-2'
  // keeps the check free of the date.
  await expect
    .poll(() => files.map((name) => name.split('-2')[0]))
    .toEqual(['profit-and-loss', 'balance-sheet', 'trial-balance']);
});

test("the profile document holds an asset's name as text, and pays nobody who has left", async ({ page, company }) => {
  const join = (fullName: string, baseSalary: number, status: string) =>
    company.api.post('/api/hr-payroll/employees', { fullName, baseSalary, status, hiredAt: '2026-01-01' });
  await join('Neema Kileo', 500_000, 'active');
  // This salary must stay out of the document, which is expected to show TSh 500,000 and not
  // 3,500,000.
  await join('Juma Ali', 3_000_000, 'terminated');
  addAccount(company.context, { accountCode: '1530', name: '<b>Lorry</b>' });
  postTransfer(company, '1530', ACCOUNT.capital, 9_000_000);
  // Last year's 40,000 must not count: the page shows only the 15,000 posted today, not 55,000.
  postTransfer(company, ACCOUNT.bank, '2110', 40_000, `${Number(today().slice(0, 4)) - 1}-05-10`);
  postTransfer(company, ACCOUNT.bank, '2110', 15_000);
  await page.goto('/ai-cpa/?tab=company');
  await expect(page.getByRole('main')).toContainText(/Total PAYE Deducted\s*TSh 15,000/);
  await expect(page.getByRole('cell', { name: '<b>Lorry</b>' })).toBeVisible();
  await expect(page.getByRole('main').getByText('Loading…')).toHaveCount(0);
  // The name must be escaped inside the document's XML. The s flag lets the dot run across line
  // breaks between the two finds.
  expect((await downloadFrom(page.getByRole('button', { name: 'DOCX' }))).text).toMatch(/TSh 500,000.*&lt;b>Lorry/s);
  expect((await downloadFrom(page.getByRole('button', { name: 'Export Full Register' }))).name).toBe(
    'fixed-asset-register.txt',
  );
  // The function is global only once the page's script has put it there, so calling it sooner
  // would throw.
  await page.waitForFunction(() => 'cpaExportCSV' in globalThis);
  const table = await downloadedText(page, () => page.evaluate('cpaExportCSV(document.querySelector("td"))'));
  expect(table).toContain('"<b>Lorry</b>","');
});
