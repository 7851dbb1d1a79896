/*
 * Follows people into the mail app and through its account screens: signing in by code or
 * password, creating a mailbox, supplying passwords, connecting and disconnecting, and losing a
 * session. Each test first sets up a hosted company on the server side, then acts through the
 * page. Where the page must meet trouble, the test changes the host's password, ends the session
 * behind the page's back or intercepts requests. Such changes come after the page has loaded its
 * state, since the point is how it copes with finding them out.
 */
import type { Page } from '@playwright/test';
import { hostedCompany } from '#server/mail/testing/hosted-company.ts';
import { deliverLetter } from '#server/outside/hosting/letters.ts';
import { addHostMailbox, setTruePassword } from '#server/outside/hosting/mailboxes.ts';
import { expect, test } from '../harness/test.ts';
import { connectOutsideAccount, letterRow, openMail, press, railLink, signInByPassword } from './mail-page.ts';

async function mailboxAction(page: Page, address: string, action: string) {
  await page.getByRole('listitem').filter({ hasText: address }).getByRole('button', { name: 'More actions' }).click();
  // The menu is looked up on the whole page and not in the row. The name matches on part of the
  // text, which is why a caller can pass just "password".
  await page.getByRole('menuitem', { name: action }).click();
}

async function identify(page: Page, address: string) {
  await page.getByLabel('Email address').fill(address);
  await press(page, 'Continue');
}

