import { once } from 'node:events';
import { createServer } from 'node:http';
import type { Browser } from '@playwright/test';
import { storeSession } from '#e2e/harness/sign-in.ts';
import { expect, test, WEB_DIR } from '#e2e/harness/test.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { builtSections } from '#tooling/build/built-sections.ts';
import { median, report, slowProcessor, tellWhenShown, timeLoad } from './measure.ts';
import { startSlowLink } from './slow-link.ts';

const ROUNDS = 5;
const BARE_PAGE = '<!doctype html><link rel="icon" href="data:,"><main>Bare</main>';

/** In times the bare page. */
const MAIN_LIST_LIMITS = { cold: 5, warm: 3.5 };
const SECTION_LIMITS = { cold: 10, warm: 5 };

/** Runs in the page: whether the service worker is in charge, and holds every script of this visit. */
async function isKeptByWorker(): Promise<boolean> {
  const scripts = [...document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]')];
  const copies = await Promise.all(scripts.map(({ href }) => caches.match(href, { ignoreVary: true })));
  return navigator.serviceWorker.controller !== null && copies.every(Boolean);
}

async function timeLoads(browser: Browser, serverUrl: string, address: string, owner?: SignedIn) {
  const cold: number[] = [];
  const warm: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const link = await startSlowLink(serverUrl);
    const context = await browser.newContext({ baseURL: link.url, serviceWorkers: 'allow' });
    if (owner) await storeSession(context, link.url, owner);
    await context.addInitScript(tellWhenShown);
    const page = await context.newPage();
    await slowProcessor(page);
    cold.push(await timeLoad(page, address));
    if (owner) await expect.poll(() => page.evaluate(isKeptByWorker)).toBe(true);
    await link.whenQuiet();
    warm.push(await timeLoad(page, address));
    await context.close();
    link.close();
  }
  return { cold: median(cold), warm: median(warm) };
}

async function timeBarePage(browser: Browser) {
  const server = createServer((_request, reply) => reply.setHeader('content-type', 'text/html').end(BARE_PAGE));
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const address = server.address();
  if (typeof address !== 'object' || !address) throw new Error('The bare page has no port.');
  const times = await timeLoads(browser, `http://127.0.0.1:${address.port}`, '/');
  server.close();
  return times;
}

const timed = builtSections(WEB_DIR).filter(({ isMain }) => isMain || process.env.EVERY_SECTION);

for (const { address, isMainList } of timed) {
  test(`${address} on a slow network and a slow processor`, async ({ browser, server }) => {
    const bare = await timeBarePage(browser);
    const times = await timeLoads(browser, server.url, address, await server.demoOwner());
    const limits = isMainList ? MAIN_LIST_LIMITS : SECTION_LIMITS;

    for (const visit of ['cold', 'warm'] as const) {
      const what = `${address} ${visit}, ${Math.round(times[visit])} ms beside ${Math.round(bare[visit])} ms`;
      report(what, times[visit] / bare[visit], 'times the bare page', limits[visit]);
    }
  });
}
