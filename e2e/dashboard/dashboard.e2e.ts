/*
 * Checks that the dashboard agrees with the books behind it, and that it holds up when a read
 * fails or there is little to show. The figures come from sample books, from API calls or from
 * forms filled in on the page, and are read back from cards found by their accessible names. Where
 * requests are counted, refused or forbidden, the listener or route is in place before the page
 * load or click it concerns, as it would otherwise miss some.
 */
import { press } from '#e2e/harness/controls.ts';
import { downloadFrom } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { settled } from '#e2e/harness/settled.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { HOTEL, smallHotel } from '#server/hotel/testing/small-hotel.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { keepSampleBooks } from '#server/reporting/sample-books.ts';

test('shows the books, and reads each path once', async ({ page, company }) => {
  await keepSampleBooks(company);
  const reads: string[] = [];
  page.on(
    'request',
    (request) => /\/api\/(accounting|reporting|inventory)\//.test(request.url()) && reads.push(request.url()),
  );
  await page.goto('/dashboard/');

  await expect(page.getByRole('group', { name: 'Money received' })).toContainText('TSh 1.2M');
  await expect(page.getByRole('group', { name: 'Net profit' })).toContainText('TSh 600K');
  await expect(page.getByRole('region', { name: 'Company Wealth' })).toContainText('Cash & bankTSh 5,780,000');
  await page.getByRole('tab', { name: 'Financial' }).click();
  // A net profit of 600K at 60% puts the revenue at TSh 1M; the 1.2M of money received is a
  // different figure.
  await expect(page.getByRole('group', { name: 'Where the Revenue Went' })).toContainText('Net ProfitTSh 600K60%');
  await page.mouse.wheel(0, 5000);
  await expect(page.getByRole('button', { name: /^Expenses/ })).toContainText('Net PositionTSh 600K');
  // Cards may still be reading after the scroll, so the list is compared once the page has
  // settled. A URL that was read twice makes the list longer than its set.
  await settled(page);
  expect(reads).toEqual([...new Set(reads)]);
});

test('a hotel guest’s payment counts once, when it comes, as in Payments and Cash Flow', async ({ page, company }) => {
  const { api } = company;
  const { roomId, booking } = await smallHotel(company);
  const { reservationId } = await api.post<{ reservationId: string }>(`${HOTEL}/reservations`, booking);
  const stay = `${HOTEL}/reservations/${reservationId}`;
  await api.post(`${stay}/room`, { roomId });
  const { folioId } = await api.post<{ folioId: string }>(`${stay}/check-in`);
  await api.post(`${HOTEL}/folios/${folioId}/payments`, { amount: 510_000, method: 'cash' });

  // Runs once while the folio is open and once after it is closed. The payment must read 510,000
  // on all three pages both times; a close that booked it again would show as a doubled sum or a
  // second deposit.
  const readEverywhere = async () => {
    await page.goto('/dashboard/');
    const tile = page.getByRole('group', { name: 'Money received' });
    await expect(tile).toContainText(/TSh 510K.*on 1 deposit this month/);
    await page.goto('/payments/');
    await expect(page.getByRole('group', { name: 'Collected this month' })).toContainText('510,000');
    await page.goto('/accounting/?report=cf');
    await expect(page.getByRole('row', { name: 'Received from customers' })).toContainText('510,000');
  };
  await readEverywhere();
  await api.post(`${HOTEL}/folios/${folioId}/close`);
  await readEverywhere();
});

test('restates a foreign invoice in shillings', async ({ page, company }) => {
  // No quantity is given and one is counted: 1000 dollars at 2500 make 2,500,000 shillings.
  const lines = [{ description: 'Safari', unitPrice: 1000 }];
  await company.api.post('/api/accounting/invoices', {
    customerName: 'Acacia Tours',
    status: 'sent',
    currencyCode: 'USD',
    exchangeRate: 2500,
    lines,
  });
  await page.goto('/dashboard/');
  await expect(page.getByRole('region', { name: 'Top Customers' })).toContainText('TSh 2.5M');
  await expect(page.getByRole('region', { name: 'Recent Invoices' })).toContainText('TSh 2.5M');
});

