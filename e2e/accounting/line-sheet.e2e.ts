/*
 * Works through the line sheet of the invoice editor: how lines are filled, ordered, taxed and
 * tied to catalogue items. `sheetLine` finds a line by its position at the moment of use, so the
 * same index means another line once rows have been inserted or moved. Results are checked in the
 * sheet first and, where they must last, in the stored invoice, item or lookups.
 */
import { truncateSync, writeFileSync } from 'node:fs';
import { PIXEL } from '#e2e/documents/showcase.ts';
import { fromMenu } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { companies } from '#server/platform/company/members.ts';
import { addCustomer, addItem, openNewInvoice, sheetLine, storedInvoices } from './books.ts';

test('rows are inserted in bulk, cloned, moved and summed, and a detail is saved to its item', async ({
  page,
  company,
}) => {
  const { itemId } = await addItem(company);
  await Promise.all([addItem(company, { name: 'Sand', sellingPrice: 5000 }), addCustomer(company)]);
  const editor = await openNewInvoice(page);
  const line = (index: number) => sheetLine(editor, index);
  const amounts = editor.locator('.line-amount');
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');

  await fromMenu(line(0).row, 'Insert Items in Bulk', 'Line options');
  const chooser = page.getByRole('dialog', { name: 'Insert Items in Bulk' });
  for (const name of [/Cement/, /Sand/]) await chooser.getByRole('row', { name }).getByRole('checkbox').check();
  await chooser.getByRole('button', { name: 'Add items (2)' }).click();
  await fromMenu(line(1).row, 'Insert New Subtotal', 'Line options');
  await fromMenu(line(1).row, 'Clone', 'Line options');
  // The chosen items take the place of the blank line, and the clone lands right under its source,
  // above the subtotal: 18,000 + 5,000 + 5,000 = 28,000.
  await expect(amounts).toHaveText(['18,000.00', '5,000.00', '5,000.00', '28,000.00']);

  // Moves the second Sand below the subtotal, which then counts only what stands above it: 23,000.
  await line(2).row.getByTitle('Drag to reorder').press('ArrowDown');
  await expect(amounts).toHaveText(['18,000.00', '5,000.00', '23,000.00', '5,000.00']);
  await line(1).row.getByTitle('Drag to reorder').dragTo(editor.locator('.line-head'));
  await expect(amounts).toHaveText(['5,000.00', '18,000.00', '23,000.00', '5,000.00']);
  await fromMenu(line(2).row, 'Insert New Header', 'Line options');
  // Types without clicking, so the new header must have taken the focus by itself.
  await page.keyboard.type('Extras');

  await line(1).row.getByLabel('Description').fill('Grey');
  await line(1).row.getByLabel('Bullets').click();
  await page.keyboard.press('End');
  // The line break continues the list, so the second bullet appears without being typed.
  await page.keyboard.type('\n50 kg');
  await line(1).row.getByLabel('Save to item').check();
  await editor.getByRole('button', { name: 'Save Invoice' }).click();

  await expect(page.getByText('1 item description saved for future use')).toBeVisible();
  const [invoice] = await storedInvoices(company);
  // The header and the subtotal are not among these lines. A line's text starts with the item's
  // name, whereas the item is given the detail alone.
  expect(invoice?.lines.map(({ description }) => description)).toEqual(['Sand', 'Cement\n• Grey\n• 50 kg', 'Sand']);
  expect(await company.api.get(`/api/inventory/items/${itemId}`)).toMatchObject({ description: '• Grey\n• 50 kg' });
});

test('a company with a VRN is told of a line that has no tax, typed or of an item that names none', async ({
  page,
  company,
  signInAs,
}) => {
  companies.update(company.context, company.context.tenantId, { vrn: '40-031245-K' });
  // Signs in after the update, so that the page starts with the VRN in place.
  await signInAs(company);
  const editor = await openNewInvoice(page);
  const line = sheetLine(editor, 0);
  const warning = editor.getByText('registered for VAT, but a line has no tax');
  await line.item.fill('Ushauri');
  await line.rate.fill('500000');
  await expect(warning).toBeVisible();
  // Exempt adds no tax either, but it is a deliberate choice and ends the warning.
  await choose(line.tax, 'Exempt');
  await expect(warning).toBeHidden();

  await addItem(company, { name: 'Keki' });
  // Its zero rate comes with a tax code, so it counts as a choice, unlike Keki, which is given no
  // code.
  await addItem(company, { name: 'Maziwa', taxCode: 'vat-0', taxRate: 0 });
  await openNewInvoice(page);
  for (const [name, isTold] of [
    ['Maziwa', false],
    ['Keki', true],
  ] as const) {
    await line.item.fill(name);
    await page.getByRole('option', { name }).click();
    // Waits until the item has filled the line. Otherwise the missing warning for Maziwa could be
    // confirmed before there was anything to warn about.
    await expect(line.rate).toHaveValue('18,000');
    await expect(warning).toBeVisible({ visible: isTold });
  }
  await expect(warning).toContainText('“Keki”');
});

