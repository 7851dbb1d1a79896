/*
 * Times typing in the search of 5,000 loans, which share one product and are written in a single
 * transaction before the page opens.
 */
import { expect, test } from '#e2e/harness/test.ts';
import { paidOutLoan } from '#server/microfinance/testing/paid-out-loan.ts';
import { slowProcessor, timeTyping } from './measure.ts';

const LOANS = 5000;

test('5,000 clients with a loan each, on a slow processor', async ({ page, company: { context } }) => {
  test.setTimeout(300_000);
  context.db.transaction(() => {
    const { productId } = paidOutLoan(context);
    for (let index = 1; index < LOANS; index += 1) {
      paidOutLoan(context, { lastName: `Mrisho${index}`, daysAgo: index % 60, product: { productId } });
    }
  });

  await page.goto('/microfinance/?tab=loans');
  // The count shows that the whole list has arrived, not just its first rows.
  await expect(page.getByText(`${LOANS} loans`)).toBeVisible({ timeout: 60_000 });
  await page.waitForLoadState('networkidle');
  await slowProcessor(page);
  await page.locator('#loan-search').focus();
  // Fits 111 of the last names, as Mrisho42, Mrisho420 and Mrisho4200 do.
  await timeTyping(page, 'a keystroke in the search of loans', 'mrisho42');
});
