/*
 * Opens several tabs in one browser context and checks which choices belong to a tab and which are
 * shared. Shops, projects, factories and unsent captions must stay with the tab that made them,
 * though the tabs share storage and a server. A stocktake count is the opposite case and must show
 * up in another tab. The tests let a second tab choose last and then return to the first, so that
 * a value shared by mistake would show as the wrong name.
 */
import type { Page } from '@playwright/test';
import { press, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addBranch, warehouses } from '#server/platform/company/locations.ts';
import { holdings } from '#server/stock/stock-records.ts';

/**
 * The banner naming the new shop is the sign that the choice has taken effect; callers may
 * navigate only after that.
 */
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
  // The second tab starts out on the first one's shop and then leaves it, which makes Moshi the
  // latest choice in the browser.
  await chooseShop(other, 'Arusha Shop', 'Moshi Shop');

  await page.goto('/inventory/?tab=products&action=add-product');
  const editor = topDialog(page);
  await editor.getByLabel('Name').fill('Saruji');
  await editor.getByLabel('Cost Price').fill('15000');
  await editor.getByLabel('Opening stock').fill('10');
  await press(editor, 'Save');
  await expect(rowOf(page, 'Saruji')).toBeVisible();
  // Each holding is turned into the name of its shop. A single 'Arusha Shop' shows that the
  // opening stock went to this tab's shop, and to no other.
  const places = holdings.list(context).map(({ warehouseId }) => warehouses.get(context, warehouseId)?.name);
  expect(places).toEqual(['Arusha Shop']);

  for (const name of ['Barabara', 'Daraja']) await api.post('/api/teamwork/projects', { name });
  const shown = (tab: Page) => tab.getByRole('combobox', { name: 'Project' });
  for (const [tab, label] of [
    [page, 'Barabara'],
    [other, 'Daraja'],
  ] as const) {
    // The tabs choose in turn, so Daraja is the later choice when the first tab adds its item
    // below.
    await tab.goto('/teamwork/?mode=projects&tab=boq');
    await shown(tab).selectOption({ label });
  }
  await press(page, 'Add item');
  await topDialog(page).getByLabel('Description').fill('Kokoto');
  await press(topDialog(page), 'Save');
  await expect(rowOf(page, 'Kokoto')).toBeVisible();
  // The address names no project, so the tab has to remember Barabara by itself.
  await page.goto('/teamwork/?tab=claims');
  await expect(shown(page).locator('option:checked')).toHaveText('Barabara');
});

test('what somebody else chooses moves nobody to another factory', async ({ page, company }) => {
  const locations = ['Iringa', 'Mbeya'].map((name, place) => ({
    id: name,
    name,
    kind: 'factory',
    createdAt: place + 1,
  }));
  await company.api.put('/api/tenants/blob/mfg-locations', { data: { locations } });
  // A GET reply shows that the tab has read the stored locations, and a PUT reply that its choice
  // has been saved. Each wait is started together with the action that causes it, so that the
  // reply cannot slip by.
  const isSynced = (tab: Page, method: string) =>
    tab.waitForResponse((reply) => reply.url().includes('mfg-locations') && reply.request().method() === method);
  const shown = page.locator('#locationBtn');
  const other = await page.context().newPage();
  for (const [tab, name] of [
    [page, 'Iringa'],
    [other, 'Mbeya'],
  ] as const) {
    await Promise.all([isSynced(tab, 'GET'), tab.goto('/manufacturing/')]);
    await tab.locator('#locationBtn').click();
    await Promise.all([isSynced(tab, 'PUT'), topDialog(tab).getByRole('button', { name }).click()]);
  }
  // The other tab saved Mbeya last. Reading the locations again must not move this tab away from
  // Iringa.
  await Promise.all([isSynced(page, 'GET'), page.reload()]);
  await expect(shown).toContainText('Iringa');
});

test('what is written in one tab stays there, but a place is counted once', async ({ page, company }) => {
  await company.api.post('/api/inventory/items', { name: 'Saruji', standardCost: 15_000, quantity: 10 });
  const other = await page.context().newPage();
  for (const [tab, caption] of [
    [page, 'Kilimo'],
    [other, 'Baraka'],
  ] as const) {
    await tab.goto('/social-media/?tab=compose');
    await expect(tab.getByLabel('Caption')).toHaveValue('');
    await tab.getByLabel('Caption').fill(caption);
  }
  await page.reload();
  await expect(page.getByLabel('Caption')).toHaveValue('Kilimo');
  await expect(other.getByLabel('Caption')).toHaveValue('Baraka');
  const third = await page.context().newPage();
  // Both drafts still belong to open tabs, so a third tab starts empty.
  await third.goto('/social-media/?tab=compose');
  await expect(third.getByLabel('Caption')).toHaveValue('');
  await other.close();
  // Closing the tab leaves its draft without an owner, and the third tab takes it up on reload.
  // Kilimo stays with the first tab, which is still open.
  await third.reload();
  await expect(third.getByLabel('Caption')).toHaveValue('Baraka');

  const count = (tab: Page) => tab.getByLabel('Count of Saruji');
  // A count describes the shelf and not the tab, so the 9 typed here must appear in the third tab
  // too.
  await page.goto('/inventory/?tab=stocktake&action=openStockTake');
  await count(page).fill('9');
  await third.goto('/inventory/?tab=stocktake&action=openStockTake');
  await expect(count(third)).toHaveValue('9');
});
