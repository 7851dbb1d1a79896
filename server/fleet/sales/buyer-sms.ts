/*
 * Texts a sale's buyer or guarantor. `tellBuyer` fills a template from the contract's current
 * position and sends it at most once per occasion. Other sale code calls it as events happen,
 * while `sendDueMessages` goes through the live contracts and picks those due soon, overdue or in
 * default. A message kind stays silent until its own setting turns it on. The key from
 * `occasionOf` ties the two together: the sending is recorded under it and the overdue check looks
 * it up, so both must build it in the same way.
 */
import { addDays, daysBetween, today, formatDayFirst } from '#contract/calendar-day.ts';
import { BUYER_MESSAGES, type BuyerMessage, fillPlaceholders } from '#contract/fleet/sales/buyer-messages.ts';
import { isLive } from '#contract/fleet/sales/sales-rules.ts';
import { shillings } from '#server/accounting/instalments/reminders.ts';
import { sendSms } from '#server/messaging/text-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { isDone, onceFor } from '#server/platform/scheduler.ts';
import { reminders, settingValue } from '../fleet-store.ts';
import { agreements, type CurrentAgreement, withPositions } from './sale-position.ts';

interface Occasion {
  /** Tells it from the contract's other messages of the same kind, so that each goes out once. */
  name?: string;
  amount?: number;
  date?: string | undefined;
}

const occasionOf = (message: BuyerMessage, { agreementId }: CurrentAgreement, name = '') =>
  `${BUYER_MESSAGES[message].event}:${agreementId}:${name}`;

const isOn = (context: TenantContext, message: BuyerMessage) =>
  settingValue(context, 'sales', `${message}Enabled`, false);

/** A message that cannot be sent, as without credits, never holds up the sale or the receipt that it tells of. */
export function tellBuyer(
  context: TenantContext,
  message: BuyerMessage,
  agreement: CurrentAgreement,
  occasion: Occasion = {},
): void {
  const phone = message === 'smsGuarantor' ? agreement.guarantorPhone : agreement.customerPhone;
  // Leaving before `onceFor` keeps the occasion unused, so the message can still go out for it
  // once a phone is entered or the setting is turned on.
  if (!phone || !isOn(context, message)) return;
  const { event, title, text } = BUYER_MESSAGES[message];
  const body = fillPlaceholders(settingValue(context, 'sales', `${message}Text`, '') || text, {
    company: settingValue(context, 'sales', 'notifyCompanyName', ''),
    name: agreement.customerName ?? '',
    contract: agreement.agreementNumber,
    vehicle: agreement.vehicleLabel ?? '',
    amount: shillings(occasion.amount ?? 0),
    balance: shillings(agreement.position.balance),
    days: String(agreement.position.daysPastDue),
    date: formatDayFirst(occasion.date ?? today()),
  }).trim();
  onceFor(context, occasionOf(message, agreement, occasion.name), () => {
    sendSms(context, { to: phone, body, messageGroup: agreement.agreementNumber });
    reminders.insert(context, {
      channel: 'sms',
      eventName: event,
      title: title[0],
      body,
      status: 'sent',
      metadata: { phone },
      branchId: agreement.branchId,
    });
  });
}

/** An overdue buyer is reminded a week after the last time, whatever he has paid meanwhile. */
export function sendDueMessages(context: TenantContext): void {
  // With all three switched off, the contracts and their receipts need not be read.
  if (!(['smsDueSoon', 'smsOverdue', 'smsGuarantor'] as const).some((message) => isOn(context, message))) return;
  const daysBefore = settingValue(context, 'sales', 'reminderDaysBefore', 2);
  // Today and the six days before it: a text sent on the 1st still blocks one on the 7th, and the
  // 8th is free again.
  const thisWeek = Array.from({ length: 7 }, (_, ago) => addDays(today(), -ago));
  for (const agreement of withPositions(context, agreements.list(context)).filter(isLive)) {
    const { daysPastDue, arrearsAmount, penaltyOutstanding, nextDueDate, nextDueAmount } = agreement.position;
    const amount = arrearsAmount + penaltyOutstanding;
    if (daysPastDue > 0) {
      // Overdue texts are keyed by the day they went out, not by a due date, so a part payment
      // that moves the arrears to another line does not restart the week.
      if (!thisWeek.some((day) => isDone(context, occasionOf('smsOverdue', agreement, day))))
        tellBuyer(context, 'smsOverdue', agreement, { name: today(), amount });
    } else if (nextDueDate && daysBetween(today(), nextDueDate) <= daysBefore) {
      // Keyed by the due date, so runs on several days give one text. With 2 days before, a line
      // due on the 10th is announced from the 8th, and rescheduling it to another day allows a new
      // text.
      tellBuyer(context, 'smsDueSoon', agreement, { name: nextDueDate, date: nextDueDate, amount: nextDueAmount });
    }
    // It has no name in its key, so the guarantor hears of a contract once, however long the
    // default lasts.
    if (agreement.status === 'defaulted') tellBuyer(context, 'smsGuarantor', agreement, { amount });
  }
}
