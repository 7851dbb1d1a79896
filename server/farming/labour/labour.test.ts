/*
 * Exercises farm labour through its API, then checks the stored rows and ledger balances behind
 * it. farm() gives each test a company of its own with one job at 50,000 an acre, plus helpers to
 * hire, advance, settle and read balances. The tests follow money from logged work through
 * settlement to the books, including cancellation, a second branch and group shares. The last ones
 * cover approval rights, expense bills, land-zone imports and the map relay.
 */
import { expect, test } from 'vitest';
import { today } from '#contract/calendar-day.ts';
import type { FarmWorker, PieceRateJob, WorkerGroup, WorkLogEntry } from '#contract/farming/labour/labour-records.ts';
import type { ExpenseGroup, WeeklySettlement } from '#contract/farming/labour/pay.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { landZones } from '../map/map-area.ts';
import { advances, expenseGroups, pieceRateJobs, weeklySettlements, workLog } from './labour-collections.ts';

const AT = '/api/contract-farming';
/**
 * A period of a single day, which is also the day the helpers date work and advances, so
 * everything logged falls inside it.
 */
const TODAY = { periodStartDate: today(), periodEndDate: today() };

async function farm() {
  const company = await testCompany();
  const post = <Reply>(path: string, body: object = {}) => company.api.post<Reply>(`${AT}/${path}`, body);
  const hire = async (fullName: string) =>
    (await post<{ worker: FarmWorker }>('workers', { fullName })).worker.workerId;
  const { job } = await post<{ job: PieceRateJob }>('piece-rate-jobs', {
    jobName: 'Slash',
    unit: 'acre',
    rateTzs: 50_000,
  });
  return {
    ...company,
    company,
    post,
    hire,
    job,
    work: { pieceRateJobId: job.jobId, workDate: today() },
    advance: (to: object, amountTzs: number) =>
      post('advances', { ...to, amountTzs, advanceDate: today(), purpose: 'food' }),
    // Returns only the settlements this run created, so an empty list means there was nothing left
    // to settle.
    run: async (type: string) =>
      (await post<{ created: WeeklySettlement[] }>('weekly-settlements', { type, ...TODAY })).created,
    balance: (code: string) => accountBalance(company.context, code),
  };
}

test('piece work is settled at its locked rate, less the advance, and booked once', async () => {
  const { api, context, post, hire, job, work, advance, run, balance } = await farm();
  const workerId = await hire('Juma');
  // Together with the next entry this makes 2 acres, or 100,000 at 50,000 an acre.
  const { log } = await post<{ log: WorkLogEntry }>('work-log', { ...work, workerId, unitQty: 1.5 });
  await post('work-log', { ...work, workerId, unitQty: 0.5 });
  await advance({ workerId }, 30_000);
  // The rate rises after the work was logged. Reading it at settlement time would give 120,000
  // instead of the expected 100,000.
  await api.patch(`${AT}/piece-rate-jobs/${job.jobId}`, { rateTzs: 60_000 });

  // A preview must claim nothing, or the real run that follows would find no work to settle.
  await post('weekly-settlements/preview', { type: 'worker', ...TODAY });
  const [settlement] = await run('worker');
  expect(settlement).toMatchObject({ grossEarningsTzs: 100_000, netPayableTzs: 70_000 });
  const path = `weekly-settlements/${settlement?.settlementId}`;
  await post(`${path}/approve`);
  await post(`${path}/pay`, { payDate: '2025-12-31' });
  // Paying again is refused, as is editing an entry that has been settled; either would part the
  // records from the books.
  await expect(post(`${path}/pay`)).rejects.toMatchObject({ status: 409 });
  await expect(api.patch(`${AT}/work-log/${log.logId}`, { workDate: today(), unitQty: 9 })).rejects.toMatchObject({
    status: 409,
  });

  expect(await run('worker')).toEqual([]);
  expect(documents.list(context)).toMatchObject([{ totalAmount: 100_000, status: 'paid' }]);
  // Wages cost the full 100,000. Cash is down by the same amount, 30,000 when the advance was
  // given and 70,000 as net pay, while advances and salaries payable both return to zero.
  expect(['6000', '1000', '1440', '2030'].map(balance)).toEqual([100_000, -100_000, 0, 0]);
  // The cost is already there at the chosen pay date, so the expense was booked on that day and
  // not today.
  expect(accountBalance(context, '6000', { to: '2025-12-31' })).toBe(100_000);

  await post('units/rename', { fromUnit: 'acre', toUnit: 'big acre' });
  const line = weeklySettlements.list(context)[0]?.breakdownJson?.lines?.[0];
  // Four rows carry the unit: the settlement's stored line, two log entries and the job. The
  // rename has to reach the settled breakdown too.
  expect([line, ...workLog.list(context), ...pieceRateJobs.list(context)].map((row) => row?.unit)).toEqual(
    Array(4).fill('big acre'),
  );
});

