/*
 * Times work on documents in the showcase: opening an invoice of 500 lines, and saving a textured
 * seal as PNG and as PDF. Each test starts on a freshly loaded, slowed page, and timed runs an
 * action three times and returns the median.
 */
import { openedBy, SHOWCASE } from '#e2e/documents/showcase.ts';
import { press } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { test } from '#e2e/harness/test.ts';
import { median, report, slowProcessor } from './measure.ts';

const ROUNDS = 3;

async function timed(act: () => Promise<unknown>): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const start = performance.now();
    await act();
    times.push(performance.now() - start);
  }
  return median(times);
}

test.beforeEach(async ({ page, demo: _demo }) => {
  await page.goto(SHOWCASE);
  await slowProcessor(page);
});

test('a document of 500 lines', async ({ page }) => {
  const open = () => openedBy(page, () => press(page, 'Invoice of 500 lines'));
  // What was opened is closed in each round, so the rounds do not pile up; the closing counts in
  // the time.
  report('click to ready to print', await timed(async () => (await open()).close()), 'ms', 3000);
});

test('a textured seal at full scale', async ({ page }) => {
  await press(page, 'Seal studio');
  for (const kind of ['PNG', 'PDF']) {
    report(`click to saved ${kind}`, await timed(() => downloadedBy(page, () => press(page, kind))), 'ms', 3000);
  }
});
