/*
 * Drives the email tab of the messaging page in a browser and compares what the user sees with
 * what lands in the server's outbox. Where mails are counted, the outbox length is noted first and
 * only what came after it is looked at. Failures are staged by intercepting requests: a route that
 * fulfils by itself keeps the request from the server, while one that fetches and then aborts lets
 * the server act and hides its reply. Later tests cover sequences, contact groups and the step
 * from picked contacts to a mail.
 */
import { agree, press, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addGroup } from '#server/messaging/testing/audience.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { paste } from './paste.ts';

const LEADS = [
  { fullName: 'Asha Juma', emailAddress: 'asha@kilimo.test' },
  { fullName: 'Baraka Moshi', emailAddress: 'baraka@ujenzi.test' },
];

test('pasted addresses are checked, and each gets a mail of its own', async ({ page, company, server }) => {
  await company.api.post('/api/crm/leads/import', { leads: LEADS });
  const before = server.outbox().length;
  await page.goto('/messaging/?tab=email');
  const to = page.locator('#emailRecipientInput');
  await to.fill('asha@kilimo.test');
  // The paste brings two addresses at once, one of them written as `Name <address>`. The outbox
  // check at the end expects the bare address, so the name has to be split off.
  await paste(to, 'Baraka <baraka@ujenzi.test>; nobody@gone.invalid');
  await press(page, 'Remove undeliverable');
  await expect(toastOf(page)).toContainText('Removed 1 address(es) that cannot receive email');
  await page.getByLabel('Subject').fill('Bei mpya');
  const message = page.getByRole('textbox', { name: 'Message' });
  await message.fill('Karibu');
  // End and Enter open a second line, and Shift+Home then selects that line alone, so the link
  // covers `Bei` and not `Karibu`.
  await message.press('End');
  await page.keyboard.press('Enter');
  await page.keyboard.type('Bei');
  await page.keyboard.press('Shift+Home');
  await press(page, 'Link');
  await page.locator('.overlay-question').getByRole('textbox').fill('https://kilimo.test');
  await page.keyboard.press('Enter');
  // Reloading drops the editor's own state, so the link must come back from the draft with both
  // its address and its text.
  await page.reload();
  await expect(message.locator('a[href="https://kilimo.test"]')).toHaveText('Bei');
  await press(page, 'Send email');
  // The list holds one row for each recipient, so two addresses under one subject make two rows.
  await expect(rowOf(page, 'Bei mpya')).toHaveCount(2);
  // A sent mail must also leave the draft; otherwise this reload would bring the old subject back.
  await page.reload();
  await expect(page.getByLabel('Subject')).toHaveValue('');
  expect(
    server
      .outbox()
      .slice(before)
      .map((mail) => mail.to),
  ).toEqual(['asha@kilimo.test', 'baraka@ujenzi.test']);

  // A check that fails says nothing about the address, so it stays in the list, marked as not
  // checked.
  await page.route('**/validate-addresses', (route) => route.fulfill({ status: 500, json: {} }));
  await paste(to, 'new@duka.test');
  await expect(page.getByTitle('Not checked')).toContainText('new@duka.test');
});

test('a mail that is tried again does not send its text copies again', async ({ page, company, server }) => {
  // The text copy needs a phone number, which the shared lead does not have.
  await company.api.post('/api/crm/leads/import', { leads: [{ ...LEADS[0], phoneNumber: '0712000001' }] });
  const before = server.outbox().length;
  // Just one request to send the mail fails. The text copies go out before it, so the mail has to
  // be tried again when its copies are already sent.
  await page.route('**/send-marketing', (route) => route.fulfill({ status: 503, json: {} }), { times: 1 });
  await page.goto('/messaging/?tab=email');
  await page.getByRole('checkbox', { name: 'Leads: new' }).check();
  await press(page, 'Add to recipients');
  await page.getByLabel('Subject').fill('Bei mpya');
  // A plain text message holds 160 characters, so 161 take two parts and two credits for the one
  // recipient.
  await page.getByRole('textbox', { name: 'Message' }).fill('a'.repeat(161));
  await page.getByLabel('Also send as SMS').check();
  await expect(page.getByText('SMS credits needed: 2.')).toBeVisible();
  // One credit is too few for the two parts. The balance is later raised to exactly two, which
  // pays for a single round of copies.
  smsAccount.merge(company.context, { balance: 1 });
  await press(page, 'Send email');
  await expect(page.getByText('There are not enough SMS credits.')).toBeVisible();
  smsAccount.merge(company.context, { balance: 2 });
  await page.reload();
  await expect(page.getByText('SMS credits needed: 2.')).toBeVisible();
  await press(page, 'Send email');
  await expect(page.getByText('text copies: 1 sent')).toBeVisible();
  await press(page, 'Send email');
  await expect(toastOf(page)).toContainText('Sent 1 email');
  const sent = server.outbox().slice(before);
  // One entry for each channel: the last press sent the mail and no second text.
  expect(sent.map(({ channel }) => channel)).toEqual(['sms', 'email']);
});

