/*
 * Checks how new mail reaches someone who is not looking at it: browser notifications, a service
 * worker, and the phone and desktop apps. Native functions are played in the page, where calls are
 * recorded, and the tests read those records with callsOf. The playing has to be set up before the
 * mail page loads. Letters are delivered on the server during the test, and message numbers start
 * at 1 in each new inbox, which explains the numbers expected below. Before asserting that nothing
 * was announced, the tests wait for a sign that the letter was dealt with.
 */
import { SEEN } from '#contract/mail/letter.ts';
import { hostedCompany } from '#server/mail/testing/hosted-company.ts';
import { deliverLetter, flagLetters } from '#server/outside/hosting/letters.ts';
import { setTruePassword } from '#server/outside/hosting/mailboxes.ts';
import { expect, test } from '../harness/test.ts';
import { letterRow, openMail, press, railLink, signInByPassword } from './mail-page.ts';
import { callsOf, fire, playNotifications, playShell } from './stand-ins.ts';

const order = { from: '"Supplier Ltd" <orders@supplier.test>', subject: 'Order 42', bodyText: 'Forty bags.' };

test('a letter for a mailbox that is not on screen is announced once, and not on a second device', async ({
  page,
  browser,
  baseURL,
  company,
}) => {
  const { admin, accounts, info, tokenOf } = hostedCompany(company.context);
  for (const mailbox of [accounts, info])
    deliverLetter(company.context, mailbox, { from: 'a@b.test', subject: mailbox });
  // A context of its own has separate storage, so the server sees a second device of the same
  // administrator.
  const second = await (await browser.newContext({ baseURL })).newPage();
  for (const device of [second, page]) {
    await playNotifications(device);
    await openMail(device, tokenOf(admin));
    // Both mailboxes are opened on both devices so that their first letters are already known.
    // Accounts comes last and stays on screen, which leaves info as the one to be announced.
    for (const mailbox of [info, accounts]) {
      await device.goto(`/mail/?openMailbox=${mailbox}`);
      await expect(letterRow(device, mailbox)).toBeVisible();
    }
  }
  // Leaving the app keeps the second device idle while Order 42 arrives.
  await second.goto('about:blank');

  // The wait starts before the delivery, or the reply could be missed. Info already holds letter
  // 1, so Order 42 is number 2, and this reply means the server has noted it as dealt with.
  const shared = page.waitForResponse((reply) => reply.request().postData()?.includes('"lastUid":2') ?? false);
  deliverLetter(company.context, info, order);
  await shared;
  expect(await callsOf(page, 'Notification')).toEqual([{ title: 'Supplier Ltd', body: 'Order 42' }]);

  // The mailbox on screen follows arrivals and flags, without a notification.
  const { uid } = deliverLetter(company.context, accounts, { from: 'bank@bank.test', subject: 'Statement' });
  await expect(letterRow(page, 'Statement')).toBeVisible();
  // The label and its count are joined in the text: the first letter and the statement are both
  // unread, hence 2.
  await expect(railLink(page, 'Inbox')).toHaveText('Inbox2');
  flagLetters(company.context, { mailbox: accounts, folder: 'INBOX' }, [uid], { add: [SEEN], remove: [] });
  await expect(railLink(page, 'Inbox')).toHaveText('Inbox1');
  expect(await callsOf(page, 'Notification')).toHaveLength(1);
  await page.close();

  deliverLetter(company.context, info, { ...order, subject: 'Order 43' });
  await second.goto('/mail/');
  // The full list is compared, so Order 42 turning up here as well would fail. The first page was
  // closed so that it could not deal with Order 43 itself.
  await expect.poll(() => callsOf(second, 'Notification')).toEqual([{ title: 'Supplier Ltd', body: 'Order 43' }]);
  await second.context().close();
});

