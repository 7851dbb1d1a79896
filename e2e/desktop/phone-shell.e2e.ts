/*
 * Runs the web application as the phone shell would and checks sign-in by SMS, the offline cover,
 * bundle updates and the gate for outdated versions. The plugin doubles are installed before each
 * test, so they are there at the first navigation. Tests then emit native events into the page and
 * compare what it shows, sends or asks of the plugins. Release answers come from mocked routes.
 */
import type { Page } from '@playwright/test';
import { askForCode } from '#e2e/app-login/installed-app.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { runInPhoneShell } from './phone-double.ts';

test.use({ viewport: PHONE });
test.beforeEach(({ page }) => runInPhoneShell(page));

async function openApp(page: Page, address = '/app-login/'): Promise<void> {
  await page.goto(address);
  // Native events emitted before this global exists could find no listener.
  await page.waitForFunction(() => 'VexlaCapacitor' in globalThis);
}

test('a code by SMS fills itself in, and the keychain keeps the session until the sign-out', async ({
  page,
  server,
}) => {
  const { email } = server.createCompany().member;
  await openApp(page, '/register/');
  const asked = page.waitForRequest('**/app-otp/start');
  await askForCode(page, email);
  expect((await asked).headers()).toMatchObject({
    'x-vexla-app-shell': 'android',
    'x-vexla-app-sms-hash': 'FA+9qCX9VSu',
  });
  await expect(page.getByLabel('Sign-in code')).toBeVisible();
  const text = server.outbox().findLast(({ to }) => to === email)?.text ?? '';
  // The first six characters of the message are the code, sent with a dash: `123456` arrives as
  // `123-456`, and the page has to cope with that.
  await page.evaluate((code) => phone.emit('smsOtpReceived', { code }), `${text.slice(0, 3)}-${text.slice(3, 6)}`);
  await expect(page).toHaveURL(/dashboard/);
  await expect(page.getByRole('main')).toBeVisible();

  // The doubled keychain lives in session storage and is untouched by this, so the session has to
  // come back from there.
  await page.evaluate(() => localStorage.clear());
  await openApp(page, '/dashboard/');
  await expect(page.getByRole('main')).toBeVisible();
  await expect(page).toHaveURL(/dashboard/);

  await page.evaluate('void VexlaAuth.logout()');
  await expect(page.getByLabel('Email or phone number')).toBeVisible();
  expect(await page.evaluate(() => Object.keys(sessionStorage))).not.toContain('session.vexla-auth-token');
});

test('a lost network covers the page, and is reported without the secrets in the address', async ({ page }) => {
  await openApp(page, '/app-login/?code=123456#token');
  const upload = page.waitForResponse('**/api/diagnostics/app');
  await page.evaluate(() => phone.emit('networkStatusChange', { connected: false, connectionType: 'none' }));
  await expect(page.locator('#vexla-offline-overlay')).toBeVisible();

  const reply = await upload;
  expect(reply.ok()).toBe(true);
  // The address opened was `/app-login/?code=123456#token`. The report may keep the parameter's
  // name, but neither its value nor the fragment.
  const href = expect.stringMatching(/\/app-login\/\?code$/);
  expect(reply.request().postDataJSON()).toMatchObject({ href, events: [{ type: 'network.status', href }] });
  await expect(page.locator('#vexla-offline-overlay')).toBeHidden();
});

test('an offered bundle is queued for the next start, from a secure address only', async ({ page }) => {
  // Taken one per check. `active` is already running and `new` has an insecure address, so both
  // are passed over. `downloaded` is on the phone and gives `next earlier` without a download;
  // `failed` is fetched again and gives `next fresh`.
  const offers = [
    { version: 'active', url: 'https://example.com/a.zip' },
    { version: 'new', url: 'http://example.com/a.zip' },
    { version: 'downloaded', url: 'https://example.com/a.zip' },
    { version: 'failed', url: 'https://example.com/a.zip' },
  ];
  await page.route('**/releases/capgo/latest?*', (route) => route.fulfill({ json: offers.shift() ?? {} }));
  await openApp(page);

  const comeBack = () =>
    page.evaluate(() => {
      // Each poll plays a return to the foreground, which prompts another check and uses up the
      // next offer.
      phone.emit('appStateChange', { isActive: true });
      return phone.calls;
    });
  await expect.poll(comeBack).toEqual(['next earlier', 'next fresh']);
});

test('an app that is too old is held at the gate, but never with a foreign or insecure installer', async ({ page }) => {
  const gate = page.getByRole('alertdialog', { name: 'Update required' });
  const installer = 'https://example.com/app.apk';

  async function openWithPolicy(policy: object) {
    // Runs once per policy on the same page; the newest handler answers. The policy is spread
    // last, so it can replace the default installer address.
    await page.route('**/releases/app-version?*', (route) =>
      route.fulfill({ json: { forceUpdate: true, downloadUrl: installer, ...policy } }),
    );
    const answered = page.waitForEvent('requestfinished', (request) => request.url().includes('app-version'));
    await openApp(page);
    // Without this wait, a hidden gate could merely mean that the answer had not come yet.
    await answered;
  }

  for (const policy of [{ product: 'solvane' }, { downloadUrl: 'http://example.com/app.apk' }]) {
    await openWithPolicy(policy);
    // The click succeeds only if nothing covers the form.
    await page.getByLabel('Email or phone number').click();
    await expect(gate).toBeHidden();
  }
  await openWithPolicy({ product: 'business' });
  await gate.getByRole('button', { name: 'Update now · Sasisha sasa' }).click();
  await page.evaluate(() => phone.emit('downloadProgress', { percent: 41.6 }));
  // Escape must not close the gate; the progress, 41.6 rounded to 42, is still expected
  // afterwards.
  await page.keyboard.press('Escape');
  await expect(gate).toContainText('Downloaded 42% · Imepakuliwa 42%');
  expect(await page.evaluate(() => phone.calls)).toEqual([`install ${installer}`]);
});
