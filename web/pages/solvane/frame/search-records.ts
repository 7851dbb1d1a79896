/*
 * Finds events, guests and payments for a typed text and returns them as records that can open
 * themselves. Events come from the event list and stand first; guests and payments come from the
 * workspace of the selected event. Without a selection, or when that workspace fails to load, the
 * events are returned alone.
 */
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { goToSection } from '#shell/sections/section-navigation.ts';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { eventList, selectedEventId, selectEvent, workspace } from '../event-data.ts';
import { showEditGuest } from '../guests/guest-dialog.tsx';
import { showEditPayment } from '../payments/edit-payment-dialog.tsx';
import { EVENT_WORDS, methodLabel, statusLabel } from '../words.ts';
import { phoneSpellings, searchTest } from './tab-search.tsx';

/**
 * Applied to guests and payments separately, so many matching guests can't crowd out the payments.
 */
const MOST_OF_A_KIND = 6;

function searchEvents(query: string): Promise<SearchRecord[]> {
  return searchList(query, {
    list: eventList,
    badge: () => lang('Event', 'Tukio'),
    texts: ({ title, venue }) => [title, venue],
    async open({ id }) {
      // A refusal leaves both the selected event and the section as they were.
      if (!(await mayLeaveForms())) return;
      selectEvent(id);
      goToSection('dashboard');
    },
  });
}

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  const events = await searchEvents(query);
  // The load is awaited, so a search made before the workspace has arrived still covers its guests
  // and payments.
  const loaded = selectedEventId.peek() && (await workspace.load());
  if (!loaded || !loaded.ok) return events;
  const { guests, payments, guestsById } = loaded.data;
  const matches = searchTest(query);
  // A payment names its guest by id. An unknown id gives an empty name, and the payment can still
  // be found by its notes.
  const payer = (guestId: string) => guestsById.get(guestId)?.fullName ?? '';
  return [
    ...events,
    ...guests
      .filter((guest) => matches(dotted(guest.fullName, phoneSpellings(guest.phone))))
      .slice(0, MOST_OF_A_KIND)
      .map((guest) => ({
        title: guest.fullName,
        sub: dotted(formatPhone(guest.phone), statusLabel(guest)),
        badge: EVENT_WORDS.guest(),
        open: () => showEditGuest(guest.id),
      })),
    ...payments
      .filter((payment) => matches(dotted(payer(payment.guestId), payment.notes)))
      .slice(0, MOST_OF_A_KIND)
      .map((payment) => ({
        title: payer(payment.guestId),
        sub: dotted(formatMoney(payment.amountTzs), methodLabel(payment.method)),
        badge: lang('Payment', 'Malipo'),
        open: () => showEditPayment(payment.id),
      })),
  ];
}
