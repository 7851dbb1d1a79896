/*
 * Tests contract farming from end to end: actions are posted as a page would post them, and then
 * the records, the stock and the ledger balances are compared with worked figures. Most tests
 * start from scheme(), which sets up one farmer with a priced contract and seed on credit and
 * returns helpers that share its company. Tests on the order of entry build their own steps and
 * give them to everyOrder, along with a function that reads the facts to compare. Record numbers
 * such as INT-0001 are written out in many places, so the order of the actions within a test
 * matters.
 */
import { expect, test } from 'vitest';
import { addDays, today } from '#contract/calendar-day.ts';
import type { ActionType, Details, Settlement } from '#contract/farming/scheme.ts';
import { workspaceTextInSwahili } from '#contract/farming/workspace-words.ts';
import { type Panel, type TraceResult, type Workspace, WORKSPACE_VIEWS } from '#contract/farming/workspace.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { everyOrder } from '#server/platform/testing/same-facts.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { contracts, farmers, settlements as settled, visits } from './scheme-records.ts';

const Farmer = 'Zainabu Lusinde';

/** A contract for 3,400 kg at 600, and 20 recoverable bags that cost 5,000 each. */
async function scheme() {
  const company = await testCompany();
  const { api, context } = company;
  // `by` lets the same action be sent as another member or from another branch. Left out, it is
  // the company's first api.
  const act = (actionType: ActionType, details: Details, by = api) =>
    by.post('/api/contract-farming/actions', { actionType, details });
  const item = async (body: object) =>
    (await api.post<Item>('/api/inventory/items', { itemType: 'goods', ...body })).itemId;
  const bags = await item({ name: 'Seed', standardCost: 5000, quantity: 50 });
  const maize = await item({ name: 'Maize' });
  const issue = (Quantity: string, recovery: string, Date = '') =>
    act('inputs', {
      Farmer,
      'Input type': 'Seed',
      'Inventory item ID': bags,
      Quantity,
      'Recovery type': recovery,
      Date,
    });
  await act('new-farmer', { 'Farmer name': Farmer, 'Payment method': 'Mobile money' });
  await act('contract', { Farmer, Crop: 'Maize', 'Expected output': '3400', 'Price per unit': '600' });
  await issue('20', 'Recoverable');

  const settlements = async () =>
    (await api.get<{ settlements: Settlement[] }>('/api/contract-farming/settlements')).settlements;
  // Counts just the harvests that deliver brings in. A test that posts an intake itself has to do
  // so after its last call of deliver, or the number below would point at the wrong intake.
  let deliveries = 0;
  async function deliver(gross: number, accepted: number) {
    await act('intake', { Farmer, Crop: 'Maize', 'Inventory item ID': maize, 'Gross weight': `${gross}` });
    // The reference is typed in lower case on purpose, though the ids are in capitals: it has to
    // be found all the same. The three fixed zeros hold for up to nine deliveries.
    await act('intake-grade', { 'Intake reference': `int-000${++deliveries}`, 'Accepted weight': `${accepted}` });
    // The route lists the newest settlement first, so this is the one that the grading has just
    // made.
    return (await settlements())[0];
  }
  // The order is stock, what farmers owe for inputs, what is owed to farmers, and mobile money.
  // Credit balances are negative. Right after scheme() this reads 150,000, 100,000, 0 and 0: 30
  // bags left at 5,000, and 20 bags given on credit.
  const books = () =>
    [ACCOUNT.inventory, ACCOUNT.supplierAdvances, ACCOUNT.goodsReceivedNotInvoiced, ACCOUNT.mobileMoney].map((code) =>
      accountBalance(context, code),
    );
  // Always speaks of SET-0001, the first settlement in the company. Tests that decide on a later
  // one call act themselves.
  const decide = (Decision: string, more: Details = {}, by = api) =>
    act('settlement', { Settlement: 'SET-0001', Decision, ...more }, by);
  return { ...company, bags, act, issue, deliver, decide, settlements, books };
}

