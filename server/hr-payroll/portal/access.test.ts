/*
 * Runs the employee portal through its API: what a plain employee's login may read, what a view-as
 * token may do, and who may create, move, close or take over a login. Each test builds its own
 * company, so no records are shared between them. The steps inside a test depend on their order,
 * because later calls rely on the links, addresses and statuses that earlier ones left behind.
 * company.api acts with administrator rights, a member with the hr_manager role stands for HR, and
 * login.api is the employee. Results are checked both in the answers and, where an answer would
 * not show it, in the stored member.
 */
import { expect, test } from 'vitest';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { members } from '#server/platform/company/members.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { employees } from '../people/employees.ts';
import { hire, hireWithLogin, HR, processPayroll } from '../testing/staff.ts';

test('a plain employee reads only their own records', async () => {
  const company = await testCompany();
  const colleague = await hire(company, { fullName: 'Rehema Massawe', baseSalary: 1_000_000, bankName: 'NMB Bank' });
  const { login, employee } = await hireWithLogin(company);
  const { payrollRunId } = processPayroll(company);
  await company.api.post(`${HR}/payroll-runs`, { month: '2020-01' });

  // The colleague and the payroll run both exist, so a 403 here means that access was refused, not
  // that the record was missing.
  const closed = [
    `employees/${colleague.employeeId}/payslips`,
    `payroll-runs/${payrollRunId}`,
    'leave-requests',
    'cases',
  ];
  for (const path of closed) await expect(login.api.get(`${HR}/${path}`)).rejects.toMatchObject({ status: 403 });
  // The staff list itself stays readable. Searching the whole JSON text finds a pay field at any
  // depth, and "baseSalary" would match because the search is for "Salary".
  expect(JSON.stringify(await login.api.get(`${HR}/employees`))).not.toContain('Salary');
  // toMatchObject also compares the length of an array, so exactly one payslip must come back: the
  // 2020-01 run that was merely created above may not add a second.
  expect(await login.api.get(`${HR}/me/payslips`)).toMatchObject({ payslips: [{ payslip: { netPay: 516_000 } }] });

  // The body names the colleague on purpose. The portal takes the employee from the login, so the
  // claim must still be filed under the caller.
  const claim = { amount: 5000, description: 'Bus fare', employeeId: colleague.employeeId };
  expect(await login.api.post(`${HR}/me/expense-claims`, claim)).toMatchObject({ employeeId: employee.employeeId });

  // A member from another module may look up names, but not pay or bank. The colleague was hired
  // with both a salary and a bank, so either would show up here if it were passed on.
  const fleetManager = company.addMember({ moduleAccess: ['manufacturing'] });
  const directory = JSON.stringify(await fleetManager.api.get(`${HR}/employees`));
  expect(directory).toContain('Rehema Massawe');
  expect(directory).not.toMatch(/baseSalary|NMB/);
});

test('a view-as token reads the portal, writes nothing and opens nothing else', async () => {
  const company = await testCompany();
  const { employee } = await hireWithLogin(company);
  const { token } = await company.api.post<{ token: string }>(`${HR}/employees/${employee.employeeId}/portal-session`);
  // The same client is used with the authorization header replaced, so these requests carry the
  // view-as token instead of the administrator's own session.
  const viewer = company.api.withHeaders({ authorization: `Bearer ${token}` });

  expect(await viewer.get(`${HR}/me`)).toMatchObject({ employee: { fullName: 'Asha Mrisho' }, readOnly: true });
  // This path lies under /api/hr-payroll/me, which the token may open, so it is the read-only rule
  // that refuses the request and not the list of paths.
  await expect(viewer.post(`${HR}/me/cases`, { subject: 'Help' })).rejects.toMatchObject({ error: 'read_only' });
  // Here it is the other way round: a plain read, refused because the path is not among those of
  // the token.
  await expect(viewer.get('/api/auth/session')).rejects.toMatchObject({ error: 'token_scope' });
});

