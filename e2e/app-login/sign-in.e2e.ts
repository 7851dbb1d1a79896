/*
 * These tests drive the sign-in page in a plain tab, where codes are refused, and as an installed
 * app, where they work. The helpers request a code, take it from the server's outbox and type it;
 * the tests then check the address reached or the alert shown. Lost answers and broken networks
 * are made with request routes, and the way a route fails decides which message is expected.
 */
import type { Route } from '@playwright/test';
import { press, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { askForCode, runAsInstalledApp, signInWithCode } from './installed-app.ts';

test('a plain tab refuses and sends nothing', async ({ page }) => {
  const sent: string[] = [];
  // Listens from before the first load and collects auth requests only; the list must still be
  // empty at the end.
  page.on('request', (request) => request.url().includes('/api/auth/') && sent.push(request.url()));
  await page.goto('/');
  await askForCode(page, 'owner@demo.test');

  await expect(page.getByRole('alert')).toContainText('OTP sign-in is available only in the installed app.');
  // The alert is already open when the language changes, so it has to be translated in place.
  await page.getByRole('button', { name: 'Kiswahili' }).click();
  await expect(page.getByRole('alert')).toContainText('programu iliyosakinishwa');
  await page.getByRole('button', { name: 'Sakinisha app' }).click();
  await expect(page.getByRole('dialog', { name: 'Sakinisha Vexla' })).toBeVisible();
  expect(sent).toEqual([]);
});

test('signing out of a browser first names the way back in', async ({ page, company }) => {
  await page.goto('/dashboard/');
  await page.getByRole('button', { name: 'Account' }).click();
  await press(page, 'Sign Out');
  await expect(topDialog(page)).toContainText('only in the installed app');
  await press(page, 'Install the app');
  await expect(page.getByRole('dialog', { name: 'Install Vexla' })).toBeVisible();
  // Choosing to install instead of signing out leaves the session alive on the server.
  await expect(company.api.get('/api/auth/session')).resolves.toBeTruthy();
});

test.describe('in the installed app', () => {
  // The flag is set by an init script, so it has to be registered before a test opens its first
  // page.
  test.beforeEach(({ page }) => runAsInstalledApp(page));

  test('the code leads to the page that was asked for, and sign-in then forwards by itself', async ({
    page,
    server,
  }) => {
    // The older-style `next` parameter is carried over as `redirect`, in encoded form:
    // `/inventory/` becomes `%2Finventory%2F`.
    await page.goto('/login/?next=/inventory/');
    await expect(page).toHaveURL('/app-login/index.html?redirect=%2Finventory%2F');
    await signInWithCode(page, server, server.createCompany().member.email);
    await expect(page).toHaveURL('/inventory/');

    // An address that begins with two slashes names another host, so it is ignored and the
    // signed-in user lands on the dashboard.
    await page.goto('/app-login/?redirect=//evil.example/', { waitUntil: 'commit' });
    await expect(page).toHaveURL('/dashboard/');
  });

  test('a code whose answer was lost on the way still signs in at the next press', async ({ page, server }) => {
    // `route.fetch` lets the server handle the code, then the abort keeps its answer from the
    // page. The code is therefore used up as far as the server knows.
    const loseAnswer = async (route: Route) => {
      await route.fetch();
      await route.abort();
    };
    // Applies to one request only, so the second press of the button gets its answer.
    await page.route('**/app-otp/verify', loseAnswer, { times: 1 });
    await page.goto('/app-login/');
    await signInWithCode(page, server, server.createCompany().member.email);
    await expect(page.getByRole('alert')).toContainText('Your internet is working');
    // The same code is sent again without retyping and has to be accepted.
    await page.locator('#verifyBtn').click();
    await expect(page).toHaveURL('/dashboard/');
  });

  test('a member of two companies chooses one without a second code', async ({ page, server }) => {
    const { email } = server.createCompany().member;
    // The second company has the same owner address, so one code proves membership in both and
    // only the choice is left.
    server.createCompany({ company: { displayName: 'Bahari Foods Ltd' }, owner: { email } });
    await page.goto('/app-login/');
    await signInWithCode(page, server, email);
    await page.getByRole('button', { name: 'Bahari Foods Ltd' }).click();

    await expect(page).toHaveURL('/dashboard/');
    expect(await page.evaluate(() => localStorage.getItem('vexla-auth-tenant'))).toContain('Bahari Foods Ltd');
  });

  test('the events product has its own brand, and says when there is no events company', async ({ page, server }) => {
    await page.goto('/app-login/?module=solvane');
    await expect(page).toHaveTitle('Vexla Events');
    await signInWithCode(page, server, server.createCompany().member.email);

    await expect(page.getByRole('alert')).toContainText('No Solvane company is linked to this account.');
    // Compares the whole text, so the picker may hold these two offers and nothing else.
    await expect(page.locator('#appPicker')).toHaveText('Create a Solvane account · Vexla Business login');
  });

  test('each failure says whose fault it is, and keeps what was typed', async ({ page, context }) => {
    const alert = page.getByRole('alert');
    const send = page.getByRole('button', { name: 'Send sign-in code' });
    await page.goto('/app-login/');
    // The address contains a zero-width space, which typed or pasted text can carry unseen. It is
    // dropped, as the masked address here and the field's value at the end show.
    await askForCode(page, 'no\u200Bbody@example.test');
    await expect(page.getByText('Code sent to no***@example.test.')).toBeVisible();
    // No company was created for this address, yet the page reports a code as sent; the difference
    // shows only as an invalid code.
    await page.getByLabel('Sign-in code').fill('123456');
    await page.keyboard.press('Enter');
    await expect(alert).toHaveText('The code is invalid or expired.');

    await page.route('**/app-otp/start', (route) => route.fulfill({ status: 503, body: 'Bad gateway' }));
    await send.click();
    await expect(alert).toContainText('problem on our side (error 503)');

    // The newest matching route wins, so this replaces the 503 with a request that gets no answer
    // at all.
    await page.route('**/app-otp/start', (route) => route.abort());
    await send.click();
    await expect(alert).toContainText('Your internet is working');

    // With the health request failing as well, the page can no longer say that the internet works
    // and blames the connection to Vexla instead.
    await page.route('**/auth/health?*', (route) => route.abort());
    await send.click();
    await expect(alert).toContainText('Your phone could not reach Vexla.');

    // Offline is recognised ahead of the other causes, although both aborting routes are still in
    // place.
    await context.setOffline(true);
    await send.click();
    await expect(alert).toContainText('You appear to be offline.');
    // Four failures later the address is still in the field, without its invisible character.
    await expect(page.getByLabel('Email or phone number')).toHaveValue('nobody@example.test');
  });
});
