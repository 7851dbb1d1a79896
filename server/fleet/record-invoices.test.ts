/*
 * Drives fleet records through the API of a test company and checks what becomes of their invoices
 * when the records change afterwards. The tests get their tools from `openOffice`, directly or
 * through `paidTrip` and `paidJob`, which also bill and pay the work. The usual path is to add a
 * record, request its invoice, perhaps pay it, and then change or cancel the record. The outcome
 * is read from the stored document, the notices on the record and the client's ledger balance. The
 * order matters, because a payment or a credit decides whether an invoice may still follow its
 * record.
 */
import { expect, it } from 'vitest';
import { readIn } from '#contract/both-languages.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { ledgerBalance } from '#contract/fleet/clearing/charge-rules.ts';
import type { FleetReport } from '#contract/fleet/fleet-report.ts';
import {
  modeForRecord,
  RECORD_TYPES,
  recordId as idOf,
  type RecordOf,
  type RecordType,
} from '#contract/fleet/record-types.ts';
import type { ModuleLink } from '#contract/fleet/register-requests.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import { companies } from '#server/platform/company/members.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { activities, moduleLinks, recordsOf } from './fleet-store.ts';

/**
 * The helpers share one company: `api` goes through the routes as a user would, while `context`
 * lets a test read and write the stores directly.
 */
async function openOffice() {
  const { api, context } = await testCompany();
  const customer = async (displayName: string) =>
    (await api.post<{ customerId: string }>('/api/accounting/customers', { displayName })).customerId;
  // `RECORD_TYPES` gives both the path and the name of the id field, so one helper serves all
  // record types.
  const change = (type: RecordType, recordId: string, fields: object) =>
    api.post(`/api${RECORD_TYPES[type].path}/update`, { [RECORD_TYPES[type].id]: recordId, ...fields });
  // Asks for an invoice with a single line of quantity 1, so `unitPrice` is also the amount
  // requested. `more` is spread last, so a customer given there wins over the default name.
  const ask = (recordType: RecordType, recordId: string, unitPrice: number, more: object = {}) =>
    api.post<{ invoiceId: string; outcome: string }>('/api/tarvolt360/accounting/invoice-requests', {
      mode: modeForRecord(recordType),
      recordType,
      recordId,
      sourceReference: 'Work',
      customerName: 'Juma Hassan',
      lines: [{ description: 'Work', quantity: 1, unitPrice }],
      ...more,
    });
  return {
    api,
    context,
    customer,
    change,
    ask,
    add: <Type extends RecordType>(type: Type, fields: object) =>
      api.post<RecordOf<Type>>(`/api${RECORD_TYPES[type].path}`, fields),
    move: (recordType: RecordType, recordId: string, status: string) =>
      api.post('/api/tarvolt360/records/transition', { recordType, recordId, status }),
    pay: (invoiceId: string, paidAmount: number) =>
      api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount }),
    // Keeps the notices about an invoice that was left as it is, in English, and cuts off the
    // first word with its space. The expected texts in the tests therefore begin at the second
    // word.
    notices: (recordId: string) =>
      activities
        .list(context, { recordId, eventName: 'invoice_unchanged' })
        .map(({ summary = '' }) => readIn('en', summary).replace(/^\S+ /u, '')),
  };
}

/**
 * Leaves a trip whose invoice of 300,000 is paid in full. `invoice` is a function so that every
 * call reads the document afresh, after whatever the test has changed.
 */
async function paidTrip() {
  const office = await openOffice();
  const { tripId } = await office.add('trip', { customerName: 'Juma Hassan', incomeAmount: 300_000 });
  const { invoiceId } = await office.ask('trip', tripId, 300_000);
  await office.pay(invoiceId, 300_000);
  return { ...office, tripId, invoiceId, invoice: () => documents.get(office.context, invoiceId) };
}

