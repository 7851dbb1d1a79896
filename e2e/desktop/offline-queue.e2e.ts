/*
 * Tests that writes made offline are queued in the browser, replayed later and reported when
 * refused, and that live topics can be added one by one. The helpers drive the page's `VexlaNet`
 * and read the result straight from the server's customer book, so a test compares what was queued
 * with what was really saved. Route handlers on the customers address decide when a replay may get
 * through. Playwright tries the newest matching route first, so a later handler overrides an
 * earlier one.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '#e2e/harness/test.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { announce } from '#server/platform/live-events.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { followTopic, heardEvents, requestLayerLoaded } from './request-layer.ts';

const CUSTOMERS = '**/api/accounting/customers';

const savedNames = ({ context }: SignedIn) => customers.list(context).map(({ displayName }) => displayName);

async function open(page: Page): Promise<void> {
  await page.goto('/dashboard/');
  await requestLayerLoaded(page);
}

async function goOffline(page: Page): Promise<void> {
  await page.context().setOffline(true);
  // The browser goes offline before the request layer has noticed; a write sent in between might
  // not be queued.
  await page.waitForFunction(() => !VexlaNet.getState().online);
}

function addCustomers(page: Page, names: string[], headers = {}): Promise<void> {
  return page.evaluate(
    async (batch) => {
      // Awaiting each request in turn fixes the order in which the writes enter the queue.
      for (const displayName of batch.names) {
        await VexlaNet.request('/api/accounting/customers', {
          method: 'POST',
          body: { displayName },
          headers: batch.headers,
        });
      }
    },
    { names, headers },
  );
}

/** Loads the page afresh without its queue getting a word in, as after closing the app while offline. */
async function reopen(page: Page): Promise<void> {
  // The block must be in place before the connection returns, or the queue could start sending at
  // once. It stays until a test unroutes it or adds a newer handler.
  await page.context().route(CUSTOMERS, (route) => route.abort());
  await page.context().setOffline(false);
  await open(page);
}

test('200 writes made offline arrive once each and in order, through reloads, two tabs and lost replies', async ({
  page,
  context,
  company,
}) => {
  // Some 250 requests, one after another.
  test.slow();
  // 37 and 200 share no factor, so each number from 0 to 199 occurs once, but out of order: 0, 37,
  // 74, 111, 148, 185, 22. A list sorted by name would therefore not pass for one in order of
  // arrival.
  const names = Array.from({ length: 200 }, (_, index) => `Mteja ${(index * 37) % 200}`);
  // The second half is queued after a reload, so the first must have outlived its page.
  for (const half of [names.slice(0, 100), names.slice(100)]) {
    await reopen(page);
    await goOffline(page);
    await addCustomers(page, half);
  }
  await expect(page.getByText('Changes waiting to be sent: 200')).toBeVisible();
  await reopen(page);
  const secondTab = await context.newPage();
  await open(secondTab);

  let sent = 0;
  await context.route(CUSTOMERS, async (route) => {
    // The server handles the write before the reply is dropped. For the 60th, 120th and 180th
    // request the page cannot know that its write was saved, and has to send it again.
    const response = await route.fetch();
    sent += 1;
    await (sent % 60 === 0 ? route.abort() : route.fulfill({ response })).catch(() => {});
  });
  // `void` lets `evaluate` return without waiting for the drain, so both tabs are sending at once.
  await Promise.all([page, secondTab].map((tab) => tab.evaluate(() => void VexlaNet.drainQueue())));
  // Passing 70 means that the first lost reply, at 60, lies behind; the page is then reloaded in
  // the middle of the drain.
  await expect.poll(() => sent, { timeout: 60_000 }).toBeGreaterThan(70);
  await open(page);

  await expect.poll(() => savedNames(company), { timeout: 60_000 }).toEqual(names);
  await expect(page.getByText('Changes waiting')).toBeHidden();
  // A write applied twice would have been refused for its name.
  await expect(page.getByText('were not saved')).toBeHidden();
});

