/*
 * Writes to buyers by text message about what they owe, and works out which open contracts have a
 * reminder due today. Each occasion is named by a key of its kind and a day, which is compared
 * with the key kept on the contract so that one occasion is not written about twice. The key is
 * stored by the round, not by `sendReminder`, so a reminder sent directly leaves the round's
 * timing as it was.
 */
import { isOpen } from '#contract/accounting/instalment-rules.ts';
import type { InstalmentSettings, Position, ReminderKind } from '#contract/accounting/instalment-sale.ts';
import { daysBetween, today, formatDayFirst } from '#contract/calendar-day.ts';
import { sendSms } from '#server/messaging/text-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { Refusal, refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { contracts, decline, instalmentSettings } from './instalment-records.ts';
import { type CurrentContract, withPosition } from './position.ts';

export const shillings = (amount: number) => `TSh ${Math.round(amount).toLocaleString('en-US')}`;

function whatIsDue({ arrearsAmount, daysPastDue, nextDueAmount, nextDueDate, ...position }: Position): string {
  // Late fees are added to the arrears: 50,000 late with 2,000 in fees is written as TSh 52,000.
  // The cases below run from the most pressing, and the fee is named alone once no due date is
  // left.
  const late = arrearsAmount + position.penaltyOutstanding;
  if (arrearsAmount > 0) return `${shillings(late)} zimechelewa kwa siku ${daysPastDue}`;
  if (position.depositOutstanding) return `malipo ya awali ya ${shillings(position.depositOutstanding)} yanasubiriwa`;
  if (!nextDueDate) return `ada ya kuchelewa ya ${shillings(late)} inasubiriwa`;
  return `rejesho la ${shillings(nextDueAmount)} linatakiwa ${formatDayFirst(nextDueDate)}`;
}

/** Buyers are written to in Swahili. A refusal's code is `reminder_not_sent:` and the reason. */
export function sendReminder(context: TenantContext, contract: CurrentContract): void {
  const { customerName, customerPhone, contractNumber, position } = contract;
  const { paymentInstructions } = instalmentSettings.read(context);
  const text = `Ndugu ${customerName}, mkataba ${contractNumber}: ${whatIsDue(position)}. Salio ${shillings(position.balance)}.`;
  try {
    // These checks stand inside the `try` so that their refusals get the `reminder_not_sent:`
    // prefix too, as in `reminder_not_sent:no_phone`.
    if (!isOpen(contract)) decline('contract_closed', 409);
    if (!customerPhone) decline('no_phone');
    sendSms(context, {
      to: customerPhone,
      body: `${text} ${paymentInstructions}`.trim(),
      messageGroup: contractNumber,
    });
  } catch (failure) {
    if (failure instanceof Refusal) refuse(failure.status, `reminder_not_sent:${failure.error}`, failure.words);
    throw failure;
  }
}

export function remindersOn(settings: InstalmentSettings): ReminderKind[] {
  const switches: [ReminderKind, boolean][] = [
    ['before_due', settings.remindBeforeDue],
    ['on_due', settings.remindOnDueDate],
    ['overdue', settings.remindWhenOverdue],
  ];
  return switches.filter(([, isOn]) => isOn).map(([kind]) => kind);
}

/** Names today's occasion for a reminder, if any. An overdue buyer has a new one a week after the last. */
function occasion(
  { position: { daysPastDue, nextDueDate }, lastReminder, lastOverdueReminder = lastReminder }: CurrentContract,
  settings: InstalmentSettings,
): string | undefined {
  // With overdue reminders switched off, a late buyer goes on to the checks of the next due date.
  if (daysPastDue > 0 && settings.remindWhenOverdue) {
    const [kind, day = ''] = lastOverdueReminder?.split(':') ?? [];
    // A buyer written to on the 1st hears nothing through the 7th and has a new occasion on the
    // 8th.
    return kind === 'overdue' && daysBetween(day, today()) < 7 ? undefined : `overdue:${today()}`;
  }
  if (!nextDueDate) return undefined;
  const daysLeft = daysBetween(today(), nextDueDate);
  if (daysLeft === 0) return settings.remindOnDueDate ? `on_due:${nextDueDate}` : undefined;
  // The key holds the due date and not today, so it stays the same through the days before. With 3
  // days' notice of the 10th, the 7th, 8th and 9th share one key and bring one message.
  return settings.remindBeforeDue && daysLeft <= settings.reminderDaysBefore ? `before_due:${nextDueDate}` : undefined;
}

/** A buyer who cannot be reached does not hold up the rest, and is tried again in the next round. */
export function sendDueReminders(context: TenantContext): void {
  const settings = instalmentSettings.read(context);
  if (remindersOn(settings).length === 0) return;
  const current = contracts.list(context).map((contract) => withPosition(context, contract));
  for (const contract of current.filter(isOpen)) {
    const lastReminder = occasion(contract, settings);
    if (!lastReminder || lastReminder === contract.lastReminder) continue;
    attempt(context, () => {
      // Sending comes before storing: if it is refused, the old key stays and the occasion is
      // still open.
      sendReminder(context, contract);
      // The last overdue key is kept through reminders of other kinds, so that one of those in
      // between does not restart the week.
      const lastOverdueReminder = lastReminder.startsWith('overdue:') ? lastReminder : contract.lastOverdueReminder;
      contracts.update(context, contract.contractId, { lastReminder, lastOverdueReminder });
    });
  }
}
