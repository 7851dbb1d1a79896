/*
 * Checks that switching follows the identifier proved at sign-in. Companies are made with owners
 * who do or do not share an address, and then the list and the switch are called with one owner's
 * token. The last test edits a record to show that this changes nothing.
 */
import { expect, test } from 'vitest';
import type { SessionReply } from '#contract/auth/session.ts';
import { members } from '#server/platform/company/members.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

test('a person moves between the companies that they belong to, and to no other', async () => {
  const [home, stranger] = [await testCompany(), await testCompany()];
  const second = await testCompany({ company: { displayName: 'Baraka Farms' } });
  // The same address in a second company is what makes the two records one person.
  second.addMember({ email: home.member.email });

  const { companies } = await home.api.get('/api/auth/session/companies');
  expect(companies).toMatchObject([{ current: true }, { displayName: 'Baraka Farms', current: false }]);

  const there = await home.api.post<SessionReply>('/api/auth/session/switch', { targetTenantId: second.tenantId });
  // The roles come from the record in the company entered, not from the one left behind.
  expect(there.actor).toMatchObject({ tenantId: second.tenantId, roles: ['employee'] });
  const api = home.api.withHeaders({ authorization: `Bearer ${there.token}` });
  const switchTo = (targetTenantId: string) => api.post('/api/auth/session/switch', { targetTenantId });
  // The switched session kept the identifier, so it can lead back home.
  await expect(switchTo(home.tenantId)).resolves.toMatchObject({ tenant: { tenantId: home.tenantId } });
  await expect(switchTo(stranger.tenantId)).rejects.toMatchObject({ status: 403 });
});

test("writing a stranger's address on one's own record opens none of their companies", async () => {
  const [intruder, victim] = [await testCompany(), await testCompany()];
  // This changes the member's record, while the identifier in the grant behind the token stays the
  // same.
  members.update(intruder.context, intruder.member.userId, { email: victim.member.email });
  const attempt = intruder.api.post('/api/auth/session/switch', { targetTenantId: victim.tenantId });
  await expect(attempt).rejects.toMatchObject({ error: 'not_a_member' });
});
