/*
 * Takes text campaigns through the browser, from composing to sending, logs and reports, and also
 * covers single messages, credits and templates. The page shows what the user gets, while
 * `smsCampaigns` and `smsMessages` are read straight from the server's store to show that nothing
 * was created or sent twice. Intercepted requests stage the failures: answered with an error, cut
 * off before the server sees them, or cut off after it has acted.
 */
import { read, utils } from '@e965/xlsx';
import { agree, popupOf, press, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { smsCampaigns } from '#server/messaging/sms-campaigns.ts';
import { addGroup } from '#server/messaging/testing/audience.ts';
import { smsMessages } from '#server/messaging/text-messages.ts';

test('a campaign texts each number once, is retried without a twin, and shows in the log and its report', async ({
  page,
  company,
}) => {
  // Six entries with `0712000003` in both groups make five numbers. One of them is outside
  // Tanzania, so four are texted and one is skipped.
  await addGroup(company, 'Fundis', ['0712000001', '0712000002', '0712000003']);
  await addGroup(company, 'Builders', ['0712000003', '0712000004', '+254722104583']);
  // Only the first execution is refused, so the second round of the loop below reaches the server.
  await page.route('**/execute', (route) => route.fulfill({ status: 409, json: { message: 'The gateway is busy' } }), {
    times: 1,
  });
  await page.goto('/messaging/?tab=sms&action=openNewCampaignModal');
  await page.getByLabel('Campaign name').fill('Ofa');
  await page.getByRole('checkbox', { name: 'Fundis' }).check();
  await page.getByRole('checkbox', { name: 'Builders' }).check();
  await page.getByRole('textbox', { name: 'Message' }).fill('a'.repeat(161));

  // The dialog stays open after the refusal, so the same presses run twice: first to the error,
  // then to the result.
  for (const outcome of ['Execution failed: The gateway is busy', 'Campaign sent! 4 delivered, 1 skipped, 0 failed']) {
    await press(page, 'Send Now');
    await expect(page.getByText('Send 4 SMS (1 outside Tanzania need Twilio) now?')).toBeVisible();
    await agree(page);
    await expect(page.getByText(outcome).first()).toBeVisible();
  }
  // Both rounds must have worked on the same campaign; saving it anew on the second press would
  // make two.
  expect(smsCampaigns.count(company.context)).toBe(1);
  // Four delivered out of five numbers is 80%.
  await expect(rowOf(page, 'Ofa')).toContainText('80%');
  // 161 characters take two credits for each number, so four texts cost 8 and a balance of 100
  // drops to 92.
  await expect(page.locator('#msg-sms-balance')).toContainText('92 SMS');

  await page.goto('/messaging/?tab=logs');
  await expect(rowOf(page, 'Local outbox')).toHaveCount(4);

  await page.goto('/messaging/?tab=reports');
  await page.getByText('One campaign').click();
  await press(page, 'Preview');
  await expect(page.getByText('Pick a campaign first.')).toBeVisible();
  await page.getByRole('combobox', { name: 'Campaign' }).click();
  await page.getByRole('option', { name: /Ofa/ }).click();
  await press(page, 'Preview');
  // The four Tanzanian numbers differ only in their last digit, so this shared beginning finds all
  // their rows.
  await expect(rowOf(page, '+255 712 000 00')).toHaveCount(4);
  for (const format of ['CSV', 'Excel']) {
    const { name, bytes } = await downloadedBy(page, () => press(page, format));
    expect(name).toMatch(/^sms-campaign-Ofa\./);
    // `read` takes CSV as well as Excel files, so one check serves both: the rows of all sheets
    // are joined and must number four, one for each text.
    expect(Object.values(read(bytes).Sheets).flatMap((sheet) => utils.sheet_to_json(sheet))).toHaveLength(4);
  }
  expect((await downloadedBy(page, () => press(page, 'PDF'))).name).toBe('sms-campaign-Ofa.pdf');

  await page.getByText('One person').click();
  for (const phone of ['0712000001', '0712000002']) {
    // The box takes a typed number on Enter. The last digit then picks the expected row:
    // `0712000002` is shown as `+255 712 000 002`.
    await page.getByRole('combobox', { name: 'Phone number' }).fill(phone);
    await page.keyboard.press('Enter');
    await expect(rowOf(page, `+255 712 000 00${phone.at(-1)}`)).toHaveCount(1);
  }
});

// The break hits either the request that saves the campaign or the one that executes it, before or
// after the server has handled it. Only an execution that lost its reply has already sent a text.
for (const [step, isDropped] of [
  ['/campaigns', false],
  ['/campaigns', true],
  ['/execute', false],
  ['/execute', true],
] as const) {
  const how = `${step} ${isDropped ? 'lost its reply' : 'never arrived'}`;
  test(`a campaign that was corrected after ${how} goes out as it stands, and only once`, async ({ page, company }) => {
    await addGroup(company, 'Fundis', ['0712000001']);
    await addGroup(company, 'Builders', ['0712000002']);
    // Number and text are joined, so one comparison covers recipient, wording and order. It is a
    // function because the store is read again after each stage.
    const sent = () => smsMessages.list(company.context).map(({ recipientPhoneNumber: to, body }) => `${to} ${body}`);
    await page.goto('/messaging/?tab=sms&action=openNewCampaignModal');
    const dialog = topDialog(page);
    const message = dialog.getByRole('textbox', { name: 'Message' });
    await dialog.getByRole('checkbox', { name: 'Fundis' }).check();
    await message.fill('Cement ni 5,000');
    // Reads pass through, so the page can still load its campaigns. Any other request is aborted,
    // and with `isDropped` the server handles it first.
    await page.route(`**/bulk-sms/**${step}`, (route) =>
      route.request().method() === 'GET'
        ? route.fallback()
        : (isDropped ? route.fetch() : Promise.resolve()).then(() => route.abort()),
    );
    await press(dialog, 'Send Now');
    await agree(page);
    await expect(dialog.getByRole('alert')).toContainText('Network error');
    // Waiting for running handlers keeps a late abort from hitting the corrected campaign.
    await page.unrouteAll({ behavior: 'wait' });

    await dialog.getByRole('checkbox', { name: 'Fundis' }).uncheck();
    await dialog.getByRole('checkbox', { name: 'Builders' }).check();
    await message.fill('Cement ni 15,000');
    const before = sent();
    await press(dialog, 'Send Now');
    // If the first text did go out, the page says so before it offers the correction, and another
    // press is needed to get to the question.
    if (before.length > 0) {
      await expect(dialog.getByRole('alert')).toContainText('without the changes');
      await press(dialog, 'Send Now');
    }
    // Cancelling must leave the store as it was; only agreeing after the next press sends
    // anything.
    await press(page.getByRole('alertdialog'), 'Cancel');
    expect(sent()).toEqual(before);
    await press(dialog, 'Send Now');
    await agree(page);
    await expect(toastOf(page)).toContainText('1 delivered');
    expect(sent()).toEqual([...before, '255712000002 Cement ni 15,000']);
    // After a sent text the correction is a campaign of its own, so 1 + 1 = 2. In the other cases
    // the count is 1, even where the campaign was saved and just its reply was lost.
    expect(smsCampaigns.count(company.context)).toBe(before.length + 1);
  });
}

test('a campaign whose reply was lost goes out once when it is sent again from its draft in a new tab', async ({
  page,
  context,
  company,
}) => {
  await addGroup(company, 'Fundis', ['0712000001']);
  const address = '/messaging/?tab=sms&action=openNewCampaignModal';
  // A locator is looked up when it is used, so it can be made before the page is opened.
  const dialog = topDialog(page);
  await page.goto(address);
  await dialog.getByRole('checkbox', { name: 'Fundis' }).check();
  await dialog.getByRole('textbox', { name: 'Message' }).fill('Karibu');
  await page.route('**/execute', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(dialog, 'Send Now');
  await agree(page);
  await expect(dialog.getByRole('alert')).toContainText('Network error');

  // Closing the tab ends the page's memory. The next page belongs to the same browser context and
  // so shares its cookies and storage.
  await page.close();

  const next = await context.newPage();
  await next.goto(address);
  await expect(topDialog(next)).toContainText('Filled in from your draft.');
  await press(topDialog(next), 'Send Now');
  await agree(next);
  await expect(toastOf(next)).toContainText('1 delivered');
  // The retry from the draft must find the campaign that already ran: a new one would raise the
  // first count, a second execution the second.
  expect([smsCampaigns.count(company.context), smsMessages.count(company.context)]).toEqual([1, 1]);
});

test('a campaign that missed its time is edited and executed, and a number abroad leads to Twilio', async ({
  page,
  company,
}) => {
  const groupKeys = [await addGroup(company, 'Fundis', ['0712000001'])];
  const { campaignId } = await company.api.post<{ campaignId: string }>('/api/bulk-sms/campaigns', {
    name: 'Rasimu',
    audienceSegment: '',
    groupKeys,
    estimatedRecipients: 1,
    senderId: '',
    body: 'Habari ',
  });
  // The failed status and the missed time are written straight into the store, so no schedule has
  // to run out.
  smsCampaigns.update(company.context, campaignId, { status: 'failed', scheduledFor: '2026-01-05T06:00:00.000Z' });
  await page.goto('/messaging/?tab=sms');
  await page.getByText('Rasimu').click();
  await press(topDialog(page), 'Edit');
  await press(page, 'Shortcodes');
  await page.getByRole('menuitem', { name: /First name/ }).click();
  await press(page, 'Save Draft');
  await expect(page.locator('.message-preview')).toHaveText('Habari{first_name}');
  // Saving the edit takes the campaign out of `failed`, and from there it can be executed.
  expect(smsCampaigns.get(company.context, campaignId).status).toBe('draft');
  await press(page, 'Execute Campaign');
  await expect(page.getByText('1 SMS · SMS credits needed: 1.')).toBeVisible();
  await agree(page);
  await expect(rowOf(page, 'Rasimu')).toContainText('Completed');

  await press(page, 'Compose SMS');
  await page.getByLabel('Phone number').fill('+254722104583');
  await page.getByRole('textbox', { name: 'Message' }).fill('Jambo');
  await press(page, 'Send SMS');
  await expect(topDialog(page).getByLabel('Account SID')).toBeVisible();
});

test('credits are quoted, and show in the header and the sidebar once paid in a new window', async ({
  page,
  company: _company,
}) => {
  await page.goto('/messaging/#credits');
  await page.getByLabel('Number of SMS').fill('1500');
  // 1,500 SMS at TSh 25 each.
  await expect(page.getByText('TSh 37,500')).toBeVisible();
  const payment = await popupOf(page, () => press(page, 'Pay online'));
  await press(payment, 'Pay');
  // The payment window has to come back to the credits page before it is closed, else the payment
  // could be cut short. Either form of the address will do.
  await payment.waitForURL(/#credits|tab=credits/);
  await payment.close();
  // The first page was never reloaded, so it must pick up the new balance by itself: 100 + 1,500 =
  // 1,600. The longer timeout leaves room for that.
  await expect(page.locator('#msg-sms-balance')).toContainText('1,600 SMS', { timeout: 20_000 });
  await expect(page.locator('#sidebar')).toContainText('1,600 SMS');
});

test('default templates are made only after a truly empty read, and one without a category stays under General', async ({
  page,
  company,
}) => {
  // A failed read must not be taken for an empty list. The direct API call below does not pass
  // through this route and shows that the server still has no templates.
  await page.route('**/api/notifications/templates', (route) => route.fulfill({ status: 500, json: {} }));
  await page.goto('/messaging/?tab=templates');
  await expect(page.getByText('Failed to load notification templates.')).toBeVisible();
  expect(await company.api.get('/api/notifications/templates')).toEqual({ templates: [] });
  // Left first: else it could still read the empty list, and be cut short among its first templates.
  await page.goto('about:blank');
  await page.unrouteAll();
  await page.goto('/messaging/?tab=templates');
  await expect(page.getByRole('heading', { name: 'Sales (3)' })).toBeVisible();

  await press(page, 'New template');
  await topDialog(page).getByLabel('Name').fill('Order ready');
  await page.getByLabel('Key').fill('order_ready');
  await topDialog(page).getByRole('textbox', { name: 'Message' }).fill('{{amount}} for {{other}}');
  // `{{amount}}` is replaced by a sample value, while a name the preview does not know stays as
  // typed.
  await expect(page.locator('#tplPreview')).toHaveText('TSh 150,000 for {{other}}');
  await press(page, 'Save Template');
  await expect(toastOf(page)).toContainText('Template saved');
  await page.getByRole('combobox', { name: 'Category' }).selectOption('General');
  // The new template was saved without a category and is counted here beside one default.
  await expect(page.getByRole('heading', { name: 'General (2)' })).toBeVisible();
});
