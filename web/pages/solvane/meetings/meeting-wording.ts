/*
 * Builds the texts about meetings: labels, dates, reminders and reversal notices in English and
 * Swahili, and the titles and numbers that new meetings start with. The guests' texts take their
 * locale as an argument, while labels for the organiser go through lang. A moment that yields no
 * time becomes an empty string, which the message builders drop before joining. The same audience
 * fields are turned here into the SMS jobs that carry those texts.
 */
import { calendarDay, daysBetween, today, formatDayFirst } from '#contract/calendar-day.ts';
import type { Locale } from '#contract/solvane/guest.ts';
import { type Meeting, type MeetingAudience, ORDINAL_WORDS, type ReversalMode } from '#contract/solvane/meeting.ts';
import type { JobAudience } from '#contract/solvane/sms-job.ts';
import { capitalise, counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatTime } from '#core/time/dates.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const meetingTypes = vocabulary<string>({
  kamati: ['Committee meeting', 'Kikao cha kamati'],
  familia: ['Family meeting', 'Kikao cha familia'],
  jumla: ['General meeting', 'Kikao cha jumla'],
});

export function cadenceLabel(weeks: number): string {
  return weeks === 1 ? lang('Every week', 'Kila wiki') : lang(`Every ${counted(weeks, 'week')}`, `Kila wiki ${weeks}`);
}

/** Takes out what would make an SMS cost double, so that the editor shows the text as it goes out. */
export function stripNonGsm7(text: string): string {
  // Order matters: taking out an emoji can leave two spaces side by side, so spaces are collapsed
  // afterwards. Line breaks survive, as the notices use them to set off the apology.
  return text
    .replace(/[\u{1F300}-\u{1FAFF}\u2600-\u27BF\u2190-\u21FF]|\uFE0F/gu, '')
    .replace(/[“”]/g, '"')
    .replace(/[‘’]/g, "'")
    .replace(/[–—]/g, '-')
    .replaceAll('…', '...')
    .replace(/[ \t]{2,}/g, ' ')
    .replace(/[ \t]+\n/g, '\n')
    .trim();
}

/** The value of a date and time field. */
export function dayAndTimeOf(moment: string | undefined): string {
  // Without a day the empty result is passed on, so the field starts blank instead of holding a
  // lone time.
  const day = calendarDay(moment);
  return day && `${day}T${formatTime(moment)}`;
}

/** 05/09/2026, 4:30 PM */
function meetingWhenShort(moment: string | undefined): string {
  // 16:30 gives 16 % 12 = 4 and PM; 00:05 gives 0, which becomes 12 and AM; 12:00 becomes 12 PM. A
  // time without a colon leaves no minutes and ends in an empty string.
  const [hours, minutes] = formatTime(moment).split(':');
  if (!minutes) return '';
  return `${formatDayFirst(moment)}, ${Number(hours) % 12 || 12}:${minutes} ${Number(hours) < 12 ? 'AM' : 'PM'}`;
}

/**
 * Must run from late to early, since the first entry not above the hour wins: 16 finds jioni, 13
 * finds mchana. Hours 0 to 3 match none and fall back to usiku.
 */
const DAY_PARTS = [
  [19, 'usiku'],
  [16, 'jioni'],
  [15, 'alasiri'],
  [12, 'mchana'],
  [6, 'asubuhi'],
  [4, 'alfajiri'],
] as const;

/** Swahili counts its hours from dawn, so the part of the day is said too. */
export function formatMeetingWhen(moment: string, locale: Locale): string {
  const short = meetingWhenShort(moment);
  const hour = Number(formatTime(moment).slice(0, 2));
  return locale === 'en' || !short ? short : `${short} ${DAY_PARTS.find(([from]) => hour >= from)?.[1] ?? 'usiku'}`;
}

/**
 * The four message keys are the reversal modes, so a notice is picked by its mode. Each is called
 * with subject and time, and those that name no new time leave the second argument out.
 */
const NOTICE_WORDS = {
  en: {
    subjects: new Map([
      ['kamati', 'The committee meeting'],
      ['familia', 'The family meeting'],
    ]),
    subject: 'The meeting',
    beforeDay: ' ',
    nearDays: ['today', 'tomorrow', 'the day after tomorrow'],
    beforeDate: 'of',
    postpone_date: (subject: string, when: string) => `IMPORTANT: ${subject} has been postponed to ${when}.`,
    postpone_open: (subject: string) =>
      `IMPORTANT: ${subject} has been postponed. You will be told the new date in the coming days.`,
    restore: (subject: string, when: string) =>
      `NOTICE: ${subject} is going ahead as planned on ${when}. You are welcome.`,
    cancel: (subject: string) => `IMPORTANT: ${subject} has been cancelled.`,
    reason: 'Reason',
    apology: 'We apologise for any inconvenience caused.',
  },
  sw: {
    subjects: new Map([
      ['kamati', 'Kikao cha kamati'],
      ['familia', 'Kikao cha familia'],
    ]),
    subject: 'Kikao',
    beforeDay: ' cha ',
    nearDays: ['leo', 'kesho', 'kesho kutwa'],
    beforeDate: 'tarehe',
    postpone_date: (subject: string, when: string) => `MUHIMU: ${subject} kimeahirishwa hadi tarehe ${when}.`,
    postpone_open: (subject: string) =>
      `MUHIMU: ${subject} kimeahirishwa. Tarehe mpya mtataarifiwa siku chache zijazo.`,
    restore: (subject: string, when: string) =>
      `TAARIFA: ${subject} kinaendelea kama kilivyopangwa, tarehe ${when}. Karibu sana.`,
    cancel: (subject: string) => `MUHIMU: ${subject} kimefutwa.`,
    reason: 'Sababu',
    apology: 'Tunaomba radhi kwa usumbufu wowote utakaojitokeza.',
  },
};

