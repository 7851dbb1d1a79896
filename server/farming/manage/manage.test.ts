import { expect, test } from 'vitest';
import type { FarmWorker } from '#contract/farming/labour/labour-records.ts';
import { farmBlobFrom } from '#contract/farming/manage/farm-blob.ts';
import { activityDocument, kibaruaPayDocument, saleDocument } from '#contract/farming/manage/farm-documents.ts';
import { defaultSecurity } from '#contract/farming/roles.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { hire } from '#server/hr-payroll/testing/staff.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { everyOrder } from '#server/platform/testing/same-facts.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { movements } from '#server/stock/stock-records.ts';
import { farmBlobOf } from './farm-copy.ts';

const BLOB = '/api/contract-farming/fm-blob';
const INVOICES = '/api/accounting/invoices';

const officerOf = (company: SignedIn) => company.addMember({ roles: ['staff'], moduleAccess: ['contract_farming'] });

test("every member's push changes the farms, and only an owner's the policy", async () => {
  const owner = await testCompany();
  const officer = officerOf(owner);
  const security = { ...defaultSecurity(), requirePaidActivityDualApproval: false };
  const data = farmBlobFrom({ farms: [{ id: 'farm-1', name: 'Kuu' }], security });

  // Without the time of the copy, the page reads what is kept of its own.
  expect(await officer.api.put(BLOB, { data })).toEqual({});
  expect(await owner.api.get(BLOB)).toMatchObject({ data: { farms: data.farms, security: defaultSecurity() } });
  const { updatedAt } = await owner.api.put<{ updatedAt: string }>(BLOB, { data });
  expect(await owner.api.get(BLOB)).toMatchObject({ updatedAt });
  await expect(officer.api.put(BLOB, { data: { farms: 'none' } })).rejects.toMatchObject({ status: 400 });
  expect(farmBlobOf(owner.context)).toMatchObject({ farms: data.farms, security });
  expect(await (await testCompany()).api.get(BLOB)).toEqual({ data: null, updatedAt: null });
});

test('an executive changes nothing, and a worker logs work alone', async () => {
  const owner = await testCompany();
  const member = (role: string) => owner.addMember({ roles: [role], moduleAccess: ['contract_farming'] }).api;
  const { job } = await owner.api.post<{ job: { jobId: string } }>('/api/contract-farming/piece-rate-jobs', {
    jobName: 'Weeding',
    unit: 'acre',
    rateTzs: 20_000,
  });
  const { worker } = await owner.api.post<{ worker: FarmWorker }>('/api/contract-farming/workers', {
    fullName: 'Juma',
  });
  const farmer = { actionType: 'new-farmer', details: { 'Farmer name': 'Zainabu' } };
  const entry = { workerId: worker.workerId, pieceRateJobId: job.jobId, unitQty: 2, workDate: '2026-05-04' };
  const used = { actionType: 'farm-input-deduct', details: { item: 'Urea', qty: 1 } };
  const statuses = async (api: typeof owner.api) => {
    const requests: [string, object][] = [
      [INVOICES, saleDocument({ id: 'rev-1', qtySold: 3, unit: 'bag', totalAmount: 100_000 })],
      ['/api/contract-farming/actions', farmer],
      ['/api/inventory/actions', used],
      ['/api/contract-farming/work-log', entry],
    ];
    const replies = await Promise.all(requests.map(([path, body]) => api.send('POST', path, body)));
    return replies.map(({ status }) => status);
  };
  expect(await statuses(member('executive'))).toEqual([403, 403, 403, 403]);
  expect(await statuses(member('kibarua'))).toEqual([403, 403, 403, 200]);
});

