import { expect, test } from '#e2e/harness/test.ts';
import { report, reportTimes, slowProcessor, timeToPaint } from './measure.ts';

const ITEMS = 20_000;
const MOVEMENTS = 50_000;
const INSTANT_MS = 100;

test('a catalogue of 20,000 items and 50,000 movements, on a slow processor', async ({ page, company: { api } }) => {
  test.setTimeout(300_000);
  const rows = Array.from({ length: ITEMS }, (_, index) => ({
    name: `Bolt M${index % 40} × ${index}`,
    category: `Range ${index % 30}`,
    sellingPrice: 500,
    standardCost: 300,
    quantity: 1 + (index % 90),
  }));
  const importStarted = performance.now();
  await api.post('/api/inventory/items/bulk', { items: rows });
  report('importing them with opening stock', (performance.now() - importStarted) / 1000, 's');

  const { movements } = await api.get<{ movements: object[] }>('/api/inventory/stock-movements');
  const ledger = Array.from({ length: MOVEMENTS }, (_, index) => ({ ...movements[index % ITEMS], id: `mv-${index}` }));
  await page.route('**/inventory/stock-movements*', (route) => route.fulfill({ json: { movements: ledger } }));
  const shown = (total: number) =>
    expect(page.getByText(new RegExp(`of ${String(total).replace(/000$/, ',?000')}`))).toBeVisible({ timeout: 60_000 });

  await page.goto('/inventory/?tab=products');
  await shown(ITEMS);
  await slowProcessor(page);
  const [filtering, selecting]: [number[], number[]] = [[], []];
  for (const text of ['b', 'bolt m1', 'range 2', '77', '']) {
    filtering.push(await timeToPaint(page, () => page.locator('#invSearchFilter').fill(text)));
  }
  for (let round = 0; round < 6; round += 1) {
    selecting.push(await timeToPaint(page, () => page.getByLabel('Select all filtered items').click()));
  }
  reportTimes('filtering', filtering, INSTANT_MS);
  reportTimes('selecting all', selecting, INSTANT_MS);

  await page.goto('/inventory/?tab=movements');
  await shown(MOVEMENTS);
  const paging: number[] = [];
  for (let round = 0; round < 5; round += 1) {
    paging.push(await timeToPaint(page, () => page.getByRole('button', { name: /Next/ }).click()));
  }
  reportTimes('turning a page of movements', paging, 2 * INSTANT_MS);
});
