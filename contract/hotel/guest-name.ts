/*
 * Joins the first and last name with a space and drops empty or missing parts, so an undefined
 * guest gives an empty string.
 */
import type { GuestContact } from './guests.ts';

export function guestName(guest: Pick<GuestContact, 'firstName' | 'lastName'> | undefined): string {
  return [guest?.firstName, guest?.lastName].filter(Boolean).join(' ');
}
