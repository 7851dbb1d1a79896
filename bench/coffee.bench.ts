/*
 * Times a traceability report over 2,000 coffee batches, and typing a weight in the intake form.
 * The records are written straight to the store in one transaction. The report is timed five
 * times, one round after another, each in a fresh page that timeTraceability slows, measures and
 * closes. The form comes last, in the test's own page, which has to be slowed separately.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '#e2e/harness/test.ts';
import { actions } from '#server/manufacturing/action-records.ts';
import { median, report, slowProcessor, timeTyping } from './measure.ts';

const BATCHES = 2000;
/**
 * Ten steps a batch, with drying three times, make 2,000 × 10 = 20,000 records.
 */
const STEPS = [
  'cherry-intake',
  'wet-mill',
  'drying',
  'drying',
  'drying',
  'warehouse-intake',
  'milling',
  'grading',
  'cupping',
  'bagging',
];

/** From another report's screen, which has read the records ahead. */
async function timeTraceability(page: Page): Promise<number> {
  await page.goto('/manufacturing/?tab=creport:buyer-sales');
  await expect(page.locator('#mfReportKpis')).toContainText('Buyers');
  // Waits for the reading ahead to end, or its requests would count in the time of the report.
  await page.waitForLoadState('networkidle');
  await slowProcessor(page);
  const start = performance.now();
  await page.getByLabel('Report', { exact: true }).selectOption('batch-traceability');
  // Looks at every frame. An assertion looks again only after growing pauses, which would count as the page's time.
  await page.waitForFunction(() => document.querySelector('#mfReportKpis')?.textContent?.includes('2,000'));
  const time = performance.now() - start;
  await page.close();
  return time;
}

test('a coffee works with 20,000 records in 2,000 batches', async ({ page, company: { context, branchId } }) => {
  context.db.transaction(() => {
    for (let batch = 0; batch < BATCHES; batch += 1) {
      const details = {
        Batch: `CB-${batch}`,
        Farmer: `Mkulima ${batch % 500}`,
        'Cherry kg': 1000,
        'Green bean kg out': 160,
      };
      for (const step of STEPS)
        actions.insert(context, { actionType: `coffee-${step}`, details, branchId, isVoided: false });
    }
  });

  const times = [];
  // A new page in the same browser context keeps the sign-in but starts with empty page memory.
  for (let round = 0; round < 5; round += 1) times.push(await timeTraceability(await page.context().newPage()));
  report('Batch Traceability, median', median(times), 'ms', 500);

  await slowProcessor(page);
  await page.goto('/manufacturing/?mode=coffee&tab=coffee-intake&action=coffee-cherry-intake');
  const weight = page.getByRole('dialog').getByLabel('Cherry kg');
  await weight.focus();
  await timeTyping(page, 'keystroke in the intake form', '12345');
});
