/*
 * Drives the payroll screens in a browser, from the estimate through drafts, processing and part
 * payments to payslips and statutory rates. Staff, leave and finished runs are mostly put in place
 * through server functions or API calls, and the page then takes the step under test. Results are
 * read back from the page, the document store, the outbox or a downloaded file. Where a test
 * changes data behind an open page, the page has to be loaded first, because its outdated state is
 * the point.
 */
import { addMonths, startOfMonth, today } from '#contract/calendar-day.ts';
import { popupOf, press, rowAction, rowOf } from '#e2e/harness/controls.ts';
import { downloadedText } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { hire, HR, processPayroll } from '#server/hr-payroll/testing/staff.ts';
import { requestLeave } from '#server/hr-payroll/time/leave.ts';
import { chooseFromMenu } from './steps.ts';

/**
 * A plain day is parsed as midnight UTC, so it is formatted in UTC too. In a zone west of
 * Greenwich, 2026-03-01 would otherwise be labelled February 2026.
 */
const monthName = (day: string) =>
  new Date(day).toLocaleDateString('en-GB', { month: 'long', year: 'numeric', timeZone: 'UTC' });

test('two salaries are estimated, run, processed and paid in two parts', async ({ page, company }) => {
  await hire(company);
  await hire(company, { fullName: 'Rehema Massawe', baseSalary: 1_000_000 });
  await page.goto('/hr-payroll/');
  // The first employee has the default salary of 600,000, so the gross is 1,600,000. Taking off
  // 127,000 and the 10% of 160,000 leaves 1,313,000. The 56,000 (3.5%) and 8,000 (0.5%) do not
  // lower the net.
  await expect(page.locator('#hr-payroll-legend .val')).toHaveText([
    'TSh 1,600,000',
    'TSh 127,000',
    'TSh 160,000',
    'TSh 56,000',
    'TSh 8,000',
    'TSh 1,313,000',
  ]);

  await page.goto('/hr-payroll/?tab=payroll&action=run-payroll');
  await press(page, 'Prepare Payslips');
  await expect(page.getByText('Step 1 of 3.')).toBeVisible();
  await press(page, 'Process Payroll');
  await press(page, 'OK');
  await expect(page.getByRole('row', { name: 'Pending payment' })).toContainText('TSh 1,313,000');

  // A locator looks its element up anew on each use, so this one serves both times the dialog is
  // opened.
  const payment = page.getByRole('dialog', { name: 'Salary Payment' });
  async function pay(amount: string) {
    await payment.getByLabel('Amount').fill(amount);
    await rowAction(payment, 'Approve Payment');
  }

  await press(page, 'View');
  await press(page, 'Approve Payment');
  // 500,000 of 1,313,000 leaves 813,000 outstanding. A part payment alone puts nothing in the
  // books.
  await pay('500000');
  await expect(page.getByRole('row', { name: 'Partly paid' })).toBeVisible();
  expect(documents.list(company.context)).toEqual([]);

  await press(page, 'View');
  await press(page, 'Approve Payment');
  // One shilling more than the remaining 813,000 is refused. The dialog stays open, so the exact
  // amount can follow in it.
  await pay('813001');
  await expect(payment.getByRole('alert')).toHaveText('Amount exceeds outstanding balance');
  await pay('813000');
  await expect(page.getByText('Salary payment approved and recorded in Expenses')).toBeVisible();
  await expect(page.getByRole('cell', { name: 'Paid', exact: true })).toBeVisible();
  // The two parts arrive as a single expense of the full net, 500,000 + 813,000.
  expect(documents.list(company.context)).toMatchObject([{ documentType: 'expense', totalAmount: 1_313_000 }]);

  await page.goto('/accounting/?tab=expenses');
  await rowAction(rowOf(page, 'Staff salaries'), 'Edit');
  await choose(page.getByRole('combobox', { name: 'Paid From' }), 'Mobile Money');
  await press(page, 'Update Expense');
  await expect(rowOf(page, 'Staff salaries')).toContainText('Mobile Money');
});

