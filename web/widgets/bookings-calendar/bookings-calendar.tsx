/*
 * Shows a month grid next to the cards of the selected day. The bookings are grouped by day on
 * each render, and that one map feeds both the grid's events and the cards. The month belongs to
 * the parent and changes through `onMonth`, while the selected day and the expanded card are local
 * state. A first click on a card expands it, and a click on the expanded one calls `onOpen`.
 */
import { useState } from 'preact/hooks';
import { startOfMonth, today, weekday } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatMonth, weekdayName } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { MonthGrid } from '#ui/display/month-grid.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { BookingCard, type BookingHandlers } from './booking-card.tsx';
import {
  defaultLabels,
  groupByDay,
  KIND_TONES,
  kindOf,
  type BookingItem,
  type BookingLabels,
} from './booking-rules.ts';
import './bookings-calendar.css';

interface BookingsCalendarProps extends BookingHandlers {
  /** Any day of the month shown. The module keeps it, since it loads that month's bookings. */
  month: string;
  onMonth: (firstDay: string) => void;
  items: readonly BookingItem[];
  labels?: Partial<BookingLabels>;
  /** Adds a create button. Gets the selected day, if any. */
  onCreate?: (day?: string) => unknown;
  /** A click on the card that is already expanded. */
  onOpen?: (item: BookingItem) => unknown;
}

/**
 * Expects `YYYY-MM-DD`: from `2026-03-05` the slice gives `05`, and `Number` drops the leading
 * zero.
 */
function dayTitle(day: string): string {
  return `${weekdayName(weekday(day))}, ${Number(day.slice(8))} ${formatMonth(day)}`;
}

/** A month of hearings, appointments, leave and tasks, with the selected day's cards beside it. */
export function BookingsCalendar({ month, onMonth, items, onCreate, onOpen, ...props }: BookingsCalendarProps) {
  // `id` names the expanded card and is set along with a day. Without a day the side panel shows
  // the hint.
  const [selected, setSelected] = useState<{ day?: string; id?: string }>({});
  // Given labels replace the defaults one by one. `props` still holds the partial set, so each
  // card must get `labels` after `{...props}`.
  const labels = { ...defaultLabels(), ...props.labels };
  const byDay = groupByDay(items);
  // A day without bookings has no entry in the map.
  const cards = byDay.get(selected.day ?? '') ?? [];

  // Leaving out `id` collapses the open card. A day of a neighbouring month also turns the page:
  // choosing `2026-04-02` while March is shown calls `onMonth` with the first of April and keeps
  // the day selected.
  function select(day: string, id?: string) {
    setSelected({ day, id });
    if (startOfMonth(day) !== startOfMonth(month)) onMonth(startOfMonth(day));
  }

  const events = [...byDay].flatMap(([day, own]) =>
    own.map((item) => ({
      day,
      label: item.title || labels[kindOf(item)],
      tone: KIND_TONES[kindOf(item)],
      // Passing the id opens the booking's card at once, not just its day.
      onClick: () => select(day, item.id),
    })),
  );

  return (
    <Grid columns="main-side" align="start">
      <MonthGrid
        month={month}
        events={events}
        weekStartsOn={0}
        eventsPerDay={4}
        selectedDay={selected.day}
        onDayClick={(day) => select(day)}
        onToday={() => select(today())}
        onMonth={(next) => {
          // Paging drops the selection, or the panel would go on describing a day of the month
          // just left.
          setSelected({});
          onMonth(next);
        }}
        actions={
          onCreate && (
            <Button size="small" variant="primary" onClick={() => onCreate(selected.day)}>
              {labels.create}
            </Button>
          )
        }
      />
      <Card title={selected.day ? dayTitle(selected.day) : lang('Bookings', 'Ratiba')}>
        {cards.length === 0 && <p class="muted">{selected.day ? labels.none : labels.selectHint}</p>}
        {cards.map((item) => (
          <BookingCard
            {...props}
            key={item.id}
            item={item}
            labels={labels}
            isOpen={item.id === selected.id}
            onClick={() => (item.id === selected.id ? onOpen?.(item) : setSelected({ ...selected, id: item.id }))}
          />
        ))}
      </Card>
    </Grid>
  );
}
