/*
 * Drives the mail page in a real browser through reading, writing, storing and sending letters. A
 * test usually puts letters and passwords into the sandbox behind `hostedCompany`, loads the page
 * with a mailbox's token, works it by roles and element ids, and then checks the page, the sandbox
 * folders or the outbox. Failures are played with Playwright routes, which have to be registered
 * before the press that causes the request. Init scripts likewise have to be added before the page
 * is loaded. Many steps wait for something visible first, because the page answers a press
 * asynchronously.
 */
import { truncateSync, writeFileSync } from 'node:fs';
import type { Locator, Page } from '@playwright/test';
import { unzipSync } from 'fflate';
import { MAX_FILE_BYTES } from '#contract/mail/outgoing-letter.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { saveProfile } from '#server/mail/account-routes.ts';
import { hostedCompany, MAILBOX_PASSWORD } from '#server/mail/testing/hosted-company.ts';
import { deliverLetter, hostLetters } from '#server/outside/hosting/letters.ts';
import { setTruePassword } from '#server/outside/hosting/mailboxes.ts';
import { textPdf } from '#server/outside/text-pdf.ts';
import {
  connectOutsideAccount,
  letterRow,
  letterRows,
  openMail,
  press,
  railLink,
  signInByPassword,
} from './mail-page.ts';
import { fire, playShell } from './stand-ins.ts';

const SUPPLIER = 'Supplier Ltd <orders@supplier.test>';
/**
 * The bytes stay at hand in `buffer`, so that a test can compare a download with exactly what was
 * attached. It has to be a PDF that can be drawn, since one test waits for its canvas.
 */
const PDF = { name: 'Quote.pdf', mimeType: 'application/pdf', buffer: textPdf(['Quote 7']) };
const SHEET = { name: 'Prices.csv', mimeType: 'text/csv', buffer: Buffer.from('Cement,15800') };

/**
 * The row is found by any text in it, not by the subject alone, so a recipient's address works
 * too. The text has to fit a single row, because Playwright refuses to click a locator that
 * matches several.
 */
const open = (page: Page, subject: string) => letterRow(page, subject).locator('.mail-opener').click();

async function openBuilder(page: Page, mailbox: string) {
  await page.getByRole('listitem').filter({ hasText: mailbox }).getByRole('button', { name: 'Signature' }).click();
}

test('a letter runs and loads nothing, fits a phone, and follows the dark theme', async ({ page, company }) => {
  const { info, tokenOf } = hostedCompany(company.context);
  // The numbered addresses tell which part of the letter asked for something: 1 and 2 are images,
  // 3 is a CSS background. Script and error handler would both leave their mark on `top`, since
  // the letter is shown in a frame and the test looks at the page around it.
  const bodyHtml = `<script>top.wasRun = true</script><img src="https://t.test/1" onerror="top.wasRun = true">
    <img src="https://t.test/2"><table width="700" style="background:url(https://t.test/3)"><tr>
    <td style="color:#000064">Your code: 482913</td></tr></table>`;
  deliverLetter(company.context, info, { from: SUPPLIER, subject: 'Sign in', bodyHtml });
  const asked: string[] = [];
  // `push` returns the new length, so one expression both notes the request and yields a body to
  // answer it with. The route has to stand before the letter is opened, or an early request would
  // go unnoticed.
  await page.route('https://t.test/*', (route) => route.fulfill({ body: String(asked.push(route.request().url())) }));
  // Without this grant the `readText` below would be refused or wait for a prompt that nobody
  // answers.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.setViewportSize({ width: 320, height: 640 });
  await page.emulateMedia({ colorScheme: 'dark' });
  await openMail(page, tokenOf(info));
  await open(page, 'Sign in');

  const table = page.frameLocator('#readFrame').locator('table');
  // The letter sets #000064, which is rgb(0, 0, 100) and hardly readable on a dark ground. The
  // expected colour is lighter in all three channels, with blue still the strongest.
  await expect(table.locator('td')).toHaveCSS('color', 'rgb(122, 122, 174)');
  // The table asks for 700 px on a screen of 320 px. Its box is polled because the letter is
  // fitted some time after the frame appears.
  await expect.poll(async () => (await table.boundingBox())?.width).toBeLessThan(320);
  // The search covers the page's own document and not the frame, so this is the page showing the
  // code from the letter, as an image named after its digits.
  await expect(page.getByRole('img', { name: '482913' })).toBeVisible();
  // This has to come after the letter is seen to be rendered and before "Show images": an empty
  // list proves something only once the frame has had its chance to load.
  expect([asked, await page.evaluate(() => 'wasRun' in globalThis)]).toEqual([[], false]);

  await press(page, 'Copy');
  await expect(page.getByText('Copied.')).toBeVisible();
  // `[^]*` also matches line breaks, so further header lines may stand between the sender and the
  // text. The anchor at the end demands that nothing follows the letter's own words.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(
    /^\*From:\* Supplier Ltd <orders@supplier\.test>\n[^]*\n\nYour code: 482913$/,
  );
  // The zoom keys are pressed with the focus in the page, and the letter is put back to its fitted
  // size before its text is selected.
  await page.keyboard.press('Control+=');
  await expect(page.locator('#readZoomHost')).toHaveClass(/is-zoomed/);
  await page.keyboard.press('Control+0');
  await table.selectText();
  await expect(page.getByRole('button', { name: 'Copy selection' })).toBeVisible();
  await press(page, 'Show images');
  // Sorted, because the two requests may come in either order. The background, number 3, stays
  // unasked even after the images are allowed.
  await expect.poll(() => asked.toSorted()).toEqual(['https://t.test/1', 'https://t.test/2']);
});

