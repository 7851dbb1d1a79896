import { utils, write } from '@e965/xlsx';
import { addDays, formatDayFirst, today } from '#contract/calendar-day.ts';
import { agree, openTab, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { contacts } from '#server/solvane/bulk/bulk-records.ts';
import { SANDBOX_FAILING_NUMBER } from '#server/solvane/sms/sms-link.ts';
import { planCardHolders } from '#server/solvane/testing/card-holders.ts';

test('a job reaches those counted, and a rule tells what it would send', async ({ page, company }) => {
  await planCardHolders(company, addDays(today(), 14));
  await page.goto('/solvane/?tab=sms');
  await choose(page.getByLabel('Audience'), 'Card holders (2)');
  await expect(page.getByText('2 people')).toBeVisible();
  await page.getByRole('textbox', { name: 'Message' }).fill('Karibu {jina}');
  await press(page, 'Send');
  await expect(page.getByText('It goes to 2 people and takes 2 SMS credits.')).toBeVisible();
  smsAccount.merge(company.context, { balance: 1 });
  await agree(page);
  await expect(toastOf(page)).toContainText('2 are needed and 1 are left. Nothing was sent.');
  smsAccount.merge(company.context, { balance: 100 });
  await press(page, 'Send');
  await agree(page);
  await expect(page.getByText('Sent 2/2')).toBeVisible();

  await openTab(page, 'SMS Automation');
  const rule = page.getByRole('switch', { name: 'Event — 14 days to go' });
  await page.route('**/switch?*', (route) => route.fulfill({ status: 409, json: { message: 'Not now' } }));
  await rule.click();
  await expect(toastOf(page).last()).toContainText('Not now');
  await expect(rule).not.toBeChecked();
  await page.unrouteAll({ behavior: 'wait' });
  await rule.click();
  await expect(page.getByText('Coming up')).toBeVisible();
  await press(page, 'What is due now');
  await expect(page.getByText('• Event — 14 days to go: 3')).toBeVisible();
});

test('a campaign leaves out who opted out and spends the one balance', async ({ page, company: _company }) => {
  await page.goto('/solvane/sms/?action=import');
  await page
    .getByLabel('Or paste')
    .fill(['Asha', 'Baraka', 'Chausiku', 'Daudi'].map((name, place) => `${name}, 075400000${place}`).join('\n'));
  await choose(page.getByLabel('Put everyone in a group'), '+ New group');
  await page.getByRole('textbox', { name: 'New group' }).fill('Wateja');
  await press(topDialog(page), 'Import');
  await rowOf(page, 'Daudi').getByRole('checkbox').check();
  await press(page, 'Opt out');
  await expect(toastOf(page).last()).toContainText('1 · Updated');

  await page.goto('/solvane/sms/?action=go-compose');
  await press(page, 'Choose recipients');
  await page.getByRole('checkbox', { name: 'Wateja · 3' }).check();
  await page.getByRole('textbox', { name: 'Message' }).fill('a'.repeat(161));
  await expect(topDialog(page)).toContainText('3 recipients · 6 SMS');
  await expect(topDialog(page)).toContainText('1 opted out');
  await press(page, 'Send now');
  await agree(page);
  await expect(rowOf(page, 'Asha')).toContainText('Delivered');
  for (const address of ['/solvane/sms/?tab=settings', '/messaging/']) {
    await page.goto(address);
    await expect(page.getByText('94 SMS').first()).toBeVisible();
  }
});

test('a file is imported by its columns, a failed SMS is sent again, and a deleted contact comes back', async ({
  page,
  company: _company,
}) => {
  await page.goto('/solvane/sms/?action=import');
  const rows = ['Jina;Simu;Kundi;Deni', 'Asha Juma;0754000001;Wateja;5000', `Baraka;${SANDBOX_FAILING_NUMBER};Wateja;`];
  await topDialog(page)
    .locator('[type=file]')
    .setInputFiles(fileOf('wateja.csv', rows.join('\n'), 'text/csv'));
  await expect(topDialog(page)).toContainText('File columns (2 rows)');
  await press(topDialog(page), 'Import');
  await rowOf(page, 'Asha Juma').getByRole('checkbox').check();
  await press(page, 'Delete');
  await agree(page);
  await page.goto('/solvane/sms/?tab=trash');
  await rowAction(rowOf(page, 'Asha Juma'), 'Restore');
  await expect(toastOf(page).last()).toContainText('Restored');

  await page.goto('/solvane/sms/?tab=groups');
  await press(page.getByRole('region', { name: 'Wateja' }), 'Send SMS');
  await topDialog(page).getByRole('textbox', { name: 'Message' }).fill('Habari {jina}, deni ni {deni}');
  await expect(topDialog(page)).toContainText('Habari Asha Juma, deni ni 5000');
  await press(page, 'Send now');
  await agree(page);
  await expect(rowOf(page, 'Baraka')).toContainText('Failed');
  await press(topDialog(page), 'Resend to failed');
  await expect(topDialog(page)).toContainText('0/1');
});

test('date cells of a workbook are stored as a birthday, and read as a day in a message', async ({ page, company }) => {
  const rows = [
    ['Jina', 'Simu', 'Birthday', 'Mwisho'],
    ['Asha', 754_000_001, new Date('1990-06-30'), new Date('2027-01-15')],
  ];
  const book = utils.book_new(utils.aoa_to_sheet(rows, { UTC: true }), 'Wateja');
  utils.book_append_sheet(book, utils.aoa_to_sheet(rows), 'Wageni');
  const workbook = write(book, { type: 'buffer', bookType: 'xlsx' });
  await page.goto('/solvane/sms/?action=import');
  await topDialog(page).locator('[type=file]').setInputFiles(fileOf('wateja.xlsx', workbook));
  await expect(toastOf(page)).toContainText('Only the sheet “Wateja” was read. Not read: “Wageni”.');
  await expect(topDialog(page)).toContainText('File columns (1 row)');
  await press(topDialog(page), 'Import');
  await expect(rowOf(page, 'Asha')).toBeVisible();
  expect(contacts.list(company.context)).toMatchObject([{ birthday: '1990-06-30', fields: { mwisho: '15/01/2027' } }]);
});

test('an SMS whose reply was lost goes out once, also when its text was corrected', async ({ page, company }) => {
  await planCardHolders(company);
  const loseReply = () =>
    page.route(/\/sms\/jobs|\/campaigns/, async (route) => {
      if (route.request().method() !== 'POST') return route.fallback();
      await route.fetch();
      return route.abort();
    });
  await page.goto('/solvane/?tab=sms');
  await page.getByRole('textbox', { name: 'Message' }).fill('Karibu');
  await loseReply();
  await press(page, 'Send');
  await agree(page);
  await expect(toastOf(page)).toContainText('Network error');
  await page.unrouteAll({ behavior: 'wait' });
  await press(page, 'Send');
  await agree(page);
  await expect(page.getByText('Sent 3/3')).toBeVisible();
  expect(smsAccount.read(company.context).balance).toBe(97);

  await page.goto('/solvane/sms/?action=go-compose');
  await page.getByLabel('Other numbers').fill('0754000001');
  await page.getByRole('textbox', { name: 'Message' }).fill('Habari');
  await loseReply();
  await press(page, 'Send now');
  await agree(page);
  await expect(toastOf(page)).toContainText('Network error');
  await page.unrouteAll({ behavior: 'wait' });
  await page.getByRole('textbox', { name: 'Message' }).fill('Habari zenu');
  await press(page, 'Send now');
  await agree(page);
  await expect(toastOf(page).last()).toContainText('went through, without the changes');
  expect(smsAccount.read(company.context).balance).toBe(96);
});

test('a text that was written for one group never goes to another', async ({ page, company }) => {
  for (const [name, phone] of [
    ['Harusi', '0713000001'],
    ['Kipaimara', '0713000002'],
  ]) {
    const { id } = await company.api.post<{ id: string }>('/api/solvane/bulk/groups', { name });
    await company.api.post('/api/solvane/bulk/contacts', { fullName: name, phones: [phone], groupIds: [id] });
  }
  await page.goto('/solvane/sms/?tab=groups');
  const writeTo = (group: string) => press(page.locator('main .card').filter({ hasText: group }), 'Send SMS');
  const dialog = topDialog(page);
  await writeTo('Harusi');
  await page.getByRole('textbox', { name: 'Message' }).fill('Karibu harusini');
  await page.keyboard.press('Escape');
  await writeTo('Kipaimara');
  await press(dialog, 'Go on with it');
  await expect(dialog).toContainText('Harusi · 1');
  await expect(dialog).not.toContainText('Kipaimara');
  await page.keyboard.press('Escape');
  await writeTo('Kipaimara');
  await press(dialog, 'New SMS');
  await expect(dialog).toContainText('Kipaimara · 1');
  await expect(page.getByRole('textbox', { name: 'Message' })).toHaveValue('');
});

test('an SMS is not planned for a time that has passed', async ({ page, company }) => {
  await planCardHolders(company);
  const refusal = page.getByText('Choose a time that is still to come.');
  await page.goto('/solvane/?tab=sms');
  await page.getByRole('textbox', { name: 'Message' }).fill('Karibu');
  await press(page, 'Schedule');
  await page.getByLabel('Send at').fill(formatDayFirst(today()));
  await page.getByLabel('Time').fill('00:00');
  await press(page, 'Send at that time');
  await expect(refusal).toBeVisible();

  await page.goto('/solvane/sms/?action=go-compose');
  await page.getByLabel('Other numbers').fill('0754000001');
  await page.getByRole('textbox', { name: 'Message' }).fill('Habari');
  await page.getByLabel('Schedule for').fill(formatDayFirst(addDays(today(), -1)));
  await press(page, 'Schedule');
  await expect(refusal).toBeVisible();

  await page.getByLabel('Schedule for').fill(formatDayFirst(addDays(today(), 7)));
  await choose(page.getByLabel('Repeat'), 'Weekly');
  await page.getByLabel('Until').fill(formatDayFirst(addDays(today(), -1)));
  await press(page, 'Schedule');
  await expect(page.getByText('The end date is before the first message.')).toBeVisible();
});
