/*
 * Follows filings from their entry through the dashboard into the history, and checks the
 * neighbouring screens for tax, calendar and uploaded papers. Due dates are counted from today, so
 * the expected figures hold on whatever day the tests run. The first test builds on its own order:
 * each filing that is marked changes the share on time that is read next.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { press, rowAction, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { downloadedText } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';

/**
 * Turns year-month-day into day/month/year, the form in which the date field is filled.
 */
const dayFirst = (days: number) => addDays(today(), days).split('-').toReversed().join('/');

test('filings are tracked from their deadline into the history', async ({ page, company: _company }) => {
  const main = page.getByRole('main');
  // Waits until the row has left the open filings, which shows that the save went through, and
  // ends on the dashboard, where the callers read the new share.
  async function file(type: string) {
    await page.goto('/filing-pro/?tab=filings');
    await rowAction(rowOf(page, type), 'Mark filed');
    await press(topDialog(page), 'Save');
    await expect(rowOf(page, type)).toHaveCount(0);
    await page.goto('/filing-pro/?tab=dashboard');
  }

  await page.goto('/filing-pro/');
  await expect(main).toContainText('No filing has been entered yet.');
  // One filing is three days overdue, one is due in five days and so comes next, and one lies far
  // enough ahead to be neither.
  for (const [type, days] of [
    ['PAYE', -3],
    ['VAT', 5],
    ['SDL', 40],
  ] as const) {
    await main.getByRole('button', { name: 'New Filing', exact: true }).first().click();
    await page.getByLabel('Filing Type').fill(type);
    await page.getByLabel('Due Date').fill(dayFirst(days));
    await press(topDialog(page), 'Save');
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
  for (const text of ['Next: VAT', '1 overdue', '5 days']) await expect(main).toContainText(text);

  // A failed request for overdue filings must not be shown as good news. VAT is awaited first, so
  // the absence is checked on a screen that has loaded.
  await page.route('**/api/filing-pro/overdue?*', (route) => route.fulfill({ status: 503, json: {} }));
  await page.reload();
  await expect(main.getByRole('button', { name: /VAT/ })).toBeVisible();
  await expect(main).not.toContainText('Nothing is overdue');
  await page.unroute('**/api/filing-pro/overdue?*');

  await file('PAYE');
  // PAYE was filed three days late, so 0 of 1 is on time; VAT, five days early, makes it 1 of 2,
  // or 50%. The exact match keeps 0% from being found inside 50%.
  await expect(main.getByText('0% on time', { exact: true })).toBeVisible();
  await file('VAT');
  await expect(main).toContainText('50% on time');

  await page.goto('/filing-pro/?tab=history');
  await expect(rowOf(page, 'VAT')).toBeVisible();
  const lines = (await downloadedText(page, () => press(main, 'Export'))).split('\n');
  // Exactly three lines: the unfiled SDL stays out, and no empty line follows the last one.
  expect(lines).toEqual([
    'Filing Type,Period,Filed On,Amount,Filed By,Reference,Status',
    expect.stringMatching(/^"PAYE"/u),
    expect.stringMatching(/^"VAT"/u),
  ]);
});

test('the tax card reads the books, and a task of the calendar reaches Teamwork', async ({ page, company }) => {
  const { api } = company;
  company.addMember({ fullName: 'Neema Kweka', roles: ['accountant'] });
  await api.post('/api/filing-pro/filings', { filingType: 'VAT', dueDate: today() });
  // The tax is 1 × 1,000,000 × 0.18 = 180,000, shown as 180K.
  const lines = [{ description: 'Audit', quantity: 1, unitPrice: 1_000_000, taxRate: 0.18 }];
  await api.post('/api/accounting/invoices', { customerName: 'Kili Ltd', status: 'sent', lines });
  await page.goto('/filing-pro/');
  await expect(page.getByRole('main')).toContainText('VAT Payable: TSh 180K');

  await page.goto('/filing-pro/?tab=calendar');
  await page.locator(`[data-day="${today()}"] .month-number`).click();
  await page.getByText('Create a new task for').click({ force: true });
  const form = topDialog(page);
  await form.getByLabel('Title').fill('Collect receipts');
  await choose(form.getByLabel('Filing'), 'VAT');
  await choose(form.getByLabel('Assign To'), 'Neema');
  await press(form, 'Save');
  await expect(page.getByText('Task synced to Teamwork')).toBeVisible();
  expect(await api.get('/api/teamwork/tasks')).toMatchObject({
    tasks: [{ description: 'Collect receipts (Filing: VAT)', assignedToName: 'Neema Kweka' }],
  });
});

test('a paper is uploaded and renamed', async ({ page, company: _company }) => {
  await page.goto('/filing-pro/?tab=uploaded-docs');
  // Both papers have the same type and content, so only the name can decide that notes.txt is
  // refused and staff.csv is taken.
  const paper = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from('a,b') });
  await page.locator('#ud-file-input').setInputFiles([paper('notes.txt'), paper('staff.csv')]);
  await expect(page.getByText('Unsupported file type: notes.txt')).toBeVisible();
  await rowAction(rowOf(page, 'staff.csv'), 'Rename');
  await page.getByRole('textbox').fill('Staff list');
  await page.keyboard.press('Enter');
  await expect(rowOf(page, 'Staff list')).toBeVisible();
});