it('bills what was added to paid work on the same invoice, once it is requested', async () => {
  const { change, ask, notices, tripId, invoiceId, invoice } = await paidTrip();
  // Raising the price leaves a notice; the added amount reaches the invoice with the request that
  // follows.
  await change('trip', tripId, { incomeAmount: 500_000 });
  expect(notices(tripId)).toEqual(['does not have this yet. “Request invoice” adds it.']);
  expect(await ask('trip', tripId, 500_000)).toMatchObject({ invoiceId, outcome: 'updated' });
  // The payment of 300,000 stays on the invoice, so 500,000 - 300,000 = 200,000 is outstanding.
  expect(invoice()).toMatchObject({ totalAmount: 500_000, paidAmount: 300_000, outstandingAmount: 200_000 });
  // Asking again for the same amount must neither raise a second invoice nor add to the first.
  expect(await ask('trip', tripId, 500_000)).toMatchObject({ invoiceId, outcome: 'unchanged' });
});

it.each([
  ['a price below what was paid', (office) => office.change('trip', office.tripId, { incomeAmount: 200_000 })],
  [
    'an invoice that was edited by hand',
    async ({ api, change, invoiceId, tripId }) => {
      // The edit brings the invoice to 310,000, which no longer matches the 300,000 that the trip
      // asked for.
      const lines = [{ description: 'Agreed', quantity: 1, unitPrice: 310_000, taxRate: 0 }];
      await api.put(`/api/accounting/invoices/${invoiceId}`, { lines });
      await change('trip', tripId, { incomeAmount: 400_000 });
    },
  ],
  [
    'a month that was locked meanwhile',
    async ({ context, change, tripId }) => {
      // A lock dated tomorrow also covers today, the day on which the invoice was made.
      transactionLock.merge(context, { date: addDays(today(), 1) });
      await change('trip', tripId, { incomeAmount: 400_000 });
    },
  ],
] satisfies [string, (office: Awaited<ReturnType<typeof paidTrip>>) => Promise<unknown>][])(
  'sends to Accounting for %s, and saves the record all the same',
  async (_case, act) => {
    const office = await paidTrip();
    await act(office);
    const { notices, tripId, ask, context } = office;
    expect(notices(tripId)).toEqual(['keeps its amount. Correct it in Accounting.']);
    // The amount is read back from the store, so the request asks for what the record now holds:
    // 200,000 in the first case and 400,000 in the other two.
    const { incomeAmount = 0 } = recordsOf('trip').get(context, tripId);
    await expect(ask('trip', tripId, incomeAmount)).rejects.toMatchObject({ error: 'invoice_kept' });
  },
);

it('says nothing of an invoice that has what its record has', async () => {
  const { api, add, ask, change, move, notices, tripId, invoiceId } = await paidTrip();
  // The rise to 500,000 leaves one notice. The return to 300,000 matches the invoice again and
  // adds none.
  for (const incomeAmount of [500_000, 300_000]) await change('trip', tripId, { incomeAmount });
  expect(notices(tripId)).toEqual(['does not have this yet. “Request invoice” adds it.']);

  const credit = (linkedDocumentId: string, unitPrice: number) => {
    const lines = [{ description: 'Less', quantity: 1, unitPrice, taxRate: 0 }];
    return api.post('/api/accounting/invoices', { documentType: 'credit_note', linkedDocumentId, lines });
  };
  // The invoice less its credit is 300,000 - 50,000 = 250,000, which is the new price, so there is
  // nothing to bill.
  await credit(invoiceId, 50_000);
  await change('trip', tripId, { incomeAmount: 250_000 });
  expect(await ask('trip', tripId, 250_000)).toMatchObject({ invoiceId, outcome: 'unchanged' });
  // With the second credit nothing is left of the invoice, so cancelling the trip adds no notice.
  // The one that is counted dates from the rise to 500,000.
  await credit(invoiceId, 250_000);
  await move('trip', tripId, 'cancelled');
  expect(notices(tripId)).toHaveLength(1);

  const { clearingJobId } = await add('clearing_job', { clientName: 'Juma Hassan', chargeAmount: 300_000 });
  await ask('clearing_job', clearingJobId, 300_000);
  const { chargeId } = await add('clearing_charge', { clearingJobId, chargeName: 'Storage', unitAmount: 50_000 });
  // Adding the charge and cancelling it again must leave one notice between them, not one for each
  // step.
  await change('clearing_charge', chargeId, { status: 'cancelled' });
  expect(notices(clearingJobId)).toHaveLength(1);
});

