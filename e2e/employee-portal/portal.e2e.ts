/*
 * Follows the employee portal from both ends: what an employee asks for or reads there, and what
 * HR decides, sets or views on its side. Tests that need both people switch with signInAs and then
 * load a page again, so that it opens for the new session. Staff, payroll runs and tasks are
 * prepared through server helpers and the API before the portal is opened. The payslip figures
 * come from one salary of TSh 600,000.
 */
import { today } from '#contract/calendar-day.ts';
import { openTab, popupOf, press } from '#e2e/harness/controls.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { chooseFromMenu } from '#e2e/hr-payroll/steps.ts';
import { hire, hireWithLogin, processPayroll } from '#server/hr-payroll/testing/staff.ts';
import { issueToken } from '#server/platform/company/tokens.ts';

test('five days are asked for, HR grants three, and the portal shows three used', async ({
  page,
  company,
  signInAs,
}) => {
  const { login } = await hireWithLogin(company);
  // The year and month of today's date, such as "2031-04" from "2031-04-09". The 10th to the 14th
  // exist in any month, and with both ends counted they make the five days asked for.
  const month = today().slice(0, 7);
  await signInAs(login);
  await page.goto('/employee-portal/');
  await openTab(page, 'Leave');
  await page.getByLabel('From', { exact: true }).fill(`${month}-10`);
  await page.getByLabel('To', { exact: true }).fill(`${month}-14`);
  await press(page, 'Submit request');
  await expect(page.getByRole('row', { name: 'Annual' })).toContainText('5dPending');

  await signInAs(company);
  await page.goto('/hr-payroll/?tab=leave');
  await page.getByRole('button', { name: 'Edit' }).first().click();
  const editor = page.getByRole('dialog');
  await editor.getByLabel('Days').fill('3');
  // The end moves along with the number of days: the 10th to the 12th, both counted, is three.
  await editor.getByLabel('To', { exact: true }).fill(`${month}-12`);
  await press(editor, 'Approve');
  await expect(page.getByText('Leave approved — 3 days')).toBeVisible();
  // The approved row keeps the number first asked for beside the three granted.
  await expect(page.getByRole('row', { name: 'Approved' })).toContainText('asked 5');
  await openTab(page, 'Balances');
  // 28 days less the 3 granted leaves 25; the refused two are not taken off.
  await expect(page.getByRole('row', { name: 'Asha Mrisho' })).toContainText('25 / 28');
  // The 11th lies inside the granted days, so choosing it must name the employee on leave.
  await press(page, '11');
  await expect(page.getByText('Asha Mrisho (Annual)')).toBeVisible();
  await openTab(page, 'Calendar');
  // One entry for each granted day.
  await expect(page.getByText('Asha Mrisho — annual')).toHaveCount(3);

  await signInAs(login);
  await page.goto('/employee-portal/');
  await openTab(page, 'Leave');
  // Label and value are separate elements whose texts join without a space, hence "used3".
  await expect(page.getByRole('group', { name: 'Annual used' })).toHaveText('Annual used3');
});

test('whoever was dismissed reads their payslips on a phone, and nothing else of the company', async ({
  page,
  company,
  signInAs,
}) => {
  const { login, employee } = await hireWithLogin(company);
  // Payroll runs while the employee is still employed, so there is a payslip to read after the
  // dismissal.
  processPayroll(company);
  await company.api.put(`/api/hr-payroll/employees/${employee.employeeId}`, { status: 'terminated' });
  await page.setViewportSize(PHONE);
  await signInAs(login);
  await page.goto('/teamwork/');
  await expect(page.getByRole('heading', { name: 'No app is open to you yet' })).toBeVisible();
  await page.getByRole('link', { name: 'Go to my apps' }).click();
  await openTab(page, 'Payslips');
  // The net pay: 600,000 less 84,000 of deductions.
  await expect(page.getByText('516,000').first()).toBeVisible();
  await expect(page.getByRole('link', { name: 'My apps' })).toBeHidden();
});

test("HR sees the employee's portal under a banner, read-only and without its own tasks", async ({ page, company }) => {
  // Hired without a login, which is why the first View Portal is turned down and a login has to be
  // created. The tenant's id in the address keeps it unique between runs.
  const { employeeId } = await hire(company, { email: `asha-${company.tenantId}@example.test` });
  processPayroll(company);
  // Given to the HR member who does the viewing. If the portal showed the viewer's tasks instead
  // of the employee's, the Tasks tab checked below would not be empty.
  await company.api.post('/api/teamwork/tasks', { title: "HR's own task", assignedToUserId: company.member.userId });
  await page.goto(`/hr-payroll/?employee=${employeeId}`);
  await chooseFromMenu(page, 'Portal', 'View Portal');
  await expect(page.getByText('Create a portal login for this employee first')).toBeVisible();
  await chooseFromMenu(page, 'Portal', 'Create Portal Login');
  await expect(page.getByText('Portal login created')).toBeVisible();

  const portal = await popupOf(page, () => chooseFromMenu(page, 'Portal', 'View Portal'));
  const banner = portal.getByText('Viewing Asha Mrisho’s portal — read-only view, expires shortly.');
  await expect(banner).toBeVisible();
  expect(portal.url()).toMatch(/\/employee-portal\/$/);
  // The address no longer carries anything that marks the view, yet a reload must bring back the
  // same employee under the same banner.
  await portal.reload();
  await expect(banner).toBeVisible();

  await openTab(portal, 'Payslips');
  await expect(portal.getByRole('row').last()).toContainText('TSh 600,000TSh 84,000TSh 516,000');
  // Three tabs where an employee could have records or send something. For HR they show their
  // empty message and hold no form, which is what makes the view read-only.
  for (const [tab, empty] of [
    ['Leave', 'No leave requests yet'],
    ['Claims', 'No expense claims yet'],
    ['Tasks', 'No tasks assigned to you yet.'],
  ] as const) {
    await openTab(portal, tab);
    await expect(portal.getByText(empty)).toBeVisible();
    await expect(portal.locator('form')).toHaveCount(0);
  }
  await expect(portal.getByRole('tab', { name: 'Account' })).toBeHidden();
  const exit = portal.getByRole('button', { name: 'Exit view' });
  // The button closes its own page, which would cut a real click short.
  await Promise.all([
    portal.waitForEvent('close'),
    exit.evaluate((button: HTMLElement) => void setTimeout(() => button.click())),
  ]);
});

