/*
 * Tests clients, groups, lending settings and branch books through the API of a fresh test company
 * each time. Members with different roles and branches make the same kinds of request, so that
 * both the result and the refusal are seen. The tests follow a sequence of steps, and later
 * expectations rest on what earlier steps have stored.
 */
import { expect, test } from 'vitest';
import { today } from '#contract/calendar-day.ts';
import type { Client, Group } from '#contract/microfinance/clients/client.ts';
import type { Loan, Payment } from '#contract/microfinance/loans/loan.ts';
import type { SavingsAccount } from '#contract/microfinance/office/savings.ts';
import { trialBalance } from '#server/ledger/statements.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { activeBorrower, newBorrower } from '../testing/borrowers.ts';
import { lateBy, paidOutLoan } from '../testing/paid-out-loan.ts';

/**
 * It passes as a NIDA number: 20 digits, and the first eight, 19850314, read as 14 March 1985.
 */
const NIDA = '19850314111010000123';

test('a client needs a whole phone number and an identity of their own', async () => {
  const company = await testCompany();
  // The request asks for `active`, yet registration sets its own status. This client also takes
  // the number that the last expectation tries again.
  expect(await newBorrower(company, { nationalId: NIDA, status: 'active' })).toMatchObject({
    phoneNumber: '255754111222',
    status: 'pending_kyc',
  });
  // After the leading 0 come ten digits, one more than a number in the 255 form can hold.
  await expect(newBorrower(company, { phoneNumber: '07541112223' })).rejects.toThrow('255 followed by 9 digits');
  // This has 20 digits too, but 20001234 would be day 34 of month 12, so it holds no birth date.
  await expect(newBorrower(company, { nationalId: '20001234567890123456' })).rejects.toMatchObject({
    error: 'invalid_nida',
  });
  await expect(newBorrower(company, { nationalId: NIDA })).rejects.toMatchObject({ error: 'duplicate_national_id' });
});

test('an officer edits a client, but does not change their standing', async () => {
  const company = await testCompany();
  const officer = company.addMember({ roles: ['loan_officer'] }).api;
  const manager = company.addMember({ roles: ['branch_manager'] }).api;
  // The client starts with an email address, so that the edit below shows that null clears it.
  const path = `/api/mf/clients/${(await newBorrower(company, { email: 'asha@example.test' })).clientId}`;

  expect(await officer.put(path, { lastName: 'Kondo', email: null })).toMatchObject({
    fullName: 'Asha Kondo',
    email: null,
  });
  await expect(officer.put(path, { status: 'active' })).rejects.toMatchObject({ status: 403 });
  // The KYC approval has to come first, since a client who still awaits it cannot be blacklisted.
  await manager.put(path, { status: 'active' });
  await manager.post(`${path}/blacklist`, { reason: 'Fraud' });
  // Coming off the blacklist asks for the blacklist right, which the officer lacks and the manager
  // has.
  await expect(officer.put(path, { status: 'active', blacklistReason: null })).rejects.toMatchObject({ status: 403 });
  expect(await manager.put(path, { status: 'active', blacklistReason: null })).toMatchObject({ blacklistReason: null });
});

test('a camera photo becomes a file that only those who may see the client can open', async () => {
  const company = await testCompany();
  const path = `/api/mf/clients/${(await newBorrower(company)).clientId}`;
  // The reply holds the address of the stored file instead of the data URL, and that address is
  // what the callers below request.
  const photoUrl =
    (await company.api.put<Client>(path, { photoUrl: 'data:image/jpeg;base64,/9j/4AAQ' })).photoUrl ?? '';
  const branchIds = [addBranch(company.context, { name: 'Mwanza' }).branchId];
  const elsewhere = company.addMember({ roles: ['loan_officer'], accessAllBranches: false, branchIds });

  // The order matches the expected statuses: the company itself gets the photo, an officer of
  // another branch and another company find nothing, and a visitor who is not signed in gets 401.
  const callers = [company.api, elsewhere.api, (await testCompany()).api, await testVisitor()];
  const replies = await Promise.all(callers.map((caller) => caller.send('GET', photoUrl)));
  expect(replies.map(({ status }) => status)).toEqual([200, 404, 404, 401]);
});

test('officers are members, a client is in one group, and whoever leaves gives up their office', async () => {
  const company = await testCompany();
  const { api } = company;
  const [chair, secretary] = [(await activeBorrower(company)).clientId, (await activeBorrower(company)).clientId];
  const offices = { chairpersonClientId: chair, secretaryClientId: secretary };
  const first = await api.post<Group>('/api/mf/groups', { groupName: 'Umoja', ...offices });
  const second = await api.post<Group>('/api/mf/groups', { groupName: 'Amani' });
  const path = `/api/mf/groups/${first.groupId}`;
  // The members were never added one by one: naming them as officers made them join.
  expect(first.memberCount).toBe(2);

  await expect(api.post(`/api/mf/groups/${second.groupId}/members`, { clientId: chair })).rejects.toMatchObject({
    error: 'already_in_group',
  });
  // The move works where the plain adding above was refused, because it leaves the first group
  // before joining the second.
  await api.post(`${path}/members/${chair}/move`, { toGroupId: second.groupId });
  // Taking a new office gives up the old one, so the secretary's place is empty afterwards.
  await api.patch(`${path}/members/${secretary}/role`, { role: 'treasurer' });
  expect(await api.get(path)).toMatchObject({
    chairpersonClientId: null,
    secretaryClientId: null,
    treasurerClientId: secretary,
  });
  // The treasurer is still a member and blocks the deletion until they are removed.
  await expect(api.delete(path)).rejects.toMatchObject({ error: 'group_has_members' });
  await api.delete(`${path}/members/${secretary}`);
  await api.delete(path);
});

