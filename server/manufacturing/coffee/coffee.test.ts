/*
 * Runs the coffee works through its API as a company would, and compares what the accounts and the
 * stock ledger make of it. Most tests record steps, amend them, and then read three things: the
 * totals of the booked documents, the advances still owed, and the kilos or bags held. The sums
 * are chosen to be followed by hand, so a changed rule shows as a changed figure. Each test sets
 * up a company of its own, many through works, and shares nothing with the others.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Details, ManufacturingAction } from '#contract/manufacturing/action.ts';
import { ACCOUNT_TYPES, advancesOwed } from '#contract/manufacturing/coffee/growers.ts';
import type { Movement } from '#contract/manufacturing/coffee/movement.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { actions as actionRecords, liveActions } from '../action-records.ts';
import { record } from '../testing/plant.ts';
import { stockLedger } from './stock-ledger.ts';

const COFFEE = '/api/manufacturing/coffee';
const PRICE = 'Price per kg (TZS)';

const refusedAs = (work: Promise<unknown>, error: string) => expect(work).rejects.toMatchObject({ error });

/**
 * The mill is only the default place: details are spread after it, so a step can name another.
 */
const step = (member: SignedIn, name: string, details: Details) =>
  record(member, `coffee-${name}`, { locationId: 'mill', ...details });

const withRole = (owner: SignedIn, role: string) =>
  owner.addMember({ roles: ['cashier', role], moduleAccess: ['manufacturing'] });

/** Without a patch the record is cancelled. */
const amend = ({ api }: SignedIn, targetId: string, patch?: Details) =>
  api.post('/api/manufacturing/amendments', {
    targetKind: 'action',
    targetId,
    changeKind: patch ? 'edit' : 'void',
    patch,
    reason: 'Misread',
  });

/**
 * Totals in the order in which the store lists the documents, which need not be the order of the
 * deliveries.
 */
const booked = ({ context }: SignedIn) => documents.list(context).map(({ totalAmount }) => totalAmount);

/**
 * The period is wide enough for any record of these tests. Only the first row of parchment and of
 * clean coffee is read, so it suits tests that hold one lot of each. A missing row counts as 0 kg.
 */
function held({ context }: SignedIn, place?: string) {
  const ledger = stockLedger(context, '1901', '2200', (other) => !place || other === place);
  return [ledger.parchment, ledger.clean].map((rows) => rows?.[0]?.closingKg ?? 0);
}

/**
 * The common start: an advance to recover, a grant that is not recovered, 2000 kg of parchment and
 * a milling of half that weight. The assistant's ceiling of 400 kg is there for the movement test.
 */
async function works() {
  const owner = await testCompany();
  const settings = {
    deductionRatePerPoint: 1,
    bagTareStandards: [{ name: 'Sisal', tarePct: 0.5 }],
    movementApprovalLimitsKg: { assistant_in_charge: 400 },
  };
  await owner.api.put(`${COFFEE}/settings`, { settings });
  await step(owner, 'farmer-advance', { Farmer: 'Neema', 'Amount (TZS)': '500000' });
  await step(owner, 'farmer-advance', { Farmer: 'Neema', 'Amount (TZS)': '100000', 'Recovery basis': 'grant' });
  // The bag type is written in small letters and still finds the Sisal standard. Figures go in as
  // text, as a form sends them, and come back as numbers.
  const intake = await step(owner, 'parchment-intake', {
    Farmer: 'Neema',
    'Parchment kg': '2000',
    'Intake moisture %': '15.5',
    'Bag type': 'sisal',
    [PRICE]: '4000',
  });
  const milling = await step(owner, 'milling', {
    Batch: 'CB-0001',
    'Parchment kg in': '1000',
    'Green bean kg out': '800',
  });
  return { owner, intake, milling };
}

test('a delivery is paid on its accepted weight less the advance, and a correction restates money and stock', async () => {
  const { owner, intake } = await works();
  // At 1 % for each point too moist, 15.5 % costs 2.5 % of the 2000 kg, which leaves 1950. The bag
  // takes 0.5 % of that, 9.75 kg, and 1940.25 are accepted.
  expect(intake.details).toMatchObject({
    'Gross kg': 1950,
    'Tare kg': 9.75,
    'Net kg': 1940.25,
    certificationStatus: 'pending',
  });
  // The grant is booked in full by itself. The delivery is worth 1940.25 x 4000 = 7,761,000, and
  // 7,261,000 is paid once the advance of 500,000 is kept back.
  expect(booked(owner)).toEqual([100_000, 7_261_000]);
  // The cost is the whole worth of the coffee, not the lower sum paid out, and the advance is used
  // up.
  expect(
    [ACCOUNT.supplierAdvances, ACCOUNT.costOfSales].map((account) => Math.abs(accountBalance(owner.context, account))),
  ).toEqual([0, 7_761_000]);
  // 1940.25 less the 1000 milled is parchment, and the 800 that came out is clean coffee.
  expect(held(owner)).toEqual([940.25, 800]);

  const correct = (kg: string) => amend(owner, intake.actionId, { 'Parchment kg': kg });
  // 900 kg would be accepted as about 873, less than the 1000 already milled, so the correction is
  // refused.
  await refusedAs(correct('900'), 'apply_failed');
  await correct('1200');
  // 1200 kg are accepted as 1170 less 5.85, so 1164.15. Less the 1000 milled, 164.15 stay, and
  // 4,656,600 less the advance is 4,156,600.
  expect([held(owner), booked(owner)]).toEqual([
    [164.15, 800],
    [100_000, 4_156_600],
  ]);
  await refusedAs(step(owner, 'sale', { Buyer: 'Taylor', 'Kg sold': '801' }), 'insufficient_stock');
});

