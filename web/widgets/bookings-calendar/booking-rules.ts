/*
 * Turns the raw fields of a booking into what the calendar shows: its kind, day, status wording,
 * source and clock time. `kindOf` narrows free text to a key found in both the tones and the
 * labels, so either can be looked up with its result. Wording is built inside functions, so `lang`
 * runs at each call and not once at load.
 */
import { inOrder } from '#contract/in-order.ts';
import { lang } from '#core/language.ts';
import { deviceDay, isBareDay } from '#core/time/device-day.ts';
import { WORDS } from '#ui/common-words.ts';

export interface BookingItem {
  id: string;
  /** `hearing`, `appointment`, `leave` or `task`, in any case. */
  kind?: string;
  title?: string;
  /** A moment, or a bare day. */
  startsAt: string;
  endsAt?: string;
  location?: string;
  status?: string;
  source?: string;
  href?: string;
  matterId?: string;
  detail?: string;
  assigneeNames?: readonly string[];
  canNotify?: boolean;
  editable?: boolean;
}

/**
 * The keys define `BookingKind`. A new kind also needs a label in `defaultLabels` and a place in
 * the list in `kindOf`, or bookings of that kind stay `other`.
 */
export const KIND_TONES = {
  hearing: 'info',
  appointment: 'success',
  leave: 'warning',
  task: 'highlight',
  other: 'neutral',
} as const;

export type BookingKind = keyof typeof KIND_TONES;

/**
 * Case is ignored but spaces are not: `Hearing` gives `hearing`, while a missing or unknown kind
 * gives `other`.
 */
export function kindOf({ kind = '' }: BookingItem): BookingKind {
  return (
    (['hearing', 'appointment', 'leave', 'task'] as const).find((known) => known === kind.toLowerCase()) ?? 'other'
  );
}

export function defaultLabels() {
  return {
    hearing: lang('Hearing', 'Kikao cha mahakama'),
    appointment: lang('Appointment', 'Miadi'),
    leave: lang('Leave', 'Likizo'),
    task: lang('Task', 'Kazi'),
    other: lang('Booking', 'Ratiba'),
    create: lang('+ Add', '+ Ongeza'),
    selectHint: lang('Click a day to see its bookings.', 'Bofya siku ili kuona ratiba yake.'),
    none: lang('Nothing scheduled for this date.', 'Hakuna kilichopangwa tarehe hii.'),
    assignedTo: lang('For', 'Kwa'),
    resend: lang('Resend notification', 'Tuma arifa tena'),
    edit: WORDS.edit(),
    open: WORDS.open(),
  };
}

export type BookingLabels = ReturnType<typeof defaultLabels>;

/**
 * Sorting comes before grouping because `Map.groupBy` keeps the order it meets: days and the
 * bookings within them both follow the start. Bookings without a start are removed first, so
 * `deviceDay` never gets an empty text.
 */
export function groupByDay(items: readonly BookingItem[]): Map<string, BookingItem[]> {
  const ordered = items
    .filter((item) => item.startsAt)
    .toSorted((first, second) => inOrder(first.startsAt, second.startsAt));
  return Map.groupBy(ordered, (item) => deviceDay(item.startsAt));
}

export function prettyStatus(status: string, ownLabels: Record<string, string> = {}): string {
  const builtIn: Record<string, string> = {
    scheduled: lang('Scheduled', 'Imepangwa'),
    held: lang('Held', 'Imefanyika'),
    adjourned: lang('Adjourned', 'Imeahirishwa'),
    vacated: lang('Vacated', 'Imefutwa'),
    completed: lang('Completed', 'Imekamilika'),
    done: lang('Done', 'Imekamilika'),
    cancelled: lang('Cancelled', 'Imefutwa'),
    canceled: lang('Cancelled', 'Imefutwa'),
    pending: lang('Pending', 'Inasubiri'),
    open: lang('Open', 'Wazi'),
  };
  // Spelling variants meet in one key: ` In-Progress ` and `in progress` both become
  // `in_progress`. Keys in `ownLabels` must be written that way to be found.
  const key = status
    .trim()
    .toLowerCase()
    .replace(/[\s-]+/g, '_');
  // The caller's label wins over the built-in one. An unknown status is tidied from its raw text,
  // so `in-progress` reads `In Progress`, but capitals stay as they were: `ON_HOLD` reads `ON
  // HOLD`.
  return (
    ownLabels[key] ?? builtIn[key] ?? status.replace(/[_-]+/g, ' ').replace(/\b\w/g, (letter) => letter.toUpperCase())
  );
}

/** A slug such as `hr-payroll` tells the reader nothing that the kind does not. */
export function shownSource({ source = '' }: BookingItem): string {
  // One capital or space is enough to show the text: `HR Payroll` is kept, `payroll` is hidden.
  return /^[a-z][a-z\d_-]*$/.test(source) ? '' : source;
}

/** 9:05 AM on the device's clock. A bare day has no time. */
export function clockTime(text = ''): string {
  const moment = new Date(text);
  // `new Date` reads a bare day as midnight UTC, which would show an hour nobody entered. Cutting
  // at 11 leaves nothing of `2026-03-05`, yet saves the `HH:MM` part of a longer text that does
  // not parse.
  if (isBareDay(text) || Number.isNaN(moment.getTime())) return text.slice(11, 16);
  const hours = moment.getHours();
  // Hours 0 and 12 both leave 0 and are shown as 12; 13 becomes 1.
  return `${hours % 12 || 12}:${String(moment.getMinutes()).padStart(2, '0')} ${hours < 12 ? 'AM' : 'PM'}`;
}
