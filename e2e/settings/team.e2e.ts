import type { Page } from '@playwright/test';
import { rowOf } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { artwork } from './artwork.ts';

const TEAM = '/settings/?tab=team';

async function edit(page: Page, name: string) {
  await rowOf(page, name).getByRole('button', { name: 'Edit' }).click();
  return page.getByRole('dialog', { name: 'Edit team member' });
}

test('a member is added with a long enough password and whole bundles', async ({ page, company: _owner }) => {
  await page.goto(TEAM);
  await page.getByRole('button', { name: 'Add member' }).click();
  const dialog = page.getByRole('dialog');
  await expect(dialog.getByRole('checkbox', { name: 'POS' })).toBeChecked();
  await dialog.getByLabel('Full name').fill('Asha Said');
  await dialog.getByLabel('Email').fill('asha@example.test');
  await dialog.getByLabel('Password').fill('1234567');
  await dialog.getByRole('button', { name: 'Create User' }).click();
  await expect(dialog.getByText('Password must be at least 8 characters.')).toBeVisible();

  await dialog.getByLabel('Password').fill('12345678');
  await dialog.getByRole('checkbox', { name: /^CRM/ }).check();
  await expect(dialog.getByRole('checkbox', { name: /^Bulk SMS/ })).toBeChecked();
  await choose(dialog.getByLabel('Opens after sign-in'), 'CRM');
  await dialog.getByRole('button', { name: 'Create User' }).click();
  await expect(page.getByText('Team member Asha Said created successfully.')).toBeVisible();
  await expect(rowOf(page, 'Asha Said')).toContainText(/Cashier★ CRM.*Bulk SMS/);
});

test('the only administrator cannot be made a cashier, and nothing is sent', async ({ page, company }) => {
  const writes: string[] = [];
  page.on('request', (request) => request.url().includes('/team/members/') && writes.push(request.method()));
  await page.goto(TEAM);
  const dialog = await edit(page, company.member.fullName);
  await choose(dialog.getByLabel('Role'), 'Cashier');
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(dialog.getByText('Amina Hassan created the company and is the only administrator')).toBeVisible();
  expect(writes).toEqual([]);
});

test('specific branches with none ticked is refused when editing', async ({ page, company }) => {
  await company.api.post('/api/tenants/branches', { name: 'Mwanza' });
  company.addMember({ roles: ['cashier'] });
  await page.goto(TEAM);
  // For a new cashier one has to be chosen, and for an accountant not.
  await page.getByRole('button', { name: 'Add member' }).click();
  await expect(page.getByRole('radio', { name: 'Specific branches' })).toBeChecked();
  await choose(page.getByRole('dialog').getByLabel('Role'), 'Accountant');
  await expect(page.getByRole('radio', { name: 'All branches' })).toBeChecked();

  await page.goto(TEAM);
  const dialog = await edit(page, 'Juma Mrisho');
  await dialog.getByRole('radio', { name: 'Specific branches' }).check();
  const aboutHr = dialog.getByText('HR shows all staff and their pay, whatever the branch.');
  await expect(aboutHr).toBeHidden();
  await dialog.getByRole('checkbox', { name: /^HR/ }).check();
  await expect(aboutHr).toBeVisible();
  await dialog.getByRole('checkbox', { name: /^HR/ }).uncheck();
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(dialog.getByText('Tick at least one branch, or choose "All branches".')).toBeVisible();

  await dialog.getByRole('checkbox', { name: 'Mwanza' }).check();
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(rowOf(page, 'Juma Mrisho')).toContainText('★ Mwanza');

  // An administrator's role picked by mistake opens every branch only for as long as it is chosen.
  await edit(page, 'Juma Mrisho');
  await choose(dialog.getByLabel('Role'), 'Company Admin');
  await expect(dialog.getByRole('radio', { name: 'All branches' })).toBeChecked();
  await choose(dialog.getByLabel('Role'), 'Sales Operations');
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(rowOf(page, 'Juma Mrisho')).toContainText(/Sales Operations.*★ Mwanza/);
});

