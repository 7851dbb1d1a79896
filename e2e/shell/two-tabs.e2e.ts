import type { Page } from '@playwright/test';
import { press, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addBranch, warehouses } from '#server/platform/company/locations.ts';
import { holdings } from '#server/stock/stock-records.ts';

async function chooseShop(page: Page, from: string, name: string) {
  const banner = page.getByRole('banner');
  await banner.getByRole('button', { name: from }).click();
  await page.getByRole('dialog').getByRole('button', { name }).click();
  await expect(banner.getByRole('button', { name: `Shop or warehouse: ${name}` })).toBeVisible();
}

test('each tab keeps the shop and the project that it names', async ({ page, company }) => {
  const { api, context } = company;
  for (const name of ['Arusha', 'Moshi']) addBranch(context, { name });
  const other = await page.context().newPage();
  await page.goto('/accounting/');
  await chooseShop(page, 'All shops', 'Arusha Shop');
  await other.goto('/accounting/');
  await chooseShop(other, 'Arusha Shop', 'Moshi Shop');

  await page.goto('/inventory/?tab=products&action=add-product');
  const editor = topDialog(page);
  await editor.getByLabel('Name').fill('Saruji');
  await editor.getByLabel('Cost Price').fill('15000');
  await editor.getByLabel('Opening stock').fill('10');
  await press(editor, 'Save');
  await expect(rowOf(page, 'Saruji')).toBeVisible();
  const places = holdings.list(context).map(({ warehouseId }) => warehouses.get(context, warehouseId)?.name);
  expect(places).toEqual(['Arusha Shop']);

  for (const name of ['Barabara', 'Daraja']) await api.post('/api/teamwork/projects', { name });
  const shown = (tab: Page) => tab.getByRole('combobox', { name: 'Project' });
  for (const [tab, label] of [
    [page, 'Barabara'],
    [other, 'Daraja'],
  ] as const) {
    await tab.goto('/teamwork/?mode=projects&tab=boq');
    await shown(tab).selectOption({ label });
  }
  await press(page, 'Add item');
  await topDialog(page).getByLabel('Description').fill('Kokoto');
  await press(topDialog(page), 'Save');
  await expect(rowOf(page, 'Kokoto')).toBeVisible();
  await page.goto('/teamwork/?tab=claims');
  await expect(shown(page).locator('option:checked')).toHaveText('Barabara');
});
