import type { GuestContact } from './guests.ts';

export function guestName(guest: Pick<GuestContact, 'firstName' | 'lastName'> | undefined): string {
  return guest ? `${guest.firstName} ${guest.lastName}`.trim() : '';
}
