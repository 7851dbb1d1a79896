/*
 * Opens the side drawers of the customer's cases, one kind for each record: proceeding, report,
 * activity, appointment, update and task. Each opener turns its record into a heading, a status
 * and a list of rows, then hands them to AdDrawer. Small row builders are shared among them, and
 * they return arrays so that a missing fact adds no row. Activities and tasks also carry a message
 * thread, which the client can answer and staff viewing the portal can't.
 */
import type { ThreadComment } from '#contract/attorneys/case-records.ts';
import type {
  CaseUpdate,
  ClientAppointment,
  ClientTask,
  MessageTarget,
  Proceeding,
  ProceedingReport,
  SharedActivity,
  SharedDocument,
} from '#contract/customer-portal/case-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate, formatTime } from '#core/time/dates.ts';
import { WORDS, word } from '#ui/common-words.ts';
import { AdDrawer } from '#widgets/activity-drawer/activity-drawer.tsx';
import type { ActivityRow } from '#widgets/activity-drawer/activity-entry.tsx';
import { isStaffView } from '../session/visit.ts';
import { legalSummary } from './case-data.ts';
import {
  activityTitle,
  CASE_WORDS,
  caseStatuses,
  displayLabel,
  meetingLook,
  meetingMode,
  meetingTitle,
  momentLabel,
  proceedingTitle,
  taskLook,
  updateHeading,
} from './case-words.ts';
import { writeToFirm } from './message-dialog.tsx';
import { downloadDocument } from './shared-documents.tsx';

/**
 * These are functions, called when a drawer is built, so the wording can follow the language in
 * use at that moment.
 */
const published = word('Published', 'Imetolewa');
const tapToOpen = word('Tap to open', 'Gusa kufungua');
const where = word('Where', 'Mahali');

/** No row without something to say. */
const row = (icon: string, name: string, note: string | undefined, more?: ActivityRow): ActivityRow[] =>
  note ? [{ icon, name, note, ...more }] : [];

/**
 * The client's own comments read "You" whatever name is stored. Others show the author's name, or
 * "Your advocate" when it is missing or empty.
 */
export const authorOf = ({ authorKind, authorName }: ThreadComment) =>
  authorKind === 'client' ? lang('You', 'Wewe') : authorName || lang('Your advocate', 'Wakili wako');

/**
 * Gives one row for each comment, followed at once by a row for each of its files, so files stay
 * beside the words they came with: a comment with two files makes three rows. A comment without
 * text says that files were sent. No comments give an empty list.
 */
function threadRows(comments: ThreadComment[] = []): ActivityRow[] {
  return comments.flatMap((comment) => [
    {
      icon: comment.authorKind === 'client' ? '🙋' : '💬',
      name: authorOf(comment),
      note: comment.body || lang('Sent files', 'Ametuma faili'),
      date: comment.createdAt,
    },
    ...(comment.attachments ?? []).map(({ documentId, title }) => ({
      icon: '📎',
      name: title || lang('File', 'Faili'),
      note: tapToOpen(),
      onClick: () => downloadDocument(documentId),
    })),
  ]);
}

/**
 * Goes through the ids, not the documents, so each attachment keeps its row and its order even
 * when its document isn't in the list.
 */
function attachmentRows(ids: string[], documents: SharedDocument[]): ActivityRow[] {
  return ids.map((id) => {
    // The empty object stands in for a document that isn't found; the row then gets the general
    // name and still downloads by its id.
    const { title, category, externalUrl } = documents.find(({ documentId }) => documentId === id) ?? {};
    const head = { icon: '📎', name: displayLabel(title) || lang('Shared document', 'Hati uliyotumiwa') };
    // A document kept elsewhere opens as a link, since its address is known; the others are
    // fetched by id on a tap.
    if (externalUrl)
      return { ...head, href: externalUrl, linkLabel: WORDS.open(), note: lang('Shared attachment', 'Kiambatisho') };
    return { ...head, meta: category ?? 'document', note: tapToOpen(), onClick: () => downloadDocument(id) };
  });
}

/**
 * Leaves the count out at zero. It counts ids, so it agrees with the number of rows from
 * attachmentRows.
 */
const attachmentCount = (ids: string[]) =>
  ids.length > 0 ? [{ label: lang('Attachments', 'Viambatisho'), value: ids.length }] : [];

/**
 * Shared by reports and activities, which both carry these two optional texts. Either one missing
 * or empty drops its row.
 */
const followUpRows = ({
  actionsTaken,
  nextSteps,
}: {
  actionsTaken?: string | undefined;
  nextSteps?: string | undefined;
}) => [
  ...row('✅', lang('Actions taken', 'Hatua zilizochukuliwa'), actionsTaken),
  ...row('➡️', lang('Next steps', 'Hatua zinazofuata'), nextSteps),
];

/** Staff who look through the client's portal write nothing in the client's name. */
function messageActions(target: MessageTarget, comments: ThreadComment[] = []) {
  // An empty list takes the button off the drawer; the thread itself stays readable.
  if (isStaffView()) return [];
  // The same label serves the button and the message dialog, so both say "Reply" once there is a
  // comment.
  const label = comments.length > 0 ? lang('Reply', 'Jibu') : lang('Write a message', 'Andika ujumbe');
  return [{ label, primary: true, onClick: () => writeToFirm(target, label) }];
}

