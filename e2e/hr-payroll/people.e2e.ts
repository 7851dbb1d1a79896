/*
 * Covers the life of an employee record in the browser: adding, editing, raising pay, leave,
 * departments, settlement, termination and the login that goes with it. Tests prepare records
 * through server functions or the API, act in the page, and check the page, the API or an exported
 * file. Two tests replace the HR replies altogether, to show how the pages bear a refusal and
 * records with few fields. Dialogs lie on top of each other here, so many steps address the
 * topmost one, and closing a dialog in time matters to the step after it.
 */
import { formatDayFirst, today } from '#contract/calendar-day.ts';
import { rolesSettingKey } from '#contract/hotel/roles.ts';
import { fromMenu, openTab, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { downloadedText } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { hire, hireWithLogin, HR } from '#server/hr-payroll/testing/staff.ts';
import { approveLeave, leaveRequests, requestLeave } from '#server/hr-payroll/time/leave.ts';

test('an employee is added, edited, given a raise, exported and deleted', async ({ page, company }) => {
  // The name starts with an equals sign and contains quotes for the sake of the export at the end,
  // and the salary of 0 shows how a missing figure is written there.
  await hire(company, { fullName: '=Baraka "B"', baseSalary: 0 });
  await page.goto('/hr-payroll/?tab=employees');
  await press(page.getByRole('main'), 'Add Employee');
  // The title pattern lets one locator serve both adding and editing.
  const form = page.getByRole('dialog', { name: /^(Add|Edit) Employee$/ });
  // The first employee took 00001, so the form proposes the next number.
  await expect(form.getByLabel('Employee Number')).toHaveValue(/^EMP-\d{4}-00002$/);
  await form.getByLabel('Full Name').fill('Asha Mrisho');
  await form.getByLabel('Department').fill('Sales');
  await form.getByLabel('Base Salary').fill('600000');
  await press(form, 'Add Employee');

  await page.getByRole('cell', { name: 'Asha Mrisho' }).click();
  const detail = page.getByRole('dialog', { name: 'Asha Mrisho' });
  await press(detail, 'Edit');
  await choose(form.getByLabel('Reports To'), 'Baraka');
  await press(form, 'Save Changes');
  await expect(detail).toContainText('=Baraka "B"');
  // Typing a department into the employee form was enough to create it.
  expect(await company.api.get(`${HR}/departments`)).toMatchObject({ departments: [{ name: 'Sales' }] });

  await fromMenu(topDialog(page), 'Adjust Salary');
  // Submitting the salary as it stands is refused, so an adjustment without a change is not saved.
  await press(page, 'Update Salary');
  await expect(page.getByText('Salary is unchanged.')).toBeVisible();
  await page.getByLabel('New Base Salary').fill('650000');
  await press(page, 'Update Salary');
  await expect(detail).toContainText('TSh 650,000');

  await fromMenu(topDialog(page), 'Delete');
  // The last button of the question is the one that confirms.
  await page.getByRole('alertdialog').getByRole('button').last().click();
  await expect(detail).toBeHidden();
  // Without the m flag, ^ and $ span the whole text, so the header and one row are all there may
  // be and the deleted employee is gone. The leading apostrophe stops a spreadsheet from reading
  // the name as a formula, inner quotes are doubled, and the salary of 0 is left empty.
  expect(await downloadedText(page, () => press(page, 'Export CSV'))).toMatch(
    /^Name,Employee Number,Department,Job Title,Base Salary,Status\n"'=Baraka ""B""","EMP-\d{4}-00001","","","","active"$/,
  );
});

test('a profile shows cancelled leave as cancelled, keeps a checklist and works out a settlement', async ({
  page,
  company,
}) => {
  const employee = await hire(company, { baseSalary: 520_000, hiredAt: '2020-03-01' });
  const { leaveRequestId } = requestLeave(company.context, employee, {
    leaveType: 'sick',
    startDate: '2026-03-02',
    endDate: '2026-03-03',
  });
  // The status is written straight to the store, so the profile is tested on a cancelled request
  // without going through the cancelling itself.
  leaveRequests.update(company.context, leaveRequestId, { status: 'cancelled' });
  await page.goto(`/hr-payroll/?tab=employees&employee=${employee.employeeId}`);
  await openTab(page, 'Leave History');
  await expect(page.getByRole('row', { name: 'Sick' })).toContainText('Cancelled');

  await fromMenu(topDialog(page), 'Checklists');
  await press(page, 'Start Onboarding Checklist');
  await page.getByLabel('Sign the employment contract').check();
  // One of eight is 12.5%, shown rounded up as 13%.
  await expect(page.getByText('1/8 (13%)')).toBeVisible();
  // Closes the checklist, so that the topmost dialog is the profile again and its menu can be
  // opened.
  await page.keyboard.press('Escape');

  await fromMenu(topDialog(page), 'Final Settlement');
  // The last day counts as served: from 2020-03-01 to 2023-02-28 makes three full years, although
  // the third anniversary falls a day later.
  await page.getByLabel('Termination date').fill('28/02/2023');
  await page.getByLabel('Accrued leave days').fill('7');
  await press(page, 'Calculate');
  await expect(page.getByRole('region', { name: '3 years of service' })).toContainText('Net settlementTSh 516,000');
});

test('approved leave that was not taken is rejected and gives its days back', async ({ page, company }) => {
  const day = today();
  // The const assertion keeps the leave type as the literal 'annual' instead of widening it to
  // string.
  const asked = { leaveType: 'annual', startDate: day, endDate: day } as const;
  approveLeave(company.context, requestLeave(company.context, await hire(company), asked), {});
  await page.goto('/hr-payroll/?tab=leave');
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Reject');
  await expect(topDialog(page)).toContainText('Rejecting it gives back 1 day.');
  await press(topDialog(page), 'Reject');
  await expect(page.getByText('Leave request rejected')).toBeVisible();
  await openTab(page, 'Balances');
  // The approved day had been taken from the 28, and rejecting the request puts it back.
  await expect(rowOf(page, 'Asha Mrisho').first()).toContainText('28 / 28');
});

test('departments and titles are added once each, and a manager loop stays on the chart', async ({ page, company }) => {
  const asha = await hire(company, { department: 'finance' });
  const rehema = await hire(company, { fullName: 'Rehema Massawe', managerId: asha.employeeId });
  // The two now manage each other, so neither is without a manager. The chart has to break the
  // loop and still show both, which it does with one at the top and the other below.
  await company.api.put(`${HR}/employees/${asha.employeeId}`, { managerId: rehema.employeeId });
  await page.goto('/hr-payroll/?tab=departments');

  await press(page.getByRole('main'), 'New Department');
  // The employee was hired into 'finance' in lower case and still counts towards Finance. For the
  // same reason FINANCE is refused further down as already existing.
  await page.getByRole('dialog').getByLabel('Name').fill('Finance');
  await choose(page.getByLabel('Head'), 'Rehema');
  await press(page, 'Create Department');
  await expect(page.getByText('1 employee · Head: Rehema Massawe')).toBeVisible();
  await page.getByLabel('Enter a department name').fill('FINANCE');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Department already exists')).toBeVisible();
  await page.getByLabel('Enter a job title').fill('Storekeeper');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('listitem').filter({ hasText: 'Storekeeper' })).toBeVisible();

  await page.goto('/hr-payroll/?tab=reports');
  await page.getByRole('tab', { name: 'Organization Chart' }).click();
  await expect(page.getByText('1 top-level, 2 total.')).toBeVisible();
  await expect(page.locator('.org-chart strong')).toHaveText(['Asha Mrisho', 'Rehema Massawe']);
});

