/*
 * Sets up a small hotel through the API for tests, and gives members hotel roles. The records are
 * posted in order, because rate plan and rooms need the id of the room type. `smallHotel` returns
 * the booking as data only, so a test posts it itself, changed if it likes.
 */
import { addDays, startOfWeek } from '#contract/calendar-day.ts';
import type { Guest } from '#contract/hotel/guests.ts';
import { rolesSettingKey } from '#contract/hotel/roles.ts';
import type { RatePlan, Room, RoomType } from '#contract/hotel/rooms.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export const HOTEL = '/api/hotel';

/** Two rooms, a plan of 150,000 / 180,000, a guest, and a booking of last week's Thursday to Sunday to send. */
export async function smallHotel({ api }: SignedIn) {
  const { roomTypeId } = await api.post<RoomType>(`${HOTEL}/room-types`, {
    code: 'DLX',
    name: 'Deluxe',
    baseRate: 90_000,
  });
  // Both rates differ from the base rate of 90,000, so a total shows whether the plan was applied.
  const plan = { name: 'Rack', roomTypeId, weekdayRate: 150_000, weekendRate: 180_000 };
  const { ratePlanId } = await api.post<RatePlan>(`${HOTEL}/rate-plans`, plan);
  const { roomId } = await api.post<Room>(`${HOTEL}/rooms`, { roomNumber: '101', roomTypeId });
  await api.post(`${HOTEL}/rooms`, { roomNumber: '102', roomTypeId });
  const { guestId } = await api.post<Guest>(`${HOTEL}/guests`, { firstName: 'Amina', lastName: 'Mwinyi' });
  // Four days before a Monday is a Thursday, and three days on is Sunday, which makes three
  // nights.
  const checkIn = addDays(startOfWeek(), -4);
  return { roomId, booking: { guestId, roomTypeId, ratePlanId, checkIn, checkOut: addDays(checkIn, 3) } };
}

export function assignHotelRoles({ api, context }: SignedIn, assigned: [member: SignedIn, roleKey: string][]) {
  // Keyed by user, so if a member is listed twice, the last role counts.
  const assignments = Object.fromEntries(assigned.map(([member, roleKey]) => [member.context.userId, { roleKey }]));
  const roles = { housekeeping: { name: 'Housekeeping', hotelOnly: true, tabs: ['rooms', 'housekeeping'] } };
  // The setting is one JSON text with roles and assignments together. A second call builds it from
  // its own list alone, so pass all members at once.
  return api.patch('/api/tenants/settings', {
    [rolesSettingKey(context.tenantId)]: JSON.stringify({ roles, assignments }),
  });
}
