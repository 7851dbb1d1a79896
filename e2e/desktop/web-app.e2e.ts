/*
 * Drives the web app in a real browser through its service worker: opening pages offline, keeping
 * API replies per session, and taking up a newly published build. Each test runs against a private
 * copy of the built site behind its own server, so it can rewrite `sw.js`, delete assets or close
 * the server without disturbing another test. The update tests open a page, wait until the worker
 * holds it, let the page finish its own look for a newer version, and only then publish. The
 * helpers poll caches and sessionStorage inside the page for this, since a publication made too
 * early would race with requests still on their way.
 */
import { appendFileSync, cpSync, globSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { press } from '#e2e/harness/controls.ts';
import { storeSession } from '#e2e/harness/sign-in.ts';
import { test as base, expect, WEB_DIR } from '#e2e/harness/test.ts';
import { planCardHolders } from '#server/solvane/testing/card-holders.ts';
import { type RunningServer, startServer } from '#server/start-server.ts';

/** A site of the journey's own, which it may change and switch off. */
const test = base.extend<{ site: RunningServer & { webDir: string } }>({
  // oxlint-disable-next-line no-empty-pattern -- Playwright reads a fixture's needs from this pattern
  async site({}, provide) {
    const webDir = mkdtempSync(path.join(tmpdir(), 'vexla-site-'));
    cpSync(WEB_DIR, webDir, { recursive: true });
    // Port 0 asks the system for a free port, so sites that run side by side cannot collide;
    // `baseURL` then takes the address from the running server.
    const server = await startServer({ port: 0, webDir });
    let closing: Promise<void> | undefined;
    // Several tests close the site themselves to play an outage, and the teardown closes it again.
    // Keeping the first promise makes the second call wait for the same shutdown instead of
    // starting another.
    const close = () => (closing ??= server.close());
    await provide({ ...server, webDir, close });
    await close();
    rmSync(webDir, { recursive: true });
  },
  // The browser context needs `baseURL`, so a test that does not name `site`, like the install
  // link one at the end, still gets a server of its own.
  baseURL: ({ site }, provide) => provide(site.url),
});

// If workers were blocked, no controller would ever appear and `keptByWorker` would poll until it
// timed out.
test.use({ serviceWorkers: 'allow' });

/** Waits until the worker controls the page and has every script and style that the page has loaded. */
async function keptByWorker(page: Page): Promise<void> {
  const isKept = () =>
    page.evaluate(async () => {
      // Only addresses that end in `.js` or `.css` are counted, so images and API replies are not
      // waited for. The list is read afresh on each poll, which brings in files that loaded late.
      const files = performance.getEntriesByType('resource').filter(({ name }) => /\.(js|css)$/.test(name));
      const copies = [location.pathname, ...files.map(({ name }) => name)].map((file) =>
        caches.match(file, { ignoreVary: true }),
      );
      // A file without a copy gives `undefined`, which fails `every(Boolean)` and keeps the poll
      // going.
      return navigator.serviceWorker.controller !== null && (await Promise.all(copies)).every(Boolean);
    });
  await expect.poll(isKept).toBe(true);
}

/** A little after it has opened, the page looks for a newer version of itself. The page's clock must be installed. */
async function firstLookEnds(page: Page): Promise<void> {
  await page.clock.fastForward(3000);
  await hasLooked(page);
}

async function hasLooked(page: Page): Promise<void> {
  // The key names are joined into one string in which the prefix must occur three times, so with
  // two such keys the wait goes on. sessionStorage belongs to one window, so each window has to be
  // waited for separately.
  await expect.poll(() => page.evaluate(() => Object.keys(sessionStorage).join())).toMatch(/(vexla-web-etag.*){3}/);
}

const cachedReplies = (page: Page) => page.evaluate(async () => (await (await caches.open('vexla-api')).keys()).length);

test('a page opens with the network off after its very first visit', async ({ page, context, site }) => {
  await storeSession(context, site.url, site.createCompany());
  // Counted from before the first visit, so a reload set off by the worker taking control would
  // make it 2.
  let loads = 0;
  page.on('load', () => (loads += 1));
  await page.goto('/dashboard/');
  await keptByWorker(page);
  expect(loads).toBe(1);

  // With both the server and the browser's network off, whatever shows next comes from what the
  // browser has kept. The query below was not part of the first visit, so the copy must be found
  // without it.
  await site.close();
  await context.setOffline(true);
  await page.goto('/dashboard/?tab=overview');
  await expect(page.getByRole('main').getByRole('heading').first()).toBeVisible();

  // One that was never opened leads, by way of the root page, to one that was.
  await page.goto('/consent/', { waitUntil: 'commit' });
  // The navigation above settles at commit, before the page has led anywhere, so this assertion
  // does the waiting for the final address.
  await expect(page).toHaveURL('/dashboard/index.html');
});

test('a page that was never opened says so where the dashboard was never opened either', async ({
  page,
  context,
  site,
}) => {
  await storeSession(context, site.url, site.createCompany());
  await page.goto('/inventory/');
  await keptByWorker(page);
  // The page alone is kept, since this one looks for a newer version of it.
  await expect.poll(() => page.evaluate(async () => Boolean(await caches.match('/dashboard/')))).toBe(true);
  await site.close();
  await context.setOffline(true);
  // A copy of the dashboard's page is in the cache by now, and the message must appear all the
  // same.
  await page.goto('/accounting/');
  await expect(page.getByText('This page has not been opened on this device yet.')).toBeVisible();
});

test('replies are kept for their own session only, and go with it', async ({ page, context, site }) => {
  await storeSession(context, site.url, site.createCompany());
  await page.goto('/dashboard/');
  await keptByWorker(page);
  const read = (headers = {}) =>
    page.evaluate(async (own) => (await fetch('/api/accounting/customers', { headers: own })).status, headers);
  await read();
  // The reply may be stored after `read` has resolved, so the server has to stay up until the
  // address is listed in the cache.
  await expect
    .poll(() => page.evaluate(async () => (await (await caches.open('vexla-api')).keys()).map(({ url }) => url).join()))
    .toContain('customers');

  await page.waitForFunction(() => '_vexlaFetch' in globalThis);
  await site.close();
  // Nothing can come from the server any more: 200 is the kept reply, and 503 shows that a request
  // with another `Authorization` value does not receive it.
  expect([await read(), await read({ Authorization: 'Bearer another' })]).toEqual([200, 503]);
  await page.evaluate("_vexlaFetch('/accounting/customers')");
  await expect(page.getByText('What you see may be out of date')).toBeVisible();
  // `void` keeps `evaluate` from waiting for the logout promise, which could be cut off when the
  // page moves on.
  await page.evaluate('void VexlaAuth.logout()');
  await expect(page.getByLabel('Email or phone number')).toBeVisible();
  expect(await cachedReplies(page)).toBe(0);
});

test('a card used at the gate stays used when its Wi-Fi loses the internet', async ({ page, context, site }) => {
  const company = site.createCompany();
  const { single } = await planCardHolders(company);
  await storeSession(context, site.url, company);
  await page.goto('/solvane/?tab=invites');
  await keptByWorker(page);
  // The first visit began without a worker; after the reload the page's requests pass through it
  // from the start.
  await page.reload();
  await press(page, 'Open the gate');
  const verdict = page.locator('.gate-verdict');
  const enter = async () => {
    await page.getByLabel('Card number, name or phone').fill(single.cardNumber);
    await press(page, 'Check');
  };
  await enter();
  await press(page, 'Admit 1');
  await expect(verdict).toContainText('recorded');

  await site.close();
  // The wait is set up before the event, so the failed request cannot be missed. It proves that
  // the page has tried to fetch the roster from the closed server before the same card is entered
  // again.
  const failedSync = page.waitForEvent('requestfailed', (request) => request.url().includes('/cards/roster'));
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await failedSync;
  await enter();
  await expect(verdict).toContainText('Already used');
});

function publishNextWorker(webDir: string): void {
  const worker = path.join(webDir, 'sw.js');
  // Any change to the script's text makes the browser treat it as a new worker. The changed prefix
  // also sets its caches apart: a name `vexla-shell-x` becomes `vexla-shell-next-x`.
  writeFileSync(worker, readFileSync(worker, 'utf8').replaceAll('vexla-shell-', 'vexla-shell-next-'));
}

/** Looks twice: the first look joins one that the browser may have begun before the new worker was published. */
async function findNextWorker(page: Page): Promise<void> {
  await page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    await registration.update();
    // Not awaited, because the new worker may reload the page before this settles; a rejection is
    // swallowed for the same reason.
    registration.update().catch(() => {});
  });
}

