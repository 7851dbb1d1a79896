/*
 * Drafts a client's report for a period from the firm's records. The asked period becomes a start
 * and an end day, the records of those days are gathered once, and the sections, category counts
 * and statistics are all worked out from that one gathering. What the member may not see is left
 * out while gathering, so it enters neither the texts nor the figures. What the client has not
 * been shown is left out later and from the texts only.
 */
import { type AskedPeriod, daysOf } from '#contract/attorneys/client-reports/engagement-report.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { calendarDay, formatDayFirst } from '#contract/calendar-day.ts';
import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { readableIn } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { appointments } from '../bookings/appointments.ts';
import { inSight, visibleMatters } from '../case-access.ts';
import { hearingReports } from '../cases/case-file-records.ts';
import { hearingName } from '../cases/court-dates.ts';
import { activities, clients, documents, hearings, serviceTypes } from '../firm-records.ts';
import { letterheadOf } from '../papers.ts';
import { visibleTaskLinks } from '../tasks/task-records.ts';
import { engagementReports, type StoredReport } from './report-records.ts';
import { wordsOf } from './report-words.ts';

/**
 * Report schedules are passed in as orders too, with the period added at each run.
 */
interface Order {
  clientId: string;
  period: AskedPeriod;
  language: 'en' | 'sw';
  polish?: boolean | undefined;
  includeInternal?: boolean | undefined;
}

/**
 * Hearings and court reports are found through the visible cases, so they need no further check of
 * sight. Activities, documents and meetings are found by client, which could bring in items of a
 * walled-off case, so each of them is tested with isSeen.
 */
function recordsOf(context: TenantContext, clientId: string, days: Period) {
  const cases = visibleMatters(context, { clientId });
  const ofCases = { matterId: { in: cases.map(({ matterId }) => matterId) } };
  // Vacated hearings are dropped before the split, so they count neither as sessions nor as next
  // steps.
  const sittings = hearings
    .list(context, ofCases, { orderBy: 'scheduledAt' })
    .filter(({ status }) => status !== 'vacated');
  const isSeen = inSight(context);
  // A hearing is either a session or upcoming, by its status. Upcoming ones have a first day but
  // no last: a report for April also lists a hearing set for 10 May. A task link whose task is not
  // found is skipped, and a completed task without a completion time is dated by its last update.
  return {
    cases,
    sessions: sittings.filter(({ scheduledAt, status }) => status !== 'scheduled' && inPeriod(scheduledAt, days)),
    upcoming: sittings.filter(
      ({ scheduledAt, status }) => status === 'scheduled' && calendarDay(scheduledAt) >= days.start,
    ),
    courtReports: hearingReports.list(context, ofCases).filter(({ createdAt }) => inPeriod(createdAt, days)),
    entries: activities
      .list(context, { clientId }, { orderBy: 'occurredAt' })
      .filter((entry) => isSeen(entry) && inPeriod(entry.occurredAt, days)),
    papers: documents.list(context, { clientId }).filter((paper) => isSeen(paper) && inPeriod(paper.createdAt, days)),
    meetings: appointments
      .list(context, { clientId })
      .filter((meeting) => isSeen(meeting) && meeting.status !== 'cancelled' && inPeriod(meeting.startsAt, days)),
    tasksDone: visibleTaskLinks(context, clientId)
      .flatMap(({ taskId }) => tasks.find(context, taskId) ?? [])
      .filter((task) => task.status === 'completed' && inPeriod(task.completedAt ?? task.updatedAt, days)),
  };
}

type Records = ReturnType<typeof recordsOf>;

/**
 * Empty parts vanish together with their dash: a date, no case name and "Adjourned" give "•
 * 03/04/2025 - Adjourned".
 */
const line = (...parts: (string | undefined)[]) => `• ${parts.filter(Boolean).join(' - ')}`;

