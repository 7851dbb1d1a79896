/*
 * Runs the rental through its API against a fresh company for each test, from a visitor's request
 * to the return of the vehicle and the settling of its deposit. `openDesk` sets up the company
 * with one vehicle and hands out short helpers for posting and booking. The tests then look at the
 * stored records and at the accounting documents, since most of what a rental step does shows up
 * there and not in its answer.
 */
import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Availability } from '#contract/fleet/portal-requests.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { companies } from '#server/platform/company/members.ts';
import { decideInSandbox } from '#server/platform/testing/sandbox-decision.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { activities, recordsOf } from '../fleet-store.ts';

/**
 * The time has no zone, as a form would send it.
 */
const at = (days: number) => `${addDays(today(), days)}T09:00`;
/**
 * Three days, so 300,000 at the daily rate of the vehicle below.
 */
const HIRE = { pickupAt: at(2), returnAt: at(5), customerName: 'Grace Mwakasege' };

/**
 * The vehicle carries its own daily rate, so no rate plan is needed for a price. `post` gives the
 * saved record, while `status` gives only the HTTP status, for calls that are expected to be
 * refused.
 */
async function openDesk() {
  const company = await testCompany();
  const { api, context } = company;
  const post = <Saved>(path: string, body: object) => api.post<Saved>(`/api/tarvolt360/${path}`, body);
  const { vehicleId } = await post<RecordOf<'vehicle'>>('vehicles', { plateNumber: 'T 529 ECD', dailyRate: 100_000 });
  return {
    company,
    api,
    context,
    post,
    vehicleId,
    status: async (path: string, body: object) => (await api.send('POST', `/api/tarvolt360/${path}`, body)).status,
    book: (changes = {}) =>
      post<RecordOf<'rental_booking'>>('rental-bookings', { ...HIRE, vehicleId, status: 'confirmed', ...changes }),
  };
}

it('takes a visitor’s booking as a draft at the company’s price, which holds the vehicle once confirmed', async () => {
  const { context, post, status, vehicleId, book } = await openDesk();
  const visitor = await testVisitor();
  // The days in the query serve the search. A booking request takes them from its body and needs
  // only the company from here.
  const desk = (path: string, company = context.tenantId) =>
    `/api/tarvolt360/customer-portal/rental/${path}?company=${company}&pickupAt=${at(2)}&returnAt=${at(5)}`;
  const offered = async () => (await visitor.get<Availability>(desk('availability'))).vehicles?.length;

  const phone = '0712345678';
  // The total of 1 and the status `active` are there to be ignored.
  await visitor.post(desk('booking-requests'), { ...HIRE, phone, vehicleId, totalAmount: 1, status: 'active' });
  const [booking] = recordsOf('rental_booking').list(context);
  // One vehicle is still on offer, because a draft does not hold it.
  expect([booking?.status, booking?.totalAmount, await offered()]).toEqual(['draft', 300_000, 1]);
  await post('records/transition', { recordType: 'rental_booking', recordId: booking?.bookingId, status: 'confirmed' });
  expect(await offered()).toBe(0);
  // Days 4 to 6 run into the confirmed days 2 to 5.
  expect(await status('rental-bookings', { ...HIRE, vehicleId, pickupAt: at(4), returnAt: at(6) })).toBe(409);
  // A hire may start at the very moment at which another ends.
  await book({ pickupAt: at(5), returnAt: at(6) });
  expect((await visitor.send('GET', desk('availability', 'nobody'))).status).toBe(404);
});