test('a write waits for its own member and a good session, keeps its branch, and holds no token', async ({
  page,
  context,
  company,
  server,
}) => {
  await open(page);
  await goOffline(page);
  await addCustomers(page, ['Mama Neema'], { Authorization: `Bearer ${company.token}` });
  const stored = JSON.stringify(await context.storageState({ indexedDB: true }));
  // Cut to the part from the IndexedDB key on, so a match in local storage does not count. The
  // header is then searched for in the whole state.
  expect(stored.slice(stored.indexOf('"indexedDB"'))).toContain('Mama Neema');
  expect(stored).not.toContain(`Bearer ${company.token}`);

  async function becomeAndDrain(member: SignedIn) {
    const reply = { ...(await member.api.get('/api/auth/session')), token: member.token };
    await page.evaluate(
      `VexlaAuth.saveAuth(${JSON.stringify(reply)}), VexlaAuth.setActiveBranch('${member.branchId}')`,
    );
    // Asks again until a drain reports true, since an earlier one may still be in the way.
    await expect.poll(() => page.evaluate(() => VexlaNet.drainQueue())).toBe(true);
  }

  await reopen(page);
  const stranger = server.createCompany();
  // First drained with the block from `reopen` still in place, then without it. In neither case
  // may the write land in the stranger's books.
  await becomeAndDrain(stranger);
  await context.unroute(CUSTOMERS);
  await becomeAndDrain(stranger);
  expect(savedNames(stranger)).toEqual([]);

  // A rejected session must leave the write in the queue, so the count stays at 1.
  await context.route(CUSTOMERS, (route) => route.fulfill({ status: 401, json: { error: 'unauthorized' } }));
  await becomeAndDrain(company);
  await expect(page.getByText('Changes waiting to be sent: 1')).toBeVisible();

  // Listens before the route is opened, so the replay cannot slip past.
  const replayed = page.waitForResponse((response) => response.ok() && response.url().endsWith('/customers'));
  await context.unroute(CUSTOMERS);
  await becomeAndDrain(company);
  expect(savedNames(company)).toEqual(['Mama Neema']);
  // This branch was made active just before the drain. Finding it on the request would mean the
  // write took its branch when sent, not when queued.
  expect(await (await replayed).request().headerValue('x-active-branch')).not.toBe(company.branchId);
});

test('a refused write is reported until it has been seen, and does not hold up the next', async ({ page, company }) => {
  await open(page);
  await goOffline(page);
  // The repeated name is refused, while the third write still has to arrive: three queued, two
  // saved, one reported.
  await addCustomers(page, ['Duka la Juma', 'Duka la Juma', 'Mama Neema']);
  const upload = page.evaluate(() => VexlaNet.request('/api/files', { method: 'POST', body: new FormData() }));
  await expect(upload).rejects.toThrow('FormData uploads are not queued offline');
  const signOut = page.evaluate(() => VexlaNet.request('/api/auth/logout', { method: 'POST' }));
  await expect(signOut).rejects.toThrow('This action needs an internet connection');

  await page.context().setOffline(false);
  const notice = page.getByRole('alert').filter({ hasText: 'Changes made offline that were not saved: 1' });
  await expect(notice).toContainText('Duka la Juma');
  expect(savedNames(company)).toEqual(['Duka la Juma', 'Mama Neema']);
  // The notice must survive a reload, as nobody has dismissed it yet.
  await page.reload();
  await notice.getByRole('button', { name: 'Dismiss' }).click();
  await expect(notice).toBeHidden();
});

test('a topic that is subscribed later is heard too', async ({ page, company }) => {
  await open(page);
  await followTopic(page, 'invoice');
  await followTopic(page, 'stock');
  // `payroll` has no subscriber and must be missing from what was heard.
  for (const topic of ['invoice', 'payroll', 'stock']) announce(company.context, topic, 'changed');
  await expect.poll(() => heardEvents(page)).toEqual(['events.invoice.changed', 'events.stock.changed']);
});