test("the administrator creates a mailbox, and its user finds nothing of the administrator's", async ({
  page,
  company,
}) => {
  const { admin, accounts, domain } = hostedCompany(company.context);
  deliverLetter(company.context, accounts, { from: 'bank@bank.test', subject: 'Payroll run' });
  const suiteHeaders: string[] = [];
  page.on('request', (request) => {
    // Names and values are flattened into one list, so the suite's token is caught under whatever
    // header it travels. The listener is added before the first page load, and the list must still
    // be empty at the end of the test.
    const headers = Object.entries(request.headers()).flat();
    suiteHeaders.push(...headers.filter((text) => text.includes(company.token) || /^x-(active|csrf|vexla)/.test(text)));
  });

  await page.goto('/mail/');
  await identify(page, admin);
  await press(page, 'Use digit boxes');
  // The code is the first run of six digits in the newest outgoing message, which exists once the
  // address has been submitted. All six go into the first box, and the page has to spread them.
  await page.getByLabel('Digit 1').fill(/\d{6}/.exec(company.context.outbox.messages().at(-1)?.text ?? '')?.[0] ?? '');
  // The request does reach the server, but its answer is dropped, once. The second press sends the
  // same code again, so a code already accepted must still let the same person in.
  await page.route('**/otp/verify', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(page, 'Sign in');
  await expect(page.getByRole('alert')).toContainText('could not be reached');
  await press(page, 'Sign in');
  await expect(letterRow(page, 'Payroll run')).toBeVisible();

  await railLink(page, 'Accounts').click();
  await press(page, 'Create mailbox');
  // The whole address with a capital is typed where just the first part is asked for. The mailbox
  // must still come out as sales@ the domain, as the next step looks it up.
  await page.getByLabel('Name before the @').fill(`Sales@${domain}`);
  await press(page, 'Generate a strong password');
  await press(page, 'Create mailbox');
  await mailboxAction(page, `sales@${domain}`, 'View password');
  // The password was generated, so this is where the test learns it for signing in as the new user
  // below.
  const password = await page.locator('#revealPwValue').inputValue();
  await press(page, 'Close');

  await railLink(page, 'Settings').click();
  await press(page, 'Theme');
  await press(page, 'Sign out');
  await page.locator('#confirmSignOut').click();
  await expect(page.getByLabel('Email address')).toBeEmpty();
  // Gathers database names and session keys that mention mail. It is polled because clearing them
  // may finish after the sign-in form appears.
  const keptMail = async () =>
    [...(await indexedDB.databases()).map(({ name }) => name), ...Object.keys(sessionStorage)].filter((name) =>
      name?.includes('mail'),
    );
  await expect.poll(() => page.evaluate(keptMail)).toEqual([]);
  // Signing out of mail must leave the suite's own session and theme alone, although both apps
  // share this origin's storage.
  expect(await page.evaluate(() => [localStorage['vexla-auth-token'], localStorage['vexla-theme']])).toEqual([
    company.token,
    'dark',
  ]);

  await identify(page, `sales@${domain}`);
  await page.getByLabel('Mailbox password').fill(password);
  await press(page, 'Sign in');
  await page.getByLabel('Sender name').fill('Shop Sales');
  await press(page, 'Open my inbox');
  await expect(page.getByText('This folder is empty')).toBeVisible();
  await expect(page.locator('#whoChip')).toContainText('Shop Sales');
  await expect(railLink(page, 'Services')).toBeHidden();
  await page.locator('#langBtn').click();
  await page.reload();
  await expect(page.getByText('Folda hii ni tupu')).toBeVisible();
  // The choice outlives the reload, yet must not be written under the suite's language key.
  expect(await page.evaluate(() => localStorage['vexla-lang'])).not.toBe('sw');
  expect(suiteHeaders).toEqual([]);
});

test('asks for a missing password unprompted, and for a stale one in the strip', async ({ page, company }) => {
  const { admin, domain, whmcsServiceId, tokenOf } = hostedCompany(company.context);
  const address = `a@${domain}`;
  // The mailbox is made at the host directly, so the app has no password for it and has to ask as
  // soon as it is chosen.
  addHostMailbox(company.context, { address, serviceId: String(whmcsServiceId), password: 'first-password' });
  deliverLetter(company.context, address, { from: 'a@b.test', subject: 'Welcome' });
  await openMail(page, tokenOf(admin));
  await page.locator('#whoChip').click();
  await press(page, 'a');

  async function givePassword(password: string) {
    await page.locator('#pwValue').fill(password);
    await press(page, 'Save');
  }
  // A refusal leaves the sheet open, so the next call fills the same field again.
  await givePassword('wrong');
  await expect(page.getByRole('dialog')).toContainText('refused the password');
  await givePassword('first-password');
  await expect(letterRow(page, 'Welcome')).toBeVisible();

  // The password that the app has just stored no longer fits. This time the notice waits in the
  // strip until it is pressed.
  setTruePassword(company.context, address, 'second-password');
  await press(page, 'Refresh');
  await press(page, 'Enter the correct password');
  await givePassword('second-password');
  await expect(page.getByText('Mailbox connected.')).toBeVisible();
});

test('connects an outside account, and never reports a failed disconnect as done', async ({ page, company }) => {
  const { info, tokenOf } = hostedCompany(company.context);
  await openMail(page, tokenOf(info));
  await railLink(page, 'Accounts').click();
  await press(page, 'Add another account');
  await identify(page, 'asha@elsewhere.test');
  await page.locator('#extPass').fill('outside-password');
  await press(page, 'Connect');
  await expect(letterRow(page, 'This account is a sandbox')).toBeVisible();

  await railLink(page, 'Accounts').click();
  const writes = /\/api\/mail\/(prefs|mailboxes\/stow)/;
  await page.route(writes, (route) =>
    route.fulfill({ contentType: 'text/html', body: '<h1>Sign in to the Wi-Fi</h1>' }),
  );
  await mailboxAction(page, info, 'Disconnect');
  await expect(page.getByRole('alert')).toContainText('could not be reached');
  await expect(page.getByText('Disconnected')).toBeHidden();
  await page.unroute(writes);
  await mailboxAction(page, info, 'Disconnect');
  await expect(page.getByText('Disconnected', { exact: true })).toBeVisible();
  await mailboxAction(page, 'asha@elsewhere.test', 'Remove account');
  await expect(page.getByText('Account removed.')).toBeVisible();
});

test("an administrator's hosted mailboxes open before an outside account, the default one first", async ({
  page,
  company,
}) => {
  const { admin, accounts, info, tokenOf } = hostedCompany(company.context);
  for (const mailbox of [accounts, info])
    deliverLetter(company.context, mailbox, { from: 'a@b.test', subject: mailbox });
  const token = tokenOf(admin);
  await connectOutsideAccount(page, token);
  await openMail(page, token);
  await expect(letterRow(page, accounts)).toBeVisible();

  const headers = { Authorization: `Bearer ${token}` };
  await page.request.post('/api/mail/prefs', { data: { defaultMailbox: info }, headers });
  // With the tab's session storage emptied, the reload can't go by anything kept there, and the
  // switch from accounts to info must come from the saved default.
  await page.evaluate(() => sessionStorage.clear());
  await page.reload();
  await expect(letterRow(page, info)).toBeVisible();
});

test('a session that the server ends leads to sign-in, and then back to the password sheet', async ({
  page,
  company,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  const token = tokenOf(info);
  await openMail(page, token);
  await railLink(page, 'Accounts').click();
  await mailboxAction(page, info, 'password');
  await page.locator('#pwValue').fill('never-stored-1');
  // The session is ended by a request outside the page, which therefore still believes it is
  // signed in. Pressing Enter is how it finds out, with the password sheet open.
  await page.request.post('/api/mail/auth/logout', { data: {}, headers: { Authorization: `Bearer ${token}` } });
  await page.locator('#pwValue').press('Enter');

  await signInByPassword(page, info);
  await expect(page.getByRole('dialog').getByLabel('Set a new password')).toBeChecked();
});
