/*
 * Sets up the hotel's access to the server and the records its screens share.
 */
import { computed } from '@preact/signals';
import { createModuleData } from '#core/requests/module-data.ts';
import { tenantId } from '#core/session/session-store.ts';

export const hotelData = createModuleData({
  // A function, so the tenant is read when it is called and not fixed when the module loads.
  supplies: () => ({ tenantId: tenantId() }),
  changes: { '/hotel/hand-offs': [] },
});

/**
 * Made once for the module, so every importer of this or the lists below shares the same data.
 */
export const overview = hotelData.resource('GET /hotel/overview');
export const reservations = hotelData.list('GET /hotel/reservations', 'reservations');
export const guests = hotelData.list('GET /hotel/guests', 'guests');
export const rooms = hotelData.list('GET /hotel/rooms', 'rooms');
export const roomTypes = hotelData.list('GET /hotel/room-types', 'roomTypes');
export const ratePlans = hotelData.list('GET /hotel/rate-plans', 'ratePlans');
export const staff = hotelData.list('GET /hotel/staff', 'staff');
/** By user id. */
export const staffNames = computed(() => new Map(staff.data?.map(({ userId, fullName }) => [userId, fullName])));
export const currentShift = hotelData.resource('GET /hotel/shifts/current');