test('a harvest is settled less its inputs and paid once, and stock, books and the trace agree', async () => {
  const { api, deliver, decide, books } = await scheme();
  // 2,200 kg accepted at 600 is 1,320,000, less 100,000 for the 20 bags of seed. The 60 kg that
  // were not accepted are not paid for.
  expect(await deliver(2260, 2200)).toMatchObject({ status: 'pending_review', netPayable: 1_220_000 });
  await expect(decide('Pay')).rejects.toMatchObject({ error: 'invalid_status' });
  await decide('approve');
  // The amount typed differs from the 1,220,000 that was approved, so nothing is paid. Neither
  // this refusal nor the next one may change the status, or the plain payment after them would
  // fail.
  await expect(decide('Pay', { 'Net payable': '1300000' })).rejects.toMatchObject({ status: 400 });
  await expect(decide('Pay', { 'Payment readiness': 'Hold' })).rejects.toMatchObject({ error: 'payment_on_hold' });
  await decide('Pay');
  await expect(decide('Pay')).rejects.toMatchObject({ error: 'invalid_status' });

  // The harvest adds 1,320,000 to the 30 bags left. The farmer's debt and the amount owed to the
  // farmer are both cleared, and mobile money is down by the net amount alone.
  expect(books()).toEqual([30 * 5000 + 2200 * 600, 0, 0, -1_220_000]);
  const { items } = await api.get<{ items: Item[] }>('/api/inventory/items');
  expect(Object.fromEntries(items.map((item) => [item.name, item.quantityOnHand]))).toEqual({ Seed: 30, Maize: 2200 });
  const { chain } = await api.get<TraceResult>(
    `/api/contract-farming/traceability?entityType=farmer&entityId=${Farmer}`,
  );
  expect(chain.at(-1)).toEqual({ label: 'Payment', value: expect.stringContaining('TSh 1,220,000 paid') });
});

// Weights are typed in kg. For an item counted in tonnes 2,200 kg become 2.2, but “gunia” gives no
// weight to convert by, so no quantity enters the stock.
test.each([
  ['tonnes', 2.2],
  ['gunia', 0],
])('a harvest of 2,200 kg, whose item is counted in %s, brings %d of it into stock', async (unitOfMeasure, held) => {
  const { api, act, context } = await scheme();
  const paddy = { name: 'Paddy', itemType: 'goods', unitOfMeasure };
  const { itemId } = await api.post<Item>('/api/inventory/items', paddy);
  await act('intake', { Farmer, Crop: 'Maize', 'Inventory item ID': itemId, 'Gross weight': '2200' });
  // No accepted weight is typed, so the whole gross weight counts as accepted.
  await act('intake-grade', { 'Intake reference': 'INT-0001' });
  const { items } = await api.get<{ items: Item[] }>('/api/inventory/items');
  expect(items.find((item) => item.itemId === itemId)?.quantityOnHand).toBe(held);
  // The farmer is owed the same in both cases, 1,320,000 less 100,000. How the item is counted
  // must not touch what is paid.
  expect(accountBalance(context, ACCOUNT.goodsReceivedNotInvoiced)).toBe(-1_220_000);
  // A harvest that could not enter the stock is booked as a cost at its full worth, so that the
  // books still balance.
  expect(accountBalance(context, ACCOUNT.costOfSales)).toBe(held ? 0 : 1_320_000);
});

// With the price settled first, the figures are 420,000 gross, for 700 kg at 600, and 90,000
// recovered, for the 18 bags that were kept at 5,000. The other orders have to end at the same two
// figures.
test('contract, seed on credit and harvest give one settlement, in whatever order their papers come', () =>
  everyOrder(
    async (company) => {
      const act = (actionType: ActionType, details: Details) =>
        company.api.post('/api/contract-farming/actions', { actionType, details: { Farmer, ...details } });
      const { itemId } = await company.api.post<Item>('/api/inventory/items', {
        itemType: 'goods',
        name: 'Mbegu',
        quantity: 50,
      });
      await act('new-farmer', { 'Farmer name': Farmer });
      const seed = { 'Input type': 'Mbegu', 'Inventory item ID': itemId };
      return {
        'its cost price, at first ten times too high': async () => {
          // The item is created without a cost price, so seed issued before this step has no cost
          // yet. It must still come off the harvest at the corrected 5,000 a bag, not at 50,000 or
          // at nothing.
          const path = `/api/inventory/items/${itemId}`;
          await company.api.put(path, { standardCost: 50_000 });
          await company.api.put(path, { standardCost: 5000, openingRate: 5000 });
        },
        contract: () => act('contract', { Crop: 'Maize', 'Price per unit': '600' }),
        'seed on credit': () => act('inputs', { ...seed, Quantity: '20', 'Recovery type': 'Mkopo' }),
        'two bags returned': () => act('inputs', { ...seed, 'Issue number': 'INP-0001', Quantity: '-2' }),
        // The crop is typed in Swahili and with a colour, while the contract says Maize. The two
        // have to be matched for the harvest to get its price.
        harvest: () => act('intake', { Crop: 'Mahindi meupe', 'Gross weight': '800' }),
        grading: () => act('intake-grade', { 'Intake reference': 'INT-0001', 'Accepted weight': '700' }),
      };
    },
    ({ context }) => {
      // An order that makes no settlement shows up as 0 and 0, which differs from the right
      // result, where reading a missing row would throw.
      const [settlement] = settled.list(context);
      return { gross: settlement?.grossAmount ?? 0, recovered: settlement?.recoveredAmount ?? 0 };
    },
    50,
  ));

