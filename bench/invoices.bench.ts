/*
 * Times typing in the invoice list and in an invoice of 200 lines, then weighs the page's memory.
 * The books are filled directly through the server's own functions, without the API. The list is
 * searched first, which also brings up the long order that is opened for editing. The heap is read
 * last, when the list, the sheet and the catalogue have all been used.
 */
import { INVOICE_LIST, sheetLine } from '#e2e/accounting/books.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { items } from '#server/stock/items.ts';
import { report, slowProcessor, timeTyping } from './measure.ts';

const GOODS = ['Cement', 'Steel bar', 'Roofing sheet', 'Pipe clamp', 'Gloss paint'];

function linesOf(count: number) {
  return Array.from({ length: count }, (_, index) => ({
    description: `${GOODS[index % GOODS.length]} ${index}`,
    quantity: index + 1,
    unitPrice: 18_000,
    taxRate: 0.18,
  }));
}

function fillBooks({ context }: SignedIn): void {
  context.db.transaction(() => {
    for (let index = 0; index < 20_000; index += 1) {
      // Goods take turns by fives, so numbers ending in 3 or 8 are pipe clamps, such as Pipe clamp
      // grade 193.
      const name = `${GOODS[index % GOODS.length]} grade ${index}`;
      const prices = { sellingPrice: 1000 + index, standardCost: 0, currencyCode: 'TZS' };
      items.insert(context, {
        name,
        sku: `SKU-${index}`,
        ...prices,
        reorderLevel: 0,
        tracksExpiry: false,
        status: 'active',
      });
    }
    // Starts at 1 and makes 9,999 documents. The long order is the ten thousandth, and being made
    // last it is the newest.
    for (let index = 1; index < 10_000; index += 1) {
      createDocument(context, { customerName: `Customer ${index}`, lines: linesOf(3) });
    }
    createDocument(context, { customerName: 'Long Order Ltd', lines: linesOf(200) });
  });
}

test('10,000 documents, 20,000 items and a sheet of 200 lines', async ({ page, company }) => {
  fillBooks(company);
  await page.goto(INVOICE_LIST);
  const longOrder = page.getByRole('row', { name: /Long Order Ltd/ });
  await longOrder.waitFor();
  // Lets the page finish its pending work, so that this does not fall into the first keystrokes.
  await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
  await slowProcessor(page);
  const search = page.locator('#invSearchFilter');
  await search.focus();
  await timeTyping(page, 'a keystroke, list search', 'customer 987');

  await search.fill('long order');
  await longOrder.getByText('Long Order Ltd').click();
  // Listens before the click, since a request that finished sooner would be missed. The sheet is
  // not typed in until the catalogue has arrived.
  const catalogueRead = page.waitForEvent('requestfinished', (request) => request.url().includes('/inventory/items'));
  await page.locator('#invoiceDetailModal .dialog-footer').getByText('Edit').click();
  await catalogueRead;
  const line = sheetLine(page.locator('#newInvoiceModal'), 100);
  await line.quantity.fill('');
  await timeTyping(page, 'a keystroke, quantity in the sheet', '1234567');
  await line.item.fill('');
  await timeTyping(page, 'a keystroke, item search', 'pipe grade 19');
  // The words typed do not stand side by side in the name, so this shows that the search found
  // items by separate words.
  await expect(page.locator('.option-menu .option').first()).toContainText('Pipe clamp grade');

  const session = await page.context().newCDPSession(page);
  // Without this, the figure would include objects that are no longer in use and would vary with
  // the last collection.
  await session.send('HeapProfiler.collectGarbage');
  report('heap', (await session.send('Runtime.getHeapUsage')).usedSize / 1e6, 'MB', 150);
});
