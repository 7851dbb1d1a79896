import { CFB, utils, write } from '@e965/xlsx';
import type { Page } from '@playwright/test';
import type { DirectoryPage } from '#contract/crm/contact.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

async function open(page: Page, button: 'Import wizard' | 'Contact import') {
  await page.goto('/kit/?tab=contacts');
  await page.getByRole('button', { name: button }).click();
  const dialog = page.getByRole('dialog');
  return {
    dialog,
    fileInput: dialog.locator('#vdtFile'),
    button: (name: string) => dialog.getByRole('button', { name, exact: true }),
  };
}

const stored = async ({ api }: SignedIn) => (await api.get<DirectoryPage>('/api/crm/contacts/directory')).contacts;

function workbook(rows: unknown[][], bookType: 'xlsx' | 'xls'): Uint8Array {
  return write(utils.book_new(utils.aoa_to_sheet(rows)), { type: 'buffer', bookType });
}

/** A protected workbook is a compound file that holds the real one encrypted. */
function protectedWorkbook(): Uint8Array {
  const container = CFB.utils.cfb_new();
  CFB.utils.cfb_add(container, '/EncryptedPackage', new Uint8Array(64));
  return CFB.write(container, { type: 'buffer' });
}

test('the wizard guesses the columns, skips a nameless row and survives a failed import', async ({ page, company }) => {
  const { dialog, fileInput, button } = await open(page, 'Import wizard');
  await fileInput.setInputFiles(
    fileOf('people.csv', 'Jina,Email Address\nAsha,a@example.test\n,b@example.test\nJuma,'),
  );
  await expect(dialog.getByRole('combobox').filter({ hasNotText: 'not in my file' })).toHaveText([
    'Jina',
    'Email Address',
  ]);

  await choose(dialog.getByLabel('Name'), 'not in my file');
  await expect(dialog.getByRole('alert')).toHaveText('Still needed: Name');
  await expect(button('Preview')).toBeDisabled();
  await choose(dialog.getByLabel('Name'), 'Jina');
  await choose(dialog.getByLabel('Email'), 'not in my file');
  await button('Back').click();
  await expect(dialog).toContainText('people.csv');
  await button('Next').click();
  await expect(dialog.getByLabel('Email')).toContainText('not in my file');
  await choose(dialog.getByLabel('Email'), 'Email Address');
  await button('Preview').click();
  await expect(dialog).toContainText('1 row will be skipped.');
  await expect(dialog).toContainText('Row 3 — Jina is empty');

  await page.route('**/api/crm/contacts/import', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await button('Import 2 contacts').click();
  await expect(dialog.getByRole('alert')).toHaveText('The import failed.');
  await button('Import 2 contacts').click();
  await expect(page.getByText('2 created')).toBeVisible();
  expect(await stored(company)).toMatchObject([{ fullName: 'Asha' }, { fullName: 'Juma' }]);
});

test('a file that cannot be used gets a clear message and imports nothing', async ({ page, company }) => {
  const { dialog, fileInput, button } = await open(page, 'Import wizard');
  const cases = [
    [fileOf('empty.csv', ''), 'That file is empty.'],
    [fileOf('header.csv', 'Name,Email'), 'That file has a header row but no data.'],
    [fileOf('blank.xlsx', workbook([], 'xlsx')), 'That sheet is empty.'],
    [fileOf('cut.xlsx', workbook([['Name'], ['Asha']], 'xlsx').subarray(0, 900)), 'Could not read that spreadsheet.'],
    [fileOf('locked.xlsx', protectedWorkbook()), 'protected by a password'],
    [fileOf('letter.xls', 'Please find\nattached'), 'Could not read that spreadsheet.'],
    [fileOf('scan.pdf', '%PDF-1.7\n1 0 obj\n'), 'Could not read that file.'],
  ] as const;
  for (const [file, message] of cases) {
    await fileInput.setInputFiles(file);
    await expect(dialog.getByRole('alert'), file.name).toContainText(message);
    await expect(button('Next')).toBeDisabled();
  }
  expect(await stored(company)).toEqual([]);
});

for (const [bookType, timezoneId] of [
  ['xlsx', 'America/New_York'],
  ['xls', 'Africa/Dar_es_Salaam'],
] as const) {
  test.describe(timezoneId, () => {
    test.use({ timezoneId });

    test(`a date cell of an .${bookType} workbook keeps its day`, async ({ page, company }) => {
      const { fileInput, button } = await open(page, 'Import wizard');
      const rows = [
        ['Name', 'Phone', 'First met'],
        ['Asha', 712_345_678, { t: 'n', v: 45_292, z: 'm/d/yy' }],
      ];
      await fileInput.setInputFiles(fileOf(`people.${bookType}`, workbook(rows, bookType)));
      await button('Preview').click();
      await button('Import 1 contact').click();
      await expect.poll(() => stored(company)).toMatchObject([{ phoneNumber: '255712345678', notes: '2024-01-01' }]);
    });
  });
}

test('both sample files can be imported as they are', async ({ page }) => {
  const { dialog, fileInput, button } = await open(page, 'Import wizard');
  for (const sample of ['Download sample (Excel)', 'Sample (CSV)']) {
    const [download] = await Promise.all([page.waitForEvent('download'), button(sample).click()]);
    const path = test.info().outputPath(download.suggestedFilename());
    await download.saveAs(path);
    await fileInput.setInputFiles(path);
    await button('Preview').click();
    await expect(dialog.getByRole('cell')).toHaveText(['Asha Mwinyi', '—', '+255712345678', '31/01/2026']);
    await button('Back').click();
    await button('Back').click();
  }
});

test('imported contacts get their numbers in one form, and the same file serves for leads', async ({
  page,
  company,
}) => {
  await company.api.post('/api/crm/contact-groups', { groupName: 'Fundis' });
  const file = fileOf(
    'book.csv',
    'Name;Phone;Stage\nA;0712 345 678;won\nB;+254 712 345 678\nC;255 0754 000 111\nD;712345678',
  );
  const { dialog, fileInput, button } = await open(page, 'Contact import');
  await fileInput.setInputFiles(fileOf('book.pdf', '%PDF'));
  await expect(dialog.getByRole('alert')).toHaveText('Unsupported file type. Use .csv or .xlsx.');

  await fileInput.setInputFiles(file);
  await choose(dialog.getByLabel('Add to group'), 'Fundis');
  await button('Import').click();
  await expect(page.getByText('3 imported, 1 skipped.')).toBeVisible();
  const numbers = ['255712345678', '254712345678', '255754000111'];
  expect(await stored(company)).toMatchObject(
    numbers.map((phoneNumber) => ({ phoneNumber, groups: [{ groupName: 'Fundis' }] })),
  );

  await page.getByRole('button', { name: 'Contact import' }).click();
  await fileInput.setInputFiles(file);
  await button('Leads').click();
  await button('Import').click();
  await expect(dialog).toBeHidden();
  expect(await company.api.get('/api/crm/leads?q=0712345678')).toMatchObject({
    leads: [{ status: 'lead' }, { status: 'won' }],
  });
});