it('bills a record anew whose invoice went to the wrong customer and was credited in full', async () => {
  const { api, add, ask, change, notices, context } = await openOffice();
  const credit = (linkedDocumentId: string) =>
    api.post('/api/accounting/invoices', { documentType: 'credit_note', linkedDocumentId, totalAmount: 300_000 });
  const { tripId } = await add('trip', { customerName: 'Juma Hassan', incomeAmount: 300_000 });
  const wrong = await ask('trip', tripId, 300_000);
  // The credit covers the whole 300,000, so the first invoice bills nothing any more and the trip
  // is free to be billed to someone else.
  await credit(wrong.invoiceId);
  await change('trip', tripId, { customerName: 'Asha Mtoi' });
  expect(notices(tripId)).toEqual(['does not have this yet. “Request invoice” adds it.']);
  const right = await ask('trip', tripId, 300_000, { customerName: 'Asha Mtoi' });
  // The outcome is `raised`, not `updated`: the credited invoice stays with the wrong customer,
  // and a second one is made.
  expect(right.outcome).toBe('raised');
  expect(documents.get(context, right.invoiceId)).toMatchObject({ customerName: 'Asha Mtoi', totalAmount: 300_000 });
  // This request carries the default name, Juma Hassan, and still finds the invoice made out to
  // Asha Mtoi instead of raising a third.
  expect(await ask('trip', tripId, 300_000)).toMatchObject({ invoiceId: right.invoiceId, outcome: 'unchanged' });
  // Two invoices and a credit of 300,000 each must count as one earning: 300,000 - 300,000 +
  // 300,000.
  expect(recordsOf('trip').get(context, tripId).earnedAmount).toBe(300_000);

  const { clearingJobId } = await add('clearing_job', { clientName: 'Juma Hassan' });
  await add('clearing_charge', { clearingJobId, chargeName: 'Agency fee', unitAmount: 300_000 });
  const owed = () => ledgerBalance(recordsOf('client_ledger_entry').list(context, { clearingJobId }));
  // The ledger of a job follows the same path: the full credit brings the client's balance to 0,
  // and the new invoice brings it back to 300,000.
  await credit((await ask('clearing_job', clearingJobId, 300_000)).invoiceId);
  expect(owed()).toBe(0);
  await ask('clearing_job', clearingJobId, 300_000);
  expect(owed()).toBe(300_000);
});

it('takes a charge off the client once it turns out to be a cost of the agency', async () => {
  const { add, ask, change, pay, notices, context } = await openOffice();
  const { clearingJobId } = await add('clearing_job', { clientName: 'Juma Hassan' });
  // Bills a charge by itself, pays it if `payment` is above zero, and then turns it into an
  // expense. Both calls use the same job, but each makes its own charge and invoice, so the
  // results don't mix.
  const invoiceCharge = async (payment: number) => {
    const charge = { clearingJobId, chargeName: 'Airtime', unitAmount: 20_000 };
    const { chargeId } = await add('clearing_charge', charge);
    const { invoiceId } = await ask('clearing_charge', chargeId, 20_000);
    if (payment > 0) await pay(invoiceId, payment);
    await change('clearing_charge', chargeId, { chargeType: 'expense' });
    return [documents.get(context, invoiceId).status, notices(chargeId)];
  };
  // An unpaid invoice can be voided without a word. A paid one keeps its status, and the notice
  // sends the user to Accounting.
  expect(await invoiceCharge(0)).toEqual(['voided', []]);
  expect(await invoiceCharge(20_000)).toEqual(['paid', ['keeps its amount. Correct it in Accounting.']]);
});

