/*
 * Turns stored keys, statuses, dates and records into words and badges in the reader's language.
 * `label` is the base: it takes both names from `namesOf` and lets `lang` choose, and the badges,
 * reminders and titles build on it. `humanDisplay` is the last step for a record's title, where
 * payloads and internal ids are replaced. The language is chosen at the call, so a result that is
 * stored keeps the language it was made in.
 */
import { daysBetween, calendarDay, today } from '#contract/calendar-day.ts';
import { firstTextIn, type RecordType, textIn } from '#contract/fleet/record-types.ts';
import type { Reminder } from '#contract/fleet/register-requests.ts';
import { BUYER_MESSAGES } from '#contract/fleet/sales/buyer-messages.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { ENGLISH_TERMS, SWAHILI_TERMS } from './terms.ts';

/** A stored key or a field's name as words: `in_progress`, `customerChargeAmount`. A typed "Truck" is known as well. */
export const label = (key: string | undefined): string => (key ? lang(...namesOf(key)) : '');

/**
 * A key in the term lists uses their wording; others are spelled out. `customerChargeAmount`
 * becomes `Customer charge amount` and `in_progress` becomes `In progress`. Swahili is sought by
 * the exact key, then in lower case, which finds a typed `Truck` under `truck`, and falls back to
 * English.
 */
export function namesOf(key: string): [english: string, swahili: string] {
  // Only a key that begins in lower case is split; a text that begins with a capital is taken as
  // already worded.
  const words = /^[a-z]/.test(key)
    ? key.replaceAll(/(?<=[a-z])[A-Z]/g, (capital) => ` ${capital.toLowerCase()}`).replaceAll('_', ' ')
    : key;
  const english = ENGLISH_TERMS.get(key) ?? words.charAt(0).toUpperCase() + words.slice(1);
  return [english, SWAHILI_TERMS.get(key) ?? SWAHILI_TERMS.get(key.toLowerCase()) ?? english];
}

export const optionsOf = (keys: readonly string[]) => keys.map((value) => ({ value, label: label(value) }));

/**
 * The first match wins, so the order of the rows matters: `partially_paid` is a warning through
 * `partial` before `paid` could make it a success. The anchors keep short words apart: `returned`
 * is a success, but `return_due` a warning.
 */
const TONES: [Tone, RegExp][] = [
  ['danger', /cancel|overdue|rejected|failed|missing|forfeit|void|expired|suspend|defaulted|repossess|written_off/],
  [
    'warning',
    /pending|await|maintenance|requested|draft|documents|handover_due|return_due|open$|lodged|queried|arrears|notice_issued|reserved|partial|^due$/,
  ],
  [
    'info',
    /sent|active|in_progress|assigned|confirmed|scheduled|approved|held|captured|driving|on_duty|link|built.?in|custom|unknown|waived|optional/,
  ],
  [
    'success',
    /complet|releas|deliver|verif|paid|signed|return(ed)?$|resolved|closed|available|valid|in_service|in_stock|settled|sold_cash|redeemed/,
  ],
];

/**
 * Lower case is needed because the patterns are. A missing status reads as `unknown`, and a status
 * that no pattern knows gets the `info` tone.
 */
export function statusLook(status: string | undefined): BadgeLook {
  const key = status?.toLowerCase() || 'unknown';
  return { label: label(key), tone: TONES.find(([, fragments]) => fragments.test(key))?.[0] ?? 'info' };
}

/** The server words its reminders in English. */
export function reminderTitle({ title, eventName = 'reminder' }: Reminder): string {
  // A title from the server stands in English only. In Swahili the buyer's message for the event
  // comes first, then the term list, then the English text.
  const english = title || label(eventName);
  const toBuyer = Object.values(BUYER_MESSAGES).find(({ event }) => event === eventName);
  return lang(english, toBuyer?.title[1] ?? SWAHILI_TERMS.get(eventName) ?? english);
}

/** A document's reminder begins with its stored type. */
export function reminderBody({ body = '', eventName }: Reminder): string {
  if (eventName !== 'document_expiry') return body;
  // Only the first part is a stored type with spaces for underscores: `road licence · T 123` looks
  // up `road_licence` and keeps `T 123` as it is.
  const [type, ...facts] = body.split(' · ');
  return [label(type?.replaceAll(' ', '_')), ...facts].join(' · ');
}

/**
 * Needs at least 81 characters of the base64 alphabet and allows no plain space, so an ordinary
 * sentence does not match however long it is.
 */
const ENCODED = /^[A-Za-z\d+/=\r\n\t]{81,}$/;
const EMBEDDED_FILE = /data:(image|application)\//i;

