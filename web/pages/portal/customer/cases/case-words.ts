/*
 * Turns the stored values of a client's cases, proceedings, tasks and meetings into the bilingual
 * titles, dates and badges that the portal shows. Stored titles pass through displayLabel first,
 * and a general word stands in when there is no text at all. Status keys become badge looks
 * through a vocabulary or, where times count as well, through meetingLook and taskLook. Nothing is
 * stored between calls, but meetingLook reads the clock, so the same meeting can get another badge
 * at a later render.
 */
import { PROCEEDING_WORDS } from '#contract/attorneys/matter.ts';
import { isStoredId, withoutFileCodes } from '#contract/attorneys/stored-names.ts';
import { calendarDay, weekday } from '#contract/calendar-day.ts';
import type {
  CaseUpdate,
  ClientAppointment,
  ClientTask,
  Proceeding,
  SharedActivity,
} from '#contract/customer-portal/case-requests.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate, formatDateTime, weekdayName } from '#core/time/dates.ts';
import { word } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/** The text without the firm's bracketed codes at its start. Where no words are left, it stays as it is. */
export function displayLabel(text = ''): string {
  const label = withoutFileCodes(text);
  // A remainder that is itself a stored id would tell the client nothing, so the whole text comes
  // back then too. A missing text ends as an empty string, which is what lets callers write
  // displayLabel(title) || fallback.
  return label && !isStoredId(label) ? label : text;
}

export const CASE_WORDS = {
  case: word('Case', 'Shauri'),
  proceeding: word('Proceeding', 'Kikao'),
  proceedings: word('Proceedings', 'Vikao'),
  proceedingReport: word('Proceeding report', 'Ripoti ya kikao'),
  activities: word('Activities', 'Shughuli'),
  appointments: word('Appointments', 'Miadi'),
  documents: word('Documents', 'Nyaraka'),
  timeline: word('Timeline', 'Mfuatano'),
  details: word('Details', 'Maelezo'),
  update: word('Update', 'Taarifa'),
  done: word('Done', 'Imekamilika'),
  due: word('Due', 'Mwisho'),
  nextCourtDate: word('Next court date', 'Tarehe ijayo ya mahakama'),
  nothingYet: word('Nothing recorded yet.', 'Bado hakuna kilichorekodiwa.'),
  noUpdates: word('No published updates yet.', 'Bado hakuna taarifa zilizotolewa.'),
};

/**
 * Case and proceeding statuses share this one list: the case drawer looks up both matter.status
 * and hearing.status here. The third entry is the badge's tone and may be left out, as for closed.
 */
export const caseStatuses = vocabulary({
  open: ['Active', 'Inaendelea', 'success'],
  on_hold: ['On hold', 'Imesitishwa', 'warning'],
  closed: ['Closed', 'Imefungwa'],
  scheduled: ['Scheduled', 'Imepangwa', 'info'],
  held: ['Held', 'Imefanyika', 'success'],
  adjourned: ['Adjourned', 'Imeahirishwa', 'warning'],
  vacated: ['Vacated', 'Imeondolewa'],
  intake: ['Being opened', 'Inafunguliwa', 'info'],
  conflict_review: ['Under review', 'Inakaguliwa', 'warning'],
});

const proceedingKinds = vocabulary(PROCEEDING_WORDS);

const updateKinds = vocabulary({
  hearing: ['Proceeding', 'Kikao'],
  hearing_report: ['Proceeding report', 'Ripoti ya kikao'],
  activity: ['Activity', 'Shughuli'],
  filing: ['Filing', 'Wasilisho'],
  document: ['Document', 'Nyaraka'],
  invoice: ['Invoice', 'Ankara'],
  note: ['Note', 'Dokezo'],
  update: ['Update', 'Taarifa'],
});

/**
 * The || also catches an empty kind, so an update with neither title nor kind is headed by the
 * label of the update key.
 */
export const updateHeading = ({ title, kind }: CaseUpdate) =>
  displayLabel(title) || inWords(updateKinds.label(kind || 'update'));
export const caseTitle = ({ title }: { title?: string }) => displayLabel(title) || CASE_WORDS.case();
/** A kind of the firm's own comes as its key. */
export const proceedingTitle = ({ kind }: Proceeding) =>
  kind ? inWords(proceedingKinds.label(kind)) : CASE_WORDS.proceeding();
export const activityTitle = ({ purpose, title }: SharedActivity) =>
  displayLabel(purpose || title) || updateKinds.label('activity');
export const meetingTitle = ({ title, type }: ClientAppointment) =>
  displayLabel(title) || type || lang('Meeting', 'Mkutano');
export const meetingMode = ({ meetingMode: mode }: ClientAppointment) =>
  mode === 'online' ? lang('Online', 'Mtandaoni') : lang('In person', 'Ana kwa ana');

/** "Due 5 Mar 2026", or nothing without a date. */
export const dated = (label: string, date: string | undefined) => date && `${label} ${formatCalendarDate(date)}`;

export function momentLabel(moment: string | undefined): string {
  // The day serves only to name the weekday; date and time are formatted from the full moment.
  // Without a day a dash is shown.
  const day = calendarDay(moment);
  return day ? `${weekdayName(weekday(day), 'short')} ${formatDateTime(moment)}` : '—';
}

export function meetingLook({ status, startsAt, endsAt }: ClientAppointment): BadgeLook {
  // Recorded outcomes are tested before the clock, so a meeting cancelled for next week reads
  // Cancelled, not Upcoming.
  if (status === 'cancelled') return { label: lang('Cancelled', 'Imeghairiwa') };
  if (status === 'completed') return { label: CASE_WORDS.done(), tone: 'success' };
  if (status === 'no_show') return { label: lang('Missed', 'Haikuhudhuriwa'), tone: 'warning' };
  // The end decides where there is one. A meeting from 09:00 to 10:00 still reads Upcoming at
  // 09:30 and Past at 10:01; without an end it turns Past just after 09:00.
  return Date.parse(endsAt || startsAt) < Date.now()
    ? { label: lang('Past', 'Imepita') }
    : { label: lang('Upcoming', 'Inakuja'), tone: 'info' };
}

export const isFinished = ({ status = '', completedAt }: ClientTask) =>
  Boolean(completedAt) || ['done', 'completed'].includes(status);

export function taskLook(task: ClientTask): BadgeLook {
  const { status = '' } = task;
  if (isFinished(task)) return { label: CASE_WORDS.done(), tone: 'success' };
  if (['todo', 'pending'].includes(status)) return { label: lang('To do', 'Ya kufanya') };
  // Whatever is left lands here, a missing or unknown status included, and reads In progress
  // unless the key ends in "review".
  return {
    label: status.endsWith('review') ? lang('In review', 'Inakaguliwa') : lang('In progress', 'Inaendelea'),
    tone: 'info',
  };
}