it('counts as revenue what Accounting has on the invoice of a trip: free of VAT, at a new price, less a credit', async () => {
  const { api, context, add, ask } = await openOffice();
  // The VAT number is set before the invoice is requested, so the price of the trip is taken to
  // include VAT: 1,180,000 / 1.18 = 1,000,000 of revenue.
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const { tripId } = await add('trip', {
    incomeAmount: 1_180_000,
    customerName: 'Katanga Minerals',
    status: 'completed',
  });
  // The period begins and ends today. Without a summary this gives `undefined`, which fails the
  // comparison instead of passing for zero.
  const revenue = async () => {
    const period = `from=${today()}&to=${today()}`;
    const { summary } = await api.get<FleetReport>(`/api/tarvolt360/reports/fleet-financial?${period}`);
    return summary?.grossRevenue;
  };
  const { invoiceId } = await ask('trip', tripId, 1_180_000);
  expect(await revenue()).toBe(1_000_000);

  const [line] = documents.get(context, invoiceId).lines;
  // The line is kept but for its price and tax, so 500 USD at a rate of 2,600 makes 1,300,000 with
  // no VAT to take off.
  const abroad = { currencyCode: 'USD', exchangeRate: 2600, lines: [{ ...line, unitPrice: 500, taxRate: 0 }] };
  await api.put(`/api/accounting/invoices/${invoiceId}`, abroad);
  expect(await revenue()).toBe(1_300_000);
  // The change made in Accounting flows back to the trip, whose own price was 1,180,000.
  expect(recordsOf('trip').get(context, tripId).incomeAmount).toBe(1_300_000);
  // The credit is 50 USD at the same rate, or 130,000, which leaves 1,300,000 - 130,000 =
  // 1,170,000 of revenue.
  const spoilt = { lines: [{ description: 'Wet bags', quantity: 1, unitPrice: 50, taxRate: 0 }] };
  const credit = { documentType: 'credit_note', linkedDocumentId: invoiceId, currencyCode: 'USD', exchangeRate: 2600 };
  await api.post('/api/accounting/invoices', { ...credit, ...spoilt });
  expect(await revenue()).toBe(1_170_000);
});

it('voids the invoice of cancelled work, and says so where it was paid', async () => {
  const { add, ask, move, notices, context, tripId, invoice } = await paidTrip();
  await move('trip', tripId, 'cancelled');
  // A paid invoice outlives the cancelled trip, since money was received on it. The unpaid one
  // below is voided, and no notice is needed.
  expect([invoice().status, notices(tripId)]).toEqual(['paid', ['still stands. Credit it in Accounting.']]);
  const unpaid = await add('trip', { customerName: 'Juma Hassan', incomeAmount: 70_000 });
  const { invoiceId } = await ask('trip', unpaid.tripId, 70_000);
  await move('trip', unpaid.tripId, 'cancelled');
  expect([documents.get(context, invoiceId).status, notices(unpaid.tripId)]).toEqual(['voided', []]);
});

it.each([
  ['rental_booking', 'rental_extra', 'bookingId'],
  ['clearing_job', 'clearing_charge', 'clearingJobId'],
] as const)('names each part that is still owed when a %s is cancelled', async (type, part, parent) => {
  const { add, ask, move, pay, notices, context } = await openOffice();
  const { vehicleId } = await add('vehicle', { plateNumber: 'T 529 ECD' });
  // The same fields go to both record types: a booking names its customer, a job its client. The
  // vehicle and the dates are there for the booking.
  const customer = { customerName: 'Juma Hassan', clientName: 'Juma Hassan' };
  const hire = { vehicleId, pickupAt: today(), returnAt: addDays(today(), 3) };
  const recordId = idOf(await add(type, { ...customer, ...hire }), type);
  const { invoiceId } = await ask(type, recordId, 300_000);
  // Requests the invoice for the part itself, not for its parent, so that every part has a
  // document of its own beside the parent's.
  const invoicePart = async (unitAmount: number) => {
    const saved = await add(part, { [parent]: recordId, name: 'Seat', chargeName: 'Seat', unitAmount });
    return (await ask(part, idOf(saved, part), unitAmount)).invoiceId;
  };
  const [owed, paid] = [await invoicePart(30_000), await invoicePart(20_000)];
  await pay(paid, 20_000);
  // Earlier steps may have left notices of their own, so only those that come after the
  // cancellation are compared.
  const earlier = notices(recordId).length;
  await move(type, recordId, 'cancelled');
  // One notice is expected, for the part of 30,000. The part of 20,000 is paid and so not owed.
  expect(notices(recordId).slice(earlier)).toEqual(['is still owed. If it is not due, credit it in Accounting.']);
  const statuses = [invoiceId, owed, paid].map((id) => documents.get(context, id).status);
  // Cancelling voids the invoice of the parent but leaves those of its parts alone: one is still
  // `sent`, the other `paid`.
  expect(statuses).toEqual(['voided', 'sent', 'paid']);
});