// The company is not used in the body, but Playwright sets a fixture up when a test names it.
test('a refused list shows the failure, not an empty list', async ({ page, company: _company }) => {
  await page.route('**/api/hr-payroll/**', (route) =>
    route.fulfill({ status: 403, json: { message: 'Not for you.' } }),
  );
  for (const tab of ['employees', 'payroll', 'timesheets', 'expenses', 'performance', 'benefits', 'helpdesk']) {
    await page.goto(`/hr-payroll/?tab=${tab}`);
    await expect(page.getByRole('alert').first()).toContainText('Not for you.');
  }
});

test('records without their optional fields are shown, not broken', async ({ page, company: _company }) => {
  const asha = { employeeId: 'e1', employeeName: 'Asha Mrisho' };
  const run = { payrollRunId: 'r1', status: 'processed' };
  const notice = { key: 'payslip_ready', name: 'Payslip notices', category: 'pay', audience: 'Staff', trigger: 'Now' };
  // Replies by path below the HR prefix, each with few fields: the run has no totals and the goal
  // has no progress.
  const replies: Record<string, object> = {
    '/employees': { employees: [{ employeeId: 'e1', fullName: 'Asha Mrisho' }] },
    '/payroll-runs': { payrollRuns: [run] },
    '/payroll-runs/r1': { ...run, payslips: [asha] },
    '/goals': { goals: [{ ...asha, goalId: 'g1', title: 'Open a branch', status: 'in-progress' }] },
    '/notification-settings': { notifications: [notice], categories: [{ key: 'pay', label: 'Pay' }] },
    '/me': { employee: { fullName: 'Asha Mrisho' } },
    '/me/payslips': { payslips: [{ payrollRunNumber: 'PAY-1', payDate: '2026-03-31', status: 'paid' }] },
  };
  await page.route('**/api/hr-payroll/**', (route) => {
    // The pathname leaves out the query, so a list asked for with filters still finds its reply.
    // Paths without an entry get an empty object, which the pages must bear as well.
    const path = new URL(route.request().url()).pathname.replace(HR, '');
    return route.fulfill({ json: replies[path] ?? {} });
  });

  await page.goto('/hr-payroll/?tab=payroll');
  await press(page, 'View');
  await expect(topDialog(page).getByRole('row', { name: 'Asha Mrisho' })).toBeVisible();
  // Exact matching matters for 0%, which would otherwise also be found inside a text such as 100%.
  for (const [tab, text] of [
    ['employees', 'Asha Mrisho'],
    ['performance', '0%'],
    ['settings', 'Payslip notices'],
  ]) {
    await page.goto(`/hr-payroll/?tab=${tab}`);
    await expect(page.getByText(String(text), { exact: true })).toBeVisible();
  }
  await page.goto('/employee-portal/');
  await openTab(page, 'Payslips');
  // The payslip names no month, so the page has just the pay date of 2026-03-31 to go by.
  await expect(page.getByText('Mar 2026')).toBeVisible();
});

