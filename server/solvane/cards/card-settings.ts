import { addDays, calendarDay, dayAndTimeOf, daysBetween, instantOf, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { arrivalText } from '#contract/solvane/arrival.ts';
import type { CardSettings, CardStatus } from '#contract/solvane/card.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { restoreBy } from '#server/backup/restore-rules.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineEventValue } from '../records.ts';

const CARD_DAYS = 3;

/** `origin` is where the pages were last reached, for the links of cards that go out by themselves. */
export const cardSettings = defineEventValue<CardSettings & { origin?: string }>('card-settings', {
  auto: false,
  channels: ['whatsapp', 'sms'],
});

// Else cards that went out after the backup would go out again.
restoreBy('solvane-card-settings', {
  afterwards: (context, id) => void cardSettings.merge(context, { id }, { auto: false }),
});

/** When the guests are to arrive, as the cards print it; empty where no time is set. */
export function arrivalOf(context: TenantContext, event: FamilyEvent): string {
  const { arrivalDate, arrivalTime } = cardSettings.read(context, event);
  return arrivalText({ arrivalDate: arrivalDate || event.eventDate?.slice(0, 10), arrivalTime });
}

/** Arrival and the card days keep their distance from an event that is moved to another day. */
export function moveCardDays(context: TenantContext, before: FamilyEvent, after: FamilyEvent): void {
  const [from, to] = [before, after].map(({ eventDate }) => eventDate?.slice(0, 10));
  if (!from || from === to) return;
  const moved = (day: string) => (to ? addDays(day, daysBetween(from, to)) : '');
  const { arrivalDate, startAt } = cardSettings.read(context, after);
  const [startDay = '', startTime] = dayAndTimeOf(startAt).split('T');
  cardSettings.merge(context, after, {
    arrivalDate: arrivalDate && moved(arrivalDate),
    startAt: startAt && to && instantOf(`${moved(startDay)}T${startTime}`),
  });
}

export const cardPhoto = defineEventValue<{ photoBase64?: string; photoStyle?: string }>('card-photo', {});

/** The card days as they stand now, or as they will on a later day. An event without a date has none. */
export function seasonOf(context: TenantContext, event: FamilyEvent, day = today()): CardStatus['season'] {
  const eventDay = event.eventDate?.slice(0, 10);
  if (!eventDay) return undefined;
  const { auto = false, startAt } = cardSettings.read(context, event);
  const opensAt = startAt || instantOf(`${addDays(eventDay, -CARD_DAYS)}T08:00`);
  const hasOpened = day === today() ? opensAt <= now().toISOString() : calendarDay(opensAt) <= day;
  const daysLeft = daysBetween(day, eventDay);
  return { daysLeft, opensAt, active: auto && hasOpened && daysLeft >= 0 };
}
