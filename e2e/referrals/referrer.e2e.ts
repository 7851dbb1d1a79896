/*
 * Runs two browser journeys through the referral pages, one that goes from a stale session to a
 * paid-up profile and one that runs into the sign-in limit. The first is a single chain: the
 * account made at sign-up is the one that the payout methods are then saved to, so its steps
 * cannot be reordered. A random email keeps its sign-up apart from other runs.
 */
import { choose } from '../harness/fields.ts';
import { expect, test } from '../harness/test.ts';

test('a referrer signs up, saves two payout methods and moves the default', async ({ page }) => {
  await page.goto('/referrals/');
  // A token that the server does not accept must send the dashboard back to the start page, and
  // must not spoil the sign-up that follows.
  await page.evaluate(() => localStorage.setItem('vexla-referrer-token', 'expired'));
  await page.goto('/referrals/dashboard/');
  await page.waitForURL('**/referrals/');
  await page.goto('/referrals/?tab=register');
  await page.getByLabel('Full name').fill('Zuhura Ally');
  await page.getByLabel('Email').fill(`${crypto.randomUUID()}@example.com`);
  await page.locator('input[type=password]').fill('a long password');
  // The request reaches the server and is carried out, but the browser is told that it failed.
  // Because of the limit of one, the second try gets through.
  await page.route('**/auth/register', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await page.getByRole('button', { name: 'Create account' }).click();
  await expect(page.getByText('Network error.')).toBeVisible();
  // The retry differs from what the server already holds, which is what brings up the notice about
  // changes.
  await page.locator('input[type=password]').fill('another long password');
  await page.getByRole('button', { name: 'Create account' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('without the changes');
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(page.getByLabel('Mobile number')).toBeVisible();
  await expect(page.getByText('Your session has ended')).toBeHidden();

  await page.getByLabel('Mobile number').fill('0712 345 678');
  await choose(page.getByLabel('Channel'), 'Bank account');
  await expect(page.getByLabel('Account number')).toHaveValue('');
  await choose(page.getByLabel('Channel'), 'M-Pesa');

  // Both numbers are typed in local form, and the leading 0 gives way to +255.
  for (const [typed, stored] of [
    ['0712 345 678', '+255712345678'],
    ['0655000111', '+255655000111'],
  ] as const) {
    await page.getByLabel('Mobile number').fill(typed);
    await page.getByLabel('Account name').fill('Zuhura Ally');
    await page.getByRole('button', { name: 'Save payout method' }).click();
    await expect(page.getByText(`MPESA • ${stored}`)).toBeVisible();
  }
  // The locator must match one button only, and the click moves the default back to the number
  // saved first.
  await page.getByRole('button', { name: 'Make default' }).click();
  await expect(page.getByRole('listitem').filter({ hasText: '★ default' })).toContainText('+255712345678');
});

test('after five wrong passwords the page says how long to wait', async ({ page }) => {
  await page.goto('/referrals/');
  await page.getByLabel('Email').fill('guessed@example.com');
  await page.locator('input[type=password]').fill('guess');
  const signIn = page.getByRole('button', { name: 'Sign in', exact: true });
  for (let miss = 0; miss < 5; miss += 1) {
    // The wait starts before the click so that a fast reply is not missed, and each miss is
    // answered before the next.
    const reply = page.waitForResponse('**/referrals/auth/login');
    await signIn.click();
    await reply;
  }
  await expect(page.getByText('Invalid email or password.')).toBeVisible();
  await signIn.click();
  await expect(page.getByText('Too many tries. Please try again in 10 minutes.')).toBeVisible();
});
