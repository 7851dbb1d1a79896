/*
 * Connects outside services from the settings page and checks that each card shows what the server
 * has really accepted. Each test fills in a card or its dialog, saves, and reads the card again.
 * Refused requests are used to part what was typed from what was stored: refuseRequests sets up a
 * refusal and returns a function that lifts it, so a test can go on to the successful case.
 */
import type { Locator } from '@playwright/test';
import { agree, toastOf } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { card, refuseRequests } from './settings-page.ts';

/**
 * The name must match exactly. Playwright otherwise accepts part of a name in any case, so
 * "Connect" would also find "Disconnect", and "Save" would find "Save Configuration".
 */
const button = (within: Locator, name: string) => within.getByRole('button', { name, exact: true });

test('a verified gateway can be switched on, and its secret stays out of the browser', async ({ page, company }) => {
  await page.goto('/settings/?tab=online-payments');
  const row = page.getByRole('listitem').filter({ hasText: 'PesaPal' });
  // The switch stays locked until the keys have been verified, which is the state the rest of the
  // test works towards.
  await expect(row.getByRole('switch')).toBeDisabled();
  await button(row, 'Configure').click();
  const dialog = page.getByRole('dialog');
  const environment = dialog.getByLabel('Environment');
  // The keys are typed again for the second attempt, because the dialog is closed and opened in
  // between.
  const typeKeys = async () => {
    await dialog.getByLabel('Consumer Key').fill('key');
    await dialog.getByLabel('Consumer Secret').fill('siri-kubwa');
  };
  await typeKeys();
  await choose(environment, 'Production');
  await button(dialog, 'Save Configuration').click();
  // Saving and verifying are separate steps: these keys are stored although the check in
  // Production fails.
  await expect(dialog).toContainText('Saved but verification failed: ');

  // New keys stay in the environment that the gateway is in.
  await button(dialog, 'Cancel').click();
  await agree(page);
  await button(row, 'Configure').click();
  await expect(environment).toHaveText(/Production/);
  await typeKeys();
  // With the same keys, Sandbox passes the check, so the environment is what makes the difference
  // between the two attempts.
  await choose(environment, 'Sandbox');
  await button(dialog, 'Save Configuration').click();

  await expect(row).toContainText('✓ Connected');
  await row.getByRole('switch').click();
  await expect(toastOf(page)).toHaveText('Setting saved.');
  // Both places where the secret could reach the browser are searched: its local storage and the
  // settings that the API hands out.
  const kept = [
    await page.evaluate(() => JSON.stringify(localStorage)),
    await company.api.get('/api/tenants/settings'),
  ];
  expect(JSON.stringify(kept)).not.toContain('siri-kubwa');
});

test('an SMS gateway is saved and tested, and a refused removal leaves it connected', async ({
  page,
  company: _company,
}) => {
  await page.goto('/settings/#integrations');
  const sms = card(page, 'SMS');
  await button(sms, 'Connect').click();
  await sms.getByLabel('Sender name').fill('AMANI');
  await sms.getByLabel('Username').fill('amani');
  await sms.getByLabel('Password').fill('siri');

  const email = card(page, 'Email');
  await button(email, 'Connect').click();
  // The email form is left half filled on purpose. Saving the SMS card makes the page read the
  // settings again, and that must not wipe what was typed next door.
  await email.getByLabel('Email address').fill('info@amani.test');
  const recover = await refuseRequests(page, 'GET', /notification-settings\?/);
  await button(sms, 'Save').click();
  // The save succeeded, but reading the settings afterwards was refused. The card has to report
  // both, or the user would think the save had failed.
  await expect(sms).toContainText('✓ Saved. Provider: NextSMS · Sender: AMANI (am****)');
  await expect(sms).toContainText('The server is busy.');
  await expect(email.getByLabel('Email address')).toHaveValue('info@amani.test');
  // The refusal is lifted before the reload, which needs these same settings to draw the cards.
  await recover();
  await page.reload();

  await button(sms, 'Send test SMS').click();
  await page.locator('.overlay-question input').fill('0712 345 678');
  await agree(page);
  await expect(sms).toContainText('✓ Submitted to Local outbox');

  await refuseRequests(page, 'DELETE', /notification-settings\/sms/);
  await button(sms, 'Remove').click();
  await agree(page);
  await expect(toastOf(page)).toHaveText('Could not remove: The server is busy.');
  // The card is unchanged after the refused removal, so it follows the server and not the click.
  await expect(sms).toContainText('✓ NextSMS · AMANI');
});

