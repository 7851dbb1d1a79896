import { DAY_MS } from '#contract/durations.ts';
import { agree, fromMenu, press, rowAction, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { recordsOf } from '#server/fleet/fleet-store.ts';

test('a quotation becomes a job, its demurrage is billed once, and the client follows it', async ({
  page,
  browser,
  company,
}) => {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.goto('/tarvolt360/?mode=clearing&tab=jobs');
  await screenAction(page, 'Quotation');
  await topDialog(page).getByRole('combobox', { name: 'Client' }).fill('Mwanza Tiles');
  await topDialog(page).getByLabel('Lines').focus();
  await topDialog(page)
    .getByLabel('Lines')
    .fill('Port charges | 1 | 500000 | port_charge | disbursement | out_of_scope');
  await press(topDialog(page), 'Save');
  await rowOf(page, 'CQ-0001').click();
  await press(topDialog(page), 'Convert to job');
  await agree(page);
  await press(topDialog(page), 'Copy tracker link');
  await expect(toastOf(page)).toContainText('Tracker link copied.');
  const link = await page.evaluate(() => navigator.clipboard.readText());

  const clearingJobId = recordsOf('clearing_job').list(company.context)[0]?.clearingJobId;
  await company.api.post('/api/tarvolt360/clearing-packages', {
    clearingJobId,
    receivedAt: new Date(Date.now() - 17.5 * DAY_MS).toISOString(),
  });
  await page.goto('/tarvolt360/?mode=clearing&tab=demurrage');
  await expect(rowOf(page, 'PKG-0001')).toContainText(/3d over.*180,000/);
  await rowAction(rowOf(page, 'PKG-0001'), 'Raise charge');
  await expect(toastOf(page)).toContainText('Demurrage charge raised: TSh 180,000');
  await rowAction(rowOf(page, 'PKG-0001'), 'Raise charge');
  await expect(toastOf(page)).toContainText('already charged');

  const client = await browser.newPage();
  await client.goto(link);
  await expect(client.getByRole('group', { name: 'Balance' })).toContainText('680,000');
  await press(client, 'Request payment');
  await expect(client.getByText('Payment requested.')).toBeVisible();
  await client.close();
});

test('an HS line from the calculator follows a corrected value, and keeps a typed tax', async ({
  page,
  company: _company,
}) => {
  await page.goto('/tarvolt360/?mode=clearing&tab=documents');
  await page.getByLabel('HS code').fill('8704');
  await page.getByLabel('CIF value').fill('20000000');
  await expect(page.getByText('TSh 29,500,000')).toBeVisible();
  await press(page, 'Create HS line from this');
  const field = (name: string) => topDialog(page).getByLabel(name, { exact: true });
  await expect(field('Duty')).toHaveValue('5,000,000');
  await field('VAT').fill('123');
  await field('Customs value').fill('10000000');
  await expect(field('Duty')).toHaveValue('2,500,000');
  await expect(field('VAT')).toHaveValue('123');
});

test('money that came before the invoice pays it, and charges above the agreed total are asked about', async ({
  page,
  company: { api, context },
}) => {
  const job = { clientName: 'Mwanza Tiles', chargeAmount: 1_000_000 };
  const { clearingJobId } = await api.post<{ clearingJobId: string }>('/api/tarvolt360/clearing-jobs', job);
  const duty = { clearingJobId, chargeName: 'Duty', unitAmount: 2_400_000, taxTreatment: 'out_of_scope' };
  await api.post('/api/tarvolt360/clearing-charges', duty);
  const dialog = topDialog(page);
  await page.goto('/tarvolt360/?mode=clearing&tab=jobs');
  await rowOf(page, 'Mwanza Tiles').first().click();
  await fromMenu(dialog, 'Record payment');
  await dialog.getByLabel('Credit (received)').fill('3000000');
  await choose(dialog.getByLabel('Money went into'), 'Bank transfer');
  await press(dialog, 'Save');
  await expect(toastOf(page)).toContainText('saved.');
  await fromMenu(dialog, 'Request invoice');
  await expect(dialog).toContainText('come to TSh 2,400,000, and its agreed total is TSh 1,000,000');
  await press(dialog, 'Request invoice');
  await expect(toastOf(page)).toContainText('Invoice requested through Accounting.');
  const open = documents.list(context).map((document) => [document.documentType, document.outstandingAmount]);
  expect(open).toEqual([
    ['customer_advance', 600_000],
    ['invoice', 0],
  ]);
});
