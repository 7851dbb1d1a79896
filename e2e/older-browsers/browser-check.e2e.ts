/*
 * Shows how the site meets a browser that lacks features: below the floor it gives only a message
 * in two languages, above it the polyfills fill the gaps. Both tests fake the lack in a current
 * browser.
 */
import { settled } from '#e2e/harness/settled.ts';
import { expect, test } from '#e2e/harness/test.ts';

test('a browser below the floor gets one sentence in each language, and nothing runs', async ({ page }) => {
  await page.addInitScript(() => (CSS.supports = () => false));
  await page.goto('/accounting/');
  await expect(page.locator('p')).toHaveText([/too old/, /cha zamani mno/]);
  await expect(page.locator('script[type="module"]')).toHaveCount(0);
});

test('the polyfills load only where something is missing', async ({ page, company: _company }) => {
  const polyfills = page.locator('script[src*="polyfills"]');
  await page.goto('/dashboard/');
  await settled(page);
  await expect(polyfills).toHaveCount(0);

  // As in Safari 16.4.
  await page.addInitScript(() => [Reflect.deleteProperty(URL, 'parse'), Reflect.deleteProperty(Response, 'json')]);
  // Init scripts run on navigation, so the deletions take effect with this reload.
  await page.reload();
  await expect(polyfills).toHaveCount(1);
  expect(await page.evaluate(() => Response.json(URL.parse('https://a.test')).json())).toBe('https://a.test/');
});