test('a half-paid run is cancelled, and its month starts anew with the typed figures', async ({ page, company }) => {
  // Nobody worked last month, which would come first in the first half of this one.
  const hiredAt = startOfMonth(today());
  const { employeeId } = await hire(company, { hiredAt });
  await hire(company, { fullName: 'Rehema Massawe', hiredAt });
  // The figure given for the employee's id comes back below as that employee's Other Deductions.
  const run = processPayroll(company, { [employeeId]: 45_000 });
  await page.goto('/hr-payroll/?tab=payroll');
  await press(page, 'View');
  // Another member approves a payment meanwhile.
  await company.api.post(`${HR}/payroll-runs/${run.payrollRunId}/pay`, { amount: 100_000 });
  // This page was loaded before the 100,000 was approved, yet the question has to mention it.
  await press(page, 'Cancel Run');
  const question = page.locator('.overlay-question');
  await expect(question).toContainText('TSh 100,000 of it is approved as paid, and not in the books yet.');
  await expect(question).toContainText("The amounts typed for it return in the month's next run.");
  await press(page, 'OK');
  await expect(page.getByRole('cell', { name: 'Cancelled' })).toBeVisible();

  await press(page, 'Run Payroll');
  const form = page.getByRole('dialog', { name: 'Run Payroll' });
  const typed = form.getByLabel('Other Deductions: Asha Mrisho');
  await expect(typed).toHaveValue('45,000');
  const month = form.getByLabel('Month');
  // Read from the form itself, so the way back to this month needs no date arithmetic.
  const ownMonth = await month.innerText();
  await form.getByLabel('Allowances: Asha Mrisho').fill('20000');
  // A typed allowance goes along to another month. The 45,000 belongs to the month of the
  // cancelled run, so it disappears for the next month and returns with its own.
  await choose(month, monthName(addMonths(today(), 1)));
  await expect(form.getByLabel('Allowances: Asha Mrisho')).toHaveValue('20,000');
  await expect(typed).not.toHaveValue('45,000');
  await choose(month, ownMonth);
  await expect(typed).toHaveValue('45,000');
  await form.getByLabel('Allowances: Asha Mrisho').fill('0');
  await typed.fill('50000');
  // Filtering hides the row but must keep what was typed in it. Enter in the search box must not
  // submit the form either, or the dialog would be gone before the checks that follow.
  await form.getByRole('searchbox').fill('Rehema');
  await expect(typed).toBeHidden();
  await form.getByRole('searchbox').press('Enter');
  await form.getByRole('searchbox').fill('');
  await expect(typed).toHaveValue('50,000');
  await expect(form).toContainText('Fewer than ten employees?');
  await press(form, 'Prepare Payslips');
  await expect(page.getByText('Step 1 of 3.')).toBeVisible();

  // The cancelled run had 100,000 approved for the same month, which a full bank list would pay
  // again. The question names the amount and that run before the file is made.
  await chooseFromMenu(page, 'Export', 'Bank payment list');
  await expect(question).toContainText(`TSh 100,000 was already paid`);
  await expect(question).toContainText(run.payrollRunNumber);
  expect(await downloadedText(page, () => press(question, 'OK'))).toContain('Asha Mrisho');
});

test('in the first half of a month payroll opens on the last one, and leads to its draft', async ({
  page,
  company,
}) => {
  const lastMonth = addMonths(startOfMonth(today()), -1);
  await hire(company);
  // Sets the clock of the page, not that of the server or of this test. At 09:00 with +03:00 it is
  // 06:00 in UTC, so both agree on the first of the month.
  await page.clock.setFixedTime(`${startOfMonth(today())}T09:00:00+03:00`);
  await page.goto('/hr-payroll/?tab=payroll&action=run-payroll');
  const form = page.getByRole('dialog', { name: 'Run Payroll' });
  const month = form.getByLabel('Month');
  await expect(month).toHaveText(monthName(lastMonth));
  // An allowance may be negative: 600,000 - 60,000 gives the 540,000 in the row.
  await form.getByLabel('Allowances: Asha Mrisho').fill('-60000');
  await press(form, 'Prepare Payslips');
  await expect(page.getByRole('row', { name: 'Asha Mrisho' })).toContainText('540,000');
  await page.keyboard.press('Escape');

  // Last month now has a draft, so the form opens on the current month and offers the draft
  // through a button.
  await press(page, 'Run Payroll');
  await expect(month).toHaveText(monthName(today()));
  await form.getByText('Still a draft:').getByRole('button').click();
  await expect(form).toBeHidden();
  await expect(page.getByText('Step 1 of 3.')).toBeVisible();
});

test('a salary corrected while its payroll is a draft is shown before it is processed', async ({ page, company }) => {
  const { employeeId } = await hire(company, { baseSalary: 6_000_000 });
  await company.api.post(`${HR}/payroll-runs`, { month: today().slice(0, 7) });
  await page.goto('/hr-payroll/?tab=payroll');
  await press(page, 'View');
  await expect(page.getByRole('row', { name: 'Asha Mrisho' })).toContainText('6,000,000');
  await company.api.put(`${HR}/employees/${employeeId}`, { baseSalary: 600_000 });
  // The page still shows 6,000,000 while the salary is already 600,000. The first attempt
  // therefore leaves the run unprocessed and shows the new net of 516,000; the second, made on
  // figures that were seen, goes through.
  await press(page, 'Process Payroll');
  await press(page, 'OK');
  await expect(page.getByText('These figures have changed meanwhile.')).toBeVisible();
  await expect(page.getByRole('row', { name: 'Asha Mrisho' })).toContainText('516,000');
  await press(page, 'Process Payroll');
  await press(page, 'OK');
  await expect(page.getByRole('row', { name: 'Pending payment' })).toContainText('TSh 516,000');
});

