import { expect, test } from 'vitest';
import type { Client, Group } from '#contract/microfinance/clients/client.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { activeBorrower, newBorrower } from '../testing/borrowers.ts';

const NIDA = '19850314111010000123';

test('a client needs a whole phone number and an identity of their own', async () => {
  const company = await testCompany();
  expect(await newBorrower(company, { nationalId: NIDA, status: 'active' })).toMatchObject({
    phoneNumber: '255754111222',
    status: 'pending_kyc',
  });
  await expect(newBorrower(company, { phoneNumber: '07541112223' })).rejects.toThrow('255 followed by 9 digits');
  await expect(newBorrower(company, { nationalId: '20001234567890123456' })).rejects.toMatchObject({
    error: 'invalid_nida',
  });
  await expect(newBorrower(company, { nationalId: NIDA })).rejects.toMatchObject({ error: 'duplicate_national_id' });
});

test('an officer edits a client, but does not change their standing', async () => {
  const company = await testCompany();
  const officer = company.addMember({ roles: ['loan_officer'] }).api;
  const manager = company.addMember({ roles: ['branch_manager'] }).api;
  const path = `/api/mf/clients/${(await newBorrower(company, { email: 'asha@example.test' })).clientId}`;

  expect(await officer.put(path, { lastName: 'Kondo', email: null })).toMatchObject({
    fullName: 'Asha Kondo',
    email: null,
  });
  await expect(officer.put(path, { status: 'active' })).rejects.toMatchObject({ status: 403 });
  await manager.put(path, { status: 'active' });
  await manager.post(`${path}/blacklist`, { reason: 'Fraud' });
  await expect(officer.put(path, { status: 'active', blacklistReason: null })).rejects.toMatchObject({ status: 403 });
  expect(await manager.put(path, { status: 'active', blacklistReason: null })).toMatchObject({ blacklistReason: null });
});

test('a camera photo becomes a file that only those who may see the client can open', async () => {
  const company = await testCompany();
  const path = `/api/mf/clients/${(await newBorrower(company)).clientId}`;
  const photoUrl =
    (await company.api.put<Client>(path, { photoUrl: 'data:image/jpeg;base64,/9j/4AAQ' })).photoUrl ?? '';
  const branchIds = [addBranch(company.context, { name: 'Mwanza' }).branchId];
  const elsewhere = company.addMember({ roles: ['loan_officer'], accessAllBranches: false, branchIds });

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
  expect(first.memberCount).toBe(2);

  await expect(api.post(`/api/mf/groups/${second.groupId}/members`, { clientId: chair })).rejects.toMatchObject({
    error: 'already_in_group',
  });
  await api.post(`${path}/members/${chair}/move`, { toGroupId: second.groupId });
  await api.patch(`${path}/members/${secretary}/role`, { role: 'treasurer' });
  expect(await api.get(path)).toMatchObject({
    chairpersonClientId: null,
    secretaryClientId: null,
    treasurerClientId: secretary,
  });
  await expect(api.delete(path)).rejects.toMatchObject({ error: 'group_has_members' });
  await api.delete(`${path}/members/${secretary}`);
  await api.delete(path);
});

test('only administrators change the lending settings, and the bureau key never comes back', async () => {
  const company = await testCompany();
  const manager = company.addMember({ roles: ['branch_manager'] });
  await expect(manager.api.patch('/api/tenants/settings', { mfPolicyBranchManagerMax: 0 })).rejects.toMatchObject({
    status: 403,
  });
  const saved = await company.api.patch('/api/tenants/settings', { mfCrbApiKey: 'bureau-secret' });
  const everything = [
    saved,
    await company.api.get('/api/tenants/settings'),
    company.context.db.all('SELECT data FROM records'),
  ];
  expect(JSON.stringify(everything)).not.toContain('bureau-secret');
});
