/*
 * Takes a new owner from registration to a company ready to trade, with a second branch, a team
 * member, money in the bank and opening stock. What is typed here comes back later: the address
 * and payment instructions on the printed invoice, the capital and the stock in the closing
 * figures.
 */
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect } from '#e2e/harness/test.ts';
import type { Owner } from './owner.ts';

/**
 * The random part keeps a second run on the same server from registering an address already taken.
 */
export const freshAddress = (name: string) => `${name}-${crypto.randomUUID().slice(0, 8)}@example.test`;

export async function signUp({ page, press, look }: Owner): Promise<void> {
  await page.goto('/register/');
  await page.locator('#fullName').fill('Zawadi Kimaro');
  await page.locator('#email').fill(freshAddress('zawadi'));
  await page.locator('#password').fill('Mlima-mrefu-7');
  await look('sign-up');
  await press('Continue', page);
  await page.locator('#businessName').fill('Mlima Hardware');
  await page.locator('#tin').fill('123-456-789');
  await press('Continue', page);
  await press('Create account', page);
  await expect(page).toHaveURL('/dashboard/');
}

export async function finishWizard({ dialog, field, fill, press, look }: Owner): Promise<void> {
  await fill({ 'Brand colour': '#008040' });
  await look('wizard');
  await press('Save & Next');
  // Name and TIN were given at sign-up and must be carried over. The TIN may be shown with or
  // without its dashes.
  await expect(field('Company Name')).toHaveValue('Mlima Hardware');
  await expect(field('TIN (Tax ID)')).toHaveValue(/^123-?456-?789$/);
  await press('Save & Next');
  await fill({ 'Business Address': 'Plot 4, Sokoine Road, Arusha' });
  await press('Save & Next');
  await fill({ 'Payment Instructions': 'CRDB 0150 2233 4455' });
  await press('Save & Next');
  await dialog.getByRole('radio').first().check();
  await press('Save & Next');
  await press('Skip & finish');
  await expect(dialog).toBeHidden();
  await look('first-dashboard');
}

export async function addBranchAndMember({ page, dialog, fill, press, save, row, look }: Owner): Promise<void> {
  await page.goto('/settings/?tab=branches');
  await press('Add branch', page);
  await fill({ 'Branch name': 'Moshi' });
  // Submits the form from the keyboard, without its button.
  await page.keyboard.press('Enter');
  await expect(row('Moshi').first()).toBeVisible();
  await look('branches');

  await page.goto('/settings/?tab=team');
  await press('Add member', page);
  await fill({ 'Full name': 'Asha Said', Email: freshAddress('asha'), Password: 'karibu-sana' });
  await dialog.getByRole('checkbox', { name: 'Moshi' }).check();
  await save('Create User');
  await expect(row('Asha Said')).toBeVisible();
  await look('team');
}

export async function payInCapital({ page, account, dialog, field, fill, save }: Owner): Promise<void> {
  await page.goto('/accounting/?tab=journals&action=openNewJournalEntryModal');
  // Both lines have fields with the same labels, so each is searched within its own row. The debit
  // and credit of 10,000,000 must be equal for the entry to balance.
  const [first, second] = [dialog.locator('.rows-row').first(), dialog.locator('.rows-row').nth(1)];
  await field('Description').first().fill('Capital paid in');
  await choose(field('Account', first), account('Bank Account'));
  await fill({ Debit: '10000000' }, first);
  await choose(field('Account', second), account("Owner's Capital"));
  await fill({ Credit: '10000000' }, second);
  await save('Save');
}

/** 100 bags at 15,000 and 40 sheets at 25,000: stock worth 2,500,000. */
export async function importItems({ page, dialog, save, row, look }: Owner): Promise<void> {
  // The headings are Swahili for name, price, cost and quantity, parted by semicolons, and are
  // used in the English run too. Cement thus sells at 20,000 and costs 15,000.
  const items = 'Jina;Bei;Gharama;Idadi\nCement;20000;15000;100\nIron sheet;32000;25000;40';
  await page.goto('/inventory/?tab=products&action=openImportItemsModal');
  await dialog.locator('input[type=file]').setInputFiles(fileOf('bidhaa.csv', items));
  await save('Import');
  await expect(row('Iron sheet')).toBeVisible();
  await look('products');
}
