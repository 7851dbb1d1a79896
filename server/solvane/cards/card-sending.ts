/*
 * Words the card messages and sends them by WhatsApp and SMS, at once for a single card or in
 * scheduled rounds. `sendDueCards` first works off the list of the SMS to everybody, then sends
 * cards and reminders in the days before an event. `sendCard` records the result on the stored
 * card, and later rounds rely on that record to tell who still needs a card, while `deliver` sends
 * without recording.
 */
import { inBoth } from '#contract/both-languages.ts';
import { today, formatDayFirst } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { sumBy } from '#contract/money.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import type { Card, CardChannel, ChannelOutcomes, SendOutcome, SmsAllProgress } from '#contract/solvane/card.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { sendWhatsApp } from '#server/messaging/text-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { attempt, onceFor } from '#server/platform/scheduler.ts';
import { eastAfricaHour } from '../messages.ts';
import { defineEventValue, events } from '../records.ts';
import { requireCreditsFor, sendText } from '../sms/sms-link.ts';
import { cardBook, issuedCards } from './card-book.ts';
import { arrivalOf, cardSettings, seasonOf } from './card-settings.ts';

/**
 * A batch takes up to 60 cards, so 150 waiting cards need three batches and at least ten minutes.
 * Sending starts at 8 and no round begins from 20 on, by East African time.
 */
const PACE = { messages: 60, everyMs: 5 * MINUTE_MS, fromHour: 8, untilHour: 20 };
const REMINDER_HOUR = 16;

/**
 * `waiting` holds the ids of cards still to go, and `nextAt` is the time in milliseconds before
 * which no batch may start.
 */
export const smsToAll = defineEventValue(
  'card-sms-all',
  { waiting: Array<string>(), onlyUnsent: false, total: 0, sent: 0, failed: 0, nextAt: 0 },
  false,
);

/**
 * There is no flag for a run: it lasts as long as the list has entries. The counts of a finished
 * run can still be read.
 */
export function smsAllProgress(context: TenantContext, event: FamilyEvent): SmsAllProgress {
  const { waiting, total, sent, failed } = smsToAll.read(context, event);
  return { running: waiting.length > 0, total, sent, failed, left: waiting.length };
}

/**
 * Without a name, the message greets the card's own holder. Empty parts are dropped before
 * joining, so a missing venue leaves no stray full stop.
 */
export function cardMessage(context: TenantContext, event: FamilyEvent, card: Card, name = card.displayName): string {
  const arrival = arrivalOf(context, event);
  const when = arrival ? `KUWASILI: ${arrival}` : formatDayFirst(event.eventDate);
  const kind = card.kind ? `FAMILIA, watu ${card.persons}` : card.type?.toUpperCase();
  const number = `Kadi ${card.shortNo ? `No ${card.shortNo}, ` : ''}${card.cardNumberDisplay} (${kind})`;
  return [`Ndugu ${name}, karibu ${event.title}`, when, event.venue, number, card.link].filter(Boolean).join('. ');
}

/**
 * Turns a refusal into a result, so that one failed message does not keep the other channel or the
 * companion from being tried.
 */
export function whatsAppOutcome(context: TenantContext, to: string, body: string, fileName: string) {
  const refusal = attempt(context, () => sendWhatsApp(context, { to, body }, [fileName]));
  return { ok: !refusal, error: refusal?.message };
}

/**
 * A simulated message reached nobody, so it counts as failed, with a reason to show.
 */
function smsOutcome(context: TenantContext, to: string, body: string) {
  const { status, error } = sendText(context, to, body);
  return {
    ok: status === 'sent',
    error:
      status === 'simulated'
        ? inBoth(['No SMS provider is connected.', 'Hakuna mtoa huduma wa SMS aliyeunganishwa.'])
        : error,
  };
}

/** The holder, and the second person of a double card who has a phone too. */
function recipientsOf({ type, phone = '', companionPhone, companionName }: Card) {
  // When both share one phone, a single message is enough.
  const hasCompanion = type === 'double' && companionPhone && companionPhone !== phone;
  return [
    { phone, name: undefined },
    ...(hasCompanion ? [{ phone: companionPhone, name: companionName || undefined }] : []),
  ];
}

/**
 * Measures each recipient's own text, because the name changes its length. Phones that cannot be
 * reached cost nothing.
 */
export function smsPartsOf(context: TenantContext, event: FamilyEvent, card: Card): number {
  const reached = recipientsOf(card).filter(({ phone }) => isReachablePhone(phone));
  return sumBy(reached, ({ name }) => smsMeter(cardMessage(context, event, card, name)).parts);
}

