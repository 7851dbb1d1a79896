/*
 * Drives the auth routes through a test backend, as a visitor, as the app or as a holder of a
 * token. Codes and reset links are read from the backend's outbox, which the tests share, so each
 * helper reads the latest message right after the request that sent it. Time is moved by setting
 * the clock, which is put back after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { SessionReply } from '#contract/auth/session.ts';
import type { CodeSent, CompanyChoice } from '#contract/auth/sign-in.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { fromAddress } from '#server/platform/http/caller-address.ts';
import { testBackend, testCompany, testVisitor } from '#server/platform/testing/test-company.ts';

const visitor = await testVisitor();
/**
 * These two headers are what the app-otp routes ask for before they do anything else.
 */
const app = visitor.withHeaders({ 'x-vexla-app-shell': 'pwa', 'x-vexla-app-device-id': 'device-1' });
const { outbox } = (await testBackend()).services;

const holding = (token: string) => visitor.withHeaders({ authorization: `Bearer ${token}` });
const lastText = () => outbox.messages().at(-1)?.text ?? '';
const verify = <Reply>(body: object) => app.post<Reply>('/api/auth/app-otp/verify', body);
/**
 * Counts from the present clock, mocked or not, so calls add up: 3 minutes and then 20 days end 20
 * days and 3 minutes on.
 */
const minutesPass = (minutes: number) => vi.setSystemTime(Date.now() + minutes * MINUTE_MS);

async function askForCode(identifier: string) {
  const { challengeId } = await app.post<CodeSent>('/api/auth/app-otp/start', { identifier });
  // The message opens with the six digits in either language. An identifier that nobody has sends
  // nothing, and this would then read an older message.
  return { challengeId, code: lastText().slice(0, 6) };
}

afterEach(() => void vi.useRealTimers());

test('a code signs in once, by a phone number however it is written', async () => {
  const { tenantId } = await testCompany({ owner: { phone: '+255 713 000 111' } });
  // The member's number is written +255 713 000 111 and typed here as 0713000111. They match
  // because both are normalized before they are compared.
  const challenge = await askForCode('0713000111');
  const { token } = await verify<SessionReply>(challenge);
  expect(await holding(token).get('/api/auth/session')).toMatchObject({ actor: { tenantId } });
  // The first success deleted the challenge, so even the right code finds no row.
  await expect(verify(challenge)).rejects.toMatchObject({ error: 'invalid_code' });
});

test('a code dies after five wrong tries or ten minutes, and codes cannot be asked for without end', async () => {
  const { email } = (await testCompany()).member;
  const guessed = await askForCode(email);
  // Each wrong code takes one of the challenge's five attempts and also counts as a try against
  // the identifier.
  for (const code of ['1', '2', '3', '4', '5']) {
    await expect(verify({ ...guessed, code })).rejects.toMatchObject({ error: 'invalid_code' });
  }
  // The code is right this time, but the tries from this caller address are used up, which is
  // refused before the code is compared.
  await expect(verify(guessed)).rejects.toMatchObject({ status: 429 });
  // Asking is stopped by those same wrong answers: one code has been asked for so far, yet opening
  // a challenge first requires tries left for answering.
  await expect(askForCode(email)).rejects.toMatchObject({ status: 429 });
  // Tries are counted apart for another caller address, but the challenge's own five attempts are
  // gone wherever the call comes from. A fresh code has its own five and works.
  await fromAddress('10.0.0.2', async () => {
    await expect(verify(guessed)).rejects.toMatchObject({ error: 'invalid_code' });
    expect(await verify(await askForCode(email))).toHaveProperty('token');
  });

  minutesPass(10);
  const late = await askForCode(email);
  // With the late one this makes five requests, and the sixth is refused.
  for (let more = 0; more < 4; more += 1) await askForCode(email);
  await expect(askForCode(email)).rejects.toMatchObject({ status: 429 });
  // A challenge must expire later than now to be met, so at exactly ten minutes it is already
  // dead.
  minutesPass(10);
  await expect(verify(late)).rejects.toMatchObject({ error: 'invalid_code' });
});

