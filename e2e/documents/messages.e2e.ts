/*
 * Sends documents and messages from the showcase page and checks both ends: the progress rows,
 * which give each channel's result, and `server.outbox()`, which holds what really went out.
 * Failures are mostly played by routes that answer in the server's place, so e-mail can fail while
 * SMS still goes. The composer is held to two promises: what was typed survives a failed send, and
 * a channel that has delivered does not send again. The remaining tests cover the member's own
 * mailbox and signature, and the SMS history of a number.
 */
import type { Page } from '@playwright/test';
import { press } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { SHOWCASE } from './showcase.ts';

const MAILBOX = {
  email: 'asha@duka.test',
  displayName: 'Asha',
  host: 'mail.duka.test',
  port: 465,
  secure: true,
  user: 'asha',
  pass: 'siri',
};

/**
 * More than one dialog can be open at once, so the rows are read from the last one.
 */
const progressRows = (page: Page) => page.getByRole('dialog').last().getByRole('listitem');

async function chooseSender(page: Page, name: RegExp) {
  await page.getByRole('combobox', { name: 'From' }).click();
  await page.getByRole('option', { name }).click();
}

test('a document for a customer without a phone goes by e-mail alone', async ({ page, company, server }) => {
  await company.api.post('/api/accounting/customers', { displayName: 'Juma Builders', email: 'juma@example.test' });
  await company.api.post('/api/accounting/invoices', {
    customerName: 'Juma Builders',
    lines: [{ description: 'Cement', unitPrice: 18_000 }],
  });
  // The outbox may already hold messages, so its length marks where this test's own begin.
  const before = server.outbox().length;

  await page.goto(`${SHOWCASE}&invoice=${documents.list(company.context)[0]?.invoiceId}`);
  await press(page, 'Send an invoice');
  await expect(page.getByRole('textbox', { name: 'Message' })).toContainText('invoice INV-2026-0042 for TSh 217,400');
  await press(page, 'Send');

  // A list requires exactly these rows in this order. Channel, reason and status run together in a
  // row's text, as in `SMS`, `No phone number on file`, `Not sent`.
  await expect(progressRows(page)).toHaveText([
    /EmailSent/,
    /SMSNo phone number on fileNot sent/,
    /WhatsApp.*Not sent/,
  ]);
  expect(server.outbox().slice(before)).toMatchObject([{ channel: 'email', to: 'juma@example.test' }]);
});

test('a message takes copies and files, and names the channel that failed', async ({ page, company, server }) => {
  // Without credits the SMS fails on the server itself, while the e-mail is not held back by it.
  smsAccount.merge(company.context, { balance: 0 });
  await page.goto(SHOWCASE);
  await press(page, 'Message a person');
  await press(page, 'Cc');
  // The comma and the semicolon each end an entry. The first becomes a copy whose name is dropped
  // in the outbox; `oops` is no address and blocks the send until it is removed.
  await page.keyboard.type('Asha Kimaro <asha@example.test>,oops;');
  await page
    .locator('#vdmFileInput')
    .setInputFiles({ name: 'bei.txt', mimeType: 'text/plain', buffer: Buffer.from('bei') });
  await press(page, 'Send');
  await expect(page.getByText('Not a valid email address: oops')).toBeVisible();

  await press(page, 'Remove oops');
  await press(page, 'Send');
  await expect(progressRows(page)).toHaveText([/EmailSent/, /SMSnot enough SMS creditsFailed/]);
  await expect(page.getByText('Could not send by SMS')).toBeVisible();
  expect(server.outbox().at(-1)).toMatchObject({
    to: 'mrisho@example.test',
    cc: ['asha@example.test'],
    attachments: ['bei.txt'],
  });
});

test('a send that reaches nobody keeps what was typed', async ({ page, company: _company }) => {
  await page.goto(SHOWCASE);
  await page.route('**/email/send-message', (route) =>
    route.fulfill({ status: 409, json: { error: 'email_not_configured' } }),
  );
  await press(page, 'Marketing message');
  await page.getByRole('textbox', { name: 'Message' }).fill('Punguzo la sikukuu');
  await press(page, 'Send');

  await expect(progressRows(page)).toHaveText([/No email sender is configured/]);
  await press(page, 'Close');
  await expect(page.getByRole('textbox', { name: 'Message' })).toHaveText('Punguzo la sikukuu');

  // Nor is the letter lost when only its text message went out, which must not go again with it.
  await page.getByRole('checkbox', { name: 'SMS' }).check();
  await press(page, 'Send');
  await expect(progressRows(page)).toHaveText([/Failed/, /SMSSent/]);
  await press(page, 'Close');
  await expect(page.getByRole('textbox', { name: 'Message' })).toHaveText('Punguzo la sikukuu');
  // The channel that succeeded is switched off, so another press on Send would try the e-mail
  // alone.
  await expect(page.getByRole('checkbox', { name: 'SMS' })).not.toBeChecked();
});

test('a letter that was corrected once its SMS had gone out goes as corrected', async ({
  page,
  company: _company,
  server,
}) => {
  const before = server.outbox().length;
  await page.goto(SHOWCASE);
  await press(page, 'Message a person');
  const message = page.getByRole('textbox', { name: 'Message' });
  await message.fill('Bei ni 5,000');
  // `times: 1` cuts off only the first request, so the second send reaches the server. A request
  // without any reply leaves the outcome open, hence "Not confirmed" where the refusal above gave
  // "Failed".
  await page.route('**/email/send-message', (route) => route.abort(), { times: 1 });
  await press(page, 'Send');
  await expect(progressRows(page)).toHaveText([/Not confirmed/, /SMSSent/]);
  await press(page, 'Close');
  await message.fill('Bei ni 15,000');
  await press(page, 'Send');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  const sent = server.outbox().slice(before);
  // Takes the price out of each text, so `Bei ni 5,000` becomes `sms 5,000`. Exactly two entries
  // mean that the SMS was not repeated with the corrected price.
  expect(sent.map(({ channel, text }) => `${channel} ${/ni ([\d,]+)/.exec(text)?.[1]}`)).toEqual([
    'sms 5,000',
    'email 15,000',
  ]);
});

