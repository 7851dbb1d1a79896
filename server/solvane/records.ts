import type { Noun, TableWords } from '#contract/record-names.ts';
import type { ActivityEntry, Call, Claim, Expense, FamilyEvent, PaymentOption } from '#contract/solvane/event.ts';
import type { Guest } from '#contract/solvane/guest.ts';
import type { Committee, CommitteeMember, EventAdmin } from '#contract/solvane/organisers.ts';
import type { Payment } from '#contract/solvane/payment.ts';
import type { NewSmsJob, SmsJob } from '#contract/solvane/sms-job.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, refuseAsMissing, type Stored } from '#server/platform/store/collection.ts';
import { selectRecords } from '#server/platform/store/record-table.ts';

export const events = defineCollection<FamilyEvent, 'id'>({
  name: 'solvane-events',
  module: 'solvane',
  noun: 'event',
  idField: 'id',
  indexes: ['publicToken'],
});

export interface OfEvent {
  id: string;
  eventId: string;
}

const purges: ((context: TenantContext, eventId: string) => void)[] = [];

/** Records that belong to one event, and go with it when it is deleted for good. */
export function defineEventRecords<Row extends object>(
  name: TableWords,
  noun: Noun,
  inBackups = true,
  indexes: (keyof Row & string)[] = [],
) {
  const records = defineCollection<Row & OfEvent, 'id'>({
    name: `solvane-${name}`,
    module: 'solvane',
    noun,
    idField: 'id',
    indexes: ['eventId', ...indexes],
    inBackups,
  });
  const of = (context: TenantContext, event: { id: string }) =>
    selectRecords<Stored<Row & OfEvent>>(context.db, {
      collection: records.name,
      tenantId: context.tenantId,
      trashed: false,
      where: { eventId: event.id },
    });
  purges.push((context, eventId) => {
    for (const { id } of of(context, { id: eventId })) records.remove(context, id);
  });
  return {
    ...records,
    of,
    /** Like `get`, but another event's record is as good as missing. */
    within(context: TenantContext, event: FamilyEvent, id: string) {
      const record = records.find(context, id);
      return record?.eventId === event.id ? record : refuseAsMissing(noun);
    },
  };
}

/** One object for each event, such as the settings of its cards. */
export function defineEventValue<Value extends object>(name: TableWords, defaults: Value, inBackups = true) {
  const values = defineEventRecords<{ value: Value }>(name, 'setting', inBackups);
  const read = (context: TenantContext, event: { id: string }): Value => ({
    ...defaults,
    ...values.find(context, event.id)?.value,
  });
  function merge(context: TenantContext, event: { id: string }, changes: Partial<Value>): Value {
    const value = { ...read(context, event), ...changes };
    if (values.find(context, event.id)) values.update(context, event.id, { value });
    else values.insert(context, { id: event.id, eventId: event.id, value });
    return value;
  }
  return { read, merge };
}

export interface StoredGuest extends Omit<Guest, 'amountPaidTzs' | 'paymentStatus'> {
  /** The payment that was declared to finish the pledge. It does while it is this guest's, and no smaller than it was. */
  closedByPaymentId?: string;
  closedByTzs?: number;
  /** What that pledge was. One that was raised since is open again. */
  closedPledgeTzs?: number;
}

export const guests = defineEventRecords<StoredGuest>('guests', 'guest');
export const payments = defineEventRecords<Payment>('payments', 'payment');
export const calls = defineEventRecords<Call>('calls', 'call');
export const expenses = defineEventRecords<Expense>('expenses', 'expense');
export const paymentOptions = defineEventRecords<PaymentOption>('payment-options', 'payment option');
export const committees = defineEventRecords<Committee>('committees', 'committee');
export const committeeMembers = defineEventRecords<CommitteeMember>('committee-members', 'committee member');
export const admins = defineEventRecords<EventAdmin>('admins', 'admin', false);
export const claims = defineEventRecords<Claim>('claims', 'claim');
export const smsJobs = defineEventRecords<SmsJob & NewSmsJob>('sms-jobs', 'job', false);
export const activity = defineEventRecords<ActivityEntry>('activity', 'activity');

export function purgeEvent(context: TenantContext, eventId: string): void {
  for (const purge of purges) purge(context, eventId);
  events.remove(context, eventId);
}

/** The company's administrators open every event; anyone else only those that they made or were added to. */
export function mayOpen(context: Caller, event: FamilyEvent): boolean {
  const { member } = context;
  const { userId } = member;
  return (
    isAdmin(member) || event.createdByUserId === userId || admins.count(context, { eventId: event.id, userId }) > 0
  );
}

export const runsEvents = (context: Caller): boolean => events.list(context).some((event) => mayOpen(context, event));

/** The company's senders are for its administrators, for whoever runs an event, and for an events-only member. */
export function requireAccountOwner(context: MemberContext): void {
  const { member } = context;
  const isEventsOnly = member.moduleAccess?.join() === 'solvane';
  if (isAdmin(member) || isEventsOnly || runsEvents(context)) return;
  refuse(403, 'owner_only', [
    'Only the owner of the account can change this.',
    'Mmiliki wa akaunti pekee ndiye anayeweza kubadilisha hili.',
  ]);
}

export function openEvent(context: MemberContext & { params: { eventId: string } }): FamilyEvent {
  const event = events.get(context, context.params.eventId);
  return mayOpen(context, event) ? event : refuseAsMissing('event');
}
