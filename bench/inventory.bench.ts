/*
 * Times a bulk import, then filtering, selecting and paging through long lists. The items are
 * really stored by the server, while the 50,000 movements are given to the browser by a route.
 * That route needs the server's own movements as patterns, so the import has to come first.
 */
import { expect, test } from '#e2e/harness/test.ts';
import { report, slowProcessor, timeSteps } from './measure.ts';

const ITEMS = 20_000;
const MOVEMENTS = 50_000;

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
  // Goes round the imported items' movements two and a half times. The new ids keep the copies
  // distinct.
  const ledger = Array.from({ length: MOVEMENTS }, (_, index) => ({ ...movements[index % ITEMS], id: `mv-${index}` }));
  await page.route('**/inventory/stock-movements*', (route) => route.fulfill({ json: { movements: ledger } }));
  // Takes the total with or without a comma: 20000 becomes the pattern 20,?000. This works for
  // totals that end in three zeros.
  const shown = (total: number) =>
    expect(page.getByText(new RegExp(`of ${String(total).replace(/000$/, ',?000')}`))).toBeVisible({ timeout: 60_000 });

  await page.goto('/inventory/?tab=products');
  await shown(ITEMS);
  await slowProcessor(page);
  // The empty text brings back the full list, so each round filters from the start. Four rounds of
  // five give 20 times.
  await timeSteps(page, 'filtering', ['b', 'bolt m1', 'range 2', '77', ''], (text) =>
    page.locator('#invSearchFilter').fill(text),
  );
  await timeSteps(page, 'selecting all', ['Select all filtered items'], (label) => page.getByLabel(label).click());

  await page.goto('/inventory/?tab=movements');
  await shown(MOVEMENTS);
  // One step repeated 20 times, so the list must have at least 20 more pages after the first.
  await timeSteps(page, 'turning a page of movements', [/Next/], (name) => page.getByRole('button', { name }).click(), {
    limit: 200,
  });
});
