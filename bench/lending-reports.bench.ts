/*
 * Times ten report previews over thousands of loans and their repayments. The loans and payments
 * are inserted in one transaction, and the reports are then opened from the same page, one after
 * the other. Each is closed again before the next, because the clock stops as soon as a paper is
 * found. A report is timed once, not as a median.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { payments } from '#server/microfinance/loans/loan-records.ts';
import { paidOutLoan } from '#server/microfinance/testing/paid-out-loan.ts';
import { report, slowProcessor } from './measure.ts';

const LOANS = 5000;
const REPAYMENTS_EACH = 10;
const BUDGET_MS = 1000;

/** The reports with the most rows, or the most work for each. */
const HEAVIEST: [category: string, title: string][] = [
  ['Business', 'Portfolio Overview'],
  ['Business', 'Revenue by Month'],
  ['Business', 'Branch Performance'],
  ['Clients', 'All Clients'],
  ['Loans', 'All Loans'],
  ['Repayments', 'Daily Collection'],
  ['Arrears & Risk', 'Missed Instalments'],
  ['Financial', 'Interest Income Report'],
  ['Financial', 'Collections Reconciliation'],
  ['Custom', 'Run report'],
];

/** Milliseconds from a click until the frame that shows the paper. It runs in the page. */
async function timeToPreview(button: HTMLElement): Promise<number> {
  const start = performance.now();
  button.click();
  // Looks once a frame, so the time is no finer than a frame. A paper left open by an earlier
  // report would end the loop at once.
  while (!document.querySelector('#mfRptBody')) await new Promise(requestAnimationFrame);
  // The callback runs before its frame is painted, and the timer set in it fires afterwards.
  await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
  return performance.now() - start;
}

test('previews from 5,000 loans and 50,000 repayments, on a slow processor', async ({ page, company: { context } }) => {
  test.setTimeout(400_000);
  context.db.transaction(() => {
    // The first loan also brings the product that the other 4,999 share. It gets no repayments, so
    // these come to 49,990.
    const { productId } = paidOutLoan(context);
    for (let index = 1; index < LOANS; index += 1) {
      const { loanId } = paidOutLoan(context, { daysAgo: index % 90, product: { productId } });
      for (let paid = 0; paid < REPAYMENTS_EACH; paid += 1) {
        // The parts must add up to the total: 20,000 and 1,200 make 21,200.
        const split = { totalAmount: 21_200, principalApplied: 20_000, interestApplied: 1200, penaltyApplied: 0 };
        // Nine days apart, going back from today to 81 days ago.
        const receipt = { paymentNumber: `RP-${index}-${paid}`, paymentDate: addDays(today(), -paid * 9) };
        payments.insert(context, { ...split, ...receipt, loanId, method: 'cash', status: 'confirmed' });
      }
    }
  });

  const paper = page.locator('#mfRptBody .mf-rpt-title');
  async function open(category: string, title: string) {
    await page.locator('#mfRptRail').getByRole('button', { name: category }).click();
    const button = page.locator('#mfRptGrid').getByRole('button', { name: title });
    // Playwright sends the function to the page as text, so it can use nothing from this module.
    const time = await button.evaluate(timeToPreview);
    await page.keyboard.press('Escape');
    await expect(paper).toBeHidden();
    return time;
  }

  await page.goto('/microfinance/?tab=reports');
  // Opened at full speed and not reported, so that what only the first preview has to load stays
  // out of the figures.
  await open('Business', 'Cash Position');
  await slowProcessor(page);
  for (const [category, title] of HEAVIEST) report(title, await open(category, title), 'ms', BUDGET_MS);
});