test('every advance comes off the next payment, however the name is written and whenever the price came', async () => {
  const owner = await testCompany();
  const { context } = owner;
  const lend = (Farmer: string, amount: string) => step(owner, 'farmer-advance', { Farmer, 'Amount (TZS)': amount });
  const deliver = (Farmer: string, kg: string, price?: string) =>
    step(owner, 'parchment-intake', { Farmer, 'Parchment kg': kg, ...(price && { [PRICE]: price }) });
  // The first figure comes from the ledger account and the rest from the records. They have to
  // agree, and there is one figure from the records only if all spellings are taken for one
  // grower.
  const owed = () => [
    accountBalance(context, ACCOUNT.supplierAdvances),
    ...advancesOwed(liveActions(context, ...ACCOUNT_TYPES)).values(),
  ];

  await lend('Asha Mushi', '300000');
  // Has no price, so there is no payment yet from which an advance could be kept back.
  const unpriced = await deliver('asha mushi', '100');
  await lend('ASHA MUSHI ', '200000');
  await deliver('Asha Mushi', '50', '4000');
  // 500,000 was lent. The second delivery is worth 50 x 4000 = 200,000 and is kept back whole,
  // which leaves 300,000 owed.
  expect(owed()).toEqual([300_000, 300_000]);
  await amend(owner, unpriced.actionId, { [PRICE]: '4000' });
  // With its price the first delivery is worth 400,000. The 300,000 still owed comes off, and
  // 100,000 is the only payment booked.
  expect([owed(), booked(owner)]).toEqual([[0, 0], [100_000]]);
  const late = await deliver('Asha Mushi', '100');
  await lend('Asha Mushi', '150000');
  expect(owed()).toEqual([150_000, 150_000]);
  // A correction keeps back what the late price did, and a price that was typed too low keeps back the rest.
  for (const [patch, rest] of [
    [{ [PRICE]: '400' }, 110_000],
    [{ 'Bag count': '3' }, 110_000],
    [{ [PRICE]: '4000' }, 0],
    [{ 'Bag count': '4' }, 0],
  ] as const) {
    // At 400 the delivery is worth 40,000, so 110,000 of the 150,000 stays owed. At 4000 it is
    // worth 400,000 and covers the whole loan. The bag counts touch no money and must leave either
    // result alone.
    await amend(owner, late.actionId, patch);
    expect(owed()).toEqual([rest, rest]);
  }
});

test('a price that comes after the month is locked is paid today, less what was lent meanwhile', async () => {
  const owner = await testCompany();
  const advances = () => accountBalance(owner.context, ACCOUNT.supplierAdvances);
  const delivery = { Farmer: 'Asha', 'Parchment kg': '100', Date: '2026-03-30' };
  const { actionId } = await step(owner, 'parchment-intake', delivery);
  const loan = { Farmer: 'Asha', 'Amount (TZS)': '50000', Date: '2026-04-05' };
  const lent = await step(owner, 'farmer-advance', loan);
  // The lock falls after the delivery of 30 March and before the loan of 5 April, so the payment
  // can no longer be dated to the delivery.
  transactionLock.merge(owner.context, { date: '2026-04-01' });
  // The price books the payment, and the bag count that follows must not book a second one.
  for (const patch of [{ [PRICE]: '1500' }, { 'Bag count': '2' }]) await amend(owner, actionId, patch);
  // 100 kg at 1500 are 150,000, less the 50,000 lent after the delivery but before its price.
  const paid = [{ totalAmount: 100_000, issueDate: today() }];
  expect(documents.list(owner.context)).toMatchObject(paid);

  // The advance is mistyped and put right, then cancelled and entered again: it was kept back all along.
  for (const amount of ['5000', '50000']) await amend(owner, lent.actionId, { 'Amount (TZS)': amount });
  // The way through 5,000 and back leaves no trace: nothing is owed and the payment is the one it
  // was.
  expect([advances(), booked(owner)]).toEqual([0, [100_000]]);
  await amend(owner, lent.actionId);
  await step(owner, 'farmer-advance', loan);
  expect([advances(), booked(owner)]).toEqual([0, [100_000]]);
});

