/*
 * Browser tests that work through the fleet pages as a user would and compare the result with what
 * the server holds. A test seeds records over the HTTP API of its `company`, opens a page by a URL
 * whose query picks the mode, the tab and sometimes a form, and then drives it with the harness
 * helpers. Outcomes are read from toasts, totals and rows, and in several tests straight from the
 * server's stores through the company's context. Steps within a test build on each other, so
 * changing one amount early on changes the totals expected later.
 */
import { read, utils } from '@e965/xlsx';
import { agree, fromMenu, press, rowAction, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { ownRoles } from '#server/fleet/fleet-access.ts';
import { recordsOf } from '#server/fleet/fleet-store.ts';

const FLEET = '/api/tarvolt360';

// The figures hang together. 1,000 litres for 3,000,000 make 3,000 a litre, so the 200 litres
// issued cost 600,000. The trip earns 900,000 and spends 80,000 on allowances, which leaves a
// profit of 220,000 in the report and in the workbook.
test('fuel goes through the tank, and a trip through the report, the workbook and one invoice', async ({
  page,
  company,
}) => {
  await company.api.post(`${FLEET}/vehicles`, { plateNumber: 'T 100 AAA' });
  await company.api.post(`${FLEET}/vehicles`, { plateNumber: 'T 200 BBB', currentDriverName: 'Juma Ali' });
  await company.api.post(`${FLEET}/fuel-tanks`, { name: 'Yard tank' });
  // A locator is looked up again at each use, so this one constant serves whichever dialog is on
  // top: the purchase, the fuel issue, the trip form and the trip's own dialog.
  const form = topDialog(page);

  await page.goto('/tarvolt360/?mode=fleet&tab=fuel&action=new-fuelTankPurchase');
  await choose(form.getByLabel('Fuel tank'), 'Yard tank');
  await form.getByLabel('Litres').fill('1000');
  await form.getByLabel('Amount paid').fill('3000000');
  // The first matching request reaches the server, but its reply is dropped before the page sees
  // it. With `times: 1` later requests pass untouched. The purchase must still be reported as
  // posted, and the list of documents further down must hold it once, not twice.
  await page.route('**/api/accounting/invoices*', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(form, 'Save');
  await expect(toastOf(page)).toContainText('Purchase posted to Accounting.');
  await press(page, 'Issue');
  // T 200 BBB brings its current driver along. T 100 AAA has none, so the field must become empty
  // again, or the fuel would be booked to a driver of the other vehicle.
  await choose(form.getByLabel('Vehicle'), 'T 200 BBB');
  await expect(form.getByLabel('Driver')).toHaveValue('Juma Ali');
  await choose(form.getByLabel('Vehicle'), 'T 100 AAA');
  await expect(form.getByLabel('Driver')).toHaveValue('');
  await choose(form.getByLabel('Fuel tank'), 'Yard tank');
  await form.getByLabel('Litres').fill('200');
  await press(form, 'Save');
  await expect(page.getByRole('group', { name: 'Tank balance' })).toContainText('800 L');
  // Matching an array also compares its length. A single expense shows that the dropped reply
  // caused no second posting and that issuing 200 litres from the tank posted no expense of its
  // own.
  expect(documents.list(company.context)).toMatchObject([{ documentType: 'expense', totalAmount: 3_000_000 }]);

  await page.goto('/tarvolt360/?mode=fleet&tab=overview&action=new-trip');
  await form.getByLabel('Customer').fill('Mwananchi Builders');
  await form.getByLabel('Income').fill('900000');
  // This plate belongs to no vehicle. Leaving the field with Tab must keep the typed text, and
  // saving must be refused with a hint, so the text is neither lost nor silently taken for a
  // vehicle.
  await form.getByLabel('Vehicle').fill('T 777 XYZ');
  await form.getByLabel('Vehicle').press('Tab');
  await press(form, 'Save');
  await expect(form.getByLabel('Vehicle')).toHaveValue('T 777 XYZ');
  await expect(form).toContainText('Choose from the list, or press Create.');
  await choose(form.getByLabel('Vehicle'), 'T 100 AAA');
  await form.getByLabel('Driver allowance').fill('50000');
  await form.getByLabel('Night allowance').fill('30000');
  await expect(form.getByLabel('Total trip expense')).toHaveValue('80,000');
  await press(form, 'Save');
  // This is the issued fuel, 200 litres at 3,000 each, although the tank purchase itself was
  // 3,000,000.
  await expect(page.getByRole('region', { name: 'Expense trend' })).toContainText('600,000');
  await expect(form).toBeHidden();

  await page.goto('/tarvolt360/?mode=fleet&tab=reports');
  // Names match by substring unless `exact` is set, so another group with "Profit" in its name
  // could match too. The sum is 900,000 - 600,000 - 80,000.
  await expect(page.getByRole('group', { name: 'Profit', exact: true })).toContainText('220,000');
  const { name, bytes } = await downloadedBy(page, () => screenAction(page, 'Export Excel'));
  const { SheetNames, Sheets } = read(bytes);
  expect(name).toMatch(/^Tarvolt360_[\d-]+_to_[\d-]+\.xlsx$/);
  // The count is fixed, so adding or removing a sheet in the export has to be matched here.
  expect(SheetNames).toHaveLength(15);
  // The cell must hold the number itself, not formatted text such as "220,000". If the Summary
  // sheet is absent, the empty object gives no rows and the expectation fails instead of the
  // reader throwing.
  expect(utils.sheet_to_json(Sheets.Summary ?? {})).toContainEqual({ Metric: 'Profit', Value: 220_000 });

  await page.goto('/tarvolt360/?mode=fleet&tab=trips');
  // The search has to find the trip by its vehicle's plate, in lower case, although the
  // placeholder speaks of trip, customer and route.
  await page.getByPlaceholder('Search trip, customer, route…').fill('t 100');
  await rowOf(page, 'TRP-0001').click();
  await fromMenu(form, 'Edit');
  // The total follows an edit as well: 40,000 + 30,000 = 70,000. The income stays at 900,000,
  // which is what the invoice below must carry.
  await form.getByLabel('Driver allowance').fill('40000');
  await expect(form.getByLabel('Total trip expense')).toHaveValue('70,000');
  await press(form, 'Save');
  await expect(toastOf(page)).toContainText('Trip saved.');
  // The same menu item is used twice. The first request raises the invoice, and the second must
  // point to the existing one, so the list after the loop still holds exactly one.
  for (const outcome of ['Invoice requested through Accounting.', /Already invoiced on INV-\S+/]) {
    await fromMenu(form, 'Request invoice');
    await expect(toastOf(page)).toContainText(outcome);
  }
  expect(documents.list(company.context, { documentType: 'invoice' })).toMatchObject([
    { totalAmount: 900_000, customerName: 'Mwananchi Builders' },
  ]);
  await press(form, 'Change status');
  await page.getByRole('menuitemradio', { name: 'In progress' }).click();
  await expect(toastOf(page)).toContainText('Status updated to In progress.');
});

// The tank starts with 1,000 litres at 3,000 each. Issuing 100 litres gives a fuel spend of
// 300,000 and leaves 900 litres. The same company then reconciles fares for a trip that names no
// customer, which ends in an advance that can be turned into an invoice.
test("a bus company's first week: its own tank, fares that a driver hands in, and a tyre from the store", async ({
  page,
  company,
}) => {
  const { vehicleId } = await company.api.post<{ vehicleId: string }>(`${FLEET}/vehicles`, {
    plateNumber: 'T 300 DGA',
  });
  const form = topDialog(page);
  await page.goto('/tarvolt360/?mode=fleet&tab=fuel&action=new-fuelTank');
  await form.getByLabel('Name').fill('Depot');
  await form.getByLabel('Opening balance').fill('1000');
  // An opening balance without a price is refused, because fuel issued from it would have no cost.
  // The form stays open, so only the missing price is added before saving again.
  await press(form, 'Save');
  await expect(form).toContainText('Enter the cost.');
  await form.getByLabel('Cost per litre').fill('3000');
  await press(form, 'Save');
  await press(page, 'Issue');
  await choose(form.getByLabel('Vehicle'), 'T 300 DGA');
  await choose(form.getByLabel('Fuel tank'), 'Depot');
  await form.getByLabel('Litres').fill('100');
  await press(form, 'Save');
  await expect(page.getByRole('group', { name: 'Fuel spend' })).toContainText('300,000');
  await expect(page.getByRole('group', { name: 'Tank balance' })).toContainText('900 L');

  // Its litres were forgotten.
  await company.api.post(`${FLEET}/fuel-tanks`, { name: 'Yard' });
  // The second tank was posted past the open page, which shows it after loading again.
  await page.reload();
  await rowOf(page, 'Yard').click();
  await fromMenu(form, 'Edit');
  await form.getByLabel('Opening balance').fill('200');
  await form.getByLabel('Cost per litre').fill('2900');
  await press(form, 'Save');
  // The balance is summed over both tanks: 900 litres left in Depot and 200 now entered for Yard.
  await expect(page.getByRole('group', { name: 'Tank balance' })).toContainText('1,100 L');

  const { tripId } = await company.api.post<{ tripId: string }>(`${FLEET}/trips`, {
    vehicleId,
    destination: 'Morogoro',
    incomeAmount: 590_000,
    driverAllowanceAmount: 30_000,
    status: 'completed',
  });
  await company.api.post(`${FLEET}/tyre-records`, { vehicleId, brand: '295/80 R22.5' });
  // The driver holds cash equal to the trip's whole income. Neither this record nor the trip names
  // a customer, which decides how the money is booked once it is reconciled.
  const fares = { floatType: 'cod_collection', driverName: 'Juma Ali', tripId, amount: 590_000, status: 'collected' };
  await company.api.post(`${FLEET}/driver-floats`, fares);
  // Only the driver allowance of the completed trip has reached Accounting. The opening balances,
  // the fuel issue, the tyre record and the fares still marked as collected have posted nothing.
  expect(documents.list(company.context)).toMatchObject([{ documentType: 'expense', totalAmount: 30_000 }]);

  await page.goto('/tarvolt360/?mode=fleet&tab=dispatch');
  await rowOf(page, 'Juma Ali').click();
  await press(form, 'Change status');
  await page.getByRole('menuitemradio', { name: 'Reconciled' }).click();
  // Reconciling books the fares as an advance. With no customer on the trip it stands under
  // "Unidentified payer", and the toast's button leads to the page where that row can be
  // converted.
  await press(toastOf(page), 'Open');
  await rowAction(rowOf(page, 'Unidentified payer'), 'Convert to invoice');
  await agree(page);
  await expect(toastOf(page)).toContainText('raised from the advance');
});

test('records made from pickers, two deep, return to each form in turn', async ({ page, company }) => {
  const form = topDialog(page);
  // Types a name into a picker and takes the offer to create it. `form` is the top dialog, so the
  // same helper works in the driver form and in the vehicle form opened above it. The text can
  // match more than one element in the menu, hence `last()`.
  async function createFrom(label: string, typed: string) {
    await form.getByLabel(label).fill(typed);
    await page
      .locator('.option-menu')
      .getByText(/Create/)
      .last()
      .click();
  }

  await page.goto('/tarvolt360/?mode=fleet&tab=drivers&action=new-driver');
  await form.getByLabel('Driver name').fill('Juma Ally');
  await createFrom('Usual vehicle', 'T 555 BBB');
  await expect(form).toContainText('New vehicle, then back to your form');
  await createFrom('Linked fuel tank', 'Quarry tank');
  await expect(form).toContainText('New fuel tank, then back to your form');
  // The forms close in reverse order. The first "Save & use" stores the tank and returns to the
  // vehicle, the second stores the vehicle and returns to the driver, and each puts the new record
  // into the field it was started from.
  await press(form, 'Save & use');
  await expect(form.getByLabel('Linked fuel tank')).toHaveValue('Quarry tank');
  await press(form, 'Save & use');
  await expect(form.getByLabel('Usual vehicle')).toHaveValue('T 555 BBB');
  await press(form, 'Save');
  await expect(rowOf(page, 'Juma Ally')).toContainText('T 555 BBB');
  // The link must be stored on the vehicle too, not just shown in the form. The company has one
  // tank and one vehicle, so the first tank is the one made above.
  const [tank] = recordsOf('fuel_tank').list(company.context);
  expect(recordsOf('vehicle').list(company.context)).toMatchObject([{ linkedFuelTankId: tank?.tankId }]);

  // A colleague changes another field while the form is open.
  await rowOf(page, 'Juma Ally').click();
  await fromMenu(form, 'Edit');
  await form.getByLabel('Phone').fill('0754000111');
  const [driver] = recordsOf('driver').list(company.context);
  // The open form was loaded before this change and knows nothing of the licence class. Saving the
  // phone must not put the older value back, so both edits have to be in the store at the end.
  await company.api.post(`${FLEET}/drivers/update`, { driverId: driver?.driverId, licenceClass: 'E' });
  await press(form, 'Save');
  await expect(toastOf(page)).toContainText('Driver saved.');
  await expect
    .poll(() => recordsOf('driver').list(company.context))
    .toMatchObject([{ phone: '0754000111', licenceClass: 'E' }]);
});

// Two forms treat dependent fields differently. In the fuel form a new vehicle empties the trip,
// since the trip belonged to the other vehicle. In the driver float form a new trip replaces the
// driver with its own.
test('another vehicle lets go of the trip before, and another trip brings its own driver', async ({
  page,
  company,
}) => {
  for (const [plateNumber, destination, driverName] of [
    ['T 100 AAA', 'Tanga', 'Juma Ally'],
    ['T 200 BBB', 'Mbeya', 'Neema Paul'],
  ]) {
    const { vehicleId } = await company.api.post<{ vehicleId: string }>(`${FLEET}/vehicles`, { plateNumber });
    await company.api.post(`${FLEET}/trips`, { vehicleId, destination, driverName });
  }
  const form = topDialog(page);
  await page.goto('/tarvolt360/?mode=fleet&tab=fuel&action=new-fuel');
  await choose(form.getByLabel('Vehicle'), 'T 100 AAA');
  await choose(form.getByLabel('Trip'), 'Tanga');
  await choose(form.getByLabel('Vehicle'), 'T 200 BBB');
  // Tanga is a trip of T 100 AAA. Left in place, it would charge the fuel of T 200 BBB to a trip
  // that vehicle did not make.
  await expect(form.getByLabel('Trip')).toHaveValue('');

  await page.goto('/tarvolt360/?mode=fleet&tab=dispatch&action=new-driverFloat');
  await choose(form.getByLabel('Trip'), 'Tanga');
  await expect(form.getByLabel('Driver')).toHaveValue('Juma Ally');
  await choose(form.getByLabel('Trip'), 'Mbeya');
  await expect(form.getByLabel('Driver')).toHaveValue('Neema Paul');
});

// The invoice and the cash are both 500,000, so reconciling the cash against the trip settles the
// invoice in full.
test('cash on delivery is handed in for its trip, whose invoice it pays', async ({ page, company }) => {
  const { api, context } = company;
  const { tripId } = await api.post<{ tripId: string }>(`${FLEET}/trips`, { destination: 'Tanga' });
  await api.post(`${FLEET}/accounting/invoice-requests`, {
    mode: 'fleet_management',
    recordType: 'trip',
    recordId: tripId,
    sourceReference: 'TRP',
    customerName: 'Shule ya Amani',
    lines: [{ description: 'Trip', quantity: 1, unitPrice: 500_000 }],
  });
  // As it could be entered before it had to name a trip.
  const cash = { floatType: 'cod_collection', driverName: 'Neema Paul', amount: 500_000, status: 'collected' };
  // The API takes this cash without a trip, while the form insists on one. That leaves a stored
  // record which has to be completed before it can be reconciled.
  await api.post(`${FLEET}/driver-floats`, cash);
  const form = topDialog(page);
  // Needs the dialog of the float to be on top. It is called twice: once while the trip is
  // missing, when it is refused, and once after the trip was chosen.
  const reconcile = async () => {
    await press(form, 'Change status');
    await page.getByRole('menuitemradio', { name: 'Reconciled' }).click();
  };
  await page.goto('/tarvolt360/?mode=fleet&tab=dispatch');
  await rowOf(page, 'Neema Paul').click();
  await reconcile();
  await expect(toastOf(page)).toContainText('This cash names no trip');
  // Saving with nothing changed is refused as well, so an older record cannot be saved again
  // without its trip.
  await fromMenu(form, 'Edit');
  await press(form, 'Save');
  await expect(form).toContainText('Trip is required.');
  await choose(form.getByLabel('Trip'), 'Tanga');
  await press(form, 'Save');
  // The toast of the refused attempt may still be on screen, so the last one is read.
  await expect(toastOf(page).last()).toContainText('Driver float saved.');
  await reconcile();
  await expect(toastOf(page).last()).toContainText('Status updated to Reconciled.');
  // The invoice stands alone with nothing outstanding. The cash was applied to it and not left
  // beside it as an advance.
  expect(documents.list(context)).toMatchObject([{ documentType: 'invoice', outstandingAmount: 0 }]);
});

test('a vehicle that takes over a trip starts at its own mileage', async ({ page, company: { api, context } }) => {
  const add = (plateNumber: string) => api.post<{ vehicleId: string }>(`${FLEET}/vehicles`, { plateNumber });
  // `Promise.all` keeps the order of its input whichever request ends first, so this is the id of
  // T 100 AAA.
  const [{ vehicleId }] = await Promise.all([add('T 100 AAA'), add('T 200 BBB')]);
  const trip = { vehicleId, destination: 'Tanga', status: 'in_progress', startingMileage: 250_000 };
  await api.post(`${FLEET}/trips`, trip);
  const form = topDialog(page);
  await page.goto('/tarvolt360/?mode=fleet&tab=trips');
  await rowOf(page, 'Tanga').click();
  await fromMenu(form, 'Edit');
  const mileage = form.getByLabel('Starting mileage');
  // 250,000 is the reading of T 100 AAA and means nothing for another vehicle, so the field
  // empties. Going back to the first vehicle brings the stored reading back.
  await choose(form.getByLabel('Vehicle'), 'T 200 BBB');
  await expect(mileage).toHaveValue('');
  await choose(form.getByLabel('Vehicle'), 'T 100 AAA');
  await expect(mileage).toHaveValue('250,000');
  // A reading typed by hand is treated differently from the stored one: it stays when the vehicle
  // changes. The ending mileage of 80,500 fits this start but would lie below 250,000.
  await mileage.fill('80000');
  await choose(form.getByLabel('Vehicle'), 'T 200 BBB');
  await form.getByLabel('Ending mileage').fill('80500');
  await press(form, 'Save');
  await expect(toastOf(page)).toContainText('Trip saved.');
  expect(recordsOf('trip').list(context)).toMatchObject([{ startingMileage: 80_000, endingMileage: 80_500 }]);
});

test('a vehicle is deleted for good, but not while a trip needs it', async ({ page, company }) => {
  const add = (plateNumber: string) => company.api.post<{ vehicleId: string }>(`${FLEET}/vehicles`, { plateNumber });
  const [{ vehicleId }] = await Promise.all([add('T 100 AAA'), add('T 200 BBB')]);
  await company.api.post(`${FLEET}/trips`, { vehicleId, destination: 'Tanga' });
  await page.goto('/tarvolt360/?mode=fleet&tab=vehicles');
  // The vehicle with a trip comes first and must survive. The second one has no trip and goes.
  for (const [plate, outcome] of [
    ['T 100 AAA', 'Could not delete: '],
    ['T 200 BBB', 'Vehicle T 200 BBB deleted.'],
  ] as const) {
    await rowOf(page, plate).click();
    await fromMenu(topDialog(page), 'Delete vehicle');
    await agree(page);
    // The toast of the first round may still be visible in the second, so the wanted one is picked
    // by its text.
    await expect(toastOf(page).filter({ hasText: outcome })).toBeVisible();
    // A refused delete leaves the vehicle's dialog open, and it would cover the next row. After a
    // successful delete the dialog has to close by itself.
    if (plate === 'T 100 AAA') await page.keyboard.press('Escape');
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
  await expect(rowOf(page, 'T 200 BBB')).toHaveCount(0);
  expect(recordsOf('vehicle').list(company.context)).toMatchObject([{ plateNumber: 'T 100 AAA' }]);
});

// The vehicle reports from 0.1 degrees of latitude south of the yard's centre, on the same
// longitude. That is about 11.1 km, beyond the radius of 5 km, so the exit alert is due.
test("a tracker's key reports a position and opens nothing else; the map and the alert follow", async ({
  page,
  company,
  request,
}) => {
  const { vehicleId } = await company.api.post<{ vehicleId: string }>(`${FLEET}/vehicles`, {
    plateNumber: 'T 100 AAA',
  });
  await company.api.post(`${FLEET}/geofences`, {
    name: 'Yard',
    centerLat: -6.8,
    centerLng: 39.28,
    radiusKm: 5,
    alertOnExit: true,
  });
  const { deviceKey } = await company.api.post<{ deviceKey: string }>(`${FLEET}/telematics/key`);
  const headers = { authorization: `Bearer ${deviceKey}` };
  const data = { vehicleId, lat: -6.9, lng: 39.28, speedKmh: 40 };
  // The same data is sent without the key and then with it, so the key alone makes the difference.
  // The third call shows that the key does not read the trips.
  expect((await request.post(`${FLEET}/telematics/ingest`, { data })).status()).toBe(401);
  expect((await request.post(`${FLEET}/telematics/ingest`, { data, headers })).status()).toBe(200);
  expect((await request.get(`${FLEET}/trips`, { headers })).ok()).toBe(false);

  await page.goto('/tarvolt360/?mode=fleet&tab=tracking');
  await expect(page.getByText('Geofence exit — T 100 AAA left Yard (11.1 km out)')).toBeVisible();
  await page.locator('#tvMap').getByRole('button', { name: 'T 100 AAA' }).click();
  await expect(page.locator('#tvMap')).toContainText('40 km/h');
});

test('a cloned role is saved, and a setting changes the logbook', async ({ page, company }) => {
  const form = topDialog(page);
  await page.goto('/tarvolt360/?mode=fleet&tab=settings:team');
  await press(rowOf(page, 'Dispatcher'), 'Clone');
  await form.getByLabel('Name').fill('Yard clerk');
  // The role's name is free but this key belongs to the role being cloned, so saving is refused.
  // The second key is typed with capitals and stored in lower case.
  await form.getByLabel('Key').fill('fleet_dispatcher');
  await press(form, 'Save');
  await expect(form).toContainText('That key is already used by another role.');
  await form.getByLabel('Key').fill('Yard_Clerk');
  await press(form, 'Save');
  await expect(rowOf(page, 'Yard clerk')).toContainText('Custom');

  // The role remembers the one it was cloned from, under that role's key.
  expect(ownRoles.read(company.context).customRoles).toMatchObject([
    { key: 'yard_clerk', basedOn: 'fleet_dispatcher' },
  ]);

  await page.goto('/tarvolt360/?mode=fleet&tab=settings:g1');
  await page.getByLabel('Most driving hours in a day').fill('8');
  await press(page, 'Save settings');
  await expect(toastOf(page)).toContainText('Settings saved.');
  // The logbook is opened afresh after the toast, so the limit of 8 hours comes from the saved
  // setting.
  await page.goto('/tarvolt360/?mode=fleet&tab=logbook');
  await expect(page.getByText('HOS limit 8 driving hours/day.')).toBeVisible();
});

test('a role that only reads is offered no form, and one that is deleted opens no section', async ({
  page,
  company,
  signInAs,
}) => {
  const role = { key: 'yard_reader', label: 'Yard reader', permissions: ['records.view'] };
  // The posted list replaces the company's own roles as a whole, which is why the empty list below
  // deletes this one.
  await company.api.post(`${FLEET}/roles`, { customRoles: [role] });
  await signInAs(company.addMember({ roles: ['employee', role.key], moduleAccess: ['tarvolt360'] }));
  await page.goto('/tarvolt360/?mode=fleet&tab=vehicles');
  await expect(page.getByText('No vehicles registered.')).toBeVisible();
  // Checked after the empty list is visible. On a page still loading, a count of zero would pass
  // without proving anything.
  await expect(page.getByRole('button', { name: 'NEW' })).toHaveCount(0);

  await company.api.post(`${FLEET}/roles`, { customRoles: [] });
  // The member still carries the key of the deleted role, and it now grants nothing.
  await page.reload();
  await expect(page.getByText('Your role opens no section of this app.')).toBeVisible();

  await signInAs(company.addMember({ roles: ['fleet_dispatcher'], moduleAccess: ['tarvolt360'] }));
  await page.goto('/tarvolt360/?mode=sales&tab=contracts');
  await expect(page.getByText('Your role has no access to Vehicle Sales on Contract.')).toBeVisible();
  await press(page, 'Open Fleet Management');
  await expect(page.getByText('Fleet snapshot')).toBeVisible();
});

test('a repair names no customer, so its first invoice asks for one', async ({ page, company: { api, context } }) => {
  const add = (path: string, body: object) => api.post<{ vehicleId: string }>(`/api/tarvolt360/${path}`, body);
  const { vehicleId } = await add('vehicles', { plateNumber: 'T 111 AAA' });
  await add('maintenance-records', { vehicleId, issue: 'Brakes', costAmount: 50_000 });
  await api.post('/api/accounting/customers', { displayName: 'Juma Hassan' });
  await page.goto('/tarvolt360/?mode=fleet&tab=maintenance');
  await rowOf(page, 'Brakes').click();
  // The record has no customer, so the first request opens a dialog whose button bears the same
  // name as the menu item. The second request needs no dialog, because the invoice already names
  // Juma Hassan.
  await fromMenu(topDialog(page), 'Request invoice');
  await choose(topDialog(page).getByLabel('Customer'), 'Juma Hassan');
  await press(topDialog(page), 'Request invoice');
  await expect(toastOf(page)).toContainText('Invoice requested');
  await fromMenu(topDialog(page), 'Request invoice');
  await expect(toastOf(page)).toContainText('to Juma Hassan. The amount has not changed since.');
  // Two requests have left one invoice, for the repair's cost of 50,000.
  expect(documents.list(context)).toMatchObject([{ customerName: 'Juma Hassan', totalAmount: 50_000 }]);
});
