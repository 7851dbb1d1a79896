/*
 * Holds the rules for calling guests: whom a session covers, which call counts, and how calls are
 * searched and dated. The functions work on lists passed in and leave them unchanged. Calls are
 * narrowed to a day by callsOnDay, reduced to one per guest by latestCalls, and judged by
 * isReached.
 */
import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import { inOrder } from '#contract/in-order.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { holdsTyped } from '#contract/search-text.ts';
import { addedIn } from '#contract/solvane/added-window.ts';
import type { Call } from '#contract/solvane/event.ts';
import { balanceOf, type Guest, guestAudienceTest, hasPhone } from '#contract/solvane/guest.ts';
import { lang, language } from '#core/language.ts';
import { formatCalendarDate, formatTime } from '#core/time/dates.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { inGroup } from '../guests/guest-filters.ts';

export interface CallSession {
  id: string;
  guestGroup: string;
  audience: string;
  range: string;
}

export const callOutcomes = vocabulary<string>({
  called: ['Called', 'Amepigiwa', 'neutral'],
  answered: ['Answered', 'Amepokea', 'info'],
  promised: ['Promised to pay', 'Ameahidi kulipa', 'success'],
  call_back: ['Call back', 'Apigiwe tena', 'warning'],
  no_answer: ['No answer', 'Hakupokea', 'warning'],
  unreachable: ['Unreachable', 'Hapatikani', 'danger'],
  wrong_number: ['Wrong number', 'Namba si sahihi', 'danger'],
});

/** Those who can be dialled, the largest balance first. */
export function callSessionGuests(guests: readonly Guest[], session: Omit<CallSession, 'id'>): Guest[] {
  // Settles equal balances by name in the current language. Balances of 20,000, 50,000 and 20,000
  // come out with 50,000 first and the other two by name.
  const collator = new Intl.Collator(language.value);
  return guests
    .filter((guest) => inGroup(guest, session.guestGroup) && hasPhone(guest))
    .filter(guestAudienceTest(session.audience))
    .filter(addedIn(session.range))
    .toSorted((one, other) => balanceOf(other) - balanceOf(one) || collator.compare(one.fullName, other.fullName));
}

export const callsOnDay = (calls: readonly Call[], day: string) =>
  calls.filter((call) => calendarDay(call.calledAt) === day);

/** Each guest's latest call. */
export function latestCalls(calls: readonly Call[]): Map<string, Call> {
  // Sorted oldest first because a Map keeps the last value set for a key, so the newest call wins.
  return new Map(
    calls.toSorted((one, other) => inOrder(one.calledAt, other.calledAt)).map((call) => [call.guestId, call]),
  );
}

/** A call to a wrong number says nothing of the guest once the number is corrected. */
export function isReached(guest: Guest, call: Call | undefined): boolean {
  // No call means not reached, and any outcome but a wrong number means reached.
  if (call?.outcome !== 'wrong_number') return call !== undefined;
  // Numbers are compared in normalised form, so a change of spacing alone does not put the guest
  // back on the list.
  return normalizePhone(call.phone) === normalizePhone(guest.phone);
}

/**
 * Reduces a number to its local part: "+255 712 345 678" becomes 712345678 and "0712 345" becomes
 * 712345. The country code must go before the leading zero is tested.
 */
const localDigits = (text: string) => text.replace(/\D/g, '').replace(/^255/, '').replace(/^0/, '');

/** 0712 345 finds a number that is stored with its country code. */
export function callSearchMatch(typed: string, name: string, phone = ''): boolean {
  const digits = localDigits(typed);
  // Without the empty check, typing letters only would match every phone, since any text includes
  // ''.
  return holdsTyped(name, typed) || (digits !== '' && localDigits(phone).includes(digits));
}

export function callWhenLabel(calledAt: string): string {
  // Today and yesterday show a time; older calls show only their date.
  const day = calendarDay(calledAt);
  if (day === today()) return `${lang('Today', 'Leo')} ${formatTime(calledAt)}`;
  return day === addDays(today(), -1)
    ? `${lang('Yesterday', 'Jana')} ${formatTime(calledAt)}`
    : formatCalendarDate(day);
}