/** Everything is counted, but what the client has not been shown is told only when internal items are asked for. */
function sectionsOf(context: TenantContext, records: Records, { language, includeInternal }: Order) {
  const { cases, sessions, upcoming, meetings } = records;
  const words = wordsOf(language);
  // These three lists shadow the full ones in records and serve the texts. The tally below must go
  // on using records.
  const entries = records.entries.filter(({ clientVisible }) => includeInternal || clientVisible);
  // Court reports have no clientVisible flag in use here; being published is what counts as shown
  // to the client.
  const courtReports = records.courtReports.filter(({ publishedAt }) => includeInternal || publishedAt);
  const papers = records.papers.filter(({ clientVisible }) => includeInternal || clientVisible);
  // An item whose case is not among the visible ones gets no name, and line leaves the gap out.
  const caseName = (matterId: string | undefined) => cases.find((matter) => matter.matterId === matterId)?.title;
  const sitting = (hearing: Records['sessions'][number]) =>
    line(
      formatDayFirst(hearing.scheduledAt),
      caseName(hearing.matterId),
      hearingName(context, hearing),
      hearing.outcome,
    );
  // A case with five milestones, two of them done, ends in "2 of 5 steps done". With no milestones
  // the part is left out, so "0 of 0" is not printed.
  const standing = ({ matterNo, title, milestones = [] }: Matter) => {
    const done = milestones.filter(({ status }) => status === 'done').length;
    return line(matterNo, title, milestones.length > 0 ? words.steps(done, milestones.length) : undefined);
  };
  // Counts the unfiltered records, so the figures can exceed the lines below: with five activities
  // of which the client was shown two, the tally says five and the developments list two.
  const tally = words.tally({
    cases: cases.length,
    sessions: sessions.length,
    entries: records.entries.length,
    documents: records.papers.length,
    bookings: meetings.length,
    tasks: records.tasksDone.length,
  });
  // Developments from three sources are merged by calendar day. The sort is stable and ignores the
  // hour, so within one day hearings come first, then court reports, then activities. Completed
  // tasks are listed as work delivered only when internal items are asked for.
  return {
    executiveSummary: [tally, ...cases.map(standing)].join('\n'),
    developments: [
      ...sessions.map((hearing) => ({ at: hearing.scheduledAt, text: sitting(hearing) })),
      ...courtReports.map(({ createdAt, matterId, summary }) => ({
        at: createdAt,
        text: line(formatDayFirst(createdAt), caseName(matterId), summary),
      })),
      ...entries.map(({ occurredAt, purpose, findings, actionsTaken }) => ({
        at: occurredAt,
        text: line(formatDayFirst(occurredAt), purpose, findings, actionsTaken),
      })),
    ]
      .toSorted((first, second) => calendarDay(first.at).localeCompare(calendarDay(second.at)))
      .map(({ text }) => text)
      .join('\n'),
    deliverablesNarrative: [...papers, ...(includeInternal ? records.tasksDone : [])]
      .map(({ title }) => line(title))
      .join('\n'),
    nextSteps: [
      ...upcoming.map(sitting),
      ...[...courtReports, ...entries].flatMap(({ nextSteps }) => (nextSteps ? line(nextSteps) : [])),
    ].join('\n'),
    decisionsNeeded: '',
  };
}

/**
 * Counts activities per category of service, busiest first. Categories come from cases as well as
 * activities, so one with a case but no activity shows 0. With three activities on litigation
 * cases, one without a case and a quiet conveyancing case, the result is litigation 3,
 * uncategorized 1, conveyancing 0.
 */
function rollupsOf(context: TenantContext, { cases, entries }: Records) {
  const categories = new Map(
    cases.map(({ matterId, serviceTypeId }) => [matterId, serviceTypes.find(context, serviceTypeId)?.category]),
  );
  // An activity without a case, or a case whose service type has no category to be found, falls
  // under 'uncategorized'.
  const categoryOf = ({ matterId = '' }: { matterId?: string | undefined }) =>
    categories.get(matterId) ?? 'uncategorized';
  return [...new Set([...cases, ...entries].map(categoryOf))]
    .map((category) => ({ category, activityCount: entries.filter((entry) => categoryOf(entry) === category).length }))
    .toSorted((first, second) => second.activityCount - first.activityCount);
}

/** With `files` the report is the firm's own, and no texts are written. */
export function draftReport(context: TenantContext, order: Order, files?: StoredReport['files']) {
  const { clientId, displayName, email, phone } = clients.get(context, order.clientId);
  const days = daysOf(order.period);
  // Runs before any record is read or number drawn. Equal days pass, so a period of a single day
  // is allowed.
  if (!days.start || !days.end || days.start > days.end)
    refuse(400, 'invalid_period', [
      'Choose a start date and an end date that follows it.',
      'Chagua tarehe ya kuanza, na ya mwisho inayoifuata.',
    ]);
  const records = recordsOf(context, clientId, days);
  // The first line of the letterhead serves as the firm's name, so its order matters here.
  const [firmName] = letterheadOf(context);
  // The client's name, e-mail and phone are copied into the report as they stand at drafting. The
  // report starts as a draft hidden from the client. The source set here is what requireFormat
  // later reads, and matterIds holds the cases by which the report is hidden from walled-off
  // members.
  return engagementReports.insert(context, {
    clientId,
    clientDisplayName: displayName,
    language: order.language,
    period: { preset: order.period.preset, startAt: days.start, endAt: days.end },
    status: 'draft',
    clientVisible: false,
    source: files ? 'attached' : 'generated',
    files,
    sections: files ? {} : readableIn(sectionsOf(context, records, order), order.language),
    curationStatus: order.polish ? 'skipped' : undefined,
    categoryRollups: rollupsOf(context, records),
    matterIds: records.cases.map(({ matterId }) => matterId),
    branding: { firmName },
    v2: {
      letterhead: { legalName: firmName },
      client: { email, phone },
      reference: nextNumber(context, 'LSR-'),
      eventCount: records.entries.length,
      stats: {
        matters: { total: records.cases.length },
        courtSessions: records.sessions.length,
        documents: records.papers.length,
        bookings: records.meetings.length,
        tasksDone: records.tasksDone.length,
      },
    },
  });
}
