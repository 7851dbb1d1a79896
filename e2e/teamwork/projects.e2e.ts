/*
 * Follows project work from priced items to certificates and the accounting documents they make,
 * and tests the site diary, project costs and roles beside it. The screens are driven in the
 * browser, while the set-up goes through the API and the results in the books are read from the
 * server's document store. In the certificate test each claim counts on the ones before it, so the
 * quantities and the order of the steps belong together.
 */
import type { Project } from '#contract/teamwork/project.ts';
import { agree, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';

const MEGABYTE = 1024 * 1024;
const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

test('priced work is claimed, certified and invoiced', async ({ page, company }) => {
  await company.api.post('/api/accounting/customers', { displayName: 'TARURA Kibaha' });
  await page.goto('/teamwork/?mode=projects&tab=boq&action=newProjectModal');
  const form = topDialog(page);
  await form.getByLabel('Name').fill('Road works');
  await choose(form.getByLabel('Accounting customer'), 'TARURA');
  await form.getByLabel('Retention').fill('10');
  await form.getByLabel('Withholding tax').fill('5');
  await press(form, 'Save');

  // The defaults cover the short row: "Signs" has no rate, so an empty one is filled in and the
  // item stays without a price.
  for (const [description = '', quantity = '', rate = ''] of [
    ['Grading', '2.19', '1000000'],
    ['Paving', '100', '25000'],
    ['Signs', '4'],
  ]) {
    await press(page, 'Add item');
    await form.getByLabel('Description').fill(description);
    await form.getByLabel('Quantity').fill(quantity);
    await form.getByLabel('Rate').fill(rate);
    await press(form, 'Save');
    await expect(rowOf(page, description)).toBeVisible();
  }
  // 2.19 × 1,000,000 = 2,190,000 and 100 × 25,000 = 2,500,000 make 4,690,000. The four signs add
  // nothing and are counted as unpriced.
  await expect(page.getByRole('main')).toContainText('1 unpricedTotal: 4,690,000 TZS');

  await rowAction(rowOf(page, 'Signs'), 'Edit');
  // An emptied quantity does not clear the stored one. The form is saved, and the toast names the
  // field that kept its value.
  await form.getByLabel('Quantity').fill('');
  await press(form, 'Save');
  await expect(toastOf(page).filter({ hasText: 'kept their values: Quantity' })).toBeVisible();

  await page.goto('/teamwork/?tab=claims');
  await press(page, 'Certificate');
  await form.getByLabel('Grading').fill('1');
  await form.getByLabel('Paving').fill('40');
  await press(form, 'Save');
  // Work of 1 × 1,000,000 + 40 × 25,000 = 2,000,000, less 10% retention (200,000) and 5%
  // withholding tax (100,000), leaves 1,700,000. The cells' texts are joined without spaces, so
  // the figures run together.
  await expect(rowOf(page, 'IPC-001')).toContainText('2,000,000200,000100,0001,700,000');
  await rowAction(rowOf(page, 'IPC-001'), 'Certify');
  await press(form, 'Certify');
  await expect(rowOf(page, 'IPC-001')).toContainText('Certified');
  // Certifying makes two documents. One is the work without the retention, 2,000,000 − 200,000 =
  // 1,800,000, of which the 100,000 of withheld tax is not outstanding; the other is the retention
  // of 200,000.
  expect(documents.list(company.context)).toMatchObject([
    { totalAmount: 1_800_000, outstandingAmount: 1_700_000, customerName: 'TARURA Kibaha' },
    { totalAmount: 200_000, outstandingAmount: 200_000 },
  ]);

  await page.getByRole('button', { name: 'Certificate', exact: true }).first().click();
  await expect(form).toContainText('2.19 in the contract · 1 certified');
  // 1 certified and 2 now make 3, more than the 2.19 in the contract, so the page asks first.
  // Cancel leaves the form open to be corrected.
  await form.getByLabel('Grading').fill('2');
  await press(form, 'Save');
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('Grading: 3 with what was claimed before');
  await press(question, 'Cancel');
  // 1 + 1.19 is exactly the 2.19 of the contract. A claim that reaches the limit without passing
  // it is saved without a question.
  await form.getByLabel('Grading').fill('1.19');
  await press(form, 'Save');
  await expect(rowOf(page, 'IPC-002')).toContainText('Submitted');

  await page.getByRole('button', { name: 'Certificate', exact: true }).first().click();
  await expect(form).toContainText('2.19 in the contract · 1 certified');
  await form.getByLabel('Grading').fill('1');
  await press(form, 'Save');
  // IPC-002 is submitted but not certified, so the form still says "1 certified", yet the question
  // counts it: 1 + 1.19 + 1 = 3.19. This time the user agrees, and the claim is saved although it
  // is over the contract.
  await expect(question).toContainText('Grading: 3.19 with what was claimed before');
  await agree(page);
  await expect(rowOf(page, 'IPC-003')).toContainText('Submitted');

  await rowAction(rowOf(page, 'IPC-001'), 'Reject');
  await expect(form).toContainText('2,000,000 TZS leaves the books');
  await press(form, 'Reject');
  await expect(rowOf(page, 'IPC-001')).toContainText('Rejected');
  // Rejecting a certified claim voids both of its documents but keeps them in the list. The two
  // later claims are only submitted and have added none.
  expect(documents.list(company.context)).toMatchObject([{ status: 'voided' }, { status: 'voided' }]);
});

test('a photo of the site may be as large as a phone takes it', async ({ page, company }) => {
  await company.api.post('/api/teamwork/projects', { name: 'Road works' });
  await page.goto('/teamwork/?mode=projects&tab=diary');
  await page.getByRole('button', { name: 'Site Diary', exact: true }).first().click();
  const form = topDialog(page);
  // A tiny picture with 5 MB of zeros behind it: as heavy as a real photo, while the browser can
  // still draw it, because the image ends before the padding.
  const photo = Buffer.concat([Buffer.from(PIXEL, 'base64'), Buffer.alloc(5 * MEGABYTE)]);
  // Cutting off the first nine bytes takes away the signature that a PNG starts with, so the
  // browser cannot draw this one. It stays well over 4 MB.
  const undrawable = fileOf('site.heic', photo.subarray(9), 'image/heic');
  await form.getByLabel('Work done').fill('Grading');
  await form.getByLabel('Add photos').setInputFiles([fileOf('site.png', photo, 'image/png'), undrawable]);
  await press(form, 'Save');
  // Only the picture that cannot be drawn is refused for its size. site.png is over 4 MB as well
  // and is saved once the other is removed, so the limit does not hold for the file as it was
  // picked.
  await expect(form).toContainText('site.heic is larger than 4 MB.');
  await press(form, 'Remove site.heic');
  await press(form, 'Save');
  await expect(rowOf(page, 'Grading').getByRole('cell', { name: '1', exact: true })).toBeVisible();
});

test('an expense is tagged in Accounting, and untagged from the project', async ({ page, company }) => {
  const { api, context } = company;
  const { project } = await api.post<{ project: Project }>('/api/teamwork/projects', {
    name: 'Road works',
    code: 'LND335',
  });
  await api.post('/api/accounting/invoices', {
    documentType: 'expense',
    status: 'approved',
    customerName: 'Puma',
    lines: [{ description: 'Diesel', unitPrice: 300_000 }],
  });

  await page.goto('/accounting/?tab=expenses');
  await rowAction(rowOf(page, 'Puma'), 'Edit');
  await choose(topDialog(page).getByLabel('Project'), 'LND335 · Road works');
  await press(topDialog(page), 'Update Expense');
  // The click returns before the server has stored the change, so the store is polled. The tag
  // must be there before the budget page is opened.
  await expect.poll(() => documents.list(context)[0]?.projectId).toBe(project.projectId);

  await page.goto('/teamwork/?tab=budget');
  await expect(page.locator('#pmActualCost')).toContainText('300,000');
  await press(page, 'Cost tagged to this project');
  // An entry has to be ticked before Enter is pressed, otherwise there would be nothing that Enter
  // could wrongly move.
  await rowOf(page, 'Puma').getByRole('checkbox').check();
  // Enter after a search moves nothing yet.
  await topDialog(page).getByPlaceholder('supplier, site').press('Enter');
  await choose(topDialog(page).getByLabel('Move the selected entries to'), 'Remove the tag');
  await press(topDialog(page), 'Move selected');
  await expect(page.locator('#pmActualCost')).toContainText('TSh 0');
  expect(documents.list(context)[0]?.projectId).toBeUndefined();
});

test('a new role does not take the place of another one by its key', async ({ page, company: { api } }) => {
  const role = { key: 'site_clerk', label: 'Site clerk', permissions: ['record_measurement'] };
  await api.put('/api/teamwork/projects/settings', { settings: { customRoles: [role] } });
  await page.goto('/teamwork/?mode=projects&tab=roles');
  await press(page, 'New role');
  const form = topDialog(page);
  await form.getByLabel('Name').fill('Certifier');
  // "Site clerk" is turned into the key "site_clerk", which the role from the set-up already has.
  // The clash has to be found after that change, not on the text as typed.
  await form.getByLabel('Key').fill('Site clerk');
  await press(form, 'Save');
  await expect(form).toContainText('Another role has this key.');
  await form.getByLabel('Key').fill('certifier');
  await press(form, 'Save');
  await expect(rowOf(page, 'Certifier')).toBeVisible();
  // The first role must come through with its own permission, record_measurement, which the page
  // shows as "Record work on site".
  await expect(rowOf(page, 'Site clerk')).toContainText('Record work on site');
});
