/*
 * One long test follows a browser used by two people in turn. The first member fills the browser's
 * storage with tasks, chat and farm data and makes a change that cannot be sent, then signs out; a
 * colleague signs in and must see none of it; the first member returns and the unsent change
 * reaches the server. The order matters, since each part works on the storage the one before it
 * left behind.
 */
import type { Page } from '@playwright/test';
import { agree, press, rowAction, rowOf } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { farmBlobOf, storeFarmCopy } from '#server/farming/manage/farm-copy.ts';
import { runAsInstalledApp, signInWithCode } from './installed-app.ts';

const TASK = 'Prepare the Mushi case';

async function signOut(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Account' }).click();
  await press(page, 'Sign Out');
}

test('signing out takes along what was seen, and leaves what could not be sent to its author', async ({
  page,
  server,
  company,
}) => {
  // Needed for the later sign-ins by code, which a plain tab refuses.
  await runAsInstalledApp(page);
  storeFarmCopy(company.context, {
    farms: [{ id: 'farm-1', name: 'Shamba Kuu' }],
    plots: [{ id: 'plot-1', farmId: 'farm-1', name: 'A1', sizeAcres: 2, plantId: 'maize' }],
    activities: [{ id: 'act-1', plotId: 'plot-1', action: 'Weeding', totalCost: 24_000, status: 'done' }],
  });
  await company.api.post('/api/teamwork/tasks', { title: TASK });
  const storage = () => page.evaluate(() => JSON.stringify(localStorage));

  await page.goto('/teamwork/?tab=list');
  await expect(page.getByText(TASK).first()).toBeVisible();
  await page.goto('/teamwork/?tab=chat');
  await page.locator('#vxChatComposerInput').fill('The key is under the mat');
  await page.keyboard.press('Enter');
  await expect(page.locator('[data-delivery="sent"]')).toBeVisible();
  await page.goto('/contract-farming/?tab=activities');
  // Only writes fail. Reads still pass, so the activity can be shown and marked as paid while the
  // change stays in the browser.
  await page.route('**/api/contract-farming/fm-blob', (route) =>
    route.request().method() === 'PUT' ? route.abort() : route.continue(),
  );
  // Starts listening before the click, so a failure that comes at once is not missed.
  const lostPush = page.waitForEvent('requestfailed', (request) => request.method() === 'PUT');
  await rowAction(rowOf(page, 'Weeding'), 'Mark Paid');
  await agree(page);
  await lostPush;
  const seen = ['Mushi', 'under the mat', 'Shamba Kuu'];
  const before = await storage();
  // Proves that all three texts are in storage first; without this the empty result after signing
  // out would prove nothing.
  expect(seen.filter((text) => !before.includes(text))).toEqual([]);

  await signOut(page);
  await agree(page);
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  const after = await storage();
  expect(seen.filter((text) => after.includes(text))).toEqual([]);

  const colleague = company.addMember({ roles: ['employee'] });
  // The colleague belongs to the same company and could load the task from the server. With that
  // request failing, a visible task could only come from leftovers in the browser.
  await page.route('**/api/teamwork/tasks?*', (route) => route.fulfill({ status: 503, json: {} }));
  await signInWithCode(page, server, colleague.member.email);
  await expect(page).toHaveURL(/teamwork/);
  await page.goto('/teamwork/?tab=list');
  await expect(page.getByRole('button', { name: 'Retry' }).first()).toBeVisible();
  await expect(page.getByText(TASK)).toHaveCount(0);
  await signOut(page);

  // Lifts both the blocked write and the failing task list, so the kept change can be sent once
  // its author is back.
  await page.unrouteAll();
  await signInWithCode(page, server, company.member.email);
  await expect(page).toHaveURL(/dashboard/);
  await page.goto('/contract-farming/?tab=activities');
  // Reads the server's own copy, and polls because the page sends the change in its own time.
  await expect.poll(() => farmBlobOf(company.context).activities).toMatchObject([{ paid: true }]);
});
