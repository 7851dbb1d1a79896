/*
 * Serves the hotel's room types, rate plans, rooms, housekeeping tasks and repair tickets as
 * collections, plus a short staff list. The `prepare` hooks check input before it is stored, and
 * `beforeDelete` guards what live reservations still use. Completing a task issues the used items
 * from stock and sets the room's status; reopening it undoes both. Issuing and undoing find each
 * other through the reference that `usageOf` builds. Changes to prices first call
 * `keepAgreedRates`, so that stays already booked are dealt with before the new price is stored.
 */
import { inBoth } from '#contract/both-languages.ts';
import { guestName } from '#contract/hotel/guest-name.ts';
import {
  type HousekeepingTask,
  ratePlanInput,
  type Room,
  roomInput,
  type RoomInput,
  roomTypeInput,
  type StoredRoom,
  taskInput,
  ticketInput,
  type Usage,
  usageInput,
} from '#contract/hotel/rooms.ts';
import { isSameName } from '#contract/name-key.ts';
import { defineArea } from '#server/platform/area.ts';
import { members } from '#server/platform/company/members.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { statusAction } from '#server/platform/status-actions.ts';
import { items } from '#server/stock/items.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import { undoMovements } from '#server/stock/record-movement.ts';
import { movements } from '#server/stock/stock-records.ts';
import { LIVE } from './availability.ts';
import { hotelRights } from './hotel-rights.ts';
import { keepAgreedRates } from './prices.ts';
import { guests, ratePlans, reservations, rooms, roomTypes, tasks, tickets } from './records.ts';

const { right } = hotelRights;

function requireNoLiveStay(context: TenantContext, of: { roomId: string } | { ratePlanId: string }): void {
  // One stay is enough to refuse and to name in the message, hence the limit.
  const [stay] = reservations.list(context, { ...of, status: { in: LIVE } }, { limit: 1 });
  if (stay)
    refuse(409, 'in_use', [`Reservation ${stay.code} still needs it.`, `Nafasi ${stay.code} bado inakihitaji.`]);
}

function checkedRoom(context: TenantContext, room: RoomInput, previous: StoredRoom | undefined): RoomInput {
  roomTypes.get(context, room.roomTypeId);
  // Compared by `isSameName` over all rooms, not by exact text. On an update the room finds
  // itself, which the next line lets pass.
  const twin = rooms.list(context).find(({ roomNumber }) => isSameName(roomNumber, room.roomNumber));
  if (twin && twin.roomId !== previous?.roomId)
    refuse(409, 'duplicate_room', [
      `Room ${twin.roomNumber} already exists.`,
      `Chumba ${twin.roomNumber} tayari kipo.`,
    ]);
  // A stay's type and its room's type must agree, so the type is fixed while a live stay has the
  // room.
  if (previous && previous.roomTypeId !== room.roomTypeId) requireNoLiveStay(context, { roomId: previous.roomId });
  return room;
}

function presentRoom(context: TenantContext, room: StoredRoom): Room {
  // Occupied means that a guest is checked in, whatever the dates. An empty room gets '' for both
  // the code and the guest.
  const stay = reservations.findBy(context, { roomId: room.roomId, status: 'checked-in' });
  return {
    ...room,
    roomTypeName: roomTypes.find(context, room.roomTypeId)?.name ?? '',
    occupiedCode: stay?.code ?? '',
    occupiedGuest: guestName(guests.find(context, stay?.guestId)),
  };
}

type RoomWork = { roomId: string; assignedToUserId: string | null };

/** A task or a repair stays listed when its room is deleted, so it keeps the room's number itself. */
function placedWork<Work extends RoomWork>(
  context: TenantContext,
  work: Work,
  previous?: RoomWork & { roomNumber: string },
) {
  // Only a newly chosen member is looked up. Work that stays with the same person can still be
  // edited when that person is no longer a member.
  if (work.assignedToUserId && work.assignedToUserId !== previous?.assignedToUserId)
    members.get(context, work.assignedToUserId);
  // For an unchanged room the number is taken from the previous record, so work on a deleted room
  // can still be saved. Another room must exist.
  const { roomNumber } = previous?.roomId === work.roomId ? previous : rooms.get(context, work.roomId);
  return { ...work, roomNumber };
}

