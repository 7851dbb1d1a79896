/*
 * Exercises the item catalogue in the browser: bulk changes, pictures, prices, packages, exports,
 * imports and the branch filter. Items are mostly created through the API or a helper, then
 * changed in the page and checked there, in a download or through the API. Failing replies are
 * simulated by routes set up right before the step that should meet them. Several tests check that
 * the page tells the user about a failure, a conflict or lost input instead of passing over it.
 */
import type { Item } from '#contract/inventory/item.ts';
import { press, rowOf, unfoldFilters } from '#e2e/harness/controls.ts';
import { downloadedText } from '#e2e/harness/downloads.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { companies } from '#server/platform/company/members.ts';
import { addItem, runRowAction } from './inventory-page.ts';

const PICTURE = Buffer.from('R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==', 'base64');

test('select-all covers the filtered items of every page, and bulk requests go in chunks', async ({
  page,
  company,
}) => {
  // 450 items exceed one bulk request, and the Hammer shows that select-all keeps to the filter.
  const items = Array.from({ length: 450 }, (_, index) => ({ name: `Bolt ${index}` }));
  await company.api.post('/api/inventory/items/bulk', { items: [...items, { name: 'Hammer' }] });
  await page.goto('/inventory/?tab=products');
  await page.locator('#invSearchFilter').fill('bolt');
  await page.getByLabel('Select all filtered items').check();
  await expect(page.getByText('450 items selected')).toBeVisible();

  await page.getByRole('button', { name: 'Change Category' }).click();
  await page.getByRole('dialog').getByLabel('Category').fill('Fasteners');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Updated 450 items')).toBeVisible();
  await expect(rowOf(page, 'Bolt 0')).toContainText('Fasteners');

  // Fails the first delete request alone. The 450 go out as one chunk of 400 and one of 50, so the
  // second still succeeds and the message has to count both outcomes.
  await page.route('**/bulk-delete*', (route) => route.fulfill({ status: 400, json: {} }), { times: 1 });
  // The selection has to be made again after the category change.
  await page.getByLabel('Select all filtered items').check();
  await page.getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('alertdialog').getByRole('button').last().click();
  await expect(page.getByText('Deleted 50 items · 400 failed')).toBeVisible();
});

