/*
 * Builds the figures that stand for the selected event on the home page, from the workspace
 * already held in `event-data`.
 */
import { CalendarDays } from 'lucide-preact';
import { eventTotals } from '#contract/solvane/event-totals.ts';
import { formatMoney } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import { selectedEventId, workspace } from '../event-data.ts';
import { EVENT_WORDS } from '../words.ts';
import { countdownOf, longDate } from './dashboard-rules.ts';

export function figures(): HomeFigures {
  // Without a selected event, or before its data is there, the labels remain and the values are
  // undefined. An empty guest list still counts as loaded, so its total is formatted.
  const loaded = selectedEventId.value ? workspace.data : undefined;
  const { event, guests, pot } = loaded ?? {};
  const countdown = event && countdownOf(event);
  return {
    headline: { label: EVENT_WORDS.collected(), value: guests && formatMoney(eventTotals(guests, pot).collected) },
    pill: { label: '', value: countdown?.text, tone: countdown?.tone, icon: CalendarDays },
    ticker: [
      { label: WORDS.date(), value: event && longDate(event) },
      { label: EVENT_WORDS.venue(), value: event?.venue },
    ],
  };
}