test('a wrong settlement is cancelled, corrected and paid, and a mistyped advance taken back', async () => {
  const { api, context, post, hire, work, advance, run, balance } = await farm();
  const workerId = await hire('Juma');
  // The mistake is 40 acres for 4, a gross of 2,000,000 where 200,000 was earned.
  const { log } = await post<{ log: WorkLogEntry }>('work-log', { ...work, workerId, unitQty: 40 });
  await advance({ workerId }, 30_000);
  const [wrong] = await run('worker');
  const [recovered] = advances.list(context);
  // The advance is already claimed by the settlement, so it cannot be cancelled until that
  // settlement is.
  await expect(post(`advances/${recovered?.advanceId}/cancel`)).rejects.toMatchObject({ status: 409 });
  for (const step of ['approve', 'pay', 'cancel']) await post(`weekly-settlements/${wrong?.settlementId}/${step}`);
  expect(documents.list(context)).toMatchObject([{ status: 'voided' }]);
  // Cancelling restores the state before settlement: only the advance remains, 30,000 out of cash
  // and still owed by the worker.
  expect(['6000', '1000', '1440', '2030'].map(balance)).toEqual([0, -30_000, 30_000, 0]);

  // The cancelled settlement has released the entry, so the edit that a settled entry refuses now
  // succeeds.
  await api.patch(`${AT}/work-log/${log.logId}`, { workDate: today(), unitQty: 4 });
  await post(`advances/${recovered?.advanceId}/cancel`);
  expect(['1000', '1440'].map(balance)).toEqual([0, 0]);
  // With the advance cancelled nothing is deducted, so net equals gross: 4 × 50,000.
  expect(await run('worker')).toMatchObject([{ grossEarningsTzs: 200_000, netPayableTzs: 200_000 }]);
});

test('an advance that one branch gave leaves its books when another one pays the wages', async () => {
  const { api, context, branchId, hire, work, advance, run } = await farm();
  const workerId = await hire('Juma');
  await advance({ workerId }, 30_000);
  await api.post(`${AT}/work-log`, { ...work, workerId, unitQty: 2 });
  const [settlement] = await run('worker');
  // The advance was given in the home branch before this one existed; only approval and payment
  // happen here.
  const mwanza = addBranch(context, { name: 'Mwanza' }).branchId;
  for (const step of ['approve', 'pay'])
    await api.inBranch(mwanza).post(`${AT}/weekly-settlements/${settlement?.settlementId}/${step}`, {});
  const advanced = (place: string) => accountBalance(context, '1440', { branchIds: [place] });
  // Each branch is checked separately. Without the move between branches the home branch would
  // keep 30,000 and Mwanza would stand at minus 30,000, which a company-wide total would hide.
  expect([branchId, mwanza].map(advanced)).toEqual([0, 0]);
});

