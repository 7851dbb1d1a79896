/*
 * Drives the microfinance screens in a browser and checks that reports, forms and exports agree
 * with loans seeded on the server. Records are laid down through server helpers or posted over the
 * API, then a report is started and its text is read from the one preview element, while exports
 * are checked from their downloaded bytes. The expected amounts follow from the seeded loans, so a
 * change in those helpers changes the numbers here. Within a test the order counts, because
 * filters, history rows and an open preview carry over from one step to the next.
 */
import { read, utils } from '@e965/xlsx';
import type { Page } from '@playwright/test';
import { formatDayFirst, today } from '#contract/calendar-day.ts';
import type { Branch } from '#contract/company/location.ts';
import type { Loan, ScheduleLine } from '#contract/microfinance/loans/loan.ts';
import { openTab, press, rowAction, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { loans } from '#server/microfinance/loans/loan-records.ts';
import { applications } from '#server/microfinance/records.ts';
import { approvedApplication, paidOutLoan } from '#server/microfinance/testing/paid-out-loan.ts';
import { twoLoans } from '#server/microfinance/testing/two-loans.ts';

const paperOf = (page: Page) => page.locator('#mfRptBody');
const figureOf = (page: Page, label: string) => paperOf(page).locator('.mf-rpt-kpi', { hasText: label });
/**
 * Flattens all sheets into one list of rows. With `header: 1` each row is an array of cell values,
 * so a test can look for a row without knowing its sheet or position.
 */
const cellsOf = (workbook: Buffer) =>
  Object.values(read(workbook).Sheets).flatMap((sheet) => utils.sheet_to_json(sheet, { header: 1 }));

async function openReport(page: Page, category: string, title: string) {
  await page.locator('#mfRptRail').getByRole('button', { name: category }).click();
  await page.locator('#mfRptGrid').getByRole('button', { name: title }).click();
}

async function closePreview(page: Page) {
  await page.keyboard.press('Escape');
  // Every report is read through the same locator, so without this wait the next check could read
  // the paper of the last one.
  await expect(paperOf(page)).toBeHidden();
}

test('a report agrees on screen, in Excel and by e-mail, and follows the filters', async ({ page, company }) => {
  await twoLoans(company);
  await page.goto('/microfinance/?tab=reports');
  await openReport(page, 'Business', 'Portfolio Overview');
  // The values must match in number and order. The two loans come to 1,200,000, and 200,000 of the
  // 212,000 paid went off the balance, leaving 1,000,000. The 60% is the 600,000 still out on the
  // late loan.
  await expect(paperOf(page).locator('.mf-rpt-kpi-value')).toHaveText([
    '2',
    '2',
    'TSh 1,200,000',
    'TSh 212,000',
    'TSh 1,000,000',
    '60%',
    'TSh 0',
  ]);

  const preview = page.locator('#mfRptModal');
  const workbook = await downloadedBy(page, () => press(preview, 'Excel'));
  // Amounts are compared as numbers, but the share is the text 60%, as on screen.
  expect(cellsOf(workbook.bytes)).toEqual(
    expect.arrayContaining([
      ['Total collected', 212_000],
      ['PAR > 30', '60%'],
      ['Active', 2, 1_200_000, 1_000_000],
    ]),
  );
  const pdf = await downloadedBy(page, () => press(preview, 'PDF'));
  // A PDF begins with these four characters, so the check tells a real document from other content
  // saved under the right name.
  expect([pdf.name, pdf.bytes.toString('latin1', 0, 4)]).toEqual([`biz.portfolio_overview_${today()}.pdf`, '%PDF']);
  await press(preview, 'Email');
  await page.getByRole('textbox').last().fill('board@example.com');
  await page.keyboard.press('Enter');
  await expect(toastOf(page).last()).toContainText('Sent.');
  // The outbox is read once, without retrying, so the toast has to be awaited first.
  expect(company.context.outbox.messages().at(-1)?.text).toContain('GLP (outstanding): TSh 1,000,000');
  await press(preview, 'Preview');
  await expect(paperOf(page).locator('canvas')).toHaveCount(1);
  await closePreview(page);

  await press(page, 'Filters');
  await page.getByLabel('Days in Arrears').fill('31');
  await page.getByLabel('Preset name').fill('Late');
  await press(page, 'Save preset');
  await press(page, 'Apply');
  await openReport(page, 'Arrears & Risk', 'Arrears Follow-up');
  await expect(paperOf(page)).toContainText('Days in Arrears ≥: 31');
  await expect(rowOf(page, 'Kileo')).toContainText('Demand letter');
  await closePreview(page);

  // The filter of 31 days applied above still holds for this report, which leaves one of the two
  // loans.
  await openReport(page, 'Custom', 'Run report');
  await expect(figureOf(page, 'Rows shown')).toContainText('1');
  await closePreview(page);
  // The row looked for here was left by the PDF export earlier in this test.
  await page.locator('#mfRptRail').getByRole('button', { name: 'History' }).click();
  await expect(rowOf(page, 'export_pdf')).toContainText('biz.portfolio_overview');

  await openTab(page, 'Downloads');
  const payments = await downloadedBy(page, () => page.getByRole('button', { name: 'Payments & Collections' }).click());
  expect(cellsOf(payments.bytes)).toContainEqual(['Total collected', 212_000]);
  // The reversed payment is listed but not counted: the total stays 212,000, not 262,000.
  expect(cellsOf(payments.bytes)).toContainEqual(expect.arrayContaining([50_000, 'Reversed']));
});

test('a report is not made from records that failed to load', async ({ page, company }) => {
  await twoLoans(company);
  // Set before the page is opened, so that its first request for payments already fails.
  await page.route('**/api/mf/payments?*', (route) =>
    route.fulfill({ status: 400, json: { message: 'No payments today.' } }),
  );
  await page.goto('/microfinance/?tab=reports');
  await openReport(page, 'Business', 'Cash Position');
  await expect(toastOf(page).last()).toContainText('Error: No payments today.');
  // A preview that has not opened yet is hidden too, so this proves something only after the error
  // toast has appeared.
  await expect(paperOf(page)).toBeHidden();
});

test('a branch’s report holds its loans while the top bar shows another branch', async ({
  page,
  company,
  signInAs,
}) => {
  const { api, context, tenantId } = company;
  // Read before Moshi is added, so the first branch is certainly another one.
  const [home] = (await api.get<{ branches: Branch[] }>('/api/tenants/branches')).branches;
  await api.post('/api/tenants/branches', { name: 'Moshi' });
  const { branches } = await api.get<{ branches: Branch[] }>('/api/tenants/branches');
  const moshi = branches.find(({ name }) => name === 'Moshi');
  // The loan is moved by writing to its record, which leaves the home branch without it. A report
  // that followed the top bar would miss its 600,000.
  loans.update(context, paidOutLoan(context).loanId, { branchId: moshi?.branchId });
  await signInAs(company, { [`activeBranch:${tenantId}`]: home?.branchId ?? '' });
  await page.goto('/microfinance/?tab=settings');
  await openTab(page, 'Branches');
  await rowAction(rowOf(page, 'Moshi'), 'Profile');
  await openTab(page, 'Reports');
  await press(topDialog(page).locator('.card', { hasText: 'Cash Position' }), 'Preview');
  await expect(figureOf(page, 'Disbursed')).toContainText('TSh 600,000');
  await expect(paperOf(page).locator('.mf-rpt-sub')).toContainText('Branch: Moshi');
});

test('a branch’s report holds none of the others’ applications while the top bar shows all branches', async ({
  page,
  company,
}) => {
  const { api, context } = company;
  await api.post('/api/tenants/branches', { name: 'Moshi' });
  const { branches } = await api.get<{ branches: Branch[] }>('/api/tenants/branches');
  // This application goes to Moshi, while the one for Kileo below stays where it was made. With
  // all branches in the top bar, only the report's own filter can part them.
  const { applicationId } = approvedApplication(context);
  applications.update(context, applicationId, { branchId: branches.find(({ name }) => name === 'Moshi')?.branchId });
  approvedApplication(context, { lastName: 'Kileo' });
  await page.goto('/microfinance/?tab=reports');
  await press(page, 'Filters');
  await choose(topDialog(page).getByLabel('Branch'), 'Moshi');
  await press(topDialog(page), 'Apply');
  await openReport(page, 'Loans', 'All Applications');
  await expect(paperOf(page)).toContainText('Branch: Moshi');
  await expect(paperOf(page)).toContainText('Asha Mrisho');
  // An empty paper would pass this at once, so the checks above first wait for the report to be
  // filled.
  await expect(paperOf(page)).not.toContainText('Kileo');
});

test('a standing order begins on a day to come, with all that is owed by then', async ({ page, company }) => {
  const { context, api } = company;
  // Rescheduling replaces the terms, so the expected day and sum are read back from the schedule
  // instead of being written here.
  const moved = paidOutLoan(context, { daysAgo: 20 });
  const terms = { duration: 6, durationUnit: 'months', interestRatePerAnnum: 24, reason: 'Flood' };
  await api.post(`/api/mf/loans/${moved.loanId}/reschedule`, terms);
  const pay = ({ loanId }: Loan, amount: number) =>
    api.post('/api/mf/payments', { loanId, amount, method: 'cash', paymentDate: today() });
  // Of the three instalments of 212,000, the first is past due and only 100,000 is paid. By the
  // second due day 2 × 212,000 − 100,000 = 324,000 is owed.
  const late = paidOutLoan(context, { daysAgo: 45, lastName: 'Kileo' });
  await pay(late, 100_000);
  // Paying 212,000 settles the first instalment ahead of its day, so the deduction has to begin
  // with the second line.
  const ahead = paidOutLoan(context, { lastName: 'Lyimo' });
  await pay(ahead, 212_000);
  // After 120 days no instalment is still to come, so the form leaves the day as a blank line and
  // asks for the whole 3 × 212,000 = 636,000.
  paidOutLoan(context, { daysAgo: 120, lastName: 'Massawe' });
  // Gives a schedule line in the wording of the printed form. The index counts from 0, so 1 is the
  // second instalment.
  const lineOf = async ({ loanId }: Loan, index: number) => {
    const { schedule = [] } = await api.get<{ schedule?: ScheduleLine[] }>(`/api/mf/loans/${loanId}/schedule`);
    const { dueDate, total = 0 } = schedule[index] ?? {};
    return { day: formatDayFirst(dueDate), sum: `TSh ${total.toLocaleString('en-US')}` };
  };

  async function expectFirstPayment(lastName: string, form: string, text: string | RegExp) {
    await page.goto('/microfinance/?tab=clients');
    await rowAction(rowOf(page, lastName), 'Print forms');
    await topDialog(page).getByRole('button', { name: form, exact: true }).click();
    // A click needs exactly one match, so this also fails if the picker offers more than one loan.
    await page.locator('#mfRptPickerOverlay').getByRole('listitem').getByRole('button').click();
    // Takes the value directly after its label. A string must equal the whole text, so the day
    // alone, as expected for Lyimo, means that no sum is printed.
    await expect(paperOf(page).locator('dt', { hasText: 'First payment' }).locator('+ dd')).toHaveText(text);
  }
  const first = await lineOf(moved, 0);
  await expectFirstPayment('Mrisho', 'Standing Order', `${first.day} · ${first.sum}`);
  await expectFirstPayment('Kileo', 'Salary Deduction', `${(await lineOf(late, 1)).day} · TSh 324,000`);
  await expectFirstPayment('Lyimo', 'Employer Deduction', (await lineOf(ahead, 1)).day);
  await expectFirstPayment('Massawe', 'Standing Order', /^_+ · TSh 636,000$/);
});

test('a client’s forms are filled from the records, and ask only among their loans', async ({ page, company }) => {
  const { late } = await twoLoans(company);
  await page.goto('/microfinance/?tab=clients');
  await rowAction(rowOf(page, 'Kileo'), 'Print forms');
  await topDialog(page).getByRole('button', { name: 'Loan Agreement' }).click();
  const offered = page.locator('#mfRptPickerOverlay').getByRole('listitem');
  // The company has two loans, but only the one belonging to Kileo may be offered.
  await expect(offered).toHaveCount(1);
  await offered.getByRole('button').click();
  await expect(paperOf(page)).toContainText(late.loanNumber);
  await expect(paperOf(page)).toContainText('TSh 636,000');
  const { name } = await downloadedBy(page, () => press(page.locator('#mfRptModal'), 'PDF'));
  expect(name).toMatch(/^loan_agreement_TEST-\d+_[\d-]{10}\.pdf$/);
});

test('this month’s return waits for the head office, then is generated, saved and submitted', async ({
  page,
  company,
}) => {
  await twoLoans(company);
  await page.goto('/microfinance/?tab=bot-returns');
  // The first attempt is made without a head-office location and must end in the notice, not in
  // the form for the period.
  await screenAction(page, 'Generate return');
  await expect(page.getByText('Head-office location required')).toBeVisible();
  await press(page, 'Open Settings');
  await expect(page.locator('#hq-location-block')).toHaveCSS('outline-style', 'solid');
  await expect(page.locator('#hq-location-block')).toBeInViewport({ ratio: 0.9 });
  await page.goto('/microfinance/?tab=bot-returns');

  // The returns screen is already open and is not reloaded after this call, so the next attempt
  // has to work with settings changed behind it.
  await company.api.patch('/api/tenants/settings', {
    mfInstitutionName: 'Imara Mikopo',
    mfHqRegion: 'Arusha',
    mfHqDistrict: 'Meru',
  });
  await screenAction(page, 'Generate return');
  // Keeps the year and month, as in 2025-03 from 2025-03-14. The same text fills the period and
  // finds the row afterwards.
  const month = today().slice(0, 7);
  await page.locator('#bot-period').fill(month);
  await press(topDialog(page), 'Generate');
  const row = rowOf(page, month);
  await expect(row).toContainText('TSh 1,000,000');
  await expect(row.locator('[data-tone="danger"]')).toHaveText('60%');

  const { bytes } = await downloadedBy(page, () => rowAction(row, 'Excel'));
  // The late loan's 600,000 at 25 percent makes a provision of 150,000. The name comes from the
  // settings saved above.
  expect(cellsOf(bytes)).toEqual(
    expect.arrayContaining([
      ['Name', 'Imara Mikopo'],
      ['Substandard', 1, 600_000, 25, 150_000],
    ]),
  );
  await rowAction(row, 'Submit BOT');
  await press(page, 'Submit');
  await expect(row).toContainText('Submitted');

  await page.goto('/microfinance/?tab=reports');
  await openTab(page, 'Analytics');
  await choose(page.getByRole('combobox', { name: 'Report', exact: true }), 'Collection Report');
  await press(page, 'Generate report');
  // Only the confirmed payment counts; the reversed 50,000 is in neither the sum nor the number.
  await expect(topDialog(page)).toContainText('totaled TSh 212,000 across 1 confirmed');
  const word = await downloadedBy(page, () => press(page, 'Export Word'));
  // A .docx file is a ZIP archive, and those begin with PK.
  expect([word.name, word.bytes.toString('latin1', 0, 2)]).toEqual([
    expect.stringMatching(/^collection_report_.*\.docx$/),
    'PK',
  ]);
});
