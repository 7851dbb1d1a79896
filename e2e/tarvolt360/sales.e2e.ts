/*
 * Plays vehicle sales in the browser against a company of the test's own, set up through its API.
 * The first test takes one contract from sale through late payment, signature and reversal,
 * checking the suggested amounts in the dialog and the balance on the printed statement too. Its
 * steps lean on each other: the receipt that is saved in the middle is the one reversed at the
 * end. The second sells twice to a buyer whose name is already on the books, then reads the
 * server's customer and document stores to see what the answers led to.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { fromMenu, popupOf, press, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { customers } from '#server/accounting/parties/party-books.ts';

test('a unit is sold on contract, a late instalment is paid, and its receipt is reversed', async ({
  page,
  company: { api },
}) => {
  // Five per cent with no days of grace makes an instalment dear as soon as it is late, which the
  // 262,500 further down depends on.
  await api.post('/api/tarvolt360/mode-settings', {
    mode: 'vehicle_sales',
    settings: { lateFeePercent: 5, lateFeeGraceDays: 0 },
  });
  await api.post('/api/tarvolt360/sales-vehicles', { make: 'Bajaj', model: 'Boxer', cashPrice: 3_000_000 });
  await api.post('/api/accounting/customers', { displayName: 'Asha Omari', phone: '0754902118' });
  const other = await api.post<{ salesVehicleId: string }>('/api/tarvolt360/sales-vehicles', {
    make: 'Honda',
    model: 'Ace',
    cashPrice: 2_000_000,
  });
  // This second contract is there for the payment form, where the test switches between two buyers
  // and watches the suggested amount follow.
  await api.post('/api/tarvolt360/sales-agreements', {
    salesVehicleId: other.salesVehicleId,
    saleType: 'contract',
    customerName: 'Neema Paul',
    depositAmount: 400_000,
    installmentCount: 4,
  });
  const dialog = topDialog(page);
  async function expectStatement(text: RegExp) {
    // The menu click is handed over as a callback, because the popup is the result of that click.
    // The helper closes it again, so a later call starts from the dialog alone.
    const statement = await popupOf(page, () => fromMenu(dialog, 'Print statement'));
    await expect(statement.locator('main')).toContainText(text);
    await statement.close();
  }

  await page.goto('/tarvolt360/?mode=sales&tab=stock');
  await rowOf(page, 'Boxer').click();
  await press(dialog, 'Sell on contract');
  await choose(dialog.getByLabel('Existing customer'), 'Asha Omari');
  await expect(dialog.getByLabel('Phone', { exact: true })).toHaveValue('0754902118');
  await dialog.getByLabel('NIDA').first().fill('19850314111010000123');
  const buyer = dialog.getByLabel('Buyer’s name');
  // Takes the final "i" off "Asha Omari", types it again and leaves the field. The name ends up as
  // it was, so the chosen customer and the NIDA must stay.
  for (const key of ['End', 'Backspace', 'i', 'Tab']) await buyer.press(key);
  await expect(dialog.getByLabel('Existing customer')).toHaveValue('Asha Omari');
  await expect(dialog.getByLabel('NIDA').first()).toHaveValue('19850314111010000123');
  // A name that really differs means another buyer. The NIDA, the phone and the link to the
  // customer must then go, or Juma's contract would carry Asha's details.
  await buyer.fill('Juma Ally');
  await buyer.press('Tab');
  await expect(dialog.getByLabel('NIDA').first()).toHaveValue('');
  await expect(dialog.getByLabel('Existing customer')).toHaveValue('');
  await expect(dialog.getByLabel('Phone', { exact: true })).toHaveValue('');
  await press(dialog, 'Next');
  await choose(dialog.getByLabel('Pricing method'), 'Markup on the cash price');
  await dialog.getByRole('textbox', { name: 'Markup' }).fill('20');
  await dialog.getByLabel('Paid now').fill('600000');
  // The field wants day/month/year, so 2026-03-10 is turned into 10/03/2026. Forty days back puts
  // the first monthly instalment in the past while the second is still to come.
  await dialog.getByLabel('Handover date').fill(addDays(today(), -40).split('-').toReversed().join('/'));
  // 3,000,000 with 20% on top is 3,600,000; less the 600,000 paid now, 3,000,000 is left, or
  // 250,000 in each of 12 instalments.
  await expect(dialog).toContainText('12 × TSh 250,000');
  await press(dialog, 'Next');
  await press(dialog, 'Save sale');

  await press(dialog, 'Receive payment');
  const amount = dialog.getByLabel('Amount');
  // One late instalment with its fee: 250,000 + 5% of it (12,500) = 262,500.
  await expect(amount).toHaveValue('262,500');
  await choose(dialog.getByLabel('Contract'), 'Neema Paul');
  await expect(amount).toHaveValue('400,000');
  await choose(dialog.getByLabel('Contract'), 'Juma Ally');
  await choose(dialog.getByLabel('Type'), 'Payoff');
  // A payoff is the whole 3,000,000 still owed plus the same 12,500 fee. Going back to an
  // instalment must bring 262,500 back.
  await expect(amount).toHaveValue('3,012,500');
  await choose(dialog.getByLabel('Type'), 'Instalment');
  await expect(amount).toHaveValue('262,500');
  await press(dialog, 'Save');
  await expect(dialog).toContainText('VSR-0002');
  // Of the 262,500 received only 250,000 lowers the balance, from 3,000,000 to 2,750,000; the fee
  // is no part of it.
  await expect(dialog).toContainText(/Balance\s*TSh 2,750,000/);
  await expectStatement(/Balance\s*TSh 2,750,000/);

  await fromMenu(dialog, 'Customer login link');
  await expect(dialog.getByLabel('Sign-in link')).toHaveValue(/\/portal\/customer\/\?token=/);
  await page.keyboard.press('Escape');

  await fromMenu(dialog, 'Sign contract');
  await dialog.getByRole('img', { name: 'Buyer’s signature' }).click();
  await press(dialog, 'Save signature');
  await expect(toastOf(page)).toContainText('Contract signed.');

  await press(dialog, 'VSR-0002');
  await fromMenu(dialog, 'Reverse receipt');
  await dialog.getByLabel('Reason').fill('Wrong buyer');
  await press(dialog, 'Reverse');
  await expect(dialog).toContainText('Reason for reversal');
  await page.keyboard.press('Escape');
  // The reversal gives back the 250,000 that the receipt had taken off. The statement must show
  // the old balance and still list the receipt, as reversed.
  await expect(dialog).toContainText(/Balance\s*TSh 3,000,000/);
  await expectStatement(/Balance\s*TSh 3,000,000.*Reversed/);
});

test('a buyer whose name is known already is asked about, and another man of that name gets an account of his own', async ({
  page,
  company: { api, context },
}) => {
  await api.post('/api/accounting/customers', { displayName: 'Juma Hassan', phone: '0765999888' });
  const prices = { cashPrice: 3_000_000, contractPrice: 3_600_000 };
  for (const model of ['Boxer', 'Ace'])
    await api.post('/api/tarvolt360/sales-vehicles', { make: 'Bajaj', model, ...prices });
  const dialog = topDialog(page);
  // Order matters: the first sale makes a second Juma Hassan, and the next one must still ask
  // about the man with 0765999888. The empty phone in that round leaves the answer alone to
  // decide.
  for (const [model, phone, answer] of [
    ['Boxer', '0713555666', 'No, another'],
    ['Ace', '', 'Yes, the same'],
  ] as const) {
    await page.goto('/tarvolt360/?mode=sales&tab=stock');
    await rowOf(page, model).click();
    await fromMenu(dialog, 'Cash sale');
    await dialog.getByLabel('Buyer’s name').fill('Juma Hassan');
    await dialog.getByLabel('Phone', { exact: true }).fill(phone);
    await press(dialog, 'Next');
    const question = page.locator('.overlay-question');
    await expect(question).toContainText('Juma Hassan, 0765999888 is already known. The same person?');
    await press(question, answer);
    await press(dialog, 'Save sale');
    await expect(toastOf(page)).toContainText('saved.');
  }
  // Two sales and one customer from before give two accounts, not three: "No, another" opened one,
  // told apart by its phone, and "Yes, the same" opened none.
  expect(customers.list(context).map(({ displayName }) => displayName)).toEqual([
    'Juma Hassan',
    'Juma Hassan (0713555666)',
  ]);
  // Both are cash sales, so the books hold the cash price of 3,000,000 and not the contract price
  // of 3,600,000.
  expect(documents.list(context).map(({ totalAmount }) => totalAmount)).toEqual([3_000_000, 3_000_000]);
});
