import type { Meeting } from '#contract/solvane/meeting.ts';
import type { NewSmsJob } from '#contract/solvane/sms-job.ts';
import { guestLanguage, lang } from '#core/language.ts';
import { type Failure, isPassing } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { eventData, signed, type Workspace } from '../event-data.ts';
import { finishSmsProgress, showSmsProgress, someNotSent } from '../sms-sending/sms-progress.tsx';
import { meetingSmsJobs } from './meeting-wording.ts';
import { type JobReply, noticeOutcome } from './notice-outcome.ts';

type Message = Pick<NewSmsJob, 'bodySw' | 'bodyEn' | 'sendNow' | 'scheduledAt'>;

/** One job for each of the meeting's audiences, one after another. A failure does not stop the next. */
export async function createJobs({ params }: Workspace, meeting: Meeting, message: Message): Promise<JobReply[]> {
  const replies: JobReply[] = [];
  for (const audience of meetingSmsJobs(meeting)) {
    const body = signed({ ...message, locale: guestLanguage.value, ...audience });
    replies.push(await eventData.call('POST /solvane/events/:eventId/sms/jobs', { params, body }));
  }
  return replies;
}

/**
 * Answers the ids that could not be cancelled, as when a job has already run. With a `failure` the server was not reached
 * or is busy: such a job still waits.
 */
export async function cancelOwnJobs(
  { params }: Workspace,
  { smsJobId = '' }: Pick<Meeting, 'smsJobId'>,
): Promise<{ kept: string | undefined; failure: Failure | undefined }> {
  const kept: string[] = [];
  let failure: Failure | undefined;
  for (const jobId of smsJobId.split(',').filter(Boolean)) {
    // Apart from the form's own save: a second cancellation does no harm.
    const cancelled = await askOnce(() =>
      eventData.call('POST /solvane/events/:eventId/sms/jobs/:jobId/cancel', {
        params: { ...params, jobId },
        body: signed({}),
      }),
    );
    if (cancelled.ok) continue;
    kept.push(jobId);
    // A 500 may come for a job that has run, which must not hold up the meeting.
    if (isPassing(cancelled) && cancelled.status !== 500) failure = cancelled;
  }
  return { kept: kept.join(',') || undefined, failure };
}

export async function sendNotice(
  workspace: Workspace,
  meeting: Meeting,
  bodies: Pick<Message, 'bodySw' | 'bodyEn'>,
): Promise<{ ok: boolean; isInDoubt: boolean }> {
  showSmsProgress();
  const { ok, isInDoubt, isWhole, sub } = noticeOutcome(
    await createJobs(workspace, meeting, { ...bodies, sendNow: true }),
  );
  const sent = isWhole ? lang('Notice sent', 'Taarifa imetumwa') : someNotSent();
  const unsent = isInDoubt ? lang('SMS not confirmed', 'SMS haijathibitishwa') : lang('SMS failed', 'SMS imeshindwa');
  finishSmsProgress({ ok: isWhole, title: ok ? sent : unsent, sub, holdMs: isWhole ? 1600 : 2400 });
  return { ok, isInDoubt };
}
