/*
 * Walks through a password reset: an empty form, a failing server, a request that succeeds, and
 * the mailed link that leads to the new password.
 */
import { expect, test } from '#e2e/harness/test.ts';

test('a reset link is asked for, and leads to a new password', async ({ page, server }) => {
  const { email } = server.createCompany().member;
  const send = page.getByRole('button', { name: 'Send Reset Link' });
  await page.goto('/forgot-password/');
  await send.click();
  await expect(page.locator('#formError')).toHaveText('Please enter your email.');

  // The first answer is an error with HTML where JSON might be expected. It must end in a readable
  // message, and the same button must work the next time.
  await page.route('**/api/auth/forgot-password', (route) => route.fulfill({ status: 502, body: '<h1>' }), {
    times: 1,
  });
  await page.getByLabel('Email address').fill(email);
  await send.click();
  await expect(page.locator('#formError')).toHaveText('Network error. Please check your connection.');
  await send.click();
  await expect(page.locator('#maskedEmail')).toHaveText('ow***@example.test');

  await page.goto('about:blank');
  await page.goto(/http\S+/.exec(server.outbox().at(-1)?.text ?? '')?.[0] ?? '');
  await page.getByLabel('New password').fill('mlima-mrefu');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Your password has been changed.')).toBeVisible();
});