it('collects a deposit after the invoice, and holds it as an advance until it is refunded', async () => {
  const { context, post, book } = await openDesk();
  const { bookingId } = await book();
  const { rentalDepositId } = await post<RecordOf<'rental_deposit'>>('rental-deposits', { bookingId, amount: 200_000 });
  const ask = () =>
    post<{ gatewayStatus: string; checkoutUrl: string }>('rental-deposits/payment-request', { rentalDepositId });
  const books = () =>
    documents.list(context).map(({ documentType, outstandingAmount }) => [documentType, outstandingAmount]);
  // There is no invoice for the hire yet, so no payment can be asked for.
  expect((await ask()).gatewayStatus).toBe('no_accounting_invoice');

  const lines = [{ description: 'Hire', quantity: 1, unitPrice: 300_000 }];
  await post('accounting/invoice-requests', {
    mode: 'car_rental',
    recordType: 'rental_booking',
    recordId: bookingId,
    sourceReference: 'BK',
    customerName: HIRE.customerName,
    lines,
  });
  const { checkoutUrl } = await ask();
  // A changed amount must lead to a new checkout, as the old one was opened for 200,000.
  await post('rental-deposits/update', { rentalDepositId, amount: 150_000 });
  expect((await ask()).checkoutUrl).not.toBe(checkoutUrl);
  // The customer pays at the first checkout all the same. The advance below is therefore 200,000,
  // the sum that came in, and not the 150,000 now on the deposit.
  await decideInSandbox(checkoutUrl, 'pay');
  expect((await ask()).gatewayStatus).toBe('held');
  // The deposit leaves the invoice open in full: it is money held for the customer, not payment
  // for the hire.
  expect(books()).toEqual([
    ['invoice', 300_000],
    ['customer_advance', 200_000],
  ]);
  await post('records/transition', { recordType: 'rental_deposit', recordId: rentalDepositId, status: 'refunded' });
  expect(books()).toEqual([
    ['invoice', 300_000],
    ['customer_advance', 0],
    // The refund.
    ['expense', 0],
  ]);
  // The hire itself was never paid, so cancelling the booking can still void its invoice.
  await post('records/transition', { recordType: 'rental_booking', recordId: bookingId, status: 'cancelled' });
  expect(documents.list(context, { documentType: 'invoice' })).toMatchObject([{ status: 'voided' }]);
});

it('pays damage from a part of the deposit and gives back the rest, and a forfeited one pays all that is owed', async () => {
  const { context, post, book } = await openDesk();
  const { bookingId } = await book();
  // Bills 180,000 of damage, holds a deposit of 300,000 and takes the deposit through the given
  // statuses in turn. The result is what remains open on the damage invoice and on the advance.
  const keep = async (statuses: string[]) => {
    const damage = { bookingId, description: 'Door', customerChargeAmount: 180_000 };
    const { damageId: recordId } = await post<RecordOf<'damage_record'>>('damage-records', damage);
    const { invoiceId } = await post<AccountingDocument>('accounting/invoice-requests', {
      mode: 'car_rental',
      recordType: 'damage_record',
      recordId,
      sourceReference: 'Door',
      customerName: HIRE.customerName,
      lines: [{ description: 'Door', quantity: 1, unitPrice: 180_000 }],
    });
    const deposit = { bookingId, amount: 300_000, status: 'held' };
    const { rentalDepositId } = await post<RecordOf<'rental_deposit'>>('rental-deposits', deposit);
    for (const status of statuses)
      await post('records/transition', { recordType: 'rental_deposit', recordId: rentalDepositId, status });
    const { advanceId = '' } = recordsOf('rental_deposit').get(context, rentalDepositId);
    return [documents.get(context, invoiceId).outstandingAmount, documents.get(context, advanceId).outstandingAmount];
  };
  const totals = (documentType: 'expense' | 'invoice') =>
    documents.list(context, { documentType }).map(({ totalAmount }) => totalAmount);
  // Capturing settles the invoice with 180,000 of the 300,000. Releasing pays back the other
  // 120,000, which is the one expense.
  expect(await keep(['captured', 'released'])).toEqual([0, 0]);
  expect(totals('expense')).toEqual([120_000]);
  // Forfeiting settles the second damage invoice in the same way, but the 120,000 left over stays
  // with the company and gets an invoice of its own, the third in the list.
  expect(await keep(['forfeited'])).toEqual([0, 0]);
  expect(totals('invoice')).toEqual([180_000, 180_000, 120_000]);
});

