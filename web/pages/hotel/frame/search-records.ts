/*
 * Finds guests by name or phone and reservations by code or guest name, and gives them to the
 * search with guests first. Each kind is loaded only if the user can open its tab.
 */
import { guestName } from '#contract/hotel/guest-name.ts';
import { holdsTyped } from '#contract/search-text.ts';
import { dotted } from '#core/dotted.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { guests, reservations } from '../hotel-data.ts';
import { showGuest, showReservation } from '../open-records.ts';
import { HOTEL_WORDS, stayStatuses } from '../terms.ts';
import { canAccessTab } from './access.ts';

/**
 * Counted per kind, so a search gives at most 12 records.
 */
const MOST_OF_A_KIND = 6;

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  const [stays, people] = await Promise.all([
    canAccessTab('stays') && reservations.load(),
    canAccessTab('guests') && guests.load(),
  ]);
  const matching = <Row>(rows: Row[], textOf: (row: Row) => string) =>
    rows.filter((row) => holdsTyped(textOf(row), query)).slice(0, MOST_OF_A_KIND);

  // A kind that is not allowed or failed to load counts as empty, so the other one is still found.
  return [
    ...matching(people && people.ok ? people.data : [], (guest) => `${guestName(guest)} ${guest.phone}`).map(
      (guest) => ({
        title: guestName(guest),
        sub: guest.phone,
        badge: HOTEL_WORDS.guest(),
        open: () => showGuest(guest),
      }),
    ),
    ...matching(stays && stays.ok ? stays.data : [], (stay) => `${stay.code} ${stay.guestName}`).map((stay) => ({
      title: stay.code,
      sub: dotted(stay.guestName, stayStatuses.label(stay.status)),
      badge: HOTEL_WORDS.reservation(),
      open: () => showReservation(stay),
    })),
  ];
}
