/*
 * Draws a month as a grid of whole weeks, with events as chips in their days. The caller owns the
 * month: the toolbar only calls `onMonth` or `onToday`, and the grid moves once a changed `month`
 * comes back. `MonthGrid` works out the days and passes its props to a `Day` for each, which picks
 * its own events from the full list. Days are compared as text, so they must be written
 * year-month-day with leading zeros.
 */
import { ChevronLeft, ChevronRight } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import {
  addDays,
  addMonths,
  daysBetween,
  endOfMonth,
  startOfMonth,
  startOfWeek,
  today,
} from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate, formatMonth, weekdayName } from '#core/time/dates.ts';
import { Button, IconButton } from '../actions/button.tsx';
import { classNames } from '../class-names.ts';
import { Toolbar } from '../screen/layout.tsx';
import type { Tone } from '../theme/tone.ts';
import './card.css';
import './month-grid.css';

export interface CalendarEvent {
  day: string;
  /** The last day of an event that lasts several. */
  lastDay?: string;
  label: string;
  tone?: Tone;
  /** A tooltip. */
  hint?: string;
  onClick?: () => unknown;
}

interface MonthGridProps {
  /** Any day of the month shown. */
  month: string;
  /** Gets the first day of the month asked for. */
  onMonth: (month: string) => void;
  /** In place of just moving to this month. */
  onToday?: () => void;
  events: readonly CalendarEvent[];
  onDayClick?: (day: string) => unknown;
  selectedDay?: string;
  /** 1 (Monday) unless said; 0 is Sunday. */
  weekStartsOn?: 0 | 1;
  /** How many events a day shows before "+2 more"; 3 unless said. */
  eventsPerDay?: number;
  /** Drawn in a day's cell, under its events. */
  dayContent?: (day: string) => ComponentChildren;
  /** A fixed number of weeks, in place of those that the month needs. */
  weeks?: number;
  actions?: ComponentChildren;
}

/**
 * A button only when there is something to click, so a plain event is no stop for the keyboard.
 * The tooltip falls back to the label, which the chip may cut short.
 */
function EventChip({ label, tone = 'accent', hint = label, onClick }: CalendarEvent) {
  const look = { class: 'month-event truncate', 'data-tone': tone, title: hint };
  return onClick ? (
    <button type="button" {...look} onClick={() => onClick()}>
      {label}
    </button>
  ) : (
    <span {...look}>{label}</span>
  );
}

function Day({
  day,
  month,
  events,
  onDayClick,
  selectedDay,
  dayContent,
  eventsPerDay = 3,
}: MonthGridProps & { day: string }) {
  // Nothing here folds the day again while its cell stays mounted. Cells are keyed by day, so one
  // that the next month's grid also contains stays unfolded.
  const [showsAll, setShowsAll] = useState(false);
  // Both ends count: an event from the 4th to the 6th gets a chip in three cells. Without
  // `lastDay` it covers its `day` alone.
  const own = events.filter((event) => event.day <= day && day <= (event.lastDay ?? event.day));
  // With 5 events and a limit of 3 this is 2: three chips and "+2 more". At 3 events or fewer it
  // is zero or negative, and all are drawn.
  const more = showsAll ? 0 : own.length - eventsPerDay;
  const number = Number(day.slice(8));
  const current = day === today() ? 'date' : undefined;

  return (
    <div
      class={classNames('month-day', startOfMonth(day) !== startOfMonth(month) && 'month-day-outside')}
      data-day={day}
    >
      {onDayClick ? (
        <button
          type="button"
          class="month-number"
          aria-label={formatCalendarDate(day)}
          aria-current={current}
          aria-pressed={day === selectedDay || undefined}
          onClick={() => onDayClick(day)}
        >
          {number}
        </button>
      ) : (
        <span class="month-number" aria-current={current}>
          {number}
        </span>
      )}
      {(more > 0 ? own.slice(0, eventsPerDay) : own).map((event) => (
        <EventChip {...event} />
      ))}
      {more > 0 && (
        <EventChip
          day={day}
          tone="neutral"
          label={lang(`+${more} more`, `+${more} zaidi`)}
          onClick={() => setShowsAll(true)}
        />
      )}
      {dayContent?.(day)}
    </div>
  );
}

export function MonthGrid(props: MonthGridProps) {
  const { onMonth, weekStartsOn = 1 } = props;
  // `props.month` may be any day, so the count starts from the first; `Day` gets the prop as it
  // came and does the same before comparing.
  const month = startOfMonth(props.month);
  const firstDay = startOfWeek(month, weekStartsOn);
  // The last day needs a cell too, hence the 1 added. If it lies 35 days after `firstDay`, it is
  // the 36th cell: 35 / 7 + 1 gives 6 weeks, where 5 would cut it off.
  const weeks = props.weeks ?? Math.floor(daysBetween(firstDay, endOfMonth(month)) / 7) + 1;
  const days = Array.from({ length: weeks * 7 }, (_, index) => addDays(firstDay, index));

  return (
    <div class="card month-grid">
      <Toolbar actions={props.actions}>
        <IconButton
          icon={ChevronLeft}
          size="small"
          label={lang('Previous month', 'Mwezi uliopita')}
          onClick={() => onMonth(addMonths(month, -1))}
        />
        <h2 aria-live="polite">{formatMonth(month)}</h2>
        <IconButton
          icon={ChevronRight}
          size="small"
          label={lang('Next month', 'Mwezi ujao')}
          onClick={() => onMonth(addMonths(month, 1))}
        />
        <Button size="small" onClick={props.onToday ?? (() => onMonth(startOfMonth(today())))}>
          {lang('Today', 'Leo')}
        </Button>
      </Toolbar>
      <div class="month-days">
        {days.slice(0, 7).map((_, index) => (
          <div class="month-weekday">{weekdayName((index + weekStartsOn) % 7, 'short')}</div>
        ))}
        {days.map((day) => (
          <Day key={day} {...props} day={day} />
        ))}
      </div>
    </div>
  );
}
