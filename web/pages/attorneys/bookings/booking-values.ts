/*
 * Converts between a stored appointment and the flat values the booking form edits. bookingValues
 * fills every gap so that the fields start with a defined value, and bookingBody turns the result
 * back into what the server is sent.
 */
import type { Appointment, AppointmentInput } from '#contract/attorneys/appointment.ts';
import { dayAndTimeOf, instantOf } from '#contract/calendar-day.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { textsToSend } from '../form-values.ts';

export function bookingValues(appointment: Appointment | undefined, day: string) {
  // With no appointment this is empty, so each field below falls to its default. An empty or
  // absent agenda becomes one blank row to type in, which bookingBody drops again if it stays
  // blank.
  const stored: Partial<Appointment> = appointment ?? {};
  return {
    title: stored.title ?? '',
    type: stored.type ?? 'consultation',
    typedType: stored.type ?? '',
    startsAt: appointment ? dayAndTimeOf(appointment.startsAt) : `${day}T09:00`,
    endsAt: dayAndTimeOf(stored.endsAt),
    location: stored.location ?? '',
    assignedUserIds: stored.assignedUserIds ?? [],
    meetingMode: stored.meetingMode ?? 'in_person',
    purpose: stored.purpose ?? '',
    agenda: (stored.agenda?.length ? stored.agenda : ['']).map((line) => ({ line })),
    serviceTypeId: stored.serviceTypeId ?? '',
    matterId: stored.matterId ?? '',
    taskId: stored.taskId ?? '',
    proceedingKind: stored.proceedingKind ?? '',
    clientId: stored.clientId ?? '',
    clientAttends: stored.clientAttends ?? false,
    status: stored.status ?? 'scheduled',
  };
}

/**
 * Derived from the function, so a field added there is part of the form's type at once.
 */
export type BookingValues = ReturnType<typeof bookingValues>;

/** A new booking leaves its empty links out; an edit sends them empty, which removes them. */
export function bookingBody(values: BookingValues, isEdit: boolean): AppointmentInput {
  const { location, matterId, taskId, proceedingKind, clientId, assignedUserIds } = values;
  const links = { location, matterId, taskId, proceedingKind, clientId };
  // A chosen type wins over typed text, and consultation is the last resort: an empty type with "
  // Site visit " typed sends "Site visit". With nobody assigned, the acting user is. An agenda of
  // " Review " and a blank row sends just "Review".
  return {
    title: values.title,
    type: values.type || values.typedType.trim() || 'consultation',
    startsAt: instantOf(values.startsAt),
    endsAt: instantOf(values.endsAt),
    assignedUserIds: assignedUserIds.length > 0 ? assignedUserIds : [actingUserId()],
    meetingMode: values.meetingMode,
    purpose: values.purpose,
    agenda: values.agenda.map(({ line }) => line.trim()).filter(Boolean),
    serviceTypeId: values.serviceTypeId,
    ...(isEdit ? { ...links, status: values.status } : textsToSend(links)),
    ...(clientId && { clientAttends: values.clientAttends }),
  };
}
