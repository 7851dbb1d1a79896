/*
 * Drives the connector's pages in a browser, from finding a client and placing an order to
 * purging, repricing and moving mailboxes. Each test begins with `hostAsha`, which connects the
 * company and adds the client; tests that need a service then call `order`, which books for record
 * 1001 and so depends on that client being the first. Several tests also read the server's
 * collections through the same company context, so a message on the page is not the only proof.
 * Where the moment matters, a route handler holds, drops or refuses a request, so that the state
 * in between can be checked.
 */
import type { Page, Route } from '@playwright/test';
import { press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { everydayLetters } from '#server/mail/demo-letters.ts';
import { addOldAccount } from '#server/outside/hosting/old-hosts.ts';
import { hostOrders } from '#server/outside/hosting/orders.ts';
import { addHostingClient, hostedServices, hostingClients } from '#server/outside/hosting/provider.ts';
import { hostAsha, ID, order } from './hosted-client.ts';

/**
 * Needs both `hostAsha` and `order` to have run, since it waits for a service row. That wait keeps
 * later steps from acting on a dialog that is still loading. `first()` is there because a client
 * may have two such rows, as in the purge test.
 */
async function openAsha(page: Page) {
  await page.goto('/whmcs-connector/?tab=clients');
  await page.getByText('Asha Mrisho').click();
  await expect(rowOf(page, 'Starter Hosting').first()).toBeVisible();
}

test('the search of the page finds a client', async ({ page, company }) => {
  await hostAsha(company);
  await page.goto('/whmcs-connector/?tab=settings');
  await expect(page.getByText('Install kit')).toBeVisible();
  await page.keyboard.press('Control+k');
  await page.getByRole('combobox', { name: 'Search pages, actions and records' }).fill('mrisho');
  await page.getByRole('option', { name: 'Asha Mrisho' }).click();
  await expect(topDialog(page).getByRole('heading', { name: 'Asha Mrisho' })).toBeVisible();
});

test('an order is placed once, and its immediate repeat is refused', async ({ page, company }) => {
  const domain = await hostAsha(company);
  await page.goto('/whmcs-connector/?tab=orders');
  // Both rounds fill in the same client, product and domain, and only the expected answer differs.
  // The domain is made once, before the loop: a new one in each round would make the second order
  // a different one.
  for (const outcome of ['Order #1001 placed. Invoice #1001', 'That exact order was just submitted']) {
    await press(page.locator('#tab-orders'), 'New Order');
    const form = topDialog(page);
    await form.getByRole('combobox', { name: 'Client' }).fill('Asha');
    await page.getByRole('option', { name: 'Asha' }).click();
    await choose(form.getByLabel('Product'), 'Starter Hosting');
    await form.getByLabel('Domain name').fill(domain);
    await press(form, 'Place order');
    await expect(page.getByText(outcome)).toBeVisible();
  }
  // The refusal has to hold on the server too: two submissions leave one stored order.
  expect(hostOrders.count(company.context)).toBe(1);
});

test('a tax number typed for one client does not go into another’s order', async ({ page, company }) => {
  await hostAsha(company);
  addHostingClient(company.context, {
    name: 'Baraka Juma',
    firstName: 'Baraka',
    lastName: 'Juma',
    email: 'b@juma.test',
  });
  await page.goto('/whmcs-connector/?tab=orders');
  await press(page.locator('#tab-orders'), 'New Order');
  const form = topDialog(page);
  // The option is matched by part of its name, so 'Asha' finds 'Asha Mrisho'. Picking again in the
  // same open form is what changes the client under a tax number that is already typed.
  const pick = async (name: string) => {
    await form.getByRole('combobox', { name: 'Client' }).fill(name);
    await page.getByRole('option', { name }).click();
  };
  await pick('Asha');
  await choose(form.getByLabel('Product'), 'Starter Hosting');
  await form.getByLabel('Company TIN').fill('111-222-333');
  await pick('Baraka');
  await expect(form.getByLabel('Company TIN')).toHaveValue('');
});

test('a refused termination keeps the order and the client, and a second run removes them', async ({
  page,
  company,
}) => {
  // The argument is awaited first, so the client exists by the time the order is posted for it.
  await order(company, await hostAsha(company));
  const { context, api } = company;
  // A second service, copied from the first under its own id, lets the purge fail halfway: only
  // 1002 is set to refuse its termination, while 1001 can be ended.
  hostedServices.insert(context, { ...hostedServices.get(context, ID), serviceId: '1002', domains: [] });
  await api.put('/api/hosting-sandbox/refusals', { refusals: [{ action: 'ModuleTerminate', recordId: '1002' }] });
  await openAsha(page);
  await topDialog(page).getByRole('button', { name: 'More actions' }).first().click();
  await page.getByRole('menuitem', { name: 'Purge client' }).click();
  await expect(topDialog(page)).toContainText('2 live services, 1 order, 1 login');
  await page.getByLabel('Type PURGE').fill('purge');
  await press(page, 'Run purge');
  // The emptied field shows that the refused run is over, so the counts below are not read too
  // early. It also means that the word must be typed again for the second run.
  await expect(page.getByLabel('Type PURGE')).toHaveValue('');
  expect([hostOrders.count(context), hostingClients.count(context)]).toEqual([1, 1]);

  // The list that is put replaces the one before, so an empty one lifts the refusal.
  await api.put('/api/hosting-sandbox/refusals', { refusals: [] });
  await page.getByLabel('Type PURGE').fill('purge');
  await press(page, 'Run purge');
  // No dialog at all may remain: the client's own has to close along with the one for the purge,
  // as its client is gone.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect([hostOrders.count(context), hostingClients.count(context)]).toEqual([0, 0]);
});

test('a command on a service asks before it drops what was typed', async ({ page, company }) => {
  await order(company, await hostAsha(company));
  await openAsha(page);
  await rowAction(rowOf(page, 'Starter Hosting'), 'Open');
  await topDialog(page).getByLabel('Notes').fill('Call before renewal');
  // Names match by part and without regard to case, so without `exact` this would also match a
  // button such as 'Unsuspend'.
  await topDialog(page).getByRole('button', { name: 'Suspend', exact: true }).click();
  await press(page, 'Keep editing');
  await expect(topDialog(page).getByLabel('Notes')).toHaveValue('Call before renewal');
  // Staying in the form must also mean that the command was never carried out, so the stored
  // status is checked as well as the text.
  expect(hostedServices.get(company.context, ID).status).toBe('Active');
});

test('a price that is corrected after a lost reply stays when the service is read again', async ({ page, company }) => {
  await order(company, await hostAsha(company));
  await openAsha(page);
  await rowAction(rowOf(page, 'Starter Hosting'), 'Open');
  const form = topDialog(page);
  const price = form.getByLabel('Recurring amount');
  await price.fill('1000000');
  // Holds back the second read of the service until the price has been corrected, which fixes an
  // order of events that would otherwise be left to chance.
  const corrected = Promise.withResolvers<void>();
  const loseReply = async (route: Route) => {
    // The request does reach the server, so 1,000,000 is saved there; only the reply is dropped.
    // Aborting without this fetch would test a save that never happened.
    await route.fetch();
    // Set up before the abort, because the page may read the service again as soon as the save
    // fails. The pattern matches `/services/1001`, with or without a query, but not
    // `/services/1001/details`.
    await page.route(/\/services\/\d+(\?|$)/, (read) => corrected.promise.then(() => read.continue()));
    await route.abort();
  };
  // Only the first save loses its reply; the second one passes through untouched.
  await page.route('**/details', loseReply, { times: 1 });
  await press(form, 'Save');
  await expect(form).toContainText('Network error');
  await price.fill('100000');
  // The wait starts before the read is released, as a response that came earlier would be missed.
  const isReadAgain = page.waitForResponse(/\/services\/\d+(\?|$)/);
  corrected.resolve();
  await isReadAgain;
  await press(form, 'Save');
  await expect(toastOf(page)).toContainText('updated in WHMCS');
  // Had the late read put the saved 1,000,000 back into the field, the second save would have
  // stored that instead of 100,000.
  expect(hostedServices.get(company.context, ID).recurringAmount).toBe(100_000);
});

test('a wrong amount is refused, and an upgrade is charged now', async ({ page, company }) => {
  await order(company, await hostAsha(company));
  await openAsha(page);
  await rowAction(rowOf(page, 'Starter Hosting'), 'Reprice');
  await page.getByLabel('Recurring amount').fill('-5');
  await press(topDialog(page), 'Save');
  await expect(topDialog(page)).toContainText('Enter a recurring amount of zero or more.');
  await page.getByLabel('Recurring amount').fill('100000');
  await press(topDialog(page), 'Save');
  await expect(rowOf(page, 'Starter Hosting')).toContainText('100,000');

  await rowAction(rowOf(page, 'Starter Hosting'), 'Change package');
  // The quote is held so that the first 'Apply' surely comes before the price is known and has to
  // be refused. Once it is released, the charge is expected to be ticked already, without a click.
  const price = Promise.withResolvers<void>();
  await page.route('**/package/quote', (route) => price.promise.then(() => route.continue()));
  await choose(page.getByLabel('New product'), 'Business Hosting');
  await press(page, 'Apply');
  await expect(topDialog(page)).toContainText('Wait for the price');
  price.resolve();
  await expect(page.getByLabel('Charge now')).toBeChecked();
  await press(page, 'Apply');
  await expect(toastOf(page)).toContainText('The service stays on Starter Hosting');
});

test('mailboxes are migrated once, and a new password is sent to the client', async ({ page, company }) => {
  const domain = await hostAsha(company);
  await order(company, domain);
  // Two mailboxes with 30 and 20 letters give the figures below: 2 queued and 50 copied.
  addOldAccount(
    company.context,
    { domain, username: 'duka', password: 'old-secret' },
    { info: everydayLetters(30, 0), sales: everydayLetters(20, 0) },
  );
  await page.goto('/whmcs-connector/?tab=email-migration');
  await page.getByLabel('Old email address').fill(`info@${domain}`);
  await page.getByLabel('Old cPanel username').fill('duka');
  await page.getByLabel('Old cPanel password').fill('old-secret');
  await press(page, 'Read its mailboxes');
  await expect(toastOf(page)).toContainText('2 queued.');
  await press(page, 'Start the migration');
  await expect(toastOf(page)).toContainText('Migration started for 2 mailboxes.');
  // The copying is done as due work, which the test runs itself after each start.
  company.runDueWork();
  await expect(topDialog(page)).toContainText('50 copied · 0 already there', { timeout: 10_000 });
  await page.keyboard.press('Escape');
  // The second run goes over the same 50 letters and must find them all there, which shows that
  // repeating a move doubles nothing.
  await rowAction(rowOf(page, '50 copied'), 'Run again');
  await expect(toastOf(page)).toContainText('Job started.');
  company.runDueWork();
  await expect(topDialog(page)).toContainText('0 copied · 50 already there', { timeout: 10_000 });

  await openAsha(page);
  await rowAction(rowOf(page, 'Starter Hosting'), 'Mailboxes');
  await page.getByRole('button', { name: 'Reset password' }).first().click();
  await press(page, 'Set password');
  await expect(page.getByLabel('Message')).toHaveValue(/password : .{14}\n/);
  // With WhatsApp off, the message is looked for among the SMS in the outbox, the newest first.
  await page.getByLabel('WhatsApp').uncheck();
  await press(topDialog(page), 'Send');
  await expect(toastOf(page)).toContainText('Message sent.');
  const sms = company.context.outbox.messages().findLast(({ channel }) => channel === 'sms');
  // The dot stops at the end of the line, so only the password is taken. If no message is found it
  // is empty, and the sign-in below cannot succeed.
  const [, password = ''] = /password : (.+)/.exec(sms?.text ?? '') ?? [];

  await page.goto('/mail/');
  await page.getByLabel('Email address').fill(`info@${domain}`);
  await press(page, 'Continue');
  await page.getByLabel('Mailbox password').fill(password);
  await press(page, 'Sign in');
  await expect(page.getByLabel('Sender name')).toBeVisible();
});

test("the next client's move takes neither the mailboxes nor the account of the last one", async ({
  page,
  company,
}) => {
  const first = await hostAsha(company);
  const second = `shule-${first}`;
  for (const [domain, username] of [
    [first, 'duka'],
    [second, 'shule'],
  ] as const) {
    await order(company, domain);
    addOldAccount(company.context, { domain, username, password: username }, { info: everydayLetters(1, 0) });
  }
  await page.goto('/whmcs-connector/?tab=email-migration');
  const resetsPasswords = page.getByLabel('Reset passwords on our server');
  // The listener only watches the requests and changes none. It is attached before the first
  // start, so both jobs are recorded.
  const jobs: { mailboxes: { sourceEmail: string }[]; destinationCpanelUser: string }[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/migrations/jobs/email')) jobs.push(request.postDataJSON());
  });

  // A domain that is corrected is no other client's.
  await page.getByLabel('Old email address').fill(`info@slip.${first}`);
  await page.getByLabel('Its password').fill('duka');
  await page.getByLabel('Old email address').fill(`info@${first}`);
  // Leaving the field completes the correction, so the password is checked after the page has had
  // its chance to clear it.
  await page.getByLabel('Old email address').blur();
  await expect(page.getByLabel('Its password')).toHaveValue('duka');

  // Ticked once, before the loop. Each start must untick it, so the choice made for the first move
  // does not carry over into the second.
  await resetsPasswords.check();
  for (const [domain, username] of [
    [first, 'duka'],
    [second, 'shule'],
  ] as const) {
    await page.getByLabel('Old email address').fill(`info@${domain}`);
    await page.getByLabel('Its password').fill(username);
    // In the second round this proves that the account found for the first domain has been
    // cleared.
    await expect(page.getByLabel('Our cPanel account')).toHaveValue('');
    await press(page, 'Look it up');
    await page.getByRole('button', { name: /^Create it on/ }).click();
    await expect(toastOf(page)).toContainText('created. Its password is in the queue');
    // Cells count from zero, so this is the third one. The password is read here to compare it
    // with the one that the job shows later.
    const password = await rowOf(page, `info@${domain}`).getByRole('cell').nth(2).innerText();
    expect(password).toHaveLength(16);
    await press(page, 'Start the migration');
    await expect(toastOf(page)).toContainText('Migration started for 1 mailbox.');
    await press(topDialog(page), 'Show passwords');
    await expect(topDialog(page)).toContainText(password);
    await page.keyboard.press('Escape');
    await expect(resetsPasswords).not.toBeChecked();
  }
  // One address in each job: the second start must not send the first mailbox again.
  expect(jobs.map(({ mailboxes }) => mailboxes.map(({ sourceEmail }) => sourceEmail))).toEqual([
    [`info@${first}`],
    [`info@${second}`],
  ]);
  // A set drops repeats, so a size of 2 means that the two jobs went to different accounts.
  expect(new Set(jobs.map(({ destinationCpanelUser }) => destinationCpanelUser)).size).toBe(2);

  await press(page, 'Start the migration');
  await expect(page.getByText('All mailboxes in the queue have been started.')).toBeVisible();
});