test('an advance typed too high, or for another grower, is put right after payments have kept it back', async () => {
  const owner = await testCompany();
  const deliver = (kg: string) =>
    step(owner, 'parchment-intake', { Farmer: 'Asha', 'Parchment kg': kg, [PRICE]: '4000', Date: '2026-03-02' });
  const owed = () => Object.fromEntries(advancesOwed(liveActions(owner.context, ...ACCOUNT_TYPES)));
  const lend = (amount: string, day: string) =>
    step(owner, 'farmer-advance', { Farmer: 'Asha', 'Amount (TZS)': amount, Date: `2026-03-${day}` });
  const lent = await lend('3000000', '01');
  await deliver('100');
  await deliver('50');
  // The deliveries are worth 400,000 and 200,000. An advance typed as 3,000,000 swallows both, so
  // no payment is booked.
  expect(booked(owner)).toEqual([]);
  await amend(owner, lent.actionId, { 'Amount (TZS)': '300000' });
  // With 300,000 the first delivery pays 100,000 and the second its full 200,000. The list has the
  // second delivery first.
  expect([owed(), booked(owner)]).toEqual([{ asha: 0 }, [200_000, 100_000]]);
  await amend(owner, lent.actionId, { Farmer: 'Asha (Marangu)' });
  // The advance now belongs to another name, so the first delivery is paid in full, 400,000, and
  // the 300,000 is owed by the grower it was moved to.
  expect([owed(), booked(owner)]).toEqual([{ 'asha (marangu)': 300_000, asha: 0 }, [200_000, 400_000]]);
  expect(accountBalance(owner.context, ACCOUNT.supplierAdvances)).toBe(300_000);

  // Put back, or cancelled and entered again, it was kept back all along. One of a later day is another advance.
  await amend(owner, lent.actionId, { Farmer: 'Asha' });
  expect([owed()['asha'], booked(owner)]).toEqual([0, [200_000, 100_000]]);
  await amend(owner, lent.actionId);
  await lend('300000', '03');
  // Dated the 3rd, after the deliveries of the 2nd, so it does not stand in for the cancelled
  // advance. Both deliveries are paid in full and the new loan is owed.
  expect([owed()['asha'], booked(owner)]).toEqual([300_000, [200_000, 400_000]]);
  await lend('300000', '01');
  // Dated the 1st like the cancelled one, so it takes its place and comes off the first delivery
  // again. The 300,000 still owed is the loan of the 3rd.
  expect([owed()['asha'], booked(owner)]).toEqual([300_000, [200_000, 100_000]]);
});

test('a new loan is owed, whatever a payment of that day had once kept back by a slip', async () => {
  const owner = await testCompany();
  const lend = (Farmer: string, amount: string) => step(owner, 'farmer-advance', { Farmer, 'Amount (TZS)': amount });
  const owed = () => Object.fromEntries(advancesOwed(liveActions(owner.context, ...ACCOUNT_TYPES)));
  const slip = await lend('John', '200000');
  const delivery = { Farmer: 'John', 'Parchment kg': '100', [PRICE]: '4000' };
  const { actionId } = await step(owner, 'parchment-intake', delivery);
  await amend(owner, slip.actionId, { 'Amount (TZS)': '20000' });
  const { actionId: second } = await lend('John', '150000');
  // Neither edit touches money. Each makes the advance be worked out again, which must not let the
  // payment keep back the new loan.
  for (const advance of [second, slip.actionId]) await amend(owner, advance, { Village: 'Kibosho' });
  // Of the 400,000 only the corrected 20,000 is kept back, so 380,000 is paid. The 180,000 that
  // the slip had kept back too much must not be set against the 150,000 lent later.
  expect([owed(), booked(owner)]).toEqual([{ john: 150_000 }, [380_000]]);

  await amend(owner, actionId, { Farmer: 'Joan' });
  await lend('Joan', '90000');
  // The delivery moves to another grower, so the 20,000 is owed again beside the 150,000, and the
  // payment rises to the full 400,000. The loan made to the new grower afterwards is owed whole.
  expect([owed(), booked(owner)]).toEqual([{ john: 170_000, joan: 90_000 }, [400_000]]);
});

