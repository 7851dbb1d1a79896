import { setTimeout as pause } from 'node:timers/promises';
import { sidewaysOverflow } from '#e2e/harness/screen-problems.ts';
import { staysQuiet } from '#e2e/harness/settled.ts';
import { expect, test as base, WEB_DIR } from '#e2e/harness/test.ts';
import { builtSections } from '#tooling/build/built-sections.ts';
import { findMiniBrowser, WEBKIT_SKIPPED } from '#tooling/webkit.ts';
import { openWayTo, type WayToServer } from './way-to-server.ts';
import { openWebKit, type WebKitPage } from './webkit.ts';

interface Visit extends WebKitPage {
  way: WayToServer;
}

const miniBrowser = findMiniBrowser();

const test = base.extend<object, { visit: Visit }>({
  /** The demo company, signed in by its link. */
  visit: [
    async ({ server }, provide) => {
      const way = await openWayTo(server.url);
      const webkit = await openWebKit(miniBrowser!);
      await webkit.goto(way.url + server.startLink());
      await settled(webkit);
      await provide({ ...webkit, way, goto: (address) => webkit.goto(way.url + address) });
      await webkit.close();
      way.close();
    },
    { scope: 'worker', timeout: 120_000 },
  ],
});

// One browser for all, since it starts slowly.
test.describe.configure({ mode: 'default' });
test.skip(!miniBrowser, WEBKIT_SKIPPED);

/** What stands in place of a section or a list that could not be loaded. */
const FAILURES = 'main > [role="alert"], .load-failure';

async function settled(page: WebKitPage): Promise<void> {
  for (let quiet = 0; quiet < 3;) {
    quiet = (await page.evaluate(staysQuiet, { frames: 0, needed: 1 })) ? quiet + 1 : 0;
    await pause(30);
  }
}

async function problemsIn(page: WebKitPage): Promise<string[]> {
  await settled(page);
  const found = await page.evaluate((failed) => {
    const errors: string[] = Reflect.get(window, 'scriptErrors');
    const failures = [...document.querySelectorAll<HTMLElement>(failed)].map(({ innerText }) => innerText);
    const isEmpty = !document.querySelector('main')?.innerText.trim();
    return [...errors.splice(0), ...failures, ...(isEmpty ? ['The section is empty'] : [])];
  }, FAILURES);
  return [...found, ...(await sidewaysOverflow(page))];
}

const pages = Map.groupBy(builtSections(WEB_DIR), ({ address }) => address.split('?')[0]!);

for (const [address, sections] of pages) {
  test(`${address} opens in WebKit, in each of its modes, with its main lists`, async ({ visit }) => {
    await visit.goto(address);
    expect.soft(await problemsIn(visit), address).toEqual([]);
    const modes = await visit.evaluate((): string[] => Reflect.get(window, 'VexlaSidebar')?.modes() ?? []);
    for (const mode of modes) {
      await visit.evaluate((id) => Reflect.get(window, 'VexlaSidebar').selectMode(id), mode);
      expect.soft(await problemsIn(visit), `${address} ${mode}`).toEqual([]);
    }
    for (const list of sections.filter(({ isList }) => isList)) {
      await visit.goto(list.address);
      expect.soft(await problemsIn(visit), list.address).toEqual([]);
    }
  });
}

test('a section whose code was lost opens once the server is back', async ({ server }) => {
  test.setTimeout(180_000);
  const way = await openWayTo(server.url);
  const page = await openWebKit(miniBrowser!);
  try {
    await page.goto(way.url + server.startLink());
    await settled(page);
    await page.goto(`${way.url}/inventory/`);
    await settled(page);

    way.isCut = true;
    await page.evaluate(() => Reflect.get(window, 'VexlaSidebar').selectSection('movements'));
    await pause(4000);
    way.isCut = false;

    await expect(async () => {
      const isOpen = await page.evaluate((failures) => {
        const failure = document.querySelector(failures);
        failure?.querySelector('button')?.click();
        return !failure && document.querySelector('main table') !== null;
      }, FAILURES);
      expect(isOpen).toBe(true);
    }).toPass({ timeout: 60_000 });
  } finally {
    await page.close();
    way.close();
  }
});