test("a group's pay is split in whole shillings, and its advance is recovered no further than the gross", async () => {
  const { context, post, hire, work, advance, run } = await farm();
  const { groupId } = (await post<{ group: WorkerGroup }>('worker-groups', { groupName: 'Juhudi' })).group;
  const members = [await hire('A'), await hire('B'), await hire('C')].map((workerId) => ({
    workerId,
    role: 'member',
    shareWeight: 1,
  }));
  await post(`worker-groups/${groupId}/members`, { members });
  await post('work-log', { ...work, groupId, unitQty: 2 });
  // More than the group earns: 2 acres bring in 100,000.
  await advance({ groupId }, 150_000);

  const [settlement] = await run('group');
  // A third of 100,000 is not a whole number, so the odd shilling goes to the first member and the
  // shares still add up to the gross.
  expect(settlement?.breakdownJson?.splits?.map(({ amountTzs }) => amountTzs)).toEqual([33_334, 33_333, 33_333]);
  expect(settlement?.netPayableTzs).toBe(0);
  // Recovery stops at the gross, leaving 50,000 of the advance for a later settlement.
  expect(advances.list(context)).toMatchObject([{ recoveredAmountTzs: 100_000, status: 'partially_recovered' }]);
});

test("a field officer's entry waits for approval, which is not theirs to give", async () => {
  const { company, hire, work, run } = await farm();
  // The entry is made through this member's own api, while run still acts for the company's first
  // user.
  const { api } = company.addMember({ roles: ['staff'], moduleAccess: ['contract_farming'] });
  const { log } = await api.post<{ log: WorkLogEntry }>(`${AT}/work-log`, {
    ...work,
    workerId: await hire('Juma'),
    unitQty: 1,
  });
  expect(log.status).toBe('logged');
  await expect(api.post(`${AT}/work-log/${log.logId}/approve`, {})).rejects.toMatchObject({ status: 403 });
  // Work that is only logged is not settled, so the run creates nothing.
  expect(await run('worker')).toEqual([]);
});

test('an expense group posts one bill, and is paid when the bill is', async () => {
  const { api, context, post } = await farm();
  // 10 × 65,000 + 2 × 12,500 = 675,000, the total expected on the bill.
  const items = [
    { itemName: 'DAP', quantity: 10, unitPriceTzs: 65_000, sortOrder: 0 },
    { itemName: 'Panga', quantity: 2, unitPriceTzs: 12_500, sortOrder: 1 },
  ];
  const { group } = await post<{ group: ExpenseGroup }>('expense-groups', {
    subject: 'Inputs',
    expenseDate: today(),
    category: 'farm_inputs',
    items,
  });
  await post(`expense-groups/${group.expenseGroupId}/post`);
  // A second posting is refused, so the list below holds a single bill.
  await expect(post(`expense-groups/${group.expenseGroupId}/post`)).rejects.toMatchObject({ status: 409 });
  const bills = documents.list(context);
  expect(bills).toMatchObject([{ documentType: 'bill', totalAmount: 675_000 }]);

  // The bill is paid in accounting, not in farming. The group becomes paid because the bill's
  // change is carried back to it.
  await api.post(`/api/accounting/invoices/${bills[0]?.invoiceId}/pay`, {
    paidAmount: 675_000,
    paymentMethod: 'cash',
  });
  expect(expenseGroups.list(context)).toMatchObject([{ status: 'paid' }]);
});

test('an import stores all its zones or none, and the relay keeps to its host', async () => {
  const { api, context, post } = await farm();
  // Latitude must lie between -90 and 90, so -6 is valid and -96 is not. The valid zone comes
  // first, to show that it is not stored before the bad one is met.
  const beacon = (lat: number) => ({ kind: 'point', name: 'B1', useType: 'other', geometry: [[{ lat, lng: 37 }]] });
  await expect(post('land-zones', { farmId: 'f', zones: [beacon(-6), beacon(-96)] })).rejects.toMatchObject({
    status: 400,
  });
  expect(landZones.count(context)).toBe(0);
  // The host merely begins with the tile service's name and ends in another domain, so comparing
  // only the start of the address would let it through.
  await expect(api.get(`${AT}/map-3d?u=https://tile.googleapis.com.example.com/root.json`)).rejects.toMatchObject({
    status: 400,
  });
});
