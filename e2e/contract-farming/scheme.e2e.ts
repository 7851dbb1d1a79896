/*
 * Takes contract farming through its forms: contract, input issue, harvest intake, grading, review
 * and payment. Tests that start further along call applyAction on the server with the same action
 * names and field labels that the forms use. Grading an intake produces the settlement,
 * recoverable inputs are deducted from it, and the amounts are checked on the page, in the records
 * and in the ledger balances. References such as SET-0001 and FRM-0002 count up within a company,
 * so the order in which a test creates records matters.
 */
import type { Page } from '@playwright/test';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { applyAction } from '#server/farming/scheme/apply-action.ts';
import { farmers, inputIssues, settlements } from '#server/farming/scheme/scheme-records.ts';
import { accountBalance } from '#server/ledger/balances.ts';

/**
 * Capitalised so that the shorthand { Farmer } produces the form's own label as the key. The loop
 * variables Crop and Phone work the same way.
 */
const Farmer = 'Zainabu Lusinde';

/**
 * Clicking the heading takes the focus off the field, so the form reacts to one value, and closes
 * a list it may have opened, before the next is typed.
 */
async function fill(page: Page, fields: Record<string, string>) {
  for (const [label, value] of Object.entries(fields)) {
    await topDialog(page).getByLabel(label).first().fill(value);
    await topDialog(page).getByRole('heading').first().click();
  }
}

/**
 * Can be called without fields to send a form as it stands, which is how a form that was first
 * refused is sent again.
 */
async function save(page: Page, fields: Record<string, string> = {}) {
  await fill(page, fields);
  await press(topDialog(page), 'Save');
  await expect(page.locator('#flowOverlay')).toBeHidden();
}

async function startForm(page: Page, name: string) {
  await page.locator('#cfNewDd').click();
  await press(page.locator('.search-menu'), name);
}

test('a contract runs from inputs through grading to payment, and its trace ends there', async ({ page, company }) => {
  await company.api.post('/api/inventory/items', { name: 'Maize Seed', standardCost: 5000, quantity: 50 });
  await company.api.post('/api/inventory/items', { name: 'Maize' });
  await page.goto('/contract-farming/?tab=contracts');

  await startForm(page, 'Farmer');
  await press(topDialog(page), 'Save');
  await expect(topDialog(page)).toContainText('Farmer name is required.');
  await save(page, { 'Farmer name': Farmer, 'Payment method': 'Mobile money' });
  await startForm(page, 'Contract');
  await save(page, { Farmer, Crop: 'Maize', 'Expected output': '3400', 'Price per unit': '600' });
  // The expected output of 3,400 at 600 each gives 2,040,000.
  await expect(rowOf(page, Farmer)).toContainText('TSh 2,040,000');

  await startForm(page, 'Input Issue');
  // The spaces and small letters are deliberate: the typed text must still find the item Maize
  // Seed, whose stock of 50 is less than the 60 asked for.
  await fill(page, { Farmer, 'Input type': ' maize seed ', Quantity: '60', 'Recovery type': 'Recoverable' });
  await press(topDialog(page), 'Save');
  await expect(topDialog(page)).toContainText('Only 50 of Maize Seed in stock');
  // The refused form is still open with its other values, so correcting the quantity is enough.
  await save(page, { Quantity: '20' });
  await startForm(page, 'Harvest Intake');
  await save(page, { Farmer, Crop: 'Maize', 'Gross weight': '2260' });

  await page.goto('/contract-farming/?tab=intakes');
  await rowAction(rowOf(page, Farmer), 'Grade');
  await save(page, { 'Accepted weight': '2200' });
  await page.goto('/contract-farming/?tab=settlements');
  // The accepted 2,200 are paid, not the 2,260 that were weighed: 2,200 × 600 = 1,320,000, less 20
  // seeds at 5,000, leaves 1,220,000.
  await expect(rowOf(page, Farmer)).toContainText('TSh 1,220,000');
  await rowAction(rowOf(page, Farmer), 'Review');
  await save(page, { Decision: 'Approve' });
  await rowAction(rowOf(page, Farmer), 'Pay');
  await save(page);
  await expect(rowOf(page, Farmer)).toContainText('Paid');
  // Stock starts at 50 × 5,000 = 250,000, loses 100,000 of issued seed and gains the harvest at
  // 1,320,000, which makes 1,470,000. Mobile money falls by exactly what was paid.
  expect([ACCOUNT.inventory, ACCOUNT.mobileMoney].map((code) => accountBalance(company.context, code))).toEqual([
    1_470_000, -1_220_000,
  ]);

  await startForm(page, 'Find History');
  await page.locator('#traceEntityId').fill(Farmer);
  await press(page.locator('#cf-tab-trace'), 'Find History');
  await expect(page.locator('.timeline-entry').last()).toContainText('TSh 1,220,000 paid');
});

