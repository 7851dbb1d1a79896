/*
 * Checks what is sent about room types, rate plans, rooms, housekeeping tasks and maintenance
 * tickets, and derives the types from those checks. A field with a default may be left out of the
 * input but is present in the output type. The stored and listed types add ids and looked-up names
 * to that output, so a change to a schema reaches them too.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, longText, requiredLongText, requiredName, shortText, wholeNumber } from '#contract/field-shapes.ts';

/** A picture of 5 MB, written as a data URL. */
const LONGEST_PICTURE = 7_100_000;

export const roomTypeInput = v.object({
  code: requiredName(inBoth(['A room type needs a code.', 'Aina ya chumba inahitaji msimbo.'])),
  name: requiredName(inBoth(['A room type needs a name.', 'Aina ya chumba inahitaji jina.'])),
  capacity: v.optional(wholeNumber(1, 100), 2),
  baseRate: v.optional(amount, 0),
  amenities: v.optional(v.pipe(v.array(shortText), v.maxLength(100)), []),
  imageUrl: v.optional(v.pipe(v.string(), v.maxLength(LONGEST_PICTURE)), ''),
  description: v.optional(longText, ''),
});
export type RoomTypeInput = v.InferOutput<typeof roomTypeInput>;
export type RoomType = RoomTypeInput & { roomTypeId: string };

export const ratePlanInput = v.object({
  name: requiredName(inBoth(['A rate plan needs a name.', 'Mpango wa bei unahitaji jina.'])),
  roomTypeId: v.string(),
  weekdayRate: amount,
  weekendRate: amount,
  cancellationPolicy: v.optional(longText, ''),
});
export type RatePlanInput = v.InferOutput<typeof ratePlanInput>;
export type RatePlan = RatePlanInput & { ratePlanId: string };

/**
 * `floor` takes a number or a text and sets no range for the number, so -1 passes. `notes` has no
 * default and stays undefined when left out.
 */
export const roomInput = v.object({
  roomNumber: requiredName(inBoth(['A room needs a number.', 'Chumba kinahitaji namba.'])),
  roomTypeId: v.string(),
  floor: v.optional(v.union([v.number(), shortText]), 1),
  status: v.optional(v.picklist(['clean', 'dirty', 'inspected', 'ooo']), 'clean'),
  notes: v.optional(longText),
});
export type RoomInput = v.InferOutput<typeof roomInput>;
export type StoredRoom = RoomInput & { roomId: string };

/**
 * Occupancy stands apart from `status`, which tells only the condition: a `clean` room may well
 * have a guest in it.
 */
export interface Room extends StoredRoom {
  roomTypeName: string;
  /** Of the stay that is in the room; empty when it is free. */
  occupiedCode: string;
  occupiedGuest: string;
}

/**
 * Nobody assigned is always null in the output, whether the field was null or missing. `v.object`
 * drops keys it does not list, so a `status` sent along does not get through.
 */
export const taskInput = v.object({
  roomId: v.string(),
  taskType: v.picklist(['cleaning', 'deep-clean', 'turndown', 'linen-change', 'inspection']),
  assignedToUserId: v.nullish(v.string(), null),
});
export type TaskInput = v.InferOutput<typeof taskInput>;

/**
 * A missing `usage` becomes an empty list, while an entry with quantity 0 is refused.
 */
export const usageInput = v.object({
  usage: v.optional(v.array(v.object({ itemCode: shortText, quantity: wholeNumber(1, 100_000) })), []),
});
export type Usage = v.InferOutput<typeof usageInput>['usage'];

export interface HousekeepingTask extends TaskInput {
  taskId: string;
  roomNumber: string;
  status: 'pending' | 'in-progress' | 'done';
  usage?: Usage;
}

/**
 * A title must pass both the required text check and the limit of 254 characters.
 */
export const ticketInput = v.object({
  roomId: v.string(),
  severity: v.optional(v.picklist(['low', 'medium', 'high', 'urgent']), 'low'),
  title: v.pipe(requiredLongText, v.maxLength(254)),
  description: v.optional(longText, ''),
  assignedToUserId: v.nullish(v.string(), null),
  status: v.optional(v.picklist(['open', 'in-progress', 'resolved']), 'open'),
});
export type TicketInput = v.InferOutput<typeof ticketInput>;
export type MaintenanceTicket = TicketInput & { ticketId: string; roomNumber: string };