test("a business mailbox finds its servers, and the company's domain is authenticated", async ({ page, company }) => {
  // The company's own address is set first, as the mail form starts from it. Its domain,
  // amani.test, then gives the suggested server mail.amani.test.
  await company.api.patch('/api/tenants/settings', { email: 'info@amani.test' });
  await page.goto('/settings/#integrations');
  const email = card(page, 'Email');
  await button(email, 'Connect').click();
  await choose(email.getByLabel('Provider'), 'Business email');
  await expect(email.getByLabel('Outgoing server')).toHaveValue('mail.amani.test');
  await email.getByLabel('Password').fill('siri');
  await button(email, 'Save').click();
  await expect(email).toContainText('✓ info@amani.test');

  const domain = card(page, 'Sending domain');
  await button(domain, 'Configure').click();
  // The reports are to go to a mailbox at the company's domain, so the value must end in that
  // domain.
  await expect(page.locator('#dmarc-value')).toHaveValue(/dmarc-reports@amani\.test$/);
  await button(page.getByRole('dialog'), 'Validate').click();
  await expect(toastOf(page)).toHaveText('Domain authenticated.');
  // The dialog is closed first, so that the last check reads the card behind it.
  await page.keyboard.press('Escape');
  await expect(domain).toContainText('Authenticated');
});

test('an own AI key counts as saved only once the server has it', async ({ page, company }) => {
  await page.goto('/settings/#integrations');
  const provider = card(page, 'AI provider');
  // Only the request that stores the key is refused, so the card can still learn from the server
  // that nothing is configured.
  const recover = await refuseRequests(page, 'PUT', /api-key/);
  await button(provider, 'Use my own API key').click();
  await provider.getByLabel('API key').fill('sk-test');
  await button(provider, 'Save').click();
  await expect(provider).toContainText('The server is busy.');
  await expect(provider).toContainText('Not configured');

  await recover();
  // The key is still in its box after the refusal, so saving again needs no retyping.
  await button(provider, 'Save').click();
  await expect(provider).toContainText('✓ BYOK (OpenAI)');
  // The comparison is exact, so the reply may hold the mode and the provider and nothing more,
  // above all not the key.
  expect(await company.api.get('/api/ai-provider-auth/connection')).toEqual({
    credentialMode: 'byok',
    provider: 'openai',
  });
});

test('a WhatsApp number is connected, its templates checked, and it is disconnected', async ({
  page,
  company: _company,
}) => {
  await page.goto('/settings/#integrations');
  const whatsApp = card(page, 'WhatsApp Business');
  const dialog = page.getByRole('dialog');
  await button(whatsApp, 'Configure').click();
  await dialog.getByLabel('Access Token').fill('token');
  await dialog.getByLabel('WABA ID').fill('1001');
  await dialog.getByLabel('Phone Number ID').fill('2002');
  await button(dialog, 'Connect').click();
  await button(dialog, 'Check Status').click();
  // The count is waited for, so the templates may turn up one after another, but all 24 must end
  // as approved.
  await expect(dialog.getByText('✅ Approved')).toHaveCount(24);
  await page.keyboard.press('Escape');

  await button(whatsApp, 'Disconnect').click();
  await agree(page);
  await expect(whatsApp).toContainText('Not configured');
});
