/*
 * Each test puts the server or the browser's storage into some state, loads a page, and then reads
 * the address, the visible headings and the keys left in `localStorage`. Tests that take the
 * `company` fixture start with its token already in the browser, while the support token test
 * leaves it out and so starts signed out. Server state is changed directly through `company.api`,
 * so the browser learns of it only by its own next check. Request routes and init scripts are set
 * before the navigation they should affect.
 */
import type { Page } from '@playwright/test';
import { AUTH_KEYS } from '#contract/app/auth-snapshot.ts';
import { press } from '#e2e/harness/controls.ts';
import { settled } from '#e2e/harness/settled.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { runAsInstalledApp, signInWithCode } from './installed-app.ts';

const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key);
/**
 * Gives an empty string when no brand has been set on the root element, which is what the other
 * company's case expects.
 */
const brandOf = (page: Page) => page.evaluate(() => document.documentElement.style.getPropertyValue('--brand'));

test('a page load checks the session once, first, and reads the settings once', async ({ page, company }) => {
  await company.api.patch('/api/tenants/settings', { brandColor: '#1f7a4d' });
  const paths: string[] = [];
  // Registered before the navigation, because `calls[0]` means nothing if the first request of the
  // load could be missed.
  page.on('request', (request) => paths.push(new URL(request.url()).pathname));
  await page.goto('/dashboard/');
  await expect.poll(() => brandOf(page)).toBe('#1f7a4d');
  await settled(page);

  const calls = paths.filter((path) => path.startsWith('/api/'));
  expect(calls[0]).toBe('/api/auth/session');
  // The pattern matches both paths, so two matches are one session check and one settings read; a
  // repeat of either would make three.
  expect(calls.filter((path) => /auth\/session$|tenants\/settings$/.test(path))).toHaveLength(2);
});

test("the cached brand is painted before any script arrives, but never another company's", async ({
  page,
  company,
  signInAs,
}) => {
  // With these scripts aborted, the colour can only come from what the document does by itself.
  await page.route('**/assets/*.js', (route) => route.abort());
  for (const [owner, painted] of [
    [company.tenantId, '#1f7a4d'],
    ['tenant-other', ''],
  ] as const) {
    // The cached colour is the same in both passes and only its owner differs, so the owner alone
    // decides whether it is painted.
    await signInAs(company, { 'vexla-brand-tenant': owner, 'vexla-brand-color': '#1f7a4d' });
    await page.goto('/dashboard/');
    expect(await brandOf(page)).toBe(painted);
  }
  // The other company's colour is removed from storage too, not merely left unpainted.
  expect(await stored(page, 'vexla-brand-color')).toBeNull();
});

test('a revoked session is cleared, and signing in returns to the page', async ({ page, server, company }) => {
  await runAsInstalledApp(page);
  await page.goto('/inventory/?tab=items');
  await settled(page);
  // Ends the session on the server while the browser still holds its keys, so the reload presents
  // a token that is no longer valid.
  await company.api.post('/api/auth/logout');
  // Returns as soon as the navigation is committed, because the page soon leaves for the sign-in
  // page by itself.
  await page.reload({ waitUntil: 'commit' });

  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  for (const key of AUTH_KEYS) expect(await stored(page, key)).toBeNull();
  await signInWithCode(page, server, company.member.email);
  await expect(page).toHaveURL('/inventory/?tab=items');
});

test('a server in trouble does not end the session', async ({ page, company }) => {
  // A 502 says nothing about the token, so both the token and the address must survive it.
  await page.route('**/api/auth/session', (route) => route.fulfill({ status: 502, body: 'Bad gateway' }));
  await page.goto('/dashboard/');
  await settled(page);
  await expect(page).toHaveURL('/dashboard/');
  expect(await stored(page, 'vexla-auth-token')).toBe(company.token);
});

test('a start without a network checks the session when it returns', async ({ page, company }) => {
  // Only the flag says offline. The network itself works, so the check can reach the server once
  // the event is dispatched.
  await page.addInitScript(() => Object.defineProperty(navigator, 'onLine', { value: false }));
  // Makes the later check fail. Until it runs, the token that is still stored shows that nothing
  // has been asked yet.
  await company.api.post('/api/auth/logout');
  await page.goto('/dashboard/');
  // Waits for a global set by the page's scripts, so the token is not read before they had a
  // chance to clear it.
  await page.waitForFunction(() => 'VexlaSidebar' in globalThis);
  expect(await stored(page, 'vexla-auth-token')).toBe(company.token);

  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect(page).toHaveURL('/app-login/index.html?redirect=%2Fdashboard%2F');
});

test('a closed page says why, and offers a way out', async ({ page, company, signInAs }) => {
  await signInAs(company.addMember({ roles: ['employee'], moduleAccess: ['messaging'] }));
  await page.goto('/accounting/');
  await expect(page.getByRole('heading', { name: "You don't have access to Accounting" })).toBeVisible();
  await expect(page).toHaveURL('/accounting/');

  const cashier = company.addMember({ roles: ['cashier'], moduleAccess: ['pos'] });
  await signInAs(cashier);
  await page.goto('/dashboard/');
  await expect(page.getByRole('heading', { name: 'Selling happens in the POS app' })).toBeVisible();
  await page.getByRole('button', { name: 'Sign Out' }).click();
  // The page does not run as an installed app here, so signing out needs this second confirmation.
  await page.getByRole('button', { name: 'Sign out anyway' }).click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  // Uses the cashier's old token directly: the session has ended on the server and was not just
  // forgotten by the browser.
  await expect(cashier.api.get('/api/auth/session')).rejects.toMatchObject({ status: 401 });
});

test('a support token opens its company, and leaves the address', async ({ page, server }) => {
  await page.goto('/dashboard/?support_token=wrong', { waitUntil: 'commit' });
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();

  const { token } = server.createCompany();
  await page.goto(`/dashboard/?support_token=${token}`, { waitUntil: 'commit' });
  await expect(page).toHaveURL('/dashboard/');
  // A support session is stored without an expiry, hence the null beside the token.
  expect([await stored(page, 'vexla-auth-token'), await stored(page, 'vexla-auth-expires-at')]).toEqual([token, null]);
});

test("another company's link asks first, and changes nothing unless it may", async ({ page, server, company }) => {
  const stranger = server.createCompany({ company: { displayName: 'AMANI TRADERS LTD.' } });
  const open = ({ token }: { token: string }) =>
    page.goto(`/dashboard/?support_token=${token}`, { waitUntil: 'commit' });
  const question = page.getByRole('alertdialog');
  await open(stranger);
  // Both companies have the same display name, so the question has to say that they are different
  // ones.
  await expect(question).toContainText('another company that is also called AMANI TRADERS LTD.');
  await press(question, 'Stay');
  await expect(page).toHaveURL('/dashboard/');
  expect(await stored(page, 'vexla-auth-token')).toBe(company.token);

  // A link to the company already open goes through without a question.
  await open(company);
  await expect(page).toHaveURL('/dashboard/');
  await open(stranger);
  await press(question, 'Open');
  await expect(page).toHaveURL('/dashboard/');
  expect(await stored(page, 'vexla-auth-token')).toBe(stranger.token);
});