test('asking for a code needs the app, and does not tell who has an account', async () => {
  const body = { identifier: 'nobody@example.test' };
  const sentBefore = outbox.messages().length;
  await expect(visitor.post('/api/auth/app-otp/start', body)).rejects.toMatchObject({ status: 403 });
  expect(await app.post('/api/auth/app-otp/start', body)).toEqual({
    challengeId: expect.any(String),
    maskedDestination: 'no***@example.test',
  });
  // The reply looks like that for a real account, and the outbox alone shows the difference.
  expect(outbox.messages()).toHaveLength(sentBefore);
});

test('a person chooses only among their own companies, and only after the code', async () => {
  const owner = { email: 'two@example.test' };
  // The first two companies share an owner's address, so that address has two memberships. The
  // third belongs to someone else.
  const [, second, foreign] = [await testCompany({ owner }), await testCompany({ owner }), await testCompany()];
  const select = (selectionToken: unknown, { tenantId }: { tenantId: string }) =>
    app.post('/api/auth/app-otp/select', { selectionToken, tenantId });

  const challenge = await askForCode(owner.email);
  // A challenge is looked up by its purpose too, so a sign-in id is no selection token. It is not
  // spent by this, and the code still works below.
  await expect(select(challenge.challengeId, second)).rejects.toMatchObject({ status: 400 });
  const { selectionToken } = await verify<CompanyChoice>(challenge);
  await expect(select(selectionToken, foreign)).rejects.toMatchObject({ status: 400 });
  // The same token works after the refused choice, because a refusal undoes the spending of the
  // challenge.
  expect(await select(selectionToken, second)).toMatchObject({ tenant: { tenantId: second.tenantId } });

  // The code is right, but neither company is of this product line and the owner has no such
  // module there.
  const forEvents = { ...(await askForCode(owner.email)), preferredModule: 'solvane' };
  await expect(verify(forEvents)).rejects.toMatchObject({ error: 'no_solvane_workspace' });
});

test('after a refresh the old token lasts a moment, the new one weeks, and signing out ends it', async () => {
  const { api } = await testCompany();
  // The old token now ends after the two minutes of grace at the latest. It still answers at once,
  // but not three minutes later.
  const renewed = holding((await api.post<SessionReply>('/api/auth/refresh')).token);
  await api.get('/api/auth/session');
  minutesPass(3);
  await expect(api.get('/api/auth/session')).rejects.toMatchObject({ status: 401 });

  minutesPass(20 * 24 * 60);
  await renewed.post('/api/auth/logout');
  await expect(renewed.get('/api/auth/session')).rejects.toMatchObject({ status: 401 });
});

const registration = {
  fullName: 'Zawadi Kimaro',
  email: 'Zawadi@example.test',
  password: 'mlima-mrefu',
  businessName: 'Mlima Traders',
  tin: '123456789',
};

// Each row spoils one field of a valid registration, so the 400 can come from that field alone.
// The password has seven characters, one short of the least allowed.
test.each([
  { businessName: 'Mlima' },
  { businessName: 'Mlima &' },
  { tin: '023-456-789' },
  { tin: '7123456789' },
  { password: 'seven77' },
  { email: 'zawadi@example' },
])('registration refuses %j', async (fault) => {
  await expect(visitor.post('/api/auth/register', { ...registration, ...fault })).rejects.toMatchObject({
    status: 400,
  });
});

test('registration founds a company once, and a reset link ends its sessions once', async () => {
  const session = await visitor.post<SessionReply>('/api/auth/register', registration);
  expect(session).toMatchObject({ actor: { roles: ['company_admin'] }, tenant: { tin: '123-456-789' } });
  // The address was stored in lower case, and this second attempt is lowered before it is
  // compared.
  await expect(visitor.post('/api/auth/register', registration)).rejects.toMatchObject({ error: 'email_taken' });

  await visitor.post('/api/auth/forgot-password', { email: 'zawadi@example.test' });
  // The mailed link is the one place to read the token, since the store keeps a hash and the reply
  // says nothing of it.
  const reset = { token: lastText().split('#token=')[1], password: 'another-one' };
  await visitor.post('/api/auth/reset-password', reset);
  // The reset ended the session that registration opened, though nobody signed out of it.
  await expect(holding(session.token).get('/api/auth/session')).rejects.toMatchObject({ status: 401 });
  await expect(visitor.post('/api/auth/reset-password', reset)).rejects.toMatchObject({ error: 'invalid_token' });
});