// The debt is 20 bags at 5,000, so 100,000. The 100 kg of November are worth 60,000 and go to it
// whole, leaving a net of 0. The 300 kg of December are worth 180,000 and bear the remaining
// 40,000, leaving 140,000.
test('the seed comes off the older of two harvests, whichever was entered first', () =>
  everyOrder(
    async ({ api }) => {
      const act = async (actionType: ActionType, details: Details) => {
        const body = { actionType, details: { Farmer, ...details } };
        return (await api.post<{ record: { id: string } }>('/api/contract-farming/actions', body)).record.id;
      };
      const seed = { itemType: 'goods', name: 'Mbegu', standardCost: 5000, quantity: 50 };
      const { itemId } = await api.post<Item>('/api/inventory/items', seed);
      const onCredit = { 'Recovery type': 'Mkopo', Date: '2025-10-01' };
      await act('contract', { Crop: 'Maize', 'Price per unit': '600' });
      // The grading uses the id that the intake returned, because which harvest becomes INT-0001
      // depends on the order in which the steps run. For the same reason the facts below are keyed
      // by gross amount and not by number.
      const deliver = async (weight: string, day: string) => {
        const id = await act('intake', { Crop: 'Maize', 'Gross weight': weight });
        await act('intake-grade', { 'Intake reference': id, Date: day });
      };
      return {
        'seed on credit': () =>
          act('inputs', { 'Input type': 'Mbegu', 'Inventory item ID': itemId, Quantity: '20', ...onCredit }),
        'harvest of November': () => deliver('100', '2025-11-20'),
        'harvest of December': () => deliver('300', '2025-12-20'),
      };
    },
    ({ context }) =>
      Object.fromEntries(settled.list(context).map(({ grossAmount, netPayable }) => [`of ${grossAmount}`, netPayable])),
  ));

// The harvest of 20 July 2025 belongs to the contract due on 31 July 2025, so its 100 kg are worth
// 60,000. The contract of 2024 would make them 50,000, that of 2026 would make them 80,000.
test("a harvest takes its own season's price, whenever the contracts and its slip are entered", () =>
  everyOrder(
    async ({ api }) => {
      const act = async (actionType: ActionType, details: Details) => {
        const body = { actionType, details: { Farmer, ...details } };
        return (await api.post<{ record: { id: string } }>('/api/contract-farming/actions', body)).record.id;
      };
      await act('new-farmer', { 'Farmer name': Farmer });
      const agree = (price: string, day: string) =>
        act('contract', { Crop: 'Maize', 'Price per unit': price, 'Due date': day });
      return {
        'contract of 2024': () => agree('500', '2024-07-31'),
        'contract of 2025': () => agree('600', '2025-07-31'),
        'contract of 2026': () => agree('800', '2026-07-31'),
        'harvest of 2025': async () => {
          const id = await act('intake', { Crop: 'Mahindi', 'Gross weight': '100' });
          await act('intake-grade', { 'Intake reference': id, Date: '2025-07-20' });
        },
      };
    },
    ({ context }) => ({ worth: settled.list(context)[0]?.grossAmount ?? 0 }),
  ));

test('an approved harvest that is sent back follows the contract of its season, which was entered since', async () => {
  const { act, decide, settlements } = await scheme();
  // The contract from scheme() is moved to the season of 2026. It is the only one at first, so the
  // harvest of 2025 takes its price of 600 until a closer contract is entered.
  await act('contract-update', { Farmer, 'Due date': '2026-07-31' });
  await act('intake', { Farmer, Crop: 'Maize', 'Gross weight': '500' });
  await act('intake-grade', { 'Intake reference': 'INT-0001', Date: '2025-07-20' });
  await decide('Approve');
  await act('contract', { Farmer, Crop: 'Maize', 'Price per unit': '500', 'Due date': '2025-07-31' });
  // Approval has fixed the amount: 500 kg at 600. The contract entered since, at 500, does not
  // reach it yet.
  expect(await settlements()).toMatchObject([{ grossAmount: 300_000 }]);
  // The amount typed here is the old net, 300,000 less 100,000 of seed. Sending back values the
  // harvest afresh at 500 a kilo, so the result is 250,000 gross and 150,000 net, and the typed
  // figure does not count.
  await decide('Send back', { 'Net payable': '200000' });
  expect(await settlements()).toMatchObject([{ grossAmount: 250_000, netPayable: 150_000 }]);
});

