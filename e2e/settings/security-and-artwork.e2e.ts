import { expect, test } from '#e2e/harness/test.ts';
import { setPassword } from '#server/auth/passwords.ts';
import { artwork } from './artwork.ts';

const SECURITY = '/settings/?tab=security';

test('a refused API key shows the error and no key; a granted one can be revoked', async ({
  page,
  company: _owner,
}) => {
  const agree = () => page.locator('.overlay-question').getByRole('button').last().click();
  await page.route('**/api/tenants/api-keys*', (route) => route.fulfill({ status: 403, json: {} }), { times: 1 });
  await page.goto(SECURITY);
  await page.getByRole('button', { name: 'Generate key' }).click();
  await agree();
  await expect(page.getByText('Failed to generate API key. Please try again.')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await page.getByRole('button', { name: 'Generate key' }).click();
  await agree();
  await expect(page.getByRole('dialog').getByRole('code')).toHaveText(/^[\w-]{40,}$/);
  await page.getByRole('button', { name: 'Done' }).click();
  await agree();
  await page.getByRole('button', { name: 'Revoke' }).click();
  await agree();
  await expect(page.getByText('Session signed out.')).toBeVisible();
});

test('the password changes, a refused switch springs back, and Google is linked', async ({ page, company }) => {
  setPassword(company.context, company.member.userId, 'nywila-ya-zamani');
  await page.goto(SECURITY);
  await page.getByLabel('Current password').fill('wrong');
  await page.getByLabel('New password').fill('nywila-mpya');
  await page.getByLabel('Repeat it').fill('nywila-mpya');
  await page.getByRole('button', { name: 'Change password' }).click();
  await expect(page.getByText('The current password is not correct.')).toBeVisible();
  await page.getByLabel('Current password').fill('nywila-ya-zamani');
  await page.getByRole('button', { name: 'Change password' }).click();
  await expect(page.getByText('Password changed successfully!')).toBeVisible();
  await expect(page.getByRole('alertdialog')).toContainText('Sign out everywhere else?');
  await page.getByRole('alertdialog').getByRole('button').last().click();
  await expect(page.getByText('All other sessions signed out.')).toBeVisible();

  await page.getByRole('switch', { name: 'Two-factor sign-in' }).click();
  await expect(page.getByText('Your account needs a phone number for the codes.')).toBeVisible();
  await expect(page.getByRole('switch', { name: 'Two-factor sign-in' })).not.toBeChecked();
  await page.getByRole('switch', { name: 'Support access' }).click();
  await expect(page.getByText('Support access granted for 30 minutes.')).toBeVisible();

  await page.getByRole('button', { name: 'Connect Google' }).click();
  await page.getByRole('button', { name: 'Allow' }).click();
  await expect(page.getByText(`Linked: ${company.member.email}`)).toBeVisible();
  await expect(page.getByRole('switch', { name: 'Support access' })).toBeChecked();
});

test('the logo, the invoice style and the seal are chosen, and the seal removed', async ({ page, company }) => {
  const stored = () => company.api.get('/api/tenants/settings');
  await page.goto('/settings/?tab=branding');
  await page.locator('input[type=file]').setInputFiles(await artwork(page, 'logo.png'));
  await expect(page.getByRole('img', { name: 'Logo' })).toHaveAttribute('src', /\/api\/media\//);
  await page.getByRole('radio', { name: /^Executive/ }).check();
  await page.getByRole('button', { name: 'Save branding' }).click();
  await expect.poll(stored).toMatchObject({
    settings: {
      logoUrl: expect.stringContaining('/api/media/'),
      templateSettings: { perDoc: { invoice: { template: 'invoice-executive' } } },
    },
  });

  await page.goto('/settings/?tab=seal');
  await page.getByLabel('Or upload a picture of your seal').setInputFiles(await artwork(page, 'seal.png'));
  await expect(page.getByText('In use on every document your business prints.')).toBeVisible();
  await page.getByRole('button', { name: 'Remove' }).click();
  await page.locator('.overlay-question').getByRole('button', { name: 'Remove' }).click();
  await expect(page.getByText('No seal yet')).toBeVisible();
  expect(await stored()).toMatchObject({
    settings: { sealImageUrl: '', sealUrl: '', mfCompanySeal: '', sealSpec: null },
  });
});