test('a group is at the branch of whoever chairs it, also while its members move one by one', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const [chair, secretary] = [(await activeBorrower(company)).clientId, (await activeBorrower(company)).clientId];
  const offices = { groupName: 'Umoja', chairpersonClientId: chair, secretaryClientId: secretary };
  const path = `/api/mf/groups/${(await api.post<Group>('/api/mf/groups', offices)).groupId}`;
  const { branchId } = addBranch(context, { name: 'Mwanza' });
  const officer = company.addMember({ roles: ['loan_officer'], accessAllBranches: false, branchIds: [branchId] });

  // Only the chair moves. The group follows to the new branch while the secretary stays at the old
  // one.
  await api.put(`/api/mf/clients/${chair}`, { branchId });
  // The officer sees only the new branch, yet may save a group whose secretary is elsewhere, as
  // that secretary is already a member.
  expect(await officer.api.put(path, { ...offices, editReason: 'New place' })).toMatchObject({ branchId });
  // The new chair never moved, so the group returns to the company's first branch.
  expect(await api.patch(`${path}/members/${secretary}/role`, { role: 'chairperson' })).toMatchObject({
    branchId: company.branchId,
  });
});

test('only administrators change the lending settings, and the bureau key never comes back', async () => {
  const company = await testCompany();
  const manager = company.addMember({ roles: ['branch_manager'] });
  await expect(manager.api.patch('/api/tenants/settings', { mfPolicyBranchManagerMax: 0 })).rejects.toMatchObject({
    status: 403,
  });
  const saved = await company.api.patch('/api/tenants/settings', { mfCrbApiKey: 'bureau-secret' });
  // The raw rows are searched as well as the replies, so a key stored in plain text among the
  // records would fail the test.
  const everything = [
    saved,
    await company.api.get('/api/tenants/settings'),
    company.context.db.all('SELECT data FROM records'),
  ];
  expect(JSON.stringify(everything)).not.toContain('bureau-secret');
});

test('a client who moves takes loans and savings along, and each branch’s books stay true', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const loan = paidOutLoan(context, lateBy(10));
  // The same payment is made twice, once before the move and once after it at the new branch; the
  // first is reversed at the end.
  const pay = { loanId: loan.loanId, amount: 212_000, paymentDate: today(), method: 'cash' };
  const { payment } = await api.post<{ payment: Payment }>('/api/mf/payments', pay);
  const { savingsAccountId } = await api.post<SavingsAccount>('/api/mf/savings/accounts', {
    clientId: loan.clientId,
    accountType: 'voluntary',
    minimumBalance: 0,
    interestRatePerAnnum: 0,
  });
  const saving = { savingsAccountId, transactionType: 'deposit', transactionDate: today(), method: 'cash' };
  await api.post('/api/mf/savings/transactions', { ...saving, amount: 50_000 });

  const { branchId } = addBranch(context, { name: 'Mwanza' });
  const officer = company.addMember({ roles: ['loan_officer'], accessAllBranches: false, branchIds: [branchId] });
  await api.put(`/api/mf/clients/${loan.clientId}`, { branchId, loanOfficerUserId: officer.member.userId });
  await officer.api.post('/api/mf/payments', pay);
  await officer.api.post('/api/mf/savings/transactions', { ...saving, amount: 5000 });
  // The reversal comes after the move but belongs to the branch that took the money, so it must
  // lower the cash there and not at the new branch.
  await api.post(`/api/mf/payments/${payment.paymentId}/reverse`, { reason: 'The money was false' });

  const { loans } = await officer.api.get<{ loans: Loan[] }>('/api/mf/loans');
  expect(loans).toMatchObject([{ loanOfficerUserId: officer.member.userId, outstandingPrincipal: 400_000 }]);
  // Gives the balances of three accounts at one branch and drops those at zero, so an account
  // missing from the result has evened out.
  const held = (place: string) =>
    trialBalance(context, { branchIds: [place] }).rows.flatMap(({ accountCode, signedBalance }) =>
      ['1000', '1450', '2350'].includes(accountCode) && signedBalance ? [[accountCode, signedBalance]] : [],
    );
  // The first payment and its reversal cancel out: 212,000 in and 212,000 out. What stays is the
  // deposit of 50,000 less the 588,000 that the loan took out.
  expect(held(company.branchId)).toEqual([['1000', 50_000 - 588_000]]);
  // The new branch received 212,000 and 5,000, together 217,000. It also carries the 400,000 of
  // principal still owed and the whole savings of 50,000 and 5,000, which is a credit and so
  // negative.
  expect(held(branchId)).toEqual([
    ['1000', 217_000],
    ['1450', 400_000],
    ['2350', -55_000],
  ]);
});
