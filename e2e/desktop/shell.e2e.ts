/*
 * Runs the real shell on the Chromium host and checks what a user of the installed application
 * relies on: a single window, the tray, a lasting session, live events, outside links and the
 * offline notice. Each test starts a `computer` and acts on its page, then reads the effects from
 * the page, the window state or the recorded system calls. Restarting through `start` keeps the
 * profile and the files, and that is how persistence is tested.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { signInWithCode } from '#e2e/app-login/installed-app.ts';
import { expect } from '#e2e/harness/test.ts';
import { announce } from '#server/platform/live-events.ts';
import { type Computer, test } from './host/desktop-test.ts';
import { followTopic, heardEvents } from './request-layer.ts';

async function signIn(page: Page, { server }: Computer) {
  const owner = server.createCompany();
  await signInWithCode(page, server, owner.member.email);
  await expect(page).toHaveURL(/\/dashboard\/index\.html$/);
  await expect(page.getByRole('main')).toBeVisible();
  return owner;
}

test('a second start leaves one window, raised, and hands its link to the page', async ({ computer }) => {
  const { page, window } = await computer.start();
  await expect(page.getByLabel('Email or phone number')).toBeVisible();
  expect(window).toMatchObject({ visible: true, zoom: 0.89 });
  window.minimized = true;

  const link = 'vexla-business://ads-connected?code=AB-12';
  // `launch` leaves the first copy running; `start` would quit it and free the lock.
  const second = await computer.launch(['vexla.exe', link]);

  expect(second.host.quitting.aborted).toBe(true);
  expect(second.run.page).toBeUndefined();
  // The host grants focus only to a window that is on top. Focused but no longer on top therefore
  // shows that it was raised, focused and lowered again, in that order.
  expect(window).toMatchObject({ minimized: false, focused: true, onTop: false, flashing: false });
  // The listener is added after the link was handed over, so the link must have been kept for it.
  expect(await page.evaluate(() => new Promise((resolve) => VexlaDesktop?.onAppLink?.(resolve)))).toBe(link);
});

test('the tray icon hides the window, which stays hidden until the icon shows it again', async ({ computer }) => {
  const { page, window, run } = await computer.start();
  const signIn = page.getByLabel('Email or phone number');
  await expect(signIn).toBeVisible();
  run.doubleClickTray?.();
  // Rendering a page again must not bring back a window the user has hidden.
  await page.reload();
  await expect(signIn).toBeVisible();
  expect(window.visible).toBe(false);
  run.doubleClickTray?.();
  expect(window.visible).toBe(true);
});

test('the session outlives emptied storage and a restart, and a sign-out does too', async ({ computer }) => {
  const first = await computer.start();
  await signIn(first.page, computer);
  const token = await first.page.evaluate(() => localStorage.getItem('vexla-auth-token') ?? '');
  // Latin-1 gives each byte a character of its own, so a token stored as plain text would be found
  // even among binary data.
  expect(readFileSync(path.join(computer.system.paths.userData, 'auth-vault'), 'latin1')).not.toContain(token);
  // The browser profile is reused by the next start, so the copy in local storage has to go for
  // the vault to be what restores the session.
  await first.page.evaluate(() => localStorage.clear());

  const second = await computer.start();
  await expect(second.page).toHaveURL(/\/dashboard\/index\.html$/);
  await expect(second.page.getByRole('main')).toBeVisible();
  await second.page.evaluate('void VexlaAuth.logout()');
  await expect(second.page.getByLabel('Email or phone number')).toBeVisible();

  // A third start shows that the sign-out reached the vault too, as otherwise the session would
  // return.
  const third = await computer.start();
  await expect(third.page.getByLabel('Email or phone number')).toBeVisible();
  expect(await third.page.evaluate(() => localStorage.getItem('vexla-auth-token'))).toBeNull();
});

test('live events reach the page through the shell, and outside addresses leave it', async ({ computer }) => {
  const { page } = await computer.start();
  const owner = await signIn(page, computer);
  await followTopic(page, 'invoice');
  announce(owner.context, 'invoice', 'paid');
  await expect.poll(() => heardEvents(page)).toEqual(['events.invoice.paid']);

  for (const address of ['http://example.com/', 'https://example.com/help']) {
    // The wait is set up before the navigation, which the shell refuses and the browser then
    // reports as a failed request.
    const cancelled = page.waitForEvent('requestfailed', (request) => request.url() === address);
    await page.evaluate((target) => location.assign(target), address);
    await cancelled;
  }
  // Both addresses were kept out of the window, but only the HTTPS one was passed to the system.
  expect(computer.system.opened).toEqual(['https://example.com/help']);
  await expect(page).toHaveURL(/\/dashboard\/index\.html$/);
  expect(await page.evaluate(async () => (await navigator.serviceWorker.getRegistrations()).length)).toBe(0);
  // A new window for one of the application's own addresses ends up as a navigation of the main
  // window.
  await page.evaluate(() => void open('/inventory/', '_blank', 'noopener'));
  await expect(page).toHaveURL(/\/inventory\/index\.html$/);
});

test('the offline notice covers the page until the connection is back', async ({ computer }) => {
  const { page } = await computer.start();
  await page.waitForFunction(() => 'VexlaCapacitor' in globalThis);
  await page.context().setOffline(true);
  await expect(page.getByRole('heading', { name: 'No internet connection' })).toBeVisible();
  // Pressed while the connection is still off, so the notice has to stay and say so.
  await page.getByRole('button', { name: 'Retry · Jaribu tena' }).click();
  await expect(page.getByText('Still offline… · Bado hakuna mtandao…')).toBeVisible();

  await page.context().setOffline(false);
  await expect(page.locator('#vexla-offline-overlay')).toBeHidden();
});