it('tells what a cancelled job leaves on the account of its client', async () => {
  const { add, ask, change, move, notices, context } = await openOffice();
  const { clearingJobId } = await add('clearing_job', { clientName: 'Juma Hassan' });
  const { chargeId } = await add('clearing_charge', { clearingJobId, chargeName: 'Agency fee', unitAmount: 200_000 });
  await ask('clearing_job', clearingJobId, 200_000);
  await move('clearing_job', clearingJobId, 'cancelled');
  // Cancelling the job does not cancel its charges, so the agency fee of 200,000 stays in the
  // ledger until it is cancelled by itself below.
  expect(notices(clearingJobId)).toEqual([
    'of TSh 200,000 stay on the client’s account. Cancel those that are not due.',
  ]);
  await change('clearing_charge', chargeId, { status: 'cancelled' });
  expect(ledgerBalance(recordsOf('client_ledger_entry').list(context, { clearingJobId }))).toBe(0);
});

it('sends a charge that comes after a credited invoice to one of its own', async () => {
  const { api, add, ask, notices } = await openOffice();
  const { clearingJobId } = await add('clearing_job', { clientName: 'Juma Hassan', chargeAmount: 300_000 });
  const { invoiceId } = await ask('clearing_job', clearingJobId, 300_000);
  const lines = [{ description: 'Too much', quantity: 1, unitPrice: 50_000, taxRate: 0 }];
  // The credit covers 50,000 of 300,000. Even a partial credit closes the invoice to further
  // charges, so the scanner charge can't be added to it.
  await api.post('/api/accounting/invoices', { documentType: 'credit_note', linkedDocumentId: invoiceId, lines });
  const charge = { clearingJobId, chargeName: 'Scanner', unitAmount: 40_000 };
  const { chargeId } = await add('clearing_charge', charge);
  expect(notices(clearingJobId)).toEqual([
    'can no longer change. Open the new charge, and choose “Request invoice” there.',
  ]);
  // Requested on the charge instead of the job, the 40,000 goes on a new invoice.
  expect(await ask('clearing_charge', chargeId, 40_000)).toMatchObject({ outcome: 'raised' });
});

it('moves an unpaid invoice to the right one of two namesakes, and leaves a paid one', async () => {
  const { add, ask, change, customer, pay, notices, context } = await openOffice();
  const [first, second] = [await customer('Juma Hassan'), await customer('Juma Hassan (Tanga)')];
  const bookFor = async (payment: number) => {
    const trip = { customerId: first, customerName: 'Juma Hassan', incomeAmount: 300_000 };
    const { tripId } = await add('trip', trip);
    const { invoiceId } = await ask('trip', tripId, 300_000, { customerId: first });
    if (payment > 0) await pay(invoiceId, payment);
    // The name stays the same and only the id changes, so the invoice has to follow the id. A
    // comparison of names would see no change here.
    await change('trip', tripId, { customerId: second, customerName: 'Juma Hassan' });
    return [documents.get(context, invoiceId).customerId, notices(tripId)];
  };
  expect(await bookFor(0)).toEqual([second, []]);
  // A part payment of 1,000 on 300,000 is enough to keep the invoice with the first customer.
  expect(await bookFor(1000)).toEqual([first, ['stays with Juma Hassan. Correct it in Accounting.']]);
});

it.each([
  ['rental_booking', 'damage_record', 'bookingId'],
  ['clearing_job', 'clearing_charge', 'clearingJobId'],
] as const)(
  'moves the invoice of a part that was typed under the wrong %s to whoever owes it',
  async (type, part, parent) => {
    const { add, ask, change, customer, context } = await openOffice();
    const { vehicleId } = await add('vehicle', { plateNumber: 'T 529 ECD' });
    // Makes a customer and a record that names it in the fields of both types. The two hires use
    // one vehicle, so `daysAhead` keeps them apart: the first runs from day 1 to day 2, the second
    // from day 3 to day 4.
    const recordFor = async (name: string, daysAhead: number) => {
      const customerId = await customer(name);
      const whom = { customerId, customerName: name, clientId: customerId, clientName: name };
      const hire = { vehicleId, pickupAt: addDays(today(), daysAhead), returnAt: addDays(today(), daysAhead + 1) };
      return [idOf(await add(type, { ...whom, ...hire }), type), customerId] as const;
    };
    const [wrong] = await recordFor('Juma Hassan', 1);
    const [right, rightCustomer] = await recordFor('Asha Mtoi', 3);
    // Holds the price fields of both parts: the damage has `customerChargeAmount`, the clearing
    // charge has `unitAmount`.
    const price = { description: 'Door', customerChargeAmount: 60_000, chargeName: 'Scanner', unitAmount: 60_000 };
    const partId = idOf(await add(part, { [parent]: wrong, ...price }), part);
    const { invoiceId } = await ask(part, partId, 60_000);
    // Only the parent changes. The part names no customer itself, so the invoice must take its new
    // one from the right booking or job.
    await change(part, partId, { [parent]: right });
    expect(documents.get(context, invoiceId)).toMatchObject({ customerId: rightCustomer, customerName: 'Asha Mtoi' });
  },
);

