import { sumBy } from '#contract/money.ts';
import type { Meeting } from '#contract/solvane/meeting.ts';
import { type NewSmsJob, SIMULATED_JOB, type SmsJob } from '#contract/solvane/sms-job.ts';
import { dotted } from '#core/dotted.ts';
import { lang, language } from '#core/language.ts';
import { failureText, type Result } from '#core/request.ts';
import { eventData, signed, type Workspace } from '../event-data.ts';
import { finishSmsProgress, showSmsProgress } from '../sms-sending/sms-progress.tsx';
import { meetingSmsJobs } from './meeting-wording.ts';

type JobReply = Result<{ job?: SmsJob }>;
type Message = Pick<NewSmsJob, 'bodySw' | 'bodyEn' | 'sendNow' | 'scheduledAt'>;

/** One job for each of the meeting's audiences, one after another. A failure does not stop the next. */
export async function createJobs({ params }: Workspace, meeting: Meeting, message: Message): Promise<JobReply[]> {
  const replies: JobReply[] = [];
  for (const audience of meetingSmsJobs(meeting)) {
    const body = signed({ ...message, locale: language.value, ...audience });
    replies.push(await eventData.call('POST /solvane/events/:eventId/sms/jobs', { params, body }));
  }
  return replies;
}

/** Answers the ids that could not be cancelled, as when a job has already run. */
export async function cancelOwnJobs({ params }: Workspace, { smsJobId = '' }: Pick<Meeting, 'smsJobId'>): Promise<string | undefined> {
  const kept: string[] = [];
  for (const jobId of smsJobId.split(',').filter(Boolean)) {
    const cancelled = await eventData.call('POST /solvane/events/:eventId/sms/jobs/:jobId/cancel', { params: { ...params, jobId }, body: signed({}) });
    if (!cancelled.ok) kept.push(jobId);
  }
  return kept.join(',') || undefined;
}

function outcomeOf(reply: JobReply) {
  if (!reply.ok) return { recipients: 0, sent: 0, failed: 0, isDelivered: false, error: failureText(reply) };
  const { status, errorMessage, recipientCount: recipients = 0, sentCount, failedCount: failed = 0 } = reply.data.job ?? {};
  if (errorMessage === SIMULATED_JOB) {
    const error = lang('NOT actually sent: no SMS provider is configured', 'HAZIKUTUMWA kikweli: mtoa huduma wa SMS hajawekwa');
    return { recipients, sent: 0, failed, isDelivered: false, error };
  }
  const isDelivered = status !== 'failed';
  return { recipients, sent: sentCount ?? (isDelivered ? recipients : 0), failed, isDelivered, error: isDelivered ? undefined : errorMessage };
}

/** A notice counts as sent when one of its jobs was delivered; another's error is still told. */
export function noticeOutcome(replies: readonly JobReply[]): { ok: boolean; sub: string } {
  const outcomes = replies.map(outcomeOf);
  const total = (count: 'sent' | 'recipients' | 'failed') => sumBy(outcomes, (outcome) => outcome[count]);
  return {
    ok: outcomes.some((outcome) => outcome.isDelivered),
    sub: dotted(
      `${lang('Sent', 'Imetumwa')} ${total('sent')}${total('recipients') > 0 ? `/${total('recipients')}` : ''}`,
      total('failed') > 0 && `${lang('failed', 'zimeshindwa')} ${total('failed')}`,
      outcomes.findLast((outcome) => outcome.error)?.error,
    ),
  };
}

export async function sendNotice(workspace: Workspace, meeting: Meeting, bodies: Pick<Message, 'bodySw' | 'bodyEn'>): Promise<boolean> {
  showSmsProgress();
  const { ok, sub } = noticeOutcome(await createJobs(workspace, meeting, { ...bodies, sendNow: true }));
  const title = ok ? lang('Notice sent', 'Taarifa imetumwa') : lang('SMS failed', 'SMS imeshindwa');
  finishSmsProgress({ ok, title, sub, holdMs: ok ? 1600 : 2400 });
  return ok;
}
