import { rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Browser, Page } from '@playwright/test';
import { storeSession } from '#e2e/harness/sign-in.ts';
import { expect, test, WEB_DIR } from '#e2e/harness/test.ts';
import type { RunningServer } from '#server/start-server.ts';
import { builtSections } from '#tooling/build/built-sections.ts';
import { median, report, slowProcessor } from './measure.ts';
import { startSlowLink } from './slow-link.ts';

const ROUNDS = 3;
const BARE_PAGE = path.join(WEB_DIR, 'bare.html');

/** In times the bare page. */
const MAIN_LIST_LIMITS = { cold: 6.5, warm: 4 };
const SECTION_LIMITS = { cold: 10, warm: 5 };

/** Runs in the page: notes the first frame in which the main area has content and nothing is loading. */
function markWhenShown() {
  const isShown = () => document.querySelector('main')?.textContent && !document.querySelector('[aria-busy="true"]');
  const look = () => (isShown() ? performance.mark('shown') : requestAnimationFrame(look));
  requestAnimationFrame(look);
}

/** Runs in the page: whether the service worker is in charge, and holds every script of this visit. */
async function isKeptByWorker(): Promise<boolean> {
  const scripts = [...document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]')];
  const copies = await Promise.all(scripts.map(({ href }) => caches.match(href, { ignoreVary: true })));
  return navigator.serviceWorker.controller !== null && copies.every(Boolean);
}

async function timeLoad(page: Page, address: string): Promise<number> {
  await page.goto('about:blank');
  await page.goto(address, { waitUntil: 'commit' });
  const shown = await page.waitForFunction(() => performance.getEntriesByName('shown')[0]?.startTime, null, {
    polling: 250,
  });
  return Number(await shown.jsonValue());
}

async function timeLoads(browser: Browser, server: RunningServer, address: string) {
  const cold: number[] = [];
  const warm: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const link = await startSlowLink(server.url);
    const context = await browser.newContext({ baseURL: link.url, serviceWorkers: 'allow' });
    await storeSession(context, link.url, await server.demoOwner());
    await context.addInitScript(markWhenShown);
    const page = await context.newPage();
    await slowProcessor(page);
    cold.push(await timeLoad(page, address));
    if (address !== '/bare.html') await expect.poll(() => page.evaluate(isKeptByWorker)).toBe(true);
    await link.whenQuiet();
    warm.push(await timeLoad(page, address));
    await context.close();
    link.close();
  }
  return { cold: median(cold), warm: median(warm) };
}

test.beforeAll(() => writeFileSync(BARE_PAGE, '<!doctype html><link rel="icon" href="data:,"><main>Bare</main>'));
test.afterAll(() => rmSync(BARE_PAGE));

const timed = builtSections(WEB_DIR).filter(({ isMain }) => isMain || process.env.EVERY_SECTION);

for (const { address, isList } of timed) {
  test(`${address} on a slow network and a slow processor`, async ({ browser, server }) => {
    const bare = await timeLoads(browser, server, '/bare.html');
    const times = await timeLoads(browser, server, address);
    const limits = isList ? MAIN_LIST_LIMITS : SECTION_LIMITS;

    for (const visit of ['cold', 'warm'] as const) {
      const what = `${visit}, ${Math.round(times[visit])} ms beside ${Math.round(bare[visit])} ms`;
      report(what, times[visit] / bare[visit], 'times the bare page', limits[visit]);
    }
  });
}
