/*
 * Playwright tests that drive the stone-crushing pages in a browser, as the owner and as members
 * with fewer rights. Data comes in through the company's API, through records made on the server
 * and through the forms themselves; the results are read back from tables, report tiles and the
 * document store. Settings are saved before the forms that depend on them are opened. Steps build
 * on the records left by earlier ones, and the expected figures follow by arithmetic from the
 * quantities entered, so a changed input means recalculating what comes after it.
 */
import type { Page } from '@playwright/test';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Item } from '#contract/inventory/item.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { outputKey } from '#contract/manufacturing/crushing/stock-position.ts';
import { openTab, popupOf, press, rowAction, rowOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { record } from '#server/manufacturing/testing/plant.ts';
import { addBranch } from '#server/platform/company/locations.ts';

const SETTINGS = '/api/manufacturing/crushing/settings';

/**
 * The option is looked up on the whole page, not inside the dialog, so it is found wherever the
 * list is rendered. Names match by substring, so an option whose text contains another's would be
 * ambiguous.
 */
async function choose(page: Page, label: string, option: string) {
  await topDialog(page).getByLabel(label).click();
  await page.getByRole('option', { name: option }).click();
}

/**
 * Fills the fields in the order the object lists them, saves, and waits until no dialog is left,
 * so a form that refuses its input fails here and not in a later step. Labels match by substring,
 * and first() takes the earliest field when several match. Dropdowns must be set with choose
 * beforehand.
 */
async function saveWith(page: Page, values: Record<string, string>) {
  for (const [label, value] of Object.entries(values)) await topDialog(page).getByLabel(label).first().fill(value);
  await press(topDialog(page), 'Save');
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

test('a weighbridge officer lands in the quarry and weighs a load, which is sent back', async ({
  page,
  company,
  signInAs,
}) => {
  // Approval is switched on before the load is weighed, because the second half of the test has
  // the owner decide on that ticket.
  await company.api.put(SETTINGS, { settings: { ticketApprovalRequired: true } });
  await signInAs(company.addMember({ roles: ['cashier', 'weighbridge_officer'], moduleAccess: ['manufacturing'] }));
  await page.goto('/manufacturing/');
  await expect(page.getByText('Working as: Weighbridge Officer')).toBeVisible();
  await page.goto('/manufacturing/?action=crushing-weighbridge');
  await choose(page, 'Product', 'Dust');
  await saveWith(page, { Vehicle: 'T 274 DXA', 'Tare (kg)': '12150', 'Gross (kg)': '32400' });

  await signInAs(company);
  await page.goto('/manufacturing/?tab=crushing-weighbridge');
  await rowAction(rowOf(page, 'WB-0001'), 'Send back');
  await page.getByRole('alertdialog').getByRole('textbox').fill('Weigh it again');
  await page.keyboard.press('Enter');
  // Net weight is gross less tare: 32,400 - 12,150 = 20,250 kg.
  await expect(rowOf(page, 'WB-0001')).toContainText(/20,250.*Sent back/);
});

test('fuel is booked when it is bought, and costed when it is issued', async ({ page, company }) => {
  await company.api.put(SETTINGS, { settings: { fuelReservoirMinLitres: 1500 } });
  await company.api.post('/api/tarvolt360/fuel-tanks', { name: 'Main tank' });
  const form = '/manufacturing/?tab=crushing-equipment&action=crushing-fuel';
  await page.goto(form);
  await expect(topDialog(page).getByLabel('Fuel tank')).toHaveValue('Main tank');
  await choose(page, 'Entry type', 'Purchase');
  await saveWith(page, { Litres: '2000', 'Amount (TZS)': '6000000' });
  // The array must match in length too: the purchase makes exactly one document, and it is already
  // paid.
  expect(documents.list(company.context)).toMatchObject([
    { status: 'paid', totalAmount: 6_000_000, notes: expect.stringMatching(/^\[TV-TANK-/) },
  ]);

  await page.goto(form);
  await expect(topDialog(page).getByLabel('Fuel tank')).toHaveValue('Main tank');
  await choose(page, 'Process', 'Primary crushing');
  await topDialog(page)
    .getByRole('combobox', { name: /^Equipment/ })
    .fill('GEN 1');
  // No entry type is chosen this time, so the form has to default to an issue. 2,000 - 600 leaves
  // 1,400 L, which is under the floor. Fuel cost 6,000,000 / 2,000 = 3,000 a litre, so the process
  // is charged 600 × 3,000 = 1,800,000.
  await saveWith(page, { Litres: '600' });
  await expect(page.locator('#crushingFuelBalance')).toContainText(/1,400 L.*below the 1,500 L floor/);
  await page.goto('/manufacturing/?mode=crushing-minerals&tab=costing');
  await expect(rowOf(page, 'Primary crushing')).toContainText('1,800,000');

  await page.goto('/manufacturing/?mode=crushing-minerals&tab=crushing-equipment');
  await openTab(page, 'Fuel');
  await rowAction(rowOf(page, '2,000'), 'Edit');
  const link = topDialog(page).getByRole('link', { name: 'Open it in Tarvolt' });
  await expect(link).toHaveAttribute('href', /fuel_tank_txn=/);
  const copy = await popupOf(page, () => link.click());
  await expect(copy.getByRole('dialog')).toContainText('2,000');
});

test('a tonne costs a member of one branch what that branch spent on it', async ({ page, company, signInAs }) => {
  await company.api.put(SETTINGS, { settings: { products: [{ id: 'dust', name: 'Dust' }] } });
  const { branchId } = addBranch(company.context, { name: 'Mbezi' }, 'Mbezi Shop');
  // Confined to one branch, so what is recorded under this membership counts for that branch,
  // while the owner's records do not.
  const admin = company.addMember({ roles: ['admin'], accessAllBranches: false, branchIds: [branchId] });
  for (const [member, amount, tonnes] of [
    [company, '700000', '100'],
    [admin, '100000', '50'],
  ] as const) {
    const cost = { 'Cost type': 'Wages', Payee: 'Juma', Process: 'Primary crushing', 'Amount (TZS)': amount };
    await record(member, TYPE.cost, cost);
    await record(member, TYPE.run, { Stage: 'secondary', 'Input (t)': tonnes, [outputKey('Dust')]: tonnes });
  }
  const perTonne = page.getByRole('group', { name: 'Direct cost per tonne' });
  await signInAs(company, { [`activeBranch:${company.tenantId}`]: branchId });
  await page.setViewportSize(PHONE);
  await page.goto('/manufacturing/?mode=crushing-minerals&tab=costing');
  // (700,000 + 100,000) / (100 + 50) = 5,333 a tonne. The owner signs in with the branch as the
  // active one, yet costing must still cover the whole company and say so.
  await expect(perTonne).toContainText('TSh 5,333');
  await expect(page.getByRole('main').getByText('All branches', { exact: true })).toBeVisible();
  await signInAs(admin);
  await page.goto('/manufacturing/?mode=crushing-minerals&tab=costing');
  // 100,000 / 50 = 2,000. Both the cost and the tonnes of the owner have to drop out; keeping the
  // 150 t would give 667.
  await expect(perTonne).toContainText('TSh 2,000');
  await expect(page.getByText('700,000')).toBeHidden();
});

test('rock is crushed, blended, weighed and sold, and the reports agree', async ({ page, company }) => {
  // Base is a blend: 50 t of it uses 50 × 0.6 = 30 t of aggregate and 50 × 0.4 = 20 t of dust.
  const products = [
    { id: 'aggregate', name: 'Aggregate', madiniRoyaltyPerTrip: 15_000 },
    { id: 'dust', name: 'Dust' },
    { id: 'base', name: 'Base', mix: { aggregate: 0.6, dust: 0.4 } },
  ];
  await company.api.put(SETTINGS, { settings: { products, salesCommissionPct: 2 } });
  await record(company, TYPE.run, { Stage: 'primary', 'Input (t)': '200' });
  await page.goto('/manufacturing/?tab=crushing-plant&action=crushing-run');
  await choose(page, 'Stage', 'Secondary');
  await saveWith(page, { Aggregate: '120', Dust: '60' });
  await page.goto('/manufacturing/?tab=crushing-plant&action=crushing-mix');
  await choose(page, 'Product', 'Base');
  await saveWith(page, { 'Quantity (t)': '50' });

  await record(company, TYPE.ticket, {
    'Ticket ID': 'WB-1',
    Vehicle: 'T1',
    Product: 'Aggregate',
    'Gross (kg)': '32400',
    'Tare (kg)': '12150',
  });
  // This ticket has an invoice reference but no product, so it can leave a reference behind in the
  // gate pass form without touching a product's balance.
  const other = { 'Ticket ID': 'WB-2', Vehicle: 'T2', 'Invoice ref': 'INV-OTHER' };
  await record(company, TYPE.ticket, { ...other, 'Gross (kg)': '2', 'Tare (kg)': '1' });
  const { items } = await company.api.get<{ items: Item[] }>('/api/inventory/items');
  const productId = items.find(({ name }) => name === 'Aggregate')?.itemId;
  const { invoiceId, referenceNumber } = await company.api.post<AccountingDocument>('/api/accounting/invoices', {
    status: 'sent',
    customerName: 'Pwani',
    salesPersonName: 'Neema',
    lines: [{ description: 'Aggregate', quantity: 20, unitPrice: 40_000, productId }],
  });
  await company.api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 800_000 });
  // Holds back the ticket list until a ticket number has been typed. The vehicle must still be
  // filled in when the list arrives after the input.
  const tickets = Promise.withResolvers<void>();
  await page.route(/actions\?.*type=crushing-weighbridge/, (route) => tickets.promise.then(() => route.continue()));
  await page.goto('/manufacturing/?tab=crushing-gate&action=crushing-gate-pass');
  await topDialog(page).getByLabel('Weighbridge ticket').fill('WB-1');
  tickets.resolve();
  await expect(topDialog(page).getByLabel('Vehicle')).toHaveValue('T1');
  await topDialog(page).getByLabel('Weighbridge ticket').fill('WB-2');
  await expect(topDialog(page).getByLabel('Invoice ref')).toHaveValue('INV-OTHER');
  await topDialog(page).getByLabel('Weighbridge ticket').fill('WB-1');
  await expect(topDialog(page).getByLabel('Vehicle')).toHaveValue('T1');
  // WB-1 carries no invoice reference, so the one copied from WB-2 has to be cleared, or the pass
  // would be saved against another invoice.
  await expect(topDialog(page).getByLabel('Invoice ref')).toHaveValue('');
  await saveWith(page, { 'Invoice ref': referenceNumber });
  await expect(rowOf(page, 'WB-1')).toContainText(/Aggregate.*20.25.*Paid/);

  const report = (key: string) => page.goto(`/manufacturing/?tab=crushreport:${key}`);
  await report('production-yield');
  // Secondary output over primary input: (120 + 60) / 200 = 90%.
  await expect(page.getByRole('group', { name: 'Plant yield' })).toContainText('90%');
  await report('stock-position');
  // Aggregate is 120 - 30 blended - 20.25 weighed out = 69.75; taking the invoiced 20 t instead
  // would give 70. Dust is 60 - 20 = 40.
  for (const [product, balance] of [
    ['Aggregate', '69.75'],
    ['Base', '50'],
    ['Dust', '40'],
  ] as const) {
    await expect(rowOf(page, product).getByRole('cell').last()).toHaveText(balance);
  }
  await report('royalty-summary');
  await expect(page.getByRole('group', { name: 'Royalty due' })).toContainText('15,000');
  await report('salesperson-commission');
  // The 2% commission from the settings on the 800,000 invoice gives 16,000.
  await expect(rowOf(page, 'Neema')).toContainText(/800,000.*16,000/);
  await page.goto('/inventory/?tab=products');
  await expect(rowOf(page, 'Aggregate')).toContainText(/69\.75 t.*20\.25/);
});
