/*
 * Corrects cash sales in the invoice editor and checks that the recorded payment follows, or
 * stays, as the user answers. A test sells through the API, opens the invoice with correctTo,
 * answers the question about the sum received, and reads the invoice or ledger back. One
 * correction takes several requests, so `lose` breaks each of them in turn to prove that pressing
 * the button again finishes the job.
 */
import type { Page } from '@playwright/test';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { addDays, formatDayFirst, today } from '#contract/calendar-day.ts';
import { agree, press, topDialog } from '#e2e/harness/controls.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { addDocument, addItem, INVOICES, ledgerBalances, sheetLine } from './books.ts';

const YESTERDAY = addDays(today(), -1);
/**
 * The same object is sent with the payment and compared afterwards, so a corrected payment must
 * keep its method, date and reference. A payment booked anew under today's date would fail, since
 * this one is dated yesterday.
 */
const PAYMENT = { paymentMethod: 'account:1100', paymentDate: YESTERDAY, paymentReference: 'R7' };

/** Fifty sacks, paid on the spot. */
async function sellFifty(company: SignedIn, productId: string, more: object = {}) {
  // Fifty at 10,000 are 500,000, exactly the sum paid below, so nothing is owed. Anything in
  // `more` can change the sale's own date but not the payment's.
  const lines = [{ description: 'Rice', productId, quantity: 50, unitPrice: 10_000, taxRate: 0 }];
  const sale = await addDocument(company, { issueDate: YESTERDAY, lines, ...more });
  await company.api.post(`${INVOICES}/${sale.invoiceId}/pay`, { ...PAYMENT, paidAmount: 500_000 });
  return sale;
}

async function correctTo(page: Page, { invoiceId }: AccountingDocument, quantity: string) {
  await page.goto(`/accounting/?invoice=${invoiceId}`);
  // topDialog is called afresh for each step, because pressing Edit can put another dialog on top.
  await press(topDialog(page), 'Edit');
  await sheetLine(topDialog(page), 0).quantity.fill(quantity);
  await press(topDialog(page), 'Update Invoice');
}

/** The next such request is lost on its way, or its reply on the way back. */
async function lose(page: Page, method: string, path: RegExp, arrives: boolean) {
  // Only the first matching request is lost. The flag is set before anything is awaited, so a
  // second request meanwhile gets through, and so does the user's retry.
  let isLost = false;
  await page.route(path, async (route) => {
    if (isLost || route.request().method() !== method) return route.fallback();
    isLost = true;
    // With `arrives` the server carries the request out and only the reply is lost; otherwise it
    // hears nothing. The page sees the same failure both times, so it cannot tell which happened.
    if (arrives) await route.fetch();
    return route.abort();
  });
}

test.use({ viewport: PHONE });

test('a cash sale typed too high is corrected with its payment, wherever the connection is lost', async ({
  page,
  company,
}) => {
  test.setTimeout(300_000);
  const { itemId } = await addItem(company, { name: 'Rice', standardCost: 6000, quantity: 400 });
  // The requests of one correction, in order: take the payment off, change the invoice, record the
  // payment again. The endings of the patterns keep `/pay` and the invoice's own address from
  // matching longer paths.
  const steps = [
    ['POST', /delete-payments/],
    ['PUT', /invoices\/doc-[^/]*$/],
    ['POST', /\/pay(\?|$)/],
  ] as const;
  // Taken after the opening stock is booked, so that only the sales below make a difference.
  const before = ledgerBalances(company);
  let corrected = 0;
  for (const [method, path] of steps) {
    for (const arrives of [true, false]) {
      const sale = await sellFifty(company, itemId);
      await lose(page, method, path, arrives);
      await correctTo(page, sale, '5');
      await expect(page.getByText('TSh 500,000 is recorded as received. Was it TSh 50,000?')).toBeVisible();
      await agree(page);
      await expect(topDialog(page).getByRole('alert')).toContainText('Network error');
      // The retry starts from whatever the lost request left behind. It must end with exactly one
      // payment of 50,000, neither missing nor doubled.
      await press(topDialog(page), 'Update Invoice');
      await expect(topDialog(page)).toBeHidden();
      await page.unrouteAll();
      corrected += 1;
      const stored = await company.api.get<AccountingDocument>(`${INVOICES}/${sale.invoiceId}`);
      expect(stored).toMatchObject({ outstandingAmount: 0, payments: [{ ...PAYMENT, amount: 50_000 }] });
    }
  }
  // Six rounds each leave five sacks sold at 10,000 with a cost of 6,000. That is 300,000 in 1100
  // and 4000, and 180,000 moved from 1300 to 5000. Any half-finished round would shift these sums.
  expect(ledgerBalances(company)).toEqual({
    ...before,
    1100: corrected * 50_000,
    1300: (before[1300] ?? 0) - corrected * 30_000,
    4000: corrected * -50_000,
    5000: corrected * 30_000,
  });
});