test('without a price, the review says what the harvest is worth, and the seed comes off once', async () => {
  const { api, act, settlements, context } = await scheme();
  // Suspends the contract that has a price, so that the harvests below fall under the next one,
  // which has none.
  await act('contract-update', { Farmer, 'New status': 'Umesitishwa' });
  await act('contract', { Farmer, Crop: 'Mahindi', 'Pricing rule': 'Kulingana na daraja' });
  // When there is no amount the spread adds nothing, so the field is left out of the request
  // instead of being sent empty.
  const review = (Settlement: string, Decision: string, amount: string) =>
    act('settlement', { Settlement, Decision, ...(amount && { 'Net payable': amount }) });
  for (const id of ['INT-0001', 'INT-0002']) {
    await act('intake', { Farmer, Crop: 'Maize', 'Gross weight': '800' });
    await act('intake-grade', { 'Intake reference': id });
  }
  // A harvest without a price cannot be approved until somebody says what it is worth.
  await expect(review('SET-0001', 'Approve', '')).rejects.toMatchObject({ status: 400 });
  // 88,000 stands for a slip of the keyboard. It must not stick: the approval on the next line
  // gives 880,000, and that is the gross amount that counts.
  await review('SET-0001', 'Rudisha', '88000');
  await review('SET-0001', 'Idhinisha', '880000');
  await review('SET-0002', 'Approve', '500000');
  // The newest comes first. The 100,000 of seed is taken from the first settlement alone, leaving
  // 780,000, and the second keeps its 500,000 whole. worth stays 0, since no price was ever
  // agreed.
  expect(await settlements()).toMatchObject([
    { worth: 0, grossAmount: 500_000, recoveredAmount: 0, netPayable: 500_000 },
    { worth: 0, grossAmount: 880_000, recoveredAmount: 100_000, netPayable: 780_000 },
  ]);
  // The farmer is switched to payment by bank after the approval. The payment follows the method
  // that holds when it is made, which is why the 780,000 leaves the bank account and not mobile
  // money.
  await api.post('/api/contract-farming/actions', {
    actionType: 'farmer-update',
    details: { 'Farmer ID': 'FRM-0001', 'Payment method': 'CRDB' },
  });
  await expect(
    act('settlement', { Settlement: 'SET-0001', Decision: 'Lipa', 'Payment readiness': 'Zuia kwanza' }),
  ).rejects.toMatchObject({ error: 'payment_on_hold' });
  await act('settlement', { Settlement: 'SET-0001', Decision: 'Lipa', 'Payment readiness': 'Tayari' });
  expect(accountBalance(context, ACCOUNT.bank)).toBe(-780_000);
  // Had both settlements deducted the seed, this account would stand at -100,000.
  expect(accountBalance(context, ACCOUNT.supplierAdvances)).toBe(0);
});

// The first harvest, 500 kg at 600 less 100,000 of seed, is paid before the price changes and
// keeps its 300,000. The 100 kg still under review move from 60,000 to 70,000.
test('a corrected price holds for the harvest that waits for its review, and not for a paid one', async () => {
  const { act, deliver, decide, settlements, books } = await scheme();
  await deliver(500, 500);
  await decide('Approve');
  await decide('Pay');
  await deliver(100, 100);
  await act('contract-update', { Farmer, 'Price per unit': '700' });
  // So does the price of a contract that was suspended while the harvest came.
  await act('contract-update', { Farmer, 'New status': 'Suspended' });
  // Delivered while the contract is suspended. Once it is active again these 10 kg are valued by
  // it too, at 700 a kilo.
  await deliver(10, 10);
  await act('contract-update', { Farmer, 'New status': 'Active' });
  expect(await settlements()).toMatchObject([
    { worth: 7000, netPayable: 7000 },
    { worth: 70_000, netPayable: 70_000 },
    { worth: 300_000, netPayable: 200_000 },
  ]);
  // The harvests in stock are worth 300,000, 70,000 and 7,000. The last two are unpaid, so 77,000
  // is still owed.
  expect(books()).toEqual([150_000 + 377_000, 0, -77_000, -200_000]);

  // One that was approved first follows once it is sent back.
  await act('settlement', { Settlement: 'SET-0002', Decision: 'Approve' });
  // The 10 kg under review fall to 5,000 at once, while the approved 100 kg stay at 70,000 until
  // the next line sends them back and they become 50,000.
  await act('contract-update', { Farmer, 'Price per unit': '500' });
  await act('settlement', { Settlement: 'SET-0002', Decision: 'Send back', 'Net payable': '70000' });
  // 300,000, 50,000 and 5,000 make the 355,000 in stock, and the last two make the 55,000 owed.
  // The paid harvest has not moved through either change of price.
  expect(books()).toEqual([150_000 + 355_000, 0, -55_000, -200_000]);
});