test('another page adds an employee through the shared dialog', async ({ page, company }) => {
  await page.goto('/kit/?tab=widgets');
  // The dialog opens with name, job title and department filled in, which leaves the base salary
  // as the one thing to ask for.
  await press(page, 'Add a driver');
  await press(page, 'Add Employee');
  await expect(page.getByText('Base salary is required.')).toBeVisible();
  await page.getByLabel('Base Salary').fill('480000');
  await press(page, 'Add Employee');
  await expect(page.getByText('Employee added')).toBeVisible();
  expect(await company.api.get(`${HR}/employees`)).toMatchObject({
    employees: [{ fullName: 'Juma Kondo', jobTitle: 'Driver', department: 'Fleet', status: 'active' }],
  });
  expect(await company.api.get(`${HR}/departments`)).toMatchObject({ departments: [{ name: 'Fleet' }] });
});

test('whoever is entered a second time is not paid twice, and a namesake is', async ({ page, company }) => {
  await hire(company, { fullName: 'Asha Mrisho', jobTitle: 'Cashier' });
  await page.goto('/hr-payroll/?tab=employees');
  await press(page.getByRole('main'), 'Add Employee');
  const form = page.getByRole('dialog', { name: 'Add Employee' });
  // Differs from the existing name in case alone, and is still taken for the same person.
  await form.getByLabel('Full Name').fill('asha mrisho');
  await form.getByLabel('Base Salary').fill('600000');
  await press(form, 'Add Employee');
  // Yes keeps the form open and saves nothing. Submitting again brings the question back, and No
  // then saves the namesake.
  await press(page, 'Yes, the same');
  await expect(form).toContainText('Asha Mrisho is on the payroll already.');
  await press(form, 'Add Employee');
  await press(page, 'No, another');
  await expect(form).toBeHidden();
  // Arrays must agree in length here, so two empty objects demand exactly two employees.
  expect(await company.api.get(`${HR}/employees`)).toMatchObject({ employees: [{}, {}] });
});

test("HR moves a plain employee's login, and is told of the one that an administrator keeps", async ({
  page,
  company,
}) => {
  const { login, employee } = await hireWithLogin(company);
  const desk = await hireWithLogin(company, { fullName: 'Neema Shayo' });
  // A role assignment is what sets this login apart from that of the plain employee.
  const assignments = { [desk.login.member.userId]: { roleKey: 'front_desk' } };
  await company.api.patch('/api/tenants/settings', {
    [rolesSettingKey(company.tenantId)]: JSON.stringify({ assignments }),
  });
  const form = page.getByRole('dialog', { name: 'Edit Employee' });
  // Opens the employee, lets the caller fill the form, and saves. Waiting for the toast ensures
  // that the change is stored before the next page load or session check.
  async function change(employeeId: string, fill: () => Promise<unknown>): Promise<void> {
    await page.goto(`/hr-payroll/?tab=employees&employee=${employeeId}`);
    await press(topDialog(page), 'Edit');
    await fill();
    await press(form, 'Save Changes');
    await expect(toastOf(page)).toContainText('Employee updated');
  }
  const own = `private-${company.tenantId}@example.test`;
  await change(employee.employeeId, () => form.getByLabel('Email').fill(`new-${own}`));
  await change(desk.employee.employeeId, () => form.getByLabel('Email').fill(own));
  // The plain employee's login moved to the new address, which ended its session. The login with
  // the role kept both its address and its session.
  expect((await login.api.send('GET', '/api/auth/session')).status).toBe(401);
  expect((await desk.login.api.send('GET', '/api/auth/session')).status).toBe(200);

  async function dismiss(): Promise<void> {
    await choose(form.getByRole('combobox', { name: 'Status', exact: true }), 'Terminated');
    await form.getByLabel('Contract End').fill(formatDayFirst(today()));
  }
  await change(desk.employee.employeeId, async () => {
    // The record has a new address by now, but the login still signs in with its first one, and
    // the form says so.
    await expect(form).toContainText(`Signs in with ${desk.login.member.email}. An administrator adds another address`);
    await dismiss();
  });
  // Termination leaves the login with a role open and tells HR about it. For the plain employee no
  // such notice appears.
  await expect(toastOf(page)).toContainText('Their login is still open.');
  await change(employee.employeeId, async () => {
    await expect(form).not.toContainText('Signs in with');
    await dismiss();
  });
  await expect(toastOf(page)).not.toContainText('Their login is still open.');
});