test('pictures are uploaded and previewed, and a failed upload is shown as one', async ({ page, company }) => {
  await page.goto('/inventory/?action=add-product');
  const editor = page.getByRole('dialog', { name: 'New Item' });
  const chooser = editor.locator('input[type=file]');
  await editor.getByLabel('Name').fill('Kiti');
  // The two files are judged one by one: the picture is uploaded although the text file beside it
  // is turned away.
  await chooser.setInputFiles([fileOf('a.gif', PICTURE, 'image/gif'), fileOf('a.txt', 'text', 'text/plain')]);
  await expect(page.getByText('Image uploaded.')).toBeVisible();
  await expect(editor.getByText('Only image files are accepted.')).toBeVisible();
  // Padding the picture with 6 MiB of zeros gives a file the size of a camera photo that is still
  // recognised as an image.
  const photo = Buffer.concat([PICTURE, Buffer.alloc(6 * 1024 * 1024)]);
  await chooser.setInputFiles(fileOf('camera.gif', photo, 'image/gif'));
  await expect(editor.getByAltText('item image 2')).toBeVisible();

  // The reply has status 200 but no address for the picture, which must count as a failed upload.
  await page.route('**/item-images/upload*', (route) => route.fulfill({ json: {} }));
  await chooser.setInputFiles(fileOf('b.gif', PICTURE, 'image/gif'));
  await expect(page.getByText('0 uploaded, 1 failed.')).toBeVisible();

  await editor.getByAltText('item image 1').click();
  // A picture that could not be loaded has a natural width of 0, so 1 proves that the uploaded
  // bytes came back.
  await expect(page.getByAltText('Item image preview')).toHaveJSProperty('naturalWidth', 1);
  await page.keyboard.press('Escape');
  await editor.getByRole('button', { name: 'Save' }).click();
  await expect(editor).toBeHidden();
  // The item keeps the address of an uploaded picture, not the image data itself.
  expect(await company.api.get('/api/inventory/items')).toMatchObject({
    items: [{ imageUrl: expect.stringMatching(/^\/inventory\/item-images\//) }],
  });
});

test("an edit keeps a colleague's newer price, and typed wholesale prices are not lost with the page", async ({
  page,
  company,
}) => {
  const { itemId } = await addItem(company, { name: 'Soda', sellingPrice: 1500 });
  await page.goto('/inventory/?tab=products');
  // Waits until the page holds the old price of 1,500, so that the change to 1,800 really happens
  // behind its back.
  await expect(rowOf(page, 'Soda')).toBeVisible();
  await company.api.put(`/api/inventory/items/${itemId}`, { sellingPrice: 1800 });
  await runRowAction(page, 'Soda', 'Edit');
  // Changes the brand alone. Saving must not write the outdated price back over the new one.
  await page.getByRole('dialog').getByLabel('Brand').fill('Azam');
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
  await expect(rowOf(page, 'Soda')).toContainText('TSh 1,800');

  await page.locator('[data-vx2-sec=wholesale]').click();
  await page.getByLabel('Wholesale price of Soda').fill('1200');
  // Moving to another section of the page raises no question, but leaving the page does, as the
  // typed price is still unsaved.
  await page.locator('[data-vx2-sec=products]').click();
  await page.getByRole('link', { name: 'Vexla Business' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('Unsaved Changes');
});

test('a package needs a component, and a taken code is refused', async ({ page, company }) => {
  await addItem(company, { name: 'Daftari', sku: 'DAF' });
  await page.goto('/inventory/?tab=packages');
  await page.getByRole('button', { name: 'New Package' }).click();
  const dialog = page.getByRole('dialog');
  const save = dialog.getByRole('button', { name: 'Save Package' });
  await dialog.getByLabel('Name').fill('School kit');
  await dialog.getByLabel('SKU').fill('daf');
  // The missing component is reported first; the taken code comes up once the package has one.
  await save.click();
  await expect(dialog).toContainText('Add at least one component item.');

  await choose(dialog.getByRole('combobox', { name: 'Item' }), 'Daftari');
  await dialog.getByLabel('Quantity').fill('12');
  await save.click();
  // 'daf' collides with 'DAF', so codes are compared without regard to case.
  await expect(dialog.getByRole('alert')).toContainText('already has the code');
  await dialog.getByLabel('SKU').fill('KIT');
  await save.click();
  await expect(rowOf(page, 'School kit')).toContainText('Daftari x12');
});

test('wholesale is switched on, priced from retail and given a customer', async ({ page, company }) => {
  // 10% off 1,500 is 1,350, which leaves 350 above the cost of 1,000. The row shows that margin,
  // and the stored price is checked at the end.
  await addItem(company, { name: 'Soda', sellingPrice: 1500, standardCost: 1000 });
  await company.api.post('/api/accounting/customers', { displayName: 'Duka la Mangi' });
  await page.goto('/inventory/?tab=settings');
  await page.getByLabel('Wholesale pricing').check();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(
    page.getByText('Saved. Duplicate names are still blocked. Wholesale pricing is on for invoices and quotations.'),
  ).toBeVisible();

  await page.goto('/inventory/?tab=wholesale');
  await page.getByLabel('Select all listed items').check();
  await page.getByLabel('Percent off retail').fill('10');
  await page.getByRole('button', { name: 'Fill from retail' }).click();
  await expect(rowOf(page, 'Soda')).toContainText('TSh 350');
  await page.getByRole('button', { name: 'Save prices' }).click();
  // Exact, because the word also begins longer messages.
  await expect(page.getByText('Saved.', { exact: true })).toBeVisible();

  await page.getByRole('tab', { name: 'Customers' }).click();
  await choose(page.getByLabel('Add a wholesale customer'), 'Mangi');
  await expect(rowOf(page, 'Duka la Mangi')).toBeVisible();
  expect(await company.api.get('/api/inventory/wholesale/document-pricing')).toMatchObject({
    enabled: true,
    prices: [{ wholesalePrice: 1350 }],
    customers: [{ displayName: 'Duka la Mangi' }],
  });
});

test('exports guard against formulas, and the valuation prints', async ({ page, company }) => {
  await addItem(company, { name: '=SUM(A1)', standardCost: 100, quantity: 2 });
  // Handed over as a function, so that downloadedText starts the click itself.
  const exportCsv = () => page.getByText('Export CSV').click();

  await page.goto('/inventory/?tab=vendors');
  await page.getByRole('button', { name: 'Add Vendor' }).click();
  await page.getByRole('dialog').getByLabel('Name').fill('@Juma');
  await page.getByRole('button', { name: 'Save Vendor' }).click();
  await expect(page.getByRole('heading', { name: 'Vendors (1)' })).toBeVisible();
  // A leading @ can start a formula in a spreadsheet just as = does, so it gets the apostrophe
  // too.
  expect(await downloadedText(page, exportCsv)).toContain(`"'@Juma"`);

  await page.goto('/inventory/?tab=products');
  // The list has to be loaded before it is exported.
  await expect(rowOf(page, 'SUM')).toBeVisible();
  await page.getByRole('button', { name: 'More', exact: true }).click();
  // 2 pieces at 100 make the 200. [^]* also runs across line breaks, which a dot would not, and so
  // reaches from the summary down to the item's row.
  expect(await downloadedText(page, exportCsv)).toMatch(/"Total Stock Value","200"[^]*,'=SUM\(A1\),/);

  await page.goto('/inventory/?tab=valuation');
  await expect(rowOf(page, 'SUM')).toBeVisible();
  expect(await downloadedText(page, exportCsv)).toMatch(/^Item,SKU.*\n"'=SUM\(A1\)"/);
  // The wait for the popup begins before the click; started afterwards, it could miss a window
  // that opens at once.
  const [printed] = await Promise.all([
    page.waitForEvent('popup'),
    page.getByRole('button', { name: 'Print' }).click(),
  ]);
  await expect(rowOf(printed, 'TOTAL INVENTORY VALUE')).toContainText('TSh 200');
});

test('a failed list is shown as a failure, not as nothing owed or no vendors', async ({ page, company: _company }) => {
  // Set before the page opens, so that its first request fails already. Both the vendor list and
  // the credit report depend on these addresses.
  await page.route(/accounting\/(vendors|invoices)/, (route) => route.fulfill({ status: 500, json: {} }));
  await page.goto('/inventory/?tab=vendors');
  await expect(page.getByRole('alert')).toContainText('Failed to load vendors.');
  await page.goto('/inventory/?report=supplier-credit');
  await expect(page.getByRole('alert')).toContainText('Could not');
  // A total here would read as if nothing were owed.
  await expect(page.getByText('Vendors owed')).toBeHidden();
});

test('the question before a deletion tells of the invoices that sold the item', async ({ page, company }) => {
  const { itemId: productId } = await addItem(company, { name: 'Fanta', standardCost: 500, quantity: 20 });
  const sale = { customerName: 'Juma', status: 'sent', lines: [{ description: 'Fanta', productId, unitPrice: 900 }] };
  // Two invoices for the same item, so the question has to count invoices.
  for (const _ of [1, 2]) await company.api.post('/api/accounting/invoices', sale);
  await addItem(company, { name: 'Soda' });
  const question = page.getByRole('alertdialog');
  await page.goto('/inventory/?tab=products');
  await runRowAction(page, 'Fanta', 'Delete');
  await expect(question).toContainText(
    'It was sold on 2 invoices. If it was entered twice, put the right item on those',
  );
  await question.getByRole('button', { name: 'Cancel' }).click();
  // Selects both items, of which one was sold, so the wording changes from a count of invoices to
  // a count of items.
  await page.getByLabel('Select all filtered items').check();
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(question).toContainText('1 of them was sold on invoices.');
});

test('new items of a company with a VRN start with VAT, typed or imported', async ({ page, company, signInAs }) => {
  // The number is written to the company first and the sign-in follows, so that the page starts
  // with it.
  companies.update(company.context, company.context.tenantId, { vrn: '40-031245-K' });
  await signInAs(company);
  await page.goto('/inventory/?action=add-product');
  const editor = page.getByRole('dialog', { name: 'New Item' });
  await expect(editor).toContainText('VAT is added to the price entered.');
  await editor.getByLabel('Name').fill('Kiti');
  await editor.getByRole('button', { name: 'Save' }).click();
  await expect(editor).toBeHidden();

  await page.goto('/inventory/?action=openImportItemsModal');
  const dialog = page.getByRole('dialog');
  // Two title lines stand above the header and a blank line below it. Problem rows are numbered as
  // in the file, counting all of these: Kabati is on row 6 and Kitanda on row 7. The price
  // '17,500/=' can be read, '150k' cannot.
  const file =
    'Duka la Asha\nOrodha ya bidhaa,,2026\nItem Description,Price,Qty\n\nMeza,"17,500/=",2\nKabati,150k,1\nKitanda,90000,ten';
  await dialog.locator('input[type=file]').setInputFiles(fileOf('bidhaa.csv', file));
  await expect(dialog.getByRole('alert')).toContainText('Row 6: Price (150k) cannot be read as a number');
  await expect(dialog.getByRole('alert')).toContainText('Row 7: Qty (ten) cannot be read as a number');
  // Rows with problems do not hold up the import; the one good row goes in.
  await dialog.getByRole('button', { name: 'Import', exact: true }).click();
  await expect(dialog).toContainText('1 new product • 2 rows with problems');
  const { items } = await company.api.get<{ items: Item[] }>('/api/inventory/items');
  // Sorted by name, so the check does not rest on the order of the reply. The item typed in and
  // the one imported must carry the same tax.
  expect(
    items
      .toSorted((one, other) => one.name.localeCompare(other.name))
      .map(({ name, taxCode, taxRate }) => [name, taxCode, taxRate]),
  ).toEqual([
    ['Kiti', 'vat-18', 0.18],
    ['Meza', 'vat-18', 0.18],
  ]);
});

test('a phone names the branch that narrows the dashboard, which can be widened there', async ({ page, company }) => {
  await page.setViewportSize(PHONE);
  const { branchId } = addBranch(company.context, { name: 'Arusha' });
  // The stock of 5 is not in the new branch. Over all branches nothing is out of stock, but seen
  // from Arusha this one item is.
  await addItem(company, { name: 'Cement', quantity: 5 });
  const home = page.getByRole('region', { name: 'Home' });
  // Finds the branch field of whichever page is open, first in the product filters and later on
  // the dashboard.
  const branch = page.getByLabel('Branch', { exact: true });
  await page.goto('/inventory/');
  await expect(home).toContainText('Out of stock 0');
  await press(home, 'Products');
  // On a phone the filters are folded away and must be opened before the branch can be chosen.
  await unfoldFilters(page);
  await branch.selectOption(branchId);
  await expect(page.locator('.filter-toggle-set')).toBeVisible();

  // The branch chosen among the products still narrows the dashboard, so the dashboard has to name
  // it.
  await page.goBack();
  await expect(home).toContainText('Out of stock 1');
  await expect(branch.locator(':checked')).toContainText('Arusha');
  // The empty value stands for all branches and brings the count back to 0.
  await branch.selectOption('');
  await expect(home).toContainText('Out of stock 0');
});
