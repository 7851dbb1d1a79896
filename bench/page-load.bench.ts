import { rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Browser, Page } from '@playwright/test';
import { storeSession } from '#e2e/harness/sign-in.ts';
import { test, WEB_DIR } from '#e2e/harness/test.ts';
import type { RunningServer } from '#server/start-server.ts';
import { findPages } from '#tooling/build/pages.ts';
import { median, report, slowNetwork, slowProcessor } from './measure.ts';

const ROUNDS = 3;
const BARE_PAGE = path.join(WEB_DIR, 'bare.html');

/** Runs in the page: notes the first frame in which the main area has content and nothing is loading. */
function markWhenShown() {
  const isShown = () => document.querySelector('main')?.textContent && !document.querySelector('[aria-busy="true"]');
  const look = () => (isShown() ? performance.mark('shown') : requestAnimationFrame(look));
  requestAnimationFrame(look);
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
    const context = await browser.newContext({ baseURL: server.url });
    await storeSession(context, server.url, await server.demoOwner());
    await context.addInitScript(markWhenShown);
    const page = await context.newPage();
    await Promise.all([slowNetwork(page), slowProcessor(page)]);
    cold.push(await timeLoad(page, address));
    warm.push(await timeLoad(page, address));
    await context.close();
  }
  return { cold: median(cold), warm: median(warm) };
}

test.beforeAll(() => writeFileSync(BARE_PAGE, '<!doctype html><link rel="icon" href="data:,"><main>Bare</main>'));
test.afterAll(() => rmSync(BARE_PAGE));

for (const { address } of findPages().filter((page) => page.signedIn && !page.address.startsWith('/kit/'))) {
  test(`${address} on a slow network and a slow processor`, async ({ browser, server }) => {
    const bare = await timeLoads(browser, server, '/bare.html');
    const { cold, warm } = await timeLoads(browser, server, address);

    report(
      `cold, ${Math.round(cold)} ms beside ${Math.round(bare.cold)} ms`,
      cold / bare.cold,
      'times the bare page',
      10,
    );
    report(
      `warm, ${Math.round(warm)} ms beside ${Math.round(bare.warm)} ms`,
      warm / bare.warm,
      'times the bare page',
      5,
    );
  });
}
