import { calendarDay, daysBetween, EAST_AFRICA_OFFSET_MS, today, formatDayFirst } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { type Channel, policyNumber } from '#contract/microfinance/lending-policy.ts';
import type { Reminder } from '#contract/microfinance/loans/collection.ts';
import { isLive, type Loan } from '#contract/microfinance/loans/loan.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { attempt, isDone, onceFor } from '#server/platform/scheduler.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { automaticChannel, sendText, shillings } from '../client-messages.ts';
import { presentLoans } from '../loans/loan-position.ts';
import { loans } from '../loans/loan-records.ts';

export const reminders = defineCollection<Reminder, 'reminderId'>({
  name: 'mf-reminders',
  module: 'microfinance',
  noun: 'reminder',
  idField: 'reminderId',
  byBranch: true,
  indexes: ['loanId'],
});

/** Nobody is woken by a reminder. */
const FIRST_HOUR = 8;

/** What is due, else the next instalment. */
export function amountToAsk({ dueNowAmount, nextDueAmount = 0 }: Loan): number {
  return dueNowAmount || nextDueAmount;
}

function wording(loan: Loan): { reminderType: string; text: string } {
  const about = `Ndugu ${loan.clientName}, rejesho la ${shillings(amountToAsk(loan))} la mkopo ${loan.loanNumber}`;
  if (loan.daysInArrears > 0) {
    return { reminderType: 'overdue', text: `${about} limechelewa siku ${loan.daysInArrears}. Tafadhali lipa sasa.` };
  }
  if (loan.dueNowCount > 0) return { reminderType: 'due_today', text: `${about} linatakiwa kulipwa leo.` };
  return { reminderType: 'upcoming', text: `${about} linatakiwa kulipwa tarehe ${formatDayFirst(loan.nextDueDate)}.` };
}

export function sendReminder(context: TenantContext, loan: Loan, channel: Channel, paymentLink?: string): void {
  const { loanId, branchId, clientPhone: phoneNumber = '' } = loan;
  const { reminderType, text } = wording(loan);
  const message = sendText(context, channel, phoneNumber, paymentLink ? `${text} Lipa hapa: ${paymentLink}` : text);
  const sentAt = now().toISOString();
  reminders.insert(context, { loanId, branchId, reminderType, channel, phoneNumber, message, status: 'sent', sentAt });
}

function daysToNext({ dueNowCount, nextDueDate = '' }: Loan): number {
  return dueNowCount > 0 ? 0 : daysBetween(today(), nextDueDate);
}

function wasRemindedToday(context: TenantContext, { loanId }: Loan): boolean {
  return calendarDay(reminders.latest(context, 1, { loanId })[0]?.sentAt) === today();
}

/** Refusals that concern one borrower alone, who then goes without a reminder while the others get theirs. */
const UNREACHABLE = ['opted_out', 'invalid_phone'];

/** Reminds whoever is late or is about to be due, at most once a day. Answers how many were sent. */
export function sendDueReminders(context: TenantContext, among: readonly Loan[], channel: Channel): number {
  const daysBefore = policyNumber(readSettings(context), 'mfReminderBeforeDays');
  const due = among.filter(
    (loan) => isLive(loan) && daysToNext(loan) <= daysBefore && !wasRemindedToday(context, loan),
  );
  const refusals = due.flatMap((loan) => attempt(context, () => sendReminder(context, loan, channel)) ?? []);
  const general = refusals.find(({ error }) => !UNREACHABLE.includes(error));
  if (general) throw general;
  return due.length - refusals.length;
}

/** Unasked, a borrower hears some days before, on the day, the day after, and once more if a follow-up is set. */
function isReminderDay(loan: Loan, settings: TenantSettings): boolean {
  if (loan.daysInArrears === 0) return [0, policyNumber(settings, 'mfReminderBeforeDays')].includes(daysToNext(loan));
  return [1, policyNumber(settings, 'mfReminderOverdueFollowupDays')].includes(loan.daysInArrears);
}

/** Whoever is not reminded for want of SMS credits is once there are some, if that is the same day. */
export function sendAutomaticReminders(context: TenantContext): void {
  const settings = readSettings(context);
  const [before, after] = [automaticChannel(settings, 'due_reminder'), automaticChannel(settings, 'overdue_reminder')];
  const hour = new Date(now().getTime() + EAST_AFRICA_OFFSET_MS).getUTCHours();
  const occasion = `loan-reminders:${today()}`;
  if (hour < FIRST_HOUR || !(before ?? after) || isDone(context, occasion)) return;

  const refusals = presentLoans(context, loans.list(context).filter(isLive)).flatMap((loan) => {
    const channel = loan.daysInArrears > 0 ? after : before;
    if (!channel || !isReminderDay(loan, settings) || wasRemindedToday(context, loan)) return [];
    return attempt(context, () => sendReminder(context, loan, channel)) ?? [];
  });
  if (!refusals.some(({ error }) => error === 'out_of_sms_credits')) onceFor(context, occasion, () => {});
}
