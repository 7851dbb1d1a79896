/*
 * Tests the portal through its HTTP routes, from sign-in and password reset to sign-up, privacy
 * and staff access. The lender helper sets up a company with one active borrower who has a
 * password, and gives back the calls the tests need. Companies made here are visible to one
 * another's phone sign-in, so each test uses a phone number of its own.
 */
import { expect, it } from 'vitest';
import type { PortalLoginResult } from '#contract/microfinance/portal/borrower-portal.ts';
import { fromAddress } from '#server/platform/http/caller-address.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { changeLog } from '../change-log.ts';
import { clients } from '../records.ts';
import { activeBorrower } from '../testing/borrowers.ts';
import { paidOutLoan } from '../testing/paid-out-loan.ts';
import { issueHandOverCode } from './borrowers.ts';

const PORTAL = '/api/mf/client-portal';
const refusal = (status: number, error: string) => ({ status, error });

/**
 * The password is set by staff through the API, after which the borrower can log in. ask sends no
 * session token, as the routes it serves are public. Fields given to login replace the defaults,
 * which is how a test sends a wrong password.
 */
async function lender(phoneNumber: string, password = 'siri') {
  const company = await testCompany();
  const { clientId } = await activeBorrower(company, { phoneNumber });
  await company.api.post(`${PORTAL}/set-password`, { clientId, password });
  const bearing = (token = '') => company.api.withHeaders({ authorization: `Bearer ${token}` });
  const ask = (path: string, body: object) => bearing().post<PortalLoginResult>(`${PORTAL}/${path}`, body);
  const login = (body = {}) => ask('login', { phone: phoneNumber, password, ...body });
  return { ...company, clientId, tenantId: company.context.tenantId, bearing, ask, login };
}

it('offers only the lenders at which the password matches, until it changes there', async () => {
  const phone = '0754000001';
  // Three lenders know the same phone, but the third has another password. Two matches and no
  // chosen lender mean a list of providers and no session.
  const [first, second, stranger] = [await lender(phone), await lender(phone), await lender(phone, 'other')];
  const { providers, switchToken, token } = await first.login();
  expect(token).toBeUndefined();
  expect(providers?.map(({ tenantId }) => tenantId).toSorted()).toEqual([first.tenantId, second.tenantId].toSorted());

  const switchTo = ({ tenantId }: { tenantId: string }) => first.ask('switch-provider', { tenantId, switchToken });
  expect((await switchTo(second)).client?.clientId).toBe(second.clientId);
  await expect(switchTo(stranger)).rejects.toMatchObject({ status: 403 });
  // The same switch token opened this lender a moment ago. The new password ends that lender's
  // part of it.
  await second.api.post(`${PORTAL}/set-password`, { clientId: second.clientId, password: 'changed' });
  await expect(switchTo(second)).rejects.toMatchObject({ status: 403 });
});

it('stops comparing after five wrong passwords', async () => {
  const { login } = await lender('0754000002');
  for (let count = 0; count < 5; count += 1)
    await expect(login({ password: 'guess' })).rejects.toMatchObject({ status: 401 });
  // The password is right this time. The 429 shows that it is no longer compared once five tries
  // are spent.
  await expect(login()).rejects.toMatchObject({ status: 429 });
});

it('resets a password by a code that bears five tries, and ends the old sessions', async () => {
  const phone = '0754000003';
  const { context, tenantId, ask, login, bearing } = await lender(phone);
  const { token } = await login();
  async function newCode() {
    await ask('forgot-password', { phone, tenantId });
    // Takes six digits followed by a full stop from the latest message, leaving the stop out. It
    // is undefined if the message has no code.
    return /\d{6}(?=\.)/.exec(context.outbox.messages().at(-1)?.text ?? '')?.[0];
  }
  const reset = (otp?: string) => ask('reset-password', { phone, tenantId, otp, newPassword: 'mpya' });

  const spent = await newCode();
  for (let count = 0; count < 5; count += 1)
    await expect(reset('wrong')).rejects.toMatchObject(refusal(400, 'invalid_otp'));
  // Even the right code is refused after five wrong ones.
  await expect(reset(spent)).rejects.toMatchObject(refusal(429, 'too_many_requests'));
  // A fresh code, asked for and used from another caller address, works and signs the borrower in.
  const code = await fromAddress('10.0.0.2', async () => {
    const sent = await newCode();
    expect(await reset(sent)).toHaveProperty('token');
    return sent;
  });
  // A code that has been used is answered as expired. The session from before the reset is ended
  // too.
  await expect(reset(code)).rejects.toMatchObject(refusal(400, 'otp_expired'));
  await expect(bearing(token).get(`${PORTAL}/me`)).rejects.toMatchObject({ status: 401 });
  // Two codes were texted, and the refused resets cost nothing.
  expect(smsAccount.read(context).balance).toBe(98);
  smsAccount.merge(context, { balance: 0 });
  // With no credits left, a known and an unknown phone must get the same 402, or the answer would
  // tell which numbers are clients.
  for (const asked of [phone, '0754999999'])
    await fromAddress('10.0.0.3', () =>
      expect(ask('forgot-password', { phone: asked, tenantId })).rejects.toMatchObject({ status: 402 }),
    );
});

