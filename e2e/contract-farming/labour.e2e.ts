/*
 * Follows farm labour from a logged piece of work through an advance and a weekly settlement to
 * payment, and back again by cancelling. Workers and jobs are created from inside the pickers, and
 * later steps find their rows by the worker's name, so the order of the steps matters. The project
 * test is separate and checks what the form stores when a position is incomplete or a field is
 * emptied.
 */
import type { Page } from '@playwright/test';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { agree, openTab, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { farmProjects } from '#server/farming/labour/labour-collections.ts';
import { storeFarmCopy } from '#server/farming/manage/farm-copy.ts';
import { accountBalance } from '#server/ledger/balances.ts';

/**
 * Serves for existing entries and for new ones alike: for an unknown name the option containing
 * the typed text opens a creation form, which the caller then has to submit.
 */
async function pick(page: Page, picker: string, text: string) {
  await topDialog(page).getByRole('combobox', { name: picker }).fill(text);
  await page.getByRole('listbox').getByRole('option', { name: text }).first().click();
}

/**
 * The button name is a parameter because these forms end in Save, Create, Generate or the title
 * itself. A form that stays open fails here.
 */
async function submit(page: Page, title: string, button: string) {
  const form = page.getByRole('dialog', { name: title });
  await press(form, button);
  await expect(form).toBeHidden();
}

test("a kibarua's piece work is logged, settled and counted on the farm", async ({ page, company: { context } }) => {
  storeFarmCopy(context, {
    farms: [{ id: 'farm-1', name: 'Shamba Kuu' }],
    plots: [{ id: 'plot-1', farmId: 'farm-1', name: 'Kitalu A' }],
  });
  await page.goto('/contract-farming/?tab=work-log&action=cfExtOpenLogWork');
  await pick(page, 'Worker', 'Juma');
  await submit(page, 'New kibarua', 'Create');
  await pick(page, 'Job', 'Slash');
  await page.getByLabel('Rate per unit').fill('50000');
  await submit(page, 'New piece-rate job', 'Create');
  await topDialog(page).getByLabel('Quantity').fill('2');
  await submit(page, 'Log work', 'Save');
  await expect(toastOf(page)).toContainText('Work logged and approved');
  // No place was chosen in the form, so the entry falls to the farm.
  await expect(rowOf(page, 'Juma')).toContainText('Farm: Shamba Kuu');
  // Moves the entry to the plot and back to the farm. The count of 1 and then 0 shows that
  // choosing the farm also clears the plot.
  for (const place of ['Kitalu A', 'Shamba Kuu']) {
    await rowAction(rowOf(page, 'Juma'), 'Edit');
    await pick(page, 'Place', place);
    await submit(page, 'Edit work log', 'Save');
    await expect(rowOf(page, 'Juma').getByText('Plot: Kitalu A')).toHaveCount(place === 'Kitalu A' ? 1 : 0);
  }

  await page.goto('/contract-farming/?tab=advances&action=cfExtOpenNewAdvance');
  await pick(page, 'Worker / Group', 'Juma');
  await page.getByLabel('Amount (TZS)').fill('30000');
  await submit(page, 'Issue advance', 'Issue advance');

  await page.goto('/contract-farming/?tab=weekly-settlements&action=cfExtOpenWeeklyRun');
  await page.getByLabel('Per worker').check();
  // 2 units at 50,000 make 100,000; less the advance of 30,000, 70,000 is left to pay.
  await expect(topDialog(page)).toContainText(/1 settlement\(s\), total net .*70,000/);
  await submit(page, 'Generate weekly settlement', 'Generate');
  await page.goto('/contract-farming/?tab=activities');
  // The generated settlement shows up as an activity before it is approved. A plain text check is
  // case-sensitive, so "Paid" further down cannot be satisfied by "Unpaid".
  await expect(rowOf(page, 'Juma')).toContainText('Unpaid');
  await page.goto('/contract-farming/?tab=weekly-settlements');
  await press(rowOf(page, 'Juma'), 'Approve');
  await agree(page);
  await press(rowOf(page, 'Juma'), 'Mark paid');
  // The first button opens a dialog with a button of the same name, which has to be pressed within
  // that dialog.
  await press(topDialog(page), 'Mark paid');
  await expect(rowOf(page, 'Juma')).toContainText('Paid');
  await page.goto('/contract-farming/?tab=activities');
  await expect(rowOf(page, 'Juma')).toContainText('Paid');
  await page.goto('/contract-farming/?tab=farms');
  // The farm bears the full 100,000 of the work and not the 70,000 paid out, because the advance
  // was part of the same wage.
  await expect(rowOf(page, 'Shamba Kuu').first()).toContainText('100,000');

  await page.goto('/contract-farming/?tab=weekly-settlements');
  // The settlement is cancelled before the advance, since it had taken the 30,000 off the pay.
  await rowAction(rowOf(page, 'Juma'), 'Cancel');
  await expect(page.getByText('Cancel this settlement of TSh 70,000?')).toBeVisible();
  await agree(page);
  await expect(rowOf(page, 'Juma')).toContainText('Cancelled');
  await page.goto('/contract-farming/?tab=advances');
  await rowAction(rowOf(page, 'Juma'), 'Cancel');
  await agree(page);
  await expect(rowOf(page, 'Juma')).toContainText('Cancelled');
  // With the 70,000 and the 30,000 both taken back, nothing may remain on the cash account.
  expect(accountBalance(context, ACCOUNT.cash)).toBe(0);
  await rowOf(page, 'Juma').getByText('Juma').first().click();
  await expect(topDialog(page)).toContainText('OutstandingTSh 0');
});

test('a project refuses half a position, forgets what is emptied, and keeps its tasks', async ({
  page,
  company: { context },
}) => {
  await page.goto('/contract-farming/?tab=projects&action=cfExtOpenNewProject');
  for (const [label, value] of Object.entries({
    'Project name': 'Vuli maize',
    Code: 'MZ',
    Budget: '5000',
    Latitude: '36.8',
  })) {
    await topDialog(page).getByLabel(label).fill(value);
  }
  await press(topDialog(page), 'Save');
  // A latitude without a longitude is refused as a whole, and the form keeps its other values for
  // the next attempt.
  await expect(topDialog(page)).toContainText('GPS coordinates look invalid.');
  await page.getByLabel('Longitude').fill('-3.4');
  await submit(page, 'New project', 'Save');

  await rowAction(rowOf(page, 'Vuli maize'), 'Edit');
  for (const label of ['Code', 'Budget']) await topDialog(page).getByLabel(label).fill('');
  await submit(page, 'Edit project', 'Save');
  // An emptied text is stored as an empty string and an emptied budget as null. The position was
  // typed as latitude 36.8 and longitude -3.4 but is stored the other way round.
  expect(farmProjects.list(context)).toMatchObject([{ code: '', budgetTzs: null, gpsLat: -3.4, gpsLng: 36.8 }]);

  await rowOf(page, 'Vuli maize').getByText('Vuli maize').click();
  await openTab(page, 'Tasks');
  await press(page, 'New task');
  await page.getByLabel('Task name').fill('Plough');
  await submit(page, 'New task', 'Save');
  await topDialog(page).getByRole('button', { name: 'More actions' }).first().click();
  await page.getByRole('menuitem', { name: 'Dashboard' }).click();
  await expect(rowOf(page, 'Plough')).toBeVisible();
});
