import type { Page } from '@playwright/test';
import { press, rowAction, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';

const SETTINGS = '/api/manufacturing/crushing/settings';

async function choose(page: Page, label: string, option: string) {
  await topDialog(page).getByLabel(label).click();
  await page.getByRole('option', { name: option }).click();
}

async function saveWith(page: Page, values: Record<string, string>) {
  for (const [label, value] of Object.entries(values)) await topDialog(page).getByLabel(label).first().fill(value);
  await press(topDialog(page), 'Save');
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

test('a weighbridge officer lands in the quarry and weighs a load, which is sent back', async ({
  page,
  company,
  signInAs,
}) => {
  await company.api.put(SETTINGS, { settings: { ticketApprovalRequired: true } });
  await signInAs(company.addMember({ roles: ['cashier', 'weighbridge_officer'], moduleAccess: ['manufacturing'] }));
  await page.goto('/manufacturing/');
  await expect(page.getByText('Working as: Weighbridge Officer')).toBeVisible();
  await page.goto('/manufacturing/?action=crushing-weighbridge');
  await choose(page, 'Product', 'Dust');
  await saveWith(page, { Vehicle: 'T 274 DXA', 'Tare (kg)': '12150', 'Gross (kg)': '32400' });

  await signInAs(company);
  await page.goto('/manufacturing/?tab=crushing-weighbridge');
  await rowAction(rowOf(page, 'WB-0001'), 'Send back');
  await page.getByRole('alertdialog').getByRole('textbox').fill('Weigh it again');
  await page.keyboard.press('Enter');
  await expect(rowOf(page, 'WB-0001')).toContainText(/20,250.*Sent back/);
});

test('fuel is booked when it is bought, and costed when it is issued', async ({ page, company }) => {
  await company.api.put(SETTINGS, { settings: { fuelReservoirMinLitres: 1500 } });
  await company.api.post('/api/tarvolt360/fuel-tanks', { name: 'Main tank' });
  const form = '/manufacturing/?tab=crushing-equipment&action=crushing-fuel';
  await page.goto(form);
  await expect(topDialog(page).getByLabel('Fuel tank')).toHaveValue('Main tank');
  await choose(page, 'Entry type', 'Purchase');
  await saveWith(page, { Litres: '2000', 'Amount (TZS)': '6000000' });
  expect(documents.list(company.context)).toMatchObject([
    { status: 'paid', totalAmount: 6_000_000, notes: expect.stringMatching(/^\[TV-TANK-/) },
  ]);

  await page.goto(form);
  await expect(topDialog(page).getByLabel('Fuel tank')).toHaveValue('Main tank');
  await choose(page, 'Process', 'Primary crushing');
  await topDialog(page)
    .getByRole('combobox', { name: /^Equipment/ })
    .fill('GEN 1');
  await saveWith(page, { Litres: '600' });
  await expect(page.locator('#crushingFuelBalance')).toContainText(/1,400 L.*below the 1,500 L floor/);
  await page.goto('/manufacturing/?mode=crushing-minerals&tab=costing');
  await expect(rowOf(page, 'Primary crushing')).toContainText('1,800,000');
});