test("a member of one branch neither sees nor settles another's harvests", async () => {
  const { deliver, decide, addMember } = await scheme();
  await deliver(2260, 2200);
  // The member has the role and the module and lacks just the branch, so the branch must be what
  // hides the settlement.
  const { api } = addMember({
    roles: ['manager'],
    moduleAccess: ['contract_farming'],
    accessAllBranches: false,
    branchIds: [],
  });
  expect(await api.get('/api/contract-farming/settlements')).toEqual({ settlements: [] });
  // The answer is 404 and not 403, so it does not give away that the settlement exists.
  await expect(decide('Approve', {}, api)).rejects.toMatchObject({ status: 404 });
});

// The seed was given by the first branch, and the harvest of 1,000 kg is taken in Mwanza. If the
// recovery were booked where the harvest came in, the first branch would still show 100,000 and
// Mwanza -100,000.
test('what one branch gave on credit leaves its books when another one takes the harvest', async () => {
  const { api, context, branchId, act } = await scheme();
  const mwanza = addBranch(context, { name: 'Mwanza' }).branchId;
  const there = api.inBranch(mwanza);
  await act('intake', { Farmer, Crop: 'Maize', 'Gross weight': '1000' }, there);
  await act('intake-grade', { 'Intake reference': 'INT-0001' }, there);
  const owed = (place: string) => accountBalance(context, ACCOUNT.supplierAdvances, { branchIds: [place] });
  expect([branchId, mwanza].map(owed)).toEqual([0, 0]);
});

// Each harvest is worth 60,000 against a debt of 100,000, so the deductions are 60,000, then
// 40,000, then 0. The 5 bags given as non-recoverable would add 25,000 if they were counted.
test('an input is recovered once, over as many harvests as it takes, and a grant never', async () => {
  const { issue, deliver } = await scheme();
  await issue('5', 'Non-recoverable');
  expect(await deliver(100, 100)).toMatchObject({ recoveredAmount: 60_000, netPayable: 0 });
  expect(await deliver(100, 100)).toMatchObject({ recoveredAmount: 40_000, netPayable: 20_000 });
  expect(await deliver(100, 100)).toMatchObject({ recoveredAmount: 0, netPayable: 60_000 });
});

// The balances follow the order of books(). None of the four pays anything out: the first two
// leave an approved settlement that waits for payment. Paying 20,000 less also lowers the stock by
// 20,000, to 1,450,000. Voiding takes the harvest out and brings back the debt of 100,000 for
// seed.
test.each([
  ['Pay in full', 'approved', [1_470_000, 0, -1_220_000, 0]],
  ['Pay adjusted', 'approved', [1_450_000, 0, -1_200_000, 0]],
  ['Re-send for review', 'pending_review', [1_470_000, 0, -1_220_000, 0]],
  ['Void', 'void', [150_000, 100_000, 0, 0]],
])('a dispute resolved by "%s" is %s', async (Resolution, status, balances) => {
  const { act, deliver, decide, settlements, books } = await scheme();
  await deliver(2260, 2200);
  await decide('Dispute');
  // The adjusted amount is sent with each resolution, though just “Pay adjusted” may use it. The
  // dispute is named by its intake here, and by its settlement in the next test.
  await act('dispute-resolve', { Reference: 'INT-0001', Resolution, 'Adjusted amount': '1200000' });
  expect(await settlements()).toMatchObject([{ status }]);
  expect(books()).toEqual(balances);
});