test('payroll names a suspended employee, and unpaid leave that comes after it', async ({ page, company }) => {
  const asha = await hire(company);
  await hire(company, { fullName: 'Rehema Massawe', status: 'suspended' });
  // The run has to be processed before the leave is approved, since the warning below depends on
  // it.
  processPayroll(company);
  await page.goto('/hr-payroll/?tab=payroll');
  await press(page, 'View');
  await expect(page.getByText('Not paid: Rehema Massawe (Suspended).')).toBeVisible();

  const day = today();
  requestLeave(company.context, asha, { leaveType: 'unpaid', startDate: day, endDate: day });
  await page.goto('/hr-payroll/?tab=leave');
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Approve');
  await expect(page.getByText('Payroll is already processed for')).toBeVisible();
  // The warning does not block the approval; OK carries it through.
  await press(page, 'OK');
  await expect(page.getByText('Leave request approved')).toBeVisible();
});

test('payslips are sent only once their notice is switched on, and can be printed and exported', async ({
  page,
  company,
}) => {
  // The tenant id gives each company its own address, by which its messages can be picked out of
  // the outbox.
  const email = `asha-${company.tenantId}@example.test`;
  await hire(company, { email });
  await hire(company, { fullName: 'Said Mfaume' });
  processPayroll(company);
  // A function, because the outbox is read both before and after the sending.
  const sent = () => company.context.outbox.messages().filter(({ to }) => to === email);
  await page.goto('/hr-payroll/?tab=payroll');
  await press(page, 'View');

  // Cancel leaves the notice off and nothing goes out, while OK sends the payslips. The second
  // employee was hired without an address, hence the one without contact details.
  await press(page, 'Send Payslips');
  await press(page, 'Cancel');
  await expect(page.getByText('Not sent — switched off in Settings')).toBeVisible();
  expect(sent()).toEqual([]);
  await press(page, 'Send Payslips');
  await press(page, 'OK');
  await expect(page.getByText('Payslips sent to 1 employee(s) · 1 had no contact details')).toBeVisible();
  expect(sent()[0]?.text).toContain('Net pay: TSh 516,000');

  // 10% of 600,000 is 60,000 for the employee and as much for the employer, 120,000 together.
  expect(await downloadedText(page, () => chooseFromMenu(page, 'Export', 'NSSF schedule'))).toContain(
    'Asha Mrisho,,600000,60000,60000,120000',
  );
  const payslip = await popupOf(page, () => press(page.getByRole('row', { name: 'Asha Mrisho' }), 'Print'));
  await expect(payslip.locator('.ps-net')).toContainText('516,000');
});

test('rates, the NSSF share and a wording are saved, and a failed switch goes back', async ({ page, company }) => {
  await page.goto('/hr-payroll/?tab=payroll');
  await press(page, 'Statutory Rates');
  await expect(page.getByLabel('SDL')).toHaveValue('3.5');
  // Rates are typed in percent and kept as fractions: 0.6 becomes 0.006, and the untouched 3.5 is
  // 0.035.
  await page.getByLabel('WCF').fill('0.6');
  await press(page, 'Save Rates');
  await expect(page.getByText('Statutory rates saved')).toBeVisible();

  await page.goto('/hr-payroll/?tab=messages');
  await page.getByText("Pay only the employer's 10%").click();
  await expect(page.getByText('NSSF: only your share will be paid')).toBeVisible();
  expect(await company.api.get(`${HR}/statutory/defaults`)).toMatchObject({
    wcfRate: 0.006,
    sdlRate: 0.035,
    nssfEmployeeShare: 'not_withheld',
  });

  await page.getByRole('button', { name: 'Edit wording' }).first().click();
  // The curly apostrophe is outside the basic SMS alphabet and forces Unicode. The count is made
  // on the filled-in text: 9 characters, a space and the 11 of the amount make 21.
  await page.getByLabel('SMS text').fill('Mshahara’ ');
  await press(page, 'Net pay');
  await expect(page.getByText('Mshahara’ TSh 516,000')).toBeVisible();
  await expect(page.getByText('21 characters · 1 SMS · “’” makes it Unicode (70 per SMS)')).toBeVisible();
  await press(page, 'Save wording');
  await expect(page.getByText('Your wording')).toBeVisible();

  // Registered last, so the earlier saves still reach the server. The switch must fall back to off
  // when the 500 arrives.
  await page.route('**/notification-settings/*', (route) =>
    route.fulfill({ status: 500, json: { error: 'internal_error' } }),
  );
  await page.getByRole('switch', { name: 'Payslip notices' }).click();
  await expect(page.getByText('Could not change that setting')).toBeVisible();
  await expect(page.getByRole('switch', { name: 'Payslip notices' })).not.toBeChecked();
});
