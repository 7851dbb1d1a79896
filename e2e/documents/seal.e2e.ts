/*
 * Drives the seal studio in a browser, from the template buttons to what is saved and exported.
 * The hook opens the studio first, so a test starts by picking a template. A save is checked from
 * three sides: the settings the server returns, the next invoice, and the studio after a reload.
 * Exports are read back from their downloaded bytes, and refusals are checked by their message.
 */
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { press } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { openedBy, readPdf, SHOWCASE } from './showcase.ts';

// Naming the company fixture is what makes the runner set it up; its value is not needed here.
test.beforeEach(async ({ page, company: _company }) => {
  await page.goto(SHOWCASE);
  await press(page, 'Seal studio');
});

test('a saved seal reopens as it was, and prints on the next invoice', async ({ page, company }) => {
  await press(page, 'Round seal');
  await page.getByLabel('Bottom arc').fill('Moshi & <Arusha>');
  await press(page, 'Save seal');
  await expect(page.getByRole('dialog')).toHaveCount(0);

  const reply = await company.api.get<{ settings?: TenantSettings } & TenantSettings>('/api/tenants/settings');
  // The reply may wrap the settings or be the settings themselves. The image URL is taken out so
  // that the other two fields can be compared with it.
  const { sealImageUrl = '', ...settings } = reply.settings ?? reply;
  expect(settings).toMatchObject({ sealUrl: sealImageUrl, mfCompanySeal: sealImageUrl, sealSpec: { shape: 'circle' } });
  const invoice = await openedBy(page, () => press(page, 'Invoice'));
  await expect(invoice.getByAltText('Company seal')).toHaveAttribute('src', sealImageUrl);

  await page.reload();
  await press(page, 'Seal studio');
  await expect(page.getByLabel('Bottom arc')).toHaveValue('Moshi & <Arusha>');
  await expect(page.getByAltText('Seal preview')).toHaveAttribute('src', sealImageUrl);
});

test('its PDF and SVG open in other readers, at the printed size', async ({ page }) => {
  await press(page, 'Plain box');
  await page.getByLabel('Row 1').fill('A & <B>');

  // In points, 72 to the inch: (330 + 2 × 3) / 150 × 72 = 161.28 wide, and (150 + 2 × 3) / 150 ×
  // 72 = 74.88 high.
  const pdf = await downloadedBy(page, () => press(page, 'PDF'));
  // 330 by 150 units and a margin of 3, at 150 units to the inch.
  expect(await readPdf(pdf.bytes)).toEqual([{ size: [161.28, 74.88], words: '' }]);

  // Badly escaped text would parse into a parsererror element, whose message then fails the
  // comparison.
  const svg = (await downloadedBy(page, () => press(page, 'SVG'))).bytes.toString();
  const firstText = await page.evaluate(
    (file) => new DOMParser().parseFromString(file, 'image/svg+xml').querySelector('parsererror, text')?.textContent,
    svg,
  );
  expect(firstText).toBe('A & <B>');
});

test('an action stamp, a placeholder name and a refused save all keep the studio open', async ({ page }) => {
  await press(page, 'Paid');
  await press(page, 'Save seal');
  await expect(page.getByText('This is an action stamp (Paid), not a company seal.')).toBeVisible();
  await page.keyboard.press('Escape');

  await press(page, 'Plain box');
  await page.getByLabel('Row 1').fill('Your company name');
  await press(page, 'Save seal');
  await expect(page.getByText('Type your company name into the seal first')).toBeVisible();
  await page.keyboard.press('Escape');

  await page.route('**/tenants/settings*', (route) =>
    route.fulfill({ status: 403, json: { message: 'Admins only.' } }),
  );
  await page.getByLabel('Row 1').fill('Duka Kuu');
  await press(page, 'Save seal');
  await expect(page.getByText('Admins only.')).toBeVisible();
  await expect(page.getByLabel('Row 1')).toHaveValue('Duka Kuu');
});
