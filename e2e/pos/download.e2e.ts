/*
 * Covers the download page on an Android phone, with the manifest and the installer answered by
 * the test's own routes. With a digest listed, the browser ends at the installer with that digest
 * as v; without one, the page points to the downloads page.
 */
import { expect, test } from '#e2e/harness/test.ts';

test.describe('on an Android phone', () => {
  test.use({ userAgent: 'Mozilla/5.0 (Linux; Android 14)' });

  test('the installer is fetched under its digest', async ({ page }) => {
    await page.route('**/manifest.json', (route) =>
      route.fulfill({ json: { files: { 'Vexla_POS.apk': { sha256: 'abc' } } } }),
    );
    await page.route('**/Vexla_POS.apk*', (route) => route.fulfill({ contentType: 'text/plain', body: 'installer' }));
    await page.goto('/download/pos/', { waitUntil: 'commit' });
    await expect(page).toHaveURL('/downloads/files/Vexla_POS.apk?v=abc');
  });

  test('a mirror without it points to the downloads page', async ({ page }) => {
    await page.route('**/manifest.json', (route) => route.fulfill({ json: {} }));
    await page.goto('/download/pos/');
    await expect(page.locator('#status')).toHaveText('Use the downloads page to get Vexla POS.');
  });
});