test('a cash sale typed too low is corrected with its payment, unless the rest is owed', async ({ page, company }) => {
  const { itemId } = await addItem(company, { name: 'Rice', standardCost: 6000, quantity: 200 });
  // Sixty sacks come to 600,000. 'Yes' raises the payment to that sum; the other answer leaves it
  // at 500,000 and the remaining 100,000 owed.
  for (const [answer, owed] of [
    ['Yes', 0],
    ['No, the rest is owed', 100_000],
  ] as const) {
    const sale = await sellFifty(company, itemId);
    await correctTo(page, sale, '60');
    await expect(page.getByText('TSh 500,000 is recorded as received. Was it TSh 600,000?')).toBeVisible();
    await press(page, answer);
    await expect(page.getByText(`Invoice ${sale.referenceNumber} saved.`)).toBeVisible();
    expect(await company.api.get(`${INVOICES}/${sale.invoiceId}`)).toMatchObject({
      totalAmount: 600_000,
      outstandingAmount: owed,
      payments: [{ ...PAYMENT, amount: 600_000 - owed }],
    });
  }
});

test('a cash sale dated wrong takes its payment along to the right day', async ({ page, company }) => {
  const sale = await addDocument(company);
  await company.api.post(`${INVOICES}/${sale.invoiceId}/pay`, { paidAmount: 100_000 });
  await page.goto(`/accounting/?invoice=${sale.invoiceId}`);
  await press(topDialog(page), 'Edit');
  await topDialog(page).getByLabel('Issue Date').fill(formatDayFirst(YESTERDAY));
  await press(topDialog(page), 'Update Invoice');
  await press(page, 'Yes');
  await expect(page.getByText(`Invoice ${sale.referenceNumber} saved.`)).toBeVisible();
  // Only the issue date was typed, so the payment's date must have moved with it.
  expect(await company.api.get(`${INVOICES}/${sale.invoiceId}`)).toMatchObject({
    issueDate: YESTERDAY,
    outstandingAmount: 0,
    payments: [{ amount: 100_000, paymentDate: YESTERDAY }],
  });
});

test('the payment stays when the sum was received, and comes back when the month is locked', async ({
  page,
  company,
}) => {
  const { itemId } = await addItem(company, { name: 'Rice', standardCost: 6000, quantity: 100 });
  const sale = await sellFifty(company, itemId, { issueDate: '2020-01-31' });
  // The lock is set after the sale, which could otherwise not be booked in January 2020. It covers
  // the invoice's date but not the payment's, which is yesterday.
  await company.api.put('/api/accounting/transaction-lock', { date: '2020-02-01' });
  const before = ledgerBalances(company);
  await correctTo(page, sale, '5');
  await press(page, 'No');
  // 'No' says that the money really came in, so the lower total is not saved and the editor stays
  // open for another try.
  await expect(topDialog(page)).toContainText('Not saved, since TSh 500,000 was received.');
  await press(topDialog(page), 'Update Invoice');
  await press(page, 'Yes');
  await expect(topDialog(page).getByRole('alert')).toContainText(/locked/);
  // The lock refuses the changed invoice, and the books must then be as before, with the 500,000
  // payment still counted.
  expect(ledgerBalances(company)).toEqual(before);
});