test('an update reloads idle windows, and leaves one with typing in it on its own build', async ({
  page,
  context,
  site,
  faults,
}) => {
  await page.goto('/app-login/');
  await keptByWorker(page);
  const idle = await context.newPage();
  await idle.goto('/downloads/');
  await idle.waitForFunction(() => 'VexlaPwa' in globalThis);
  // It has moved on since it was opened, as to another section.
  await idle.evaluate(() => history.pushState(null, '', '?tab=second'));
  await page.getByLabel('Email or phone number').fill('half typed');

  const oldFiles = globSync('assets/install-help-*.js', { cwd: site.webDir });
  const fetchOldFile = () =>
    page.evaluate(async (file) => {
      const reply = await fetch(`/${file}`);
      // To its end: a worker that is still passing on a reply is not replaced.
      await reply.text();
      return reply.ok;
    }, oldFiles[0]);
  // This fetch adds the script to the page's resource entries, so the `keptByWorker` that follows
  // waits for its copy too.
  await fetchOldFile();
  await keptByWorker(page);
  // What the windows ask for in that moment can hold the earlier worker back for minutes.
  for (const window of [page, idle]) await hasLooked(window);
  // Plays a build that no longer ships these files, so the later `fetchOldFile` cannot be answered
  // from the disk.
  for (const file of oldFiles) rmSync(path.join(site.webDir, file));
  publishNextWorker(site.webDir);

  const reloaded = idle.waitForEvent('load');
  await findNextWorker(page);
  await reloaded;
  await expect(idle).toHaveURL('/downloads/?tab=second');
  await expect(page.getByRole('button', { name: 'Load it now' })).toBeVisible();
  await expect(page.getByLabel('Email or phone number')).toHaveValue('half typed');
  // One cache is left, under the new prefix, and yet the window that stayed on its old build must
  // still get the old script.
  await expect.poll(() => page.evaluate(() => caches.keys())).toEqual([expect.stringContaining('vexla-shell-next-')]);
  expect(await fetchOldFile()).toBe(true);

  // A screen that is neither kept nor on the server any more cannot load: the way out is offered.
  faults.allow(/install-help/);
  await idle.waitForFunction(() => 'VexlaPwa' in globalThis);
  // The script is already gone from the server; emptying Cache Storage here and the browser's own
  // cache below leaves it nowhere to come from.
  await idle.evaluate(async () => Promise.all((await caches.keys()).map((name) => caches.delete(name))));
  await (await context.newCDPSession(idle)).send('Network.clearBrowserCache');
  await idle.evaluate('VexlaPwa.showInstallHelp().catch(() => {})');
  await expect(idle.getByRole('button', { name: 'Load it now' })).toBeVisible();
});