test('a passed-on letter is copied whole, and is fitted while its images are still on their way', async ({
  page,
  company,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  // Apart from the image the whole letter is a quotation, as in a letter passed on. A copy that
  // dropped quoted text would come out without a single "Cement".
  const bodyHtml = `<img src="https://t.test/slow"><blockquote type="cite">${'<p>Cement</p>'.repeat(20)}</blockquote>`;
  deliverLetter(company.context, info, { from: SUPPLIER, subject: 'Fwd: Prices', bodyHtml });
  // A handler that neither answers nor aborts leaves the request pending, so the image goes on
  // loading until the test ends.
  await page.route('https://t.test/slow', () => {});
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await openMail(page, tokenOf(info));
  await open(page, 'Fwd: Prices');
  await press(page, 'Show images');
  // The selector demands the slow address in `srcdoc`, so it matches the frame only once it is
  // drawn with images. A height of three digits then shows that the fitting did not wait for the
  // load to finish.
  await expect(page.locator('#readFrame[srcdoc*="t.test/slow"]')).toHaveAttribute('style', /height: \d{3}px/);
  await press(page, 'Copy');
  // Polled, because nothing visible is awaited after the press and the clipboard is written
  // asynchronously.
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toMatch(/Cement$/);
});

test('a signature is built and copied, and Reply all keeps its letter through every stop', async ({
  page,
  company,
}) => {
  const { context } = company;
  const { info, accounts, admin, tokenOf } = hostedCompany(context);
  // The letter reaches `accounts` together with a buyer, with a colleague of the supplier in copy.
  // Reply all should therefore write to the sender, put the other two in Cc and leave out the
  // mailbox's own address. The message id comes back as `inReplyTo` at the end.
  const headers = {
    from: SUPPLIER,
    to: `${accounts}, buyer@client.test`,
    cc: 'accounts@supplier.test',
    messageId: '<42@s>',
  };
  deliverLetter(context, accounts, { ...headers, subject: 'Order 42', bodyText: 'Please confirm.' });
  // The administrator's token is used because the test works with two mailboxes, `accounts` and
  // `info`.
  await openMail(page, tokenOf(admin));
  await railLink(page, 'Settings').click();
  await openBuilder(page, accounts);
  await page.getByText('Template', { exact: true }).click();
  await page.getByLabel('Job title').fill('Buyer');
  await press(page, 'Write one for me');
  await expect(page.locator('#sigPreview')).toContainText(/Buyer.*confidential/);
  await press(page, 'Save');
  await openBuilder(page, info);
  await press(page, 'Copy from another mailbox');
  // The click has no name to go by and so passes only while the menu offers exactly one mailbox to
  // copy from.
  await page.getByRole('menuitem').click();
  // The signature was built for `accounts`, so finding `info` here shows that the copy took on the
  // address of the mailbox it was copied into.
  await expect(page.locator('#sigPreview')).toContainText(info);
  await press(page, 'Cancel');

  // Prepares the two stops that the sending meets later: a mailbox without a sender name, and a
  // password that has changed at the host. Both are in place before the page is loaded again.
  saveProfile(context, { emailAddress: info, senderName: '' });
  setTruePassword(context, info, `${MAILBOX_PASSWORD}-new`);
  await page.reload();
  await open(page, 'Order 42');
  await press(page, 'Reply all');
  await expect(page.locator('#cTo')).toHaveValue('orders@supplier.test');
  await expect(page.locator('#cCc')).toHaveValue('buyer@client.test, accounts@supplier.test');
  await expect(page.locator('#cSubject')).toHaveValue('Re: Order 42');
  // Typed without a click, so the reply has to put the caret at the top of the body by itself. The
  // check for `^Confirmed` below depends on that.
  await page.keyboard.type('Confirmed.');
  await page.locator('#cFiles').setInputFiles(SHEET);
  // Changing the sender exchanges the signature, while the typed text and the quoted letter around
  // it have to stay. The file is chosen before this step, so the sent copy also shows that it
  // survived.
  await page.locator('#cFrom').selectOption(info);
  await expect(page.locator('#cBody .vx-sig')).toContainText(info);
  await expect(page.locator('#cBody')).toHaveText(/^Confirmed\.--.*Buyer.*wrote:Please confirm\.$/);

  // The first press stops at the missing sender name. "Save and send" gets past that and meets the
  // refused password, and once the new one is saved the letter waits for another press of Send.
  await press(page, 'Send');
  await page.locator('#senderNameInput').fill('Shop Info');
  await press(page, 'Save and send');
  await page.locator('#cConnect').click();
  await page.locator('#pwValue').fill(`${MAILBOX_PASSWORD}-new`);
  await press(page, 'Save');
  await expect(page.locator('#cConnect')).toBeHidden();
  await press(page, 'Send');
  await expect(page.getByText('Message sent.')).toBeVisible();
  // `toMatchObject` compares the length of an array too, so this also says that the stops and
  // repeated presses led to a single letter in Sent.
  expect(hostLetters.list(context, { mailbox: info, folder: 'Sent' })).toMatchObject([
    {
      content: { inReplyTo: '<42@s>', bodyText: expect.stringMatching(/^Confirmed\./) },
      attachments: [{ filename: SHEET.name }],
    },
  ]);
  // One recipient in To and two in Cc make three: the outbox is expected to hold one entry for
  // each of them.
  expect(context.outbox.messages().filter(({ from }) => from?.includes(info))).toHaveLength(3);
});

test('a draft keeps its Bcc and its files, is stored once, and arrives whole', async ({ page, company }) => {
  const { info, accounts, tokenOf } = hostedCompany(company.context);
  // This letter makes its sender known to the mailbox, so that the recipient field below has a
  // name to suggest.
  deliverLetter(company.context, info, { from: `Shop Accounts <${accounts}>`, subject: 'Hello' });
  const token = tokenOf(info);
  await openMail(page, token);
  await expect(letterRows(page)).toHaveCount(1);
  await press(page, 'Compose');
  // Lower case and half a word still have to find "Shop Accounts". Enter is pressed only once the
  // suggestion is visible, as it would otherwise have nothing to accept.
  await page.locator('#cTo').fill('shop acc');
  await expect(page.getByRole('option', { name: 'Shop Accounts' })).toBeVisible();
  await page.keyboard.press('Enter');
  await press(page, 'Bcc');
  await page.locator('#cBcc').fill('hidden@client.test');
  await page.locator('#cSubject').fill('Quote 7');
  await page.locator('#cFiles').setInputFiles([PDF, SHEET]);
  await expect(page.getByText(SHEET.name)).toBeVisible();
  // Refuses a single store; with `times: 1` the next request goes through to the server. The
  // letter left by Escape is thus not stored at first, is picked up again with "Continue draft",
  // and is stored at the second try.
  await page.route('**/messenger/drafts', (route) => route.fulfill({ status: 409, json: { error: 'busy' } }), {
    times: 1,
  });
  await page.keyboard.press('Escape');
  await page.locator('#abandonSave').click();
  await press(page, 'Continue draft');
  await press(page, 'Save draft');
  await expect(page.getByText('Draft saved.')).toBeVisible();

  // This default signature is younger than the draft. Opening the draft again must not add it,
  // which is why the body is expected to be empty below.
  const signature = { name: 'Later', html: 'Signed later', isDefault: true };
  await page.request.post('/api/mail/signatures', { data: signature, headers: { Authorization: `Bearer ${token}` } });
  await page.reload();
  await railLink(page, 'Drafts').click();
  await open(page, 'Quote 7');
  await page.locator('#cSubject').fill('Quote 8');
  await expect(page.locator('#cBody')).toBeEmpty();
  await press(page, 'Save draft');
  // An array demands exactly this many rows, so the changed draft has replaced "Quote 7" and does
  // not stand beside it.
  await expect(letterRows(page)).toHaveText([/Quote 8/]);
  await open(page, 'Quote 8');
  await expect(page.locator('#cBcc')).toHaveValue('hidden@client.test');
  await press(page, 'Send');
  // Sending has to take the draft out of the folder as well.
  await expect(page.getByText('This folder is empty')).toBeVisible();

  // Drops what the first mailbox has left on the device, before the recipient's token is put
  // there.
  await page.evaluate(() => localStorage.clear());
  await openMail(page, tokenOf(accounts));
  await open(page, 'Quote 8');
  const zip = await downloadedBy(page, () => press(page, 'Download all'));
  // `unzipSync` gives plain byte arrays by file name. They are wrapped in `Buffer` because
  // `toEqual` also compares types, and the order has to be the one in which the files were
  // attached.
  expect(Object.values(unzipSync(zip.bytes)).map((bytes) => Buffer.from(bytes))).toEqual([PDF.buffer, SHEET.buffer]);
  await press(page, 'Open Quote.pdf');
  await expect(page.locator('#mailAttachStage canvas')).toBeVisible();
});

test('a letter that was corrected after a lost reply goes only to the right address, or stays open', async ({
  page,
  company,
}) => {
  const { info, accounts, tokenOf } = hostedCompany(company.context);
  await openMail(page, tokenOf(info));
  // Plays the two ways to lose a reply, which look alike to the page. In the first pass the
  // request is dropped before it reaches the server; in the second the server gets it and only the
  // answer is dropped. The letter is then corrected and sent again.
  for (const isDelivered of [false, true]) {
    await page.route(
      '**/messenger/send',
      (route) => (isDelivered ? route.fetch() : Promise.resolve()).then(() => route.abort()),
      { times: 1 },
    );
    await press(page, 'Compose');
    await page.locator('#cTo').fill('wrong@client.test');
    await page.locator('#cSubject').fill(isDelivered ? 'Second' : 'First');
    await press(page, 'Send');
    await expect(page.locator('.compose-notes').getByRole('alert')).toBeVisible();
    await page.locator('#cTo').fill(accounts);
    await press(page, 'Send');
    // After the first pass nothing had gone out, so the corrected letter can simply be sent. After
    // the second the wrong address already has its copy, so the letter stays open and the notes
    // below explain it.
    if (!isDelivered) await expect(page.getByText('Message sent.')).toBeVisible();
  }
  await expect(page.locator('.compose-notes')).toContainText('without the changes');
  await expect(page.locator('#cTo')).toHaveValue(accounts);
  // Pressed once more, the corrected letter goes out as a letter of its own. Sent therefore holds
  // "Second" twice, the wrong one and the right one, above a single "First".
  await press(page, 'Send');
  await expect(page.locator('#cTo')).toBeHidden();
  await railLink(page, 'Sent').click();
  await expect(letterRows(page)).toHaveText([/Second/, /Second/, /First/]);

  await press(page, 'Compose');
  await page.locator('#cTo').fill(accounts);
  await page.locator('#cSubject').fill('Third');
  // Again the server gets the letter and the answer is lost, but this time nothing is changed
  // before the next press.
  await page.route('**/messenger/send', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(page, 'Send');
  await expect(page.locator('.compose-notes').getByRole('alert')).toBeVisible();
  await page.reload();
  // Pressed without opening anything, so the letter has to be back by itself after the reload. The
  // server already has it, and the list below allows just one "Third".
  await press(page, 'Send');
  await expect(page.locator('#cTo')).toBeHidden();
  await railLink(page, 'Sent').click();
  await expect(letterRows(page)).toHaveText([/Third/, /Second/, /Second/, /First/]);
});

test('letters that could not be stored are all kept, and drafts of one subject stay apart', async ({
  page,
  company,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  await openMail(page, tokenOf(info));
  // Two refusals, one for the first store of each letter. The stores made after "Continue draft"
  // get through.
  await page.route('**/messenger/drafts', (route) => route.fulfill({ status: 409, json: { error: 'busy' } }), {
    times: 2,
  });
  // With the same subject for both, the letters can be told apart by their recipient alone.
  const recipients = ['first@client.test', 'second@client.test'];
  for (const recipient of recipients) {
    await press(page, 'Compose');
    await page.locator('#cTo').fill(recipient);
    await page.locator('#cSubject').fill('Re: Quotation');
    await press(page, 'Save draft');
    await expect(page.getByRole('alert')).toContainText('could not be stored');
  }
  // The letters come back last one first. Each is stored before the next is asked for, and two
  // rows at the end show that neither replaced the other.
  for (const recipient of recipients.toReversed()) {
    await press(page, 'Continue draft');
    await expect(page.locator('#cTo')).toHaveValue(recipient);
    await press(page, 'Save draft');
  }
  await railLink(page, 'Drafts').click();
  await expect(letterRows(page)).toHaveCount(2);
  // Both rows carry the same subject, so the recipient's address picks the row.
  await open(page, 'first@client.test');
  await expect(page.locator('#cTo')).toHaveValue('first@client.test');
});

test('an unsent letter outlasts a refused password, an opened notice and the end of the session', async ({
  page,
  company,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  const token = tokenOf(info);
  // Connecting fixes "outside-password" as the true one. Changing it at the host right afterwards
  // makes the stored password wrong, so that the first Send is refused.
  const outside = await connectOutsideAccount(page, token);
  setTruePassword(company.context, outside, 'changed-there');
  // Adds an init script, so it has to run before the page is opened. Its `onNotificationOpen`
  // files the page's listener under "open", which is where `fire` looks for it further down.
  await playShell(page, 'desktop', { getNotifyPermission: 'granted' });
  await openMail(page, token);
  await press(page, 'Compose');
  await page.locator('#cFrom').selectOption(outside);
  await page.locator('#cTo').fill('buyer@client.test');
  await page.locator('#cBody').fill('Forty bags.');
  // The letter has not been stored by hand, so its text can only come back from what the page
  // keeps while one writes.
  await page.reload();
  await expect(page.locator('#cBody')).toHaveText('Forty bags.');
  await press(page, 'Send');
  await page.locator('#cConnect').click();
  await page.locator('#extPass').fill('changed-there');
  await press(page, 'Connect');
  await expect(page.locator('#cConnect')).toBeHidden();

  // Plays a press on a notification for another mailbox. The page has to ask before it leaves the
  // open letter, and "Keep editing" stays with it.
  await fire(page, 'open', { mailbox: info });
  await press(page, 'Keep editing');
  // Ends the session by a request of its own, so the page is not told and still holds a token that
  // no longer works.
  await page.request.post('/api/mail/auth/logout', { data: {}, headers: { Authorization: `Bearer ${token}` } });
  // A look for new mail may have learnt of it first, and put the sign-in here.
  const send = page.getByRole('button', { name: 'Send', exact: true });
  // The failure is swallowed because the button may already be out of reach. Either way the
  // sign-in comes next, and if it does not, the following line fails.
  await send.click({ timeout: 5000 }).catch(() => undefined);
  await signInByPassword(page, info);
  await expect(page.locator('#cBody')).toHaveText('Forty bags.');
  await press(page, 'Send');
  await expect(page.getByText('Message sent.')).toBeVisible();
});

test('a letter begun below or in the signature is kept, and stays in its own tab', async ({ page, company }) => {
  const { info, tokenOf } = hostedCompany(company.context);
  const outside = await connectOutsideAccount(page, tokenOf(info));
  const headers = { Authorization: `Bearer ${tokenOf(info)}` };
  await page.request.post('/api/mail/signatures', { data: { name: 'A', html: 'Asha', isDefault: true }, headers });
  await openMail(page, tokenOf(info));
  await press(page, 'Compose');
  const [body, signature] = [page.locator('#cBody'), page.locator('#cBody .vx-sig')];
  await expect(signature).toHaveText('--Asha');
  // Nothing but the signature is in the letter, so Escape closes it without a question. The two
  // letters with typed text below are asked about.
  await page.keyboard.press('Escape');
  await expect(body).toBeHidden();

  await press(page, 'Compose');
  // Clicks 20 px above the lower edge of the editor, in the empty space below the signature. What
  // is typed from there still has to land above the signature, without becoming part of it.
  const { height = 0 } = (await body.boundingBox()) ?? {};
  await body.click({ position: { x: 60, y: height - 20 } });
  await page.keyboard.type('Habari');
  await expect(body).toHaveText('Habari--Asha');
  await expect(signature).toHaveText('--Asha');
  await page.keyboard.press('Escape');
  await press(page, 'Discard');

  await press(page, 'Compose');
  // Here the text is typed into the signature itself. That has to count as a letter begun, so
  // Escape asks.
  await signature.getByText('Asha').click();
  await page.keyboard.type('Habari');
  await page.keyboard.press('Escape');
  await press(page, 'Keep editing');
  await expect(signature).toContainText('Habari');
  // Changing the sender would exchange the signature, but this one holds the writer's own words.
  // It stays as ordinary text and a fresh signature follows it; the same happens to "Asha Juma"
  // when the sender is changed back.
  await page.locator('#cFrom').selectOption(outside);
  await expect(body).toHaveText(/Habari.*--Asha$/);
  await signature.getByText('Asha').click();
  await page.keyboard.press('End');
  await page.keyboard.type(' Juma');
  await page.locator('#cFrom').selectOption(info);
  await expect(body).toHaveText(/--Asha Juma--Asha$/);
  await signature.getByText('Asha').click();
  await page.keyboard.press('End');
  await page.keyboard.press('Enter');
  await page.keyboard.type('P.S. Kesho');
  await press(page, 'Signatures');
  // The text added inside the signature has to outlive its removal. `[^-]*` allows no dash between
  // "Juma" and "P.S.", so the separator of the removed signature must be gone.
  await page.getByLabel('Include signature').uncheck();
  await expect(signature).toHaveCount(0);
  await expect(body).toHaveText(/Asha Juma[^-]*P\.S\. Kesho$/);

  // A second tab of the same context shares its local storage. Its new letter must start with the
  // signature alone, and the first tab must still find its own text after a reload.
  const other = await page.context().newPage();
  await other.goto('/mail/');
  await press(other, 'Compose');
  await expect(other.locator('#cBody')).toHaveText('--Asha');
  await page.reload();
  await expect(body).toContainText('Habari');
});

test('the editor refuses a script link, writes no theme colour, and takes dictation', async ({ page, company }) => {
  const { info, tokenOf } = hostedCompany(company.context);
  await page.addInitScript(() => {
    // Gives a silent audio stream without a device or a permission prompt, so that dictation can
    // start on a machine without a microphone.
    navigator.mediaDevices.getUserMedia = () =>
      Promise.resolve(new AudioContext().createMediaStreamDestination().stream);
    // Reports one finished phrase as soon as `start` is called, so `onresult` has to be set
    // before. The nested arrays follow the shape of the browser's event: results, then
    // alternatives.
    class SpeechRecognition {
      onresult?: (event: unknown) => void;
      start = () => this.onresult?.({ results: [[{ transcript: 'Asante sana' }]] });
      stop() {}
    }
    Object.assign(globalThis, { SpeechRecognition });
  });
  // In the dark theme the default text colour differs from that of a light page. "Default"
  // therefore has to remove the colour; writing the theme's own would send it along with the
  // letter.
  await page.emulateMedia({ colorScheme: 'dark' });
  await openMail(page, tokenOf(info));
  await press(page, 'Compose');
  const body = page.locator('#cBody');
  const textColours = page.getByRole('group', { name: 'Text colour' });
  await body.fill('Habari');
  await body.selectText();
  await press(page, 'Text colour');
  await textColours.getByTitle('#e53935').click();
  await expect(body.locator('[color]')).toHaveCount(1);
  await press(page, 'Text colour');
  await press(page, 'Default');
  await expect(body.locator('[color], [style*=color]')).toHaveCount(0);

  await press(page, 'Link');
  // Capitals and a space in the scheme make sure that the refusal does not hang on one exact
  // spelling.
  await page.locator('.overlay-question input').fill('Java Script:alert(1)');
  await page.keyboard.press('Enter');
  await expect(page.getByText('This kind of link is not allowed.')).toBeVisible();
  await page.keyboard.press('Escape');
  // Collapses the selection to the end of the text, as dictated words would otherwise replace
  // "Habari".
  await body.press('End');
  await press(page, 'Dictate');
  await expect(page.getByText('Asante sana')).toBeVisible();
  await expect(page.locator('#sendCompose')).toBeDisabled();
  // Breaks off the first upload only. "Retry" sends the recording again, and the phrase has to
  // appear in the body once.
  await page.route('**/api/mail/ai/transcribe', (route) => route.abort(), { times: 1 });
  await press(page, 'Done');
  await press(page, 'Retry');
  await expect(body).toHaveText('HabariAsante sana');
  await expect(body.locator('a')).toHaveCount(0);

  await body.fill('Habari');
  await body.press('End');
  await page.keyboard.press('Enter');
  await page.keyboard.type('Bei');
  // Selects back to the start of the second line, which is just "Bei". The line break adds no
  // character to the text compared below, hence "HabariBei".
  await page.keyboard.press('Shift+Home');
  await press(page, 'Link');
  await page.locator('.overlay-question input').fill('kilimo.test');
  await page.keyboard.press('Enter');
  await expect(body.locator('a[href="https://kilimo.test"]')).toHaveText('Bei');
  // Typed straight after the link is made, these words must not become part of it.
  await page.keyboard.type(' mpya ');
  await expect(body.locator('a')).toHaveText('Bei');
  await press(page, 'Text colour');
  // Text and background offer the same colour under the same title, so the group has to be named.
  // #e53935 is rgb(229, 57, 53), which is what the selector for the highlight looks for below.
  await page.getByRole('group', { name: 'Background' }).getByTitle('#e53935').click();
  await page.keyboard.type('leo');
  await press(page, 'Text colour');
  await press(page, 'No highlight');
  await page.keyboard.type(' tu');
  await expect(body).toHaveText('HabariBei mpya leo tu');
  await expect(body.locator('[style*="background-color: rgb(229"]')).toHaveText('leo');

  await body.fill('Saruji');
  await press(page, 'Bulleted list');
  // Typed without another click, so the caret has to stay at the end of the line that has just
  // become a list item.
  await page.keyboard.type(' 40');
  await expect(body.locator('li')).toHaveText('Saruji 40');
});

test.describe('with fingers', () => {
  test.use({ hasTouch: true, viewport: PHONE });

  test('a swipe replies, and a pinch zooms the letter in its frame', async ({ page, company }) => {
    const { info, tokenOf } = hostedCompany(company.context);
    deliverLetter(company.context, info, { from: SUPPLIER, subject: 'Order 42', bodyHtml: '<p>Cement</p>'.repeat(9) });
    await openMail(page, tokenOf(info));
    // Playwright's own touchscreen can only tap. Moving fingers have to be sent through the
    // DevTools protocol, which ties this test to Chromium.
    const device = await page.context().newCDPSession(page);
    // Takes the x position of each finger at the start and at the end, so one number makes a swipe
    // and two make a pinch. The index serves as the finger's id, by which the browser links a move
    // to its start. The fingers stay 30 px below the target's upper edge.
    async function slide(target: Locator, from: number[], to: number[]) {
      const y = ((await target.boundingBox())?.y ?? 0) + 30;
      const at = (fingers: number[]) => fingers.map((x, id) => ({ x, y, id }));
      await device.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(from) });
      await device.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(to) });
      await device.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    }

    await slide(letterRow(page, 'Order 42'), [100], [220]);
    await expect(page.locator('#cSubject')).toHaveValue('Re: Order 42');
    await page.keyboard.press('Escape');
    await press(page, 'Discard');
    // On the sender's picture.
    await letterRow(page, 'Order 42').tap({ position: { x: 24, y: 30 } });
    // A height on the well shows that the letter has been fitted, so the pinch does not start on a
    // frame that is still changing its size.
    await expect(page.locator('.read-well')).toHaveAttribute('style', /height/);
    // The fingers start 50 px apart and end 100 px apart, which makes the scale of 2 expected
    // below.
    await slide(page.locator('#readFrame'), [150, 200], [125, 225]);
    await expect(page.locator('#readZoomHost > div')).toHaveAttribute('style', /scale\(2\)/);
  });
});

