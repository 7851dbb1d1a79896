import { CalendarDays } from 'lucide-preact';
import { eventTotals } from '#contract/solvane/event-totals.ts';
import { formatMoney } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import { selectedEventId, workspace } from '../event-data.ts';
import { EVENT_WORDS } from '../words.ts';
import { countdownOf, longDate } from './dashboard-rules.ts';

export function figures(): HomeFigures {
  const label = EVENT_WORDS.collected();
  const loaded = selectedEventId.value ? workspace.data : undefined;
  if (!loaded) return { headline: { label, value: undefined } };
  const { event, guests, pot } = loaded;
  const countdown = countdownOf(event);
  return {
    headline: { label, value: formatMoney(eventTotals(guests, pot).collected) },
    pill: countdown && { label: '', value: countdown.text, tone: countdown.tone, icon: CalendarDays },
    ticker: [
      { label: WORDS.date(), value: longDate(event) },
      { label: EVENT_WORDS.venue(), value: event.venue },
    ].filter(({ value }) => value),
  };
}