test('a new portal login lists the tasks that the employee was given before', async () => {
  const { api } = await testCompany();
  const { employeeId } = await api.post<Employee>(`${HR}/employees`, { fullName: 'Asha Mrisho', email: 'asha@a.tz' });
  // There is no login yet, so the employee's id stands in the field for a user id. Creating the
  // login has to replace it, or the list by userId below would be empty.
  await api.post('/api/teamwork/tasks', { title: 'Count the cement', assignedToUserId: employeeId });
  const { userId } = await api.post<Employee>(`${HR}/employees/${employeeId}/portal-login`);
  expect(await api.get(`/api/teamwork/tasks?assignedToUserId=${userId}`)).toMatchObject({
    tasks: [{ title: 'Count the cement' }],
  });
});

test("an HR officer cannot link an employee to somebody else's login", async () => {
  const company = await testCompany();
  const { api } = company.addMember({ roles: ['hr_manager'] });
  const { userId, email } = company.member;
  // The link is tried in three ways: with a userId on creation, with a userId on update, and
  // through an e-mail address that already belongs to a login. The first two must leave no userId
  // on the record, and the third needs an administrator.
  const employee = await api.post<Employee>(`${HR}/employees`, { fullName: 'Decoy', email, userId });
  const path = `${HR}/employees/${employee.employeeId}`;

  expect(await api.put(path, { userId })).not.toHaveProperty('userId');
  await expect(api.post(`${path}/portal-login`)).rejects.toMatchObject({ status: 403 });
  // No link came about above, so there is no login to look through.
  await expect(api.post(`${path}/portal-session`)).rejects.toMatchObject({ error: 'portal_login_required' });
});

test("a login that went to a stranger's e-mail goes over to the corrected one", async () => {
  const company = await testCompany();
  const { login, employee } = await hireWithLogin(company);
  const path = `${HR}/employees/${employee.employeeId}`;
  const emailOf = (userId = '') => members.get(company.context, userId).email;
  // A change that leaves the e-mail alone must not sign the employee out. The read below still
  // works, and is empty because no payroll was processed in this company.
  await company.api.put(path, { jobTitle: 'Clerk' });
  expect(await login.api.get(`${HR}/me/payslips`)).toEqual({ payslips: [] });

  // The capitals are deliberate: followContact puts the address in lower case before it stores it
  // on the login.
  await company.api.put(path, { email: 'Asha.Mrisho@example.test' });
  // 401 rather than 403, because the session itself has ended and not just the right to this page.
  await expect(login.api.get(`${HR}/me/payslips`)).rejects.toMatchObject({ status: 401 });
  expect(emailOf(employee.userId)).toBe('asha.mrisho@example.test');

  // This record is linked to the administrator's existing login. Such a login does not follow HR,
  // so correcting the e-mail on the employee record must leave the address of the login as it was.
  const owner = await hire(company, { fullName: 'Owner', email: company.member.email });
  await company.api.post(`${HR}/employees/${owner.employeeId}/portal-login`);
  await company.api.put(`${HR}/employees/${owner.employeeId}`, { email: 'someone@example.test' });
  expect(emailOf(company.member.userId)).toBe(company.member.email);
});

