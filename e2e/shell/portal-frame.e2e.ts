/*
 * Checks the session of the sample portal, which keeps its token in local storage beside the
 * member's own. The tests sign in by a code or by a token in the address, end the session by a
 * refusal or by signing out, and tell the state from the heading on show.
 */
import type { Page } from '@playwright/test';
import { openTab, press, toastOf } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';

const PORTAL = '/kit/portal/';

const person = (page: Page) => page.getByRole('heading', { name: 'Neema Mushi' });
const door = (page: Page) => page.getByRole('heading', { name: 'Sign in' });
const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key);

test("a portal sends its own token alone, and a refusal ends its session but not the member's", async ({
  page,
  company,
}) => {
  await page.goto(PORTAL);
  await page.getByLabel('Code').fill('42');
  await press(page, 'Sign in');
  await expect(person(page)).toBeVisible();
  await page.reload();

  await openTab(page, 'Session');
  // The wait starts together with the press, or the request could be gone before anyone looked for
  // it.
  const [request] = await Promise.all([page.waitForRequest('**/api/**'), press(page, 'Ask the server')]);
  // Code 42 gives the token sample-42. The member's token is in storage too, but must not be sent
  // in its place.
  expect(request.headers().authorization).toBe('Bearer sample-42');
  await expect(toastOf(page)).toHaveText('Your session has ended. Please sign in again.');
  await expect(door(page)).toBeVisible();
  expect(await stored(page, 'vexla-kit-portal')).toBeNull();
  expect(await stored(page, 'vexla-auth-token')).toBe(company.token);
});

test('a refused session waits for what is half typed', async ({ page }) => {
  await page.goto(`${PORTAL}?token=handed-over`);
  await openTab(page, 'Session');
  await page.getByLabel('Notes').fill('half typed');
  // The refusal would normally lead to the sign-in form. Typed notes hold that back until the
  // person signs out and agrees to discard them.
  await press(page, 'Ask the server');
  await expect(toastOf(page)).toContainText('Copy what you typed');
  await expect(page.getByLabel('Notes')).toHaveValue('half typed');
  await press(page, 'Sign Out');
  await press(page, 'Discard');
  await expect(door(page)).toBeVisible();
});

test("a link's token leaves the address, and signing out ends the session in every tab", async ({ page, context }) => {
  await page.goto(`${PORTAL}?token=handed-over&mode=loans`);
  await expect(person(page)).toBeVisible();
  await expect(page).toHaveURL(`${PORTAL}?mode=loans`);
  const other = await context.newPage();
  await other.goto(PORTAL);
  await expect(person(other)).toBeVisible();

  await press(page, 'Sign Out');
  await expect(door(page)).toBeVisible();
  // Nothing is pressed in the second tab: it has to notice by itself that the session is over.
  await expect(door(other)).toBeVisible();
});