// The harvest was already paid, so voiding has to undo the payment as well: the books return to
// the state that scheme() left, with mobile money at 0.
test('a voided harvest leaves the stock, and the contract expects it again, also when it was paid', async () => {
  const { api, act, deliver, decide, books } = await scheme();
  const quantityOf = async (name: string) =>
    (await api.get<{ items: Item[] }>('/api/inventory/items')).items.find((item) => item.name === name);
  await deliver(2260, 2260);
  await decide('Approve');
  await decide('Pay');
  await decide('Dispute');
  await act('dispute-resolve', { Reference: 'SET-0001', Resolution: 'Void' });
  expect(books()).toEqual([150_000, 100_000, 0, 0]);
  expect(await quantityOf('Maize')).toMatchObject({ quantityOnHand: 0 });
  await deliver(226, 226);
  expect(await quantityOf('Maize')).toMatchObject({ quantityOnHand: 226 });
  // 3,400 kg agreed less the 226 kg of the second delivery. Counting the voided 2,260 kg too would
  // leave 914 kg.
  const { main } = await api.get<Workspace>('/api/contract-farming/workspace?primary=farmers&secondary=contracts');
  expect(JSON.stringify(main)).toContain('3,174 kg');
});

test('an intake that was typed wrong is voided until it is graded', async () => {
  const { api, act, deliver } = await scheme();
  await deliver(2260, 2260);
  // Ten times the weight that was meant. It names neither a crop nor an item, and is never graded.
  await act('intake', { Farmer, 'Gross weight': '22600' });
  // A negative weight that names its intake takes that intake back. Without a reference a negative
  // weight is refused, as the test of refusals shows.
  const voided = (id: string) => act('intake', { Farmer, 'Intake reference': id, 'Gross weight': '-22600' });
  await voided('INT-0002');
  // A graded intake already has a settlement and stands in the books, so it answers with a
  // conflict and stays graded. Such a harvest is voided through a dispute.
  await expect(voided('INT-0001')).rejects.toMatchObject({ status: 409 });
  const { intakes } = await api.get<{ intakes: object[] }>('/api/contract-farming/intakes');
  expect(intakes).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ id: 'INT-0001', status: 'graded' }),
      expect.objectContaining({ id: 'INT-0002', status: 'void' }),
    ]),
  );
});

test('a farmer owes what was agreed for an input that turns out to have cost more', async () => {
  const { api, bags, books } = await scheme();
  await api.put(`/api/inventory/items/${bags}`, { standardCost: 6000, openingRate: 6000 });
  // The 30 bags in stock are now carried at 6,000, so 180,000. The 20 bags already given stay at
  // the 5,000 that held when they were issued.
  expect(books().slice(0, 2)).toEqual([180_000, 100_000]);
});

test('an input is returned to the stock and off the debt, but not what a settlement has deducted', async () => {
  const { api, act, deliver, decide, books } = await scheme();
  const giveBack = (Quantity: string) =>
    act('inputs', { Farmer, 'Input type': 'Seed', 'Issue number': 'INP-0001', Quantity });
  // 8 of the 20 bags stay with the farmer, a debt of 40,000, and the stock is back at 42 bags or
  // 210,000. Returning 9 more is refused because just 8 are left.
  await giveBack('-12');
  expect(books().slice(0, 2)).toEqual([210_000, 40_000]);
  await expect(giveBack('-9')).rejects.toMatchObject({ status: 400 });
  // 50 kg are worth 30,000, and all of it goes to the debt. That settles 6 of the 8 bags and
  // leaves 10,000, or 2 bags, that can still be returned.
  await deliver(50, 50);
  await decide('Approve');
  // The third bag has been deducted already. The message names the settlement that did it, so that
  // the reader knows where to look.
  await expect(giveBack('-3')).rejects.toMatchObject({
    error: 'input_recovered',
    message: expect.stringContaining('SET-0001'),
  });
  await giveBack('-2');
  const { inputIssues } = await api.get<{ inputIssues: object[] }>('/api/contract-farming/input-issues');
  // The 6 bags that remain cost 30,000 and are fully recovered, so the quantity, the cost and the
  // recovery agree.
  expect(inputIssues).toMatchObject([{ quantity: 6, cost: 30_000, recovered: 30_000 }]);
});

