import { instantOf, today } from '#contract/calendar-day.ts';
import { type Meeting, type MeetingSeries, meetingTitle } from '#contract/solvane/meeting.ts';
import { guestLanguage, lang } from '#core/language.ts';
import { fail, failureText, type Result } from '#core/requests/request.ts';
import { randomUuid } from '#core/uuid.ts';
import { createTypedSave } from '#ui/form/form-save.ts';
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

/** What makes a waiting SMS wrong when it changes. */
const factsOf = ({ when, location }: MeetingValues) => [when, location.trim()].join();

const joinIds = (jobIds: (string | undefined)[]) => jobIds.filter(Boolean).join(',') || undefined;

/**
 * Saves one meeting, over as many tries as it takes. The meeting is stored before its SMS: nobody may be invited to one
 * that was given up.
 */
export function createMeetingSave(workspace: Workspace) {
  /** The facts that each of the meeting's jobs tells. Those of an earlier try never count: each try makes its own. */
  const told = new Map<string, string>();
  const stopped = new Set<string>();
  /** False after a failure: an SMS may wait whose id never arrived. */
  let isRenewed = true;

  /** An SMS that waits is cancelled once a new one replaces it. */
  const renewSms = createTypedSave(async (values: MeetingValues): Promise<Result> => {
    const text = smsTextOf(values);
    const message = { bodySw: text, bodyEn: text, sendNow: false, scheduledAt: instantOf(values.smsAt) };
    const replies = values.schedulesSms ? await createJobs(workspace, meetingOf(values), message) : [];
    const added = replies.flatMap((reply) => (reply.ok && reply.data.job?.id) || []);
    for (const jobId of added) told.set(jobId, '');
    const failure = replies.find((reply) => !reply.ok);
    const isReplaced = values.schedulesSms && !failure;
    const isOutdated = (jobId: string) => !added.includes(jobId) && (isReplaced || told.get(jobId) === '');

    const outdated = [...told.keys()].filter(isOutdated);
    const current = [...told.keys()].filter((jobId) => !isOutdated(jobId));
    for (const jobId of outdated) told.set(jobId, '');
    const { kept, failure: unreached } = await cancelOwnJobs(workspace, { smsJobId: outdated.join(',') });
    const smsJobId = joinIds([...current, kept]);
    const linked = await savePlan(workspace, ({ meetings }) => ({
      meetings: meetings.map((row) => (row.id === values.id ? { ...row, smsJobId } : row)),
    }));
    return failure ?? unreached ?? linked;
  });

  return async (values: MeetingValues, stored: MeetingValues | undefined): Promise<Result> => {
    for (const jobId of stored?.smsJobId?.split(',') ?? []) {
      if (stored && !told.has(jobId) && !stopped.has(jobId)) told.set(jobId, factsOf(stored));
    }
    // Before the meeting moves, so that nobody is sent to the old place when the connection fails in between.
    const moved = [...told].flatMap(([jobId, facts]) => (facts && facts !== factsOf(values) ? jobId : []));
    const { kept, failure } = await cancelOwnJobs(workspace, { smsJobId: moved.join(',') });
    if (failure) return failure;
    for (const jobId of moved) {
      told.delete(jobId);
      stopped.add(jobId);
    }
    const smsJobId = joinIds([...told.keys(), kept]);
    const saved = await savePlan(workspace, ({ meetings }) => ({
      meetings: withEdited(meetings, stored && { ...meetingOf(stored), smsJobId: stored.smsJobId }, {
        ...meetingOf(values),
        smsJobId,
      }),
    }));
    if (!saved.ok && stopped.size > 0) {
      const isStopped = lang('The scheduled SMS is cancelled already.', 'SMS iliyopangwa imeshaghairiwa.');
      return fail(`${failureText(saved)} ${isStopped}`);
    }
    const isTold = isRenewed && !values.schedulesSms && ![...told.values()].includes('');
    if (!saved.ok || isTold) return saved;
    const first = await renewSms(values);
    // An earlier try has gone through after all, as it was before it was corrected.
    const { result } = first.warning ? await renewSms(values) : first;
    isRenewed = result.ok;
    return result;
  };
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