test("Edit changes the chosen one of a farmer's contracts, and the dashboard follows its pickers", async ({
  page,
  company,
}) => {
  // The farmer was not added beforehand; a contract naming him is enough for him to appear among
  // the farmer cards.
  for (const Crop of ['Maize', 'Beans'])
    applyAction(company.context, 'contract', { Farmer, Crop, 'Expected output': '100' });
  await page.goto('/contract-farming/?mode=contract&tab=overview');
  await expect(page.locator('.cf-farmer-cards')).toContainText(Farmer);
  await page.getByLabel('Roles').selectOption('Field officer');
  await expect(page.getByRole('group', { name: 'Expected Harvest This Week' })).toBeVisible();

  await page.getByLabel('Show', { exact: true }).selectOption('Farmers');
  await page.getByRole('tab', { name: 'Contracts' }).click();
  // Both contracts are under one farmer, so the crop is what tells the rows apart.
  const contract = (crop: string) => rowOf(page, Farmer).filter({ hasText: crop });
  await rowAction(contract('Maize'), 'Edit');
  await save(page, { 'New status': 'Suspended' });
  await expect(contract('Maize')).toContainText('Suspended');
  await expect(contract('Beans')).toContainText('Active');
  // Suspending one of the two contracts leaves 1 active, which shows that the figure was refreshed
  // after the edit.
  await expect(page.getByRole('group', { name: 'Active Contracts' }).locator('.kpi-value')).toHaveText('1');

  // When the new selection cannot be loaded, the figures must give way to a dash. Keeping the old
  // numbers would present them as belonging to the new filter.
  await page.route('**/api/contract-farming/workspace*', (route) => route.fulfill({ status: 500, json: {} }));
  await page.getByLabel('Show', { exact: true }).selectOption('Harvest');
  await expect(page.getByText('The contract farming service is unavailable')).toBeVisible();
  await expect(page.locator('.kpi-value').first()).toHaveText('—');

  await page.getByRole('link', { name: 'Farmers', exact: true }).click();
  await rowAction(rowOf(page, Farmer), 'Overview');
  await expect(page.locator('.cf-farmer-cards')).toContainText(Farmer);
});

test('a review takes the amount of the settlement that it names, and what is cleared on a farmer is gone', async ({
  page,
  company,
}) => {
  const { context } = company;
  applyAction(context, 'new-farmer', { 'Farmer name': Farmer, Phone: '0712 000 111' });
  applyAction(context, 'contract', { Farmer, Crop: 'Maize', 'Price per unit': '600' });
  // Makes two settlements of one farmer, 100 × 600 = 60,000 and 50 × 600 = 30,000. The id returned
  // by the intake is what the grading refers to.
  for (const weight of ['100', '50']) {
    const { id } = applyAction(context, 'intake', { Farmer, Crop: 'Maize', 'Gross weight': weight });
    applyAction(context, 'intake-grade', { 'Intake reference': id, 'Accepted weight': weight });
  }
  await page.goto('/contract-farming/?tab=settlements');
  await rowAction(rowOf(page, 'TSh 60,000'), 'Review');
  // The review is opened from the row of 60,000 and then pointed at the other settlement. The
  // amount has to follow the reference; otherwise 60,000 would be approved for a harvest worth
  // 30,000.
  await save(page, { Settlement: 'SET-0002', Decision: 'Approve' });
  expect(settlements.list(context)).toMatchObject([
    { status: 'pending_review', netPayable: 60_000 },
    { status: 'approved', netPayable: 30_000 },
  ]);

  await page.goto('/contract-farming/?tab=farmers');
  await rowAction(rowOf(page, Farmer), 'Edit');
  await save(page, { Phone: '' });
  // An empty field in an edit means that the value is removed, not that it is left as it was.
  expect(farmers.list(context)).toMatchObject([{ name: Farmer, phoneNumber: '' }]);
});