test('connecting a mailbox makes the letter go from the member, over their signature', async ({
  page,
  company: _company,
  server,
}) => {
  await page.goto(SHOWCASE);
  await press(page, 'Message a person');
  await chooseSender(page, /Send from my own email/);
  await page.getByLabel('Email address').fill('asha@gmail.com');
  await expect(page.getByLabel('SMTP server')).toHaveValue('smtp.gmail.com');
  // The password is still empty here, so the first attempt must be refused in the form.
  await press(page, 'Connect & save');
  await expect(page.getByText('Fill in your email, SMTP server and password to connect.')).toBeVisible();

  await page.locator('#vdmSPass').fill('siri');
  await page.getByRole('textbox', { name: 'Signature' }).fill('Asha wa Mauzo');
  await press(page, 'Connect & save');
  await expect(page.getByRole('textbox', { name: 'Message' })).toHaveText(
    /Dear Mzee Mrisho,\s*Kind regards,\s*Asha wa Mauzo$/,
  );

  // With SMS off, the last entry in the outbox is sure to be the letter.
  await page.getByRole('checkbox', { name: 'SMS' }).uncheck();
  await press(page, 'Send');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(server.outbox().at(-1)).toMatchObject({ from: 'asha@gmail.com' });
});

test('a stored signature is sanitised, and a refused save or disconnect stays open with its reason', async ({
  page,
  company,
  faults,
}) => {
  // The browser reports the handler as the sanitiser parses it, though it never reaches the page.
  faults.allow(/inline event handler/);
  await company.api.put('/api/email/my-sender', MAILBOX);
  await company.api.put('/api/email/my-signature', {
    signatureHtml: '<b onclick="steal()">Asha</b><script>steal()</script>',
  });
  // Set only after the mailbox and signature are stored through `company.api`, so the refusals
  // meet just what the page itself asks for.
  await page.route('**/email/my-signature*', (route) =>
    route.fulfill({ status: 500, json: { message: 'The disk is full.' } }),
  );
  // Only the disconnect is refused; `fallback` lets other methods through, so the form can still
  // load the mailbox.
  await page.route('**/email/my-sender*', (route) =>
    route.request().method() === 'DELETE'
      ? route.fulfill({ status: 403, json: { message: 'Not allowed now.' } })
      : route.fallback(),
  );
  await page.goto(SHOWCASE);
  await press(page, 'Message a person');
  await chooseSender(page, /Manage my email/);

  const signature = page.getByRole('textbox', { name: 'Signature' });
  // Compares the markup and not only the text: the bold stays, while the handler and the script
  // are gone.
  await expect(signature).toHaveJSProperty('innerHTML', '<b>Asha</b>');
  await signature.fill('Asha K.');
  await press(page, 'Save');
  await expect(page.getByText('The disk is full.')).toBeVisible();

  await press(page, 'Disconnect');
  await expect(page.getByText('Stop sending from your own email?')).toBeVisible();
  await page.keyboard.press('Enter');
  await expect(page.getByText('Not allowed now.')).toBeVisible();
});

test("the SMS history filters and downloads, and drops an earlier number's late reply", async ({ page, company }) => {
  for (const [to, body] of [
    ['0754310220', 'For Mrisho'],
    ['0713448905', 'Mabati yamefika'],
    ['0713448905', '=Saruji imefika'],
  ]) {
    await company.api.post('/api/bulk-sms/messages', { to, body });
  }
  // Holds back the first number's reply until the second number's two messages are on screen,
  // which fixes an order that would otherwise depend on timing.
  const held = Promise.withResolvers<void>();
  await page.route('**/0754310220/history*', (route) => held.promise.then(() => route.fallback()));
  await page.goto(SHOWCASE);
  await press(page, 'SMS history');
  await page.getByPlaceholder('Find another number').fill('0713');
  await page.getByRole('button', { name: /713 448 905/ }).click();
  await expect(page.getByRole('article')).toHaveCount(2);

  const late = page.waitForResponse('**/0754310220/history*');
  held.resolve();
  // Waits for the whole body, so the absence of the first number's message is not checked before
  // its reply could have done harm.
  await (await late).finished();
  await page.getByLabel('Containing').fill('saruji');
  await expect(page.getByRole('article')).toHaveText([/Delivered.*Saruji imefika/]);
  await expect(page.getByRole('dialog')).not.toContainText('Mrisho');

  const { bytes } = await downloadedBy(page, () => press(page, 'CSV'));
  // `slice(1)` drops the heading row. The apostrophe put before `=` makes a spreadsheet show the
  // message as text instead of running it as a formula.
  expect(bytes.toString().trim().split('\r\n').slice(1)).toEqual([expect.stringContaining("'=Saruji imefika")]);
});

test('an SMS history that comes without its messages says that it failed', async ({ page, company: _company }) => {
  // The reply has status 200, so only the missing messages give the failure away; it must not pass
  // for an empty history.
  await page.route('**/recipients/*/history*', (route) => route.fulfill({ json: {} }));
  await page.goto(SHOWCASE);
  await press(page, 'SMS history');
  await expect(page.getByText('Could not load SMS history.')).toBeVisible();
});