it('keeps the invoice of a hire at its price until money has come in', async () => {
  const { api, context, post, book } = await openDesk();
  // The tax number makes the company charge VAT, which is what gives the invoice a tax amount
  // below.
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const { bookingId } = await book();
  const { invoiceId } = await post<AccountingDocument>('accounting/invoice-requests', {
    mode: 'car_rental',
    recordType: 'rental_booking',
    recordId: bookingId,
    sourceReference: 'BK',
    customerName: HIRE.customerName,
    lines: [{ description: 'Hire', quantity: 1, unitPrice: 300_000 }],
  });
  const invoice = () => documents.get(context, invoiceId);
  await post('rental-bookings/update', { bookingId, returnAt: at(6), totalAmount: 400_000 });
  // The tax is contained in the price: at 18%, 400,000 × 18 / 118 is 61,016.95.
  expect(invoice()).toMatchObject({ totalAmount: 400_000, taxAmount: 61_016.95 });
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 100_000 });
  // With 100,000 paid, the new price no longer reaches the invoice. It stays at 400,000, and the
  // booking's activity log says so once.
  await post('rental-bookings/update', { bookingId, totalAmount: 350_000 });
  expect(invoice().totalAmount).toBe(400_000);
  expect(activities.list(context, { recordId: bookingId, eventName: 'invoice_unchanged' })).toHaveLength(1);
});

it('has the vehicle in use from its handover to its return', async () => {
  const { context, post, status, vehicleId, book } = await openDesk();
  const { bookingId } = await book();
  const vehicleStatus = () => recordsOf('vehicle').get(context, vehicleId).status;
  // Nothing can be returned before it was handed over.
  expect(await status('return-checks', { bookingId })).toBe(409);
  await post('handover-checks', { bookingId, mileage: 500 });
  // The first 400 is a mileage, lower than the 500 at handover; the second is the HTTP status that
  // refuses it.
  expect([vehicleStatus(), await status('return-checks', { bookingId, mileage: 400 })]).toEqual(['in_use', 400]);
  // The trip begins while the vehicle is still on hire, so after the return it alone keeps the
  // vehicle in use. Only its completion sets the vehicle free.
  const { tripId } = await post<RecordOf<'trip'>>('trips', { vehicleId, status: 'in_progress' });
  await post('return-checks', { bookingId, mileage: 900 });
  expect(vehicleStatus()).toBe('in_use');
  await post('trips/status', { tripId, status: 'completed' });
  expect(vehicleStatus()).toBe('available');
});

it('takes back the vehicle that a hire was given half way, whatever the first one had run', async () => {
  const { context, post, book } = await openDesk();
  const { bookingId } = await book();
  await post('handover-checks', { bookingId, mileage: 90_000 });
  const { vehicleId } = await post<RecordOf<'vehicle'>>('vehicles', { plateNumber: 'T 303 CCC' });
  // The hire gets another vehicle after the handover. Its 2,500 at return is far below the 90,000
  // noted for the first one, and must not be measured against it.
  await post('rental-bookings/update', { bookingId, vehicleId });
  await post('return-checks', { bookingId, mileage: 2500 });
  expect(recordsOf('rental_booking').get(context, bookingId).status).toBe('returned');
});

it('keeps the reminders and links of a booking from a member of another branch', async () => {
  const { company, context, post, book } = await openDesk();
  // The pickup is today, so the due work below has a reminder to write.
  const { bookingId: recordId } = await book({ pickupAt: at(0) });
  await post('integration-refs', {
    recordType: 'rental_booking',
    recordId,
    targetModule: 'crm',
    targetType: 'lead',
    targetId: 'any',
    status: 'linked',
  });
  company.runDueWork();

  // Each call adds a member who may see one branch only and counts what the two lists show to that
  // member.
  const seen = async (branchId: string) => {
    const { api } = company.addMember({ roles: ['rental_agent'], accessAllBranches: false, branchIds: [branchId] });
    const [{ notifications }, { integrationRefs }] = await Promise.all([
      api.get<{ notifications: object[] }>('/api/tarvolt360/notifications'),
      api.get<{ integrationRefs: object[] }>('/api/tarvolt360/integration-refs'),
    ]);
    return [notifications.length, integrationRefs.length];
  };
  expect(await seen(company.branchId)).toEqual([1, 1]);
  // The same role in a new branch sees neither, so it is the branch that makes the difference.
  expect(await seen(addBranch(context, { name: 'Mwanza' }).branchId)).toEqual([0, 0]);
});