test('of two farmers of one name the chosen one gets the input, and gives back what was too much', async ({
  page,
  company,
}) => {
  const { api, context } = company;
  await api.post('/api/inventory/items', { name: 'Seed', standardCost: 5000, quantity: 50 });
  for (const Phone of ['0754000111', '0784119076']) {
    applyAction(context, 'new-farmer', { 'Farmer name': 'Juma Hassan', Phone });
  }
  await page.goto('/contract-farming/?tab=inputs');
  await startForm(page, 'Input Issue');
  await topDialog(page).getByLabel('Farmer').first().fill('Juma');
  // The name alone fits both farmers, so the choice is made by reference. The save below leaves
  // the farmer field alone, because typing the name again would undo this choice.
  await page.getByRole('option', { name: /FRM-0002/ }).click();
  await save(page, { 'Input type': 'Seed', Quantity: '10', 'Recovery type': 'Recoverable' });
  await rowAction(rowOf(page, 'Juma Hassan'), 'Return');
  await topDialog(page).getByLabel('Quantity returned').fill('9');
  // 9 of the 10 issued come back at 5,000 each, which takes off 45,000. The issue itself is
  // reduced to quantity 1 and cost 5,000.
  await expect(topDialog(page)).toContainText('TSh 45,000 is taken off what the farmer owes');
  await press(topDialog(page), 'Return');
  await expect(rowOf(page, 'Juma Hassan')).toContainText('TSh 5,000');
  expect(inputIssues.list(context)).toMatchObject([{ farmerId: 'FRM-0002', quantity: 1, cost: 5000 }]);
});

test('on a phone in Swahili, typed words settle a harvest without a price, and the seed comes off it', async ({
  page,
  company,
  signInAs,
}) => {
  const { api, context } = company;
  await signInAs(company, { 'vexla-lang': 'sw' });
  await page.setViewportSize(PHONE);
  await api.post('/api/inventory/items', { name: 'Mbegu', standardCost: 7000, quantity: 50 });
  await api.post('/api/inventory/items', { name: 'Maize' });
  applyAction(context, 'new-farmer', { 'Farmer name': Farmer, 'Payment method': 'Tigo Pesa' });
  applyAction(context, 'contract', { Farmer, Crop: 'mahindi', 'Recovery rule': 'Pembejeo hukatwa' });
  // Stands in for save, which looks for the English button name.
  const finish = async (fields: Record<string, string> = {}) => {
    await fill(page, fields);
    await press(topDialog(page), 'Hifadhi');
    await expect(page.locator('#flowOverlay')).toBeHidden();
  };
  await page.goto('/contract-farming/?tab=inputs&action=inputs');
  await fill(page, { Mkulima: Farmer, 'Aina ya pembejeo': 'Mbegu', Idadi: '20' });
  // The recovery type is not typed: it follows from the recovery rule of the farmer's contract.
  await expect(topDialog(page).getByLabel('Aina ya makato')).toHaveValue('Itakatwa kwenye malipo');
  await expect(topDialog(page)).toContainText('Itakatwa kwenye malipo ya mavuno.');
  await finish();

  await page.goto('/contract-farming/?tab=intakes&action=intake');
  await fill(page, { Mkulima: Farmer, Zao: 'mahindi', 'Uzito ghafi': '800' });
  await expect(topDialog(page)).toContainText('stoki yake itabadilika');
  await finish();
  await rowAction(rowOf(page, Farmer), 'Panga daraja');
  await finish();
  await press(toastOf(page), 'Kagua');
  // No price was agreed, so the reviewer types the harvest's value, 880,000. The 20 seeds at 7,000
  // still come off it: 880,000 − 140,000 = 740,000.
  await fill(page, { Uamuzi: 'idhinisha', 'Kiasi halisi cha kulipwa': '880000' });
  await expect(topDialog(page)).toContainText('INP-0001 TSh 140,000. Kitakacholipwa: TSh 740,000.');
  await finish();
  await page.goto('/contract-farming/?tab=settlements');
  await rowAction(rowOf(page, Farmer), 'Lipa');
  await expect(topDialog(page)).toContainText('Hakuna bei iliyokubaliwa: kiliwekwa kwenye ukaguzi');
  await finish({ 'Utayari wa malipo': 'tayari' });
  await expect(rowOf(page, Farmer)).toContainText('Imelipwa');
  expect(accountBalance(context, ACCOUNT.mobileMoney)).toBe(-740_000);
  // 30 of the 50 seeds remain at 7,000 each, and the harvest enters stock at its full 880,000, not
  // at the 740,000 paid out.
  expect(accountBalance(context, ACCOUNT.inventory)).toBe(30 * 7000 + 880_000);
});