function deliver(
  context: TenantContext,
  event: FamilyEvent,
  card: Card,
  channels: readonly CardChannel[],
  opening = '',
): SendOutcome {
  function sendTo({ phone, name }: ReturnType<typeof recipientsOf>[number]): ChannelOutcomes {
    const body = opening + cardMessage(context, event, card, name);
    // A channel that was not asked for leaves no key in the outcome, which differs from one that
    // failed.
    return {
      ...(channels.includes('whatsapp') && {
        whatsapp: whatsAppOutcome(context, phone, body, `kadi-${card.cardNumber}.pdf`),
      }),
      ...(channels.includes('sms') && { sms: smsOutcome(context, phone, body) }),
    };
  }
  const [holder = { phone: '', name: undefined }, companion] = recipientsOf(card);
  return { ...sendTo(holder), ...(companion && { companion: sendTo(companion) }) };
}

/** A failed try does not hide that the card went out before. */
export function sendCard(
  context: TenantContext,
  event: FamilyEvent,
  card: Card,
  channels: readonly CardChannel[],
): SendOutcome {
  const outcome = deliver(context, event, card, channels);
  // Only the holder's outcome decides whether the card counts as sent; the companion's is returned
  // but not recorded.
  const reached = (['whatsapp', 'sms'] as const).filter((channel) => outcome[channel]?.ok);
  // `sentTo` keeps the phone used, so that the card book can treat the card as unsent once that
  // phone is corrected.
  if (reached.length > 0)
    issuedCards.update(context, card.guestId, {
      sentAt: now().toISOString(),
      sentChannel: reached.join('+'),
      sentTo: card.phone ?? '',
    });
  else if (!card.sentAt)
    issuedCards.update(context, card.guestId, { sentAt: undefined, sentChannel: 'failed', sentTo: undefined });
  return outcome;
}

function sendNextBatch(context: TenantContext, event: FamilyEvent): void {
  const { waiting, onlyUnsent, total, sent, failed, nextAt } = smsToAll.read(context, event);
  if (waiting.length === 0 || now().getTime() < nextAt) return;
  // Once the event's day is past, the rest of the list is dropped. Both days are compared as text
  // in year-month-day order.
  if (event.eventDate && event.eventDate.slice(0, 10) < today()) {
    smsToAll.merge(context, event, { waiting: [] });
    return;
  }
  const book = cardBook(context, event, cardSettings.read(context, event).origin);
  const next = waiting.slice(0, PACE.messages);
  // By hand or in the card days, a card may have gone out since.
  const batch = next.filter((guestId) => !(onlyUnsent && book.read(issuedCards.find(context, guestId))?.sentAt));
  // Each card is read just before sending. One that is gone or admits nobody is not sent and
  // counts as failed.
  const reached = batch.filter((guestId) => {
    const card = book.read(issuedCards.find(context, guestId));
    return card?.persons && sendCard(context, event, card, ['sms']).sms?.ok;
  }).length;
  // Cards skipped as already sent leave the total. With 100 waiting, 60 taken, 5 skipped and 50
  // reached, the total is 95: 50 sent, 5 failed and 40 waiting.
  smsToAll.merge(context, event, {
    waiting: waiting.slice(next.length),
    total: total - next.length + batch.length,
    sent: sent + reached,
    failed: failed + batch.length - reached,
    nextAt: now().getTime() + PACE.everyMs,
  });
}

function runCardDays(context: TenantContext, event: FamilyEvent): void {
  const season = seasonOf(context, event);
  if (!season?.active) return;
  const { origin, channels = [] } = cardSettings.read(context, event);
  // Reminders go out from 16 on, on the day before the event and on the day itself.
  const isReminderTime = season.daysLeft <= 1 && eastAfricaHour() >= REMINDER_HOUR;
  for (const card of cardBook(context, event, origin).holders()) {
    if (!isReachablePhone(card.phone)) continue;
    // By SMS alone, a card waits until there are credits for it.
    const requireWay = () => channels.join() === 'sms' && requireCreditsFor(context, smsPartsOf(context, event, card));
    // The day is part of the key, so a card can have one reminder on each of the two days.
    const reminder = `card-reminder:${card.guestId}:${today()}`;
    if (!card.sentAt) {
      // Tried once a day for each phone. A corrected phone makes a new key, so it need not wait
      // until tomorrow.
      onceFor(context, `card:${card.guestId}:${card.phone}:${today()}`, () => {
        requireWay();
        sendCard(context, event, card, channels);
      });
      // A card that has only just gone out is its own reminder.
      if (isReminderTime) onceFor(context, reminder, () => {});
    } else if (isReminderTime) {
      onceFor(context, reminder, () => {
        requireWay();
        // Uses `deliver`, so a reminder that fails or succeeds leaves the record of the first
        // sending as it was.
        deliver(context, event, card, channels, season.daysLeft === 0 ? 'NI LEO! ' : 'NI KESHO! ');
      });
    }
  }
}

export function sendDueCards(context: TenantContext): void {
  const hour = eastAfricaHour();
  if (hour < PACE.fromHour || hour >= PACE.untilHour) return;
  for (const event of events.list(context)) {
    // Comes first, so that cards sent in this batch already show as sent when the card days are
    // worked through.
    sendNextBatch(context, event);
    runCardDays(context, event);
  }
}
