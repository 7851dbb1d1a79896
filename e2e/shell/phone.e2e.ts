/*
 * Runs the page frame at phone size with touch, and follows a person through the home screen, the
 * drawer, the app launcher and the Android back button. The tests share a company and the two
 * locators for the drawer and the section heading.
 */
import type { Page } from '@playwright/test';
import { expect, PHONE, test } from '#e2e/harness/test.ts';

test.use({ viewport: PHONE, hasTouch: true });
// Naming the fixture is enough to set it up, so the tests below need not ask for it.
test.beforeEach(({ company: _company }) => {});

const drawer = (page: Page) => page.getByRole('navigation', { name: 'Main menu' });
const heading = (page: Page) => page.getByRole('heading', { level: 1 });

test('the home shows the figures, hides them on request, and leads to actions and sections', async ({ page }) => {
  await page.goto('/kit/frame/');
  const home = page.getByRole('region', { name: 'Home' });
  await expect(home).toContainText('Hello, Amina');
  await expect(home).toContainText('1,210,000 TSh');
  await home.getByRole('button', { name: 'Hide figures' }).tap();
  // The pattern refuses any digit, so no part of an amount may remain.
  await expect(home.locator('.vxmh-wallet')).not.toContainText(/\d/);

  await home.getByRole('button', { name: 'New Customer' }).tap();
  await page.getByRole('button', { name: 'OK' }).tap();
  await home.getByRole('button', { name: 'Purchases' }).tap();
  await expect(heading(page)).toHaveText('Section bills');
  await expect(home).toBeHidden();
});

test('the drawer drills into a list and closes on a choice; the launcher opens an app', async ({ page }) => {
  await page.goto('/kit/frame/?tab=invoices');
  await page.getByRole('button', { name: 'Open menu' }).tap();
  await drawer(page).getByRole('link', { name: 'Reports' }).tap();
  await expect(drawer(page).getByRole('link', { name: 'Invoices' })).toBeHidden();
  await drawer(page).getByRole('link', { name: 'VAT return' }).tap();
  await expect(drawer(page)).toBeHidden();
  await expect(heading(page)).toHaveText('Section rpt:tax');

  await page.getByRole('button', { name: 'Apps' }).tap();
  await page.getByRole('dialog', { name: 'Apps' }).getByRole('link', { name: 'Inventory' }).tap();
  await expect(page).toHaveURL('/inventory/');
});

test('the back button closes the dialog, then the drawer, then steps back, then leaves', async ({ page }) => {
  // An init script runs before the page's own scripts, so they find the Android shell in place
  // when they start.
  await page.addInitScript(() => {
    Object.assign(globalThis, { VexlaShellRuntime: { getPlatform: () => 'android', plugins: {} } });
  });
  // A press within a moment of the last is ignored, so it is repeated until it counts.
  const pressBack = (outcome: string) =>
    expect.poll(() => page.evaluate('globalThis.VexlaBack?.handle()')).toBe(outcome);
  await page.goto('/kit/frame/index.html');
  await page.getByRole('button', { name: 'Invoices' }).tap();
  await page.getByRole('button', { name: 'Open menu' }).tap();
  await page.keyboard.press('Control+k');
  await expect(page.getByRole('dialog')).toBeVisible();

  // The search dialog now lies over the drawer, which lies over Invoices. Each counted press takes
  // off one layer, and handle names it: overlay, then sidebar, then history for the step back to
  // the home section.
  await pressBack('overlay');
  await expect(drawer(page)).toBeVisible();
  await pressBack('sidebar');
  await pressBack('history');
  await expect(page.getByRole('region', { name: 'Home' })).toBeVisible();
  // Told that there is no history left, handle answers leave, and the page goes to the dashboard.
  await expect.poll(() => page.evaluate('VexlaBack.handle({ canGoBack: false })')).toBe('leave');
  await expect(page).toHaveURL('/dashboard/index.html');
});