test('the desktop app gets a context menu, saves files itself, and previews no SVG', async ({ page, company }) => {
  const { info, tokenOf } = hostedCompany(company.context);
  // The name claims a PNG while the type says SVG, so the type has to decide that there is no
  // preview. The leading "../" must not reach the saved file's name.
  const attachments = [{ filename: '../logo.png', contentType: 'image/svg+xml', data: btoa('<svg/>') }];
  const bodyHtml = '<a href="https://supplier.test/pay">Pay</a>';
  deliverLetter(company.context, info, { from: SUPPLIER, subject: 'Logo', bodyHtml, attachments });
  await page.addInitScript(() => {
    // Answers with a Windows path made from the name it is given. The card is expected to show
    // "Documents/VexlaMail/logo.png", with forward slashes and without the part that leads to the
    // user's folder; a "../" left in the name would show up there.
    const saveBytes = ({ fileName }: { fileName: string }) =>
      Promise.resolve({ savePath: `C:\\Users\\Asha\\Documents\\VexlaMail\\${fileName}` });
    Object.assign(globalThis, { vexlaMailShell: { saveBytes } });
  });
  await openMail(page, tokenOf(info));
  await open(page, 'Logo');
  await expect(page.locator('.read-well')).toHaveAttribute('style', /height/);
  await page.frameLocator('#readFrame').getByText('Pay').click({ button: 'right' });
  await expect(page.getByRole('menuitem', { name: 'Copy link' })).toBeVisible();
  await page.keyboard.press('Escape');
  await press(page, 'Open ../logo.png');
  // Until it closes, the viewer shows the saved file's card too.
  await expect(page.locator('#root').getByText('Documents/VexlaMail/logo.png', { exact: true })).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a forward outlives unread signatures, an oversized file and a failed reload', async ({ page, company }) => {
  const { info, tokenOf } = hostedCompany(company.context);
  deliverLetter(company.context, info, { from: SUPPLIER, subject: 'Order 42', bodyText: 'Please confirm.' });
  await openMail(page, tokenOf(info));
  await open(page, 'Order 42');
  // Refuses until `unroute` is called, as no number of times is given.
  const refuse = (address: string) =>
    page.route(address, (route) => route.fulfill({ status: 409, json: { error: 'busy' } }));
  await refuse('**/mail/signatures');
  await press(page, 'Forward');
  await expect(page.getByRole('alert')).toHaveText('Your signatures could not be loaded.');
  // Lets the signatures load again, which the menu opened below depends on.
  await page.unroute('**/mail/signatures');

  const body = page.locator('#cBody');
  await body.focus();
  // Pastes through an event built inside the page, which needs neither the real clipboard nor a
  // permission. The text has to arrive without the class and the fixed position, by which a paste
  // could lay itself over the page.
  await body.evaluate((editor) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/html', '<b class="card" style="position:fixed">Asha</b>');
    editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData }));
  });
  await expect(body).toContainText('Asha');
  await expect(body.locator('.card, [style*=fixed]')).toHaveCount(0);
  await press(page, 'Signatures');
  // Turns the pasted text into the first signature, which is expected to become the default by
  // itself.
  await press(page, 'Save as signature');
  await expect(page.getByRole('button', { name: 'Use by default' })).toHaveAttribute('aria-pressed', 'true');
  await press(page, 'Signature 1');
  await expect(body.locator('.vx-sig')).toHaveText('--Asha');

  // From the disk, since handing 20 MB to the browser takes a busy machine too long.
  const files = [PDF, SHEET].map(({ name, buffer }) => {
    const file = test.info().outputPath(name);
    writeFileSync(file, buffer);
    return file;
  });
  // Truncating to a length beyond the end makes a file longer and fills it with zeros. One byte
  // over the limit is the smallest size that has to be refused.
  truncateSync(test.info().outputPath(PDF.name), MAX_FILE_BYTES + 1);
  // Both files are handed over in one go. The PDF is named as too large, while the sheet has to
  // stay attached, as the outbox shows at the end.
  await page.locator('#cFiles').setInputFiles(files);
  await expect(page.locator('#attachLimitSheet')).toContainText(PDF.name);
  await press(page, 'Dismiss');
  await page.locator('#cTo').fill('buyer@client.test');
  // Makes the list fail when it is loaded again after sending. The letter has gone out by then, so
  // the page still has to report success and close it.
  await refuse('**/messenger/messages?*');
  await press(page, 'Send');
  await expect(page.getByText('Message sent.')).toBeVisible();
  await expect(body).toBeHidden();
  expect(company.context.outbox.messages().at(-1)).toMatchObject({
    subject: 'Fwd: Order 42',
    attachments: [SHEET.name],
  });
});

