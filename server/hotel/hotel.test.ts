/*
 * Runs the hotel through its HTTP API against a fresh test company, and looks into the stored
 * records and the ledger where an answer alone would not prove the result. Most amounts follow
 * from one small hotel with two rooms of one type and a booking of three nights from a Thursday.
 * Under its rate plan the nights cost 150,000 + 180,000 + 180,000 = 510,000, and without a plan 3
 * × 90,000 = 270,000. A test usually books, gives a room, checks in, changes the folio and closes
 * it, and that order matters because the server refuses steps that come too soon.
 */
import { expect, test } from 'vitest';
import { useOfHeld } from '#contract/accounting/held-money.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Guest } from '#contract/hotel/guests.ts';
import type { AuditEvent, MetricSeries } from '#contract/hotel/hotel-requests.ts';
import type { HousekeepingTask, Room, RoomType } from '#contract/hotel/rooms.ts';
import type { Folio, Reservation } from '#contract/hotel/stays.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { trashPayments } from '#server/accounting/documents/payments.ts';
import { contacts } from '#server/crm/contacts.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { smsMessages } from '#server/messaging/text-messages.ts';
import { openCheckout } from '#server/payments/checkout-sessions.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { companies } from '#server/platform/company/members.ts';
import { figuresOf } from '#server/platform/testing/same-facts.ts';
import { decideInSandbox } from '#server/platform/testing/sandbox-decision.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { holdings } from '#server/stock/stock-records.ts';
import { closeFolio } from './check-out.ts';
import { folios, reservations, rooms, snapshots } from './records.ts';
import { assignHotelRoles, HOTEL, smallHotel } from './testing/small-hotel.ts';

/**
 * Compares the error code alone, so wording may change freely. A request that succeeds fails the
 * test, but only if the returned promise is awaited.
 */
const refusedAs = (request: Promise<unknown>, error: string) => expect(request).rejects.toMatchObject({ error });

async function hotelAtWork() {
  const company = await testCompany();
  const { roomId, booking } = await smallHotel(company);
  // Returns the reservation's path and not its id, so that tests can append a step such as
  // `/check-in`. `changes` win over the standard booking.
  async function book(changes = {}): Promise<string> {
    const { reservationId } = await company.api.post<Reservation>(`${HOTEL}/reservations`, { ...booking, ...changes });
    return `${HOTEL}/reservations/${reservationId}`;
  }
  return { ...company, company, roomId, booking, book };
}

test('neither a room type nor a room is sold twice for a night', async () => {
  const { api, roomId, booking, book } = await hotelAtWork();
  // These two take both rooms of the type for the same nights, although no room has been assigned
  // yet. A third booking must therefore fail on the type's count.
  const [first, second] = [await book(), await book()];
  await refusedAs(book(), 'fully_booked');
  // The day of departure is not a night of the stay, so a booking may start on it. Moving that
  // start one day back claims the last full night and is refused.
  const next = await book({ checkIn: booking.checkOut, checkOut: addDays(booking.checkOut, 1) });
  await refusedAs(api.put(next, { ...booking, checkIn: addDays(booking.checkOut, -1) }), 'fully_booked');

  await refusedAs(api.post(`${first}/check-in`), 'room_required');
  // The booking for tomorrow has no room either, yet the answer is `too_early`: the day is judged
  // before the room.
  await refusedAs(
    api.post(`${await book({ checkIn: addDays(today(), 1), checkOut: addDays(today(), 2) })}/check-in`),
    'too_early',
  );
  await api.post(`${first}/room`, { roomId });
  // The second booking has the same nights and cannot share the room, while `next` starts on the
  // day the first one ends and can have it.
  await refusedAs(api.post(`${second}/room`, { roomId }), 'room_taken');
  await api.post(`${next}/room`, { roomId });
  await api.post(`${first}/check-in`);
  // Having the room assigned is not enough; the earlier guest is still checked in there.
  await refusedAs(api.post(`${next}/check-in`), 'room_occupied');
  await refusedAs(api.delete(`${HOTEL}/rooms/${roomId}`), 'in_use');
  await refusedAs(api.delete(`${HOTEL}/rate-plans/${booking.ratePlanId}`), 'in_use');

  // With one of two rooms out of order the type is oversold for the booked nights. A change that
  // asks for no further night must still go through, or staff could not correct such a booking.
  await api.put(`${HOTEL}/rooms/${roomId}`, { status: 'ooo' });
  await api.put(second, { ...booking, adults: 2 });
  // The extra night is already held by `next`, and the other room is out of order, so nothing is
  // left for it.
  await refusedAs(api.put(second, { ...booking, checkOut: addDays(booking.checkOut, 1) }), 'fully_booked');
});

test('a check-in or a cancellation by mistake is taken back, and the payments are the deposit again', async () => {
  const { api, context, roomId, book } = await hotelAtWork();
  const stay = await book();
  await api.post(`${stay}/room`, { roomId });
  const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
  await api.post(`${folio}/payments`, { amount: 50_000, method: 'cash' });
  const tea = { lineType: 'pos', description: 'Tea', quantity: 1, unitPrice: 2000 };
  const { lineId } = await api.post<{ lineId: string }>(`${folio}/lines`, tea);
  // Taking back a check-in removes the folio, so a folio with a charge of its own refuses. Setting
  // the tea's price to 0 is enough to lift that; the line need not be deleted.
  await refusedAs(api.post(`${stay}/restore`), 'folio_charged');
  await api.put(`${folio}/lines/${lineId}`, { ...tea, unitPrice: 0 });
  await api.post(`${stay}/restore`);
  // The payment was made on the folio, so it must turn into a deposit when the folio goes. The
  // assigned room stays as well.
  expect(await api.get(stay)).toMatchObject({ status: 'booked', roomNumber: '101', depositAmount: 50_000 });
  expect(folios.count(context)).toBe(0);

  await api.post(`${stay}/cancel`);
  // While the stay is cancelled its nights are free for others. Restoring has to check for space
  // again, and works once one of the two is cancelled.
  const others = [await book(), await book()];
  await refusedAs(api.post(`${stay}/restore`), 'fully_booked');
  await api.post(`${others[0]}/cancel`);
  await api.post(`${stay}/restore`);
  // The 50,000 came through the cancellation and the restore unchanged.
  expect(await api.get(stay)).toMatchObject({ status: 'booked', depositAmount: 50_000 });
});

