import { instantOf, today } from '#contract/calendar-day.ts';
import { type Meeting, type MeetingSeries, meetingTitle } from '#contract/solvane/meeting.ts';
import { guestLanguage } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { randomUuid } from '#core/uuid.ts';
import type { Workspace } from '../event-data.ts';
import { savePlan, shownPlan, withEdited } from '../preparations/save-plan.ts';
import { cancelOwnJobs, createJobs } from './meeting-messages.ts';
import {
  dayAndTimeOf,
  defaultMeetingOrdinal,
  reminderBody,
  stripKikaoChaPrefix,
  stripNonGsm7,
} from './meeting-wording.ts';

/** What the dialog edits; with neither it makes something new. */
export interface Edited {
  meeting?: Meeting;
  series?: MeetingSeries;
}

export function initialValues(workspace: Workspace, { meeting, series }: Edited) {
  const record = meeting ?? series;
  const type = record?.type ?? 'kamati';
  return {
    id: record?.id ?? randomUuid(),
    isWeekly: Boolean(series),
    type,
    ordinal: meeting?.ordinal || series?.firstOrdinal || defaultMeetingOrdinal(shownPlan(workspace).meetings, type),
    location: record?.location ?? '',
    committeeIds: record?.committeeIds ?? [],
    guestGroups: record?.guestGroups ?? [],
    title: meeting?.title ?? '',
    smsJobId: meeting?.smsJobId,
    when: dayAndTimeOf(meeting?.startsAt),
    schedulesSms: false,
    smsAt: '',
    /** Null until somebody edits it; till then it follows the other fields. */
    smsText: null as string | null,
    weekday: series?.weekday ?? 6,
    timeOfDay: series?.timeOfDay ?? '15:00',
    intervalWeeks: series?.intervalWeeks ?? 1,
    startsOn: series?.startsOn ?? today(),
    until: series?.until ?? '',
    enabled: series?.enabled ?? true,
  };
}

export type MeetingValues = ReturnType<typeof initialValues>;

function sharedFields({ id, type, location, committeeIds, guestGroups }: MeetingValues) {
  return { id, type, location: location.trim(), committeeIds, guestGroups };
}

function meetingOf(values: MeetingValues): Meeting {
  const { ordinal, type, when } = values;
  const title = stripKikaoChaPrefix(values.title) || meetingTitle(ordinal, type);
  return { ...sharedFields(values), ordinal, title, startsAt: when && instantOf(when) };
}

export const smsTextOf = (values: MeetingValues) =>
  values.smsText ?? stripNonGsm7(reminderBody(meetingOf(values), guestLanguage.value));

/** Answers the ids of the jobs, joined by commas. */
async function scheduleOwnSms(
  workspace: Workspace,
  values: MeetingValues,
  planned: Set<string>,
): Promise<Result<string>> {
  const text = smsTextOf(values);
  const timing = { sendNow: false, scheduledAt: instantOf(values.smsAt) };
  const replies = await createJobs(workspace, meetingOf(values), { bodySw: text, bodyEn: text, ...timing });
  const jobIds = replies.flatMap((reply) => (reply.ok && reply.data.job?.id) || []);
  for (const jobId of jobIds) planned.add(jobId);
  const failure = replies.find((reply) => !reply.ok);
  return failure ?? succeed(jobIds.join(','));
}

/**
 * An SMS that waits is cancelled when a new one replaces it, or when the time or place that it tells has changed.
 * `planned` holds the jobs of the dialog's earlier tries, which told of the meeting before it was corrected.
 */
export async function saveMeeting(
  workspace: Workspace,
  values: MeetingValues,
  stored: MeetingValues | undefined,
  planned: Set<string>,
): Promise<Result> {
  const meeting = meetingOf(values);
  const scheduled = values.schedulesSms ? await scheduleOwnSms(workspace, values, planned) : undefined;
  if (scheduled && !scheduled.ok) return scheduled;
  const isOutdated =
    stored && (scheduled || values.when !== stored.when || meeting.location !== sharedFields(stored).location);
  const kept = isOutdated ? await cancelOwnJobs(workspace, stored) : undefined;
  const opened = stored && meetingOf(stored);
  const saved = await savePlan(workspace, ({ meetings }) => {
    const edited = withEdited(meetings, opened, meeting);
    const changeJob = (row: Meeting) => ({
      ...row,
      smsJobId: scheduled?.data || (isOutdated ? kept : row.smsJobId),
    });
    return { meetings: edited.map((row) => (row.id === meeting.id ? changeJob(row) : row)) };
  });
  const replaced = [...planned].filter((jobId) => !scheduled?.data.split(',').includes(jobId));
  if (saved.ok) await cancelOwnJobs(workspace, { smsJobId: replaced.join(',') });
  return saved;
}

function seriesOf(values: MeetingValues): MeetingSeries {
  const { weekday, timeOfDay, intervalWeeks, startsOn, until, enabled, ordinal: firstOrdinal } = values;
  return { ...sharedFields(values), weekday, timeOfDay, intervalWeeks, startsOn, until, enabled, firstOrdinal };
}

export function saveSeries(
  workspace: Workspace,
  values: MeetingValues,
  stored: MeetingValues | undefined,
): Promise<Result> {
  const opened = stored && seriesOf(stored);
  return savePlan(workspace, ({ meetingSeries }) => ({
    meetingSeries: withEdited(meetingSeries, opened, seriesOf(values)),
  }));
}