test('a failed read is shown as one, is never saved as a report, and leaves the other cards standing', async ({
  page,
  company,
}) => {
  await keepSampleBooks(company);
  // Net profit does not depend on this read, so it must still show 600K while the compliance card
  // reports the failure.
  await page.route('**/api/accounting/invoices?*', (route) => route.fulfill({ status: 500, json: { error: 'down' } }));
  await page.goto('/dashboard/');
  await expect(page.getByRole('group', { name: 'TRA compliance' })).toContainText('Could not load');
  await expect(page.getByRole('group', { name: 'Net profit' })).toContainText('TSh 600K');

  await page.getByRole('tab', { name: 'Export' }).click();
  const download = page
    .locator('#dash-atab-export')
    .getByRole('listitem')
    .filter({ hasText: 'Invoices' })
    .getByRole('button');
  await download.click();
  await expect(page.getByRole('alertdialog')).toContainText('Export failed. Please try again.');
  await page.keyboard.press('Escape');

  // With the route gone, the same button must deliver a file. The customer's name in it shows that
  // it holds rows.
  await page.unrouteAll();
  expect(await downloadFrom(download)).toEqual({
    name: expect.stringMatching(/^invoices-report-.*\.csv$/),
    text: expect.stringContaining('Mwanza Fresh Fish'),
  });
});

test('the chosen branch scopes the figures, and outlasts a failed branch list', async ({ page, company }) => {
  await keepSampleBooks(company);
  addBranch(company.context, { name: 'Arusha' });
  const profit = page.getByRole('group', { name: 'Net profit' });
  await page.goto('/dashboard/');
  // Seeing 600K first proves that the zero below comes from choosing Arusha, which has no books of
  // its own.
  await expect(profit).toContainText('TSh 600K');
  await page.getByLabel('Branch filter').selectOption('Arusha');
  await expect(profit).toContainText('Revenue TSh 0');

  // The choice must survive the reload even though the list of branches cannot be read; falling
  // back to all branches would bring the revenue back.
  await page.route('**/api/tenants/branches*', (route) => route.fulfill({ status: 500, json: {} }));
  await page.reload();
  await expect(profit).toContainText('Revenue TSh 0');
});

test('the demo needs no session, and its links lead nowhere', async ({ page }) => {
  // Any API request runs into an expectation that cannot hold, and so fails the test.
  await page.route('**/api/**', () => expect('a request').toBe('none'));
  await page.goto('/demo/');
  await page.getByRole('link', { name: 'View all' }).click();
  await expect(page.getByRole('status')).toContainText('Demo mode — sign up free');
  await expect(page).toHaveURL(/\/demo\/$/);
});

test('a new company is led to its first item and its first sale, and then no longer', async ({
  page,
  company: _company,
}) => {
  await page.goto('/dashboard/');
  await press(page, 'New item');
  const item = page.getByRole('dialog', { name: 'New Item' });
  await item.getByLabel('Name').fill('Sukari');
  await item.getByLabel('Selling Price').fill('3000');
  await press(item, 'Save');
  // Waiting for the dialog to go keeps the next page load from cutting the save off.
  await expect(item).toBeHidden();

  await page.setViewportSize(PHONE);
  await page.goto('/dashboard/');
  await press(page.getByRole('region', { name: 'Home' }), 'New sales receipt');
  const sale = page.getByRole('dialog', { name: 'New Sales Receipt' });
  await choose(sale.getByLabel('Item', { exact: true }), 'Sukari');
  await choose(sale.getByLabel('Deposit To'), 'Cash');
  await press(sale, 'Save Receipt');
  await expect(sale).toBeHidden();

  await page.goto('/dashboard/');
  // A count of zero also holds on a page that is still blank, so the test waits for content and
  // then for quiet before it looks.
  await expect(page.getByText('Company Wealth').first()).toBeVisible();
  await settled(page);
  await expect(page.getByText('Record your first sale to see your figures here.')).toHaveCount(0);
});