test('a movement keeps to its ceiling, and its loss is flagged', async () => {
  const { owner } = await works();
  const request = await step(owner, 'movement-request', {
    Stage: 'green',
    Kg: '500',
    'From location ID': 'mill',
    'To location ID': 'port',
    Reason: 'Export',
  });
  const named = { 'Movement ID': request.details['Movement ID'] };
  const approve = ({ api }: SignedIn) =>
    api.post(`${COFFEE}/movements/decide`, { movementId: named['Movement ID'], decision: 'approved' });
  // Nothing leaves before the request is approved.
  await refusedAs(step(owner, 'movement-dispatch', { ...named, 'Net kg': '500' }), 'invalid_status');
  // 500 kg is above the 400 set for this role in works. The owner can approve the same request.
  await refusedAs(approve(withRole(owner, 'assistant_in_charge')), 'approval_limit_exceeded');
  await approve(owner);
  await step(owner, 'movement-dispatch', { ...named, 'Gross kg': '520', 'Tare kg': '20' });
  await step(owner, 'movement-receipt', { ...named, 'Net kg': '490' });
  const { movements } = await owner.api.get<{ movements: Movement[] }>(`${COFFEE}/movements`);
  // 520 gross less 20 tare went out and 490 arrived: 10 kg short, which is 2 % of 500.
  expect(movements).toMatchObject([{ status: 'received', varianceKg: -10, variancePct: -2, varianceFlagged: true }]);
  // The mill is down by the 500 sent, from 800 to 300, and the port has what it received. The
  // missing 10 kg are in neither.
  expect([held(owner, 'mill')[1], held(owner, 'port')[1]]).toEqual([300, 490]);
});

test('a movement that is not approved keeps the decision, and a returned one can be withdrawn', async () => {
  const { owner } = await works();
  const places = { 'From location ID': 'mill', 'To location ID': 'port' };
  const statuses = async () => {
    const { movements } = await owner.api.get<{ movements: Movement[] }>(`${COFFEE}/movements`);
    return movements.map(({ status }) => status);
  };
  // Each row is one request and the decisions it gets in turn. The last is withdrawn while it
  // still waits for a first decision.
  const decisions = [['rejected'], ['returned', 'cancelled'], ['cancelled']];
  for (const taken of decisions) {
    const { details } = await step(owner, 'movement-request', {
      Stage: 'green',
      Kg: '500',
      ...places,
      Reason: 'Export',
    });
    for (const decision of taken) {
      const decided = { movementId: details['Movement ID'], decision, remarks: 'Not this week' };
      await owner.api.post(`${COFFEE}/movements/decide`, decided);
      // The newest request is listed first, so index 0 is the one just decided. The final list
      // reads backwards for the same reason.
      expect((await statuses())[0]).toBe(decision);
    }
  }
  expect(await statuses()).toEqual(['cancelled', 'cancelled', 'rejected']);
});

test('the ledger moves the bags that a record names, and a share where it names none', async () => {
  const owner = await testCompany();
  const goods = { Batch: 'B', Grade: 'AA' };
  await step(owner, 'parchment-intake', { Batch: 'B', Farmer: 'Asha', 'Product form': 'green', 'Parchment kg': '900' });
  await step(owner, 'grading', { ...goods, 'Grade kg': '900' });
  await step(owner, 'bagging', { ...goods, 'Net kg': '600', 'Bag count': '10' });
  const places = ['mill', 'port', 'store'];
  const ledgerAt = (place: string) => stockLedger(owner.context, '1901', '2200', (other) => other === place);
  // One count for each place, of grade AA alone. A place that has never held the grade has no row,
  // hence undefined and not 0.
  const bags = () => places.map((place) => ledgerAt(place).clean?.find(({ grade }) => grade === 'AA')?.closingBags);
  await step(owner, 'custody-handoff', { ...goods, 'Bag count': '5', 'Handed to': 'Elia', 'Location ID': 'port' });
  // Ten bags hold 600 kg, so the five handed over take 300 kg to the port and leave as many at the
  // mill.
  expect(bags()).toEqual([5, 5, undefined]);

  // 120 of the 600 kg hold one bag by weight. A sale says nothing of bags, and its shipment counts them.
  const { actionId } = await step(owner, 'sale', { ...goods, Buyer: 'Taylor', 'Kg sold': '120' });
  // The mill holds 600 kg in five bags. The sale takes 120 / 600 of them, one bag, until something
  // counts them.
  expect(bags()).toEqual([4, 5, undefined]);
  await step(owner, 'release-order', { ...goods, Buyer: 'Taylor', 'Ordered kg': '120', 'Sale ID': actionId });
  await step(owner, 'release-fulfil', { 'Release ref': 'RO-0001', 'Released kg': '120', 'Bag count': '2' });
  // The shipment counts two bags, and its count replaces the one bag guessed by weight: 5 - 2 = 3.
  expect(bags()).toEqual([3, 5, undefined]);

  // 320 of the 480 kg hold two of the three bags, and the shipment counts one.
  const sold = await step(owner, 'sale', { ...goods, Buyer: 'Taylor', 'Kg sold': '320' });
  await step(owner, 'release-order', { ...goods, Buyer: 'Taylor', 'Ordered kg': '320', 'Sale ID': sold.actionId });
  await step(owner, 'release-fulfil', { 'Release ref': 'RO-0002', 'Released kg': '320', 'Bag count': '1' });
  // Two bags were shipped for the first sale and one for the second, so 3 are dispatched. With the
  // five handed to the port, that leaves 10 - 3 - 5 = 2.
  expect(ledgerAt('mill').clean).toContainEqual(
    expect.objectContaining({ grade: 'AA', inBags: 10, dispatchBags: 3, closingBags: 2 }),
  );

  const route = { 'From location ID': 'port', 'To location ID': 'store' };
  const { details } = await step(owner, 'movement-request', {
    ...goods,
    ...route,
    Stage: 'green',
    Kg: '60',
    Reason: 'Room',
  });
  const weighed = { 'Movement ID': details['Movement ID'], 'Net kg': '60', 'Bag count': '2' };
  await owner.api.post(`${COFFEE}/movements/decide`, { movementId: details['Movement ID'], decision: 'approved' });
  await step(owner, 'movement-dispatch', weighed);
  await step(owner, 'movement-receipt', weighed);
  // The movement names two bags for its 60 kg, so two leave the port and two reach the store,
  // whatever the weight would suggest.
  expect(bags()).toEqual([2, 3, 2]);

  // The last 160 kg leave with both bags. Another count changes no other store's.
  const last = await step(owner, 'sale', { ...goods, Buyer: 'Taylor', 'Kg sold': '160' });
  await step(owner, 'release-order', { ...goods, Buyer: 'Taylor', 'Ordered kg': '160', 'Sale ID': last.actionId });
  await step(owner, 'release-fulfil', { 'Release ref': 'RO-0003', 'Released kg': '120', 'Bag count': '1' });
  // One bag is shipped with 120 kg. The other belongs to the 40 kg that are sold but not yet
  // shipped, so the mill is left with none.
  expect(bags()).toEqual([0, 3, 2]);

  // The second bag is shipped after a new delivery, which keeps its own.
  const delivery = { ...goods, Farmer: 'Asha', 'Product form': 'green', 'Parchment kg': '60', 'Bag count': '1' };
  await step(owner, 'parchment-intake', delivery);
  await step(owner, 'release-fulfil', { 'Release ref': 'RO-0003', 'Released kg': '40', 'Bag count': '1' });
  // The new delivery brings one bag, and the late shipment takes the bag that the sale had already
  // claimed.
  expect(bags()).toEqual([1, 3, 2]);
});

