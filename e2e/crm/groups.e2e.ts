/*
 * Plays contact groups through the browser: building one from rules, writing to several at once,
 * keeping an unsent text, and filling them from Google labels. Contacts come in through the HTTP
 * API, or through a Google sync in the last test, and the pages are then worked as a user would.
 * The counts expected follow from that data and from the steps before, so steps cannot be
 * reordered or dropped on their own. Locators are looked up anew at each use, which is why one can
 * be kept across dialogs and page loads.
 */
import type { ContactGroup } from '#contract/crm/contact.ts';
import { agree, fromMenu, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';

/**
 * The number ends the name, the phone number and the address, so the same number gives the same
 * person in two imports. It must be a single digit: 3 gives 0712000103, ten digits, while 10 would
 * give eleven.
 */
const person = (number: number, companyName?: string) => ({
  fullName: `Mtu ${number}`,
  phoneNumber: `071200010${number}`,
  emailAddress: `mtu${number}@example.test`,
  companyName,
});

test('a smart group follows its rules, remembers a removal, and is exported', async ({ page, company }) => {
  // Numbers 0 to 3 get the company, so the rule "Ltd" finds 4 of 10, the 40% that the builder
  // previews before the group exists.
  const contacts = Array.from({ length: 10 }, (_, number) => person(number, number < 4 ? 'Kilimo Ltd' : undefined));
  await company.api.post('/api/crm/contacts/import', { contacts });
  await page.goto('/crm/?tab=groups&action=openSmartGroupBuilder');
  await page.getByLabel('Company contains').fill('Ltd');
  await expect(topDialog(page)).toContainText('4 of 10 contacts match (40%)');
  await page.getByLabel('Group name').fill('Firms');
  await press(topDialog(page), 'Create group');
  await press(rowOf(page, 'Firms'), 'Open');
  await rowAction(rowOf(page, 'Mtu 0'), 'Remove from group');
  await agree(page);
  await expect(page.getByText('3 contacts', { exact: true })).toBeVisible();
  expect((await downloadedBy(page, () => press(page, 'Export to Excel'))).name).toMatch(
    /^Vexla_CRM_Firms_[\d-]+\.xlsx$/,
  );

  // Mpya matches the rule and joins without a rebuild, so 3 becomes 4. Mtu 0 matches too but stays
  // out until the rebuild forgets the removal by hand, which makes the fifth member and the "1
  // added".
  await company.api.post('/api/crm/contacts/import', { contacts: [{ fullName: 'Mpya', companyName: 'Mpya Ltd' }] });
  await page.goto('/crm/?tab=groups');
  await expect(rowOf(page, 'Firms')).toContainText('4');
  await rowAction(rowOf(page, 'Firms'), 'Edit rules');
  await page.getByLabel('Forget past manual removals').check();
  await press(page, 'Rebuild group');
  await expect(toastOf(page)).toHaveText('Rebuilt "Firms": 5 members (1 added, 0 removed), 1 past removal forgotten');

  // Cancel must leave the group alone, which the visibility check at the start of the second pass
  // proves. "Keep contacts" then deletes it.
  for (const answer of ['Cancel', 'Keep contacts']) {
    await expect(rowOf(page, 'Firms')).toBeVisible();
    await rowAction(rowOf(page, 'Firms'), 'Delete');
    await agree(page);
    await press(topDialog(page), answer);
  }
  await expect(toastOf(page)).toHaveText('Deleted "Firms"');
});

test('two groups that share a person get four texts and four mails', async ({ page, company, server }) => {
  // Mtu 3 is in both groups, so there are five memberships but four people.
  for (const [groupName, numbers] of Object.entries({ Fundis: [1, 2, 3], Builders: [3, 4] })) {
    const { groupId } = await company.api.post<ContactGroup>('/api/crm/contact-groups', { groupName });
    await company.api.post('/api/crm/contacts/import', { groupId, contacts: numbers.map((number) => person(number)) });
  }
  await page.goto('/crm/?tab=groups');
  await page.getByRole('checkbox', { name: 'Select all' }).check();
  const bar = page.getByRole('group', { name: 'Selected rows' });
  // The bar adds up the group sizes, 3 and 2, and can therefore only say "up to"; the sending
  // counts Mtu 3 once.
  await expect(bar).toContainText('2 groups selected · up to 5 contacts');
  await rowAction(bar, 'Send SMS');
  await expect(topDialog(page).getByRole('checkbox', { name: 'Fundis' })).toBeChecked();
  await page.getByLabel('Campaign name').fill('Ofa');
  await page.getByRole('textbox', { name: 'Message' }).fill('Karibu');
  await press(page, 'Send Now');
  await expect(page.getByText('Send 4 SMS now?')).toBeVisible();
  await agree(page);
  await expect(page.locator('#crmHeaderSmsBalanceCard')).toContainText('96 SMS');

  await rowAction(bar, 'Send email');
  await expect(topDialog(page)).toContainText('4 people in Fundis, Builders will each receive their own email.');
  await page.getByLabel('Subject').fill('Ofa ya makundi');
  await page.getByRole('textbox', { name: 'Message' }).fill('Karibu');
  await page.getByRole('button', { name: 'Remove Builders' }).click();

  // The page is left with the mail unsent and Builders taken out. On return both groups are ticked
  // again, yet the dialog takes up the draft with Fundis alone, so 3 people. The subject is not
  // typed again either, and the outbox must still show it on all four mails.
  await page.goto('/crm/?tab=groups');
  await page.getByRole('checkbox', { name: 'Select all' }).check();
  await rowAction(bar, 'Send email');
  await expect(topDialog(page)).toContainText('3 people in Fundis will each receive their own email.');
  await choose(page.getByRole('combobox', { name: 'Groups' }), 'Builders');
  await expect(topDialog(page)).toContainText('4 people in Fundis, Builders');
  await press(topDialog(page), 'Send email');
  await expect(toastOf(page)).toHaveText('Sent 4 emails');
  expect(server.outbox().filter(({ subject }) => subject === 'Ofa ya makundi')).toHaveLength(4);

  await page.goto('/crm/?tab=activities');
  await rowOf(page, 'SMS Campaign: Ofa — 4 sent, 0 skipped, 0 failed').getByRole('checkbox').check();
  await expect(toastOf(page)).toHaveText('Activity completed');
  await page.goto('/messaging/?tab=sms');
  await expect(rowOf(page, 'Ofa')).toBeVisible();
});

test('an SMS that is left unfinished waits for its own group', async ({ page, company }) => {
  for (const [groupName, number] of [
    ['Fundis', 1],
    ['Builders', 2],
  ] as const) {
    const { groupId } = await company.api.post<ContactGroup>('/api/crm/contact-groups', { groupName });
    await company.api.post('/api/crm/contacts/import', { groupId, contacts: [person(number)] });
  }
  await page.goto('/crm/?tab=groups');
  const dialog = topDialog(page);
  const message = dialog.getByRole('textbox', { name: 'Message' });
  const group = (name: string) => dialog.getByRole('checkbox', { name });
  await rowAction(rowOf(page, 'Fundis'), 'Send SMS');
  await message.fill('Karibuni mafundi');
  // Closing asks first because something was typed; the untouched Builders dialog below closes
  // without a question. The text outlives the discard and is back when Fundis is opened again.
  await press(dialog, 'Cancel');
  await press(page, 'Discard');

  await rowAction(rowOf(page, 'Builders'), 'Send SMS');
  await expect(group('Builders')).toBeChecked();
  await expect(group('Fundis')).not.toBeChecked();
  await expect(message).toHaveValue('');
  await press(dialog, 'Cancel');

  await rowAction(rowOf(page, 'Fundis'), 'Send SMS');
  await expect(message).toHaveValue('Karibuni mafundi');
  // Starting afresh must bring back the group that the dialog was opened for, not the empty choice
  // left here.
  await group('Fundis').uncheck();
  await press(dialog, 'Start afresh');
  await expect(group('Fundis')).toBeChecked();
});

// Playwright sets up only the fixtures that a test names, so company is asked for although its
// value is not used.
test('Google contacts arrive once, a refusal is told, and a restored one is back in its group', async ({
  page,
  company: _company,
}) => {
  // The refusal answers one request and then steps aside. The first Sync fails with 429, the
  // second brings the contacts in, and the third finds all 1001 already there and skips them.
  await page.route('**/people/me/connections*', (route) => route.fulfill({ status: 429, json: {} }), { times: 1 });
  await page.goto('/crm/?tab=google-contacts');
  await press(page, 'Connect Google');
  await expect(page.getByText('Everybody who can open the CRM will see')).toBeVisible();
  await press(page, 'OK');
  await press(page, 'Allow');
  for (const outcome of [
    'Sync failed: Google refused the request (429)',
    'Sync complete: 1001 imported, 0 updated, 0 skipped (1002 total from Google)',
    'Sync complete: 0 imported, 0 updated, 1001 skipped',
  ]) {
    await press(page, 'Sync');
    await expect(page.locator('#gc-sync-status')).toContainText(outcome);
  }
  await press(page, 'AI Organize');
  await agree(page);
  await expect(page.locator('#gc-sync-status')).toContainText('Classified all 1001 contacts.');
  await page.getByRole('checkbox', { name: 'Select all' }).check();
  await press(page, 'Likely Relatives');
  await expect(page.getByRole('group', { name: 'Selected rows' })).toBeHidden();
  await expect(page.locator('#gc-contacts-list').getByRole('row').nth(1)).toContainText('Mama');

  await page.goto('/crm/?tab=groups');
  await fromMenu(page.locator('.screen-actions'), 'Google labels', 'Sync');
  await expect(page.locator('#grp-status')).toContainText('Synced 2 groups successfully!');
  await press(rowOf(page, 'Suppliers'), 'Open');
  await rowAction(rowOf(page, 'Amina Mushi'), 'Move to Trash');
  await agree(page);
  // The trash takes the contact out of the group's count, and the restore must give the membership
  // back as well: 14 here, 15 again on the messaging page.
  await expect(page.getByText('14 contacts', { exact: true })).toBeVisible();

  await page.goto('/crm/?tab=trash');
  await expect(rowOf(page, 'Amina Mushi')).toContainText('30 days left');
  await press(rowOf(page, 'Amina Mushi'), 'Restore');
  await expect(toastOf(page)).toHaveText('Restored 1 record(s)');
  await page.goto('/messaging/?tab=contacts');
  await expect(page.getByRole('region', { name: 'Suppliers' })).toContainText('15 contacts');
  await expect(page.getByRole('button', { name: 'Sync Google' })).toBeVisible();
});
