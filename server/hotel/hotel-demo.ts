/*
 * Fills a demo company with a small hotel whose dates are counted from today, so that it shows
 * past, current and coming stays whenever it is made. Part of the data goes through the HTTP API
 * and part through the server's own functions, chiefly where a step must carry a past day. Guests
 * and rooms come first because stays refer to their ids, and upkeep follows the stays because it
 * works on the rooms they leave behind.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { Guest } from '#contract/hotel/guests.ts';
import type { Shift } from '#contract/hotel/hotel-requests.ts';
import { rolesSettingKey } from '#contract/hotel/roles.ts';
import type { HousekeepingTask, RatePlan, Room, RoomType } from '#contract/hotel/rooms.ts';
import { members } from '#server/platform/company/members.ts';
import { type DemoCompany, defineDemo } from '#server/platform/demo.ts';
import { closeFolio } from './check-out.ts';
import { payFolio, sumsOf } from './folios.ts';
import { folios, rooms, shifts } from './records.ts';
import { assignRoom, book, checkIn, takeDeposit } from './reservations.ts';

const HOTEL = '/api/hotel';

const ROOM_TYPES = [
  {
    code: 'STD',
    name: 'Standard Double',
    capacity: 2,
    baseRate: 85_000,
    amenities: ['Wi-Fi', 'Breakfast', 'Mosquito net'],
    description: 'A quiet room facing the garden.',
    numbers: ['101', '102', '103', '104'],
  },
  {
    code: 'DLX',
    name: 'Deluxe Mountain View',
    capacity: 2,
    baseRate: 140_000,
    amenities: ['Wi-Fi', 'Breakfast', 'Balcony', 'Minibar'],
    description: 'A king bed and a balcony towards Mount Meru.',
    numbers: ['201', '202', '203'],
  },
  {
    code: 'FAM',
    name: 'Family Suite',
    capacity: 4,
    baseRate: 220_000,
    amenities: ['Wi-Fi', 'Breakfast', 'Lounge', 'Kitchenette'],
    description: 'Two bedrooms and a lounge.',
    numbers: ['301'],
  },
];

/**
 * Each name is exactly two words, since `registerGuests` splits on the space and keeps two parts.
 */
const GUESTS = [
  'Amina Mwinyi',
  'Godfrey Lyimo',
  'Wanjiru Kamau',
  'Salum Mbarouk',
  'Upendo Mollel',
  'Deogratias Massawe',
  'Zawadi Kileo',
  'Hamisi Ngonyani',
  'Faraja Sanga',
  'Imani Chuwa',
];
const SOURCES = ['phone', 'walk-in', 'website', 'agent', 'corporate'];

/** The room, the arrival in days from today, the nights, and how it ended if the guest never came. */
const STAYS: [string, number, number, ('cancel' | 'no-show')?][] = [
  ['101', -27, 6],
  ['201', -24, 5],
  ['102', -21, 7],
  ['301', -18, 3],
  ['202', -18, 2, 'cancel'],
  ['203', -15, 6],
  ['101', -12, 5],
  ['103', -12, 1, 'no-show'],
  ['201', -9, 4],
  ['103', -7, 6],
  ['101', -4, 4],
  ['202', -3, 5],
  ['301', -2, 4],
  ['102', -1, 3],
  ['201', 0, 2],
  ['103', 0, 3],
  ['203', 3, 4],
  ['101', 6, 2],
];

async function furnish({ api }: DemoCompany): Promise<Map<string, string>> {
  // Maps a room type's id to its rate plan's id, so that `fillStays` can find the plan from the
  // room alone.
  const planOfType = new Map<string, string>();
  // `numbers` is taken out here so that the room type is posted without it.
  for (const { numbers, ...type } of ROOM_TYPES) {
    const { roomTypeId } = await api.post<RoomType>(`${HOTEL}/room-types`, type);
    // A weekend night costs 20,000 more: 85,000 becomes 105,000 for the first type.
    const rates = { weekdayRate: type.baseRate, weekendRate: type.baseRate + 20_000 };
    const plan = { name: `${type.name} B&B`, roomTypeId, ...rates, cancellationPolicy: '24h free' };
    planOfType.set(roomTypeId, (await api.post<RatePlan>(`${HOTEL}/rate-plans`, plan)).ratePlanId);
    for (const roomNumber of numbers) {
      // The floor is the first digit of the number, so '301' is on floor 3. A two-digit floor
      // would need another rule.
      await api.post<Room>(`${HOTEL}/rooms`, { roomNumber, roomTypeId, floor: Number(roomNumber[0]) });
    }
  }
  return planOfType;
}

async function registerGuests({ api }: DemoCompany): Promise<string[]> {
  const guestIds: string[] = [];
  for (const [index, name] of GUESTS.entries()) {
    const [firstName, lastName] = name.split(' ');
    const isVisitor = lastName === 'Kamau';
    // The index keeps phone and document numbers distinct: index 1 gives 410,200 + 1,317, so the
    // phone is 0767411517.
    const { guestId } = await api.post<Guest>(`${HOTEL}/guests`, {
      firstName,
      lastName,
      phone: `0767${410_200 + index * 1317}`,
      email: `${name.replace(' ', '.').toLowerCase()}@barua.test`,
      idDocType: isVisitor ? 'passport' : 'driving-licence',
      idDocNumber: isVisitor ? 'AK0482913' : `400${7_281_000 + index * 4243}`,
      nationality: isVisitor ? 'KE' : 'TZ',
    });
    guestIds.push(guestId);
  }
  return guestIds;
}

