/*
 * Opens the signed-in pages outside /kit/ at phone size with slowed API replies, and fails when
 * something drawn above the bottom of the home later moves up or down. The observer is installed
 * before the page's own scripts run and collects its findings on window. The test lets the late
 * replies arrive and then reads that list back. A page that reports modes is loaded and checked
 * once for each of them.
 */
import type { Page } from '@playwright/test';
import { settled } from '#e2e/harness/settled.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { findPages } from '#tooling/build/pages.ts';

const REPLY_DELAY_MS = 400;

test.use({ viewport: { width: 360, height: 640 }, hasTouch: true });

interface LayoutShiftSource {
  node: Node | null;
  previousRect: DOMRectReadOnly;
  currentRect: DOMRectReadOnly;
}

/** Runs in the page: notes what moves up or down, or away, after it was drawn. Under the home, a section may still grow. */
function noteJumps() {
  const jumps: string[] = [];
  // With no such element the bottom is Infinity, so while the home is missing a shift is noted,
  // not skipped.
  const bottomOf = (element: Element | null) => element?.getBoundingClientRect().bottom ?? Infinity;
  new PerformanceObserver((list) => {
    for (const { sources, startTime } of list.getEntries() as (PerformanceEntry & { sources: LayoutShiftSource[] })[]) {
      for (const { node, previousRect, currentRect } of sources) {
        // Only the vertical distance counts, and 4 px is tolerated: from 100 to 104 passes, from
        // 100 to 105 is noted.
        const hasMoved = Math.abs(previousRect.y - currentRect.y) > 4;
        // A long figure is set smaller in its place.
        const isText = node instanceof Text;
        if (isText || !hasMoved || previousRect.y >= bottomOf(document.querySelector('.vxmh'))) continue;
        const text = node?.textContent?.slice(0, 40);
        jumps.push(`${text} moved from ${previousRect.y} to ${currentRect.y} after ${Math.round(startTime)} ms`);
      }
    }
  }).observe({ type: 'layout-shift', buffered: true });
  // The array itself is shared, so shifts noted after this line are in it when the test reads it.
  Reflect.set(window, 'jumps', jumps);
}

const modesOf = (page: Page) => page.evaluate((): string[] => Reflect.get(window, 'VexlaSidebar')?.modes() ?? []);

for (const { address } of findPages().filter((page) => page.signedIn && !page.address.startsWith('/kit/'))) {
  test(`what ${address} draws first on a phone stays where it is`, async ({ page, demo: _demo }) => {
    await page.addInitScript(noteJumps);
    await page.route('**/api/**', async (route) => {
      await new Promise((resolve) => setTimeout(resolve, REPLY_DELAY_MS));
      await route.continue();
    });
    await page.goto(address);
    await settled(page);
    const modes = await modesOf(page);
    // The empty string stands for a page without modes, which is checked as it was first loaded.
    for (const mode of modes.length > 0 ? modes : ['']) {
      if (mode) await page.goto(`${address}?mode=${mode}`);
      await settled(page);
      if (!(await page.locator('.vxmh').isVisible())) continue;
      // Twice the delay, 800 ms, leaves a held reply time to arrive and be drawn before the list
      // is read.
      await page.waitForTimeout(2 * REPLY_DELAY_MS);
      // A soft failure lets the remaining modes run. Each goto runs the init script again, so a
      // mode starts with an empty list.
      expect.soft(await page.evaluate(() => Reflect.get(window, 'jumps')), mode).toEqual([]);
    }
  });
}