test('a farming member posts each farm document once, and no other document', async () => {
  const owner = await testCompany();
  const { api } = officerOf(owner);
  const sale = saleDocument({ id: 'rev-1', qtySold: 3, unit: 'bag', totalAmount: 100_000 });
  const topDress = { id: 'act-1', action: 'Top-dress', inputCost: 150_000, labourCost: 60_000, paid: true };
  const work = activityDocument(topDress, {});
  const asWages = { ...work, notes: '[FM-VPAY-act-1] Vibarua wage payout' };
  await owner.api.put(BLOB, { data: { activities: [topDress] } });
  for (const document of [sale, work, work, asWages]) await api.post(INVOICES, document);
  await owner.api.post(INVOICES, asWages);

  for (const other of [
    { ...sale, notes: 'Sold' },
    { ...sale, documentType: 'credit_note' },
    { ...work, accountCode: '3000' },
    { ...sale, lines: [{ ...sale.lines[0], productId: 'item-1' }] },
    { ...work, paymentMethod: 'account:3000' },
  ]) {
    await expect(api.post(INVOICES, other)).rejects.toMatchObject({ status: 403 });
  }
  expect(documents.list(owner.context)).toMatchObject([
    { documentType: 'invoice', totalAmount: 100_000 },
    { documentType: 'expense', totalAmount: 210_000, paidAmount: 210_000, notes: '[FM-ACT-act-1] Top-dress' },
  ]);
});

test('a member who may only ask for payments makes none, by whatever is sent', async () => {
  const owner = await testCompany();
  const { api } = officerOf(owner);
  const paid = { id: 'act-1', action: 'Weeding', totalCost: 60_000, paid: true };
  const open = { id: 'act-2', action: 'Ridging', totalCost: 40_000 };
  const fuel = { id: 'exp-1', description: 'Diesel', amount: 90_000 };
  await owner.api.put(BLOB, { data: { activities: [paid, open], expenses: [fuel] } });
  const forged = [
    { ...paid, totalCost: 1 },
    { ...open, paid: true },
    { id: 'act-3', totalCost: 4_000_000, paid: true },
  ];
  await api.put(BLOB, { data: { activities: forged, expenses: [{ ...fuel, amount: 95_000, paymentStatus: 'paid' }] } });
  const { activities, expenses } = farmBlobOf(owner.context);
  expect(activities.map((own) => [own.paid ?? false, own.totalCost])).toEqual([
    [true, 60_000],
    [false, 40_000],
    [false, 4_000_000],
  ]);
  expect(expenses).toMatchObject([{ amount: 95_000, paid: false }]);

  const wages = { id: 'act-9', workerId: 'vib-1', workerName: 'Juma', amount: 4_000_000, date: '2026-05-04', note: '' };
  for (const document of [kibaruaPayDocument(wages, 'Cash'), activityDocument({ ...paid, totalCost: 70_000 }, {})]) {
    expect(await api.send('POST', INVOICES, document)).toMatchObject({ status: 403 });
  }
  await api.post(INVOICES, activityDocument(paid, {}));
  expect(documents.list(owner.context)).toMatchObject([{ totalAmount: 60_000 }]);
});

test('a used input leaves the stock by any name and unit that tell how much, and once for its activity', async () => {
  const owner = await testCompany();
  const { api, context } = owner;
  const stocked = { standardCost: 1200, quantity: 500 };
  await api.post('/api/inventory/items', { name: 'Roundup', unitOfMeasure: 'ltr', ...stocked });
  await api.post('/api/inventory/items', { name: 'Samadi', unitOfMeasure: 'kg', ...stocked });
  const use = (by: typeof api, details: object) =>
    by.post('/api/inventory/actions', { actionType: 'farm-input-deduct', details });
  const spray = { item: 'roundup', qty: 4, unit: 'litre', activityId: 'act-1' };
  // A field officer's device sends again what has been paid, and takes nothing else out of the stock.
  const officer = officerOf(owner).api;
  await expect(use(officer, spray)).rejects.toMatchObject({ status: 403 });
  await api.put(BLOB, {
    data: { activities: [{ id: 'act-1', input: 'roundup', qty: 4, unitQty: 'litre', paid: true }] },
  });
  await use(api, spray);
  await use(officer, spray);
  for (const other of [{ qty: 40 }, { unit: 'drum' }])
    await expect(use(officer, { ...spray, ...other })).rejects.toMatchObject({ status: 403 });
  // Nor what was written into paid work since.
  const weeding = { id: 'act-2', action: 'Weeding', paid: true };
  await api.put(BLOB, { data: { ...farmBlobOf(context), activities: [weeding] } });
  await officer.put(BLOB, {
    data: { ...farmBlobOf(context), activities: [{ ...weeding, input: 'Samadi', qty: 400 }] },
  });
  const forged = { item: 'Samadi', qty: 400, unit: 'kg', activityId: 'act-2' };
  await expect(use(officer, forged)).rejects.toMatchObject({ status: 403 });
  await use(api, { item: 'Roundup', qty: 500, unit: 'ml' });
  await use(api, { item: 'Manure', qty: 25, unit: 'kilo' });
  await use(api, { item: 'Manure', qty: 2, unit: 'bag' });
  await use(api, { item: 'Lime', qty: 2, unit: 'kg' });
  expect(movements.list(context, { direction: 'out' }).map(({ itemName, quantity }) => [itemName, quantity])).toEqual([
    ['Roundup', 4],
    ['Roundup', 0.5],
    ['Samadi', 25],
  ]);
});

