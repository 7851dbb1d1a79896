import { addDays, today } from '#contract/calendar-day.ts';
import { agree, openTab, press, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { planCardHolders } from '#server/solvane/testing/card-holders.ts';

test.beforeEach(({ company, signInAs }) => signInAs(company, { 'solvane.lang': 'en' }));

test('a job reaches those counted, and a rule tells what it would send', async ({ page, company }) => {
  await planCardHolders(company, addDays(today(), 14));
  await page.goto('/solvane/?tab=sms');
  await choose(page.getByLabel('Audience'), 'Card holders (2)');
  await expect(page.getByText('· 2 people')).toBeVisible();
  await page.getByRole('textbox', { name: 'Message' }).fill('Karibu {jina}');
  await press(page, 'Send');
  await agree(page);
  await expect(page.getByText('Sent 2/2')).toBeVisible();

  await openTab(page, 'SMS Automation');
  await page.getByRole('switch', { name: 'Event — 14 days to go' }).click();
  await expect(page.getByText('Coming up')).toBeVisible();
  await press(page, 'What is due now');
  await expect(page.getByText('• Event — 14 days to go: 3')).toBeVisible();
});

test('a campaign leaves out who opted out and spends the one balance', async ({ page }) => {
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