it('tells what the invoice of a hire lacks when a damage is priced later, moved there or no longer waived', async () => {
  const { api, context, add, ask, change, move, notices } = await openOffice();
  const { vehicleId } = await add('vehicle', { plateNumber: 'T 529 ECD' });
  const hire = (daysAhead: number) => ({
    vehicleId,
    customerName: 'Juma Hassan',
    pickupAt: addDays(today(), daysAhead),
    returnAt: addDays(today(), daysAhead + 1),
  });
  const { bookingId } = await add('rental_booking', hire(1));
  await ask('rental_booking', bookingId, 300_000);
  const { damageId } = await add('damage_record', { bookingId, description: 'Door' });
  // A damage without a price adds nothing to bill, so there is no notice yet.
  expect(notices(damageId)).toEqual([]);
  await change('damage_record', damageId, { customerChargeAmount: 60_000 });
  const other = await add('rental_booking', hire(3));
  const misplaced = { bookingId: other.bookingId, description: 'Lamp', customerChargeAmount: 20_000 };
  const lamp = await add('damage_record', misplaced);
  // The lamp was priced under the other booking, which has no invoice. Its notice comes with the
  // move to the booking that was invoiced.
  await change('damage_record', lamp.damageId, { bookingId });
  const lacking = ['does not have this. “Request invoice” on the booking BK-0001 bills it.'];
  expect([notices(damageId), notices(lamp.damageId)]).toEqual([lacking, lacking]);
  const { invoiceId } = await ask('damage_record', damageId, 60_000);
  // Waiving the damage takes back its own invoice, so charging it again leaves it unbilled and the
  // same notice appears a second time.
  for (const status of ['waived', 'charged']) await move('damage_record', damageId, status);
  expect(notices(damageId)).toEqual([...lacking, ...lacking]);
  // The page bills what has no invoice that stands.
  const { integrationRefs } = await api.get<{ integrationRefs: ModuleLink[] }>('/api/tarvolt360/integration-refs');
  const { referenceNumber } = documents.get(context, invoiceId);
  // The links from this route carry the reference number of the invoice as `targetId`, while the
  // stored links that `forget` looks up carry its id.
  expect(integrationRefs.find(({ targetId }) => targetId === referenceNumber)?.status).toBe('void');
});

it('takes a charge that was typed under the wrong job off its invoice, and tells what the right one lacks', async () => {
  const { add, ask, change, notices, context } = await openOffice();
  const jobFor = async (clientName: string) => {
    const { clearingJobId } = await add('clearing_job', { clientName });
    await add('clearing_charge', { clearingJobId, chargeName: 'Agency fee', unitAmount: 100_000 });
    return clearingJobId;
  };
  const owed = (clearingJobId: string) =>
    ledgerBalance(recordsOf('client_ledger_entry').list(context, { clearingJobId }));
  const [wrong, right] = [await jobFor('Juma Hassan'), await jobFor('Asha Mtoi')];
  const scanner = { clearingJobId: wrong, chargeName: 'Scanner', unitAmount: 40_000 };
  const { chargeId } = await add('clearing_charge', scanner);
  // The invoice covers both charges of the wrong job: 100,000 + 40,000 = 140,000.
  const { invoiceId } = await ask('clearing_job', wrong, 140_000);
  await ask('clearing_job', right, 100_000);
  // The unpaid invoice of the wrong job drops to 100,000 at once, and the ledger moves 40,000 to
  // the right job. The invoice of the right job does not grow by itself, hence the notice below.
  await change('clearing_charge', chargeId, { clearingJobId: right });
  expect([documents.get(context, invoiceId).totalAmount, owed(wrong), owed(right)]).toEqual([
    100_000, 100_000, 140_000,
  ]);
  expect(notices(right)).toEqual(['does not have this yet. “Request invoice” on the job CF-0002 adds it.']);
});