/**
 * Shows the room's present number after a renumbering, and falls back to the one stored with the
 * work once the room is deleted.
 */
function withRoomNumber<Work extends RoomWork & { roomNumber: string }>(context: TenantContext, work: Work): Work {
  return { ...work, roomNumber: rooms.find(context, work.roomId)?.roomNumber ?? work.roomNumber };
}

/**
 * Written on each stock movement of a task and used to find those movements again. With another
 * type or id here, usage issued earlier could no longer be undone.
 */
const usageOf = ({ taskId }: HousekeepingTask) => ({ type: 'hotel_task', id: taskId });

function issueUsage(context: MemberContext, task: HousekeepingTask, usage: Usage): void {
  for (const { itemCode, quantity } of usage) {
    // Items without a code are passed over, so they can never match.
    const item = items.list(context).find(({ sku }) => sku && isSameName(sku, itemCode));
    if (!item)
      refuse(400, 'unknown_item_code', [
        `No stock item has the code ${itemCode}.`,
        `Hakuna bidhaa ya stoki yenye msimbo ${itemCode}.`,
      ]);
    issueStock(context, {
      itemId: item.itemId,
      quantity,
      movementType: 'adjustment_out',
      narration: inBoth([`Housekeeping, room ${task.roomNumber}`, `Usafi, chumba ${task.roomNumber}`]),
      source: usageOf(task),
    });
  }
}

/**
 * A task type that is missing here leaves the room's status as it is.
 */
const ROOM_STATUS_AFTER: Partial<Record<HousekeepingTask['taskType'], StoredRoom['status']>> = {
  cleaning: 'clean',
  'deep-clean': 'clean',
  inspection: 'inspected',
};

function finishTask(context: MemberContext, task: HousekeepingTask): void {
  issueUsage(context, task, task.usage ?? []);
  // The room may have been deleted since the task was made; the stock is issued all the same.
  const [room, status] = [rooms.find(context, task.roomId), ROOM_STATUS_AFTER[task.taskType]];
  // Cleaning does not repair a room.
  if (room && status && room.status !== 'ooo') rooms.update(context, room.roomId, { status });
}

/** What was used is back in stock at the cost at which it left, and the room waits for its cleaning again. */
function takeBackTask(context: TenantContext, task: HousekeepingTask, { usage = [] }: HousekeepingTask): void {
  const source = usageOf(task);
  // Earlier, the stock did not tell which task it had gone to.
  if (usage.length > 0 && movements.count(context, { referenceType: source.type, referenceId: source.id }) === 0) {
    refuse(409, 'usage_unknown', [
      'What this task used cannot be told from the stock. Correct it in Inventory.',
      'Stoki haionyeshi kilichotumika kwa kazi hii. Kirekebishe kwenye Stoki.',
    ]);
  }
  undoMovements(context, source);
  const room = rooms.find(context, task.roomId);
  // The status goes back only if the room still has the one this task gave it. If a cleaned room
  // was inspected since, reopening the cleaning leaves it 'inspected'. Reopening an inspection
  // makes it 'clean', reopening a cleaning 'dirty'.
  if (room && room.status === ROOM_STATUS_AFTER[task.taskType])
    rooms.update(context, room.roomId, { status: task.taskType === 'inspection' ? 'clean' : 'dirty' });
}

