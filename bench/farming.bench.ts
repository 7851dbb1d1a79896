/*
 * Times a large farm data set in the browser: searching the plots, starting activities and
 * searching the activities. All of it goes to the server as one farm copy before the first visit.
 * The time of a start is taken by timeToStart, which sets up a listener in the page, clicks
 * through Playwright and then reads the result back.
 */
import type { Page } from '@playwright/test';
import type { Activity } from '#contract/farming/manage/farm-records.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { storeFarmCopy } from '#server/farming/manage/farm-copy.ts';
import { reportTimes, slowProcessor, timeTyping } from './measure.ts';

const FARMS = 10;
const PLOTS = 300;

const many = <Row>(length: number, make: (number: number) => Row) =>
  Array.from({ length }, (_, number) => make(number));

/**
 * Spreads the activities over the plots and 120 days: number 301 belongs to plot-1 on day 61.
 */
function activity(number: number): Activity {
  return {
    id: `act-${number}`,
    plotId: `plot-${number % PLOTS}`,
    day: number % 120,
    action: `Palizi ${number}`,
    kind: 'labour',
    input: 'Urea',
    qty: 125,
    unitQty: 'kg',
    inputCost: 150_000,
    labourCost: 60_000,
    status: 'pending',
  };
}

/** Milliseconds from the click on the first "Start" until the frame that shows one more activity under way. */
async function timeToStart(page: Page): Promise<number> {
  const underWay = () => page.getByRole('button', { name: 'Mark done' }).count();
  const before = await underWay();
  // evaluateHandle waits for a promise that is returned directly, which would hang here, as the
  // click comes later. Wrapped in an object, the promise stays pending while the handle comes back
  // at once.
  const timing = await page.evaluateHandle((count) => {
    const isShown = () =>
      [...document.querySelectorAll('button')].filter(({ textContent }) => textContent === 'Mark done').length > count;
    return {
      shown: new Promise<number>((resolve) => {
        // An event's timeStamp is on the same clock as performance.now(), so the delay before the
        // handlers run is counted too.
        const start = ({ timeStamp }: Event) => {
          // Checks once a frame. The timer set in the frame that finds the change runs after that
          // frame, so its painting counts.
          const look = () =>
            isShown() ? setTimeout(() => resolve(performance.now() - timeStamp)) : requestAnimationFrame(look);
          requestAnimationFrame(look);
        };
        // Capturing on the window hears the click before the button's own handlers, and once
        // leaves no listener behind for the next round.
        addEventListener('click', start, { capture: true, once: true });
      }),
    };
  }, before);
  await page.getByRole('button', { name: 'Start', exact: true }).first().click();
  return timing.evaluate(({ shown }) => shown);
}

test('300 plots, 3,000 activities and 2,000 audit events', async ({ page, company: { context } }) => {
  storeFarmCopy(context, {
    farms: many(FARMS, (number) => ({ id: `farm-${number}`, name: `Shamba ${number}` })),
    plots: many(PLOTS, (number) => ({
      id: `plot-${number}`,
      farmId: `farm-${number % FARMS}`,
      name: `Kitalu ${number}`,
      sizeAcres: 2.5,
      plantId: 'maize',
    })),
    activities: many(3000, activity),
    auditEvents: many(2000, (number) => ({
      id: `audit-${number}`,
      entityType: 'activity',
      entityId: `act-${number}`,
      action: 'Activity status changed',
      actorUserId: 'user-1',
      actorName: 'Asha Mushi',
      actorRole: 'farm_manager',
      before: activity(number),
      after: activity(number),
      note: 'Status changed to pending.',
      createdAt: '2026-01-01T08:00:00.000Z',
    })),
  });

  await page.goto('/contract-farming/');
  await expect(page.getByText('300 plots')).toBeVisible();
  await slowProcessor(page);
  await page.getByPlaceholder('Search plots...').focus();
  await timeTyping(page, 'keystroke in the search of plots', 'kitalu 12');

  await page.goto('/contract-farming/?tab=activities');
  const start = page.getByRole('button', { name: 'Start', exact: true });
  // The first change also fetches its code.
  await start.first().click();
  await expect(page.getByRole('button', { name: 'Mark done' })).toHaveCount(1);
  const changes = [];
  for (let count = 0; count < 10; count += 1) changes.push(await timeToStart(page));
  reportTimes('status change', changes, 300);
  await page.getByPlaceholder('Search activities...').focus();
  await timeTyping(page, 'keystroke in the search of activities', 'palizi 12');
});
