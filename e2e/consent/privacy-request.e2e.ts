/*
 * Fills in the privacy request form and reads the letter it hands to WhatsApp from the address of
 * the chat page that opens. A second test checks that sign-up can be reached from the phone
 * layout.
 */
import { expect, PHONE, test } from '#e2e/harness/test.ts';

test('a confirmed request is handed to WhatsApp as a letter', async ({ page, context }) => {
  // The route is set on the context because the chat opens in a new page, which a route on the
  // first page would not cover.
  await context.route('https://wa.me/**', (route) => route.fulfill({ body: 'Chat' }));
  const send = page.getByRole('button', { name: 'Send by WhatsApp' });
  await page.goto('/consent/');
  await page.getByLabel('Full name').fill(' Rehema Said ');
  await page.getByLabel('Details').fill('My orders\n& my messages');
  await send.click();
  await expect(page.getByText('Please confirm to continue.')).toBeVisible();

  await page.getByRole('checkbox').check();
  // Waiting for the new page starts before the click, otherwise the page could open unnoticed.
  const [chat] = await Promise.all([context.waitForEvent('page'), send.click()]);
  await chat.waitForURL(/wa\.me/);
  // Reading the parameter decodes it. Had the ampersand in the details not been encoded, the text
  // would end just before it.
  const letter = new URL(chat.url()).searchParams.get('text');
  expect(letter).toContain(
    'Vexla Privacy Request — Access my data\n\nPrivacy & Consent Request\n\nFull name: Rehema Said\n',
  );
  expect(letter).toContain('Reference/Account ID: -\n\nDetails:\nMy orders\n& my messages\n\nI confirm');
});

test('on a phone the ways in are behind a menu', async ({ page }) => {
  await page.setViewportSize(PHONE);
  await page.goto('/consent/');
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('link', { name: 'Create an account' }).click();
  await expect(page).toHaveURL('/app-register/index.html');
});
