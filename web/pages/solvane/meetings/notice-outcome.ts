/*
 * Sums up the replies to a notice's SMS jobs into one verdict and one line for the organiser. Each
 * reply is first reduced to the same set of counts, so that failed requests, simulated jobs and
 * real ones can be added together.
 */
import { sumBy } from '#contract/money.ts';
import { SIMULATED_JOB, type SmsJob } from '#contract/solvane/sms-job.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, type Result } from '#core/requests/request.ts';

export type JobReply = Result<{ job?: SmsJob }>;

function outcomeOf(reply: JobReply) {
  if (!reply.ok) return { recipients: 0, sent: 0, failed: 0, isDelivered: false, error: failureText(reply) };
  const {
    status,
    errorMessage,
    recipientCount: recipients = 0,
    sentCount,
    failedCount: failed = 0,
  } = reply.data.job ?? {};
  // Tested before the status, since a simulated job may carry a status and a sent count like a
  // real one; its sent count is forced to 0.
  if (errorMessage === SIMULATED_JOB) {
    const error = lang(
      'NOT actually sent: no SMS provider is configured',
      'HAZIKUTUMWA kikweli: mtoa huduma wa SMS hajawekwa',
    );
    return { recipients, sent: 0, failed, isDelivered: false, error };
  }
  const isDelivered = status !== 'failed';
  // Without a sent count, a job that has not failed is taken to have reached its recipients: 5
  // recipients give 5 sent, or 0 when it failed.
  return {
    recipients,
    sent: sentCount ?? (isDelivered ? recipients : 0),
    failed,
    isDelivered,
    error: isDelivered ? undefined : errorMessage,
  };
}

/** A notice counts as sent when one of its jobs was delivered; another's error is still told. */
export function noticeOutcome(replies: readonly JobReply[]) {
  // With no replies at all, ok stays false.
  const outcomes = replies.map(outcomeOf);
  const total = (count: 'sent' | 'recipients' | 'failed') => sumBy(outcomes, (outcome) => outcome[count]);
  const ok = outcomes.some((outcome) => outcome.isDelivered);
  return {
    ok,
    /** Without a reply, it may have gone out. */
    isInDoubt: !ok && replies.some((reply) => !reply.ok && isNetworkFailure(reply)),
    isWhole: outcomes.every((outcome) => outcome.isDelivered) && total('sent') >= total('recipients'),
    sub: dotted(
      `${lang('Sent', 'Imetumwa')} ${total('sent')}${total('recipients') > 0 ? `/${total('recipients')}` : ''}`,
      total('failed') > 0 && `${lang('failed', 'zimeshindwa')} ${total('failed')}`,
      outcomes.findLast((outcome) => outcome.error)?.error,
    ),
  };
}