function subjectPhrase({ type, startsAt }: Meeting, locale: Locale): string {
  const words = NOTICE_WORDS[locale];
  const subject = words.subjects.get(type) ?? words.subject;
  const day = calendarDay(startsAt);
  if (!day) return subject;
  // The day is counted from today: 1 gives "tomorrow", while 4 or a day gone by finds no entry and
  // is written as a date. The text thus depends on the day it is built.
  return (
    subject +
    words.beforeDay +
    (words.nearDays[daysBetween(today(), day)] ?? `${words.beforeDate} ${formatDayFirst(day)}`)
  );
}

export interface Reversal {
  mode: ReversalMode;
  /**
   * Left out when the meeting keeps its time; the notice then names the present start.
   */
  newMoment?: string | undefined;
  reason: string;
}

export function meetingReversalBody(meeting: Meeting, { mode, newMoment, reason }: Reversal, locale: Locale): string {
  const words = NOTICE_WORDS[locale];
  const when = [meetingWhenShort(newMoment || meeting.startsAt), meeting.location?.trim()].filter(Boolean).join(', ');
  // A blank reason leaves an empty string here, so neither the label nor a stray full stop is
  // added.
  const because = reason.trim() && ` ${words.reason}: ${reason.trim()}.`;
  return (
    words[mode](subjectPhrase(meeting, locale), when) + because + (mode === 'restore' ? '' : `\n\n${words.apology}`)
  );
}

/**
 * The braces around jina are plain text, not a substitution: the marker leaves this function as
 * written.
 */
export function reminderBody({ title, startsAt, location }: Meeting, locale: Locale): string {
  const when = [formatMeetingWhen(startsAt, locale), location?.trim()].filter(Boolean).join(', ');
  return locale === 'en'
    ? `Kikao cha ${title} is on ${when}. You are welcome, {jina}.`
    : `Kikao cha ${title} kitafanyika ${when}. Karibu {jina}.`;
}

/** The messages already say "Kikao cha", so a title is stored without it. */
export function stripKikaoChaPrefix(title: string): string {
  // "Kikao chatatu" loses "Kikao " first and then the joined "cha", which goes only before an
  // ordinal word; "Chakula" is thereby spared. A bare "Kikao" stays, because a space must follow
  // it.
  const rest = title
    .trim()
    .replace(/^(the\s+)?kikao\s+(cha\s+)?/i, '')
    .replace(new RegExp(String.raw`^cha\s*(?=(${ORDINAL_WORDS.join('|')})\b)`, 'i'), '')
    .replace(/^cha\s+/i, '');
  return capitalise(rest);
}

function numberInTitle(title: string): number {
  const word = ORDINAL_WORDS.findIndex((ordinal) => new RegExp(String.raw`\b${ordinal}\b`, 'i').test(title));
  // A word not found gives -1 + 1 = 0 and lets the digits decide. The word boundaries keep a year
  // such as 2026 from being read as a number.
  return word + 1 || Number(/\b\d{1,2}\b/.exec(title)?.[0] ?? 0);
}

export function defaultMeetingOrdinal(meetings: readonly Meeting[], type: string): number {
  const ofType = meetings.filter((meeting) => meeting.type === type);
  // Takes the highest of the count, the stored ordinals and the numbers in titles, so a gap is not
  // filled: ordinals 1, 2 and 5 lead to 6.
  return Math.max(ofType.length, ...ofType.flatMap(({ ordinal = 0, title }) => [ordinal, numberInTitle(title)])) + 1;
}

/** One job for the committees, then one for the guest groups. */
export function meetingSmsJobs({ committeeIds = [], guestGroups = [] }: MeetingAudience): JobAudience[] {
  const jobs: JobAudience[] = [];
  if (committeeIds.length > 0) jobs.push({ audience: 'committee', committeeId: committeeIds.join(',') });
  if (guestGroups.length > 0) jobs.push({ audience: 'all', guestGroup: guestGroups.join(',') });
  return jobs.length > 0 ? jobs : [{ audience: 'all' }];
}
