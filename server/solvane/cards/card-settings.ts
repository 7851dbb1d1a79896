import { addDays, calendarDay, daysBetween, instantOf, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import type { CardSettings, CardStatus } from '#contract/solvane/card.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineEventValue } from '../records.ts';

const CARD_DAYS = 3;

/** `origin` is where the pages were last reached, for the links of cards that go out by themselves. */
export const cardSettings = defineEventValue<CardSettings & { origin?: string }>('card-settings', {
  auto: false,
  channels: ['whatsapp', 'sms'],
});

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