test('an update reaches a slow window, which asks for files meanwhile and answers late', async ({ page, site }) => {
  await page.goto('/app-login/');
  await keptByWorker(page);
  await hasLooked(page);
  publishNextWorker(site.webDir);
  const reloaded = page.waitForEvent('load', { timeout: 60_000 });
  await page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    let isAsking = true;
    async function askAgainAndAgain() {
      // Requests follow one another without a pause, so the earlier worker is kept busy while the
      // new one installs. The flag drops 300 ms after a state change of the new worker.
      while (isAsking) await fetch('/icon.svg', { method: 'HEAD' });
    }
    registration.addEventListener('updatefound', () =>
      registration.installing?.addEventListener('statechange', () => setTimeout(() => (isAsking = false), 300)),
    );
    navigator.serviceWorker.addEventListener('controllerchange', () => {
      const end = Date.now() + 4000;
      // Blocks the page's only thread for four seconds once the new worker has taken control, so
      // the window can answer nothing in that time. The longer limit on `reloaded` leaves room for
      // it.
      while (Date.now() < end);
    });
    void askAgainAndAgain();
  });
  await findNextWorker(page);
  await reloaded;
});

test('an idle window that loses its connection during an update still shows its page', async ({
  page,
  context,
  site,
}) => {
  await page.clock.install();
  await page.goto('/downloads/');
  await page.waitForFunction(() => 'VexlaPwa' in globalThis);
  await keptByWorker(page);
  // A file that is still on its way when the connection goes would hold the earlier worker back for minutes.
  await firstLookEnds(page);
  publishNextWorker(site.webDir);
  const reloaded = page.waitForEvent('load');
  await page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    // The listeners are in place before `update()` is called, so the new worker's first change of
    // state cannot slip by. The test goes offline right after it, and a load from then on has only
    // kept files to draw on.
    const installed = new Promise((resolve) =>
      registration.addEventListener('updatefound', () =>
        registration.installing?.addEventListener('statechange', resolve, { once: true }),
      ),
    );
    await registration.update();
    registration.update().catch(() => {});
    await installed;
  });
  await context.setOffline(true);
  await reloaded;
  await expect(page).toHaveTitle(/Download/);
});