test('bags that loose coffee is shipped in are not taken from a new delivery', async () => {
  const owner = await testCompany();
  const goods = { Batch: 'B', Buyer: 'Taylor' };
  const delivery = { Batch: 'B', Farmer: 'Asha', 'Product form': 'green', 'Parchment kg': '160' };
  await step(owner, 'parchment-intake', delivery);
  const { actionId } = await step(owner, 'sale', { ...goods, 'Kg sold': '160' });
  await step(owner, 'release-order', { ...goods, 'Ordered kg': '160', 'Sale ID': actionId });
  // The 160 kg came without bags, so these three were never in stock and there is nothing to take
  // them from.
  await step(owner, 'release-fulfil', { 'Release ref': 'RO-0001', 'Released kg': '120', 'Bag count': '3' });
  await step(owner, 'parchment-intake', { ...delivery, 'Bag count': '5' });
  await step(owner, 'release-fulfil', { 'Release ref': 'RO-0001', 'Released kg': '40', 'Bag count': '1' });
  const { clean } = stockLedger(owner.context, '1901', '2200', () => true);
  // All of the first delivery has gone and the second is untouched: its 160 kg in its own five
  // bags.
  expect(clean).toMatchObject([{ closingKg: 160, closingBags: 5 }]);
});

test('an old shortage stops no new record, though both are of one moment', async () => {
  const owner = await testCompany();
  // Only Date is faked, so timers and promises run as usual. The clock stands still, which gives
  // all records one time and leaves only their order to tell them apart.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const delivery = { Batch: 'B', Farmer: 'Asha', 'Product form': 'green', 'Parchment kg': '100' };
  await step(owner, 'parchment-intake', delivery);
  const { actionId, details } = await step(owner, 'sale', { Buyer: 'Taylor', 'Kg sold': '100' });
  // Written straight to the store, past the rules, because an amendment to 120 of 100 kg would be
  // refused. This makes the old shortage of 20 kg.
  actionRecords.update(owner.context, actionId, { details: { ...details, 'Kg sold': '120' } });
  const { actionId: second } = await step(owner, 'parchment-intake', delivery);
  // The new delivery counts as 100 kg and not as 80: 101 is refused and 100 passes.
  await refusedAs(step(owner, 'sale', { Buyer: 'Taylor', 'Kg sold': '101' }), 'insufficient_stock');
  await step(owner, 'sale', { Buyer: 'Taylor', 'Kg sold': '100' });
  // The coffee of the second delivery has been sold, so the delivery cannot be cancelled any more.
  await refusedAs(amend(owner, second), 'apply_failed');
});

