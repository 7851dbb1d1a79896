import { rowAction } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { branches } from '#server/platform/company/locations.ts';
import { receiveStock } from '#server/stock/move-stock.ts';
import { holdings } from '#server/stock/stock-records.ts';

test('Mwanza is added, deleted with its stock moved, and restored', async ({ page, company }) => {
  const { api, context } = company;
  const branchRow = (name: string) => page.getByRole('table', { name: 'Branches' }).getByRole('row', { name });
  const stockedBranch = () => branches.get(context, holdings.findBy(context, { quantity: 30 })?.branchId ?? '').name;
  company.addMember({ roles: ['cashier'] });

  await page.goto('/settings/?tab=branches');
  await rowAction(branchRow('Head Office'), 'Delete');
  await expect(page.getByText('The head office cannot be deleted.')).toBeVisible();
  await page.getByRole('button', { name: 'Add branch' }).click();
  await page.getByLabel('Branch name').fill('Mwanza');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Branch "Mwanza" added. Existing staff stay on "Head Office".')).toBeVisible();
  await expect(page.getByRole('row', { name: 'Mwanza Shop Default' })).toBeVisible();

  const { itemId } = await api.post<{ itemId: string }>('/api/inventory/items', { name: 'Cement' });
  const branchId = branches.findBy(context, { name: 'Mwanza' })?.branchId;
  receiveStock(context, { itemId, branchId, quantity: 30, unitCost: 2800, movementType: 'adjustment_in' });
  await rowAction(branchRow('Mwanza'), 'Delete');
  await expect(page.getByText('"Mwanza" holds 2 records · 1 stock item.')).toBeVisible();
  await page.getByRole('button', { name: 'Move records and delete' }).click();
  await expect(page.getByText('"Mwanza" deleted. Its records are now under Head Office.')).toBeVisible();
  await expect(branchRow('Mwanza')).toHaveCount(0);
  expect(stockedBranch()).toBe('Head Office');

  await expect(page.getByRole('table', { name: 'Trash' })).toContainText('30 days');
  await page.getByRole('button', { name: 'Restore' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Restore' }).click();
  await expect(page.getByText('"Mwanza" restored with its records.')).toBeVisible();
  await expect(branchRow('Mwanza')).toBeVisible();
  expect(stockedBranch()).toBe('Mwanza');

  await page.goto('/settings/?tab=team');
  await expect(page.getByRole('row', { name: 'Juma Mrisho' })).toContainText('★ Head Office');
});

test('a second shop is added and made the default', async ({ page, company: _owner }) => {
  await page.goto('/settings/?tab=branches');
  await expect(page.getByRole('row', { name: 'Main Shop Default' })).toBeVisible();
  await page.getByRole('button', { name: 'Add shop or warehouse' }).click();
  await page.getByRole('dialog').getByLabel('Name').fill('Kariakoo');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Existing staff stay on "Main Shop". Owners and admins keep every shop.')).toBeVisible();
  await rowAction(page.getByRole('row', { name: 'Kariakoo' }), 'Make default');
  await expect(page.getByRole('row', { name: 'Kariakoo Default' })).toBeVisible();
  await page.getByRole('row', { name: 'Main Shop' }).getByRole('button', { name: 'More actions' }).click();
  await expect(page.getByRole('menuitem', { name: 'Deactivate' })).toBeVisible();
});
