/*
 * Browser tests of car rental, from a visitor's booking in the portal to deposits, late returns
 * and the invoices that follow. Records are seeded over the API, the page is driven through the
 * harness helpers, and the outcome is read from the page and from the server's stores. Dates are
 * counted from today, and prices are mostly 100,000 a day, so a sum can be read as a number of
 * days. Several tests cut off a request on purpose, before or after the server has handled it, to
 * show that trying again neither doubles nor loses a charge.
 */
import type { Page } from '@playwright/test';
import { addDays, today } from '#contract/calendar-day.ts';
import { agree, fromMenu, popupOf, press, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { recordsOf } from '#server/fleet/fleet-store.ts';

/**
 * Gives a day counted from today as the date fields take it: year-month-day is split at the dashes
 * and turned round to day/month/year. A negative number goes back in time.
 */
const inDays = (days: number) => addDays(today(), days).split('-').toReversed().join('/');

test('a visitor books a car, staff confirm it, and the deposit is held', async ({
  page,
  browser,
  baseURL,
  company,
}) => {
  await company.api.post('/api/tarvolt360/vehicles', { plateNumber: 'T 529 ECD', dailyRate: 100_000 });
  // A page made from the browser has a context of its own, apart from the staff's signed-in page.
  // Both stay open side by side, and the test closes this one itself.
  const visitor = await browser.newPage({ baseURL, viewport: PHONE });
  await visitor.goto(`/tarvolt360/portal/?mode=rental&company=${company.context.tenantId}`);
  await visitor.getByLabel('Pickup').fill(inDays(2));
  await visitor.getByLabel('Return').fill(inDays(5));
  await press(visitor, 'Search');
  // From day 2 to day 5 are three days at 100,000.
  await expect(visitor.getByRole('button', { name: /T 529 ECD/ })).toContainText('300,000');
  await visitor.getByLabel('Full name').fill('Grace Mwakasege');
  await visitor.getByLabel('Phone').fill('0754220913');
  await press(visitor, 'Request booking');
  // On a phone-sized screen the message could land below the fold, so it must be in view and not
  // merely present.
  await expect(visitor.getByText('Booking requested: BK-0001')).toBeInViewport();

  // The results belong to the old dates, so a changed date takes the request button away until the
  // next search. The message about the booking already made stays. The date is then set back, so
  // that the later search covers the booked days.
  await visitor.getByLabel('Return').fill(inDays(6));
  await expect(visitor.getByText('Search to see what is free then.')).toBeVisible();
  await expect(visitor.getByRole('button', { name: 'Request booking' })).toBeHidden();
  await expect(visitor.getByText('Booking requested: BK-0001')).toBeVisible();
  await visitor.getByLabel('Return').fill(inDays(5));

  await page.goto('/tarvolt360/?mode=rental&tab=bookings');
  const booking = rowOf(page, 'Grace Mwakasege');
  await booking.click();
  await press(topDialog(page), 'Confirm booking');
  await expect(toastOf(page)).toContainText('Confirmed');
  // Once staff have confirmed, the same search finds the only car taken and clears the earlier
  // message.
  await press(visitor, 'Search');
  await expect(visitor.getByText('Booking requested')).toBeHidden();
  await expect(visitor.getByText('No vehicle is free')).toBeVisible();
  await visitor.close();

  await fromMenu(topDialog(page), 'Add deposit');
  await topDialog(page).getByLabel('Amount').fill('200000');
  await press(topDialog(page), 'Save');
  // Saving closes the deposit form but leaves the booking's dialog beneath it. That one must be
  // closed too before the deposit's row can be clicked.
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await page.keyboard.press('Escape');
  const deposit = rowOf(page, 'Mobile money');
  await deposit.click();
  // Collecting online needs an invoice for the booking, so the first attempt is refused. The
  // invoice is then requested from the booking and the same button tried again.
  await press(topDialog(page), 'Collect online');
  await expect(toastOf(page)).toContainText('Raise an invoice for this booking first');
  await page.keyboard.press('Escape');
  await booking.click();
  await fromMenu(topDialog(page), 'Request invoice');
  await expect(toastOf(page)).toContainText('Invoice requested');
  await page.keyboard.press('Escape');
  await deposit.click();
  // The click is handed over as a function, so that the wait for the popup surrounds it and the
  // window cannot open unnoticed.
  const checkout = await popupOf(page, () => press(topDialog(page), 'Collect online'));
  await press(checkout, 'Pay');
  await expect(checkout.getByText('Paid', { exact: true })).toBeVisible();

  await page.goto('/tarvolt360/?mode=rental&tab=reports');
  // The deposit is reported as held and kept out of revenue, which shows just the 300,000 of the
  // hire.
  await expect(page.getByRole('group', { name: 'Deposits held' })).toContainText('200,000');
  await expect(page.getByRole('group', { name: 'Total revenue' })).toContainText('300,000');
});

test('a booking whose reply was lost never passes for one of another vehicle', async ({ page, company }) => {
  for (const plateNumber of ['T 111 AAA', 'T 222 BBB'])
    await company.api.post('/api/tarvolt360/vehicles', { plateNumber, dailyRate: 100_000 });
  await page.goto(`/tarvolt360/portal/?mode=rental&company=${company.context.tenantId}`);
  await page.getByRole('button', { name: /T 111 AAA/ }).click();
  await page.getByLabel('Full name').fill('Grace Mwakasege');
  await page.getByLabel('Phone').fill('0754220913');
  // The server handles the request and stores the booking, but the page sees a failure. The
  // visitor cannot tell whether the booking exists, and that is the situation under test.
  await page.route('**/booking-requests*', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await press(page, 'Request booking');
  await expect(page.getByRole('alert')).toContainText('Network error');
  // Removes the route and waits for handlers still running, so the next request gets its reply.
  await page.unrouteAll({ behavior: 'wait' });

  // The second request is for other dates and another car, though the name and phone are the same.
  // It must become BK-0002 and not be answered with the stored BK-0001.
  await page.getByLabel('Return').fill(inDays(9));
  await press(page, 'Search');
  await page.getByRole('button', { name: /T 222 BBB/ }).click();
  await press(page, 'Request booking');
  await expect(page.getByText('Booking requested: BK-0002')).toBeVisible();
  const plates = new Map(
    recordsOf('vehicle')
      .list(company.context)
      .map((one) => [one.vehicleId, one.plateNumber]),
  );
  const booked = recordsOf('rental_booking').list(company.context);
  // Both bookings are there, each with its own vehicle. A booking without a vehicle would give
  // undefined here and fail the comparison.
  expect(booked.map(({ vehicleId = '' }) => plates.get(vehicleId))).toEqual(['T 111 AAA', 'T 222 BBB']);
});

test('a hire at the desk takes the price and deposit of its rate plan, and follows another vehicle', async ({
  page,
  company,
}) => {
  const add = (path: string, body: object) => company.api.post<{ vehicleId: string }>(`/api/tarvolt360/${path}`, body);
  await add('vehicles', { plateNumber: 'T 111 AAA', dailyRate: 90_000 });
  const { vehicleId } = await add('vehicles', { plateNumber: 'T 222 BBB', dailyRate: 100_000 });
  await company.api.post('/api/accounting/customers', { displayName: 'Juma Hassan', phone: '0765999888' });
  // The plan belongs to T 222 BBB alone and overrides that vehicle's own 100,000 a day. T 111 AAA
  // has no plan and keeps its 90,000.
  await add('rental-rate-plans', { name: 'Safari', vehicleId, dailyRate: 120_000, depositAmount: 200_000 });
  await page.goto('/tarvolt360/?mode=rental&action=new-rental');
  const form = topDialog(page);
  await form.getByLabel('Pickup').first().fill(inDays(2));
  await form.getByLabel('Return').first().fill(inDays(5));
  // Compares the three fields in order. A figure left out is expected to be empty, so the call
  // with two values also demands an empty deposit.
  const figures = async (...expected: string[]) => {
    for (const [index, label] of ['Daily rate', 'Total', 'Deposit'].entries())
      await expect(form.getByLabel(label)).toHaveValue(expected[index] ?? '');
  };
  await choose(form.getByRole('combobox', { name: 'Vehicle' }), 'T 222 BBB');
  // Three days at the plan's 120,000 make 360,000. With the other vehicle it is three times
  // 90,000, and the plan's deposit must not stay behind.
  await figures('120,000', '360,000', '200,000');
  await choose(form.getByRole('combobox', { name: 'Vehicle' }), 'T 111 AAA');
  await figures('90,000', '270,000');

  // Another man of a known name.
  await form.getByLabel('Customer').fill('juma hassan');
  await expect(page.getByRole('option', { name: /Juma Hassan/ })).toBeVisible();
  // Leaving the field recognises the customer despite the lower case and fills in the phone on
  // record. A different phone then raises the question whether this is the same person.
  await form.getByLabel('Customer').press('Tab');
  await expect(form.getByLabel('Phone')).toHaveValue('0765999888');
  await form.getByLabel('Phone').fill('0713555666');
  await press(form, 'Save');
  await press(page.locator('.overlay-question'), 'No, another');
  await expect(toastOf(page)).toContainText('saved.');
  // Answering "No, another" keeps the two apart by adding the phone to the new customer's name.
  expect(recordsOf('rental_booking').list(company.context)).toMatchObject([
    { customerName: 'Juma Hassan (0713555666)' },
  ]);
});

// The hire ran for three days and ended two days ago, so 300,000 is invoiced first and the late
// days come on a second invoice. The deposit of 900,000 covers both.
test('a late return of a hire that was invoiced is charged on top, and the deposit pays it', async ({
  page,
  company: { api, context },
}) => {
  const add = (path: string, body: object) => api.post<Record<string, string>>(`/api/tarvolt360/${path}`, body);
  const { vehicleId } = await add('vehicles', { plateNumber: 'T 111 AAA', dailyRate: 100_000 });
  const hire = { pickupAt: addDays(today(), -5), returnAt: addDays(today(), -2), status: 'active' };
  const { bookingId } = await add('rental-bookings', {
    ...hire,
    vehicleId,
    customerName: 'Grace',
    phone: '0754220913',
  });
  await add('rental-deposits', { bookingId, amount: 900_000, method: 'cash', status: 'held' });
  const dialog = topDialog(page);
  await page.goto('/tarvolt360/?mode=rental&tab=bookings');
  await rowOf(page, 'Grace').click();
  await fromMenu(dialog, 'Request invoice');
  await expect(toastOf(page)).toContainText('Invoice requested');
  await press(dialog, 'Take back');
  await press(dialog, 'Save');
  await expect(page.locator('.overlay-question')).toContainText('has been invoiced already. Charge');
  await agree(page);
  await expect(toastOf(page).filter({ hasText: 'Invoice requested' })).toBeVisible();
  const extra = recordsOf('rental_extra').list(context)[0]?.totalAmount ?? 0;
  // The return form is saved as it opens, so the charge is not pinned to one figure. Two days late
  // is the least it can be.
  expect(extra).toBeGreaterThanOrEqual(200_000);
  await page.goto('/tarvolt360/?mode=rental&tab=bookings');
  await rowOf(page, 'Held').click();
  await press(dialog, 'Use on the booking’s invoices');
  await expect(dialog).toContainText('Captured');
  const open = documents.list(context).map((document) => [document.documentType, document.outstandingAmount]);
  // What remains of the deposit is an advance of 900,000 - 300,000 - extra. With an extra of
  // 200,000 that is 400,000, and both invoices are settled.
  expect(open).toEqual([
    ['customer_advance', 600_000 - extra],
    ['invoice', 0],
    ['invoice', 0],
  ]);
});

/**
 * Changes the return day of BK-0001 and agrees to the first question that follows. Midnight is set
 * so that lateness comes out in whole days. Where the hire was due two days ago, -2 is on time, -1
 * is one day late and 0 is two. Further questions are left to the caller, and opening the page
 * anew lets it be called from any state.
 */
async function correctReturn(page: Page, days: number): Promise<void> {
  const dialog = topDialog(page);
  await page.goto('/tarvolt360/?mode=rental&tab=handovers');
  await rowOf(page, 'BK-0001').click();
  await press(dialog, 'Edit');
  await dialog.getByLabel('Returned', { exact: true }).fill(inDays(days));
  await dialog.getByLabel('Time').fill('00:00');
  await press(dialog, 'Save');
  await agree(page);
}

test('a late return that is corrected takes back what it charged, before the invoice and after it', async ({
  page,
  company: { api, context },
}) => {
  const add = (path: string, body: object) => api.post<Record<string, string>>(`/api/tarvolt360/${path}`, body);
  const { vehicleId } = await add('vehicles', { plateNumber: 'T 111 AAA', dailyRate: 100_000 });
  const hire = { pickupAt: addDays(today(), -5), returnAt: addDays(today(), -2), status: 'active' };
  await add('rental-bookings', { ...hire, vehicleId, customerName: 'Grace', totalAmount: 300_000 });
  const dialog = topDialog(page);
  const correct = (days: number) => correctReturn(page, days);
  // The unpaid amounts of all documents in the order of the list, read afresh at each call. The
  // hire comes first and late charges follow.
  const owed = () => documents.list(context).map((document) => document.outstandingAmount);

  await page.goto('/tarvolt360/?mode=rental&tab=bookings');
  await rowOf(page, 'Grace').click();
  await press(dialog, 'Take back');
  await press(dialog, 'Save');
  // This request is stopped before it reaches the server. The question must stay open after the
  // error, so that agreeing a second time completes the change.
  await page.route('**/rental-bookings/update*', (route) => route.abort(), { times: 1 });
  await agree(page);
  await expect(toastOf(page)).toContainText('Network error');
  await agree(page);
  await expect(toastOf(page)).toContainText('BK-0001 is now');
  // Nothing is invoiced yet, so the late days had raised the price of the booking itself. An
  // on-time return brings it back to 300,000.
  await correct(-2);
  await expect(toastOf(page)).toContainText('BK-0001 is now TSh 300,000');

  await page.goto('/tarvolt360/?mode=rental&tab=bookings');
  await rowOf(page, 'Grace').click();
  await fromMenu(dialog, 'Request invoice');
  await expect(toastOf(page)).toContainText('Invoice requested');

  // Declined after the charge was stored, but not the booking's new date.
  await page.route('**/rental-bookings/update*', (route) => route.abort(), { times: 1 });
  await correct(-1);
  // Answering "No" to the repeated question must undo the charge already stored. Just the hire's
  // own 300,000 is left owing.
  await press(page.locator('.overlay-question'), 'No');
  await expect(toastOf(page)).toContainText('TSh 100,000 taken off');
  expect(owed()).toEqual([300_000]);

  // Two days late now give a second invoice of 200,000, since the hire is already invoiced.
  // Correcting to one day lowers that same invoice to 100,000.
  await correct(0);
  await expect(toastOf(page).filter({ hasText: 'Invoice requested' })).toBeVisible();
  expect(owed()).toEqual([300_000, 200_000]);
  await correct(-1);
  await expect(toastOf(page)).toContainText('TSh 100,000 taken off');
  expect(owed()).toEqual([300_000, 100_000]);
  // Declined after the booking's date was stored, but not the lower charge.
  await page.route('**/records/transition*', (route) => route.abort(), { times: 1 });
  await correct(-2);
  await press(page.locator('.overlay-question'), 'No');
  // The same correction is made again after the interrupted one and must still find the charge to
  // lower. The invoice stays in the list with nothing owing.
  await correct(-2);
  await expect(toastOf(page)).toContainText('TSh 100,000 taken off');
  expect(owed()).toEqual([300_000, 0]);

  // Moved on twice, it has two such charges.
  for (const [days, charges] of [
    [-1, [100_000]],
    [0, [100_000, 100_000]],
    [-2, [0, 0]],
  ] as const) {
    // The invoice lowered to zero is not used again. One day late adds a new 100,000, the second
    // day adds another, and an on-time return brings both to zero.
    await correct(days);
    await expect.poll(owed).toEqual([300_000, 0, ...charges]);
  }
});

test('the days of a late return are asked for before the hire is completed, and billed once however it is corrected', async ({
  page,
  company: { api, context },
}) => {
  const add = (path: string, body: object) => api.post<Record<string, string>>(`/api/tarvolt360/${path}`, body);
  const { vehicleId } = await add('vehicles', { plateNumber: 'T 111 AAA', dailyRate: 100_000 });
  const hire = { pickupAt: addDays(today(), -5), returnAt: addDays(today(), -2), status: 'active' };
  const { bookingId } = await add('rental-bookings', { ...hire, vehicleId, customerName: 'Grace' });
  await page.goto('/tarvolt360/?mode=rental&tab=bookings');
  await rowOf(page, 'Grace').click();
  await fromMenu(topDialog(page), 'Request invoice');
  await expect(toastOf(page)).toContainText('Invoice requested');
  const invoices = () => documents.list(context, { documentType: 'invoice' });
  const [hired] = invoices();
  // Rewrites the hire's invoice with its first line at another price, as if edited in Accounting.
  // `hired` is the invoice as it was when first read, so the rest of the line stays the same.
  const priceHire = (unitPrice: number) =>
    api.put(`/api/accounting/invoices/${hired?.invoiceId}`, { lines: [{ ...hired?.lines[0], unitPrice }] });
  // Accounting has charged the cleaning there, and the page was closed before anybody answered for the days.
  await priceHire(400_000);
  await add('return-checks', { bookingId, returnedAt: `${today()}T00:00` });
  await page.reload();
  await rowOf(page, 'Grace').click();
  await press(topDialog(page), 'Complete booking');
  // The invoice stands at 400,000 against a booking of 300,000, so the difference might already
  // cover the late days. Answering "No" says it does not, and the full two days, 200,000, are then
  // offered.
  await expect(page.locator('.overlay-question')).toContainText('already charges TSh 100,000 more than the booking.');
  await press(page.locator('.overlay-question'), 'No');
  await expect(page.locator('.overlay-question')).toContainText('Charge TSh 200,000 more?');
  await agree(page);
  // The hire is completed after the questions have been answered. The store is read until the
  // status arrives.
  await expect.poll(() => recordsOf('rental_booking').get(context, bookingId ?? '').status).toBe('completed');
  await priceHire(300_000);

  const charges = () => invoices().map(({ totalAmount, creditedAmount }) => totalAmount - creditedAmount);
  // With the hire back at 300,000, the amount of 200,000 singles out the late charge.
  const late = invoices().find(({ totalAmount }) => totalAmount === 200_000)?.invoiceId;
  await api.post(`/api/accounting/invoices/${late}/pay`, { paidAmount: 200_000 });
  // Once paid, the late charge is no longer lowered by a correction. An on-time return says it
  // still stands, two days late matches it again, and one day late leaves it as it is.
  await correctReturn(page, -2);
  await expect(toastOf(page)).toContainText('still stands. Credit it in Accounting.');
  await correctReturn(page, 0);
  await expect(toastOf(page)).toContainText('The charge stays.');
  expect(charges()).toEqual([300_000, 200_000]);
  await correctReturn(page, -1);
  await expect(toastOf(page)).toContainText('keeps its amount');
  const lines = [{ description: 'A day less', quantity: 1, unitPrice: 100_000, taxRate: 0 }];
  await api.post('/api/accounting/invoices', { documentType: 'credit_note', linkedDocumentId: late, lines });
  // Three days late cost 300,000. The paid 200,000 less the credited 100,000 already covers one
  // day, so the new invoice is for 200,000 and not for the full sum.
  await correctReturn(page, 1);
  await expect.poll(charges).toEqual([300_000, 100_000, 200_000]);
});

test('a paid hire that becomes longer tells what its invoice lacks, and a request adds it', async ({
  page,
  company: { api, context },
}) => {
  const post = (path: string, body: object) => api.post<Record<string, string>>(`/api/tarvolt360/${path}`, body);
  const { vehicleId } = await post('vehicles', { plateNumber: 'T 111 AAA', dailyRate: 100_000 });
  const hire = { pickupAt: `${addDays(today(), 2)}T09:00`, returnAt: `${addDays(today(), 5)}T09:00` };
  await post('rental-bookings', { ...hire, vehicleId, customerName: 'Grace', status: 'confirmed' });
  const dialog = topDialog(page);
  await page.goto('/tarvolt360/?mode=rental&tab=bookings');
  await rowOf(page, 'Grace').click();
  await fromMenu(dialog, 'Request invoice');
  await expect(toastOf(page)).toContainText('Invoice requested');
  // Reads the invoice anew at each call, so the check after the second request sees the changed
  // amounts.
  const invoice = () => documents.list(context, { documentType: 'invoice' })[0];
  await api.post(`/api/accounting/invoices/${invoice()?.invoiceId}/pay`, { paidAmount: 300_000 });

  await fromMenu(dialog, 'Edit');
  // Only the day moves and the time stays at 09:00, so the hire grows from three days to five,
  // from 300,000 to 500,000. Saving just tells what the invoice lacks, and the bill changes on
  // request.
  await dialog.getByLabel('Return').first().fill(inDays(7));
  await press(dialog, 'Save');
  await expect(toastOf(page)).toContainText('does not have this yet. “Request invoice” adds it.');
  await fromMenu(dialog, 'Request invoice');
  await expect(toastOf(page)).toContainText('is now up to date');
  // The paid invoice itself was raised. The 300,000 already received still counts, which leaves
  // the two added days to pay.
  expect(invoice()).toMatchObject({ totalAmount: 500_000, paidAmount: 300_000, outstandingAmount: 200_000 });

  await fromMenu(dialog, 'Add extra');
  await dialog.getByLabel('Name').fill('Child seat');
  await dialog.getByLabel('Unit amount').fill('30000');
  await press(dialog, 'Save');
  await expect(toastOf(page)).toContainText('does not have this. “Request invoice” on the booking BK-0001 bills it.');
  await fromMenu(dialog, 'Request invoice');
  await expect(toastOf(page)).toContainText('Invoice requested');
  const totals = documents.list(context, { documentType: 'invoice' }).map(({ totalAmount }) => totalAmount);
  // The child seat is billed on an invoice of its own and the hire keeps its 500,000. Sets are
  // compared, so the order of the list does not matter.
  expect(new Set(totals)).toEqual(new Set([30_000, 500_000]));
});