// The setup gives each refusal something to run into: an approved settlement, a graded intake and
// an ungraded one of 100 kg. The books are read just before the attempts and once more after them.
test('what names no record, or cannot be, is refused and changes nothing', async () => {
  const { act, issue, deliver, decide, books, addMember } = await scheme();
  await deliver(2260, 2200);
  await decide('Approve');
  await act('intake', { Farmer, 'Gross weight': '100' });
  const before = books();
  const refused: [ActionType, Details, string][] = [
    ['intake', { Farmer: 'Nobody', 'Gross weight': '5' }, 'farmer_not_found'],
    ['intake', { Farmer, 'Gross weight': '-5' }, 'invalid_request'],
    ['intake-grade', { 'Intake reference': 'INT-0009' }, 'intake_not_found'],
    ['intake-grade', { 'Intake reference': 'INT-0001' }, 'intake_already_graded'],
    [
      'intake-grade',
      { 'Intake reference': 'INT-0002', 'Accepted weight': '90', 'Reject weight': '11' },
      'invalid_request',
    ],
    ['settlement', { Settlement: 'SET-0009', Decision: 'Approve' }, 'settlement_not_found'],
    ['dispute-resolve', { Reference: 'SET-0001', Resolution: 'Void' }, 'invalid_status'],
    ['farmer-update', { 'Farmer ID': 'FRM-0009', 'Farmer name': 'X' }, 'farmer_not_found'],
  ];
  // The attempts run one after another on the same company, so one that wrongly went through could
  // also upset those after it.
  for (const [type, details, error] of refused) await expect(act(type, details)).rejects.toMatchObject({ error });
  // scheme() leaves 30 of the 50 bags in stock, so 31 is the smallest number that must fail.
  await expect(issue('31', 'Recoverable')).rejects.toMatchObject({ error: 'insufficient_stock' });
  // The settlement is approved and could be paid, so the member's role is the only thing in the
  // way.
  await expect(decide('Pay', {}, addMember({ roles: ['sales_ops'] }).api)).rejects.toMatchObject({ status: 403 });
  expect(books()).toEqual(before);
});

test('a change reaches only the contract that it names, and a renamed farmer keeps their records', async () => {
  const { act, context } = await scheme();
  await act('contract', { Farmer, Crop: 'Beans' });
  const change = { Farmer, 'New status': 'Suspended' };
  // The farmer now has two contracts, so the name alone does not say which one is meant. Nothing
  // is guessed: the change goes through once the contract's number is given.
  await expect(act('contract-update', change)).rejects.toMatchObject({ error: 'contract_ambiguous' });
  await act('contract-update', { ...change, 'Contract ID': 'CTR-0001' });
  await act('farmer-update', { 'Farmer ID': 'FRM-0001', 'Farmer name': 'Zainabu Juma' });
  expect(contracts.list(context)).toMatchObject([
    { status: 'suspended', farmerName: 'Zainabu Juma' },
    { status: 'active', farmerName: 'Zainabu Juma' },
  ]);
  // The new name is written onto both contracts, and the farmer is still one record, not an old
  // and a new one.
  expect(farmers.count(context)).toBe(1);
});

// These visits name no farmer, so the plot is what ties one to the next. The third visit goes to
// A1 again and clears the follow-up of the first. The one for A2 stays, and so does the follow-up
// that the third visit sets itself.
test("the next visit to a plot of the company's own answers the follow-up that was due there", async () => {
  const { act, context } = await scheme();
  for (const Plot of ['Kiwangwa / A1', 'Kiwangwa / A2', 'Kiwangwa / A1']) {
    await act('visit', { Plot, 'Next follow-up': addDays(today(), -1) });
  }
  expect(visits.list(context).map(({ nextFollowUp }) => Boolean(nextFollowUp))).toEqual([false, true, true]);
});

/** What a page would have to put into Swahili. */
function headingsOf(panel: Panel) {
  if (panel.kind === 'table') return [panel.title, ...(panel.table?.headers ?? [])];
  if (panel.kind === 'attention') return [panel.title, ...(panel.items ?? []).map(({ action }) => action)];
  if (panel.kind === 'board') return [panel.title, ...(panel.lanes ?? []).map(({ actionLabel }) => actionLabel)];
  return [panel.title];
}

test('every view has figures of its own, and Swahili for each heading', async () => {
  const { api, deliver } = await scheme();
  await deliver(2260, 2200);
  const view = (query: string) => api.get<Workspace>(`/api/contract-farming/workspace?${query}`);
  const headings = new Set<string | undefined>();
  // The trace is left out of the loop because it answers through a route of its own. Its labels
  // are checked further down.
  for (const [primary, views] of Object.entries(WORKSPACE_VIEWS).filter(([name]) => name !== 'trace')) {
    for (const secondary of views) {
      const { kpis, main = [], side = [] } = await view(`primary=${primary}&secondary=${secondary}`);
      expect(kpis.length).toBeGreaterThan(1);
      for (const text of [...kpis.map(({ label }) => label), ...[...main, ...side].flatMap(headingsOf)])
        headings.add(text);
    }
  }
  // Comparing the untranslated texts with an empty list makes a failure print the headings that
  // still need Swahili.
  expect([...headings].filter((text) => !workspaceTextInSwahili(text ?? ''))).toEqual([]);

  const { chain } = await api.get<TraceResult>(
    `/api/contract-farming/traceability?entityType=farmer&entityId=${Farmer}`,
  );
  expect(chain.filter(({ label = '' }) => !workspaceTextInSwahili(label))).toEqual([]);

  const { kpis } = await view('primary=overview&secondary=overview&role=settlement_reviewer');
  // The first figure is the net amount of the settlement that waits for review: 2,200 kg at 600
  // less 100,000 of seed.
  expect(kpis.slice(0, 2).map(({ value }) => value)).toEqual(['TSh 1,220,000', 'TSh 0']);
});