test.describe('with the worker', () => {
  test.use({ serviceWorkers: 'allow' });

  test("an alert's link opens its letter across sign-in, and a click reaches the open page", async ({
    page,
    context,
    company,
  }) => {
    const { info } = hostedCompany(company.context);
    deliverLetter(company.context, info, order);
    deliverLetter(company.context, info, { ...order, subject: 'Order 43', bodyText: 'Ten more.' });
    // Listening starts before the page loads, since the worker may start during the load.
    const started = context.waitForEvent('serviceworker');
    await page.goto(`/mail/?openMailbox=${encodeURIComponent(info)}&folder=INBOX&uid=1`);
    await signInByPassword(page, info);
    await expect(page.getByRole('article')).toContainText('Forty bags.');
    // The address must lose its parameters once the letter is open.
    await expect(page).toHaveURL('/mail/');

    const worker = await started;
    await worker.evaluate(
      (data) => {
        const notification = { data, close() {} };
        // A plain Event has neither a notification nor waitUntil, so both are attached by hand.
        // Failures are swallowed because a browser may refuse to focus a window when no real click
        // took place.
        const waitUntil = (work: Promise<unknown>) => work.catch(() => {});
        dispatchEvent(Object.assign(new Event('notificationclick'), { notification, waitUntil }));
      },
      { mailbox: info, uid: 2 },
    );
    await expect(page.getByRole('article')).toContainText('Ten more.');
  });
});