test.each(['before', 'after'])(
  'an input from the stock is costed once, on the day of its use, though the farm sends its records %s that',
  async (order) => {
    const { api, context } = await testCompany();
    await api.post('/api/inventory/items', { name: 'Urea', unitOfMeasure: 'kg', standardCost: 1200, quantity: 500 });
    const date = '2025-12-30';
    const at = { plotId: 'plot-1', input: 'Urea', unitQty: 'kg', activityDate: date };
    const topDress = { ...at, id: 'act-1', qty: 125, inputCost: 150_000, labourCost: 60_000, paidBy: 'Tigo Pesa' };
    const push = () => api.put(BLOB, { data: { activities: [topDress, { ...at, id: 'act-2', qty: 10 }] } });
    if (order === 'before') await push();
    const thatYear = (account: string) => accountBalance(context, account, { to: '2025-12-31' });

    await api.post(INVOICES, activityDocument(topDress, {}));
    for (const qty of [125, 10]) {
      const details = { item: 'Urea', qty, unit: 'kg', plotId: 'plot-1', date };
      await api.post('/api/inventory/actions', { actionType: 'farm-input-deduct', details });
    }
    // Another push counts nothing again.
    for (const _push of [1, 2]) await push();
    expect([ACCOUNT.cash, ACCOUNT.mobileMoney].map(thatYear)).toEqual([0, -60_000]);
    // The second activity has no cost of its own, so its 10 kg are one.
    expect(thatYear(ACCOUNT.stockAdjustments)).toBe(12_000);
  },
);

test('an input from the stock is costed once, also when its cost price is typed after the work was paid', () =>
  everyOrder(async ({ api }) => {
    const { itemId } = await api.post<Item>('/api/inventory/items', {
      name: 'Urea',
      unitOfMeasure: 'kg',
      quantity: 500,
    });
    const work = { id: 'act-1', input: 'Urea', qty: 125, unitQty: 'kg', inputCost: 150_000, labourCost: 60_000 };
    return {
      'its cost price, at first too high and then too low': async () => {
        for (const standardCost of [13_000, 130, 1300])
          await api.put(`/api/inventory/items/${itemId}`, { standardCost, openingRate: standardCost });
      },
      'paid work': async () => {
        await api.put(BLOB, { data: { activities: [{ ...work, paid: true, paidBy: 'Tigo Pesa' }] } });
        const details = { item: 'Urea', qty: 125, unit: 'kg', activityId: 'act-1' };
        await api.post('/api/inventory/actions', { actionType: 'farm-input-deduct', details });
        await api.post(INVOICES, activityDocument({ ...work, paidBy: 'Tigo Pesa' }, {}));
      },
    };
  }));

test('a field officer sees who works here, but neither their pay nor a way to delete them', async () => {
  const owner = await testCompany();
  const { api } = officerOf(owner);
  const { employeeId, fullName } = await hire(owner, { jobTitle: 'Agronomist', phone: '0712000111' });
  expect(await api.get('/api/hr/employees')).toEqual({
    employees: [{ employeeId, fullName, role: 'Agronomist', phone: '0712000111' }],
  });

  const { worker } = await api.post<{ worker: FarmWorker }>('/api/contract-farming/workers', { fullName: 'Juma' });
  const remove = (member: typeof api) =>
    member.send('DELETE', `/api/contract-farming/workers/${worker.workerId}`, { reason: 'Left' });
  expect(await (await remove(api)).json()).toMatchObject({ error: 'role_required' });
  await remove(owner.api);
  expect(await api.get('/api/contract-farming/workers')).toEqual({ workers: [] });
});