/**
 * Shows one hearing or other proceeding. A missing status is read as 'scheduled', and 'held' is
 * the one status drawn as done.
 */
export function openProceeding(proceeding: Proceeding): void {
  const { status = 'scheduled', scheduledAt, purpose, outcome, nextHearingAt } = proceeding;
  // Worked out once, as the title and the status label each appear in two places. An empty venue
  // reads as to be confirmed in the heading but stays empty among the stats.
  const [title, venue, statusLabel] = [
    proceedingTitle(proceeding),
    displayLabel(proceeding.venue),
    caseStatuses.label(status),
  ];
  AdDrawer.open({
    title,
    eyebrow: CASE_WORDS.proceeding(),
    subtitle: formatCalendarDate(scheduledAt),
    hero: {
      icon: '🏛️',
      name: title,
      sub: venue || lang('Venue TBC', 'Mahali patatangazwa'),
      status: status === 'held' ? 'done' : 'active',
      statusLabel,
    },
    stats: [
      { label: lang('Venue', 'Mahali'), value: venue },
      { label: WORDS.status(), value: statusLabel },
    ],
    sectionTitle: CASE_WORDS.details(),
    rows: [
      ...row('📅', caseStatuses.label('scheduled'), lang('Listed for this case.', 'Kimepangwa kwa shauri hili.'), {
        meta: momentLabel(scheduledAt),
      }),
      ...row('📝', CASE_WORDS.details(), purpose),
      ...row('✅', lang('Outcome', 'Matokeo'), displayLabel(outcome)),
      ...row('➡️', lang('Next date', 'Tarehe ijayo'), nextHearingAt && momentLabel(nextHearingAt)),
    ],
  });
}

/**
 * The date is that of publishing, or of creation if the report has none. `documents` serves to
 * find the titles and links of the attached ids. The summary falls back to a dash, so its row
 * stays even when the report has no text.
 */
export function openReport(report: ProceedingReport, documents: SharedDocument[]): void {
  const { summary, publishedAt, createdAt, attachmentFileIds = [] } = report;
  AdDrawer.open({
    title: CASE_WORDS.proceedingReport(),
    eyebrow: lang('Published report', 'Ripoti iliyotolewa'),
    subtitle: formatCalendarDate(publishedAt ?? createdAt),
    hero: {
      icon: '📄',
      name: lang('Shared with you', 'Umetumiwa'),
      sub: lang('Published by your advocate', 'Imetolewa na wakili wako'),
      status: 'done',
      statusLabel: published(),
    },
    stats: attachmentCount(attachmentFileIds),
    sectionTitle: lang('Report', 'Ripoti'),
    rows: [
      ...row('📝', lang('Summary', 'Muhtasari'), summary || '—', { date: publishedAt }),
      ...followUpRows(report),
      ...attachmentRows(attachmentFileIds, documents),
    ],
  });
}

/**
 * Shows a published activity with its findings, files and thread. The activity passed in may know
 * less than the loaded summary, so the two are merged before anything is read from them.
 */
export function openActivity(given: SharedActivity, documents: SharedDocument[]): void {
  // The test on `id` matters: without it, an activity that has no id would match the first listed
  // one that has none either.
  const listed = legalSummary.data?.activities?.find(({ activityId: id }) => id && id === given.activityId);
  // The listed copy comes last and wins: if the given one holds one comment and the listed one
  // three, the drawer shows three. When nothing is listed, the given activity stands as it is.
  const activity = { ...given, ...listed };
  const { activityId, kind = '', comments, attachments = [], attachmentFileIds = [] } = activity;
  const date = activity.occurredAt ?? activity.createdAt;
  // An empty location falls through to the institution, as `||` is used.
  const place = displayLabel(activity.location || activity.institution);
  // Built ahead of the drawer because its length decides the rows below: with no findings, actions
  // or next steps, a single row says that the activity was published.
  const story = [
    ...row('🔍', lang('Findings', 'Yaliyobainika'), activity.findings, { date }),
    ...followUpRows(activity),
  ];
  // Writing needs an `activityId` to send the message to, so an activity without one has no
  // message button. Its own attachments are searched after the case's documents, so on a shared id
  // the case's document is used.
  AdDrawer.open({
    title: lang('Activity', 'Shughuli'),
    eyebrow: lang('Published activity', 'Shughuli iliyotolewa'),
    subtitle: dotted(formatCalendarDate(date), activity.authorName),
    hero: {
      icon: ['court', 'court_visit'].includes(kind) ? '⚖️' : '📌',
      name: activityTitle(activity),
      sub: place || lang('Field update', 'Taarifa ya kazi'),
      status: 'done',
      statusLabel: published(),
    },
    stats: [{ label: where(), value: place }, ...attachmentCount(attachmentFileIds)],
    actions: activityId ? messageActions({ kind: 'activity', recordId: activityId }, comments) : [],
    sectionTitle: lang('What happened', 'Kilichotokea'),
    rows: [
      ...row('⚖️', CASE_WORDS.case(), displayLabel(activity.matterTitle)),
      ...row('🗂️', lang('Task', 'Kazi'), displayLabel(activity.taskTitle)),
      ...(story.length > 0
        ? story
        : row('📌', CASE_WORDS.update(), lang('Published to your portal.', 'Imewekwa kwenye portal yako.'), { date })),
      ...attachmentRows(attachmentFileIds, [...documents, ...attachments]),
      ...threadRows(comments),
    ],
  });
}

