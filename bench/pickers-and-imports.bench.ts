import { utils, write } from '@e965/xlsx';
import type { Page } from '@playwright/test';
import { writeCsv } from '#contract/files/csv.ts';
import { fileOf } from '#e2e/harness/fields.ts';
import { test } from '#e2e/harness/test.ts';
import { report, slowProcessor, timeToPaint, timeTyping } from './measure.ts';

const LARGEST_IMPORT = 20_000;

function peopleFile(count: number, format: 'csv' | 'xlsx') {
  const people = Array.from({ length: count }, (_, index) => [
    `Person ${index}`,
    `p${index}@example.test`,
    '0712 345 678',
    '31/01/2026',
  ]);
  const rows = [['Name', 'Email', 'Phone', 'First met'], ...people];
  if (format === 'csv') return fileOf('people.csv', writeCsv(rows));
  return fileOf('people.xlsx', write(utils.book_new(utils.aoa_to_sheet(rows)), { type: 'buffer', bookType: 'xlsx' }));
}

async function timeToPreview(page: Page, file: ReturnType<typeof fileOf>): Promise<number> {
  await page.getByRole('button', { name: 'Import wizard' }).click();
  const timing = await page.evaluateHandle(() => ({
    read: new Promise<number>((resolve) => {
      const waitForMapping = (start: number) =>
        document.querySelector('.vdt-map')
          ? resolve(performance.now() - start)
          : requestAnimationFrame(() => waitForMapping(start));
      addEventListener('change', (event) => waitForMapping(event.timeStamp), { capture: true, once: true });
    }),
  }));
  await page.locator('#vdtFile').setInputFiles(file);
  const reading = await timing.evaluate(({ read }) => read);
  const previewing = await timeToPaint(page, () => page.getByRole('button', { name: 'Preview' }).click());
  await page.keyboard.press('Escape');
  return reading + previewing;
}

test('a picker over 20,000 options, on a slow processor', async ({ page }) => {
  await page.goto('/kit/?tab=pickers');
  await page.getByLabel('Item').click();
  await slowProcessor(page);
  await timeTyping(page, 'a keystroke', 'paint 19z');
});

for (const format of ['csv', 'xlsx'] as const) {
  test(`reading and previewing a .${format} file grows linearly`, async ({ page, signInAs, server }) => {
    await signInAs(server.createCompany());
    await page.goto('/kit/?tab=contacts');
    await timeToPreview(page, peopleFile(100, format));
    const quarter = await timeToPreview(page, peopleFile(LARGEST_IMPORT / 4, format));
    const whole = await timeToPreview(page, peopleFile(LARGEST_IMPORT, format));
    report('5,000 rows', quarter, 'ms');
    report('20,000 rows', whole, 'ms');
    report('four times the rows take', whole / quarter, 'times as long', 5);
  });
}
