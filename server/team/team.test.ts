/*
 * Exercises team management through the HTTP API, with a fresh test company in each test: what
 * access members get, which changes are refused, which sessions a change ends, and how addresses,
 * invitations and API keys come into use and go out of it. Some steps go around the API, such as
 * inserting a client or opening a session, to set up what the request under test then acts on.
 */
import { expect, it } from 'vitest';
import type { SessionEntry } from '#contract/auth/account-security.ts';
import type { Invitation, TeamMember } from '#contract/team/team-member.ts';
import { clients } from '#server/attorneys/firm-records.ts';
import { membershipsOf } from '#server/auth/memberships.ts';
import { openSession } from '#server/auth/sessions.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';

const MEMBERS = '/api/auth/team/members';
const ASHA = { fullName: 'Asha Said', email: 'asha@example.test', password: 'karibu-sana', role: 'cashier' };

const PASSWORD = { mode: 'set', password: 'nywila-mpya' };

type Saved = { member: TeamMember };

// The upper-case CRM is stored as crm and brings messaging with it, while dashboard is dropped.
// The update sends manufacturing roles alone, so branch scope and module access must survive it;
// roaster joins cashier, but owner does not get in by that field.
it('grants bundle partners, keeps what an update leaves out, and gives an administrator everything', async () => {
  const { api, branchId } = await testCompany();
  const scope = { accessAllBranches: false, branchIds: [branchId] };
  const { member } = await api.post<Saved>(MEMBERS, { ...ASHA, ...scope, moduleAccess: ['CRM', 'dashboard'] });
  const change = async (body: object) => (await api.put<Saved>(`${MEMBERS}/${member.userId}`, body)).member;

  expect(await change({ manufacturingRoles: ['roaster', 'owner'] })).toMatchObject({
    ...scope,
    primaryBranchId: branchId,
    moduleAccess: ['crm', 'messaging'],
    roles: ['cashier', 'roaster'],
  });
  // Changing the main role replaces cashier and leaves roaster. The pos list sent along is not
  // kept: an administrator has no module list, which here stands for full access.
  const promoted = await change({ role: 'company_admin', moduleAccess: ['pos'] });
  expect(promoted).toMatchObject({ roles: ['company_admin', 'roaster'], accessAllBranches: true });
  expect(promoted.moduleAccess).toBeUndefined();
});

it('refuses what would weaken the company', async () => {
  const owner = await testCompany();
  const cashier = owner.addMember({ roles: ['cashier'] });
  const ownerPath = `${MEMBERS}/${owner.member.userId}`;
  // Each attempt is a function, so its request starts only when the loop reaches it. The owner is
  // the one administrator here, since the added member is a cashier, and that is what makes the
  // first two fail as last_administrator. The short password has seven characters.
  const attempts: [() => Promise<unknown>, string][] = [
    [() => owner.api.put(ownerPath, { role: 'cashier' }), 'last_administrator'],
    [() => owner.api.delete(ownerPath), 'last_administrator'],
    [() => owner.api.post(MEMBERS, { ...ASHA, password: '1234567' }), 'team_member_password_too_short'],
    [() => owner.api.post(MEMBERS, { ...ASHA, email: cashier.member.email }), 'email_already_registered'],
    [() => owner.api.post(MEMBERS, { ...ASHA, accessAllBranches: false, branchIds: [] }), 'empty_scope'],
    [() => cashier.api.put(`${MEMBERS}/${cashier.member.userId}`, { role: 'owner' }), 'admin_required'],
    [() => cashier.api.post(`${ownerPath}/set-password`, { mode: 'generate' }), 'admin_required'],
    [() => cashier.api.post(`${ownerPath}/login-emails`, { email: 'me@example.test' }), 'admin_required'],
    [() => cashier.api.get('/api/auth/team/invites'), 'admin_required'],
  ];
  for (const [attempt, error] of attempts) await expect(attempt()).rejects.toMatchObject({ error });
});

it('keeps the owner an administrator until they have handed the company over', async () => {
  const owner = await testCompany();
  // With a second administrator in place, last_administrator cannot be the reason for the refusal;
  // what remains is the ownership itself.
  const partner = owner.addMember({ roles: ['company_admin'] });
  const path = `${MEMBERS}/${owner.member.userId}`;
  const demote = () => partner.api.put(path, { role: 'cpa' });
  for (const attempt of [demote, () => partner.api.delete(path)])
    await expect(attempt()).rejects.toMatchObject({ error: 'owner_must_hand_over' });

  await owner.api.post('/api/tenants/transfer-ownership', { newOwnerId: partner.member.userId });
  // The same two requests pass now that the partner owns the company.
  await demote();
  await partner.api.delete(path);
});