/** As invoices were stored before their lines told what they charge. */
function forget(context: SignedIn['context'], invoiceId: string): void {
  // Clears both traces of what was charged, `billed` on the link and `sourceRecordId` on the
  // lines, and leaves the amounts as they are.
  const link = moduleLinks.findBy(context, { targetId: invoiceId });
  moduleLinks.update(context, link?.linkId ?? '', { billed: undefined });
  const lines = documents.get(context, invoiceId).lines.map((line) => ({ ...line, sourceRecordId: undefined }));
  documents.update(context, invoiceId, { lines });
}

it.each([
  ['from its charges', undefined, false],
  ['at an agreed total', 900_000, false],
  ['from its charges, long ago', undefined, true],
  ['at an agreed total, long ago', 900_000, true],
])(
  'keeps a late charge and a higher duty owed on a paid job that was invoiced %s',
  async (_how, chargeAmount, isOld) => {
    const { add, ask, change, pay, notices, context } = await openOffice();
    const { clearingJobId } = await add('clearing_job', { clientName: 'Mwanza Tiles', chargeAmount });
    const charge = (chargeName: string, unitAmount: number, chargeType = 'revenue') =>
      add('clearing_charge', { clearingJobId, chargeName, unitAmount, chargeType });
    await charge('Agency fee', 200_000);
    const duty = await charge('Duty', 600_000, 'disbursement');
    const owed = () => ledgerBalance(recordsOf('client_ledger_entry').list(context, { clearingJobId }));
    // Reads the charge amount of the job at the time of the call, so the second request asks for
    // the job as it stands after the late charge and the higher duty.
    const request = () =>
      ask('clearing_job', clearingJobId, recordsOf('clearing_job').get(context, clearingJobId).chargeAmount ?? 0);

    const { invoiceId } = await request();
    // The traces go before the payment and the later changes, so those steps have to work without
    // them.
    if (isOld) forget(context, invoiceId);
    await pay(invoiceId, documents.get(context, invoiceId).totalAmount);
    const storage = await charge('Storage', 50_000);
    await change('clearing_charge', duty.chargeId, { unitAmount: 630_000 });
    // The storage charge adds 50,000 and the duty rises by 630,000 - 600,000 = 30,000. The sum is
    // 80,000 whether the job was billed from its charges or at the agreed 900,000.
    expect(owed()).toBe(80_000);
    expect([notices(storage.chargeId).length, notices(duty.chargeId).length]).toEqual([1, 1]);
    expect(await request()).toMatchObject({ invoiceId, outcome: 'updated' });
    // The request moves the 80,000 onto the invoice, and the ledger must not count it twice. The
    // payment below then settles both.
    expect([documents.get(context, invoiceId).outstandingAmount, owed()]).toEqual([80_000, 80_000]);
    await pay(invoiceId, 80_000);
    expect(owed()).toBe(0);
  },
);

/** A paid job of 400,000 for the port and 800,000 for the agency. */
async function paidJob() {
  const office = await openOffice();
  const { add, ask, change, pay, context } = office;
  const { clearingJobId } = await add('clearing_job', { clientName: 'Mwanza Tiles' });
  const charge = async (chargeName: string, unitAmount: number) =>
    (await add('clearing_charge', { clearingJobId, chargeName, unitAmount })).chargeId;
  const [port, agency] = [await charge('Port charges', 400_000), await charge('Agency fee', 800_000)];
  const request = () =>
    ask('clearing_job', clearingJobId, recordsOf('clearing_job').get(context, clearingJobId).chargeAmount ?? 0);
  // The job has no agreed total, so the request relies on the amount that the job keeps from its
  // charges: 400,000 + 800,000 = 1,200,000, which is then paid in full.
  const { invoiceId } = await request();
  await pay(invoiceId, 1_200_000);
  return {
    ...office,
    invoiceId,
    charge,
    request,
    price: (chargeId: string, unitAmount: number) => change('clearing_charge', chargeId, { unitAmount }),
    port,
    agency,
    owed: () => ledgerBalance(recordsOf('client_ledger_entry').list(context, { clearingJobId })),
  };
}

