/*
 * Takes customer contact through the social inbox: a WhatsApp chat with a picture and a voice
 * note, a comment answered from a phone, and a message template from draft to test send. Incoming
 * messages are put in on the server side, and the page has to notice them by itself or on its next
 * load. Intercepted replies stand for servers that refuse, drop the connection or number messages
 * differently. After such a failure the typed text has to survive, and a repeated send must leave
 * one message and not two.
 */
import { agree, fromMenu, popupOf, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { fileOf } from '#e2e/harness/fields.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { connectLine } from '#server/messaging/testing/audience.ts';
import { paintPng } from '#server/outside/plain-picture.ts';
import { connectedLines } from '#server/social-media/connections.ts';
import { receiveItem } from '#server/social-media/inbox-items.ts';
import { grantAccounts } from '#server/social-media/sandbox-networks.ts';
import { receiveMessage } from '#server/social-media/whatsapp-messages.ts';

/**
 * This runs in the page before its scripts and replaces the microphone with an oscillator's
 * stream, so recording needs neither a device nor a permission.
 */
function humIntoTheMicrophone() {
  navigator.mediaDevices.getUserMedia = async () => {
    const sound = new AudioContext();
    const [hum, microphone] = [sound.createOscillator(), sound.createMediaStreamDestination()];
    hum.connect(microphone);
    hum.start();
    return microphone.stream;
  };
}

test('a customer writes on WhatsApp, is answered with a picture and a voice note, and becomes a lead', async ({
  page,
  company,
}) => {
  await connectLine(company);
  await page.addInitScript(humIntoTheMicrophone);
  // It is installed before the page loads, so that the 12 seconds skipped below also count for the
  // inbox's own timers.
  await page.clock.install();
  await page.goto('/social-media/?tab=inbox');
  await expect(page.getByText('Comments, messages and mentions arrive here.')).toBeVisible();
  for (const { phoneNumberId } of connectedLines(company.context)) {
    receiveMessage(company.context, phoneNumberId, { phone: '0712000009', name: 'Asha', text: 'Mna *saruji*?' });
  }
  await page.clock.fastForward(12_000);
  await expect(page.locator('#sm-inbox-badge-all')).toHaveText('1');

  await page.getByRole('button', { name: /Asha/ }).click();
  const thread = page.getByRole('log');
  await press(thread, 'React');
  await press(page, '👍');
  await expect(thread.getByText('👍')).toBeVisible();
  // Another server gives what was sent an id of its own, and an empty text as null.
  await page.route('**/whatsapp/messages?*', async (route) => {
    const response = await route.fetch();
    const text = await response.text();
    // In the replacement $& repeats what was matched: "messageId":"42" becomes
    // "messageId":"new-42". The ids read back therefore differ from those the page was given on
    // sending.
    await route.fulfill({
      response,
      body: text.replaceAll('"body":""', '"body":null').replaceAll('"messageId":"', '$&new-'),
    });
  });
  await page.locator('#sm-inbox-reply input[type=file]').setInputFiles(
    fileOf(
      'saruji.png',
      paintPng(8, 8, () => [9, 9, 9]),
      'image/png',
    ),
  );
  await press(page, 'Send');
  await expect(toastOf(page)).toContainText('1 file sent on WhatsApp');
  await press(page, 'Record a voice note');
  // Waiting for the timer to leave 0:00 ensures that the note has some length before it is sent.
  await expect(page.locator('#sm-voice-timer')).not.toHaveText('0:00');
  await press(page, 'Send the voice note');
  // One mark is for the picture and one for the voice note. If the page paired messages by id
  // alone, the changed ids could make either of them appear twice.
  await expect(thread.getByText('Delivered')).toHaveCount(2);

  await page.unrouteAll({ behavior: 'wait' });
  await press(page, 'Details');
  await press(topDialog(page), 'Mark as lead');
  await agree(page);
  await expect(toastOf(page).last()).toContainText('Asha marked as lead');
  // The number was received as 0712000009 and is kept in its international form, with 255 in place
  // of the leading 0.
  expect(await company.api.get('/api/crm/leads')).toMatchObject({
    leads: [{ fullName: 'Asha', phoneNumber: '255712000009' }],
  });

  await page.goto('/messaging/?tab=whatsapp');
  await page.getByRole('button', { name: 'Asha' }).click();
  // The messaging page shows the same conversation, with the picture and the recording that were
  // sent from the social inbox.
  await expect(thread.getByRole('img', { name: 'saruji.png' })).toBeVisible();
  await expect(thread.locator('audio')).toHaveCount(1);
});

test('a phone opens on the inbox, where a comment is answered, labelled and hidden', async ({ page, company }) => {
  await page.setViewportSize(PHONE);
  await page.goto('/social-media/');
  // With nothing in the inbox the phone opens on the overview. Once a comment has arrived, the
  // same address must open the inbox instead.
  await expect(page.locator('#tab-overview')).toBeVisible();
  for (const account of grantAccounts(company.context, 'instagram'))
    receiveItem(company.context, account, { type: 'comment', fromName: 'Juma', body: 'Bei gani?' });
  await page.goto('/social-media/');
  await page.getByRole('button', { name: /Juma/ }).click();

  // This reply has status 200 but brings only a hint. The page must treat it as not sent and keep
  // the text, so that the next Send can use it.
  await page.route('**/inbox/reply', (route) => route.fulfill({ json: { hint: 'Try later' } }), { times: 1 });
  await press(page, 'Hello');
  await press(page, 'Send');
  await expect(toastOf(page)).toContainText('Try later');
  await expect(page.getByLabel('Type a reply')).toHaveValue('Hello! How can we help you today?');
  await press(page, 'Send');
  await expect(toastOf(page).last()).toContainText('Reply sent on Instagram');
  // The failed attempt must not leave a second bubble beside the reply that was sent.
  await expect(page.getByRole('log').getByText('How can we help')).toHaveCount(1);

  await fromMenu(page.locator('#sm-inbox-conv-header'), 'Delete');
  await agree(page);
  await expect(page.getByRole('log').getByText('Hidden')).toBeVisible();
  await press(page, 'Details');
  await press(topDialog(page), 'Add label');
  await page.getByRole('menuitem', { name: 'Question' }).click();

  // After the reload the reply and the label come from what was stored, not from what the page
  // still held.
  await page.reload();
  await page.getByRole('button', { name: /Juma/ }).click();
  await page.route('**/inbox/edit', (route) => route.abort(), { times: 1 });
  await fromMenu(page.locator('.message-own'), 'Edit');
  const question = page.locator('.overlay-question');
  await question.getByRole('textbox').fill('TSh 12,000 kwa mita.');
  // The text is checked only after the request has really failed; otherwise the check could pass
  // while the edit was still under way. The question stays open with the new wording, and agreeing
  // again sends it.
  await Promise.all([page.waitForEvent('requestfailed', (request) => request.url().endsWith('/edit')), agree(page)]);
  await expect(question.getByRole('textbox')).toHaveValue('TSh 12,000 kwa mita.');
  await agree(page);
  await expect(page.getByRole('log')).toContainText('TSh 12,000 kwa mita.');

  await press(page, 'Details');
  await expect(topDialog(page).getByText('Question')).toBeVisible();
});

test('a template goes from a draft through its review to a test message', async ({ page, company, server }) => {
  await connectLine(company);
  await page.goto('/social-media/?tab=templates');
  await press(page, 'New template');
  await page.getByLabel('Name', { exact: true }).fill('Mzigo Tayari');
  await page.getByLabel('Body', { exact: true }).fill('Habari {{1}}');
  await press(page, 'Save as draft');
  // The list shows the name in lower case with an underscore: 'Mzigo Tayari' has become
  // mzigo_tayari.
  await rowAction(rowOf(page, 'mzigo_tayari'), 'Edit');
  // A draft may lack sample values, but a submission may not, so this first attempt is held back
  // until the example is filled in.
  await press(page, 'Submit for approval');
  await expect(page.getByText('Fill in a sample value for every body variable')).toBeVisible();
  await page.getByLabel('Example for body {{1}}').fill('Asha');
  await press(page, 'Submit for approval');
  await expect(page.getByText('No drafts.')).toBeVisible();

  const review = await popupOf(page, () => press(page, 'Sandbox: review'));
  await press(review, 'Approve');
  await expect(review.getByText('No template waits for review')).toBeVisible();
  // The approval was given in another window, so the list is fetched again before the template can
  // be used.
  await press(page, 'Refresh');
  await press(rowOf(page, 'mzigo_tayari'), 'Send test');
  // Plus sign, space and hyphens are dropped before sending, as the toast below shows.
  await page.getByLabel('To (with country code)').fill('+255 712-000-009');
  await page.getByLabel('Body {{1}}').fill('Asha');
  await press(topDialog(page), 'Send test');
  await expect(toastOf(page).last()).toContainText('Test message sent to 255712000009');
  // The last message in the outbox has {{1}} replaced by the value typed for the test, not left as
  // a placeholder.
  expect(server.outbox().at(-1)?.text).toBe('Habari Asha');
});