test('a grower whose name is corrected keeps deliveries, advances and payments', async () => {
  const owner = await testCompany();
  const { actionId } = await step(owner, 'farmer', { 'Farmer name': 'Asha Mushi' });
  const consigned = { Farmer: 'Asha Mushi', Batch: 'B', 'Settlement type': 'consignment' };
  await step(owner, 'parchment-intake', { ...consigned, 'Parchment kg': '600' });
  const settlement = await step(owner, 'consignment-settlement', { Batch: 'B', 'Sale revenue (TZS)': '900000' });
  await step(owner, 'farmer-advance', { Farmer: 'Asha Mushi', 'Amount (TZS)': '300000' });

  await amend(owner, actionId, { 'Farmer name': 'Asha Mushy' });
  // Worked out again after the grower was renamed, so the delivery has to be found under the new
  // name.
  await amend(owner, settlement.actionId, { 'Sale revenue (TZS)': '800000' });
  await step(owner, 'parchment-intake', { Farmer: 'Asha Mushy', 'Parchment kg': '100', [PRICE]: '4000' });
  // The settlement pays its corrected 800,000 whole, as the loan was made after it. The later
  // delivery is worth 400,000 and keeps back the 300,000, which pays 100,000 and clears the
  // advance.
  expect(booked(owner)).toEqual([800_000, 100_000]);
  expect(accountBalance(owner.context, ACCOUNT.supplierAdvances)).toBe(0);
});

test('a grower who is registered under another one’s name by a slip gets none of his deliveries', async () => {
  const owner = await testCompany();
  const deliver = (Farmer: string) =>
    step(owner, 'parchment-intake', { Farmer, Batch: Farmer, 'Parchment kg': '100', [PRICE]: '4000' });
  await deliver('Juma Khamis');
  // A grower of his own, who has delivered but is not registered. The slip below gives the
  // registered one his name.
  await deliver('Jumanne Khamis');
  const { actionId } = await step(owner, 'farmer', { 'Farmer name': 'Juma Khamis' });
  await amend(owner, actionId, { 'Farmer name': 'Jumanne Khamis' });
  const { actions } = await owner.api.get<{ actions: ManufacturingAction[] }>('/api/manufacturing/actions');
  // A record without a grower adds nothing to the list. Both names must survive: the correction
  // may not fold the two growers into one.
  const growers = actions.flatMap(({ details }) => details['Farmer'] ?? []);
  expect(new Set(growers)).toEqual(new Set(['Juma Khamis', 'Jumanne Khamis']));
});

test('growers get a second payment but none twice, a sale is priced and dispatched once, and a warehouse manager sees no amount', async () => {
  const owner = await testCompany();
  const consigned = { Batch: 'B', 'Settlement type': 'consignment', 'Product form': 'green' };
  await step(owner, 'parchment-intake', { ...consigned, Farmer: 'Asha', 'Parchment kg': '600' });
  await step(owner, 'parchment-intake', { ...consigned, Farmer: 'Juma', 'Parchment kg': '400' });
  const settlement = {
    Batch: 'B',
    'Sale revenue (TZS)': '5000000',
    'Buyer costs (TZS)': '500000',
    'Buyer margin (TZS)': '500000',
  };
  await step(owner, 'consignment-settlement', settlement);
  // The very same settlement is taken for a repeat. The next one has another revenue and goes
  // through as a second payment.
  await refusedAs(step(owner, 'consignment-settlement', settlement), 'already_settled');
  await step(owner, 'consignment-settlement', { Batch: 'B', 'Sale revenue (TZS)': '1000000' });

  const { actionId } = await step(owner, 'sale', { Buyer: 'Taylor', 'Kg sold': '300' });
  const price = ({ api }: SignedIn) => api.post(`${COFFEE}/sale/price`, { actionId, pricePerKg: 10_000 });
  const keeper = withRole(owner, 'warehouse_manager');
  await refusedAs(price(keeper), 'role_required');
  await price(owner);
  await refusedAs(price(owner), 'already_priced');
  await step(owner, 'release-order', { Buyer: 'Taylor', 'Ordered kg': '300', 'Sale ID': actionId });
  await step(keeper, 'release-fulfil', { 'Release ref': 'RO-0001', 'Released kg': '300' });
  // 5,000,000 less costs and margin is 4,000,000, shared 600 to 400 as 2,400,000 and 1,600,000.
  // The second settlement shares 1,000,000 the same way, and the sale is 300 x 10,000. Sale and
  // shipment together take the 300 kg once, from 1000 to 700.
  expect([booked(owner), held(owner)]).toEqual([
    [2_400_000, 1_600_000, 600_000, 400_000, 3_000_000],
    [0, 700],
  ]);
  const { actions } = await keeper.api.get<{ actions: ManufacturingAction[] }>('/api/manufacturing/actions');
  // The keeper gets the records, but no field with (TZS) in its name and none of the payout
  // figures.
  expect(JSON.stringify(actions.map(({ details }) => details))).not.toMatch(/\(TZS\)|payout/i);
});