it.each<[string, (owner: SignedIn, member: string) => Promise<unknown>]>([
  ['their password is reset', ({ api }, member) => api.post(`${member}/set-password`, PASSWORD)],
  ['they are removed', ({ api }, member) => api.delete(member)],
])('signs a member out, and out of what they opened as someone else, when %s', async (_event, end) => {
  const owner = await testCompany();
  const partner = owner.addMember({ roles: ['company_admin'] });
  const { clientId } = clients.insert(owner.context, { displayName: 'Juma Builders', portalEnabled: true });
  const logIn = async () =>
    (await partner.api.post<{ token: string }>(`/api/attorneys/clients/${clientId}/portal-session`)).token;
  const visitor = await testVisitor();
  const open = (token: string) =>
    visitor.post<{ sessionId: string }>('/api/portals/customer/sessions/exchange', { token });
  const { sessionId } = await open(await logIn());
  // One link is exchanged for a portal session and the other is held back, so the test covers both
  // a session already open and a token nobody has used.
  const unusedLink = await logIn();

  await end(owner, `${MEMBERS}/${partner.member.userId}`);
  await expect(partner.api.get(MEMBERS)).rejects.toMatchObject({ status: 401 });
  await expect(visitor.get(`/api/portals/customer/sessions/${sessionId}`)).rejects.toMatchObject({ status: 401 });
  await expect(open(unusedLink)).rejects.toMatchObject({ status: 400 });
});

it('lets a further address sign in only once it is confirmed', async () => {
  const { api, context, member } = await testCompany();
  const email = 'amina@amani.test';
  await api.post(`${MEMBERS}/${member.userId}/login-emails`, { email });
  // The address is stored by now but unconfirmed, so it must lead to no membership.
  expect(membershipsOf(context, email)).toEqual([]);

  // The text carries the link in two languages; the expression takes the first and stops at the
  // next whitespace.
  const link = /http\S+/.exec(context.outbox.messages().at(-1)?.text ?? '')?.[0] ?? '';
  await (await testVisitor()).send('GET', link);
  expect(membershipsOf(context, email)).toMatchObject([{ userId: member.userId }]);
});

it('ends the sessions that a changed number or a removed address had opened, and no other', async () => {
  const owner = await testCompany();
  const { context, api } = owner;
  const { member } = await api.post<Saved>(MEMBERS, { ...ASHA, phone: '0712 000 111' });
  const path = `${MEMBERS}/${member.userId}`;
  const further = 'asha.said@example.test';
  await api.post(`${path}/login-emails`, { email: further });
  // One session for each identifier: the phone number in its 255 form, the added address and the
  // main one. The statuses below keep this order.
  const opened = ['255712000111', further, ASHA.email].map((identifier) => {
    const { token } = openSession(context, member, new Request('http://localhost'), identifier);
    return api.withHeaders({ authorization: `Bearer ${token}` });
  });
  const live = async () => (await Promise.all(opened.map((one) => one.send('GET', MEMBERS)))).map((one) => one.status);

  // The number is the same in another spelling, 0712 000 111 against +255712000111, so no session
  // may end; the next update really changes it.
  await api.put(path, { fullName: 'Asha S. Said', phone: '+255712000111' });
  expect(await live()).toEqual([200, 200, 200]);
  await api.put(path, { phone: '0754 000 111' });
  expect(await live()).toEqual([401, 200, 200]);
  await api.delete(`${path}/login-emails/${further}`);
  expect(await live()).toEqual([401, 401, 200]);
});

it('admits an invited person once, with the access chosen for them', async () => {
  const { api, branchId } = await testCompany();
  const visitor = await testVisitor();
  const { invite } = await api.post<{ invite: Invitation }>('/api/auth/team/invite', {
    ...ASHA,
    moduleAccess: ['pos'],
    primaryBranchId: branchId,
  });
  // Asks for the owner role, which must be ignored in favour of the cashier role in the
  // invitation.
  const accept = () => visitor.post('/api/auth/team/invite/accept', { ...ASHA, role: 'owner', token: invite.token });

  expect(await accept()).toMatchObject({ actor: { roles: ['cashier'], moduleAccess: ['pos'] } });
  await expect(accept()).rejects.toMatchObject({ error: 'invite_not_found' });
  const { members } = await api.get<{ members: TeamMember[] }>(MEMBERS);
  expect(members.find(({ email }) => email === ASHA.email)).toMatchObject({ primaryBranchId: branchId });
});

it('makes API keys that work until they are revoked', async () => {
  const { api } = await testCompany();
  const { key } = await api.post<{ key: string }>('/api/tenants/api-keys', { label: 'Shop sync' });
  const program = api.withHeaders({ authorization: `Bearer ${key}` });
  // The key has to outlive this: the next request is made with it and must succeed.
  await api.post('/api/auth/sessions/revoke-all');

  const { sessions } = await program.get<{ sessions: SessionEntry[] }>('/api/auth/sessions');
  // The key shows up among the sessions as the entry with an apiKeyLabel, and revoking that entry
  // is what ends it.
  await api.post(
    '/api/auth/sessions/revoke',
    sessions.find(({ apiKeyLabel }) => apiKeyLabel),
  );
  await expect(program.get(MEMBERS)).rejects.toMatchObject({ status: 401 });
});