test('HR moves and closes the login of a plain employee, and no login with anything more', async () => {
  const company = await testCompany();
  const hr = company.addMember({ roles: ['hr_manager'] });
  const { login, employee } = await hireWithLogin(company);
  const path = `${HR}/employees/${employee.employeeId}`;
  // send hands back the status of a refused request instead of rejecting, so open and closed pages
  // can be compared in the same way.
  const opens = async (address: string) => (await login.api.send('GET', address)).status;
  // A role from outside HR makes the login more than a plain one, which takes it out of HR's hands
  // until the role is revoked.
  const role = { userId: login.member.userId, roleKey: 'fleet_dispatcher' };
  const { assignmentId } = await company.api.post<{ assignmentId: string }>('/api/tarvolt360/role-assignments', role);

  // The new address and the dismissal arrive in one request, and neither may reach the login: the
  // whole member record has to equal what it was before.
  await hr.api.put(path, { email: 'hr-officer@example.test', status: 'terminated' });
  expect(members.get(company.context, login.member.userId)).toEqual(login.member);
  expect(await opens('/api/chat/overview')).toBe(200);

  await company.api.post('/api/tarvolt360/role-assignments/revoke', { assignmentId, status: 'revoked' });
  // The record gets the login's own address back first, so the dismissal on the next line is
  // tested without a move of the address, which would end the session in use.
  await hr.api.put(path, { email: login.member.email, status: 'active' });
  await hr.api.put(path, { status: 'terminated' });
  // Dismissal empties moduleAccess. The person's own payslips stay open, while chat and the staff
  // list close and the team list shrinks to the person alone.
  expect(await opens(`${HR}/me/payslips`)).toBe(200);
  expect(await opens('/api/chat/overview')).toBe(403);
  expect(await opens(`${HR}/employees`)).toBe(403);
  expect(await login.api.get('/api/auth/team/members')).toMatchObject({ members: [{ userId: login.member.userId }] });
  // Returning to active sets moduleAccess to undefined, which brings back what an employee has by
  // default.
  await hr.api.put(path, { status: 'active' });
  expect(await opens('/api/chat/overview')).toBe(200);
});

test('whoever returns under a new record takes their login over, once an administrator agrees', async () => {
  const company = await testCompany();
  const hr = company.addMember({ roles: ['hr_manager'] });
  const { login, employee } = await hireWithLogin(company);
  // The extra module keeps this login from following HR, so it holds on to its address when the
  // old record's e-mail is emptied below. That is how the new record can still find it by e-mail.
  members.update(company.context, login.member.userId, { moduleAccess: ['accounting'] });
  const { employeeId } = await hire(company, { email: login.member.email });
  const path = `${HR}/employees/${employeeId}/portal-login`;

  // Even an administrator is refused while the old record still has an e-mail address, since it
  // might belong to somebody who is still using the login.
  await expect(company.api.post(path)).rejects.toMatchObject({ error: 'login_taken' });
  await hr.api.put(`${HR}/employees/${employee.employeeId}`, { email: '', status: 'terminated' });
  await expect(hr.api.post(path)).rejects.toMatchObject({ status: 403 });
  expect(await company.api.post(path)).toMatchObject({ userId: login.member.userId });
  // The login must now lead to the new record, which also shows that the old one has let go of the
  // userId.
  expect(await login.api.get(`${HR}/me`)).toMatchObject({ employee: { employeeId } });
});

test('the logins of those who were dismissed earlier close once, but for one with anything more or back at work', async () => {
  const company = await testCompany();
  const staff = [await hireWithLogin(company), await hireWithLogin(company), await hireWithLogin(company)] as const;
  const [clerk, dispatcher, returned] = staff;
  const role = { userId: dispatcher.login.member.userId, roleKey: 'fleet_dispatcher' };
  await company.api.post('/api/tarvolt360/role-assignments', role);
  // These changes go straight to the collection, not through the HR route as in the tests above,
  // so closing the logins is left to the due work below.
  for (const { employee } of staff) employees.update(company.context, employee.employeeId, { status: 'terminated' });
  // The third person has a second record with the same address, and so counts as back at work
  // although the first record says terminated.
  await hire(company, { email: returned.login.member.email });

  company.runDueWork();
  const chat = await Promise.all(staff.map(({ login }) => login.api.send('GET', '/api/chat/overview')));
  // In the order of staff: the clerk is closed out, the dispatcher is spared because of the role,
  // and the returned one because of the new record.
  expect(chat.map(({ status }) => status)).toEqual([403, 200, 200]);
  expect((await clerk.login.api.send('GET', `${HR}/me/payslips`)).status).toBe(200);
});
