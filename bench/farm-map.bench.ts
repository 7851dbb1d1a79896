/*
 * Times the farm map with 2,000 drawn zones and the work log with 5,000 entries. Both tests store
 * their rows on the server, wait until the screen shows them and then slow the processor. The
 * map's time is taken inside the page, around a click on a layer's button, while the work log is
 * timed through key presses on its status filter.
 */
import { addDays } from '#contract/calendar-day.ts';
import { closeRing } from '#contract/farming/map/geometry.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { workLog } from '#server/farming/labour/labour-collections.ts';
import { storeFarmCopy } from '#server/farming/manage/farm-copy.ts';
import { landZones } from '#server/farming/map/map-area.ts';
import { reportTimes, slowProcessor, timeSteps } from './measure.ts';

const USES = ['cultivation', 'pasture', 'orchard', 'forest'];

test('2,000 features with 100,000 vertices', async ({ page, company: { context } }) => {
  storeFarmCopy(context, { farms: [{ id: 'farm-1', name: 'Kuu' }] });
  for (let number = 0; number < 2000; number += 1) {
    // A zone is a circle of 49 points. The last lies at 48 / 7.8 = 6.15 radians, just short of a
    // full turn, and closing the ring brings it to 50, hence 100,000 vertices. Zones stand 50 to a
    // row, and a radius of half their spacing keeps neighbours from overlapping: zone 123 is in
    // row 2, column 23.
    const ring = Array.from({ length: 49 }, (_, step) => ({
      lat: -6.8 + (Math.floor(number / 50) + Math.sin(step / 7.8) / 2) / 2000,
      lng: 37.7 + ((number % 50) + Math.cos(step / 7.8) / 2) / 2000,
    }));
    const useType = USES[number % USES.length] ?? '';
    landZones.insert(context, {
      farmId: 'farm-1',
      kind: 'zone',
      name: `Eneo ${number}`,
      useType,
      geometry: [closeRing(ring)],
      areaSqm: 2400,
    });
  }
  await page.goto('/contract-farming/?tab=farm-map');
  await expect(page.locator('.leaflet-overlay-pane path')).toHaveCount(2000);
  await slowProcessor(page);
  const times = [];
  // The map follows its switch a frame later, so the time runs until the drawing has changed and been painted.
  for (let turn = 0; turn < 6; turn += 1) {
    const time = await page.getByRole('button', { name: 'Pasture' }).evaluate(async (button: HTMLElement) => {
      const drawn = () => document.querySelectorAll('.leaflet-overlay-pane path').length;
      const [before, start] = [drawn(), performance.now()];
      button.click();
      // Relies on the click changing the number of paths, as a quarter of the zones are pasture.
      // If the number stayed the same, the loop would go on until the test times out.
      while (drawn() === before) await new Promise(requestAnimationFrame);
      await new Promise(requestAnimationFrame);
      return performance.now() - start;
    });
    times.push(time);
  }
  reportTimes('layer switch', times, 500);
});

test('5,000 work-log entries', async ({ page, company: { context } }) => {
  for (let number = 0; number < 5000; number += 1) {
    const work = {
      pieceRateJobName: 'Palizi',
      unit: 'acre',
      unitQty: 1,
      rateTzsSnapshot: 45_000,
      computedAmountTzs: 45_000,
    };
    const status = number % 3 === 0 ? 'logged' : 'approved';
    workLog.insert(context, {
      ...work,
      status,
      workerName: `Kibarua ${number % 80}`,
      workDate: addDays('2026-01-01', number % 300),
    });
  }
  await page.goto('/contract-farming/?tab=work-log');
  // The log and its unit cards have arrived, or the first choice would wait for them.
  await expect(page.getByRole('row', { name: 'Palizi' })).toHaveCount(20);
  const status = page.getByRole('combobox', { name: 'Status' });
  await status.focus();
  await slowProcessor(page);
  // Two steps down and two up bring the filter back to the choice it began with.
  await timeSteps(page, 'work-log filter', ['ArrowDown', 'ArrowDown', 'ArrowUp', 'ArrowUp'], (key) =>
    page.keyboard.press(key),
  );
});