function isOpaquePayload(text: string): boolean {
  return /^data:/i.test(text) || EMBEDDED_FILE.test(text) || ENCODED.test(text);
}

/** A stored text fit to be read: never an encoded file, a whole internal id, or the word "undefined". */
export function humanDisplay(value: string | undefined, fallback?: string): string {
  // The order of the tests matters: whole files go first, then files inside a text, then ids, and
  // ordinary text is what remains.
  const text = value?.trim() ?? '';
  // A fallback that is itself a payload must not take the place of one.
  const standIn = fallback && !isOpaquePayload(fallback) ? fallback : undefined;
  const fileAttached = lang('File attached', 'Faili limeambatishwa');
  if (/^data:image\//i.test(text)) return standIn ?? lang('Image attached', 'Picha imeambatishwa');
  if (/^data:/i.test(text)) return standIn ?? fileAttached;
  if (EMBEDDED_FILE.test(text)) {
    // Splits only at a comma that precedes `data:`, since each data URL has a comma of its own.
    // `Photos data:image/png;base64,AA,data:image/png;base64,BB` gives two parts, hence two files.
    const count = text.split(/,\s*(?=data:)/).filter(Boolean).length;
    return count > 1 ? lang(`${counted(count, 'file')} attached`, `Mafaili ${count} yameambatishwa`) : fileAttached;
  }
  if (ENCODED.test(text)) return standIn ?? lang('Attachment', 'Kiambatisho');
  // A whole UUID is cut to its first eight characters, so `1a2b3c4d-…` reads `Ref 1a2b3c4d`.
  if (/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i.test(text)) return `Ref ${text.slice(0, 8)}`;
  // The same for an id with a prefix: `job-1a2b3c4d5e6f7a8b9c` becomes `Ref job-1a2b3c4d…`.
  const prefixed = /^([a-z]{2,8}-[\da-f]{8})(-[\da-f-]{20,}|[\da-f]{10})$/i.exec(text);
  if (prefixed) return `Ref ${prefixed[1]}…`;
  // `null` counts only when no letter touches it, so `annulled` stays readable.
  return !text || /undefined|(^|[^a-z])null([^a-z]|$)/i.test(text) ? (fallback ?? '—') : text;
}

const SALES_NUMBERS: Partial<Record<RecordType, string>> = {
  sales_agreement: 'agreementNumber',
  sales_payment: 'receiptNumber',
  repossession: 'repossessionNumber',
  sales_vehicle: 'stockNumber',
};

/**
 * The first field with text wins, so specific numbers stand before general ones such as `title`
 * and `description`. Fields that hold stored keys, such as `milestoneType`, pass through `label`.
 * If nothing is found, the name of the type is the title.
 */
export function recordTitle(type: RecordType, record: object): string {
  const title =
    textIn(record, SALES_NUMBERS[type] ?? '') ||
    firstTextIn(
      record,
      'tripNumber',
      'plateNumber',
      'fullName',
      'jobNumber',
      'quotationNumber',
      'tansadNumber',
      'declarationNumber',
      'hsCode',
      'packageNumber',
      'chargeName',
      'reference',
    ) ||
    label(firstTextIn(record, 'milestoneType', 'anomalyType')) ||
    firstTextIn(record, 'serialNumber', 'recipientName') ||
    label(textIn(record, 'eventType')) ||
    firstTextIn(
      record,
      'bookingNumber',
      'workOrderNumber',
      'scheduleName',
      'title',
      'name',
      'contractNumber',
      'issue',
      'description',
    );
  return humanDisplay(title, label(type));
}

export const routeText = (...places: (string | undefined)[]) => places.filter(Boolean).join(' → ');

/** Whole days from today, negative once past. */
export function daysUntil(date: string | undefined): number | undefined {
  // A date that gives no day returns `undefined`, which keeps it apart from 0, meaning today.
  const day = calendarDay(date);
  return day ? daysBetween(today(), day) : undefined;
}

/**
 * With the usual lead of 30 days, -3 reads `expired 3d`, 0 and 30 are still warnings, and 31 is a
 * success. A lead of 0 counts as not given and also means 30.
 */
export function expiryBadge(date: string | undefined, leadDays?: number): BadgeLook {
  const days = daysUntil(date);
  if (days === undefined) return { label: '—', tone: 'success' };
  if (days < 0) return { label: lang(`expired ${-days}d`, `imeisha siku ${-days}`), tone: 'danger' };
  if (days <= (leadDays || 30)) return { label: lang(`${days}d left`, `bado siku ${days}`), tone: 'warning' };
  return { label: lang(`${days}d`, `siku ${days}`), tone: 'success' };
}
