/*
 * Gathers the hotel module's reads, writes and formatters into one object with plain results.
 * Reads are unwrapped from the Result type: lists become arrays, single values become null or
 * undefined on failure.
 */
import type { Metric } from '#contract/hotel/hotel-requests.ts';
import { formatMoney } from '#core/money.ts';
import type { Result } from '#core/requests/request.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { currentShift, guests, hotelData, ratePlans, rooms, roomTypes } from './hotel-data.ts';
import * as writes from './hotel-writes.ts';

export { showSection as switchTab } from '#core/page-navigation.ts';

type StatusFilter = { status?: string } | null;

/**
 * A failed result becomes undefined and its error is dropped.
 */
const dataOf = async <Data>(read: Promise<Result<Data>>) => {
  const result = await read;
  return result.ok ? result.data : undefined;
};

/**
 * A failed read gives an empty array, so callers can loop without a check but cannot tell failure
 * from no records.
 */
const listOf = async <Row>(read: Promise<Result<Row[]>>) => (await dataOf(read)) ?? [];

/**
 * Takes the metric name first and returns a function of the two dates, which is how the five
 * getters below share one request.
 */
const metric = (name: Metric) => (from: string, to: string) =>
  dataOf(hotelData.call('GET /hotel/metrics/:metric', { params: { metric: name }, query: { from, to } }));

/**
 * The writes are spread first, so a later key of the same name would replace one of them.
 */
export const VexlaHotelData = {
  ...writes,
  fmtTsh: formatMoney,
  fmtDate: formatCalendarDate,
  fmtDateTime: formatDateTime,
  // Spreading a null or missing filter gives an empty query, so no status is sent.
  listReservations: (filter?: StatusFilter) =>
    listOf(hotelData.rows('GET /hotel/reservations', 'reservations', { query: { ...filter } })),
  listFolios: (filter?: StatusFilter) =>
    listOf(hotelData.rows('GET /hotel/folios', 'folios', { query: { ...filter } })),
  // Goes through the shared guests resource, the same one the guest picker reads, instead of a
  // separate request.
  listGuests: () => listOf(guests.reload()),
  listComplaints: () => listOf(hotelData.rows('GET /hotel/complaints', 'complaints')),
  listRooms: () => listOf(rooms.reload()),
  listRoomTypes: () => listOf(roomTypes.reload()),
  listRatePlans: () => listOf(ratePlans.reload()),
  listHousekeepingTasks: () => listOf(hotelData.rows('GET /hotel/tasks', 'tasks')),
  listMaintenanceTickets: () => listOf(hotelData.rows('GET /hotel/tickets', 'tickets')),
  listAiCpaSnapshots: () => listOf(hotelData.rows('GET /hotel/snapshots', 'snapshots')),
  listShifts: () => listOf(hotelData.rows('GET /hotel/shifts', 'shifts')),
  listAuditLog: () => listOf(hotelData.rows('GET /hotel/audit-log', 'events')),
  getRoomBoard: async () => (await dataOf(hotelData.call('GET /hotel/rooms'))) ?? null,
  // Inside the function the name means the imported resource, not this property. A failed read and
  // no current shift both give null.
  currentShift: async () => (await dataOf(currentShift.reload()))?.shift ?? null,
  getOccupancy: metric('occupancy'),
  getAdr: metric('adr'),
  getRevpar: metric('revpar'),
  getCancellationRate: metric('cancellation-rate'),
  getNoShowRate: metric('no-show-rate'),
};
