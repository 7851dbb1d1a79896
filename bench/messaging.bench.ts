/*
 * Times paging and searching in a log of 20,000 messages, then typing beside 5,000 pasted
 * recipients. The log comes from a route, not from the server.
 */
import { expect, test } from '#e2e/harness/test.ts';
import { paste } from '#e2e/messaging/paste.ts';
import { slowProcessor, timeSteps, timeTyping } from './measure.ts';

test('a log of 20,000 messages and 5,000 recipients, on a slow processor', async ({ page, company: _company }) => {
  const messages = Array.from({ length: 20_000 }, (_, index) => ({
    messageId: `sms-${index}`,
    recipientPhoneNumber: String(255_712_000_000 + index),
    createdAt: new Date(Date.UTC(2026, 0, 1, 0, index)).toISOString(),
  }));
  await page.route('**/api/bulk-sms/messages?*', (route) => route.fulfill({ json: { messages } }));

  await page.goto('/messaging/?tab=logs');
  // Messages are a minute apart, so the last one made is the newest, and its number shows that the
  // log has loaded.
  await expect(page.getByText(/712 ?019 ?999/)).toBeVisible();
  await slowProcessor(page);
  await timeSteps(page, 'Next page of the log', ['Next'], (name) => page.getByRole('button', { name }).click());
  await page.locator('#tab-logs').getByRole('searchbox').focus();
  // All the numbers begin with 255712, so no key narrows the list.
  await timeTyping(page, 'Keystroke in the log', '25571');

  await page.goto('/messaging/?tab=email');
  const to = page.locator('#emailRecipientInput');
  await paste(to, Array.from({ length: 5000 }, (_, index) => `p${index}@example.test`).join(','));
  await expect(page.getByText('5000 recipients')).toBeVisible();
  await to.focus();
  await timeTyping(page, 'Keystroke beside the recipients', '25571');
});
