/*
 * Times the yearly sales report and typing in the cart of a new sale, in a plant with 22,060
 * recorded actions. Products, receipts and sales are all kept as actions, told apart by their
 * type, so one helper inserts them. The report is timed first, and the slowed page then goes on to
 * the sale.
 */
import type { Details } from '#contract/manufacturing/action.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { actions } from '#server/manufacturing/action-records.ts';
import { report, slowProcessor, timeTyping } from './measure.ts';

const SALES = 20_000;
const RECEIPTS = 2000;
const PRODUCTS = 60;

test('a plant with 20,000 sales and 2,000 receipts', async ({ page, company: { context, branchId } }) => {
  function fill(count: number, actionType: string, detailsOf: (number: number) => Details) {
    for (let number = 0; number < count; number += 1) {
      actions.insert(context, { actionType, details: detailsOf(number), branchId, isVoided: false });
    }
  }
  context.db.transaction(() => {
    fill(PRODUCTS, 'menu-item', (number) => ({
      name: `Bidhaa ${number}`,
      price: 2500,
      items: [{ name: `Unga ${number}`, qty: 1 }],
    }));
    // Receipts and sales refer to products by name, so the remainder keeps them to the 60 names
    // that exist: sale 60 is of Bidhaa 0 again.
    fill(RECEIPTS, 'stock-receive', (number) => ({
      'Total cost': 9000,
      items: [{ name: `Unga ${number % PRODUCTS}`, qty: 9 }],
    }));
    fill(SALES, 'sale-record', (number) => ({ Bidhaa: `Bidhaa ${number % PRODUCTS}`, Idadi: 2, 'Unit price': 2500 }));
  });

  await page.goto('/manufacturing/?tab=report:sales');
  await expect(page.getByRole('group', { name: 'Sales', exact: true })).toContainText('20,000');
  await slowProcessor(page);
  const period = page.getByLabel('Period', { exact: true });
  await period.focus();
  const start = performance.now();
  await period.selectOption('year');
  // The number of sales is 20,000 before the change as well, so only the description tells that
  // the year has been applied.
  await expect(page.locator('.screen-description')).toContainText(/^1 Jan.*31 Dec/);
  await expect(page.getByRole('group', { name: 'Sales', exact: true })).toContainText('20,000');
  report("the year's Sales Summary", performance.now() - start, 'ms', 500);

  await page.goto('/manufacturing/?action=sale-record');
  await page.locator('.counter-item').first().click();
  const quantity = page.getByLabel('Quantity: Bidhaa 0');
  await expect(page.locator('#ratiosWrap')).toContainText('Bidhaa 0');
  await quantity.focus();
  // Clicking the first item has put it in the cart. Five keys make four rounds, and the quantity
  // is emptied between them.
  await timeTyping(page, 'keystroke in a cart quantity', '23456');
});