type PaidJob = Awaited<ReturnType<typeof paidJob>>;

/**
 * Moves 100,000 from the agency to the port. The total passes through 1,300,000 between the two
 * steps and ends at 1,200,000, the sum already paid.
 */
const moveAmount = async ({ price, port, agency }: PaidJob) => {
  await price(port, 500_000);
  await price(agency, 700_000);
};

it.each([
  ['nothing for an amount that moved from one charge to another', moveAmount, 0],
  [
    'nothing for a charge that took over the amount of a cancelled one',
    async ({ price, change, port, agency }) => {
      // The port charge rises from 400,000 to 1,200,000 and so takes over the 800,000 of the
      // cancelled agency fee, which leaves the paid total unchanged.
      await change('clearing_charge', agency, { status: 'cancelled' });
      await price(port, 1_200_000);
    },
    0,
  ],
  [
    'a charge that came later',
    async (job) => {
      // The shifted amounts cancel out, so just the new storage charge of 50,000 is owed.
      await moveAmount(job);
      await job.charge('Storage', 50_000);
    },
    50_000,
  ],
  [
    'what rose, less the credit for what fell',
    async (job) => {
      // The credit equals the fall of the agency fee from 800,000 to 700,000 and is given before
      // the prices change. The port charge rises by the same 100,000, so the balance is 0.
      const lines = [{ description: 'Less', quantity: 1, unitPrice: 100_000, taxRate: 0 }];
      const credit = { documentType: 'credit_note', linkedDocumentId: job.invoiceId, lines };
      await job.api.post('/api/accounting/invoices', credit);
      await moveAmount(job);
    },
    0,
  ],
] satisfies [string, (job: PaidJob) => Promise<unknown>, number][])(
  'after a job was paid, its client owes %s',
  async (_what, act, owed) => {
    const job = await paidJob();
    await act(job);
    expect(job.owed()).toBe(owed);
  },
);

it('bills a charge that replaces a cancelled one of a paid job', async () => {
  const { change, charge, request, owed, agency } = await paidJob();
  await change('clearing_charge', agency, { status: 'cancelled' });
  await charge('Agency', 800_000);
  // Unlike an existing charge that takes over the amount, a new charge counts as owed until it is
  // requested, even though a cancelled one of the same size was paid.
  expect(owed()).toBe(800_000);
  expect(await request()).toMatchObject({ outcome: 'updated' });
  // Once the new charge is on the invoice, the total is 400,000 + 800,000 again, which the earlier
  // payment of 1,200,000 covers.
  expect(owed()).toBe(0);
});

it('pays the invoice of a trip from cash that its driver had handed in before', async () => {
  const { add, ask, move, context } = await openOffice();
  const { tripId } = await add('trip', { customerName: 'Juma Hassan', incomeAmount: 300_000 });
  const cash = { floatType: 'cod_collection', tripId, amount: 200_000, status: 'collected' };
  const { driverFloatId } = await add('driver_float', cash);
  // The cash is reconciled while the trip has no invoice yet. The request below must pick it up:
  // 300,000 - 200,000 = 100,000.
  await move('driver_float', driverFloatId, 'reconciled');
  const { invoiceId } = await ask('trip', tripId, 300_000);
  expect(documents.get(context, invoiceId).outstandingAmount).toBe(100_000);
  // Typed wrong, it is entered again before it is cancelled.
  const again = await add('driver_float', { ...cash, amount: 120_000 });
  await move('driver_float', again.driverFloatId, 'reconciled');
  // For a moment both floats count, 320,000 against an invoice of 300,000. With the first
  // cancelled, the second must count in full, not just for the 100,000 that was open when it came:
  // 300,000 - 120,000 = 180,000.
  await move('driver_float', driverFloatId, 'cancelled');
  expect(documents.get(context, invoiceId).outstandingAmount).toBe(180_000);
  // With no float left in force, the whole invoice is outstanding again.
  await move('driver_float', again.driverFloatId, 'cancelled');
  expect(documents.get(context, invoiceId).outstandingAmount).toBe(300_000);
});
