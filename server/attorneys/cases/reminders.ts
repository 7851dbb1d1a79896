/*
 * Plans, cancels and sends the reminders that clients get before a date. Planning stores one
 * pending job for each offset, with a copy of the date and its wording; `sendDueReminders` later
 * takes the jobs whose time has come and gives each a final status. `remindNow` skips the queue
 * and stores its reminder only once it is sent. Both send through `deliver`, which returns an
 * outcome and leaves the storing to its caller. Planning does not look for jobs that exist
 * already, so whoever changes a date must cancel before planning again.
 */
import type { ClientReminder } from '#contract/attorneys/case-records.ts';
import { type NotificationKind, notificationRule } from '#contract/attorneys/firm.ts';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay, instantOf } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { DAY_MS, HOUR_MS } from '#contract/durations.ts';
import { restoreAtRest } from '#server/backup/restore-rules.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { clients, defineFirmRecords, firmSettings, matters, type WithId } from '../firm-records.ts';
import { matterStatuses } from '../firm-terms-area.ts';
import { messageClient, spokenTime } from '../message-client.ts';

/** A date that a client is reminded of. */
export interface RemindedDate {
  /**
   * Picks the firm's rule, with its channels and offsets.
   */
  kind: NotificationKind;
  /**
   * Reminders are cancelled by this id, and it also marks which ones belong to the same date when
   * several fall due together.
   */
  entityId: string;
  matterId?: string | undefined;
  /** In place of the case's client. */
  clientId?: string | undefined;
  /** None while there is nothing to wait for. */
  at: string | undefined;
  /** How the message names it: "Mention at Ilala District Court". */
  what: string;
}

/**
 * `kind` and `matterId` come from `RemindedDate` in place of the contract's versions, so a stored
 * job can itself be passed wherever a date is expected, as in `isOver` and `deliver`.
 */
type Job = WithId<Omit<ClientReminder, 'kind' | 'matterId'> & RemindedDate>;

export const reminders = defineFirmRecords<Job, 'id'>('reminder', 'id', 'matterId', 'entityId');

const DUPLICATE = { status: 'skipped', reason: 'duplicate' } as const;

// What was due before the restore has gone out, or comes too late.
restoreAtRest(reminders, ({ status, sendAt }) => status === 'pending' && sendAt <= now().toISOString() && DUPLICATE);

/**
 * The record is partial on purpose: a key that is not in it yields undefined, and `sendTime` then
 * falls back to the morning of the day itself.
 */
const LEAD_MS: Partial<Record<string, number>> = {
  'T-7d': 7 * DAY_MS,
  'T-3d': 3 * DAY_MS,
  'T-1d': DAY_MS,
  'T-2h': 2 * HOUR_MS,
};

/**
 * For a date at 09:00 UTC on 12 May, `T-3d` gives 09:00 UTC on 9 May and `T-2h` gives 07:00 UTC on
 * 12 May. A key without a lead gives 07:00 on the calendar day of the date.
 */
function sendTime(at: string, offsetKey: string): string {
  const lead = LEAD_MS[offsetKey];
  return lead ? new Date(Date.parse(at) - lead).toISOString() : instantOf(`${calendarDay(at)}T07:00`);
}

/**
 * Compares text with the output of `toISOString`, so moments must be stored in that same UTC form.
 * A missing moment, or one equal to now, is not ahead.
 */
const isAhead = (moment: string | undefined): moment is string => moment !== undefined && moment > now().toISOString();
const ruleOf = (context: TenantContext, { kind }: RemindedDate) => notificationRule(firmSettings.read(context), kind);

/** Nobody is called to a case that is closed. An appointment stands by itself. */
function isOver(context: TenantContext, { kind, matterId }: RemindedDate): boolean {
  // Only a status that is found and marked as closing counts; one that is not on the list leaves
  // the case open.
  const status = kind === 'appointment_reminder' ? undefined : matters.find(context, matterId)?.status;
  return matterStatuses.find(context, status)?.closes === true;
}

/** Plans one reminder for each of the firm's offsets that is still ahead. */
export function planReminders(context: TenantContext, date: RemindedDate): void {
  const { enabled, channels, offsets = [] } = ruleOf(context, date);
  if (!enabled || !date.at || isOver(context, date)) return;
  for (const offsetKey of offsets) {
    const sendAt = sendTime(date.at, offsetKey);
    // Offsets that have passed are dropped: for a hearing 20 hours away, `T-1d` is gone and `T-2h`
    // is planned. The second test serves the morning fallback, since 07:00 would come after a
    // hearing at 06:30.
    if (isAhead(sendAt) && sendAt < date.at)
      reminders.insert(context, { ...date, status: 'pending', sendAt, offsetKey, channels });
  }
}

/**
 * Only pending jobs change. They are marked and not removed, and those already sent or skipped
 * keep their outcome.
 */
export function cancelReminders(context: TenantContext, entityId: string, reason: string): void {
  for (const { id } of reminders.list(context, { entityId, status: 'pending' }))
    reminders.update(context, id, { status: 'cancelled', reason });
}