test("an app's specialty roles are offered while it is ticked", async ({ page, company }) => {
  const fleet = {
    moduleKey: 'tarvolt360',
    enabled: true,
    displayName: 'Fleet',
    teamRoles: { path: '/fleet/roles', slot: 'specialty' },
  };
  const modes = [{ id: 'haulage', labelEn: 'Haulage', roles: [{ key: 'driver', label: 'Driver' }] }];
  await page.route('**/api/tenants/modules*', (route) => route.fulfill({ json: { modules: [fleet] } }));
  await page.route('**/api/fleet/roles', (route) => route.fulfill({ json: { active: true, modes } }));
  company.addMember({ roles: ['cashier'], moduleAccess: ['pos'] });
  await page.goto(TEAM);
  const dialog = await edit(page, 'Juma Mrisho');
  await dialog.getByRole('checkbox', { name: 'Fleet' }).check();
  await dialog.getByRole('checkbox', { name: 'Driver' }).check();
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(rowOf(page, 'Juma Mrisho')).toContainText('CashierDriverFleetPos');
});

test('a signature is saved beside the others, and never onto a failed read', async ({ page, company }) => {
  const colleague = { userId: 'user-other', signatureUrl: '/api/media/other.png', approvalLimit: 5 };
  await page.goto(TEAM);
  const dialog = await edit(page, company.member.fullName);
  await expect(dialog.getByText('This role signs documents but has no signature on file.')).toBeVisible();
  await company.api.patch('/api/tenants/settings', { mfStaffProfiles: [colleague] });
  const upload = async () => dialog.getByLabel('Upload a signature').setInputFiles(await artwork(page, 'amina.png'));

  await page.route('**/api/tenants/settings*', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await upload();
  await expect(page.getByText('Signature uploaded but could not be saved. Try again.')).toBeVisible();
  await upload();
  await expect(dialog.getByText('✓ Signature on file')).toBeVisible();
  expect(await company.api.get('/api/tenants/settings')).toMatchObject({
    settings: { mfStaffProfiles: [colleague, { userId: company.member.userId }] },
  });
});

test('an invited person joins from the link, once', async ({ page, company }) => {
  await page.goto(TEAM);
  await page.getByRole('button', { name: 'Invite' }).click();
  await page.getByLabel('Full name').fill('Upendo Shayo');
  await page.getByLabel('Email').fill('upendo@example.test');
  await choose(page.getByRole('dialog').getByLabel('Role'), 'CPA / Accountant');
  await page.getByRole('button', { name: 'Create invitation' }).click();
  const link = await page.getByLabel('Invitation link').inputValue();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(rowOf(page, 'Upendo Shayo')).toContainText('CPA / Accountant');

  await page.goto(link);
  await expect(page.getByRole('heading', { name: `Join ${company.company.displayName}` })).toBeVisible();
  await page.getByLabel('Choose a password').fill('karibu-sana');
  await page.getByRole('button', { name: 'Accept invitation' }).click();
  await page.waitForURL(/dashboard|accounting/);
  await page.goto(link);
  await expect(page.getByText('This invitation was withdrawn or has already been used.')).toBeVisible();
});

test("a member's sign-in addresses and password are managed, and the member removed", async ({ page, company }) => {
  const cashier = company.addMember({ roles: ['cashier'] });
  const pick = async (action: string) => {
    await rowOf(page, 'Juma Mrisho').getByRole('button').last().click();
    await page.getByRole('menuitem', { name: action }).click();
  };
  await page.goto(TEAM);
  await pick('Sign-in emails');
  await page.getByLabel('Work email').fill('juma@amani.test');
  await page.getByRole('button', { name: 'Add email' }).click();
  await expect(page.getByText('Awaiting confirmation')).toBeVisible();
  await page.getByRole('button', { name: 'Close', exact: true }).click();

  await pick('Reset password');
  await page.getByRole('button', { name: 'Generate' }).click();
  await page.getByRole('button', { name: 'Reset password' }).click();
  await expect(page.getByText('Password updated.')).toBeVisible();
  await expect(cashier.api.get('/api/auth/session')).rejects.toMatchObject({ status: 401 });

  await pick('Remove');
  await page.getByRole('button', { name: 'Remove', exact: true }).click();
  await expect(page.getByText('Member removed.')).toBeVisible();
  await expect(rowOf(page, 'Juma Mrisho')).toHaveCount(0);
});
