import { expect, test } from 'vitest';
import { isInForce } from '#contract/accounting/document-status.ts';
import { addDays, today, formatDayFirst } from '#contract/calendar-day.ts';
import { TANK_SIGNATURE_START } from '#contract/fleet/fleet-rules.ts';
import { RECORD_TYPES, type RecordOf, type RecordType, STATUS_FLOW } from '#contract/fleet/record-types.ts';
import { sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { updateDocument } from '#server/accounting/documents/save-document.ts';
import { companies } from '#server/platform/company/members.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { everyOrder } from '#server/platform/testing/same-facts.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { stockBalances } from '#server/stock/stock-balances.ts';
import { movements } from '#server/stock/stock-records.ts';
import { recordsOf, reminders } from './fleet-store.ts';

const FLEET = '/api/tarvolt360';

function clerk({ api }: SignedIn) {
  return {
    add: <Type extends RecordType>(type: Type, fields: object, query = '') =>
      api.post<RecordOf<Type>>(`/api${RECORD_TYPES[type].path}${query}`, fields),
    move: (recordType: RecordType, recordId: string, status: string) =>
      api.post(`${FLEET}/records/transition`, { recordType, recordId, status }),
  };
}

async function fleetCompany() {
  const company = await testCompany();
  const { vehicleId } = await clerk(company).add('vehicle', { plateNumber: 'T 100 AAA' });
  return { ...company, company, ...clerk(company), vehicleId };
}

const refused = (error: string) => ({ error });

test('a tank keeps its litres and average cost, and a fleet-only member posts its expense once and nothing else', async () => {
  const { company, context, vehicleId, add } = await fleetCompany();
  const { api } = company.addMember({ roles: ['member'], moduleAccess: ['tarvolt360'] });
  const { tankId } = await add('fuel_tank', { name: 'Yard' });
  const buy = (litres: number, amountTzs: number) =>
    api.post<RecordOf<'fuel_tank_txn'>>(`${FLEET}/fuel-tanks/purchase`, { tankId, litres, amountTzs });
  const { tankTxnId } = await buy(1000, 3_000_000);
  await api.post(`${FLEET}/fuel-tanks/issue`, { tankId, vehicleId, litres: 200 });
  await expect(api.post(`${FLEET}/fuel-tanks/issue`, { tankId, vehicleId, litres: 801 })).rejects.toMatchObject(
    refused('insufficient_fuel'),
  );
  await buy(200, 700_000);
  expect(recordsOf('fuel_tank').get(context, tankId)).toMatchObject({ balanceLitres: 1000, avgCostPerLitre: 3083.33 });

  const post = (unitPrice: number) =>
    api.post('/api/accounting/invoices', {
      documentType: 'expense',
      status: 'paid',
      customerName: 'Depot',
      origin_signature: TANK_SIGNATURE_START + tankTxnId,
      lines: [{ description: 'Fuel', unitPrice }],
    });
  await expect(post(9_000_000)).rejects.toMatchObject({ status: 403 });
  await post(3_000_000);
  await post(3_000_000);
  expect(documents.list(context)).toMatchObject([{ totalAmount: 3_000_000, accountCode: '6710' }]);
});

test('whatever carried litres or a cost can be cancelled, and its tank, stock, order and expense follow', async () => {
  const { api, context, vehicleId, add, move } = await fleetCompany();
  const { tankId } = await add('fuel_tank', { name: 'Yard' });
  const tank = (path: string, fields: object) =>
    api.post<RecordOf<'fuel_tank_txn'>>(`${FLEET}/fuel-tanks/${path}`, { tankId, ...fields });
  const held = () => recordsOf('fuel_tank').get(context, tankId);
  const expenses = async () =>
    (await api.get<{ summary: object }>(`${FLEET}/reports/fleet-financial?from=${today()}&to=${today()}`)).summary;

  await tank('purchase', { litres: 1000, amountTzs: 3_000_000 });
  const typo = await tank('purchase', { litres: 1000, amountTzs: 30_000_000 });
  await api.post('/api/accounting/invoices', {
    documentType: 'expense',
    status: 'paid',
    customerName: 'Depot',
    origin_signature: TANK_SIGNATURE_START + typo.tankTxnId,
    lines: [{ description: 'Fuel', unitPrice: 30_000_000 }],
  });
  const first = await tank('issue', { vehicleId, litres: 500 });
  expect(await expenses()).toMatchObject({ totalExpenses: 8_250_000 });
  await move('fuel_tank_txn', typo.tankTxnId, 'cancelled');
  expect(held()).toMatchObject({ balanceLitres: 500, avgCostPerLitre: 3000 });
  expect(await expenses()).toMatchObject({ totalExpenses: 1_500_000, fuelLitres: 500 });
  expect(documents.list(context)).toEqual([]);
  const spent = await tank('purchase', { litres: 100, amountTzs: 300_000 });
  await tank('issue', { vehicleId, litres: 600 });
  await move('fuel_tank_txn', spent.tankTxnId, 'cancelled');
  await api.post(`${FLEET}/fuel-tanks/update`, { tankId, name: 'Main yard' });
  expect(held()).toMatchObject({ name: 'Main yard', balanceLitres: -100 });
  // The first of them leaves the tank below zero still.
  for (const litres of [50, 550]) await tank('purchase', { litres, amountTzs: litres * 3000 });
  const log = recordsOf('fuel_log').findBy(context, { tankTxnId: first.tankTxnId });
  await move('fuel_log', log?.fuelLogId ?? '', 'cancelled');
  expect(held().balanceLitres).toBe(1000);
  expect(recordsOf('fuel_tank_txn').get(context, first.tankTxnId).status).toBe('cancelled');

  const { itemId: inventoryItemId } = await api.post<{ itemId: string }>('/api/inventory/items', {
    name: 'Brake pads',
    standardCost: 30_000,
    quantity: 5,
  });
  const { workOrderId } = await add('work_order', { vehicleId, title: 'Brakes', laborCostAmount: 100_000 });
  const usageDate = addDays(today(), -40);
  const part = { vehicleId, workOrderId, inventoryItemId, itemName: 'Brake pads', quantity: 2, usageDate };
  const { partsUsageId } = await add('parts_usage', part);
  expect(movements.findBy(context, { referenceId: partsUsageId })?.occurredAt).toContain(usageDate);
  const { fuelLogId } = await add('fuel_log', { vehicleId, litres: 50, totalCost: 150_000 });
  const { tyreId } = await add('tyre_record', { vehicleId, costAmount: 450_000 });
  await move('parts_usage', partsUsageId, 'cancelled');
  await move('fuel_log', fuelLogId, 'cancelled');
  await move('tyre_record', tyreId, 'cancelled');
  expect(stockBalances(context)).toMatchObject([{ quantityOnHand: 5, inventoryValue: 150_000 }]);
  expect(recordsOf('work_order').get(context, workOrderId).totalCostAmount).toBe(100_000);
  expect(documents.list(context)).toEqual([]);
  await expect(api.post(`${FLEET}/fuel-logs/update`, { fuelLogId, litres: 5 })).rejects.toMatchObject(
    refused('record_cancelled'),
  );
});

test('an expense that is corrected in Accounting corrects what its fuel, tyre, repair and trip cost', async () => {
  const { api, context, vehicleId, add, move } = await fleetCompany();
  const { tankId } = await add('fuel_tank', { name: 'Yard' });
  const { tankTxnId } = await api.post<RecordOf<'fuel_tank_txn'>>(`${FLEET}/fuel-tanks/purchase`, {
    tankId,
    litres: 1000,
    amountTzs: 310_000,
  });
  await api.post(`${FLEET}/fuel-tanks/issue`, { tankId, vehicleId, litres: 400 });
  await api.post('/api/accounting/invoices', {
    documentType: 'expense',
    status: 'paid',
    customerName: 'Depot',
    origin_signature: TANK_SIGNATURE_START + tankTxnId,
    lines: [{ description: 'Fuel', unitPrice: 310_000 }],
  });
  await add('fuel_log', { vehicleId, litres: 100, costPerLitre: 3100 });
  await add('maintenance', { vehicleId, issue: 'Brakes', costAmount: 310_000, status: 'completed' });
  await add('trip', { vehicleId, driverAllowanceAmount: 310_000, status: 'completed' });
  await add('tyre_record', { vehicleId, costAmount: 310_000 });
  await add('parts_usage', { vehicleId, itemName: 'Belt', quantity: 2, unitCostAmount: 155_000 });
  const work = { vehicleId, title: 'Clutch', laborCostAmount: 300_000, partsCostAmount: 10_000 };
  const { workOrderId } = await add('work_order', work);
  await move('work_order', workOrderId, 'completed');
  for (const expense of documents.list(context))
    updateDocument(context, expense, {
      lines: [{ description: 'As paid', quantity: 1, unitPrice: 3_100_000, taxRate: 0 }],
    });

  expect(recordsOf('fuel_tank').get(context, tankId)).toMatchObject({ avgCostPerLitre: 3100, valueTzs: 1_860_000 });
  const logs = recordsOf('fuel_log').list(context);
  expect(new Set(logs.map(({ totalCost }) => totalCost))).toEqual(new Set([1_240_000, 3_100_000]));
  expect(recordsOf('maintenance').list(context)).toMatchObject([{ costAmount: 3_100_000 }]);
  expect(recordsOf('tyre_record').list(context)).toMatchObject([{ costAmount: 3_100_000 }]);
  expect(recordsOf('parts_usage').list(context)).toMatchObject([{ totalCostAmount: 3_100_000 }]);
  const [trip] = recordsOf('trip').list(context);
  // The corrected total stands when something else of the trip or the repair is edited.
  await api.post(`${FLEET}/trips/update`, { tripId: trip?.tripId, origin: 'Mbeya' });
  expect(recordsOf('trip').list(context)).toMatchObject([{ expenseAmount: 3_100_000 }]);
  await api.post(`${FLEET}/work-orders/update`, { workOrderId, priority: 'high' });
  expect(recordsOf('work_order').list(context)).toMatchObject([{ totalCostAmount: 3_100_000 }]);
  expect(documents.list(context).map(({ totalAmount }) => totalAmount)).toEqual(Array(7).fill(3_100_000));
});

test('a tank that was opened and filled at prices typed ten times too low ends as if typed right, in every order', async () => {
  const costs = ({ context }: SignedIn) => {
    const [tank] = recordsOf('fuel_tank').list(context);
    const logs = recordsOf('fuel_log').list(context);
    return {
      litres: tank?.balanceLitres ?? 0,
      average: Math.round(tank?.avgCostPerLitre ?? 0),
      ...Object.fromEntries(logs.map(({ litres, totalCost = 0 }) => [`${litres} L`, Math.round(totalCost)])),
    };
  };
  await everyOrder(
    async (company) => {
      const { add, move } = clerk(company);
      const { vehicleId } = await add('vehicle', { plateNumber: 'T 100 AAA' });
      const { tankId } = await add('fuel_tank', { name: 'Yard', balanceLitres: 100, avgCostPerLitre: 290 });
      const opening = { tankId, openingLitres: 1000, openingCostPerLitre: 2900 };
      const tank = (path: string, daysAgo: number, fields: object) => {
        const dated = { tankId, txnDate: addDays(today(), -daysAgo), ...fields };
        return company.api.post<RecordOf<'fuel_tank_txn'>>(`${FLEET}/fuel-tanks/${path}`, dated);
      };
      let typo = '';
      return {
        'opening typed right': () => company.api.post(`${FLEET}/fuel-tanks/update`, opening),
        bought: () => tank('purchase', 9, { litres: 1000, amountTzs: 3_000_000 }),
        'typed wrong': async () =>
          void (typo = (await tank('purchase', 5, { litres: 5000, amountTzs: 1_550_000 })).tankTxnId),
        cancelled: () => move('fuel_tank_txn', typo, 'cancelled'),
        'typed right': () => tank('purchase', 5, { litres: 5000, amountTzs: 15_500_000 }),
        'first issue': () => tank('issue', 6, { vehicleId, litres: 400 }),
        'second issue': () => tank('issue', 1, { vehicleId, litres: 1600 }),
      };
    },
    costs,
    25,
  );
});

test('a tank without room for the right purchase names the way on, and takes it once the wrong one is cancelled', async () => {
  const { api, context, add, move } = await fleetCompany();
  const { tankId } = await add('fuel_tank', { name: 'Yard', capacityLitres: 1000 });
  const buy = (litres: number) =>
    api.post<RecordOf<'fuel_tank_txn'>>(`${FLEET}/fuel-tanks/purchase`, { tankId, litres, amountTzs: litres * 3000 });
  const typo = await buy(900);
  await expect(buy(800)).rejects.toMatchObject({
    error: 'tank_overfilled',
    message: expect.stringContaining('cancel a purchase that was typed wrong'),
  });
  await move('fuel_tank_txn', typo.tankTxnId, 'cancelled');
  await buy(800);
  expect(recordsOf('fuel_tank').get(context, tankId).balanceLitres).toBe(800);
});

test('a priced fuel log keeps one expense through a correction', async () => {
  const { api, context, vehicleId, add } = await fleetCompany();
  const { fuelLogId } = await add('fuel_log', { vehicleId, litres: 50, costPerLitre: 3000 });
  const [booked] = documents.list(context);
  await api.put(`/api/accounting/invoices/${booked?.invoiceId}`, { paymentMethod: 'bank_transfer' });
  await api.post(`${FLEET}/fuel-logs/update`, { fuelLogId, litres: 40, totalCost: null });
  expect(documents.list(context)).toMatchObject([
    { invoiceId: booked?.invoiceId, totalAmount: 120_000, paidAmount: 120_000, paymentMethod: 'bank_transfer' },
  ]);
});

test('a correction of a fuel log leaves what Accounting has changed on its expense', async () => {
  const { api, context, vehicleId, add } = await fleetCompany();
  const { fuelLogId } = await add('fuel_log', { vehicleId, litres: 50, totalCost: 118_000, fuelDate: '2026-03-02' });
  const [booked] = documents.list(context);
  const line = {
    description: 'Diesel, receipt 88',
    quantity: 1,
    unitPrice: 100_000,
    taxRate: 0.18,
    accountCode: '6120',
  };
  const fromAccounting = { customerName: 'Puma Mikocheni', status: 'paid', lines: [line] };
  await api.put(`/api/accounting/invoices/${booked?.invoiceId}`, fromAccounting);
  const correct = (fields: object) => api.post(`${FLEET}/fuel-logs/update`, { fuelLogId, ...fields });

  await correct({ odometerReading: 81_200 });
  const kept = {
    invoiceId: booked?.invoiceId,
    referenceNumber: booked?.referenceNumber,
    customerName: 'Puma Mikocheni',
  };
  expect(documents.list(context)).toMatchObject([{ ...kept, totalAmount: 118_000, lines: [line] }]);
  await correct({ totalCost: 236_000, fuelDate: '2026-03-03' });
  expect(documents.list(context)).toMatchObject([
    { ...kept, issueDate: '2026-03-03', paidAmount: 236_000, lines: [{ ...line, unitPrice: 200_000 }] },
  ]);
  await correct({ fuelStation: 'Lake Oil' });
  expect(documents.list(context)).toMatchObject([{ customerName: 'Lake Oil', totalAmount: 236_000 }]);
});

test('the VAT in a price is no profit, and passengers’ fares bear none', async () => {
  const { api, context, add, move } = await fleetCompany();
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const cargo = { customerName: 'Mwananchi Builders', incomeAmount: 1_180_000, otherTripExpenseAmount: 1_100_000 };
  await add('trip', { ...cargo, status: 'completed' });
  const { tripId } = await add('trip', { incomeAmount: 590_000, status: 'completed' });
  const report = await api.get(`${FLEET}/reports/fleet-financial?from=${today()}&to=${today()}`);
  expect(report).toMatchObject({ summary: { grossRevenue: 1_590_000, profit: 490_000 } });

  const fares = { floatType: 'cod_collection', tripId, amount: 590_000, status: 'collected' };
  const { driverFloatId } = await add('driver_float', fares);
  await move('driver_float', driverFloatId, 'reconciled');
  const advance = documents.findBy(context, { documentType: 'customer_advance' });
  await api.post(`/api/accounting/customer-advances/${advance?.invoiceId}/convert`, {});
  const earned = documents.findBy(context, { documentType: 'invoice' });
  expect(earned).toMatchObject({ totalAmount: 590_000, taxAmount: 0 });

  const request = () =>
    api.post(`${FLEET}/accounting/invoice-requests`, {
      mode: 'fleet_management',
      recordType: 'trip',
      recordId: tripId,
      sourceReference: 'TRP',
      customerName: 'Shule ya Amani',
      lines: [{ description: 'Trip', quantity: 1, unitPrice: 590_000 }],
    });
  await expect(request()).rejects.toMatchObject({ status: 409 });
  await api.put(`/api/accounting/invoices/${earned?.invoiceId}`, { status: 'voided' });
  await request();
  const invoices = documents.list(context, { documentType: 'invoice' }).filter(isInForce);
  expect(invoices).toMatchObject([{ customerName: 'Shule ya Amani', outstandingAmount: 0 }]);
});

test("a trip's own costs are one expense once it has been made, paid to whoever drove", async () => {
  const { api, context, add, move } = await fleetCompany();
  const { tripId } = await add('trip', { destination: 'Tanga', driverAllowanceAmount: 50_000 });
  await move('trip', tripId, 'in_progress');
  expect(documents.list(context)).toHaveLength(0);
  await move('trip', tripId, 'completed');
  const [paid] = documents.list(context);
  expect(paid).toMatchObject({ documentType: 'expense', totalAmount: 50_000, customerName: 'Driver' });
  await api.post(`${FLEET}/trips/update`, { tripId, driverName: 'Juma Ally' });
  expect(documents.list(context)).toMatchObject([{ invoiceId: paid?.invoiceId, customerName: 'Juma Ally' }]);
  await move('trip', tripId, 'cancelled');
  expect(documents.list(context)).toHaveLength(0);
});

test('cash that a driver hands in pays the invoice of its trip, and the rest is held for the customer', async () => {
  const { api, context, add, move } = await fleetCompany();
  const { tripId } = await add('trip', { customerName: 'Mwananchi Builders', incomeAmount: 900_000 });
  await api.post(`${FLEET}/accounting/invoice-requests`, {
    mode: 'fleet_management',
    recordType: 'trip',
    recordId: tripId,
    sourceReference: 'TRP',
    customerName: 'Mwananchi Builders',
    lines: [{ description: 'Trip', quantity: 1, unitPrice: 900_000 }],
  });
  const float = { floatType: 'cod_collection', tripId, amount: 1_000_000, status: 'collected' };
  const { driverFloatId } = await add('driver_float', float);
  const owed = () =>
    documents.list(context).map(({ documentType, outstandingAmount }) => [documentType, outstandingAmount]);
  await move('driver_float', driverFloatId, 'reconciled');
  expect(owed()).toEqual([
    ['invoice', 0],
    ['customer_advance', 100_000],
  ]);
  await move('driver_float', driverFloatId, 'cancelled');
  expect(owed()).toEqual([
    ['invoice', 900_000],
    ['customer_advance', 0],
  ]);
});

test('a vehicle expense is booked to the account of its kind, and moves with it', async () => {
  const { api, context, vehicleId, add } = await fleetCompany();
  const expense = { vehicleId, issue: 'Cover', status: 'completed', costAmount: 600_000, maintenanceType: 'insurance' };
  const { maintenanceId } = await add('maintenance', expense);
  const accounts = () => documents.list(context).map(({ lines }) => lines[0]?.accountCode);
  expect(accounts()).toEqual(['6400']);
  await api.post(`${FLEET}/maintenance-records/update`, { maintenanceId, maintenanceType: 'repair' });
  expect(accounts()).toEqual(['6120']);
});

test('a tyre and a part bought outside the store are each booked once, and follow a correction', async () => {
  const { api, context, vehicleId, add } = await fleetCompany();
  const amounts = () => documents.list(context).map(({ totalAmount }) => totalAmount);
  const { tyreId } = await add('tyre_record', { vehicleId, brand: 'Kilimo', costAmount: 450_000 });
  await api.post(`${FLEET}/tyre-records/update`, { tyreId, status: 'scrapped' });
  const { partsUsageId } = await add('parts_usage', {
    vehicleId,
    itemName: 'Belt',
    quantity: 2,
    unitCostAmount: 15_000,
  });
  expect(amounts()).toEqual([450_000, 30_000]);

  const { workOrderId } = await add('work_order', { vehicleId, title: 'Engine' });
  await api.post(`${FLEET}/parts-usage/update`, { partsUsageId, workOrderId });
  expect(amounts()).toEqual([450_000]);
});

test('after an accident the report counts what Accounting does, not the estimate', async () => {
  const { api, context, vehicleId, add, move } = await fleetCompany();
  await add('fleet_incident', { vehicleId, incidentType: 'accident', estimatedCostAmount: 800_000 });
  await add('maintenance', { vehicleId, issue: 'Bumper', status: 'completed', costAmount: 750_000 });
  const { workOrderId } = await add('work_order', { vehicleId, title: 'Clutch', partsCostAmount: 500_000 });
  await move('work_order', workOrderId, 'completed');
  await add('parts_usage', { vehicleId, itemName: 'Oil filter', quantity: 1, totalCostAmount: 20_000 });
  expect(sumBy(documents.list(context), ({ totalAmount }) => totalAmount)).toBe(1_270_000);
  expect(await api.get(`${FLEET}/reports/fleet-financial?from=${today()}&to=${today()}`)).toMatchObject({
    vehicleRows: [{ totalExpenses: 1_270_000 }],
    details: { incidents: [{ estimatedCostAmount: 800_000 }] },
  });
});

test('a blocking defect holds the vehicle until its work order is done, which books the repair', async () => {
  const { api, context, vehicleId, add, move } = await fleetCompany();
  const status = () => recordsOf('vehicle').get(context, vehicleId).status;
  const { defectId } = await add('vehicle_defect', { vehicleId, title: 'Brakes', blocksVehicle: true });
  const { tripId } = await add('trip', { vehicleId });
  expect(status()).toBe('maintenance');
  await expect(move('trip', tripId, 'in_progress')).rejects.toMatchObject(refused('vehicle_blocked'));

  const { workOrderId } = await add('work_order', { vehicleId, defectId, title: 'Brakes', laborCostAmount: 100_000 });
  await add('parts_usage', { vehicleId, workOrderId, itemName: 'Pads', quantity: 2, unitCostAmount: 30_000 });
  await move('work_order', workOrderId, 'completed');
  expect(documents.list(context)).toMatchObject([{ totalAmount: 160_000 }]);
  expect(await api.get(`${FLEET}/reports/fleet-financial?from=${today()}&to=${today()}`)).toMatchObject({
    summary: { totalExpenses: 160_000 },
  });

  await move('trip', tripId, 'in_progress');
  expect(status()).toBe('in_use');
  await move('trip', tripId, 'cancelled');
  expect(status()).toBe('available');
  await expect(move('trip', tripId, 'draft')).rejects.toMatchObject(refused('invalid_status'));
  await expect(api.post(`${FLEET}/vehicles/delete`, { vehicleId })).rejects.toMatchObject(refused('vehicle_in_use'));
});

test('a role holds a member to its mode and its office, and a revoked one grants nothing', async () => {
  const { company, api, add } = await fleetCompany();
  const colleague = company.addMember({ roles: ['member'], moduleAccess: ['tarvolt360'] });
  const [yard, port] = [await add('location', { name: 'Yard' }), await add('location', { name: 'Port' })];
  const elsewhere = await add('trip', {}, `?locationId=${port.locationId}`);
  const { assignmentId } = await add('role_assignment', {
    userId: colleague.member.userId,
    roleKey: 'fleet_dispatcher',
    scope: 'location',
    scopeLocationId: yard.locationId,
  });

  await clerk(colleague).add('trip', { origin: 'Yard' }, `?locationId=${yard.locationId}`);
  expect(await colleague.api.get(`${FLEET}/trips`)).toMatchObject({ trips: [{ origin: 'Yard' }] });
  await expect(clerk(colleague).move('trip', elsewhere.tripId, 'completed')).rejects.toMatchObject({ status: 404 });
  // What a second role may do everywhere, the first may not.
  const second = await add('role_assignment', { userId: colleague.member.userId, roleKey: 'vehicle_sales_officer' });
  await expect(clerk(colleague).move('trip', elsewhere.tripId, 'completed')).rejects.toMatchObject({ status: 404 });
  const atPort = `?locationId=${port.locationId}`;
  await expect(clerk(colleague).add('trip', {}, atPort)).rejects.toMatchObject({ status: 404 });
  const { salesVehicleId } = await add('sales_vehicle', { make: 'Bajaj', cashPrice: 3_000_000 }, atPort);
  await clerk(colleague).move('sales_vehicle', salesVehicleId, 'withdrawn');
  await api.post(`${FLEET}/role-assignments/revoke`, { assignmentId: second.assignmentId, status: 'revoked' });
  await expect(colleague.api.get(`${FLEET}/reports/fleet-financial`)).rejects.toMatchObject(
    refused('permission_denied'),
  );

  await api.post(`${FLEET}/role-assignments/revoke`, { assignmentId, status: 'revoked' });
  await expect(colleague.api.get(`${FLEET}/trips`)).rejects.toMatchObject(refused('permission_denied'));
});

test('a dispatcher reads the fleet and nothing of the buyers, a reader the mode that their role was made for', async () => {
  const { company, api, add } = await fleetCompany();
  const { salesVehicleId } = await add('sales_vehicle', { make: 'Bajaj', cashPrice: 3_000_000 });
  const link = { recordType: 'sales_vehicle', recordId: salesVehicleId };
  await api.post(`${FLEET}/integration-refs`, {
    ...link,
    targetModule: 'crm',
    targetType: 'lead',
    targetId: 'any',
    status: 'linked',
  });
  const role = { key: 'hire_reader', label: 'Reader', permissions: ['records.view'], mode: 'car_rental' };
  await api.post(`${FLEET}/roles`, { customRoles: [role] });
  const seen = async (key: string) => {
    const member = company.addMember({ roles: [key], moduleAccess: ['tarvolt360'] });
    const lists = ['trips', 'fuel-logs', 'rental-bookings', 'sales-agreements'];
    const answers = await Promise.all(lists.map((path) => member.api.send('GET', `${FLEET}/${path}`)));
    const { integrationRefs } = await member.api.get<{ integrationRefs: object[] }>(`${FLEET}/integration-refs`);
    return [...answers.map(({ status }) => status), integrationRefs.length];
  };
  expect(await seen('fleet_dispatcher')).toEqual([200, 200, 403, 403, 0]);
  expect(await seen('hire_reader')).toEqual([200, 403, 200, 403, 0]);
  expect(await seen('vehicle_sales_officer')).toEqual([200, 403, 403, 200, 1]);
  expect(await seen('tarvolt_auditor')).toEqual([200, 200, 200, 200, 1]);
});

test('a form offers nobody who is known only from a mode that the member does not read', async () => {
  const { company, api, vehicleId, add } = await fleetCompany();
  const { salesVehicleId } = await add('sales_vehicle', { make: 'Bajaj', cashPrice: 3_000_000 });
  const buyer = { customerName: 'Juma Hassan', customerPhone: '0765999888' };
  await add('sales_agreement', { salesVehicleId, saleType: 'cash', ...buyer });
  await api.post('/api/accounting/customers', { displayName: 'Jumbo Cement', phone: '0713555666' });
  const hire = { pickupAt: today(), returnAt: addDays(today(), 2), rentalType: 'daily', rateAmount: 50_000 };
  await add('rental_booking', { customerName: 'JUMA KESSY', vehicleId, ...hire });
  await api.post(`${FLEET}/crm/customers`, { fullName: 'Juma Kessy', phone: '0713000111' });
  const offered = async (role: string, typed: string) => {
    const member = company.addMember({ roles: [role], moduleAccess: ['tarvolt360'] });
    const { customers = [] } = await member.api.get<{ customers?: { name: string; phone?: string }[] }>(
      `${FLEET}/crm/customers?q=${encodeURIComponent(typed)}`,
    );
    return customers.map(({ name, phone = '' }) => `${name} ${phone}`.trim());
  };
  expect(await offered('fleet_dispatcher', 'jum')).toEqual(['Jumbo Cement']);
  expect(await offered('fleet_dispatcher', 'Juma Hassan')).toEqual([]);
  expect(await offered('vehicle_sales_officer', 'jum')).toEqual(['Juma Hassan 0765999888', 'Jumbo Cement 0713555666']);
  expect(await offered('rental_agent', 'juma hassan')).toEqual(['Juma Hassan 0765999888']);
  expect(await offered('tarvolt_auditor', 'jum')).toHaveLength(3);
});

test("a member keeps to the company's own role, and gains nothing when it is deleted", async () => {
  const { company, api } = await fleetCompany();
  const reader = company.addMember({ roles: ['employee', 'yard_reader'], moduleAccess: ['tarvolt360'] });
  const answers = async () => [
    (await reader.api.send('GET', `${FLEET}/trips`)).status,
    (await reader.api.send('POST', `${FLEET}/vehicles`, { plateNumber: 'T 400 DDD' })).status,
  ];
  const role = { key: 'yard_reader', label: 'Yard reader', permissions: ['records.view'] };
  await api.post(`${FLEET}/roles`, { customRoles: [role] });
  expect(await answers()).toEqual([200, 403]);
  await api.post(`${FLEET}/roles`, { customRoles: [] });
  expect(await answers()).toEqual([403, 403]);
});

test('stocked parts leave Inventory at their cost there, which the work order does not book again', async () => {
  const { api, context, vehicleId, add, move } = await fleetCompany();
  const pads = { name: 'Brake pads', standardCost: 30_000, quantity: 5 };
  const { itemId: inventoryItemId } = await api.post<{ itemId: string }>('/api/inventory/items', pads);
  const { workOrderId } = await add('work_order', { vehicleId, title: 'Brakes', laborCostAmount: 100_000 });
  const use = (quantity: number) =>
    add('parts_usage', {
      vehicleId,
      workOrderId,
      inventoryItemId,
      itemName: 'Brake pads',
      quantity,
      unitCostAmount: 1,
    });
  expect(await use(2)).toMatchObject({ inventoryIssued: true, totalCostAmount: 60_000 });
  await expect(use(4)).rejects.toMatchObject(refused('insufficient_stock'));
  expect(stockBalances(context)).toMatchObject([{ quantityOnHand: 3, inventoryValue: 90_000 }]);

  await move('work_order', workOrderId, 'completed');
  expect(recordsOf('work_order').get(context, workOrderId).totalCostAmount).toBe(160_000);
  expect(documents.list(context)).toMatchObject([{ documentType: 'expense', totalAmount: 100_000 }]);

  await move('work_order', workOrderId, 'cancelled');
  expect(stockBalances(context)).toMatchObject([{ quantityOnHand: 5, inventoryValue: 150_000 }]);
  const report = await api.get(`${FLEET}/reports/fleet-financial?from=${today()}&to=${today()}`);
  expect(report).toMatchObject({ summary: { totalExpenses: 0 } });
});

test('a repair whose labour and vehicle were typed wrong ends as if typed right, in every order', async () => {
  const costs = ({ context }: SignedIn) => {
    const [order] = recordsOf('work_order').list(context);
    const [part] = recordsOf('parts_usage').list(context);
    return { total: order?.totalCostAmount ?? 0, isSameVehicle: Number(order?.vehicleId === part?.vehicleId) };
  };
  await everyOrder(
    async (company) => {
      const { add, move } = clerk(company);
      const { vehicleId: wrong } = await add('vehicle', { plateNumber: 'T 100 AAA' });
      const { vehicleId } = await add('vehicle', { plateNumber: 'T 200 BBB' });
      const typed = { vehicleId: wrong, title: 'Clutch', laborCostAmount: 10_000, totalCostAmount: 10_000 };
      const { workOrderId } = await add('work_order', typed);
      const order = () => recordsOf('work_order').get(company.context, workOrderId);
      const correct = (fields: object) => company.api.post(`${FLEET}/work-orders/update`, { workOrderId, ...fields });
      return {
        completed: () => move('work_order', workOrderId, 'completed'),
        'belt fitted': () =>
          add('parts_usage', {
            vehicleId: order().vehicleId,
            workOrderId,
            itemName: 'Belt',
            quantity: 1,
            unitCostAmount: 15_000,
          }),
        'vehicle corrected': () => correct({ vehicleId }),
        'labour corrected': () =>
          correct({ laborCostAmount: 100_000, totalCostAmount: 100_000 + (order().partsCostAmount ?? 0) }),
      };
    },
    costs,
    12,
  );
});

test('a route is put in order of nearness, and a stop that nobody can place is refused', async () => {
  const { api, add } = await fleetCompany();
  const planned = async (...names: string[]) => {
    const { tripId } = await add('trip', { stops: names.map((name) => ({ name })) });
    return api.post(`${FLEET}/trips/optimize-route`, { tripId });
  };
  expect(await planned('Dar es Salaam', 'Dodoma', 'Morogoro')).toMatchObject({
    stops: [{ name: 'Dar es Salaam' }, { name: 'Morogoro' }, { name: 'Dodoma' }],
    routeDistanceKm: expect.any(Number),
  });
  await expect(planned('Dar es Salaam')).rejects.toMatchObject(refused('too_few_stops'));
  await expect(planned('Dar es Salaam', 'Kijijini')).rejects.toMatchObject(refused('unknown_stop'));
});

test('a service reminds by day and by mileage, also after a typing error in the mileage, and its work order starts both counts afresh', async () => {
  const { api, company, context, vehicleId, add, move } = await fleetCompany();
  const { fuelLogId } = await add('fuel_log', { vehicleId, litres: 50, odometerReading: 1_000_000 });
  const schedule = { vehicleId, scheduleName: 'Service', intervalDays: 90, intervalKm: 5000 };
  const { scheduleId } = await add('maintenance_schedule', schedule);
  await api.post(`${FLEET}/fuel-logs/update`, { fuelLogId, odometerReading: 100_000 });
  const remindersAfter = (days: number) => {
    company.runDueWork(`${addDays(today(), days)}T09:00+03:00`);
    return reminders.list(context).map(({ body }) => body);
  };
  await add('trip', { vehicleId, startingMileage: 100_000, endingMileage: 104_400 });
  expect(remindersAfter(1)).toEqual([]);
  await add('trip', { vehicleId, startingMileage: 104_400, endingMileage: 104_600 });
  const byMileage = 'Service · T 100 AAA · 105,000 km';
  expect(remindersAfter(2)).toEqual([byMileage]);
  expect(remindersAfter(85)).toEqual([byMileage, `Service · T 100 AAA · ${formatDayFirst(addDays(today(), 90))}`]);

  const { workOrderId } = await add('work_order', { vehicleId, scheduleId, title: 'Service' });
  await move('work_order', workOrderId, 'completed');
  expect(recordsOf('maintenance_schedule').get(context, scheduleId)).toMatchObject({ lastServiceMileage: 104_600 });
});

test("a tracker's key only reports", async () => {
  const { api, vehicleId } = await fleetCompany();
  const { deviceKey } = await api.post<{ deviceKey: string }>(`${FLEET}/telematics/key`);
  const tracker = api.withHeaders({ authorization: `Bearer ${deviceKey}` });
  const fault = { vehicleId, faultCode: 'P0300' };
  const { vehicleDiagnosticId } = await tracker.post<RecordOf<'vehicle_diagnostic'>>(
    `${FLEET}/vehicle-diagnostics`,
    fault,
  );
  const outOfScope = refused('token_scope');
  await expect(tracker.get(`${FLEET}/vehicle-diagnostics`)).rejects.toMatchObject(outOfScope);
  await expect(
    tracker.post(`${FLEET}/vehicle-diagnostics/update`, { vehicleDiagnosticId, severity: 'info' }),
  ).rejects.toMatchObject(outOfScope);
});

test('a plant shares drivers and trips, and sees nothing else', async () => {
  const { company, context } = await fleetCompany();
  const plant = company.addMember({ roles: ['member'], moduleAccess: ['manufacturing'] });
  const known = { fullName: 'Juma Ally', phone: '0754000111', status: 'suspended', engagement: 'third_party' } as const;
  await clerk(plant).add('driver', known);
  const driver = await clerk(plant).add('driver', {
    fullName: 'juma ally',
    defaultPlateNumber: 'T 200 BBB',
    status: 'active',
    engagement: 'employee',
  });
  expect(driver).toMatchObject(known);
  expect(recordsOf('vehicle').get(context, driver.defaultVehicleId ?? '').ownershipType).toBe('third_party');
  await expect(clerk(plant).add('driver', { fullName: 'Juma Ally', phone: '0765999888' })).rejects.toMatchObject(
    refused('driver_name_taken'),
  );
  const hired = { fullName: 'Juma Ally', engagement: 'employee', employeeId: 'employee-1' } as const;
  expect(await clerk(plant).add('driver', hired)).toMatchObject({ ...hired, driverId: driver.driverId });
  const { tripId } = await clerk(plant).add('trip', { status: 'in_progress' });
  await plant.api.post(`${FLEET}/trips/status`, { tripId, status: 'completed' });
  await expect(plant.api.get(`${FLEET}/driver-floats`)).rejects.toMatchObject({ status: 403 });
});

test("keeps a quarry's gate from the fuel tanks and from money, and the auditor from every record", async () => {
  const { company, vehicleId, add } = await fleetCompany();
  const { tankId } = await add('fuel_tank', { name: 'Yard' });
  const answer = async (role: string, path: string, body: object) =>
    (await company.addMember({ roles: [role] }).api.send('POST', `${FLEET}/${path}`, body)).status;

  const delivery = { tankId, litres: 10, amountTzs: 30_000 };
  expect(await answer('gate_officer', 'fuel-tanks/purchase', delivery)).toBe(403);
  expect(await answer('equipment_clerk', 'fuel-tanks/purchase', delivery)).toBe(200);
  expect(await answer('equipment_clerk', 'maintenance-records', { vehicleId, issue: 'Tyres' })).toBe(403);
  expect(await answer('gate_officer', 'vehicles', { plateNumber: 'T 300 CCC' })).toBe(200);
  const trip = { vehicleId, status: 'completed' };
  expect(await answer('gate_officer', 'trips', { ...trip, driverAllowanceAmount: 2_000_000 })).toBe(403);
  expect(await answer('gate_officer', 'trips', trip)).toBe(200);
  const tanks = (role: string) => company.addMember({ roles: [role] }).api.get(`${FLEET}/fuel-tanks`);
  expect(JSON.stringify(await tanks('gate_officer'))).not.toContain('30000');
  expect(JSON.stringify(await tanks('fleet_dispatcher'))).toContain('"valueTzs":30000');
  expect(await answer('tarvolt_auditor', 'crm/customers', { fullName: 'Juma' })).toBe(403);
  expect(await answer('fleet_dispatcher', 'crm/customers', { fullName: 'Juma' })).toBe(200);
});

test('settings merge, and a document reminds once as it nears its end and once as it passes', async () => {
  const { company, api, context, vehicleId, add } = await fleetCompany();
  const save = (settings: object) => api.post(`${FLEET}/mode-settings`, { mode: 'fleet_management', settings });
  await save({ documentReminderDays: 10 });
  expect(await save({ maxDrivingHoursPerDay: 8 })).toEqual({
    settings: { documentReminderDays: 10, maxDrivingHoursPerDay: 8 },
  });
  await add('compliance_document', { vehicleId, expiresAt: addDays(today(), 20) });
  for (const days of [0, 11, 12, 21, 22]) company.runDueWork(`${addDays(today(), days)}T09:00+03:00`);
  expect(reminders.list(context).map(({ title }) => title)).toEqual(['Document expiring', 'Document expired']);
});

test('every status that may be chosen has Swahili words for refusals and the activity', () => {
  const untold = Object.values(STATUS_FLOW)
    .flat()
    .filter((status) => statusInSwahili(status) === status.replaceAll('_', ' '));
  expect(untold).toEqual([]);
});
