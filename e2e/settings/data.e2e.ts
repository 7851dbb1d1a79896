/*
 * Covers the settings that move or remove a company's data: backups, import, delivery zones, a
 * change of owner and deletion. The tests act through the settings page and look for the result on
 * screen, in a downloaded file, through the API or in the browser's storage. Where a failure
 * matters, refuseRequests makes the server turn down one kind of request, and the page must then
 * show the refusal and keep its former state.
 */
import { agree, rowAction, rowOf, toastOf } from '#e2e/harness/controls.ts';
import { fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { card, refuseRequests } from './settings-page.ts';

test('Drive is connected from the backups section, whose refusals are shown', async ({ page, company: _company }) => {
  await page.goto('/settings/?tab=backups');
  await page.getByRole('button', { name: 'Connect Google Drive' }).last().click();
  // The refusal is set up before the decision is made, because the page asks for the list of files
  // as soon as it comes back connected.
  await refuseRequests(page, 'GET', /drive\/list/);
  await page.locator('button[name=decision]').first().click();

  const drive = card(page, 'Google Drive');
  await expect(drive).toContainText('Could not list Drive files.');
  await refuseRequests(page, 'POST', /drive\/disconnect/);
  await drive.getByRole('button', { name: 'Disconnect' }).click();
  await agree(page);
  await expect(toastOf(page)).toHaveText('The server is busy.');
  // A refused disconnect must not be shown as done, so the card still says connected.
  await expect(drive.getByText('connected', { exact: true })).toBeVisible();
});

test('a server backup is followed until it can be downloaded', async ({ page, company: _company }) => {
  await page.goto('/settings/?tab=backups');
  await page.getByRole('button', { name: 'Run backup now' }).click();
  await expect(toastOf(page)).toContainText('Backup complete!');
  // The wait starts before the click, as a download that began earlier would be missed. It is
  // awaited only afterwards, since awaiting it here would block the click that causes it.
  const download = page.waitForEvent('download');
  await card(page, 'Server backups').getByRole('button', { name: 'Download' }).click();
  expect((await download).suggestedFilename()).toMatch(/^backup-.*\.json\.gz$/);
});

// Of the three rows only the first can be imported: the second has no name, and the third has "2 x
// 500" as its price. The quotes keep the commas in "Nails, 4 inch" and "15,000" from splitting the
// cells.
test('a quoted price of 15,000 is imported whole, and two numbers in a cell not at all', async ({ page, company }) => {
  await page.goto('/settings/?tab=import');
  await page.getByLabel('Inventory items').check();
  const file = fileOf(
    'items.csv',
    'Name,Selling_Price,Qty\r\n"Nails, 4 inch","15,000",12.7\r\n,5,1\r\nRope,2 x 500,1\r\n',
  );
  await page.locator('#imp-file').setInputFiles(file);
  await expect(page.getByText('Showing first 3 of 3 rows')).toBeVisible();
  // Rows are counted as in a spreadsheet, with the heading as row 1, so Rope, the third record, is
  // row 4.
  await expect(page.getByText('Row 4 — Selling_Price (2 x 500) cannot be read as a number')).toBeVisible();
  await page.getByRole('button', { name: 'Import', exact: true }).click();
  await expect(page.locator('#imp-result')).toContainText('Imported 1 record, 2 skipped.');
  // The price must arrive as 15,000 and not as 15, which is what reading only up to the comma
  // would give. The list holds this one item, so neither skipped row was stored.
  expect(await company.api.get('/api/inventory/items')).toMatchObject({
    items: [{ name: 'Nails, 4 inch', sellingPrice: 15_000, unitOfMeasure: 'pcs' }],
  });

  // The same file again brings nothing new: Nails, in row 2, now exists, and the other two rows
  // fail as before.
  await page.locator('#imp-file').setInputFiles(file);
  await page.getByRole('button', { name: 'Import', exact: true }).click();
  await expect(page.locator('#imp-result')).toContainText('Nothing was imported.');
  await expect(page.locator('#imp-result')).toContainText('Row 2: this product already exists');
});

test('a delivery zone is added and deleted', async ({ page, company: _company }) => {
  await page.goto('/settings/?tab=ec-delivery');
  await page.getByRole('button', { name: 'Add Zone' }).click();
  await page.getByLabel('Zone name').fill('Kaskazini');
  // Stray commas and blanks are dropped, so ", Arusha, ,Moshi," is stored as two regions and shown
  // as "Arusha, Moshi".
  await page.getByLabel('Regions').fill(', Arusha, ,Moshi,');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('cell', { name: 'Arusha, Moshi', exact: true })).toBeVisible();
  await rowAction(rowOf(page, 'Kaskazini'), 'Delete');
  await agree(page);
  await expect(page.getByText('No delivery zones configured.')).toBeVisible();
});

test('ownership goes to a colleague, never to oneself', async ({ page, company }) => {
  const colleague = company.addMember({ fullName: 'Juma Mrisho' });
  await page.goto('/settings/?tab=danger-zone');
  await page.getByRole('button', { name: 'Transfer…' }).click();
  await page.getByLabel('New owner').click();
  // An array of one pattern demands exactly one option, so this also proves that the owner is not
  // offered.
  await expect(page.locator('.option-menu').getByRole('option')).toHaveText([/^Juma Mrisho/]);
  await page.locator('.option-menu').getByRole('option').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Transfer ownership' }).click();
  await expect(toastOf(page)).toContainText('Ownership transferred successfully.');
  // The colleague's own session is asked, which shows that the new rights are in force and not
  // just announced.
  expect(await colleague.api.get('/api/auth/session')).toMatchObject({ actor: { roles: ['company_admin'] } });
});

test('deleting the organisation takes its exact name, and signs out fully', async ({ page, company }) => {
  await page.goto('/settings/?tab=danger-zone');
  await page.getByRole('button', { name: 'Delete…' }).click();
  const proceed = page.getByRole('button', { name: /^I understand/ });
  // Small letters do not count as the name, while blanks around the right name, as in the next
  // attempt, are forgiven.
  await page.getByLabel('to confirm').fill('amani traders ltd');
  await expect(proceed).toBeDisabled();
  await page.getByLabel('to confirm').fill(' Amani Traders Ltd ');
  await proceed.click();

  await page.waitForURL(/login/);
  // The storage is read only after the login page has loaded, since a page still changing would
  // break off the evaluation and might yet clear or write keys.
  await page.waitForLoadState();
  const keys = await page.evaluate(() => Object.keys(localStorage));
  // Neither a sign-in key nor one that carries the company's id may remain, or traces of the
  // deleted company would stay in this browser.
  expect(keys.filter((key) => key.startsWith('vexla-auth') || key.includes(company.tenantId))).toEqual([]);
});
