/*
 * Times typing in the dialog that brings inventory items into the store. One real item and its
 * product are made through the API first, and the browser is then given 5,000 items by a route.
 */
import { screenAction, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { slowProcessor, timeTyping } from './measure.ts';

const items = Array.from({ length: 5000 }, (_, index) => ({
  itemId: `item-${index}`,
  name: `Kitenge print ${index}`,
  sku: `KTG-${index}`,
  category: `Range ${index % 40}`,
  sellingPrice: 15_000,
  currencyCode: 'TZS',
}));

test('searching 5,000 items in the import, on a slow processor', async ({ page, company }) => {
  const { itemId } = await company.api.post('/api/inventory/items', { name: 'Kanga' });
  await company.api.post('/api/ecommerce/products', { inventoryItemId: itemId });
  // Asks for a question mark, so it answers only the reads of the list that carry a query.
  await page.route(/\/api\/inventory\/items\?/u, (route) => route.fulfill({ json: { items } }));
  await page.goto('/ecommerce/?tab=products');
  await screenAction(page, 'From Inventory');
  await expect(topDialog(page).getByText('KTG-0')).toBeVisible();
  await topDialog(page).getByRole('searchbox').focus();
  await slowProcessor(page);
  // Typed without the space that the names have, as in Kitenge print 12.
  await timeTyping(page, 'Keystroke in the search of the import', 'print12');
});