async function fillStays({ api, context }: DemoCompany, guestIds: string[], planOfType: Map<string, string>) {
  // The list runs in order of arrival, so an earlier stay in a room is closed before the next
  // guest checks in there. Guests and sources repeat by remainder: index 10 is the first guest
  // again.
  for (const [index, [roomNumber, offset, nights, ending]] of STAYS.entries()) {
    const { roomId = '', roomTypeId = '' } = rooms.findBy(context, { roomNumber }) ?? {};
    const dates = { checkIn: addDays(today(), offset), checkOut: addDays(today(), offset + nights) };
    const { reservationId } = book(context, {
      ...dates,
      guestId: guestIds[index % guestIds.length] ?? '',
      roomTypeId,
      ratePlanId: planOfType.get(roomTypeId) ?? null,
      source: SOURCES[index % SOURCES.length] ?? '',
      adults: 1 + (index % 2),
      kids: roomNumber === '301' ? 2 : 0,
    });
    // `ending` is also the last part of the request's path, so the words in `STAYS` must match the
    // API's.
    if (ending) await api.post(`${HOTEL}/reservations/${reservationId}/${ending}`);
    // Cancelled, missed and coming stays stop here without a room.
    if (ending || offset > 0) continue;

    assignRoom(context, reservationId, roomId);
    // With the filters above, this leaves arrivals from four days ago up to today at even places
    // in the list: indexes 10, 12 and 14.
    if (offset > -5 && index % 2 === 0)
      takeDeposit(context, reservationId, { amount: 150_000, method: 'mobile_money' }, dates.checkIn);
    // Today's arrivals have a room but are not checked in, which leaves them for the user to try.
    if (offset === 0) continue;

    const { folioId } = checkIn(context, reservationId);
    const dinner = { lineType: 'pos', description: 'Nyama choma na ndizi', quantity: 2, unitPrice: 18_000 };
    await api.post(`${HOTEL}/folios/${folioId}/lines`, dinner);
    // A guest who leaves today or later keeps an open folio. The stay at -4 for 4 nights ends
    // today, so it is one of these.
    if (dates.checkOut >= today()) continue;

    // The balance is read after the dinner of 2 × 18,000 is added, and paid in full before
    // closing, because a folio that is owed money refuses to close. Both steps carry the day of
    // departure instead of today.
    payFolio(
      context,
      folioId,
      { amount: sumsOf(context, folios.get(context, folioId)).balance, method: 'mobile_money' },
      dates.checkOut,
    );
    closeFolio(context, folioId, dates.checkOut);
    // Room 103 keeps the status that check-out gave it, as `fillUpkeep` plans its cleaning.
    if (roomNumber !== '103') rooms.update(context, roomId, { status: roomNumber === '201' ? 'inspected' : 'clean' });
  }
}

async function fillUpkeep({ api, context }: DemoCompany, guestIds: string[]) {
  const inRoom = (roomNumber: string) => ({ roomId: rooms.findBy(context, { roomNumber })?.roomId });
  const cleaning = { ...inRoom('103'), taskType: 'cleaning', assignedToUserId: context.userId };
  const { taskId } = await api.post<HousekeepingTask>(`${HOTEL}/tasks`, cleaning);
  await api.post(`${HOTEL}/tasks/${taskId}/start`);
  await api.post(`${HOTEL}/tasks`, { ...inRoom('202'), taskType: 'turndown' });
  await api.post(`${HOTEL}/tasks`, { ...inRoom('301'), taskType: 'linen-change' });

  // No stay in `STAYS` uses room 104, so taking it out of order disturbs no booking.
  await api.put(`${HOTEL}/rooms/${inRoom('104').roomId}`, { status: 'ooo', notes: 'Waiting for a new water heater' });
  await api.post(`${HOTEL}/tickets`, { ...inRoom('104'), severity: 'high', title: 'Water heater leaks' });
  await api.post(`${HOTEL}/tickets`, { ...inRoom('202'), severity: 'low', title: 'Balcony door sticks' });
  await api.post(`${HOTEL}/guests/${guestIds[1]}/complaints`, {
    severity: 'medium',
    text: 'The generator is loud at night.',
  });

  const { shiftId } = await api.post<Shift>(`${HOTEL}/shifts`, { openingCash: 200_000, note: 'Evening shift' });
  await api.post(`${HOTEL}/shifts/${shiftId}/close`, { closingCash: 485_000 });
  // The offset fixes the hour whatever the server's time zone: 14:00 is stored as 11:00 UTC of the
  // day before today.
  const lastNight = (time: string) => new Date(`${addDays(today(), -1)}T${time}+03:00`).toISOString();
  // The requests above carry no times, so yesterday's hours are written straight to the record.
  shifts.update(context, shiftId, { openedAt: lastNight('14:00'), closedAt: lastNight('22:05') });
  await api.post(`${HOTEL}/shifts`, { openingCash: 200_000, note: 'Day shift' });
}

async function appointManager({ api, context, tenantId }: DemoCompany) {
  const manager = members.findBy(context, { fullName: 'Zawadi Kileo' });
  // Without a member of that name the demo simply has no hotel manager.
  if (!manager) return;
  const { userId, fullName: displayName, email } = manager;
  const assignments = { [userId]: { roleKey: 'manager', displayName, email } };
  // The setting holds JSON text, under a key made for this tenant.
  await api.patch('/api/tenants/settings', { [rolesSettingKey(tenantId)]: JSON.stringify({ assignments }) });
}

export const hotelDemo = defineDemo({
  name: 'hotel',
  async fill(company) {
    const guestIds = await registerGuests(company);
    // `furnish` is an argument and is awaited before `fillStays` starts, so the rooms and plans
    // exist by then.
    await fillStays(company, guestIds, await furnish(company));
    await fillUpkeep(company, guestIds);
    await appointManager(company);
  },
});
