/*
 * Previews, stores, sends and cancels the SMS jobs of an event. A job is stored as 'scheduled'
 * first, then run at once, on request, or by sendWaitingJobs when it falls due, and all three ways
 * go through runJob. The recipients and their texts are worked out when the job runs, not when it
 * is stored, so guests and balances are those of that moment. The preview builds its texts with
 * the same function, so its count and credits follow the same rules as a real sending.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { requiredLongText, shortText } from '#contract/field-shapes.ts';
import { sumBy } from '#contract/money.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { type JobAudience, type NewSmsJob, SIMULATED_JOB, type SmsJob } from '#contract/solvane/sms-job.ts';
import { isTooLate, TOO_LATE } from '#server/messaging/late-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { serve } from '#server/platform/serve.ts';
import { locale, moment } from './input-shapes.ts';
import { fillPlaceholders } from './messages.ts';
import { events, openEvent, smsJobs } from './records.ts';
import { isJobAudience, peopleOf, reachable, variablesOf } from './sms/audiences.ts';
import { creditsFor, requireCreditsFor, sendText, type TextOutcome } from './sms/sms-link.ts';
import { noteActivity } from './trail.ts';

/**
 * Only the audience is checked against known values; the fields that narrow it are optional
 * strings. That a job needs either sendNow or a time is left to the route, since it depends on two
 * fields together.
 */
const newJob = v.object({
  audience: v.pipe(
    shortText,
    v.check(isJobAudience, inBoth(['Unknown audience.', 'Kundi la wapokeaji halijulikani.'])),
  ),
  ...v.entriesFromList(
    ['committeeId', 'committeeRole', 'guestGroup', 'addedWindow', 'guestId'],
    v.optional(v.string()),
  ),
  bodySw: requiredLongText,
  bodyEn: requiredLongText,
  locale,
  sendNow: v.boolean(),
  scheduledAt: v.optional(moment),
});

/**
 * The order matters: an empty audience comes first, then a simulated sending, then the last error
 * found. The result is undefined when every text went out. A job that counts as sent can still
 * carry an error from one failed text.
 */
function errorOf(outcomes: TextOutcome[]): string | undefined {
  if (outcomes.length === 0)
    return inBoth(['Nobody in this audience has a phone number.', 'Hakuna mwenye namba ya simu kwenye kundi hili.']);
  return outcomes.some(({ status }) => status === 'simulated')
    ? SIMULATED_JOB
    : outcomes.findLast(({ error }) => error)?.error;
}

/** Each person's own text. A number that several share gets the same text only once. */
function textsOf(context: TenantContext, event: FamilyEvent, audience: JobAudience, template: string) {
  const texts = reachable(peopleOf(context, event, audience)).map((person) => ({
    to: person.phone,
    body: fillPlaceholders(template, variablesOf(event, person)),
  }));
  // Number and text together form the key. Two people on one number get two texts when the
  // template names them, but one when it reads the same for both.
  return [...new Map(texts.map((text) => [text.to + text.body, text])).values()];
}

/**
 * Measured on the filled texts, because a long name or amount can push one person's SMS into
 * another part.
 */
const partsOf = (texts: ReturnType<typeof textsOf>) => sumBy(texts, ({ body }) => smsMeter(body).parts);

/** Refused whole when the credits do not cover it. */
function runJob(context: TenantContext, event: FamilyEvent, job: SmsJob & NewSmsJob): SmsJob {
  const texts = textsOf(context, event, job, job.locale === 'en' ? job.bodyEn : job.bodySw);
  requireCreditsFor(context, partsOf(texts));
  // A refused text comes back as a failed outcome, so the rest still go out. The job's id is
  // passed along as the message group.
  const outcomes = texts.map(({ to, body }) => sendText(context, to, body, job.id));
  const sentCount = outcomes.filter(({ status }) => status === 'sent').length;
  noteActivity(context, event, 'sms.send', { label: `${sentCount}/${outcomes.length}` });
  // One text sent is enough for 'sent'. Simulated texts count as neither sent nor failed: ten of
  // them give 10 recipients, 0 sent, 0 failed and the status 'failed', with the simulated marker
  // as the error. An empty audience also ends as 'failed'.
  return smsJobs.update(context, job.id, {
    status: sentCount > 0 ? 'sent' : 'failed',
    recipientCount: outcomes.length,
    sentCount,
    failedCount: outcomes.filter(({ status }) => status === 'failed').length,
    errorMessage: errorOf(outcomes),
  });
}

