import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { requiredLongText, shortText } from '#contract/field-shapes.ts';
import { owedBy } from '#contract/solvane/event-totals.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { groupOf, type Guest, guestAudienceTest, hasPhone, isAudience, pledgeOf } from '#contract/solvane/guest.ts';
import type { JobAudience, NewSmsJob, SMS_VARS, SmsJob } from '#contract/solvane/sms-job.ts';
import { sendSms } from '#server/messaging/text-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { serve } from '#server/platform/serve.ts';
import { dayText, fillPlaceholders, shillingsText } from './messages.ts';
import { committeeMembers, events, openEvent, smsJobs } from './records.ts';
import { standingOf } from './standing.ts';
import { noteActivity } from './trail.ts';

const newJob = v.object({
  audience: v.pipe(
    shortText,
    v.check((key) => key === 'committee' || isAudience(key), 'Unknown audience.'),
  ),
  committeeId: v.optional(v.string()),
  guestGroup: v.optional(v.string()),
  bodySw: requiredLongText,
  bodyEn: requiredLongText,
  locale: v.picklist(['en', 'sw']),
  sendNow: v.boolean(),
  scheduledAt: v.optional(
    v.pipe(
      v.string(),
      v.isoTimestamp(),
      v.transform((time) => new Date(time).toISOString()),
    ),
  ),
});

function peopleOf(
  context: TenantContext,
  event: FamilyEvent,
  { audience, committeeId = '*', guestGroup }: JobAudience,
) {
  const { guests } = standingOf(context, event);
  if (audience !== 'committee') {
    const groups = guestGroup?.split(',');
    return guests.filter(guestAudienceTest(audience)).filter((guest) => groups?.includes(groupOf(guest)) ?? true);
  }
  return committeeMembers
    .of(context, event)
    .filter((member) => committeeId === '*' || committeeId.split(',').includes(member.committeeId))
    .map((member): Guest => {
      const guest = guests.find(({ id }) => id === member.guestId);
      return { ...member, ...guest, phone: member.phone || guest?.phone };
    });
}

/** Each number once. */
function recipientsOf(context: TenantContext, event: FamilyEvent, audience: JobAudience): Map<string, Guest> {
  const reachable = peopleOf(context, event, audience).filter(hasPhone);
  return new Map(reachable.map((person) => [person.phone ?? '', person]));
}

function variablesOf(event: FamilyEvent, person: Guest): Record<keyof typeof SMS_VARS, string> {
  return {
    jina: person.fullName,
    tukio: event.title,
    tarehe: dayText(event.eventDate),
    mahali: event.venue ?? '',
    ahadi: shillingsText(pledgeOf(person)),
    salio: shillingsText(owedBy(person)),
    kima: shillingsText(event.settings?.committeeMinPledgeTzs ?? 0),
    simu: person.phone ?? '',
  };
}

function runJob(context: TenantContext, event: FamilyEvent, job: SmsJob & NewSmsJob): SmsJob {
  const recipients = recipientsOf(context, event, job);
  const template = job.locale === 'en' ? job.bodyEn : job.bodySw;
  const refusals = [...recipients].flatMap(([to, person]) => {
    const body = fillPlaceholders(template, variablesOf(event, person));
    return attempt(context, () => sendSms(context, { to, body, messageGroup: job.id })) ?? [];
  });
  const sentCount = recipients.size - refusals.length;
  noteActivity(context, event, 'sms.send', { label: `${sentCount}/${recipients.size}` });
  return smsJobs.update(context, job.id, {
    status: sentCount > 0 ? 'sent' : 'failed',
    recipientCount: recipients.size,
    sentCount,
    failedCount: refusals.length,
    errorMessage: recipients.size === 0 ? 'Nobody in this audience has a phone number.' : refusals.at(-1)?.message,
  });
}

/** A job that falls due while its event is in the trash is dropped, so that a restore sends nothing stale. */
export function sendWaitingJobs(context: TenantContext): void {
  for (const job of smsJobs.list(context, { status: 'scheduled', scheduledAt: { to: now().toISOString() } })) {
    const event = events.find(context, job.eventId);
    if (event) runJob(context, event, job);
    else smsJobs.update(context, job.id, { status: 'cancelled' });
  }
}

export const smsJobRoutes = [
  serve('POST /solvane/events/:eventId/sms/jobs', { body: newJob }, (context) => {
    const event = openEvent(context);
    const { sendNow, scheduledAt } = context.body;
    if (!sendNow && !scheduledAt) refuse(400, 'invalid_request', 'Say when the SMS is to be sent.');
    const job = smsJobs.insert(context, { ...context.body, eventId: event.id, status: 'scheduled' });
    if (sendNow) return { job: runJob(context, event, job) };
    noteActivity(context, event, 'sms.schedule', {});
    return { job };
  }),

  serve('POST /solvane/events/:eventId/sms/jobs/:jobId/cancel', (context) => {
    const event = openEvent(context);
    const { id, status } = smsJobs.within(context, event, context.params.jobId);
    if (status !== 'scheduled') refuse(409, 'invalid_status', 'This SMS is no longer waiting.');
    noteActivity(context, event, 'sms.cancel', {});
    return { job: smsJobs.update(context, id, { status: 'cancelled' }) };
  }),
];
