/*
 * Works out which sign-in stands behind a person in the chat, and who is present. Employees and
 * members are separate records, matched by user id first and by e-mail second. Presence is one row
 * per user with the time of the last report. Readers go through presenceSnapshot, which shows an
 * old row as offline, so nothing has to be written when a page falls silent.
 */
import { normalizeUserId } from '#contract/chat/chat-ids.ts';
import type { ChatEvent, PresenceRow, PresenceStatus } from '#contract/chat/chat-records.ts';
import { now } from '#contract/clock.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { employees } from '#server/hr-payroll/people/employees.ts';
import { members } from '#server/platform/company/members.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { announce } from '#server/platform/live-events.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';

/** An open page reports every minute; one that crashed never says goodbye. */
const PRESENCE_LASTS_MS = 3 * MINUTE_MS;

/**
 * Left out of backups, since a row says nothing of use once its three minutes are over.
 */
const presenceRows = defineCollection<PresenceRow, 'userId'>({
  name: 'chat-presence',
  module: 'teamwork',
  noun: 'presence',
  idField: 'userId',
  inBackups: false,
});

export function announceInChat(context: TenantContext, event: ChatEvent): void {
  announce(context, 'chat', event.type, event);
}

function signInOf(context: TenantContext, { userId, email }: Employee): string | undefined {
  const linked = members.find(context, userId);
  // The linked member wins over the e-mail. The address is put in small letters for the search, so
  // capitals typed in HR do not prevent a match.
  return (linked ?? (email ? members.findBy(context, { email: email.toLowerCase() }) : undefined))?.userId;
}

export function signIns(context: TenantContext): Record<string, string> {
  const pairs = employees.list(context).flatMap((employee) => {
    const userId = signInOf(context, employee);
    // Employees without a sign-in are left out, so a missing key means that the chat cannot reach
    // them.
    return userId ? [[employee.employeeId, userId]] : [];
  });
  return Object.fromEntries(pairs);
}

/** Senders know a colleague by the employee id, while the colleague knows only their user id. */
export function userIdOf(context: TenantContext, chatId: string): string {
  // Tried as a user id first, then as an employee id. An id that is neither is refused as missing,
  // while an employee without a sign-in gets a 409 that says what is lacking.
  const id = normalizeUserId(chatId);
  if (members.find(context, id)) return id;
  const employee = employees.find(context, id) ?? refuseAsMissing('member');
  const { fullName, email } = employee;
  return (
    signInOf(context, employee) ??
    refuse(
      409,
      'no_sign_in',
      email
        ? [
            `${fullName} has no sign-in yet, so the chat cannot reach them.`,
            `${fullName} bado hana akaunti ya kuingia, kwa hiyo gumzo haliwezi kumfikia.`,
          ]
        : [
            `${fullName} has no e-mail address in HR, so the chat cannot tell who signs in as them. Add it there to connect them.`,
            `${fullName} hana barua pepe kwenye Wafanyakazi na Mishahara, kwa hiyo gumzo halijui akaunti yake ni ipi. Iongeze huko ili kumuunganisha.`,
          ],
    )
  );
}

export function presenceSnapshot(context: TenantContext): PresenceRow[] {
  const oldest = now().getTime() - PRESENCE_LASTS_MS;
  // A report exactly three minutes old still counts; one millisecond more makes it offline. Only
  // the answer changes, and the stored row keeps its status.
  return presenceRows.list(context).map(({ userId, status, ts }) => ({
    userId,
    status: ts < oldest ? 'offline' : status,
    ts,
  }));
}

export function reportPresence(context: MemberContext, status: PresenceStatus): void {
  const row = { userId: context.userId, status, ts: now().getTime() };
  // Read before the write, and through the snapshot: someone back after five minutes with the same
  // status as before counts as offline until now, so their return is announced.
  const before = presenceSnapshot(context).find(({ userId }) => userId === row.userId);
  if (before) presenceRows.update(context, row.userId, row);
  else presenceRows.insert(context, row);
  // The report of each minute renews ts without an event while the status stays the same. A first
  // report has nothing before it and is announced.
  if (before?.status !== status) announceInChat(context, { type: 'presence', ...row });
}
