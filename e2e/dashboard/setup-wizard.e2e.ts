/*
 * Walks the set-up wizard in three ways: from end to end, with settings that cannot be read, and
 * with steps skipped and returned to. The steps have a fixed order that the tests count on, and
 * what is saved is checked through the settings API and not only on the page. The progress shown
 * on the Quick Setup button moves in sixths, one for each step.
 */
import { press } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { artwork } from '../settings/artwork.ts';

test('a new company is walked through its set-up, and the percentage survives a reload', async ({
  page,
  company,
  signInAs,
}) => {
  // The key carries the tenant's id, so the entry concerns this company alone, and it has to be in
  // place before the page loads.
  await signInAs(company, { [`vexla-onboarding-done:${company.tenantId}`]: '' });
  await page.goto('/dashboard/');
  const wizard = page.getByRole('dialog', { name: 'Quick Setup' });
  const saveAndNext = () => wizard.getByRole('button', { name: 'Save & Next' }).click();

  await wizard.locator('input[type=file]').setInputFiles(await artwork(page, 'logo.png'));
  await wizard.getByRole('button', { name: '#008040' }).click();
  await saveAndNext();
  await wizard.getByLabel('TIN (Tax ID)').fill('100-234-567');
  await saveAndNext();
  await wizard.getByLabel('Business Address').fill('Plot 4, Mwanza');
  await saveAndNext();
  await wizard.getByLabel('Payment Instructions').fill('Bank: CRDB');
  await saveAndNext();
  await wizard.getByRole('radio', { name: /Classic/ }).check();
  await saveAndNext();
  // The sixth step is skipped, not saved. Five of six rounds to the 83% that is read after the
  // reload.
  await wizard.getByRole('button', { name: 'Skip & finish' }).click();
  await expect(wizard).toBeHidden();

  // The wizard can be gone before the last write has landed, so the settings are polled. Payment
  // instructions typed as plain text are stored as HTML, in a div.
  await expect
    .poll(() => company.api.get('/api/tenants/settings'))
    .toMatchObject({
      settings: {
        brandColor: '#008040',
        tin: '100-234-567',
        address: 'Plot 4, Mwanza',
        paymentDetails: '<div>Bank: CRDB</div>',
        templateSettings: { perDoc: { invoice: { template: 'invoice-classic' } } },
        onboardingWizardDismissedAt: expect.any(String),
      },
    });
  await page.reload();
  await page.getByRole('button', { name: 'Apps', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Quick Setup' })).toContainText('83%');
});

test('the wizard offers no step until the settings have been read', async ({ page, company }) => {
  await page.goto('/settings/?tab=appearance');
  const pill = page.getByRole('button', { name: 'Quick Setup' });
  await expect(pill).toContainText('17%');
  // The button has its 17% by now. Failing the settings from here on shows that opening the wizard
  // reads them again.
  await page.route('**/api/tenants/settings*', (route) => route.fulfill({ status: 500, json: {} }));
  await pill.click();
  const wizard = page.getByRole('dialog', { name: 'Quick Setup' });
  await expect(wizard.getByText('Could not load the settings.')).toBeVisible();

  await page.unroute('**/api/tenants/settings*');
  await wizard.getByRole('button', { name: 'Retry' }).click();
  await wizard.getByRole('button', { name: 'Skip this step' }).click();
  await expect(wizard.getByLabel('Company Name')).toHaveValue(company.company.displayName);
});

test('what was typed in a skipped step is kept until it is saved, and asked about before it is lost', async ({
  page,
  company,
}) => {
  await page.goto('/settings/?tab=appearance');
  await page.getByRole('button', { name: 'Quick Setup' }).click();
  const wizard = page.getByRole('dialog', { name: 'Quick Setup' });
  // Three skips lead to the fourth step, the payment instructions.
  for (let step = 1; step < 4; step += 1) await press(wizard, 'Skip this step');
  const instructions = wizard.getByLabel('Payment Instructions');
  await instructions.fill('Bank: CRDB');
  await press(wizard, 'Skip this step');
  // The unsaved text is one step back and out of sight, and closing must ask about it all the
  // same.
  await page.keyboard.press('Escape');
  await press(page, 'Keep editing');
  await press(wizard, 'Back');
  await press(wizard, 'Back');
  await wizard.getByLabel('Business Address').fill('Plot 4, Mwanza');
  // Saving the address must neither wipe the instructions that wait in the next step nor replace
  // them with what is stored.
  await press(wizard, 'Save & Next');
  await expect(instructions).toHaveValue('Bank: CRDB');
  await press(wizard, 'Save & Next');
  await expect(wizard.getByRole('radio', { name: /Classic/ })).toBeVisible();
  expect(await company.api.get('/api/tenants/settings')).toMatchObject({
    settings: { paymentDetails: '<div>Bank: CRDB</div>', address: 'Plot 4, Mwanza' },
  });
});
