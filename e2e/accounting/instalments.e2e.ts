/*
 * Takes contract sales through their whole life in the browser: plan, contract, receipts,
 * reversal, corrections and the chasing of late buyers. The sheet for a new contract goes step by
 * step through buyer, goods and payment, and a change in an earlier step must carry over to the
 * later ones. Some tests prepare plans or contracts through the API and then work on screen. Two
 * of them also compare the ledger, where account 1200 follows what the buyer still owes.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { agree, openTab, rowAction } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addCustomer, addItem, ledgerBalances } from './books.ts';

const SCREEN = '/accounting/?tab=contract-sales';
const SALES = '/api/accounting/contract-sales';

test('a plan prices a contract, whose receipts are booked, reversed and printed', async ({ page, company }) => {
  await addCustomer(company, 'Asha Juma', { phone: '0754100200' });
  await addItem(company, { name: 'Fridge', sellingPrice: 600_000 });
  await page.goto(SCREEN);
  await openTab(page, 'Plans');
  await page.getByRole('button', { name: 'New payment plan' }).click();
  await page.getByLabel('Plan name').fill('Six months');
  await page.getByLabel('Markup %').fill('20');
  await page.getByLabel('Minimum deposit %').fill('25');
  await page.getByRole('button', { name: 'Save plan' }).click();
  // Neither the number of instalments nor the interval was entered, so six monthly ones are the
  // form's defaults.
  await expect(page.getByRole('row', { name: /Six months/ })).toContainText('6 × Monthly');

  await page.locator('#tab-contract-sales').getByRole('button', { name: 'New contract sale' }).click();
  const sheet = page.getByRole('dialog', { name: 'New contract sale' });
  const next = sheet.getByRole('button', { name: 'Next' });
  // Pressed on an empty sheet on purpose: the step may not be left without a buyer.
  await next.click();
  await expect(sheet.getByRole('alert')).toHaveText('Enter the buyer’s name.');
  await choose(sheet.getByLabel('Buyer’s name'), 'Asha');
  // The phone comes from the stored customer, so seeing it proves that the buyer was linked before
  // going on.
  await expect(sheet.getByLabel('Phone').first()).toHaveValue('0754100200');
  await next.click();
  await choose(sheet.getByRole('combobox', { name: 'Item' }), 'Fridge');
  await sheet.getByLabel('Qty').fill('2');
  await next.click();
  await choose(sheet.getByLabel('Payment plan'), 'Six months');
  // Two fridges cost 1,200,000 in cash, and the 20% markup makes 1,440,000. The 25% deposit is
  // taken from the cash price, not the marked-up one: 300,000. The other 1,140,000 is split into
  // six of 190,000.
  await expect(sheet.locator('#csQuote')).toContainText(/TSh 1,440,000.*TSh 300,000.*6 × TSh 190,000/);
  await sheet.getByLabel('Paid now').fill('300000');
  await sheet.getByRole('button', { name: 'Create contract' }).click();
  await expect(page.getByText(/Contract CS-0001 created — invoice \S+/)).toBeVisible();

  const detail = page.getByRole('dialog', { name: /CS-0001/ });
  const balance = detail.getByRole('group', { name: 'Balance' });
  await detail.getByRole('button', { name: 'Receive' }).click();
  // The amount is left as offered, which is one instalment: 1,140,000 - 190,000 = 950,000.
  await page.getByRole('button', { name: 'Record payment' }).click();
  await expect(balance).toContainText('TSh 950,000');
  // The deposit of 300,000 and the instalment of 190,000 are both in 1000. The full marked-up
  // price stands in 4000 from the start, not only what has been paid.
  expect(ledgerBalances(company)).toEqual({ 1000: 490_000, 1200: 950_000, 4000: -1_440_000 });

  // The deposit was the first receipt, so the instalment is number two.
  const receipt = detail.getByRole('row', { name: /CSR-00002/ });
  await rowAction(receipt, 'Reverse');
  const reversal = page.getByRole('dialog', { name: 'Reverse receipt CSR-00002' });
  await reversal.getByLabel('Reason').fill('Bounced');
  await reversal.getByRole('button', { name: 'Reverse' }).click();
  await expect(balance).toContainText('TSh 1,140,000');
  await expect(receipt).toContainText(/Bounced.*Reversed/);
  // The reversal takes back only the instalment. The deposit stays in 1000, and the buyer owes
  // 1,140,000 again.
  expect(ledgerBalances(company)).toEqual({ 1000: 300_000, 1200: 1_140_000, 4000: -1_440_000 });

  // Both papers are printed after the reversal, so they have to mark the receipt as reversed and
  // show the restored balance.
  for (const [button, printed] of [
    [receipt.getByRole('button', { name: 'Print' }), /IMEFUTWA \/ REVERSED.*#1 TSh 190,000.*TSh 1,140,000/],
    [detail.getByRole('button', { name: 'Statement' }), /Contract Statement.*TSh 1,140,000.*CSR-00002 \(reversed\)/],
  ] as const) {
    // Listening for the popup starts before the click. The other way round, a window that opens
    // quickly would be missed and the test would hang.
    const [popup] = await Promise.all([page.waitForEvent('popup'), button.click()]);
    await expect(popup.locator('main')).toContainText(printed);
    await popup.close();
  }
});

test('a corrected contract follows its goods and its buyer', async ({ page, company }) => {
  await addCustomer(company, 'Asha Juma', { phone: '0754100200' });
  await company.api.post(`${SALES}/plans`, { name: 'Six', installmentCount: 6, minimumDepositPercent: 25 });
  await page.goto('/accounting/?action=openNewContractSale');
  const sheet = page.getByRole('dialog', { name: 'New contract sale' });
  // Exact names, so that a short one like 'Back' or 'Next' cannot match another button that
  // contains it.
  const press = (name: string) => sheet.getByRole('button', { name, exact: true }).click();
  const [buyer, phone] = [sheet.getByLabel('Buyer’s name'), sheet.getByLabel('Phone').first()];
  const deposit = sheet.getByLabel('Deposit', { exact: true });
  const nationalId = sheet.getByLabel('National ID (NIDA)').first();
  await choose(buyer, 'Asha');
  await nationalId.fill('19850314111010000123');
  // Deletes the last letter of 'Asha Juma' and types it again. The buyer is still the same person,
  // so the ID entered by hand must stay.
  for (const key of ['End', 'Backspace', 'a', 'Tab']) await buyer.press(key);
  await expect(nationalId).toHaveValue('19850314111010000123');
  await press('Next');
  await sheet.getByRole('combobox', { name: 'Item' }).fill('Fridge');
  await sheet.getByLabel('Cash price each').fill('600000');
  await sheet.getByLabel('Qty').fill('4');
  await press('Next');
  await choose(sheet.getByLabel('Payment plan'), 'Six');
  // Four at 600,000 are 2,400,000, and a quarter of that is 600,000.
  await expect(deposit).toHaveValue('600,000');
  await press('Back');
  await sheet.getByLabel('Qty').fill('1');
  await press('Next');
  // Going back to a quantity of one has to bring the proposed deposit down to a quarter of
  // 600,000. An old deposit left standing would be as much as the whole price.
  await expect(deposit).toHaveValue('150,000');
  await choose(sheet.getByLabel('Payment plan'), 'No plan');
  // Without a plan there is no minimum deposit, so the proposed one is taken out again.
  await expect(deposit).toHaveValue('');

  await press('Back');
  await press('Back');
  // A phone that differs from the stored one raises a question on the way forward. It has to be
  // asked again for the second number, and the buyer's name must outlast both answers.
  for (const typed of ['0655111222', '0655111333']) {
    await phone.fill(typed);
    await press('Next');
    await page.getByRole('button', { name: 'No, another' }).click();
    await press('Back');
    await expect(buyer).toHaveValue('Asha Juma');
  }
  await buyer.fill('Neema Paulo');
  await buyer.press('Tab');
  // Another name means another person, so the ID of the first buyer may not be carried into the
  // contract.
  await expect(nationalId).toHaveValue('');
  await press('Next');
  await press('Next');
  await press('Create contract');
  await expect(page.getByRole('dialog', { name: 'CS-0001 · Neema Paulo' })).toBeVisible();
});

test('the settings ask for a guarantor, and a vehicle is refused until marked as none', async ({ page, company }) => {
  await page.goto(SCREEN);
  await openTab(page, 'Settings');
  await page.getByLabel('Require a guarantor').check();
  await page.getByRole('button', { name: 'Save settings' }).click();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();

  await page.goto('/accounting/?action=openNewContractSale');
  const sheet = page.getByRole('dialog', { name: 'New contract sale' });
  const press = (name: string) => sheet.getByRole('button', { name }).click();
  await sheet.getByLabel('Buyer’s name').fill('Musa Ally');
  await press('Next');
  // The saved setting is enforced in the first step, before any goods are entered.
  await expect(sheet.getByRole('alert')).toContainText('requires a guarantor');
  await sheet.getByLabel('Guarantor’s name').fill('Ally Musa');
  await press('Next');
  // This item is taken for a vehicle, and the contract is refused until the user says otherwise.
  await sheet.getByRole('combobox', { name: 'Item' }).fill('Car battery');
  await sheet.getByLabel('Cash price each').fill('240,000');
  await press('Next');
  await press('Create contract');
  await expect(sheet.getByRole('link', { name: 'Tarvolt 360' })).toBeVisible();
  await press('It is not a vehicle');
  // After the answer the sheet is back at the goods, so it has to be stepped forward once more
  // before the contract can be created.
  await press('Next');
  await press('Create contract');
  await expect(page.getByRole('dialog', { name: 'CS-0001 · Musa Ally' })).toBeVisible();
  // The price is booked once, so the refused attempt left nothing in the books. Nothing was paid,
  // and the full 240,000 is owed.
  expect(ledgerBalances(company)).toEqual({ 1200: 240_000, 4000: -240_000 });
});

test('late buyers are found, reminded and collected from', async ({ page, company }) => {
  // Weekly instalments agreed ten days ago: the first fell due after seven days and is three days
  // late, while the second is still four days off. A quarter of 400,000 gives the late 100,000.
  const terms = { frequency: 'weekly', installmentCount: 4, agreementDate: addDays(today(), -10) };
  const item = { description: 'Handset', unitCashPrice: 400_000 };
  const asha = {
    customerName: 'Asha',
    customerPhone: '+255 754-100 200',
    items: [{ ...item, identifier: '35693803' }],
  };
  await company.api.post(`${SALES}/contracts`, { ...terms, ...asha });
  await company.api.post(`${SALES}/contracts`, { ...terms, customerName: 'Musa', items: [item] });
  await company.api.post(`${SALES}/plans`, { ...terms, name: 'Phones' });
  const row = (name: string) => page.getByRole('row', { name });

  await page.goto(SCREEN);
  await openTab(page, 'Contracts');
  // The last digits of the handset's identifier are enough to find its contract. Musa's has no
  // identifier and must disappear.
  await page.locator('#csSearch').fill('3803');
  await expect(row('Musa')).toBeHidden();
  await expect(row('Asha')).toContainText(/late TSh 100,000.*3 days late/);

  await openTab(page, 'Collections');
  // The spaces and the hyphen of the stored number are taken out for the link. Musa has no phone
  // and so no Call link, as a second match would fail this check.
  await expect(page.getByRole('link', { name: 'Call' })).toHaveAttribute('href', 'tel:+255754100200');
  await rowAction(row('Musa'), 'SMS');
  await expect(page.getByText('The buyer has no phone number.')).toBeVisible();
  await rowAction(row('Asha'), 'SMS');
  await expect(page.getByText('Reminder sent.')).toBeVisible();
  await rowAction(row('Asha'), 'Receive');
  await page.getByRole('button', { name: 'Record payment' }).click();
  // The amount offered is what is late, so accepting it clears Asha, and only Musa is left in the
  // list.
  await expect(page.getByRole('heading', { name: 'Overdue (1)' })).toBeVisible();
  await openTab(page, 'Receipts');
  await expect(row('Asha')).toContainText(/TSh 100,000\s*Posted/);

  await openTab(page, 'Plans');
  await rowAction(row('Phones'), 'Delete');
  await agree(page);
  await expect(page.getByText('No payment plans yet.')).toBeVisible();

  // Set up last, because from here on receipts can no longer be read. The tab has been open
  // before, so the message also shows that it loads again when reopened instead of keeping its old
  // rows.
  await page.route(`**${SALES}/payments?*`, (route) => route.fulfill({ status: 409, json: { error: 'books_busy' } }));
  await openTab(page, 'Receipts');
  await expect(page.getByText('Could not complete: books busy')).toBeVisible();
});