export const roomsArea = defineArea({
  modules: ['hotel'],
  routes: [
    serveCollection(roomTypes, {
      path: '/hotel/room-types',
      listKey: 'roomTypes',
      omit: ['read', 'delete'],
      permissions: { read: right('prices.read'), write: right('room-types.write') },
      // Cheapest first, by base rate.
      sort: (first, second) => first.baseRate - second.baseRate,
      body: roomTypeInput,
      prepare(context, type, previous) {
        const twin = roomTypes.list(context).find(({ code }) => isSameName(code, type.code));
        if (twin && twin.roomTypeId !== previous?.roomTypeId)
          refuse(409, 'duplicate_code', [`${twin.name} already has this code.`, `${twin.name} tayari ina msimbo huu.`]);
        // Called while the old base rate is still stored; after the update the former price could
        // not be read from the type any more. A new type has no stays to protect.
        if (previous) keepAgreedRates(context, { roomTypeId: previous.roomTypeId });
        return type;
      },
    }),

    serveCollection(ratePlans, {
      path: '/hotel/rate-plans',
      listKey: 'ratePlans',
      omit: ['read'],
      permissions: { read: right('prices.read'), write: right('rate-plans.write') },
      body: ratePlanInput,
      // A plan cannot move to another room type while a live stay uses it, since plan and stay
      // must have the same type. Its agreed rates are kept before the change, as with room types.
      prepare(context, plan, previous) {
        roomTypes.get(context, plan.roomTypeId);
        if (previous && previous.roomTypeId !== plan.roomTypeId)
          requireNoLiveStay(context, { ratePlanId: previous.ratePlanId });
        if (previous) keepAgreedRates(context, { ratePlanId: previous.ratePlanId });
        return plan;
      },
      beforeDelete: (context, { ratePlanId }) => requireNoLiveStay(context, { ratePlanId }),
    }),

    serveCollection(rooms, {
      path: '/hotel/rooms',
      listKey: 'rooms',
      omit: ['read'],
      permissions: { read: right('rooms.read'), write: right('rooms.write') },
      // Numeric comparison puts room 9 before room 10, where plain text order would put 10 first.
      sort: (first, second) => first.roomNumber.localeCompare(second.roomNumber, 'en', { numeric: true }),
      body: roomInput,
      prepare: checkedRoom,
      present: presentRoom,
      beforeDelete: (context, { roomId }) => requireNoLiveStay(context, { roomId }),
    }),

    serveCollection(tasks, {
      path: '/hotel/tasks',
      listKey: 'tasks',
      omit: ['read'],
      permissions: {
        read: right('housekeeping.read'),
        write: right('housekeeping.write'),
        create: right('new-task.write'),
      },
      body: taskInput,
      prepare(context, task, previous) {
        // What a finished task used has left the stock, so it must be reopened before it can be
        // edited.
        if (previous?.status === 'done') refuse(409, 'invalid_status', ['This task is done.', 'Kazi hii imekamilika.']);
        // The status is taken from the stored task, so an edit cannot change it; only the actions
        // below move it. A new task starts as 'pending'.
        return { ...placedWork(context, task, previous), status: previous?.status ?? 'pending' };
      },
      present: (context, task) => withRoomNumber(context, task),
      actions: {
        start: statusAction({ from: ['pending'], to: 'in-progress' }),
        complete: statusAction({ from: ['in-progress'], to: 'done' }, { body: usageInput, after: finishTask }),
        reopen: statusAction(
          { from: ['done'], to: 'in-progress' },
          { stamp: 'reopened', changes: () => ({ usage: undefined }), after: takeBackTask },
        ),
      },
    }),

    serveCollection(tickets, {
      path: '/hotel/tickets',
      listKey: 'tickets',
      omit: ['read'],
      permissions: {
        read: right('maintenance.read'),
        write: right('maintenance.write'),
        create: right('new-ticket.write'),
      },
      body: ticketInput,
      // Tickets share the placement rules of tasks but have no effect on the room's status.
      prepare: (context, ticket, previous) => placedWork(context, ticket, previous),
      present: (context, ticket) => withRoomNumber(context, ticket),
    }),

    serve('GET /hotel/staff', (context) => ({
      staff: members.list(context).map(({ userId, fullName }) => ({ userId, fullName })),
    })),
  ],
});
