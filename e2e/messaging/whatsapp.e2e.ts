/*
 * Runs WhatsApp campaigns, the inbox and the composer in a browser against a line set up by
 * `connectLine`. The audience check on the page tells who would be left out and why, and the
 * newest entry of the server's outbox tells what was really sent. Incoming messages matter as much
 * as outgoing ones: a contact who never wrote in has no opt-in and gets no campaign.
 */
import type { Page } from '@playwright/test';
import { openTab, popupOf, press, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addGroup, connectLine } from '#server/messaging/testing/audience.ts';

const select = (page: Page, name: string) => topDialog(page).getByRole('combobox', { name });

/**
 * Needs a group named Fundis. It returns the locator of the audience check without waiting for its
 * result, so the caller's `expect` has to do the waiting.
 */
async function checkNewCampaign(page: Page) {
  await press(page, 'New Campaign');
  await page.getByLabel('Campaign name').fill('Ofa');
  await choose(select(page, 'Template'), 'weekly_offer');
  await page.getByLabel('Message {{1}}').fill('{first_name}');
  await page.getByLabel('Message {{2}}').fill('paint');
  await page.getByRole('checkbox', { name: 'Fundis' }).check();
  await choose(select(page, 'End'), '09:00');
  await press(page, 'Save and check');
  return page.locator('.audience-check');
}

test('a campaign reaches only those who wrote in and did not stop, and not twice in a day', async ({
  page,
  company,
  server,
}) => {
  await addGroup(company, 'Fundis', ['0712000001', '0712000002', '0712000003', '0712000004']);
  // The first two may be messaged. The third wrote ` stop`, which counts in spite of the space and
  // the small letters, and the fourth never wrote, so has no opt-in.
  await connectLine(company, { '0712000001': 'Habari', '0712000002': 'Bei?', '0712000003': ' stop' });
  await page.goto('/messaging/?tab=whatsapp');

  await expect(await checkNewCampaign(page)).toContainText(
    /Will receive it\s*2.*\(no opt-in\)\s*1.*Asked to stop\s*1.*250 per day/,
  );
  await press(page, 'Save and send');
  await expect(page.getByRole('row', { name: /Ofa .* 2 2 .*Completed/ })).toHaveCount(1);
  expect(server.outbox().at(-1)?.text).toContain('Hello Mtu, our offer this week is paint');
  // The same campaign is made again at once, and the two who were just messaged now fall under the
  // last 24 hours.
  await expect(await checkNewCampaign(page)).toContainText(/Messaged in the last 24h\s*2/);
});

test('a customer writes in through the sandbox and is answered', async ({ page, company, server }) => {
  await connectLine(company);
  await page.goto('/messaging/?tab=whatsapp');
  const customer = await popupOf(page, () => press(page, 'Sandbox: write in'));
  await customer.getByLabel('Your phone number').fill('0712000009');
  await customer.getByLabel('Your name').fill('Asha');
  await customer.getByLabel('Message').fill('Mna saruji?');
  await press(customer, 'Send');
  await expect(customer.getByText('Delivered')).toBeVisible();

  await page.reload();
  await page.getByRole('button', { name: 'Asha' }).click();
  await page.getByLabel('Type a reply').fill('Ndiyo, karibu');
  // Leaving the inbox and coming back must not lose the reply that was typed but not sent.
  await openTab(page, 'Campaigns');
  await openTab(page, 'Inbox');
  await page.getByRole('button', { name: 'Asha' }).click();
  await expect(page.getByLabel('Type a reply')).toHaveValue('Ndiyo, karibu');
  await page.getByLabel('Type a reply').focus();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('log').getByText('Ndiyo, karibu')).toHaveCount(1);
  await expect(page.getByRole('img', { name: 'Unread' })).toHaveCount(0);
  expect(server.outbox().at(-1)).toMatchObject({ channel: 'whatsapp', to: '255712000009' });
});

test('the composer greets the person who was picked last in the CRM', async ({ page, company, server }) => {
  await addGroup(company, 'Fundis', ['0712000001']);
  await company.api.post('/api/crm/contacts', { fullName: 'Asha Juma', phoneNumber: '0712000002' });
  await connectLine(company);
  await page.goto('/kit/?tab=composers');
  await press(page, 'WhatsApp');
  await page.getByLabel('Find a lead or contact').fill('Mtu');
  await page.getByRole('option', { name: /Mtu/ }).click();
  await press(page, 'Next');
  await choose(select(page, 'Template'), 'Weekly offer');
  await press(page, 'Next');
  // The second template field is still empty, so the composer stays on this step.
  await expect(page.getByText('Fill in every template field')).toBeVisible();
  await page.getByLabel('Fill this in').last().fill('paint');
  await press(page, 'Back');
  await page.getByLabel('Find a lead or contact').fill('Asha');
  await page.getByRole('option', { name: /Asha/ }).click();
  await press(page, 'Next');
  // Picking another person renews the name but keeps `paint`, as the text in the outbox shows at
  // the end.
  await expect(page.getByLabel('Fill this in').first()).toHaveValue('Asha');
  await press(page, 'Back');
  await page.getByLabel('Phone number').fill('0712000009');
  await press(page, 'Next');
  // A number typed by hand has no name to it, so the field is emptied; keeping it would greet a
  // stranger as Asha.
  await expect(page.getByLabel('Fill this in').first()).toHaveValue('');
  await press(page, 'Back');
  await page.getByLabel('Find a lead or contact').fill('Asha');
  await page.getByRole('option', { name: /Asha/ }).click();
  await press(page, 'Next');
  // The first press leads to the template fields, and this one gets past them because both are
  // filled by now.
  await press(page, 'Next');
  await press(page, 'Send');
  await expect(toastOf(page)).toContainText('WhatsApp message sent');
  expect(server.outbox().at(-1)?.text).toContain('Hello Asha, our offer this week is paint');
});