test('an agreed price outlives a slip with the dates and with the check-in', async () => {
  const { api, roomId, booking, book } = await hotelAtWork();
  const stay = await book();
  // The plan gets dearer after the booking was agreed, so an old and a new price can be told apart
  // below.
  await api.put(`${HOTEL}/rate-plans/${booking.ratePlanId}`, { weekdayRate: 170_000, weekendRate: 200_000 });
  await api.put(stay, { ...booking, checkOut: addDays(booking.checkOut, 1) });
  // A stay with one more night is priced anew: 170,000 + 200,000 + 200,000 + 170,000 = 740,000.
  expect(await api.get(stay)).toMatchObject({ roomTotal: 740_000 });
  await api.put(stay, booking);
  // With the first dates back, the first agreement of 510,000 counts again and not the new rates,
  // which would give 570,000.
  expect(await api.get(stay)).toMatchObject({ roomTotal: 510_000 });

  await api.post(`${stay}/room`, { roomId });
  const checkIn = async () => `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
  const folio = await checkIn();
  const [first] = (await api.get<Folio>(folio)).lines;
  // The first night goes from 150,000 to 120,000 by hand, which makes 120,000 + 180,000 + 180,000
  // = 480,000.
  await api.put(`${folio}/lines/${first?.lineId}`, { ...first, unitPrice: 120_000 });
  await api.post(`${stay}/restore`);
  // The second check-in opens a new folio, and the price changed by hand must be on it.
  expect(await api.get(await checkIn())).toMatchObject({ charges: 480_000 });
});

test('a booking that is moved to the right guest takes its deposit along', async () => {
  const { api, context, booking, book } = await hotelAtWork();
  const stay = await book();
  await api.post(`${stay}/deposits`, { amount: 50_000, method: 'cash' });
  const { guestId } = await api.post<Guest>(`${HOTEL}/guests`, { firstName: 'Juma', phone: '0712345678' });
  // Only the guest changes here. The deposit was booked in the first guest's name, and its
  // document has to follow.
  await api.put(stay, { ...booking, guestId });
  expect(documents.list(context)).toMatchObject([{ customerName: 'Juma', customerPhone: '0712345678' }]);
});

test("a guest's corrected name reaches their money, also beside a customer of the wrong name", async () => {
  const { api, context, booking, book } = await hotelAtWork();
  // Both names exist as customers beforehand, so a lookup by name could attach the guest's money
  // to the wrong one.
  for (const customer of [
    { displayName: 'Baraka Ali', phone: '0713000222' },
    { displayName: 'Amina Mwinyi', phone: '0712000111' },
  ])
    await api.post('/api/accounting/customers', customer);
  const guest = { firstName: 'Amina', lastName: 'Mwinyi', phone: '0712000111' };
  const save = (changes = {}) => api.put(`${HOTEL}/guests/${booking.guestId}`, { ...guest, ...changes });
  await save();
  await api.post(`${await book()}/deposits`, { amount: 50_000, method: 'cash' });
  // Remembered before the names change, since the final check is about the same customer and not
  // just the same name.
  const customerId = documents.list(context)[0]?.customerId;
  // For a moment the guest bears the other customer's name. If the two were joined at that point,
  // the next save could not part them again.
  await save({ firstName: 'Baraka', lastName: 'Ali' });
  await save();
  expect(documents.list(context)).toMatchObject([{ customerId, customerName: 'Amina Mwinyi' }]);
});

test('a folio with odd prices is billed at exactly what it charged', async () => {
  const { api, context, roomId, book } = await hotelAtWork();
  // With a `vrn` the invoice carries tax, which is one more place where rounding could shift the
  // total.
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const stay = await book();
  await api.post(`${stay}/room`, { roomId });
  const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
  // 3.1 × 3508.33 is 10,875.823, more than two decimals, so adding before rounding and rounding
  // before adding can differ.
  for (const [quantity, unitPrice] of [
    [6, 3683],
    [3.1, 3508.33],
  ])
    await api.post(`${folio}/lines`, { lineType: 'pos', description: 'Fish', quantity, unitPrice });
  const { balance } = await api.get<Folio>(folio);
  await api.post(`${folio}/payments`, { amount: balance, method: 'cash' });
  await api.post(`${folio}/close`);
  // The balance read from the folio is used as the payment and as the expected total. A cent of
  // difference would leave an amount outstanding.
  expect(documents.list(context, { documentType: 'invoice' })).toMatchObject([
    { totalAmount: balance, outstandingAmount: 0 },
  ]);
});

test('a stay is priced by night, settled from its advances, and counted in the figures', async () => {
  const { api, context, company, roomId, booking, book } = await hotelAtWork();
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const stay = await book();
  // A second booking is made only to be cancelled: it gives Thursday its one cancellation out of
  // two bookings.
  await api.post(`${await book()}/cancel`);
  await api.post(`${stay}/deposits`, { amount: 200_000, method: 'cash' });
  await api.post(`${stay}/room`, { roomId });
  const { folioId } = await api.post<Folio>(`${stay}/check-in`);
  const folio = `${HOTEL}/folios/${folioId}`;
  const dishes = { lineType: 'pos', description: 'Pilau', quantity: 2, unitPrice: 12_000 };
  const { lineId } = await api.post<{ lineId: string }>(`${folio}/lines`, dishes);
  // 510,000 for the nights and 2 × 12,000 for the dishes make 534,000. The deposit of 200,000
  // already counts as paid on the new folio.
  expect(await api.get(folio)).toMatchObject({ charges: 534_000, paid: 200_000, balance: 334_000 });

  const share = { amount: 10_000, payerLabel: 'Guest', allocationType: 'room' };
  // The two shares make 20,000 while the line is 24,000.
  await refusedAs(api.post(`${folio}/lines/${lineId}/split`, { allocations: [share, share] }), 'shares_do_not_add_up');
  await refusedAs(api.post(`${folio}/close`), 'balance_owed');
  // The rest is paid and the folio closed from another branch, so the two advances belong to
  // different branches and one invoice must use both.
  const otherDesk = api.inBranch(addBranch(context, { name: 'Arusha' }).branchId);
  await otherDesk.post(`${folio}/payments`, { amount: 334_000, method: 'mobile_money' });
  await otherDesk.post(`${folio}/close`);
  // The close has already made the invoice. Asking for it again must not add a second one, which
  // the list of exactly one below confirms.
  await api.post(`${HOTEL}/hand-offs/invoice`, { referenceId: folioId });
  await refusedAs(api.post(`${folio}/lines`, dishes), 'folio_closed');

  const invoices = documents.list(context, { documentType: 'invoice' });
  // A function and not a value, because the advances are read again after the payments are taken
  // back.
  const held = () =>
    documents.list(context, { documentType: 'customer_advance' }).map((advance) => advance.outstandingAmount);
  // The tax is contained in the price: 534,000 × 18 / 118 = 81,457.63.
  expect(invoices).toMatchObject([{ status: 'paid', totalAmount: 534_000, taxAmount: 81_457.63 }]);
  expect(held()).toEqual([0, 0]);
  // The first branch must come to zero by itself. The company's total alone would hide two
  // branches that are off by opposite amounts.
  expect(accountBalance(context, ACCOUNT.customerDeposits, { branchIds: [company.branchId] })).toBeCloseTo(0);
  expect(accountBalance(context, ACCOUNT.customerDeposits)).toBeCloseTo(0);
  expect(rooms.get(context, roomId).status).toBe('dirty');

  const range = `from=${booking.checkIn}&to=${addDays(booking.checkIn, 1)}`;
  // One of two rooms is taken, so occupancy is 50 and `revpar` is half of `adr`: 75,000 from
  // 150,000 on Thursday. The cancelled booking counts on the day of its arrival only, which gives
  // 50 and then 0.
  const thursdayAndFriday = {
    occupancy: [50, 50],
    adr: [150_000, 180_000],
    revpar: [75_000, 90_000],
    'cancellation-rate': [50, 0],
  };
  for (const [metric, values] of Object.entries(thursdayAndFriday)) {
    const { series } = await api.get<MetricSeries>(`${HOTEL}/metrics/${metric}?${range}`);
    expect(series.map(({ value }) => value)).toEqual(values);
  }
  // The snapshots are made by due work and not by the requests above, so it has to run before they
  // are read.
  company.runDueWork();
  expect(snapshots.get(context, booking.checkIn)).toMatchObject({ kpis: { occupancyPct: 50, cancellations: 1 } });
  // Today is not over, so its snapshot exists without the mark. The chat answer about occupancy
  // leaves out such days.
  expect(snapshots.get(context, today()).sentToAiCpaAt).toBeUndefined();

  for (const invoice of invoices) trashPayments(context, invoice);
  // Without its payments the invoice gives both advances back at their full amounts, in the order
  // they were received.
  expect(held()).toEqual([200_000, 334_000]);
});

test('a guest who stays on pays the agreed price for each night, and the room is not sold for tonight', async () => {
  const { api, context, booking, book } = await hotelAtWork();
  // Both stays were booked to end two days ago, but their guests are still in the house today.
  const dates = { ratePlanId: null, checkIn: addDays(today(), -4), checkOut: addDays(today(), -2) };
  const stays = [await book(dates), await book(dates)];
  const dearer = { code: 'DLX', name: 'Deluxe', baseRate: 150_000 };
  await api.put(`${HOTEL}/room-types/${booking.roomTypeId}`, dearer);
  // The type now costs 150,000. Changing only the number of adults keeps the agreed 2 × 90,000 =
  // 180,000.
  await api.put(stays[0] ?? '', { ...booking, ...dates, adults: 2 });
  expect(await api.get(stays[0] ?? '')).toMatchObject({ roomTotal: 180_000 });

  const opened: string[] = [];
  for (const [index, { roomId }] of rooms.list(context).entries()) {
    const stay = stays[index] ?? '';
    await api.post(`${stay}/room`, { roomId });
    opened.push(`${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`);
    // The check-in request carries no day, so the arrival is set back by hand. The reservation's
    // id is the last part of its path.
    reservations.update(context, stay.split('/').at(-1) ?? '', { arrivedOn: dates.checkIn });
  }
  // By their dates both stays are over, yet their guests hold both rooms, so tonight cannot be
  // sold.
  await refusedAs(book({ checkIn: today(), checkOut: addDays(today(), 1) }), 'fully_booked');
  expect(await api.get(`${HOTEL}/overview`)).toMatchObject({ occupancyPct: 100, roomsTaken: 2 });
  const { series } = await api.get<MetricSeries>(`${HOTEL}/metrics/occupancy?from=${today()}&to=${today()}`);
  expect(series).toMatchObject([{ value: 100 }]);

  const [folio = ''] = opened;
  const { lines, charges } = await api.get<Folio>(folio);
  // Two nights were booked, but the nights from four days ago up to yesterday make four: 4 ×
  // 90,000 = 360,000. Tonight is not charged yet.
  expect([lines.length, charges]).toEqual([4, 360_000]);
  const suite = await api.post<RoomType>(`${HOTEL}/room-types`, { code: 'STE', name: 'Suite' });
  const { roomId } = await api.post<Room>(`${HOTEL}/rooms`, { roomNumber: '301', roomTypeId: suite.roomTypeId });
  // Moving to a room of another type must not touch the nights already on the bill.
  await api.post(`${stays[0]}/room`, { roomId });
  expect((await api.get<Folio>(folio)).lines).toEqual(lines);
  const last = { description: 'Had left', quantity: 1, unitPrice: 0 };
  // The guest had in fact left a day earlier. Zeroing the last night leaves 3 × 90,000 = 270,000
  // to pay.
  await api.put(`${folio}/lines/${lines.at(-1)?.lineId}`, last);
  const { events } = await api.get<{ events: AuditEvent[] }>(`${HOTEL}/audit-log`);
  expect(events[0]?.details).toContain('1 × 90,000 → 1 × 0');
  await api.post(`${folio}/payments`, { amount: 270_000, method: 'cash' });
  await api.post(`${folio}/close`);
  // The last night that was charged began two days ago, so the departure and the invoice both fall
  // on yesterday and not on the day of closing.
  const left = addDays(today(), -1);
  expect(await api.get(stays[0] ?? '')).toMatchObject({ status: 'checked-out', checkOut: left });
  expect(documents.list(context, { documentType: 'invoice' })).toMatchObject([{ issueDate: left }]);
});

test('what was paid too much is refunded, a company owes its share, and a closed folio can be reopened', async () => {
  const { api, context, roomId, booking, book } = await hotelAtWork();
  await api.put(`${HOTEL}/guests/${booking.guestId}`, { firstName: 'Amina', company: 'Kilimo Ltd' });
  const stay = await book({ ratePlanId: null });
  await api.post(`${stay}/deposits`, { amount: 2_000_000, method: 'cash' });
  // 2,000,000 - 1,730,000 leaves 270,000, exactly the three nights without a plan.
  await api.post(`${stay}/refund`, { amount: 1_730_000, method: 'cash' });
  expect(await api.get(stay)).toMatchObject({ depositAmount: 270_000 });
  await api.post(`${stay}/room`, { roomId });
  const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
  const [first, ...unused] = (await api.get<Folio>(folio)).lines;
  // Only the first night remains charged, so 90,000 is set against 270,000 paid.
  for (const { lineId, description } of unused)
    await api.put(`${folio}/lines/${lineId}`, { description, quantity: 1, unitPrice: 0 });
  await api.post(`${folio}/close`);
  // Money owed to the guest does not stop a folio from closing; the balance is simply negative.
  expect(await api.get(folio)).toMatchObject({ charges: 90_000, paid: 270_000, balance: -180_000 });

  // One shilling above the surplus is refused, which fixes the limit exactly. The refund itself
  // works on a folio that is already closed.
  await refusedAs(api.post(`${stay}/refund`, { amount: 180_001, method: 'cash' }), 'more_than_held');
  await api.post(`${stay}/refund`, { amount: 180_000, method: 'cash' });
  expect(await api.get(folio)).toMatchObject({ paid: 90_000, balance: 0 });
  expect(await api.get(`${HOTEL}/guests/${booking.guestId}/view`)).toMatchObject({
    sums: { paid: 90_000, balance: 0 },
  });
  expect(accountBalance(context, ACCOUNT.customerDeposits)).toBeCloseTo(0);

  await api.post(`${folio}/reopen`);
  expect(await api.get(stay)).toMatchObject({ status: 'checked-in' });
  const allocations = [
    { amount: 40_000, payerLabel: 'Guest', allocationType: 'room' },
    { amount: 50_000, payerLabel: 'Company', allocationType: 'company' },
  ];
  await api.post(`${folio}/lines/${first?.lineId}/split`, { allocations });
  // The night of 90,000 is now shared 40,000 and 50,000. The guest has paid 90,000 for a share of
  // 40,000, so 50,000 goes back.
  expect(await api.get(folio)).toMatchObject({ companyShare: 50_000, balance: -50_000 });
  await api.post(`${stay}/refund`, { amount: 50_000, method: 'cash' });
  await api.post(`${folio}/close`);
  const invoices = documents.list(context, { documentType: 'invoice' });
  // Reopening voids the first invoice. The second close makes one for each payer: the guest's is
  // settled from the deposit, and the company's stays open because nobody has paid it.
  expect(
    invoices.map(({ status, customerName, outstandingAmount }) => [status, customerName, outstandingAmount]),
  ).toEqual([
    ['voided', 'Amina Mwinyi', 0],
    ['paid', 'Amina Mwinyi', 0],
    ['sent', 'Kilimo Ltd', 50_000],
  ]);
});

test("a bill that is opened again a month later leaves that month's sales and VAT as they were", async () => {
  const { company, api, context, roomId, book } = await hotelAtWork();
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const stay = await book();
  await api.post(`${stay}/deposits`, { amount: 510_000, method: 'cash' });
  await api.post(`${stay}/room`, { roomId });
  const { folioId } = await api.post<Folio>(`${stay}/check-in`);
  const leftOn = addDays(today(), -31);
  // The request that closes a folio sends no day, so the function is called directly to place the
  // departure 31 days ago. The deposit covers the full 510,000, so nothing is owed.
  closeFolio(context, folioId, leftOn);
  const before = figuresOf(company);

  await api.post(`${HOTEL}/folios/${folioId}/reopen`);
  const dinner = { lineType: 'pos', description: 'Dinner', quantity: 1, unitPrice: 20_000 };
  const { lineId } = await api.post<{ lineId: string }>(`${HOTEL}/folios/${folioId}/lines`, dinner);
  // The added dinner is zeroed again, so the bill comes to the same amount as before it was
  // reopened.
  await api.put(`${HOTEL}/folios/${folioId}/lines/${lineId}`, { ...dinner, unitPrice: 0 });
  await api.post(`${HOTEL}/folios/${folioId}/close`);
  // Voiding the old invoice and making the new one must cancel out in the figures of the earlier
  // period.
  expect(figuresOf(company)).toEqual(before);
  const invoice = documents.list(context, { documentType: 'invoice' }).at(-1);
  // The new invoice keeps the old day, and its three lines are the nights: the line at 0 is left
  // off.
  expect([invoice?.issueDate, invoice?.lines.length]).toEqual([leftOn, 3]);
});

test("what a travel agent paid for the room does not pay the guest's drinks, also when the bill is reopened", async () => {
  const { api, context, roomId, book } = await hotelAtWork();
  const stay = await book({ ratePlanId: null });
  await api.post(`${stay}/deposits`, { amount: 30_000, method: 'cash' });
  await api.post(`${stay}/deposits`, { amount: 300_000, method: 'bank_transfer', isFromCompany: true });
  // The refund comes out of the guest's 30,000 and not out of the agent's money, as the later
  // `companyPaid` of 300,000 shows.
  await api.post(`${stay}/refund`, { amount: 10_000, method: 'cash' });
  await api.post(`${stay}/room`, { roomId });
  const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
  // Read before the wine is added, so the loop below gives only the nights to the agent.
  const { lines } = await api.get<Folio>(folio);
  await api.post(`${folio}/lines`, { lineType: 'pos', description: 'Wine', quantity: 1, unitPrice: 50_000 });
  // Before any split all money counts together: 20,000 + 300,000 covers 270,000 for the nights and
  // 50,000 for the wine.
  expect(await api.get(folio)).toMatchObject({ balance: 0 });
  for (const { lineId, amount } of lines) {
    const allocations = [
      { amount: 0, payerLabel: 'Guest', allocationType: 'room' },
      { amount, payerLabel: 'Safari Agents', allocationType: 'company' },
    ];
    await api.post(`${folio}/lines/${lineId}/split`, { allocations });
  }
  // After the split the agent has paid 300,000 for a share of 270,000. The spare 30,000 must not
  // help the guest, who owes 50,000 - 20,000 = 30,000.
  expect(await api.get(folio)).toMatchObject({ companyPaid: 300_000, balance: 30_000 });
  await refusedAs(api.post(`${folio}/close`), 'balance_owed');
  await api.post(`${folio}/payments`, { amount: 30_000, method: 'cash' });

  // The second round shows that reopening and closing give the money back to the same payers and
  // do not mix it.
  for (const step of ['close', 'reopen', 'close']) {
    await api.post(`${folio}/${step}`);
    expect(await api.get(folio)).toMatchObject({ paid: 350_000, companyPaid: 300_000, balance: 0 });
  }
  const invoices = documents.list(context, { documentType: 'invoice', status: 'paid' });
  expect(invoices.map(({ customerName, totalAmount }) => [customerName, totalAmount])).toEqual([
    ['Amina Mwinyi', 50_000],
    ['Safari Agents', 270_000],
  ]);
  // The agent's unused 30,000 remains held in the agent's name, while both payments of the guest
  // are used up.
  expect(documents.list(context, { documentType: 'customer_advance' })).toMatchObject([
    { customerName: 'Amina Mwinyi', outstandingAmount: 0 },
    { customerName: 'Safari Agents', outstandingAmount: 30_000 },
    { customerName: 'Amina Mwinyi', outstandingAmount: 0 },
  ]);
});

test("a travel agent's deposit, held for the guest, pays the agent's invoice of that stay", async () => {
  const { api, context, roomId, book } = await hotelAtWork();
  const stay = await book({ ratePlanId: null });
  // `isFromCompany` is left out, so the books hold this money for the guest although the agent
  // sent it.
  await api.post(`${stay}/deposits`, { amount: 270_000, method: 'bank_transfer' });
  await api.post(`${stay}/room`, { roomId });
  const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
  for (const { lineId, amount } of (await api.get<Folio>(folio)).lines) {
    const allocations = [
      { amount: 0, payerLabel: 'Guest', allocationType: 'room' },
      { amount, payerLabel: 'Safari Agents', allocationType: 'company' },
    ];
    await api.post(`${folio}/lines/${lineId}/split`, { allocations });
  }
  // The guest's share is 0, so the folio closes while the agent's invoice is still unpaid.
  await api.post(`${folio}/close`);
  const [deposit] = documents.list(context, { documentType: 'customer_advance' });
  const [invoice] = documents.list(context, { documentType: 'invoice' });
  // Narrows both types for the lines below, and stops with a clear message if the close made no
  // invoice.
  if (!deposit || !invoice) throw new Error('Both must be in the books.');
  // Pays the invoice out of money that is already held, so no new cash arrives and the deposits
  // account must end at exactly 0.
  await api.post(`/api/accounting/invoices/${invoice.invoiceId}/pay`, useOfHeld(deposit, { amount: 270_000 }));
  expect(documents.get(context, invoice.invoiceId)).toMatchObject({ customerName: 'Safari Agents', status: 'paid' });
  expect(accountBalance(context, ACCOUNT.customerDeposits)).toBe(0);

  // The payment was tied to an invoice that reopening voids, and the new invoice has to pick it up
  // again.
  for (const step of ['reopen', 'close']) await api.post(`${folio}/${step}`);
  expect(documents.list(context, { documentType: 'invoice' })).toMatchObject([
    { status: 'voided' },
    { status: 'paid' },
  ]);
});

test.each(['before the split', 'after the split', 'after check-out'])(
  'a company that pays its share by a link %s is not asked again',
  async (comes) => {
    const { context, api, book, roomId } = await hotelAtWork();
    const stay = await book({ ratePlanId: null });
    await api.post(`${stay}/room`, { roomId });
    const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
    const { code } = await api.get<Reservation>(stay);
    // The payer's name differs from the split's label in case and spacing, and the description
    // carries the reservation's code. The money must still be recognised as the company's.
    const pay = () => {
      const link = { provider: 'azampay', amount: 270_000, payerName: 'maji  safi', description: code } as const;
      return decideInSandbox(openCheckout(context, link).redirectUrl ?? '', 'pay');
    };
    // At this moment no line names a company yet, so the payment can only be linked to its share
    // later, by the split.
    if (comes === 'before the split') await pay();
    for (const { lineId, amount } of (await api.get<Folio>(folio)).lines) {
      const allocations = [
        { amount: 0, payerLabel: 'Guest', allocationType: 'room' },
        { amount, payerLabel: 'Maji Safi', allocationType: 'company' },
      ];
      await api.post(`${folio}/lines/${lineId}/split`, { allocations });
    }
    if (comes === 'after the split') await pay();
    // The company's debt is never asked of the guest, so the balance is 0 even while the company
    // has paid nothing.
    expect(await api.get(folio)).toMatchObject({ companyPaid: comes === 'after check-out' ? 0 : 270_000, balance: 0 });
    await api.post(`${folio}/close`);
    // The invoice exists by now and is unpaid, so here the money must find the invoice instead of
    // the folio.
    if (comes === 'after check-out') await pay();
    expect(documents.list(context, { documentType: 'invoice' })).toMatchObject([
      { customerName: 'Maji Safi', status: 'paid', outstandingAmount: 0 },
    ]);
  },
);

test('of two companies that share a bill, the one that paid by a link has paid its own share', async () => {
  const { context, api, book, roomId } = await hotelAtWork();
  const stay = await book({ ratePlanId: null });
  await api.post(`${stay}/room`, { roomId });
  const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
  const { lines } = await api.get<Folio>(folio);
  // Three nights of 90,000: two for the first company and one for the second. The payer comes
  // last, so handing out the money in the order of the lines would settle the wrong share.
  for (const [place, payerLabel] of ['Kilimo Bora', 'Kilimo Bora', 'Maji Safi'].entries()) {
    const allocations = [
      { amount: 0, payerLabel: 'Guest', allocationType: 'room' },
      { amount: 90_000, payerLabel, allocationType: 'company' },
    ];
    await api.post(`${folio}/lines/${lines[place]?.lineId}/split`, { allocations });
  }
  const { code } = await api.get<Reservation>(stay);
  const link = { provider: 'azampay', amount: 90_000, payerName: 'Maji Safi', description: code } as const;
  await decideInSandbox(openCheckout(context, link).redirectUrl ?? '', 'pay');
  for (const step of ['close', 'reopen', 'close']) await api.post(`${folio}/${step}`);
  // The filter skips the invoice versions that were voided on reopening. The first company still
  // owes its 2 × 90,000 = 180,000.
  expect(documents.list(context, { documentType: 'invoice', status: { in: ['sent', 'paid'] } })).toMatchObject([
    { customerName: 'Kilimo Bora', outstandingAmount: 180_000 },
    { customerName: 'Maji Safi', outstandingAmount: 0 },
  ]);
});

test.each(['open', 'closed'])(
  "a company pays by its invoice's link after the bill was corrected and is %s",
  async (bill) => {
    const { context, api, book, roomId } = await hotelAtWork();
    const stay = await book({ ratePlanId: null });
    await api.post(`${stay}/room`, { roomId });
    const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
    for (const { lineId, amount } of (await api.get<Folio>(folio)).lines) {
      const allocations = [
        { amount: 0, payerLabel: 'Guest', allocationType: 'room' },
        { amount, payerLabel: 'Maji Safi', allocationType: 'company' },
      ];
      await api.post(`${folio}/lines/${lineId}/split`, { allocations });
    }
    await api.post(`${folio}/close`);
    const invoiceId = documents.list(context, { documentType: 'invoice' })[0]?.invoiceId ?? '';
    // The link is made for the first invoice, which the reopening below voids. The payer still
    // holds that link and uses it afterwards.
    const link = openCheckout(context, { provider: 'azampay', amount: 270_000, payerName: 'Maji Safi', invoiceId });
    await api.post(`${folio}/reopen`);
    // In the closed case a new invoice already waits when the money comes; in the open case there
    // is none until the close after the payment. Both must end with one voided and one paid
    // invoice.
    if (bill === 'closed') await api.post(`${folio}/close`);
    await decideInSandbox(link.redirectUrl ?? '', 'pay');
    if (bill === 'open') await api.post(`${folio}/close`);
    expect(documents.list(context, { documentType: 'invoice' })).toMatchObject([
      { status: 'voided' },
      { status: 'paid' },
    ]);
  },
);

test('a guest pays by links before the booking and after it, and the desk sees it on the bill', async () => {
  const { context, api, book, roomId, booking } = await hotelAtWork();
  // Each call pays 50,000, so the expected sums are simply counts of payments.
  const pay = (payer: object) => {
    const { redirectUrl = '' } = openCheckout(context, { provider: 'azampay', amount: 50_000, ...payer });
    return decideInSandbox(redirectUrl, 'pay');
  };
  // Two payments arrive before any booking exists and can be told by name or phone only.
  await pay({ payerName: 'Amina Mwinyi' });
  await pay({ payerName: 'A friend', payerPhone: '0712345678' });
  const stay = await book({ checkIn: today(), checkOut: addDays(today(), 2) });
  // The name differs from the guest's in case and spacing.
  await pay({ payerName: 'amina  MWINYI', payerPhone: '0712345678' });
  await api.post(`${stay}/room`, { roomId });
  await api.post(`${stay}/check-in`);
  // The same number in its international form; the payments give it in the local form, so the two
  // must be compared without regard to the way they are written.
  await api.put(`${HOTEL}/guests/${booking.guestId}`, { phone: '+255 712 345 678' });
  await pay({ payerName: 'Her husband', payerPhone: '0712345678' });
  await pay({ payerName: 'Amina Mwinyi', payerPhone: '0799999999' });
  const { code } = await api.get<Reservation>(stay);
  // The code stands in lower case, between other words and before a full stop, under a name that
  // is not the guest's.
  await pay({ payerName: 'Maji Safi', description: `Room, ${code.toLowerCase()}.` });
  // Five of the six payments are on the bill: 5 × 50,000 = 250,000.
  expect(await api.get(`${HOTEL}/folios`)).toMatchObject({ folios: [{ paid: 250_000 }] });
  // All six are in the ledger, where money held for customers is a negative balance. The sixth is
  // kept there without being put on this guest's bill.
  expect(accountBalance(context, ACCOUNT.customerDeposits)).toBe(-300_000);
});

test("money from before a guest's last check-out is no deposit for the next stay", async () => {
  const { context, book } = await hotelAtWork();
  const { redirectUrl = '' } = openCheckout(context, {
    provider: 'azampay',
    amount: 50_000,
    payerName: 'Amina Mwinyi',
  });
  await decideInSandbox(redirectUrl, 'pay');
  // A payment by link is dated when it arrives, so its day is moved back by hand to the start of
  // the earlier stay.
  for (const { invoiceId } of documents.list(context, { documentType: 'customer_advance' }))
    documents.update(context, invoiceId, { issueDate: addDays(today(), -20) });
  await book({ checkIn: addDays(today(), -20), checkOut: addDays(today(), -18) });
  await book({ checkIn: today(), checkOut: addDays(today(), 2) });
  // The second stay starts after the first one's departure, and money from before that may have
  // been for the earlier visit. Neither booking lists it as a deposit.
  expect(reservations.list(context).map(({ deposits }) => deposits)).toEqual([[], []]);
});

test('money of a link is on the bill of a stay that is entered late, and of a bill that is opened again', async () => {
  const { context, api, book, roomId, booking } = await hotelAtWork();
  const pay = (amount: number, details: object) => {
    const link = { provider: 'azampay', amount, payerName: 'Amina Mwinyi', ...details } as const;
    return decideInSandbox(openCheckout(context, link).redirectUrl ?? '', 'pay');
  };
  await pay(200_000, {});
  const stay = await book({ ratePlanId: null });
  await api.post(`${stay}/room`, { roomId });
  const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
  // The stay lies in the past and was entered after the payment, yet the 200,000 counts against
  // its 270,000.
  expect(await api.get(folio)).toMatchObject({ balance: 70_000 });
  await api.post(`${folio}/payments`, { amount: 70_000, method: 'cash' });
  await api.post(`${folio}/close`);

  const { code } = await api.get<Reservation>(stay);
  // The name is not the guest's, so the code in the description is what leads to the stay. The
  // folio is closed at this point, and the money has to wait until it is opened again.
  await pay(20_000, { payerName: 'Her husband', description: `Wine, ${code}` });
  await api.post(`${folio}/reopen`);
  await api.post(`${folio}/lines`, { lineType: 'minibar', description: 'Wine', quantity: 1, unitPrice: 50_000 });
  await pay(30_000, { payerName: 'Her husband', description: `Wine, ${code}` });
  // 200,000 + 70,000 + 20,000 + 30,000 is 320,000, which equals three nights at 90,000 and the
  // wine at 50,000.
  expect(await api.get(folio)).toMatchObject({ paid: 320_000, balance: 0 });

  // Renamed before the close, so that the new invoice and the credit note for it are made out in
  // the misspelt name.
  await api.put(`${HOTEL}/guests/${booking.guestId}`, { firstName: 'Aminah', lastName: 'Mwinyi' });
  await api.post(`${folio}/close`);
  const [invoice] = documents.list(context, { documentType: 'invoice', status: 'paid' });
  const credit = { documentType: 'credit_note', linkedDocumentId: invoice?.invoiceId, totalAmount: 5000 };
  await api.post('/api/accounting/invoices', { ...credit, customerName: invoice?.customerName });
  await api.put(`${HOTEL}/guests/${booking.guestId}`, { firstName: 'Amina', lastName: 'Mwinyi' });
  const named = documents.list(context, { customerName: 'Amina Mwinyi' }).map(({ documentType }) => documentType);
  expect(named).toEqual(expect.arrayContaining(['invoice', 'credit_note']));
  // An empty list proves that no document was left behind under the old name, the credit note
  // included.
  expect(documents.list(context, { customerName: 'Aminah Mwinyi' })).toEqual([]);
});

test.each([90_000, 50_000])(
  "a company's payment of %d that was typed too high goes back without the guest's",
  async (paid) => {
    const { api, book, roomId } = await hotelAtWork();
    const stay = await book({ ratePlanId: null });
    await api.post(`${stay}/room`, { roomId });
    const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
    const [night] = (await api.get<Folio>(folio)).lines;
    const allocations = [
      { amount: 0, payerLabel: 'Guest', allocationType: 'room' },
      { amount: 90_000, payerLabel: 'Maji Safi', allocationType: 'company' },
    ];
    await api.post(`${folio}/lines/${night?.lineId}/split`, { allocations });
    // One zero too many: 900,000 instead of 90,000, or 500,000 instead of 50,000.
    await api.post(`${folio}/payments`, { amount: paid * 10, method: 'cash', isFromCompany: true });
    await api.post(`${folio}/payments`, { amount: 180_000, method: 'cash' });
    // The request does not say whose money goes back. Nine tenths of the company's payment must
    // come from the company, since the guest's 180,000 only just covers the other two nights.
    await api.post(`${stay}/refund`, { amount: paid * 9, method: 'cash' });
    // With 50,000 the company still owes 40,000 of its night, and the guest's balance is 0 all the
    // same.
    expect(await api.get(folio)).toMatchObject({ companyPaid: paid, balance: 0 });
  },
);

test('a split line that is corrected is still paid by the same payers', async () => {
  const { api, roomId, book } = await hotelAtWork();
  const stay = await book({ ratePlanId: null });
  await api.post(`${stay}/deposits`, { amount: 300_000, method: 'bank_transfer', isFromCompany: true });
  await api.post(`${stay}/room`, { roomId });
  const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
  const [first, second] = (await api.get<Folio>(folio)).lines;
  // The first night falls wholly to the agent, and the second is shared one third to the guest and
  // two thirds to the agent.
  for (const [line, guest] of [
    [first, 0],
    [second, 30_000],
  ] as const) {
    const allocations = [
      { amount: guest, payerLabel: 'Guest', allocationType: 'room' },
      { amount: 90_000 - guest, payerLabel: 'Safari Agents', allocationType: 'company' },
    ];
    await api.post(`${folio}/lines/${line?.lineId}/split`, { allocations });
    // The price passes through 0, where the shares are all 0 and their proportion can no longer be
    // worked out from the amounts. At 60,000 it has to be there again.
    for (const unitPrice of [0, 60_000])
      await api.put(`${folio}/lines/${line?.lineId}`, { description: 'Night', quantity: 1, unitPrice });
  }
  // The agent bears 60,000 + 40,000 and the guest 0 + 20,000 + 90,000. The agent's larger deposit
  // does not lower the guest's 110,000.
  expect(await api.get(folio)).toMatchObject({ charges: 210_000, companyShare: 100_000, balance: 110_000 });
});

test('a guest in the house moves to another room with the bill', async () => {
  const { api, context, roomId, booking, book } = await hotelAtWork();
  const dates = { checkIn: today(), checkOut: addDays(today(), 2) };
  // Together these take both rooms of the first type, so a room becomes free there only if the
  // move gives one back.
  const [stay, next] = [await book(dates), await book(dates)];
  await api.post(`${stay}/room`, { roomId });
  const folio = `${HOTEL}/folios/${(await api.post<Folio>(`${stay}/check-in`)).folioId}`;
  await api.post(`${folio}/lines`, { lineType: 'pos', description: 'Wine', quantity: 1, unitPrice: 50_000 });
  // Kept from before the move. The new room costs 900,000 a night, so any new pricing would show
  // at once.
  const { charges } = await api.get<Folio>(folio);
  const { roomTypeId } = await api.post<RoomType>(`${HOTEL}/room-types`, {
    code: 'SEA',
    name: 'Sea',
    baseRate: 900_000,
  });
  const sea = await api.post<Room>(`${HOTEL}/rooms`, { roomNumber: '201', roomTypeId });
  const other = rooms.list(context, { roomNumber: '102' })[0];

  await api.post(`${next}/room`, { roomId: other?.roomId });
  // The other room belongs to a guest who has not arrived yet, and that is enough to refuse the
  // move.
  await refusedAs(api.post(`${stay}/room`, { roomId: other?.roomId }), 'room_taken');
  // Moving to the room the guest is already in is refused too.
  await refusedAs(api.post(`${stay}/room`, { roomId }), 'room_occupied');
  await api.post(`${stay}/room`, { roomId: sea.roomId });
  expect(await api.get(folio)).toMatchObject({ roomNumber: '201', charges });
  expect(await api.get(stay)).toMatchObject({ roomNumber: '201', roomTypeName: 'Sea' });
  // The room left behind needs cleaning just as it does after a check-out.
  expect(rooms.get(context, roomId).status).toBe('dirty');
  // The move freed a place in the first type and filled the only room of the new one, so one
  // booking passes and the next is refused.
  await book(dates);
  await refusedAs(book({ ...booking, ...dates, roomTypeId, ratePlanId: null }), 'fully_booked');
});

test('a finished cleaning cleans the room and issues its linen, and both are taken back with it', async () => {
  const { api, context, roomId } = await hotelAtWork();
  await api.put(`${HOTEL}/rooms/${roomId}`, { status: 'dirty' });
  const { taskId } = await api.post<HousekeepingTask>(`${HOTEL}/tasks`, { roomId, taskType: 'cleaning' });
  const task = `${HOTEL}/tasks/${taskId}`;
  await api.post(`${task}/start`);
  // No stock item has this code yet. The refusal must leave the task open and the room dirty, so
  // that the same task can be finished further down.
  await refusedAs(
    api.post(`${task}/complete`, { usage: [{ itemCode: 'LINEN-STD', quantity: 2 }] }),
    'unknown_item_code',
  );
  expect(rooms.get(context, roomId).status).toBe('dirty');
  await api.post('/api/inventory/items', { name: 'Bed sheet', sku: 'LINEN-STD', quantity: 10 });
  // The code is matched without regard to case: 'linen-std' finds 'LINEN-STD' and takes 2 of its
  // 10.
  await api.post(`${task}/complete`, { usage: [{ itemCode: 'linen-std', quantity: 2 }] });
  expect(rooms.get(context, roomId).status).toBe('clean');
  const inStock = () => holdings.list(context).map(({ quantity }) => quantity);
  expect(inStock()).toEqual([8]);
  await api.post(`${task}/reopen`);
  // Reopening puts the 2 sheets back and marks the room dirty again, so finishing the task a
  // second time would not count them twice.
  expect([rooms.get(context, roomId).status, inStock()]).toEqual(['dirty', [10]]);
});

test('guests with one phone number share a contact but no activity, and are welcomed in the words of the catalogue', async () => {
  const { api, context } = await hotelAtWork();
  const sync = (guestId: string) => api.post(`${HOTEL}/hand-offs/contact`, { guestId });
  async function register(firstName: string, phone: string) {
    const { guestId } = await api.post<Guest>(`${HOTEL}/guests`, { firstName, phone });
    await sync(guestId);
    return guestId;
  }
  // One number in two forms. Both are stored as 255754111222, which is why only one contact
  // results.
  const [juma, asha] = [await register('Juma', '0754 111 222'), await register('Asha', '+255754111222')];
  expect(contacts.list(context)).toHaveLength(1);
  await api.post(`${HOTEL}/hand-offs/activity`, { guestId: asha, type: 'hotel-complaint', note: 'No hot water' });
  // The shared contact must not carry one guest's complaint over to the other.
  expect(await api.get(`${HOTEL}/guests/${juma}/view`)).toMatchObject({ activities: [] });
  expect(await api.get(`${HOTEL}/guests/${asha}/view`)).toMatchObject({ activities: [{ note: 'No hot water' }] });
  await api.put(`${HOTEL}/guests/${asha}`, { firstName: 'Asha', phone: '0754333444' });
  await sync(asha);
  // With a number of her own the second guest gets a second contact, and the first keeps his name
  // and number. Changing the shared contact would have taken his away.
  expect(contacts.list(context)).toMatchObject([
    { firstName: 'Juma', phoneNumber: '255754111222' },
    { firstName: 'Asha', phoneNumber: '255754333444' },
  ]);

  // The account is given a balance first, since sending the text message draws on it.
  smsAccount.merge(context, { balance: 10 });
  const welcome = {
    templateKey: 'hotel-welcome',
    channel: 'sms',
    recipientPhone: '0754111222',
    variables: { guestName: 'Juma' },
  };
  await api.post('/api/notifications/send', welcome);
  // The pattern allows no opening brace between the greeting and the name, so a placeholder that
  // was not filled in fails the test.
  expect(smsMessages.list(context)[0]?.body).toMatch(/^Karibu \w[^{]+, Juma!/);
});

test('the server keeps each role to its tabs, and the roles to their managers', async () => {
  const { company, booking } = await hotelAtWork();
  const newMember = () => company.addMember({ roles: ['employee'], moduleAccess: ['hotel'] });
  const [auditor, manager, unassigned] = [newMember(), newMember(), newMember()];
  // She has no access to the hotel module; the hotel role given below is what opens the tasks to
  // her.
  const cleaner = company.addMember({ roles: ['employee'], moduleAccess: ['crm'] });
  const assigned: Parameters<typeof assignHotelRoles>[1] = [
    [cleaner, 'housekeeping'],
    [auditor, 'auditor'],
    [manager, 'manager'],
  ];
  await assignHotelRoles(company, assigned);

  await cleaner.api.get(`${HOTEL}/tasks`);
  await refusedAs(cleaner.api.get(`${HOTEL}/folios`), 'permission_denied');
  // Her role opens the hotel and nothing else, so the other module answers with
  // `module_access_denied` and not `permission_denied`.
  await refusedAs(cleaner.api.get('/api/manufacturing/actions?type=menu-item'), 'module_access_denied');
  await auditor.api.get(`${HOTEL}/folios`);
  await refusedAs(auditor.api.post(`${HOTEL}/reservations`, booking), 'permission_denied');

  // Access to the module without an assigned role does not include the right to write roles.
  await refusedAs(assignHotelRoles(unassigned, assigned), 'permission_denied');
  // An empty list would take away all three assignments, the manager's own included, which
  // `requireRoleManager` leaves to administrators.
  await refusedAs(assignHotelRoles(manager, []), 'admin_required');
  // Repeating the existing assignments matters: only because none is missing does adding a fourth
  // pass for a manager.
  await assignHotelRoles(manager, [...assigned, [unassigned, 'front_desk']]);
});