/**
 * Guards both execute and cancel: a job that has left 'scheduled' can be neither sent a second
 * time nor cancelled afterwards.
 */
function waitingJob(context: TenantContext, event: FamilyEvent, jobId: string) {
  const job = smsJobs.within(context, event, jobId);
  return job.status === 'scheduled'
    ? job
    : refuse(409, 'invalid_status', ['This SMS is no longer waiting.', 'SMS hii haisubiri tena.']);
}

/** A job that falls due while its event is in the trash is dropped, so that a restore sends nothing stale. */
export function sendWaitingJobs(context: TenantContext): void {
  for (const job of smsJobs.list(context, { status: 'scheduled', scheduledAt: { to: now().toISOString() } })) {
    const event = events.find(context, job.eventId);
    if (!event) {
      smsJobs.update(context, job.id, { status: 'cancelled' });
      continue;
    }
    // A job that is too late is not run at all. Otherwise attempt hands back the refusal, if there
    // was one, such as too few credits, and the loop goes on to the next job.
    const reason = isTooLate(job.scheduledAt)
      ? TOO_LATE
      : attempt(context, () => void runJob(context, event, job))?.words;
    // After a refusal runJob has written no result, so the job would still be 'scheduled' and be
    // picked up again next time. When there is no reason, runJob has already stored the outcome.
    if (reason) smsJobs.update(context, job.id, { status: 'failed', errorMessage: inBoth(reason) });
  }
}

export const smsJobRoutes = [
  serve('GET /solvane/events/:eventId/sms/audience-preview', (context) => {
    const { audience = 'all', text } = context.query;
    // The query does not pass through the newJob schema, so the audience is checked here.
    if (!isJobAudience(audience))
      refuse(400, 'invalid_request', ['Unknown audience.', 'Kundi la wapokeaji halijulikani.']);
    const event = openEvent(context);
    const people = peopleOf(context, event, { ...context.query, audience });
    const skippedNoPhone = people.filter(({ phone }) => !isReachablePhone(phone)).length;
    // Without a text the count is of people who can be reached. With one it is of separate texts,
    // which can be fewer when people share a number.
    if (!text) return { count: reachable(people).length, skippedNoPhone };
    const texts = textsOf(context, event, { ...context.query, audience }, text);
    return { count: texts.length, skippedNoPhone, credits: creditsFor(context, partsOf(texts)) };
  }),

  serve('POST /solvane/events/:eventId/sms/jobs/:jobId/execute', (context) => {
    const event = openEvent(context);
    const job = waitingJob(context, event, context.params.jobId);
    // The planned time is replaced by the present one before the run, so the record shows when the
    // job was really started.
    return { job: runJob(context, event, smsJobs.update(context, job.id, { scheduledAt: now().toISOString() })) };
  }),

  serve('POST /solvane/events/:eventId/sms/jobs', { body: newJob }, (context) => {
    const event = openEvent(context);
    const { sendNow, scheduledAt } = context.body;
    if (!sendNow && !scheduledAt)
      refuse(400, 'invalid_request', ['Say when the SMS is to be sent.', 'Weka muda wa kutuma SMS.']);
    // Stored before it is sent, because runJob needs the id to group the messages and to write the
    // result. With sendNow, a scheduledAt that came along does not delay anything.
    const job = smsJobs.insert(context, { ...context.body, eventId: event.id, status: 'scheduled' });
    if (sendNow) return { job: runJob(context, event, job) };
    noteActivity(context, event, 'sms.schedule', {});
    return { job };
  }),

  serve('POST /solvane/events/:eventId/sms/jobs/:jobId/cancel', (context) => {
    const event = openEvent(context);
    const { id } = waitingJob(context, event, context.params.jobId);
    noteActivity(context, event, 'sms.cancel', {});
    return { job: smsJobs.update(context, id, { status: 'cancelled' }) };
  }),
];