test('a mailbox goes into one job, also when half of the move is refused and corrected', async ({ page, company }) => {
  const domain = await hostAsha(company);
  await order(company, domain);
  addOldAccount(company.context, { domain, username: 'duka', password: 'duka' }, { info: [], sales: [] });
  const jobs: string[] = [];
  await page.route('**/migrations/jobs/email', (route) => {
    const { mailboxes, options } = route.request().postDataJSON();
    // Notes the address and the reset choice of each job, in the order in which they are sent.
    jobs.push(`${mailboxes[0].sourceEmail} ${options.resetExistingDestinationPasswords}`);
    // The count includes the request just noted, so the second is answered with 422 and never
    // reaches the server, while the first and third go on to it.
    return jobs.length === 2 ? route.fulfill({ status: 422, json: { message: 'Disk full.' } }) : route.continue();
  });
  await page.goto('/whmcs-connector/?tab=email-migration');
  await page.getByLabel('One a line: address, password').fill(`sales@${domain}, duka`);
  await press(page, 'Queue the list');
  await page.getByLabel('Old email address').fill(`info@${domain}`);
  await page.getByLabel('Its password').fill('duka');
  await press(page, 'Look it up');
  await page.getByRole('button', { name: /^Create it on/ }).click();
  await expect(rowOf(page, `info@${domain}`)).toContainText('created just now');
  await page.getByLabel('Reset passwords on our server').check();
  await press(page, 'Start the migration');
  await expect(page.getByText('Disk full.')).toBeVisible();
  await expect(rowOf(page, `sales@${domain}`).first()).toContainText('started');
  await page.getByLabel('Job label').fill('Asha');
  await press(page, 'Start the migration');
  await expect(toastOf(page)).toContainText('Migration started for 1 mailbox.');
  // One start makes two jobs here: the listed mailbox goes with the reset, the one created just
  // now without it, although the box was ticked. The retry sends only the refused one, so `sales`
  // appears once.
  expect(jobs).toEqual([`sales@${domain} true`, `info@${domain} false`, `info@${domain} false`]);
});

test('mailboxes of two clients that are moved together each find their own account', async ({ page, company }) => {
  const first = await hostAsha(company);
  const second = `shule-${first}`;
  for (const domain of [first, second]) {
    await order(company, domain);
    addOldAccount(company.context, { domain, username: 'duka', password: 'duka' }, { info: [] });
  }
  await page.goto('/whmcs-connector/?tab=email-migration');
  await page.getByLabel('Old email address').fill(`info@${second}`);
  await page.getByLabel('Its password').fill('duka');
  await press(page, 'Look it up');
  // The form now holds the account of the second domain. The list that follows also names a
  // mailbox of the first, which must not be moved into that account.
  await expect(page.getByLabel('Our cPanel account')).not.toHaveValue('');
  await page.getByLabel('One a line: address, password').fill(`info@${second}, duka\ninfo@${first}, duka`);
  await press(page, 'Queue the list');
  await press(page, 'Start the migration');
  await expect(topDialog(page).getByText('Completed', { exact: true })).toHaveCount(3);
});