test('roles and scope hold on the server', async () => {
  const { owner, milling } = await works();
  // The second member holds a role key that no rule and no custom role defines, as if the role had
  // been deleted since.
  const [miller, orphan] = [withRole(owner, 'production'), withRole(owner, 'coffee_deleted')];
  const certify = ({ api }: SignedIn, decision: string) =>
    api.post(`${COFFEE}/actions/certify`, { actionId: milling.actionId, decision });
  await refusedAs(certify(miller, 'certified'), 'role_required');
  await refusedAs(certify(owner, 'returned'), 'remarks_required');
  await refusedAs(miller.api.put(`${COFFEE}/settings`, { settings: {} }), 'role_required');
  await refusedAs(record(miller, 'expense-record', { 'Expense type': 'Rent', Amount: '5' }), 'permission_denied');
  // The log is no coffee step. It is open to a member who has a coffee role that may record it.
  await record(miller, 'log-breakdown', { Equipment: 'Huller', Issue: 'Belt' });
  await refusedAs(step(orphan, 'farmer', { 'Farmer name': 'Asha' }), 'role_required');
  await refusedAs(record(orphan, 'of-no-mode', {}), 'role_required');
  // Reading is not refused but empty, unlike recording, which gives an error.
  expect(await orphan.api.get('/api/manufacturing/actions?type=coffee-milling')).toEqual({ actions: [] });
  // With the sale as the only step in scope even the owner is refused, and with the code for the
  // scope, not for the role.
  await owner.api.put(`${COFFEE}/settings`, { settings: { enabledScope: ['coffee-sale'] } });
  await refusedAs(step(owner, 'cupping', { Batch: 'CB-0001', Score: '84' }), 'step_switched_off');
});

test('a role of one mode opens nothing of the other, and a custom role corrects records only with that right', async () => {
  const { owner, intake } = await works();
  const operator = withRole(owner, 'crushing_production_manager');
  await refusedAs(step(operator, 'farmer', { 'Farmer name': 'Asha' }), 'role_required');
  expect(await operator.api.get('/api/manufacturing/actions?type=coffee-milling')).toEqual({ actions: [] });
  await refusedAs(record(withRole(owner, 'operations_in_charge'), 'crushing-blast', {}), 'role_required');
  await step(withRole(owner, 'cashier'), 'farmer', { 'Farmer name': 'Asha' });

  const clerk = { label: 'Clerk', tabs: ['coffee-intake'] };
  // The two roles open the same tab and differ only in the right to amend, so that right alone
  // explains the different answers.
  const customRoles = [
    { ...clerk, key: 'coffee_clerk', permissions: [] },
    { ...clerk, key: 'coffee_head', permissions: ['manufacturing.record.amend'] },
  ];
  await owner.api.put(`${COFFEE}/settings`, { settings: { customRoles } });
  const ask = ({ api }: SignedIn) =>
    api.post('/api/manufacturing/amendments', {
      targetKind: 'action',
      targetId: intake.actionId,
      changeKind: 'void',
      reason: 'Typed twice',
    });
  const member = withRole(owner, 'coffee_clerk');
  await refusedAs(ask(member), 'role_required');
  expect(await member.api.get('/api/manufacturing/amendments')).toMatchObject({ canRequest: false });
  // The request is accepted but does not take effect by itself, whereas the owner's own amendments
  // in the other tests apply at once.
  expect(await ask(withRole(owner, 'coffee_head'))).toMatchObject({ applied: false });
});

test('a correction of a sale on credit keeps what the buyer has paid on it since', async () => {
  const { owner } = await works();
  const sale = { Batch: 'CB-0001', Stage: 'Green', Buyer: 'Tylor', 'Kg sold': '100', [PRICE]: '5000' };
  const { actionId: targetId } = await step(owner, 'sale', sale);
  const invoices = () => documents.list(owner.context, { documentType: 'invoice' });
  await owner.api.post(`/api/accounting/invoices/${invoices()[0]?.invoiceId}/pay`, { paidAmount: 200_000 });

  const edit = { targetKind: 'action', targetId, changeKind: 'edit', reason: 'Misspelt' };
  await owner.api.post('/api/manufacturing/amendments', { ...edit, patch: { Buyer: 'Taylor' } });
  // 100 kg at 5000 are 500,000, and 200,000 has been paid. The new name must not reset the
  // invoice, so 300,000 stays open.
  expect(invoices()).toMatchObject([{ customerName: 'Taylor', status: 'partially_paid', outstandingAmount: 300_000 }]);
  // 30 kg would be worth 150,000, less than the 200,000 already paid, so the correction is refused
  // until that payment is gone.
  const lower = owner.api.post('/api/manufacturing/amendments', { ...edit, patch: { 'Kg sold': '30' } });
  await expect(lower).rejects.toThrow(/Delete that payment in Accounting/);
});