test('a seed, a harvest and a payment of last year that are typed now stand in the books of their day', async () => {
  const { act, issue, context } = await scheme();
  const Day = { Date: '2025-12-30' };
  // A grant, not a loan: its 5,000 is booked as project material on the day given and never comes
  // off a harvest.
  await issue('1', 'Ruzuku', Day.Date);
  await act('intake', { Farmer, Crop: 'Maize', 'Gross weight': '500' });
  // The intake itself carries no date. The day typed with the grading is the one under which the
  // harvest enters the books.
  await act('intake-grade', { 'Intake reference': 'INT-0001', ...Day });
  await act('settlement', { Settlement: 'SET-0001', Decision: 'Approve' });
  await act('settlement', { Settlement: 'SET-0001', Decision: 'Pay', ...Day });
  const thatYear = [ACCOUNT.projectMaterials, ACCOUNT.costOfSales, ACCOUNT.mobileMoney].map((code) =>
    accountBalance(context, code, { to: '2025-12-31' }),
  );
  // One bag granted is 5,000. The 500 kg name no stock item, so their 300,000 is a cost. What was
  // paid is that amount less the 100,000 of seed from scheme().
  expect(thatYear).toEqual([5000, 300_000, -200_000]);
  // The payment was only typed wrong.
  await act('settlement', { Settlement: 'SET-0001', Decision: 'Dispute' });
  // Sending a paid settlement back to review takes the payment out again on the day typed here, so
  // last year closes with no payment at all.
  await act('dispute-resolve', { Reference: 'SET-0001', Resolution: 'Re-send for review', ...Day });
  expect(accountBalance(context, ACCOUNT.mobileMoney, { to: '2025-12-31' })).toBe(0);
  // A day that cannot be read is refused. Falling back to today would put the seed into the wrong
  // year without a word.
  await expect(issue('1', 'Ruzuku', '30 Desemba')).rejects.toMatchObject({ status: 400 });
});

test('a harvest of last year that is corrected or valued only now leaves that year as if it had been right at first', async () => {
  const { act, issue, context } = await scheme();
  // One bag that stays with the farmer, and 5 that the next lines give back in full. Just the
  // first may still weigh on last year. The 20 bags from scheme() carry no date and belong to
  // today.
  await issue('1', 'Recoverable', '2025-11-10');
  await issue('5', 'Recoverable', '2025-11-10');
  await act('inputs', { Farmer, 'Input type': 'Seed', 'Issue number': 'INP-0003', Quantity: '-5' });
  const deliver = async (id: number, Crop: string, weight: string) => {
    await act('intake', { Farmer, Crop, 'Gross weight': weight });
    await act('intake-grade', { 'Intake reference': `INT-000${id}`, Date: '2025-12-30' });
  };
  // This harvest of 3,000,000 is graded into last year and then voided, so nothing of it may
  // remain there.
  await deliver(1, 'Maize', '5000');
  await act('settlement', { Settlement: 'SET-0001', Decision: 'Dispute' });
  await act('dispute-resolve', { Reference: 'SET-0001', Resolution: 'Void' });
  await deliver(2, 'Maize', '500');
  // No contract covers this crop, so the harvest has no price until the approval sets it at
  // 50,000. That value still has to land on the day of grading.
  await deliver(3, 'Chilli', '100');
  await act('settlement', { Settlement: 'SET-0003', Decision: 'Approve', 'Net payable': '50000' });
  const thatYear = [ACCOUNT.supplierAdvances, ACCOUNT.costOfSales, ACCOUNT.goodsReceivedNotInvoiced].map((code) =>
    accountBalance(context, code, { to: '2025-12-31' }),
  );
  // 500 kg at 600 and the 50,000 make 350,000. The one bag was given and recovered within the
  // year, so the debt is 0 and 345,000 is owed. The 100,000 for today's seed does not lower last
  // year's figure.
  expect(thatYear).toEqual([0, 350_000, -345_000]);
});