test('seed on credit is deducted where the page knew neither the contract nor, later, the seed', async ({
  page,
  company,
}) => {
  const { api, context } = company;
  const seed = await api.post<Item>('/api/inventory/items', { name: 'Seed', standardCost: 7000, quantity: 50 });
  applyAction(context, 'new-farmer', { 'Farmer name': Farmer });
  applyAction(context, 'contract', {
    Farmer,
    Crop: 'Maize',
    'Price per unit': '1000',
    'Recovery rule': 'Recoverable inputs',
  });
  const { id } = applyAction(context, 'intake', { Farmer, Crop: 'Maize', 'Gross weight': '800' });
  applyAction(context, 'intake-grade', { 'Intake reference': id, 'Accepted weight': '800' });
  // A second tab in the same browser context shares the session. It loads the settlement before
  // any seed is issued and so holds an outdated amount.
  const office = await page.context().newPage();
  await office.goto('/contract-farming/?tab=settlements');
  await expect(rowOf(office, Farmer)).toContainText('TSh 800,000');

  await page.goto('/contract-farming/?tab=inputs');
  await press(page, 'Issue Input');
  // No recovery type is entered. The contract's recovery rule decides that the seed is deducted.
  await save(page, { Farmer, 'Input type': 'Seed', Quantity: '20' });

  await rowAction(rowOf(office, Farmer), 'Review');
  await fill(office, { Decision: 'Approve' });
  await press(topDialog(office), 'Save');
  // The amount changed after the page was loaded, so the first save is turned down and the form
  // shows the new one: 800,000 − 20 × 7,000 = 660,000. Nobody approves a figure they have not
  // seen.
  await expect(topDialog(office)).toContainText('Check it, then save again.');
  await expect(topDialog(office).getByLabel('Net payable')).toHaveValue('660,000');

  // The same where the settlement is only named in the form.
  await office.reload();
  await press(office, 'Review Settlement');
  await fill(office, { Settlement: 'SET-0001', Decision: 'Approve' });
  // Kept as a constant because the same issue is made twice, once before the approval and once
  // after it. Each adds 10 × 7,000 = 70,000.
  const more = {
    'Input type': 'Seed',
    'Inventory item ID': seed.itemId,
    Quantity: '10',
    'Recovery type': 'Recoverable',
  };
  applyAction(context, 'inputs', { Farmer, ...more });
  await press(topDialog(office), 'Save');
  await expect(topDialog(office)).toContainText('Check it, then save again.');
  await save(office);
  // 660,000 less the further 70,000 gives 590,000, approved on the second save.
  expect(settlements.list(context)).toMatchObject([{ status: 'approved', netPayable: 590_000 }]);

  // Whoever pays is told what was issued since the approval.
  applyAction(context, 'inputs', { Farmer, ...more });
  // INP-0003 is the third issue, made after the approval. The payment form names it as not
  // deducted, while the approved amount stands.
  await office.reload();
  await rowAction(rowOf(office, Farmer), 'Pay');
  await expect(topDialog(office)).toContainText('Not deducted: INP-0003 TSh 70,000.');
});
