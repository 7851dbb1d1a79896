/*
 * Defines the store collections of the hotel, with small helpers for auditing and name lookups.
 * Each collection is built when the module loads, and building it also adds its audit name to the
 * shared `HOTEL_ENTITIES` list. `audit` derives the entity type from a collection's noun by the
 * same function, so the entries it writes match that list. `remembered` wraps a lookup in a cache
 * that lives as long as the returned function.
 */
import { guestName } from '#contract/hotel/guest-name.ts';
import type { Guest, StoredComplaint } from '#contract/hotel/guests.ts';
import type { Shift, Snapshot } from '#contract/hotel/hotel-requests.ts';
import type { HousekeepingTask, MaintenanceTicket, RatePlan, RoomType, StoredRoom } from '#contract/hotel/rooms.ts';
import type { StoredFolio, StoredReservation } from '#contract/hotel/stays.ts';
import { type Noun, RECORD_NAMES, replaced } from '#contract/record-names.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const entityType = (noun: string) => noun.replaceAll(' ', '_');

/** What the audit trail calls the hotel's records. */
export const HOTEL_ENTITIES: string[] = [];

/**
 * The type of `kind` admits only nouns that exist as `hotel …` in the record names. For 'room
 * type' the noun is 'hotel room type', the audit name 'hotel_room_type' and the id prefix
 * 'room-type'.
 */
function hotelRecords<Row extends object, Id extends keyof Row & string>(
  kind: Noun extends infer Name ? (Name extends `hotel ${infer Kind}` ? Kind : never) : never,
  idField: Id,
  indexes: (keyof Row & string)[] = [],
) {
  const noun = `hotel ${kind}` as const;
  HOTEL_ENTITIES.push(entityType(noun));
  const name = replaced(RECORD_NAMES[noun][0], ' ', '-');
  return defineCollection<Row, Id>({ name, module: 'hotel', noun, idField, idPrefix: kind.replace(' ', '-'), indexes });
}

export const roomTypes = hotelRecords<RoomType, 'roomTypeId'>('room type', 'roomTypeId');
export const ratePlans = hotelRecords<RatePlan, 'ratePlanId'>('rate plan', 'ratePlanId');
export const rooms = hotelRecords<StoredRoom, 'roomId'>('room', 'roomId');
export const tasks = hotelRecords<HousekeepingTask, 'taskId'>('task', 'taskId');
export const tickets = hotelRecords<MaintenanceTicket, 'ticketId'>('ticket', 'ticketId');
export const guests = hotelRecords<Guest, 'guestId'>('guest', 'guestId');
export const complaints = hotelRecords<StoredComplaint, 'complaintId'>('complaint', 'complaintId');
/**
 * Indexed by guest and room, the fields by which stays are looked up for a guest's list or a
 * room's occupant.
 */
export const reservations = hotelRecords<StoredReservation, 'reservationId'>('reservation', 'reservationId', [
  'guestId',
  'roomId',
]);
export const folios = hotelRecords<StoredFolio, 'folioId'>('folio', 'folioId');
export const shifts = hotelRecords<Shift, 'shiftId'>('shift', 'shiftId');
export const snapshots = hotelRecords<Snapshot, 'snapshotDate'>('snapshot', 'snapshotDate');

export function audit(
  context: TenantContext,
  { noun }: { noun: string },
  entityId: string,
  action: string,
  summary: string,
): void {
  recordAudit(context, { entityType: entityType(noun), entityId, action, summary });
}

/** For a list, which names the same few records on many rows. */
export function remembered(lookUp: (id: string) => string | undefined): (id: string | undefined) => string {
  const known = new Map<string, string>();
  return (id = '') => {
    // A lookup that finds nothing is kept as '', which `??` accepts as known, so a missing record
    // is not looked up again either.
    const name = known.get(id) ?? lookUp(id) ?? '';
    known.set(id, name);
    return name;
  };
}

export const guestNames = (context: TenantContext) => remembered((id) => guestName(guests.find(context, id)));
export const roomTypeNames = (context: TenantContext) => remembered((id) => roomTypes.find(context, id)?.name);
