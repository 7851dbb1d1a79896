import type { Page } from '@playwright/test';
import { press } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';

const openBackupPanel = (page: Page) => page.getByRole('button', { name: 'Cloud backup' }).click();

async function connectDrive(page: Page) {
  await page.goto('/kit/frame/?tab=invoices');
  await openBackupPanel(page);
  await press(page, 'Connect Google Drive');
  await press(page, 'Allow');
  await expect(page.getByText('Google Drive connected.')).toBeVisible();
  await expect(page).toHaveURL('/kit/frame/?tab=invoices');
}

test('1,200 credits cost 30,000 and are on the card after paying', async ({ page, company: _company }) => {
  const scripts: string[] = [];
  page.on('request', (request) => scripts.push(request.url()));
  await page.goto('/kit/frame/');
  const card = page.getByRole('button', { name: '100 SMS' });
  await expect(card).toBeVisible();
  expect(scripts.join()).not.toMatch(/top-up-sheet|backup-panel|switcher-panels|account-menu/);

  await card.click();
  const quantity = page.getByLabel('Number of SMS');
  await quantity.fill('200000');
  await expect(page.getByText('Out of range')).toBeVisible();
  await quantity.fill('');
  await press(page, 'Pay →');
  await expect(page.getByText('Enter a valid SMS quantity.')).toBeVisible();
  await quantity.fill('12000');
  await page.route('**/sms-credits/checkout', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(page, 'Pay →');
  await expect(page.getByText('Network error starting checkout.')).toBeVisible();
  await quantity.fill('1200');
  await expect(page.getByText('TSh 30,000')).toBeVisible();
  await press(page, 'Pay →');
  await press(page, 'Pay');
  await expect(page.getByRole('button', { name: '1,300 SMS' })).toBeVisible();
});

test('an address that is no web page is never opened', async ({ page, company: _company }) => {
  const json = { checkoutUrl: 'javascript:alert(1)', authorizeUrl: 'javascript:alert(1)' };
  await page.route(/\/(checkout|connect)$/, (route) => route.fulfill({ json }));
  await page.goto('/kit/frame/');
  await page.getByRole('button', { name: '100 SMS' }).click();
  await press(page, 'Pay →');
  await expect(page.getByText('Could not start checkout:')).toBeVisible();
  await press(page, 'Cancel');
  await openBackupPanel(page);
  await press(page, 'Connect Google Drive');
  await expect(page.getByText('Could not start Google sign-in')).toBeVisible();
});

test('a removed customer comes back from a backup, and the counts say so', async ({ page, company: { api } }) => {
  const add = (displayName: string) => api.post<{ customerId: string }>('/api/accounting/customers', { displayName });
  const [removed] = await Promise.all(['Asha', 'Baraka', 'Chausiku'].map(add));
  await connectDrive(page);
  await openBackupPanel(page);
  await expect(page.getByText('No backups yet.')).toBeVisible();
  await press(page, 'Run backup now');
  await press(page, 'Restore from this…');
  await api.delete(`/api/accounting/customers/${removed?.customerId}`);

  await page.getByPlaceholder('Search tables…').fill('customers');
  await press(page, 'Restore');
  await expect(page.getByText('Restore Customers (3 rows) using "skip" mode?')).toBeVisible();
  await press(page, 'OK');
  await expect(page.getByText('Customers: 1 written, 2 skipped')).toBeVisible();
  expect((await api.get('/api/accounting/customers')).customers).toHaveLength(3);

  await page.getByRole('checkbox', { name: 'Select row', exact: true }).check();
  await press(page, 'Restore 1 selected');
  await press(page, 'OK');
  await expect(page.getByText('0 rows written · 3 already existed · 0 failed.')).toBeVisible();
});

test('a refused list, backup or disconnection shows as a failure', async ({ page, company: _company }) => {
  await connectDrive(page);
  await page.route(/\/drive\/(backups|sync-now|disconnect)$/, (route) => route.fulfill({ status: 500, json: {} }));
  await openBackupPanel(page);
  await expect(page.getByText('Could not list the backups.')).toBeVisible();
  await press(page, 'Run backup now');
  await expect(page.getByText('Could not start backup.')).toBeVisible();
  await press(page, 'Disconnect');
  await press(page, 'OK');
  await expect(page.getByText('Could not disconnect')).toBeVisible();

  await page.unrouteAll();
  await press(page, 'Disconnect');
  await press(page, 'OK');
  await expect(page.getByRole('button', { name: 'Cloud backup Off' })).toBeVisible();
});
