/*
 * Drives the coffee side of manufacturing in the browser, from intake, milling and movements to
 * advances, permits, roles and settings. Earlier events are mostly entered through `record` or the
 * API, and the step under test is then done by hand in a form opened by its address or a row's
 * menu. `fillIn` and `save` work on the topmost dialog, so a form has to be open first. Results
 * are read from the page, and from the server's stores or API where the page alone would not prove
 * them.
 */
import type { Page } from '@playwright/test';
import type { TeamMember } from '#contract/team/team-member.ts';
import { openTab, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { recordsOf } from '#server/fleet/fleet-store.ts';
import { coffeeSettings } from '#server/manufacturing/coffee/coffee-rights.ts';
import { record } from '#server/manufacturing/testing/plant.ts';

const SETTINGS = '/api/manufacturing/coffee/settings';

/**
 * Fills the fields in the order in which they are written, which matters where one field reacts to
 * another. A label also matches as part of a longer one, so the first match is taken.
 */
async function fillIn(page: Page, values: Record<string, string>) {
  for (const [label, value] of Object.entries(values)) await topDialog(page).getByLabel(label).first().fill(value);
}

/**
 * Waits until no dialog is left, so a form that stays open with a complaint fails here and not at
 * some later step.
 */
async function save(page: Page) {
  await press(topDialog(page), 'Save');
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

test('parchment is weighed, milled, sent back and valued', async ({ page, company }) => {
  const rules = { deductionRatePerPoint: 1, bagTareStandards: [{ name: 'Sisal', tarePct: 0.5 }] };
  await company.api.put(SETTINGS, { settings: { ...rules, stageValuationRates: { parchment: 4000, clean: 9000 } } });
  await record(company, 'coffee-farmer-advance', { Farmer: 'Neema', 'Amount (TZS)': '500000' });
  await page.goto('/manufacturing/?mode=coffee&action=coffee-parchment-intake');
  await fillIn(page, {
    Farmer: 'Neema',
    'Sack type': 'Sisal',
    'Weighed kg': '2000',
    'Intake moisture': '15.5',
    'Price per kg': '4000',
  });
  // Of 2,000 kg the sack takes 0.5%, leaving 1,990 kg. The moisture takes another 2.5%, one
  // percent for each point above 13, leaving 1,940.25 kg. At 4,000 that is 7,761,000, and the
  // advance of 500,000 brings the payment down to 7,261,000.
  await expect(page.locator('#coffeeParchmentNetHint')).toContainText(
    /Accepted 1,940.25 kg · Payable now: TZS 7,761,000.*7,261,000/,
  );
  await save(page);

  await page.goto('/manufacturing/?mode=coffee&action=coffee-milling');
  await fillIn(page, { Batch: 'CB-0001', 'Parchment kg in': '1000', 'Green bean kg out': '800' });
  await save(page);
  await rowAction(rowOf(page, 'Milling'), 'Review');
  // Returning without a remark has to be refused, with the dialog still open for the remark that
  // follows.
  await press(topDialog(page), 'Return');
  await expect(topDialog(page)).toContainText('Please add a remark to return or reject.');
  await fillIn(page, { Remarks: 'Weigh it again' });
  await press(topDialog(page), 'Return');
  await expect(rowOf(page, 'Milling')).toContainText('(returned)');

  await page.goto('/manufacturing/?tab=creport:stock-valuation');
  // Milling turned 1,000 kg of parchment into 800 kg of clean coffee, so 940.25 kg at 4,000 and
  // 800 kg at 9,000 are left: 3,761,000 and 7,200,000 make 10,961,000. The returned milling still
  // counts in this stock.
  await expect(page.locator('#mfReportKpis')).toContainText(/1,740.25 kg.*10,961,000/);
  await page.goto('/manufacturing/?tab=creport:cost-recovery');
  // Advanced, recovered and still owed: the intake has paid back the whole 500,000.
  await expect(rowOf(page, 'Neema')).toContainText(/500,000.*500,000.*TZS 0/);
});

test('saving the settings keeps what was saved elsewhere, and a viewed role loses its screens', async ({
  page,
  company,
}) => {
  await page.goto('/manufacturing/?tab=coffee-setup');
  await openTab(page, 'Operations');
  await page.getByLabel('Deduction for each point above').fill('2');
  await openTab(page, 'Catalog');
  // Saves a role behind the page's back while the changed deduction is still unsaved. Had the page
  // sent back its whole older copy of the settings, this role would be lost.
  await company.api.put(SETTINGS, { settings: { customRoles: [{ key: 'coffee_clerk', label: 'Clerk' }] } });
  await press(page, 'Save');
  await expect(toastOf(page)).toContainText('Coffee settings saved.');
  expect(coffeeSettings(company.context)).toMatchObject({
    deductionRatePerPoint: 2,
    customRoles: [{ key: 'coffee_clerk' }],
  });

  await press(page, 'Role & Scope');
  await topDialog(page)
    .getByRole('button', { name: /Warehouse Manager/ })
    .click();
  // Waits until the other role's view is there, as the absence checked next could otherwise be
  // seen before the switch.
  await expect(page.getByRole('heading', { name: 'Warehouse Manager' })).toBeVisible();
  await expect(page.getByText('Sales revenue')).toHaveCount(0);
  await press(page, 'Return to my admin view');
  await expect(page.getByText('Sales revenue')).toBeVisible();
});

test('a movement is approved, weighed out and weighed in short', async ({ page, company }) => {
  await record(company, 'coffee-external-purchase', { Vendor: 'Mbinga AMCOS', Kg: '800', locationId: 'mill' });
  const route = { 'From location ID': 'mill', 'To location ID': 'port' };
  await record(company, 'coffee-movement-request', { ...route, Stage: 'green', Kg: '500', Reason: 'Export' });
  await page.goto('/manufacturing/?tab=coffee-movements');
  const row = rowOf(page, 'MV-0001');
  await rowAction(row, 'Review');
  await press(topDialog(page), 'Approve');
  await expect(row).toContainText('Approved');
  await rowAction(row, 'Weigh out');
  // 520 kg less 20 kg tare gives 500 kg sent. The 490 kg weighed on arrival are 10 kg or 2% short,
  // which brings the warning in the form and the mark in the row.
  await fillIn(page, { 'Gross kg': '520', 'Tare kg': '20', 'Vehicle reg': 'T 55 CCC' });
  await save(page);
  await expect(row).toContainText('In transit');
  await rowAction(row, 'Receive & re-weigh');
  await fillIn(page, { 'Net kg': '490' });
  await expect(topDialog(page)).toContainText('above tolerance');
  await save(page);
  await expect(row).toContainText('-10 kg (-2%) ⚠');
  // The movement should also leave a finished trip under its own number in the fleet's records.
  // The store is read directly and not through the page, so it is polled.
  const trips = () => recordsOf('trip').list(company.context);
  await expect.poll(trips).toMatchObject([{ tripNumber: 'MV-0001', status: 'completed' }]);
});

test('another permit takes along the driver, the lorry and the weight of the last one', async ({ page, company }) => {
  const first = { 'Permit ref': 'KB-1', 'Declared kg': '1000', Driver: 'Juma', 'Vehicle reg': 'T 11 AAA' };
  await record(company, 'coffee-permit', first);
  await record(company, 'coffee-permit', { 'Permit ref': 'KB-2', 'Declared kg': '400' });
  await page.goto('/manufacturing/?mode=coffee&action=coffee-weighbridge');
  const form = topDialog(page);
  const pick = async (permit: string) => {
    await form.getByLabel('Permit ref').fill(permit);
    await page.getByRole('option', { name: permit }).click();
  };
  await pick('KB-1');
  await expect(form.getByLabel('Vehicle reg')).toHaveValue('T 11 AAA');
  await pick('KB-2');
  // The second permit has its own weight but neither driver nor lorry. Both fields have to be
  // emptied, or KB-1's driver would be recorded under KB-2.
  await expect(form.getByLabel('Declared kg')).toHaveValue('400');
  await expect(form.getByLabel('Driver')).toHaveValue('');
  await expect(form.getByLabel('Vehicle reg')).toHaveValue('');
});

test('a driver on the payroll is registered too, beside a haulier of the same name', async ({ page, company }) => {
  // This driver already bears the name that the new employee gets below, with another phone
  // number.
  await company.api.post('/api/tarvolt360/drivers', { fullName: 'Juma Ally', phone: '0754000111' });
  await page.goto('/manufacturing/?mode=coffee&action=coffee-driver');
  const form = topDialog(page);
  await choose(form.getByLabel('Type'), 'Employee (HR payroll)');
  await press(form, 'Continue');
  await fillIn(page, { 'Full Name': 'Juma Ally', 'Base Salary': '500000', Phone: '0765000222' });
  await press(form, 'Add Employee');
  // Declines to treat the two as one person. The new driver is then told apart by the phone number
  // added to his name.
  await press(page.getByRole('alertdialog'), 'No, another');
  const named = () => recordsOf('driver').findBy(company.context, { fullName: 'Juma Ally (0765000222)' });
  await expect.poll(named).toMatchObject({ engagement: 'employee', employeeId: expect.any(String) });
});

test("a corrected quantity takes the amount of a grower's advance along", async ({ page, company }) => {
  const units = { Quantity: '2', 'Unit cost (TZS)': '45000' };
  await record(company, 'coffee-farmer-advance', { Farmer: 'Neema', ...units, 'Amount (TZS)': '90000' });
  await page.goto('/manufacturing/?mode=coffee&tab=coffee-advances');
  await openTab(page, 'Farmer advance');
  await rowAction(rowOf(page, 'Neema'), 'Edit');
  await fillIn(page, { Quantity: '3', Reason: 'Three bags' });
  // Quantity times unit cost, 3 × 45,000, replaces the earlier 90,000 without the amount being
  // touched.
  await expect(topDialog(page).getByLabel('Amount (TZS)')).toHaveValue('135000');
  await save(page);
  await expect(rowOf(page, 'Neema')).toContainText('TZS 135,000');
});

test('a delivery gets its price in the evening, and the correction says what the grower is paid', async ({
  page,
  company,
}) => {
  await record(company, 'coffee-cherry-intake', { Farmer: 'Neema', 'Cherry kg': '100' });
  // The name is written in lower case here and still has to count as the same farmer.
  await record(company, 'coffee-farmer-advance', { Farmer: 'neema', 'Amount (TZS)': '50000' });
  await page.goto('/manufacturing/?mode=coffee&tab=coffee-intake');
  await expect(rowOf(page, 'Neema')).toContainText('Awaiting price');
  await rowAction(rowOf(page, 'Neema'), 'Edit');
  await fillIn(page, { 'Price per kg': '1500', Reason: 'Fixed in the evening' });
  // 100 kg at 1,500 make 150,000. The advance of 50,000 is taken off, so the grower gets 100,000,
  // the same amount as in the expense document below.
  await expect(topDialog(page)).toContainText(/TZS 0 → TZS 150,000.*the grower receives\s*TZS 100,000/s);
  await save(page);
  expect(documents.list(company.context)).toMatchObject([{ documentType: 'expense', totalAmount: 100_000 }]);

  // A colleague lends while the page stays open.
  const form = topDialog(page);
  // Opened and closed once before the new loan is recorded, so that the page has already had the
  // chance to read the older advances.
  await press(page, 'Cherry intake');
  await expect(form.getByLabel('Cherry kg')).toBeVisible();
  await press(form, 'Cancel');
  await record(company, 'coffee-farmer-advance', { Farmer: 'Neema', 'Amount (TZS)': '30000' });
  await press(page, 'Cherry intake');
  await fillIn(page, { Farmer: 'Neema', 'Cherry kg': '100', 'Price per kg': '1500' });
  // Again 150,000, less the new 30,000. The earlier 50,000 was recovered by the first delivery and
  // must not be taken off twice.
  await expect(form).toContainText('the grower receives TZS 120,000');
});

test('two people who correct one weight are asked, and what each alone has corrected stays', async ({
  page,
  company,
}) => {
  const { actionId } = await record(company, 'coffee-cherry-intake', { Farmer: 'Neema', 'Cherry kg': '280' });
  await page.goto('/manufacturing/?mode=coffee&tab=coffee-intake');
  await rowAction(rowOf(page, 'Neema'), 'Edit');
  await fillIn(page, { 'Cherry kg': '285', Reason: 'Weighed again' });
  // The colleague changes the weight, which the open form has changed too, and the farmer's name,
  // which it has not touched. Only the first is a conflict.
  const patch = { 'Cherry kg': 290, Farmer: 'Neema Mushi' };
  const correction = { targetKind: 'action', targetId: actionId, changeKind: 'edit', patch, reason: 'Misread' };
  await company.api.post('/api/manufacturing/amendments', correction);

  const form = topDialog(page);
  await press(form, 'Save');
  await expect(form).toContainText('Somebody else has changed this to “290”.');
  await expect(form.getByLabel('Farmer')).toHaveValue('Neema Mushi');
  // Saving again after the question confirms one's own weight. 285 therefore wins over 290, while
  // the colleague's correction of the name stays.
  await save(page);
  const { actions } = await company.api.get<{ actions: object[] }>('/api/manufacturing/actions?id=' + actionId);
  expect(actions).toMatchObject([{ details: { 'Cherry kg': 285, Farmer: 'Neema Mushi' } }]);
});

test('a role is built, the scope is narrowed, and the role is given to a member', async ({ page, company }) => {
  company.addMember({ fullName: 'Asha Juma', roles: ['cashier', 'factory_technician'] });
  await page.goto('/manufacturing/?tab=coffee-setup');
  await press(page, 'Role & Scope');
  await openTab(page, 'Custom roles');
  await press(topDialog(page), 'New role');
  await fillIn(page, { Name: 'Night clerk' });
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('Role saved.');
  await openTab(page, 'Value-chain scope');
  await topDialog(page).getByRole('checkbox', { name: 'Contracts' }).uncheck();
  await press(topDialog(page), 'Save scope');
  await expect(toastOf(page)).toContainText('Value-chain scope saved.');
  await page.keyboard.press('Escape');
  await expect(page.getByText('Contracts & Advances')).toHaveCount(0);

  await openTab(page, 'People');
  await rowOf(page, 'Asha Juma').getByLabel('Night clerk (custom)').check();
  await expect(toastOf(page)).toContainText('Role updated.');
  const { members } = await company.api.get<{ members: TeamMember[] }>('/api/auth/team/members');
  // The new role's key is made from its name, "Night clerk", and is added behind the two that the
  // member already had. `toContainEqual` demands the whole list, so a lost role would fail here.
  expect(members.map(({ roles }) => roles)).toContainEqual(['cashier', 'factory_technician', 'coffee_night_clerk']);
});

test('a member of the quarry is offered no coffee, and one of the coffee works no quarry', async ({
  page,
  company,
  signInAs,
}) => {
  // Each row gives a role, the mode it works in and the mode it is not offered. The page is opened
  // at the latter, so the address alone must not bring it into the menu.
  for (const [role, own, other] of [
    ['crushing_production_manager', 'Crushing', 'coffee'],
    ['operations_in_charge', 'Coffee', 'crushing-minerals'],
  ]) {
    await signInAs(company.addMember({ roles: ['cashier', `${role}`], moduleAccess: ['manufacturing'] }));
    await page.goto(`/manufacturing/?mode=${other}`);
    await page.locator('#mfModeDd').click();
    // A list demands as many entries as it has texts, so the menu holds these three and the other
    // mode is absent.
    await expect(page.locator('.search-menu .menu-item')).toContainText(['Factory', 'Restaurant', `${own}`]);
  }
});

test('an advance lets go of a contract when another farmer is named, and not at each key', async ({
  page,
  company,
}) => {
  await record(company, 'coffee-farm-contract', { Farmer: 'Neema', 'Contract ref': 'FC-1' });
  await record(company, 'coffee-farmer', { 'Farmer name': 'Juma' });
  await page.goto('/manufacturing/?mode=coffee&action=coffee-farmer-advance');
  const contract = topDialog(page).getByLabel('Contract').first();
  await fillIn(page, { Farmer: 'Neema', Contract: 'FC-1' });
  // Filling the notes moves the focus away from the unfinished name. "Neem" is no known farmer, so
  // the contract stays and a hint says whose it is.
  await fillIn(page, { Farmer: 'Neem', Notes: 'Seedlings' });
  await expect(topDialog(page).getByText('This is the contract of Neema.')).toBeVisible();
  await expect(contract).toHaveValue('FC-1');
  // "Juma" was registered above, so this names another farmer and the contract of Neema has to go.
  await fillIn(page, { Farmer: 'Juma', Notes: 'Fertiliser' });
  await expect(contract).toHaveValue('');
});