test('a mail that was corrected too late stays for whoever was added to it', async ({
  page,
  company: _company,
  server,
}) => {
  const before = server.outbox().length;
  // The server receives the first mail and sends it, but the page sees a broken connection and
  // cannot know that.
  await page.route('**/send-marketing', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await page.goto('/messaging/?tab=email');
  await page.locator('#emailRecipientInput').fill('asha@kilimo.test');
  await page.getByLabel('Subject').fill('Bei mpya');
  const message = page.getByRole('textbox', { name: 'Message' });
  await message.fill('Bei ni 5,000');
  await press(page, 'Send email');
  await expect(page.getByRole('alert')).toContainText('Network error');
  await page.locator('#emailRecipientInput').fill('neema@kilimo.test');
  await message.fill('Bei ni 15,000');
  await press(page, 'Send email');
  await expect(page.getByRole('alert')).toContainText('without the changes');
  await press(page, 'Send email');
  await expect(toastOf(page)).toContainText('Sent 1 email');
  const sent = server.outbox().slice(before);
  expect(sent.map(({ to, text }) => `${to} ${text.trim()}`)).toEqual([
    'asha@kilimo.test Bei ni 5,000',
    'neema@kilimo.test Bei ni 15,000',
  ]);
});

test('an address added while a mail is on its way stays for the next one', async ({ page, company: _company }) => {
  // The request is held until `resolve` is called, so the second address is certain to be entered
  // while the first mail is still under way.
  const held = Promise.withResolvers<void>();
  await page.route('**/send-marketing', (route) => held.promise.then(() => route.continue()));
  await page.goto('/messaging/?tab=email');
  const to = page.locator('#emailRecipientInput');
  await to.fill('asha@kilimo.test');
  await page.getByLabel('Subject').fill('Bei mpya');
  await page.getByRole('textbox', { name: 'Message' }).fill('Karibu');
  await press(page, 'Send email');
  await to.fill('baraka@ujenzi.test');
  await to.press('Enter');
  held.resolve();
  await expect(toastOf(page)).toContainText('Sent 1 email');
  // Only the address that was mailed leaves the list; the subject is cleared all the same.
  await expect(page.locator('#emailRecipients')).toHaveText('baraka@ujenzi.test');
  await expect(page.getByLabel('Subject')).toHaveValue('');
});

test('a sequence sends each due step to each lead once, also after an edit', async ({ page, company }) => {
  await company.api.post('/api/crm/leads/import', { leads: LEADS });
  await page.goto('/messaging/?tab=automations&action=openEmailAutomation');
  await topDialog(page).getByLabel('Name').fill('Karibu');
  await press(page, 'Add step');
  for (const step of [0, 1]) {
    await page.getByLabel('Subject').nth(step).fill(`Barua ${step}`);
    await page.getByRole('textbox', { name: 'Message' }).nth(step).fill('Habari {first_name}');
  }
  await press(page, 'Save');
  await expect(page.getByText('2 steps · lead · Barua 0')).toBeVisible();
  await press(page, 'Send what is due');
  // Two leads times one due step make two emails; the second step is not due yet.
  await expect(toastOf(page)).toContainText('Sent 2 emails');
  // Saving the sequence again must not forget who already had the first step, or these two mails
  // would go out twice.
  await press(page, 'Edit');
  await press(page, 'Save');
  await press(page, 'Send what is due');
  await expect(toastOf(page)).toContainText('Nothing is due');
});

test('ticked groups count a shared number once, and their contacts can go to the trash', async ({ page, company }) => {
  await addGroup(company, 'Fundis', ['0712000001', '0712000002']);
  await addGroup(company, 'Builders', ['0712000002', '0712000003']);
  await page.goto('/messaging/?tab=contacts');
  await page.getByLabel('Select Fundis').check();
  await page.getByLabel('Select Builders').check();
  // Four entries, but `0712000002` is in both groups, which leaves three numbers. Trashing
  // `0712000001`, held by Fundis alone, then brings the count to two.
  await expect(page.locator('#cgPickBar')).toContainText('2 groups selected · 3 unique phone numbers');
  await press(page, 'View Fundis');
  await press(rowOf(page, '0712000001'), 'Move to Trash');
  await agree(page);
  await expect(rowOf(page, '0712000001')).toHaveCount(0);
  await expect(page.locator('#cgPickBar')).toContainText('2 unique phone numbers');
});

test('"Send email" asks about the mail in hand only once something was written', async ({ page, company }) => {
  const { api } = company;
  for (const [groupName, emailAddress] of [
    ['Fundis', 'asha@kilimo.test'],
    ['Builders', 'baraka@ujenzi.test'],
  ]) {
    const { groupId } = await api.post<{ groupId: string }>('/api/crm/contact-groups', { groupName });
    await api.post('/api/crm/contacts/import', { groupId, contacts: [{ fullName: groupName, emailAddress }] });
  }
  // The full page load in each call means that anything left from an earlier call was kept outside
  // the page's memory.
  async function writeTo(group: string) {
    await page.goto('/messaging/?tab=contacts');
    await page.getByLabel(`Select ${group}`).check();
    await press(page, 'Send email');
  }
  await writeTo('Fundis');
  await expect(page.getByText('asha@kilimo.test')).toBeVisible();
  // So far there are recipients but no text, so the second group replaces the first without a
  // question.
  await writeTo('Builders');
  await expect(page.getByText('baraka@ujenzi.test')).toBeVisible();
  await expect(page.getByText('asha@kilimo.test')).toHaveCount(0);
  // A subject alone counts as something written, and the next change of group has to ask.
  await page.getByLabel('Subject').fill('Bei mpya');
  await writeTo('Fundis');
  await expect(topDialog(page)).toContainText('Your email to Builders is not sent yet.');
});