test('a page published while the user was away is loaded on their return, but not over their typing', async ({
  page,
  site,
}) => {
  await page.clock.install();
  await page.goto('/app-login/');
  await keptByWorker(page);
  const field = page.getByLabel('Email or phone number');
  const checks = () =>
    page.waitForResponse((reply) => reply.request().method() === 'HEAD' && reply.url() === page.url());

  async function publishWhileAway(mark: string, seconds: number): Promise<void> {
    // An HTML comment changes the file but not what it shows. The differing marks make the second
    // publication differ from the first.
    appendFileSync(path.join(site.webDir, 'app-login/index.html'), `<!-- ${mark} -->`);
    const turn = (hidden: boolean) =>
      page.evaluate((isHidden) => {
        // The page is not really hidden, so the property is overridden on the document itself.
        // Without `configurable`, the second call, which turns it back to false, would throw.
        Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true });
        document.dispatchEvent(new Event('visibilitychange'));
      }, hidden);
    await turn(true);
    await page.clock.fastForward(seconds * 1000);
    await turn(false);
  }

  await firstLookEnds(page);
  await field.fill('half typed');
  // Without waiting for this check to be answered, the field could pass simply because the page
  // had not looked yet.
  const looked = checks();
  await publishWhileAway('first', 5);
  await looked;
  await expect(field).toHaveValue('half typed');

  await field.fill('');
  const reloaded = page.waitForEvent('load');
  await publishWhileAway('second', 5);
  await reloaded;
});

test('a link that opens only once still opens with the worker in charge', async ({ page, site }) => {
  await page.goto('/app-login/');
  await keptByWorker(page);
  // The link is spent by its first use, so a second request for it on the worker's part would
  // leave the page with a dead one.
  await page.goto(site.startLink(), { waitUntil: 'commit' });
  await expect(page).toHaveURL('/dashboard/');
});

test('an install link shows the instructions when the browser’s own dialog is declined', async ({ page }) => {
  await page.addInitScript(() =>
    addEventListener('load', () => {
      // Stands in for the browser's install event, with a choice that is already dismissed. It is
      // sent on `load`, when the page's scripts have had the chance to listen for it.
      const choice = { prompt: async () => {}, userChoice: Promise.resolve({ outcome: 'dismissed' }) };
      dispatchEvent(Object.assign(new Event('beforeinstallprompt'), choice));
    }),
  );
  await page.goto('/app-login/?module=pos#install');
  await expect(page.locator('#vexla-install-help')).toContainText('Install Vexla POS');
  await expect(page.locator('meta[name="apple-mobile-web-app-title"]')).toHaveAttribute('content', 'POS');
});