/**
 * Shows a meeting, online or in person. The location does double duty: for an online meeting it
 * holds the link or a note on joining, otherwise the place.
 */
export function openAppointment(appointment: ClientAppointment): void {
  const { startsAt, endsAt, status, withNames = [], agenda = [] } = appointment;
  const isOnline = appointment.meetingMode === 'online';
  // Trimmed first, so a location of blanks counts as missing and gives the fallback text, and a
  // link with spaces before it still passes the test below.
  const place = appointment.location?.trim() ?? '';
  // Just an http or https address becomes a link. Other text, such as "Room 4", gives an empty
  // object and is shown as plain words.
  const link = /^https?:\/\//i.test(place)
    ? { href: place, linkLabel: lang('Open the meeting link', 'Fungua kiungo cha kikao') }
    : {};
  // The end time is added when there is one, as in "– 15:30" after the start. Empty lists of names
  // or agenda points join to an empty text, so `row` drops them.
  AdDrawer.open({
    title: lang('Appointment', 'Miadi'),
    subtitle: momentLabel(startsAt),
    hero: {
      icon: isOnline ? '💻' : '🗓️',
      name: meetingTitle(appointment),
      sub: meetingMode(appointment),
      status: status === 'cancelled' ? 'muted' : 'active',
      statusLabel: meetingLook(appointment).label,
    },
    sectionTitle: CASE_WORDS.details(),
    rows: [
      ...row('🕒', lang('When', 'Lini'), momentLabel(startsAt) + (endsAt ? ` – ${formatTime(endsAt)}` : '')),
      ...(isOnline
        ? row(
            '💻',
            lang('Join online', 'Jiunge mtandaoni'),
            place || lang('Your advocate will send the link.', 'Wakili wako atatuma kiungo.'),
            link,
          )
        : row('📍', where(), place || lang("At the firm's office", 'Ofisini kwa wakili'))),
      ...row('👤', lang('With', 'Pamoja na'), withNames.join(', ')),
      ...row('⚖️', CASE_WORDS.case(), displayLabel(appointment.matterTitle)),
      ...row('🎯', lang('Purpose', 'Madhumuni'), appointment.purpose),
      ...row('📋', lang('Agenda', 'Ajenda'), dotted(...agenda)),
      ...row(
        'ℹ️',
        lang('Need another time?', 'Unahitaji muda mwingine?'),
        lang('Contact your advocate to reschedule.', 'Wasiliana na wakili wako kubadili muda.'),
      ),
    ],
  });
}

/**
 * Shows one entry of the case's timeline. The single row has a fallback text, so the drawer isn't
 * left empty when the update has no summary.
 */
export function openUpdate(update: CaseUpdate): void {
  const { summary, occurredAt: date } = update;
  AdDrawer.open({
    title: CASE_WORDS.timeline(),
    subtitle: formatCalendarDate(date),
    hero: {
      icon: '🕒',
      name: updateHeading(update),
      sub: lang('Case activity', 'Shughuli ya shauri'),
      status: 'done',
      statusLabel: lang('Logged', 'Imerekodiwa'),
    },
    rows: row(
      '🕒',
      CASE_WORDS.update(),
      summary || lang('Published update on this case.', 'Taarifa iliyotolewa kuhusu shauri hili.'),
      { date, meta: formatCalendarDate(date) },
    ),
  });
}

/**
 * Shows a task given to the client, with its thread as the body. An empty thread leaves no rows,
 * and the drawer has `emptyText` for that case.
 */
export function openTask(task: ClientTask): void {
  // The heading takes its state from the tone of the label, not from the task's status, so a
  // change of tones in taskLook also changes which tasks are drawn as done.
  const { label, tone } = taskLook(task);
  AdDrawer.open({
    title: lang('Task', 'Kazi'),
    hero: {
      icon: '🗂️',
      name: displayLabel(task.title),
      status: tone === 'success' ? 'done' : 'active',
      statusLabel: label,
    },
    stats: [
      { label: lang('Given', 'Ilitolewa'), value: formatCalendarDate(task.assignedAt) },
      { label: CASE_WORDS.due(), value: formatCalendarDate(task.dueDate) },
    ],
    actions: messageActions({ kind: 'task', recordId: task.taskId }, task.comments),
    sectionTitle: lang('Messages', 'Ujumbe'),
    emptyText: lang('No messages on this task yet.', 'Bado hakuna ujumbe kuhusu kazi hii.'),
    rows: threadRows(task.comments),
  });
}