test('a custom tax moves its lines when its rate changes, and stays with its company', async ({
  page,
  company,
  server,
}) => {
  const editor = await openNewInvoice(page);
  const line = sheetLine(editor, 0);
  await line.rate.fill('1000');
  await choose(line.tax, '+ Add custom tax');
  await page.getByLabel('Custom tax name').fill('Excise Duty');
  await page.getByLabel('Tax rate %').fill('10');
  await page.keyboard.press('Enter');
  // 10% of 1,000. At 7.5% the same line must come to 75 without the tax being chosen again.
  await expect(editor.locator('#inv_taxTotal')).toHaveText('TSh 100');

  await line.tax.click();
  await page.getByRole('option', { name: 'Excise Duty 10%' }).getByTitle('Edit rate').click();
  await page.getByLabel('Rate:').fill('7.5');
  await page.keyboard.press('Enter');
  await expect(line.tax).toHaveText('Excise Duty 7.5%');
  await expect(editor.locator('#inv_taxTotal')).toHaveText('TSh 75');
  expect(await company.api.get('/api/tenants/blob/accounting-lookups')).toMatchObject({
    data: { customTaxes: [{ rate: 7.5 }] },
  });

  // Another company signs in on the same device, whose storage stays as it is.
  await page.evaluate((token) => localStorage.setItem('vexla-auth-token', token), server.createCompany().token);
  await openNewInvoice(page);
  await line.tax.click();
  // Shows that the list is open and filled, as a count of zero would also hold for a closed one.
  await expect(page.getByRole('option', { name: 'VAT 18%' })).toBeVisible();
  await expect(page.getByRole('option', { name: /Excise/ })).toHaveCount(0);
});

test('Enter picks the first match and goes to the quantity, while Tab and Escape keep what was typed', async ({
  page,
  company,
}) => {
  await addItem(company, { name: 'Portland Cement 50kg' });
  const editor = await openNewInvoice(page);
  const line = sheetLine(editor, 0);
  const match = page.getByRole('option', { name: /^Portland Cement/ });

  for (const [typed, key] of [
    ['portl', 'Tab'],
    ['portla', 'Escape'],
  ] as const) {
    await line.item.fill(typed);
    // The key has to meet an open list, since keeping the text proves nothing when no match is on
    // offer.
    await expect(match).toBeVisible();
    await line.item.press(key);
    await expect(line.item).toHaveValue(typed);
  }

  await line.item.fill('');
  // Enter follows the last letter without a pause for the list, as with a fast typist, and must
  // still pick the match.
  await page.keyboard.type('portland\n');
  await expect(line.item).toHaveValue('Portland Cement 50kg');
  await expect(line.rate).toHaveValue('18,000');
  await expect(line.quantity).toBeFocused();

  await line.tax.press('Tab');
  await expect(line.row.getByRole('button', { name: 'Move line', exact: true })).toBeFocused();
});

test('an item that the catalogue lacks is added from its line', async ({ page, company }) => {
  const editor = await openNewInvoice(page);
  const line = sheetLine(editor, 0);
  await line.item.fill('Marine plywood');
  await expect(page.getByText('No matching items')).toBeVisible();
  await page.getByRole('option', { name: /Create/ }).click();

  const dialog = page.getByRole('dialog', { name: 'New Item' });
  await expect(dialog.getByLabel('SKU')).toHaveValue(/^SKU-[A-Z\d]{13,14}$/);
  await dialog.getByLabel('Selling Price (TZS)').fill('62000');
  await choose(dialog.getByRole('combobox', { name: 'Tax' }), 'VAT 18%');
  // From the disk, since handing 6 MB to the browser takes a busy machine too long.
  const [sheet = '', huge = ''] = ['sheet.png', 'huge.png'].map((name) => test.info().outputPath(name));
  // `PIXEL` is a data URL, and the image itself is the base64 after the comma.
  writeFileSync(sheet, Buffer.from(PIXEL.split(',')[1] ?? '', 'base64'));
  // It can't be drawn, and so not be made smaller.
  writeFileSync(huge, '');
  // Stretches the empty file to 6,000,000 bytes, past the limit of 5 MB, without having to write
  // any content.
  truncateSync(huge, 6_000_000);
  await dialog.locator('input[type=file]').setInputFiles([sheet, huge]);
  await expect(dialog).toContainText('1 image(s) failed to upload (max 5MB each).');
  await dialog.getByRole('button', { name: 'Save Item' }).click();

  // The new item fills the line that it was created from: 62,000 plus 18% is 73,160.
  await expect(editor.locator('#inv_grandTotal')).toHaveText('TSh 73,160');
  // A broken image has a natural width of 0, so 1 proves that the small picture was stored and
  // loaded although the other one failed.
  await expect(line.row.locator('img')).toHaveJSProperty('naturalWidth', 1);
  expect(await company.api.get('/api/inventory/items')).toMatchObject({ items: [{ name: 'Marine plywood' }] });
});
