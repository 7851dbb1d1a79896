/*
 * Validates an appointment and derives the input type and the stored record's type from the one
 * schema.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText, optionalText, requiredName, shortText } from '#contract/field-shapes.ts';

/**
 * The text must carry seconds and a zone, so `2026-03-01T09:00` fails. It is kept as given, not
 * turned to UTC, so texts with different offsets do not sort by time.
 */
const instant = v.pipe(v.string(), v.isoTimestamp(inBoth(['Choose a date and a time.', 'Chagua tarehe na saa.'])));

/** In a change, an empty text removes a link. */
export const appointmentInput = v.object({
  title: requiredName(inBoth(['Title is required.', 'Kichwa kinahitajika.'])),
  type: shortText,
  startsAt: instant,
  endsAt: v.union([v.literal(''), instant]),
  location: optionalText,
  assignedUserIds: v.array(v.string()),
  meetingMode: v.picklist(['online', 'in_person']),
  purpose: longText,
  agenda: v.array(longText),
  serviceTypeId: shortText,
  matterId: optionalText,
  taskId: optionalText,
  proceedingKind: optionalText,
  clientId: optionalText,
  clientAttends: v.optional(v.boolean()),
  status: v.optional(v.picklist(['scheduled', 'completed', 'cancelled', 'no_show'])),
});
export type AppointmentInput = v.InferOutput<typeof appointmentInput>;

/**
 * A record may lack most of the form's fields, so `startsAt` is declared again to make it
 * required.
 */
export interface Appointment extends Partial<AppointmentInput> {
  appointmentId: string;
  startsAt: string;
  createdByUserId?: string | undefined;
  matterNo?: string | undefined;
}