test('a correction leaves the weights that it does not concern as they were', async () => {
  const { owner } = await works();
  const detailsOf = ({ actionId }: ManufacturingAction) => actionRecords.get(owner.context, actionId).details;
  const batch = { Batch: 'CB-0001' };
  await owner.api.put(`${COFFEE}/settings`, { settings: { bagStandards: [{ name: 'Jute', netKg: 60, tareKg: 1 }] } });
  const bagging = await step(owner, 'bagging', { ...batch, 'Bag standard': 'Jute', 'Bag count': '10' });
  await amend(owner, bagging.actionId, { 'Net kg': '590' });
  await amend(owner, bagging.actionId, { Grade: 'AA' });
  // Ten Jute bags would weigh 600 kg by the standard. The 590 was typed by hand, and a change of
  // grade must not bring back the 600.
  expect(detailsOf(bagging)).toMatchObject({ Grade: 'AA', 'Net kg': 590 });

  const handOff = await step(owner, 'custody-handoff', { ...batch, 'Handed to': 'Prot', 'Bag count': '5' });
  const redry = await step(owner, 'redry', { ...batch, 'Parchment kg in': '100', 'Parchment kg out': '105' });
  await amend(owner, redry.actionId, { Notes: 'Rained on' });
  // The parchment came out heavier than it went in, so the loss is negative, and a change of notes
  // leaves it so.
  expect(detailsOf(redry)).toMatchObject({ Notes: 'Rained on', 'Weight loss kg': -5 });
  // Changes the average weight of a bag for the batch. The hand-off took five bags at 59 kg, 295
  // in all, and has to keep that when only the receiver's name is corrected.
  await step(owner, 'bagging', { ...batch, 'Net kg': '100', 'Bag count': '2' });
  await amend(owner, handOff.actionId, { 'Handed to': 'Port' });
  expect(detailsOf(handOff)).toMatchObject({ 'Handed to': 'Port', 'Net kg': 295 });

  await amend(owner, bagging.actionId, { 'Bag count': '9' });
  // The bag count does concern the weight, so here it is worked out again: 9 x 60 = 540.
  expect(detailsOf(bagging)).toMatchObject({ 'Net kg': 540 });
});

test('a second grower of one name is told apart by the village', async () => {
  const { owner } = await works();
  const asha = await step(owner, 'farmer', { 'Farmer name': 'Asha' });
  // Case and spaces at the end do not make another name.
  await refusedAs(step(owner, 'farmer', { 'Farmer name': 'asha ' }), 'farmer_name_taken');
  await step(owner, 'farmer', { 'Farmer name': 'Asha (Kibosho)' });
  // Saving the grower again under the same name must not count as a clash with itself.
  await amend(owner, asha.actionId, { Phone: '0713555666' });
  await refusedAs(amend(owner, asha.actionId, { 'Farmer name': 'Asha (Kibosho)' }), 'apply_failed');
});

test('a release order that a sale names is neither renumbered nor cancelled', async () => {
  const { owner } = await works();
  const order = await step(owner, 'release-order', { Buyer: 'Taylor', 'Ordered kg': '300' });
  const sale = await step(owner, 'sale', { Buyer: 'Taylor', 'Kg sold': '300', 'Release ref': 'RO-0001' });
  // The sale refers to the order by its number, so a new number would leave that reference
  // pointing at nothing.
  await refusedAs(amend(owner, order.actionId, { 'Release ref': 'RO-7' }), 'apply_failed');
  await refusedAs(amend(owner, order.actionId), 'apply_failed');
  await amend(owner, order.actionId, { 'Ordered kg': '350' });
  // Once the sale is cancelled nothing names the order, and it can be cancelled too. The other way
  // round is refused.
  await amend(owner, sale.actionId);
  await amend(owner, order.actionId);
});

test('coffee that was sold and shipped leaves once, also when its order is corrected to name the later sale', async () => {
  const { owner } = await works();
  const [, before = 0] = held(owner);
  const order = await step(owner, 'release-order', { Buyer: 'Taylor', 'Ordered kg': '100' });
  const sale = await step(owner, 'sale', { Buyer: 'Taylor', 'Kg sold': '100' });
  await step(owner, 'release-fulfil', { 'Release ref': 'RO-0001', 'Released kg': '100' });
  // Nothing ties the order to the sale yet, so the 100 kg sold and the 100 kg shipped count as
  // different coffee.
  expect(held(owner)[1]).toBe(before - 200);
  await amend(owner, order.actionId, { 'Sale ID': sale.actionId });
  // Once the order names the sale, the shipment is the delivery of that same coffee, and 100 kg
  // come back into stock.
  expect(held(owner)[1]).toBe(before - 100);
});