it('sends no code to a phone that several clients share', async () => {
  const phone = '0754000008';
  const company = await lender(phone);
  await activeBorrower(company, { phoneNumber: phone, firstName: 'Neema' });
  await company.ask('forgot-password', { phone, tenantId: company.tenantId });
  const text = company.context.outbox.messages().at(-1)?.text;
  expect(text).toContain('ofisi');
  // The text points to the office and must hold no code, as either client could use it.
  expect(text).not.toMatch(/\d{6}/);
  // The second client has no password, so the phone still opens the first one's account directly.
  expect(await company.login()).toHaveProperty('token');
});

it('lets a sign-up or a KYC update take over nobody, and set no status', async () => {
  const { api, context, ask, bearing } = await lender('0754000004');
  const signupToken = new URL((await api.get<{ url: string }>(`${PORTAL}/signup-link`)).url).searchParams.get('signup');
  // The status and photoUrl are fields a borrower must not be able to set. They are sent both at
  // sign-up and in the KYC update.
  const person = {
    firstName: 'Juma',
    lastName: 'Kweka',
    crbConsentGiven: false,
    status: 'active',
    photoUrl: '/api/mf/media/another.jpg',
  };
  const register = (phoneNumber: string) =>
    ask('register', { ...person, phoneNumber, signupToken, password: 'siri', dataPrivacyConsentGiven: true });

  await expect(register('0754000004')).rejects.toMatchObject(refusal(409, 'already_registered'));
  const { token, client } = await register('0754000005');
  const update = (phoneNumber: string) =>
    bearing(token).put(`${PORTAL}/kyc`, { ...person, phoneNumber, occupation: 'Tailor' });
  await expect(update('0754000004')).rejects.toMatchObject(refusal(409, 'already_registered'));
  // Keeping one's own number must pass, so the check for a taken phone has to leave out the client
  // being updated.
  await update('0754000005');
  const stored = clients.find(context, client?.clientId);
  // The occupation proves that the update was stored, while the status and photo sent with it were
  // ignored.
  expect([stored?.status, stored?.occupation, stored?.photoUrl]).toEqual(['pending_kyc', 'Tailor', undefined]);
});

it("shows a borrower neither another's loan nor the lender's notes", async () => {
  const { api, context, clientId, login, bearing } = await lender('0754000006');
  await api.put(`/api/mf/clients/${clientId}`, { amlStatus: 'flagged' });
  const borrower = bearing((await login()).token);
  const { loanId } = paidOutLoan(context);

  expect(await borrower.get(`${PORTAL}/me`)).not.toHaveProperty('amlStatus');
  // The loan is another client's, and a 404 does not even confirm that it exists.
  await expect(borrower.get(`${PORTAL}/loans/${loanId}/schedule`)).rejects.toMatchObject({ status: 404 });
  await expect(borrower.post(`${PORTAL}/payment-link`, { loanId })).rejects.toMatchObject({ status: 404 });
  await expect(
    borrower.post(`${PORTAL}/change-password`, { currentPassword: 'guess', newPassword: 'mpya' }),
  ).rejects.toMatchObject({ status: 400 });
});

it('audits a staff hand-over, and takes a one-time code once', async () => {
  const { api, context, clientId, ask } = await lender('0754000007');
  const { expiresAt } = await api.post<{ expiresAt: string }>(`${PORTAL}/impersonate`, { clientId });
  // The staff session lasts 30 minutes, or 1,800,000 ms, well under the hour allowed here.
  expect(Date.parse(expiresAt) - Date.now()).toBeLessThan(3_600_000);
  expect(changeLog.latest(context, 1)).toMatchObject([{ action: 'portal_opened_as_client', userId: context.userId }]);

  const code = issueHandOverCode(context, clientId);
  expect((await ask('consume-sso', { code })).client?.clientId).toBe(clientId);
  // The first use revoked the code, so the second finds no grant.
  await expect(ask('consume-sso', { code })).rejects.toMatchObject({ status: 400 });
});