test("an expired view never falls back to the signed-in member's portal", async ({ page, company: _company }) => {
  await page.goto('/employee-portal/');
  // The signed-in member has no employee record, so their own portal gives this message. The
  // expired view must give a different one, which shows that it did not fall back.
  await expect(page.getByText('Account not linked yet')).toBeVisible();
  await page.goto('/employee-portal/?viewAs=expired');
  await expect(page.getByText('Could not load your profile. Please try again.')).toBeVisible();
  await press(page, 'Sign Out');
  // Signing out here ends only the view: the member lands on the Employees screen, still signed
  // in.
  await expect(page.getByRole('heading', { name: 'Employees' })).toBeVisible();
});

test('an employee gets a salary letter, sees every deduction, claims and moves a task', async ({
  page,
  company,
  signInAs,
}) => {
  const { login, employee } = await hireWithLogin(company);
  // Adds 16,000 of deductions for this employee to the usual 84,000, so the payslip shows 100,000
  // taken off and 500,000 paid out.
  processPayroll(company, { [employee.employeeId]: 16_000 });
  await company.api.post('/api/teamwork/tasks', { title: 'Count the paint', assignedToUserId: employee.userId });
  // The legal work is answered by the test itself, and the route is set before the portal loads so
  // that its first request is caught.
  await page.route('**/api/attorneys/me/work', (route) =>
    route.fulfill({ json: { matters: [{ matterNo: 'CIV-7', title: 'Lease', role: 'lead', status: 'intake' }] } }),
  );
  await signInAs(login);
  await page.goto('/employee-portal/');

  await openTab(page, 'Documents');
  const letter = await popupOf(page, () => page.getByRole('button', { name: 'Salary Confirmation Letter' }).click());
  await expect(letter.getByText('The current gross monthly remuneration is TSh 600,000.')).toBeVisible();
  // Opening the letter also leaves a request on record.
  await expect(page.getByRole('region', { name: 'My requests' })).toContainText('Salary letter request');

  await openTab(page, 'Payslips');
  await expect(page.getByRole('row').last()).toContainText('TSh 600,000TSh 100,000TSh 500,000');

  await openTab(page, 'Claims');
  await page.getByLabel('Amount').fill('7000');
  await page.getByLabel('Description').fill('Bus fare');
  await press(page, 'Submit claim');
  await expect(page.getByRole('row', { name: 'Bus fare' })).toContainText('Submitted');

  await openTab(page, 'Tasks');
  // The second button is pressed on the same task, once it is in progress.
  await press(page, 'Mark in progress');
  await press(page, 'Mark completed');
  await expect(page.getByText('Completed', { exact: true })).toBeVisible();
  await openTab(page, 'Performance');
  // The employee's only task is done, so one of one gives 100%.
  await expect(page.getByRole('group', { name: 'Completion' })).toContainText('100%');

  await openTab(page, 'Legal work');
  // The codes are shown in words: lead as "Lead advocate" and intake as "Being opened".
  await expect(page.getByRole('listitem')).toHaveText('CIV-7 — LeaseLead advocateBeing opened');
});

test('HR sets a portal password, which the employee then changes', async ({ page, company, signInAs }) => {
  const { login, employee } = await hireWithLogin(company);
  await page.goto(`/hr-payroll/?employee=${employee.employeeId}`);
  await chooseFromMenu(page, 'Portal', 'Portal Password');
  await page.getByLabel('New password').fill('first-secret');
  await press(page, 'Set Password');
  await expect(page.getByText('Password set for Asha Mrisho. Share it with them securely.')).toBeVisible();

  // A new password ends the sessions that were open.
  const session = issueToken(company.context, login.member.userId);
  // The new session is spread after the login so that its values win, and the API client gets the
  // same token. With the old ones the portal would open signed out.
  await signInAs({ ...login, ...session, api: login.api.withHeaders({ authorization: `Bearer ${session.token}` }) });
  await page.goto('/employee-portal/');
  await openTab(page, 'Account');
  // The password HR has just set counts as the current one, so the change also proves that it
  // works.
  await page.getByLabel('Current password').fill('first-secret');
  await page.getByLabel('New password').fill('second-secret');
  await page.getByLabel('Repeat the new one').fill('second-secret');
  await press(page, 'Change password');
  await expect(page.getByText('Password updated')).toBeVisible();
});
