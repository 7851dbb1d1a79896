/*
 * Shows leave and shared bookings day by day, as a large bookings calendar and as a small month
 * grid. Both read one month signal that lives outside the components, so paging in one also moves
 * the other, and the month is kept when the user changes tabs. WithEntries fetches the bookings of
 * that month, joins them with the leave requests and passes the entries to the calendar given as
 * its child function. Clicking an item in the large calendar leads to its source page, while a day
 * in the grid opens a list of who is away.
 */
import { signal, useSignal } from '@preact/signals';
import { ChevronLeft, ChevronRight } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';
import {
  addDays,
  addMonths,
  endOfDay,
  endOfMonth,
  startOfDay,
  startOfMonth,
  today,
  weekday,
} from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { formatCalendarDate, formatMonth, weekdayName } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { distinctName } from '#features/hr/people.ts';
import { leaveTypes } from '#features/hr/terms.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Popover } from '#ui/overlay/popover.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import type { BookingItem } from '#widgets/bookings-calendar/booking-rules.ts';
import { BookingsCalendar } from '#widgets/bookings-calendar/bookings-calendar.tsx';
import { collectHrBookings, type CalendarEntry } from './calendar-entries.ts';
import { leaveRequests } from './leave-data.ts';
import './leave.css';

/**
 * Partial because the entries can have types that are not listed here, so a lookup may find
 * nothing and needs the fallback in toneOf.
 */
const TYPE_TONES: Partial<Record<string, Tone>> = {
  annual: 'success',
  sick: 'danger',
  maternity: 'warning',
  paternity: 'warning',
};

/**
 * A sick entry gives danger; a type missing from the table gives info.
 */
const toneOf = ({ type }: CalendarEntry) => TYPE_TONES[type] ?? 'info';

/** The first day of the month that both calendars show. */
const shownMonth = signal(startOfMonth(today()));

/**
 * Supplies both calendars with the same entries. Leave is required and goes through Loaded,
 * whereas bookings are an extra: if they fail, a notice says so and the leave is still drawn.
 */
function WithEntries({ children }: { children: (entries: CalendarEntry[]) => ComponentChildren }) {
  const month = shownMonth.value;
  // Runs from the start of the first day to the end of the last, so bookings late on the last day
  // are included. The month is always held as its first day, which makes it usable as the lower
  // end.
  const range = { from: startOfDay(month), to: endOfDay(endOfMonth(month)) };
  const bookings = hrData.useList('GET /hr-payroll/bookings', 'bookings?', { query: range });
  return (
    <Stack>
      {bookings.state.value.status === 'failed' && (
        <Notice tone="warning">
          {lang(
            'Shared bookings could not be loaded, so only leave is shown.',
            'Ratiba za pamoja hazikupakiwa, kwa hiyo likizo pekee zinaonyeshwa.',
          )}
        </Notice>
      )}
      <Loaded resource={leaveRequests}>
        {(requests) => {
          // The displayed name is set on copies, so the shared list that the tables read keeps its
          // own names. Until bookings have arrived, an empty list takes their place and leave
          // appears alone.
          const named = requests.map((request) => ({ ...request, employeeName: distinctName(request) }));
          return children(collectHrBookings(named, bookings.data ?? []));
        }}
      </Loaded>
    </Stack>
  );
}

/**
 * Does nothing for an item without an href, or when safeWebUrl returns no address. Otherwise the
 * move goes through askAndGoTo, and nothing here waits for its outcome.
 */
function openSourcePage({ href }: BookingItem): void {
  const address = href && safeWebUrl(pageAddress(href));
  if (address) void askAndGoTo(address);
}

export function BookingsBoard() {
  const labels = {
    selectHint: lang('Click a day to see leave and shared bookings.', 'Bofya siku kuona likizo na ratiba za pamoja.'),
  };
  return (
    <WithEntries>
      {(entries) => (
        <BookingsCalendar
          month={shownMonth.value}
          onMonth={(month) => (shownMonth.value = month)}
          items={entries}
          labels={labels}
          onOpen={openSourcePage}
        />
      )}
    </WithEntries>
  );
}

/**
 * A day without entries is plain text; a day with entries is a button that toggles a popover. The
 * button takes the tone of the first entry only, while the popover lists them all, each in its own
 * tone.
 */
function GridDay({ day, entries }: { day: string; entries: CalendarEntry[] }) {
  const cell = useRef<HTMLButtonElement>(null);
  const isOpen = useSignal(false);
  const [first] = entries;
  // Shared by the span and the button so that both look alike. The day number is cut from the date
  // text, and Number drops the leading zero: 2024-03-07 gives 7.
  const look = {
    class: 'leave-day',
    'aria-current': day === today() && ('date' as const),
    children: Number(day.slice(8)),
  };
  // Has to stay below the hooks. Entries can arrive after the first render, and the hooks must run
  // in the same order with and without them.
  if (!first) return <span {...look} />;

  return (
    <>
      <button
        {...look}
        ref={cell}
        type="button"
        data-tone={toneOf(first)}
        aria-expanded={isOpen.value}
        onClick={() => (isOpen.value = !isOpen.value)}
      />
      {isOpen.value && (
        <Popover anchor={cell} onClose={() => (isOpen.value = false)}>
          <div id="hr-cal-tooltip" class="leave-tooltip" role="status">
            <strong>{formatCalendarDate(day)}</strong>
            {entries.map((entry) => (
              <div key={entry.id} data-tone={toneOf(entry)}>{`${entry.name} (${leaveTypes.label(entry.type)})`}</div>
            ))}
          </div>
        </Popover>
      )}
    </>
  );
}

/** A small month that shows at a glance on which days somebody is away. */
export function LeaveGrid() {
  const month = shownMonth.value;
  // The last day's number is also the length of the month: an end of 2024-02-29 gives 29 days,
  // counted up from the first.
  const days = Array.from({ length: Number(endOfMonth(month).slice(8)) }, (_, index) => addDays(month, index));
  // Writes the shared signal, so the large calendar opens on the same month.
  const move = (months: number) => (shownMonth.value = addMonths(month, months));
  const arrows = (
    <>
      <IconButton
        icon={ChevronLeft}
        size="small"
        label={lang('Previous month', 'Mwezi uliopita')}
        onClick={() => move(-1)}
      />
      <IconButton icon={ChevronRight} size="small" label={lang('Next month', 'Mwezi ujao')} onClick={() => move(1)} />
    </>
  );
  // Blank cells push the first day under its weekday: if weekday gives 3, three blanks come first
  // and day 1 stands in the fourth column. This relies on weekday and weekdayName counting from
  // the same day.
  return (
    <Card id="hr-cal-month" title={formatMonth(month)} actions={arrows}>
      <WithEntries>
        {(entries) => (
          <div id="hr-cal-grid" class="leave-grid">
            {Array.from({ length: 7 }, (_, index) => (
              <small class="muted">{weekdayName(index, 'short')}</small>
            ))}
            {Array.from({ length: weekday(month) }, () => (
              <span />
            ))}
            {days.map((day) => (
              <GridDay key={day} day={day} entries={entries.filter((entry) => entry.day === day)} />
            ))}
          </div>
        )}
      </WithEntries>
    </Card>
  );
}