test('a refused password pauses the checks for 60 s, then 120 s, until the right one is given', async ({
  page,
  company,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  // The clock has to be installed before the page loads, so that the page's timers are made on it.
  await page.clock.install();
  // Counted in the page, so that each is known as soon as the clock has moved.
  await page.addInitScript(() => {
    globalThis.deviceCalls = [];
    const send = fetch;
    // Wraps fetch to note the calls that look for new mail, then passes every call on unchanged.
    // The entries go in the list that callsOf reads, under the name "check".
    globalThis.fetch = (address, options) => {
      if (typeof address === 'string' && /messenger\/(stream|snapshot|latest)/.test(address))
        deviceCalls.push(['check', address]);
      return send(address, options);
    };
  });
  const streaming = page.waitForResponse('**/messenger/stream?*');
  await openMail(page, tokenOf(info));
  await streaming;
  // Moves ten seconds ahead of the page's present time, as the clock can't be paused in the past,
  // and then holds it. From here time passes only through runFor.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000));
  setTruePassword(company.context, info, 'another-password');

  const strip = page.getByRole('alert');
  for (const pauseMs of [60_000, 120_000]) {
    await expect(strip).toContainText('Enter the correct password');
    // The strip is dismissed so that its return in the next round proves a new check was made and
    // refused.
    await strip.getByRole('button', { name: 'Dismiss' }).click();
    const checks = (await callsOf(page, 'check')).length;
    // Stops one millisecond short: after 59,999 ms, then 119,999 ms, there must be no further
    // check. The last millisecond below completes the pause.
    await page.clock.runFor(pauseMs - 1);
    expect(await callsOf(page, 'check')).toHaveLength(checks);
    await page.clock.runFor(1);
  }

  // Time has to run again, or timers behind the saving and later checks would stay still.
  await page.clock.resume();
  await press(page, 'Enter the correct password');
  await page.locator('#pwValue').fill('another-password');
  await press(page, 'Save');
  await expect(page.getByText('This folder is empty')).toBeVisible();
  await expect(page.getByText('Mailbox connected.')).toBeVisible();
  deliverLetter(company.context, info, order);
  await expect(letterRow(page, 'Order 42')).toBeVisible();
});

test('the phone app restores the session, watches the inbox, and is stopped at sign-out', async ({
  page,
  company,
  baseURL,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  const token = tokenOf(info);
  deliverLetter(company.context, info, order);
  await playShell(page, 'phone', {
    getSession: { token },
    configurePush: { ready: true },
    startInboxWatch: { running: true },
    consumeOpenTarget: {},
    ...Object.fromEntries(
      ['setSession', 'clearInboxDelivery', 'setUnreadCount', 'minimizeApp'].map((name) => [name, {}]),
    ),
  });
  // Polls the newest call of that name. Before the first call the value is undefined, and the poll
  // goes on trying.
  const lastCall = (name: string) => expect.poll(async () => (await callsOf(page, name)).at(-1));
  await page.goto('/mail/');
  await lastCall('startInboxWatch').toEqual({ origin: baseURL, token, mailboxes: [info], active: true });
  await lastCall('setUnreadCount').toEqual({ count: 1 });
  // Push is reported as ready above, yet the app must not set it up without being asked.
  expect(await callsOf(page, 'configurePush')).toEqual([]);

  // The phone hands over the letter as JSON text with its number as a string, and the page has to
  // cope with both.
  await fire(page, 'openMail', { value: { extra: JSON.stringify({ mailbox: info, uid: '1' }) } });
  await expect(page.getByRole('article')).toContainText('Forty bags.');
  await fire(page, 'backButton', {});
  await expect(letterRow(page, 'Order 42')).toBeVisible();
  // The first press closed the letter. With the list showing there is nothing left to close, so
  // this one minimizes the app.
  await fire(page, 'backButton', {});
  expect(await callsOf(page, 'minimizeApp')).toHaveLength(1);

  await railLink(page, 'Settings').click();
  await press(page, 'Sign out');
  await page.locator('#confirmSignOut').click();
  await lastCall('setSession').toEqual({ token: '' });
  expect(await callsOf(page, 'clearInboxDelivery')).toHaveLength(1);
});

test('an old phone app is held at the update gate', async ({ page }) => {
  const downloadUrl = 'https://files.test/Vexla_Mail.apk';
  await page.route('**/shell-version.json?*', (route) => route.fulfill({ json: { android: '1.5.0', downloadUrl } }));
  await playShell(page, 'phone', {
    getInfo: { version: '1.4.0' },
    downloadAndInstall: { status: 'permission_required' },
    openInstaller: {},
  });
  await page.goto('/mail/');
  await expect(page.locator('#vml-shell-update')).toContainText('1.4.0 → 1.5.0');
  await press(page, 'Update now');
  await press(page, 'Continue installation');
  await expect(page.getByRole('button', { name: 'Installer opened' })).toBeDisabled();
  // One call in all: continuing after the permission was asked for opens the installer and does
  // not download again.
  expect(await callsOf(page, 'downloadAndInstall')).toEqual([{ url: downloadUrl }]);
});

test('the desktop app shows the notices, until they are muted', async ({ page, company }) => {
  const { info, tokenOf } = hostedCompany(company.context);
  await playShell(page, 'desktop', { getNotifyPermission: 'granted', showNotification: {}, watchInbox: {} });
  await openMail(page, tokenOf(info));
  await expect(page.getByText('This folder is empty')).toBeVisible();
  await press(page, 'Send a test');
  await press(page, 'It works');
  await railLink(page, 'Settings').click();

  deliverLetter(company.context, info, order);
  // The inbox was empty, so this letter is number 1, which shows in both the tag and the uid.
  const notice = { title: 'Supplier Ltd', body: 'Order 42', tag: `vexla-mail-${info}-1`, mailbox: info, uid: 1 };
  await expect.poll(() => callsOf(page, 'showNotification')).toMatchObject([{ title: 'Vexla Mail' }, notice]);

  await page.getByRole('switch').uncheck();
  // Letter 2 must be accounted for before the calls are counted. Otherwise a count of 2, the test
  // notice and the first letter, could pass simply because the page had not noticed the new one.
  const accounted = page.waitForRequest((request) => request.postData()?.includes('"lastUid":2') ?? false);
  deliverLetter(company.context, info, order);
  await accounted;
  expect(await callsOf(page, 'showNotification')).toHaveLength(2);
  // Muting also hands the desktop app an empty token and no mailboxes, which ends its own watch.
  expect((await callsOf(page, 'watchInbox')).at(-1)).toMatchObject({ token: '', mailboxes: [] });
});
