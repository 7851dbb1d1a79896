/*
 * Registers a tax device, turns the paid invoice into a fiscal receipt and opens the printed
 * receipt. It builds on earlier steps of the month: the TIN given at sign-up and the cash sale of
 * 377,600.
 */
import { expect } from '#e2e/harness/test.ts';
import type { Owner } from './owner.ts';

async function connectDevice({ page, dialog, field, fill, act, row, save, words }: Owner): Promise<void> {
  await page.goto('/tra-vfd/?tab=devices&action=openRegisterDeviceModal');
  await dialog.getByRole('button', { name: 'TRA Direct' }).click();
  await expect(field('TIN').first()).toHaveValue(/^123-?456-?789$/);
  await fill({ 'Cert Key': '10TZ100' });
  await dialog.locator('#vc-f-certificate').fill('MIIB');
  await dialog.locator('#vc-f-certificatePassword').fill('secret');
  await save('Save');
  await act(row('EFDMS'), 'Register');
  await expect(row('EFDMS')).toContainText(words('Connected'));
}

export async function fiscalise(owner: Owner): Promise<void> {
  const { page, act, row, words, look } = owner;
  await connectDevice(owner);
  await look('devices');

  await page.goto('/tra-vfd/?tab=invoices');
  // `act` waits on a locator that must match a single row, so just one invoice may be listed here,
  // although two have been made by now.
  await act(row('INV-'), 'Prepare receipt');
  await expect(row('INV-')).toContainText(words('Prepared'));
  await act(row('INV-'), 'Submit to TRA');
  await expect(row('INV-')).toContainText(words('Fiscalized'));
  await look('fiscal-invoices');

  await page.goto('/accounting/?tab=invoices');
  // Both waits begin before the click, so neither event can be missed. The response is awaited on
  // the context because the popup is a page of its own.
  const receipt = page.context().waitForEvent('response', (reply) => /receipts\/.*\/pdf/.test(reply.url()));
  const [printed] = await Promise.all([page.waitForEvent('popup'), act(row('377,600'), 'Receipt')]);
  expect(await (await receipt).text()).toContain('377,600');
  await printed.close();
}
