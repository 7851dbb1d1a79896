import { expect, test } from '#e2e/harness/test.ts';
import { paste } from '#e2e/messaging/paste.ts';
import { reportTimes, slowProcessor, timeToPaint } from './measure.ts';

const LIMIT_MS = 100;
const TYPED = ['2', '5', '5', '7', '1'];

test('a log of 20,000 messages and 5,000 recipients, on a slow processor', async ({ page, company: _company }) => {
  const messages = Array.from({ length: 20_000 }, (_, index) => ({
    messageId: `sms-${index}`,
    recipientPhoneNumber: String(255_712_000_000 + index),
    createdAt: new Date(Date.UTC(2026, 0, 1, 0, index)).toISOString(),
  }));
  await page.route('**/api/bulk-sms/messages?*', (route) => route.fulfill({ json: { messages } }));

  async function timeEach(what: string, act: (key: string) => Promise<unknown>) {
    const times = [];
    for (const key of TYPED) times.push(await timeToPaint(page, () => act(key)));
    reportTimes(what, times, LIMIT_MS);
  }

  await page.goto('/messaging/?tab=logs');
  await expect(page.getByText(/712 ?019 ?999/)).toBeVisible();
  await slowProcessor(page);
  await timeEach('Next page of the log', () => page.getByRole('button', { name: 'Next' }).click());
  await page.locator('#tab-logs').getByRole('searchbox').focus();
  await timeEach('Keystroke in the log', (key) => page.keyboard.press(key));

  await page.goto('/messaging/?tab=email');
  const to = page.locator('#emailRecipientInput');
  await paste(to, Array.from({ length: 5000 }, (_, index) => `p${index}@example.test`).join(','));
  await expect(page.getByText('5000 recipients')).toBeVisible();
  await to.focus();
  await timeEach('Keystroke beside the recipients', (key) => page.keyboard.press(key));
});