test('a forwarded letter says that its files are left out, and attaches them at one press', async ({
  page,
  company,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  const attachments = [
    { filename: PDF.name, contentType: PDF.mimeType, data: PDF.buffer.toString('base64') },
    { filename: SHEET.name, contentType: SHEET.mimeType, data: SHEET.buffer.toString('base64') },
  ];
  deliverLetter(company.context, info, { from: SUPPLIER, subject: 'Prices', bodyText: 'See the files.', attachments });
  await openMail(page, tokenOf(info));
  await open(page, 'Prices');
  await press(page, 'Forward');
  // The names are part of the text, so the notice has to list both files in the order of the
  // letter.
  const notice = page.getByText("The letter's files are not attached: Quote.pdf, Prices.csv");
  await expect(notice).toBeVisible();
  await press(page, 'Save draft');
  await railLink(page, 'Drafts').click();
  await open(page, 'Fwd: Prices');
  // Opened again from the folder, the draft still has to know which letter its files belong to, or
  // "Attach them" would have nothing to fetch.
  await expect(notice).toBeVisible();
  await press(page, 'Attach them');
  await expect(page.getByText("The letter's files are not attached")).toBeHidden();
  await page.locator('#cTo').fill('buyer@client.test');
  await press(page, 'Send');
  await expect(page.getByText('Message sent.')).toBeVisible();
  expect(company.context.outbox.messages().at(-1)).toMatchObject({ attachments: [PDF.name, SHEET.name] });
});

test('an answer below the quote is read and quoted, and a quoted letter stays within its quote', async ({
  page,
  company,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  const bodyHtml = `<div>On Monday, Asha wrote:</div><blockquote type="cite">Is it ready?</blockquote>
    <p>Yes, since noon.</p><a href="https://x.test/">Map</a><button>Pay</button>
    <div style="position:/**/fixed;inset:0">Over</div><div style="position:relative;top:-700px;height:900px">Up</div>`;
  deliverLetter(company.context, info, { from: SUPPLIER, subject: 'Ready', bodyHtml });
  await openMail(page, tokenOf(info));
  await open(page, 'Ready');
  await expect(page.frameLocator('#readFrame').locator('body')).toContainText('Yes, since noon.');
  await press(page, 'Reply');
  const [body, quote] = [page.locator('#cBody'), page.locator('#cBody > .vx-cite')];
  await expect(quote).toContainText('Yes, since noon.');
  await expect(quote).not.toContainText('Pay');
  await expect(quote.getByRole('link', { name: 'Map' })).toHaveAttribute('target', '_blank');
  // Clicks near the top of the editor, where a box that had escaped from the quote would catch the
  // click. The typed words have to land outside the quote.
  await body.click({ position: { x: 200, y: 20 } });
  await page.keyboard.type('Thank you');
  await expect(quote).not.toContainText('Thank you');
});
