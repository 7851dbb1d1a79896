/*
 * Checks which figures and papers cover the whole company and which cover the chosen branch alone.
 * The set-up leaves the browser in Head Office while a loan and the larger invoice belong to
 * Arusha, so a figure shows at once which of the two scopes it was drawn from. The first test
 * compares VAT with balance sheet and stock papers, on screen and in the downloads. The second
 * looks for Arusha's records in papers meant for outsiders.
 */
import { read, utils } from '@e965/xlsx';
import { fromMenu, press } from '#e2e/harness/controls.ts';
import { downloadedBy, downloadedText, downloadFrom } from '#e2e/harness/downloads.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { loans } from '#server/microfinance/loans/loan-records.ts';
import { paidOutLoan } from '#server/microfinance/testing/paid-out-loan.ts';
import type { ApiClient } from '#server/platform/api-client.ts';
import { addBranch } from '#server/platform/company/locations.ts';

/** Head Office is chosen in the top bar, and Arusha did most of the trade. */
let arusha: ApiClient;

// The branch has to exist before a client can act in it or the loan can move to it. Sign-in comes
// last and is given the active branch under a key that holds the tenant's id.
test.beforeEach(async ({ company, signInAs }) => {
  const { branchId } = addBranch(company.context, { name: 'Arusha' });
  arusha = company.api.inBranch(branchId);
  loans.update(company.context, paidOutLoan(company.context).loanId, { branchId });
  await signInAs(company, { [`activeBranch:${company.tenantId}`]: company.branchId });
});

test('VAT is that of the whole company, and other papers name the branch that they are of', async ({
  page,
  company,
}) => {
  // Tax at 18% is 162,000 on Head Office's 900,000 and 1,458,000 on Arusha's 8,100,000, which
  // makes 1,620,000 together. The later checks tell the scopes apart by these sums.
  for (const [api, unitPrice] of [
    [company.api, 900_000],
    [arusha, 8_100_000],
  ] as const) {
    const lines = [{ description: 'Cement', quantity: 1, unitPrice, taxRate: 0.18 }];
    await api.post('/api/accounting/invoices', { customerName: 'Juma Builders', status: 'sent', lines });
  }
  const item = { name: 'Rice', itemType: 'goods', standardCost: 50, reorderLevel: 20 };
  await company.api.post('/api/inventory/items', item);
  // Gives back a function and opens no menu yet, so that the download helper can start to listen
  // before the export is chosen.
  const exported = (kind: string) => () => fromMenu(page.getByRole('main'), kind, 'Export');

  await page.goto('/accounting/?report=vat-summary');
  await expect(page.getByRole('group', { name: 'Net VAT' })).toContainText('TSh 1,620,000');
  // A paper for the whole company would mislead if it carried the name of the chosen branch.
  expect(await downloadedText(page, exported('CSV'))).not.toContain('Head Office');
  await page.goto('/filing-pro/');
  // The same 1,620,000, shortened to one decimal of a million.
  await expect(page.locator('#fp-kpi-tax-liabilities')).toContainText('TSh 1.6M');
  await page.goto('/reporting/?tab=export');
  const csvOf = (report: string) =>
    downloadFrom(page.getByRole('region', { name: report }).getByRole('button', { name: 'CSV' }));
  expect((await csvOf('VAT Report')).text).toContain(',1620000');
  expect((await csvOf('Balance Sheet')).name).toContain('balance-sheet-head-office-');

  await page.goto('/accounting/?report=bs');
  // Only Head Office's 162,000 of VAT is owed here. With Arusha's share it would be 1,620,000.
  await expect(page.getByRole('group', { name: 'Total Liabilities' })).toContainText('TSh 162,000');
  expect(await downloadedText(page, exported('CSV'))).toMatch(/"Period","As at .* · Head Office"/);

  await page.goto('/inventory/?report=reorder');
  await expect(page.getByRole('row', { name: /Rice/ })).toContainText('Head Office');
  // The workbook is read back from its bytes, and a missing Summary sheet becomes an empty one, so
  // the match below fails with a plain message.
  const { Sheets } = read((await downloadedBy(page, exported('Excel (.xlsx)'))).bytes);
  expect(utils.sheet_to_csv(Sheets.Summary ?? {})).toMatch(/Period,As of .* · Head Office/);
});

test('the credit bureau and an inspector are told of every branch', async ({ page, company }) => {
  await page.goto('/microfinance/?tab=credit-reports');
  const { bytes } = await downloadedBy(page, () => press(page, 'Credit bureau export'));
  // Takes the first sheet whatever its name. The loan was moved to Arusha in the set-up, so it
  // would be absent if the export kept to the chosen branch.
  expect(utils.sheet_to_csv(Object.values(read(bytes).Sheets)[0] ?? {})).toContain('LN-00001');

  const { vehicleId } = await company.api.post('/api/tarvolt360/vehicles', { plateNumber: 'T 100 AAA' });
  const insurance = { vehicleId, documentType: 'insurance', referenceNumber: 'INS-77', expiresAt: '2099-12-31' };
  // The vehicle is added through the company's own client but its insurance through Arusha's, so
  // the list for Head Office stays empty while the audit pack still shows the paper.
  await arusha.post('/api/tarvolt360/compliance-documents', insurance);
  await page.goto('/tarvolt360/?mode=fleet&tab=compliance');
  await expect(page.getByText('No documents yet.')).toBeVisible();
  await page.getByRole('tab', { name: 'Audit pack' }).click();
  await expect(page.getByRole('row', { name: /INS-77/ })).toContainText('T 100 AAA');
});
