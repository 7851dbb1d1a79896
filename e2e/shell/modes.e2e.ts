/*
 * Checks how the pressed button of the Mode group follows the address, the browser's history and a
 * search result, and that an address without a query opens the mode used last.
 */
import { press } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';

test('a mode is remembered, reached by links and the search, and left by Back', async ({ page, company: _company }) => {
  const mode = page.getByRole('group', { name: 'Mode' }).getByRole('button', { pressed: true });
  await page.goto('/kit/modes/');
  await press(page, 'Coffee');
  await expect(page).toHaveURL(/mode=coffee&tab=overview/);
  await page.goBack();
  await expect(mode).toHaveText('Factory');

  // The address names a tab but no mode: farmers belongs to Coffee, so the mode follows from it.
  await page.goto('/kit/modes/?tab=farmers');
  await expect(mode).toHaveText('Coffee');
  await page.goto('/kit/modes/');
  await expect(mode).toHaveText('Coffee');

  await page.keyboard.press('Control+k');
  await page.getByRole('dialog').getByRole('combobox').fill('Batches');
  await page.getByRole('option', { name: 'Batches' }).first().click();
  await expect(mode).toHaveText('Factory');
  await expect(page).toHaveURL(/tab=batches/);
});
