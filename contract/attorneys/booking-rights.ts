import type { Appointment } from './appointment.ts';

/** A member may correct what they booked, and what was booked for them. */
export function isOwnAppointment({ createdByUserId, assignedUserIds = [] }: Appointment, userId: string): boolean {
  return createdByUserId === userId || assignedUserIds.includes(userId);
}