const CASE_CLOSED = { status: 'cancelled', reason: 'case_closed' } as const;

/** A case that is closed cancels the reminders of its dates, and one that is opened again plans what is still ahead. */
export function followClosing(context: TenantContext, dates: readonly RemindedDate[]): void {
  // The same two steps serve closing and reopening, because `planReminders` plans nothing while
  // the case is closed. The matter's new status must therefore be stored before this runs.
  for (const date of dates) {
    cancelReminders(context, date.entityId, CASE_CLOSED.reason);
    planReminders(context, date);
  }
}

const pastReason = ({ kind }: RemindedDate) =>
  kind === 'hearing_reminder' ? 'proceeding_not_upcoming' : 'deadline_not_upcoming';

function clientOf(context: TenantContext, date: RemindedDate) {
  return clients.find(context, date.clientId ?? matters.find(context, date.matterId)?.clientId);
}

/**
 * The checks run in order and the first that fails gives the reason. Nothing is written here.
 */
function deliver(
  context: TenantContext,
  date: RemindedDate,
  channels: string[],
): Pick<Job, 'status' | 'reason' | 'sentAt' | 'results'> {
  if (!isAhead(date.at)) return { status: 'skipped', reason: pastReason(date) };
  if (channels.length === 0) return { status: 'skipped', reason: 'no_channel' };
  const matter = matters.find(context, date.matterId);
  const about = matter ? ` (${matter.matterNo}, ${matter.title})` : '';
  // Without a client, an empty contact is passed on, and an empty list of results is then reported
  // as `no_contact`.
  const results = messageClient(context, clientOf(context, date) ?? {}, channels, {
    matterId: date.matterId,
    subject: inBoth([`Reminder: ${date.what}`, `Kikumbusho: ${date.what}`]),
    text: inBoth([
      `Reminder from ${companyOf(context).displayName}: ${date.what} on ${spokenTime(date.at)}${about}.`,
      `Kikumbusho kutoka ${companyOf(context).displayName}: ${date.what}, ${spokenTime(date.at)}${about}.`,
    ]),
  });
  if (results.length === 0) return { status: 'skipped', reason: 'no_contact' };
  // One channel that succeeds is enough. If one of two fails, the job still counts as sent, and
  // the results of both are kept.
  return results.some(({ ok }) => ok)
    ? { status: 'sent', sentAt: now().toISOString(), results }
    : { status: 'skipped', reason: 'notify_failed', results };
}

/** Of several that fell due for one date while the server was off, the client gets only the latest. */
export function sendDueReminders(context: TenantContext): void {
  // The latest comes first, which is what lets it win over the earlier ones for the same date.
  const due = reminders.list(
    context,
    { status: 'pending', sendAt: { to: now().toISOString() } },
    { orderBy: 'sendAt', descending: true },
  );
  const told = new Set<string>();
  function outcomeOf(job: Job) {
    if (isOver(context, job)) return CASE_CLOSED;
    // If `T-3d` and `T-1d` are both overdue, `T-1d` goes out and `T-3d` is closed as a duplicate.
    if (told.has(job.entityId)) return DUPLICATE;
    const { enabled, channels } = ruleOf(context, job);
    // The rule is read afresh, so channels changed since planning apply. A rule that was switched
    // off passes no channels and ends as `no_channel`.
    const outcome = deliver(context, job, enabled ? channels : []);
    // Only a success is remembered; if the latest one fails, the one before it is still tried.
    if (outcome.status === 'sent') told.add(job.entityId);
    return outcome;
  }
  // Each outcome replaces the pending status, so the next run does not pick the job up again.
  for (const job of due) reminders.update(context, job.id, outcomeOf(job));
}

/**
 * Checks the date and the contact beforehand to tell the member exactly what is lacking. The
 * rule's `enabled` is not consulted here, only its channels.
 */
export function remindNow(context: TenantContext, date: RemindedDate): ClientReminder {
  if (!isAhead(date.at)) refuse(409, pastReason(date), ['This date has passed.', 'Tarehe hii imeshapita.']);
  const client =
    clientOf(context, date) ??
    refuse(409, 'case_has_no_client', ['Link a client to this case first.', 'Unganisha mteja na shauri hili kwanza.']);
  if (!client.phone && !client.email)
    refuse(409, 'client_has_no_contact', [
      'The client has no phone or email on file.',
      'Mteja hana simu wala barua pepe iliyorekodiwa.',
    ]);
  const { channels } = ruleOf(context, date);
  const outcome = deliver(context, date, channels);
  // Any other outcome, including a rule without channels, is refused here, before the insert, so a
  // failed attempt leaves no record.
  if (outcome.status !== 'sent')
    refuse(409, 'notify_failed', ['The reminder could not be delivered.', 'Kikumbusho hakikuweza kufikishwa.']);
  return reminders.insert(context, {
    ...date,
    ...outcome,
    channels,
    sendAt: now().toISOString(),
    offsetKey: 'now',
    manual: true,
  });
}
