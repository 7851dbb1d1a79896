/*
 * Draws tasks as bars on a shared time axis, with a scale of days, weeks or months. The chosen
 * scale lives in a module signal, so the separate select and the chart stay in step without
 * passing props. On each render the chart cuts the list to the rows shown, derives the axis from
 * those rows, and places the bars, baselines and today's mark with the same pixel offsets. Showing
 * more rows may therefore lengthen the axis or move its start.
 */
import { signal, useSignal } from '@preact/signals';
import { ChartGantt } from 'lucide-preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { addDays, addMonths, daysBetween, startOfMonth, startOfWeek, today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate, formatMonth } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import './gantt-chart.css';

/** Both days are included. */
interface Days {
  start: string;
  end: string;
}

/**
 * A row of the chart. The baseline is a second span drawn on the same track, and depth is handed
 * to the stylesheet as the label's level.
 */
export interface GanttBar extends Days {
  id: string;
  label: string;
  detail?: string | undefined;
  depth?: number;
  tone?: Tone | undefined;
  percent?: number | undefined;
  isMilestone?: boolean | undefined;
  baseline?: Days | undefined;
}

const BARS_AT_FIRST = 60;
const LEAST_WIDTH = 900;
/** A mistyped year must not draw a million ticks. */
const MOST_TICKS = 400;

/**
 * Removes a trailing four-digit year, since the ticks have little room.
 */
const dayAndMonth = (day: string) => formatCalendarDate(day).replace(/ \d{4}$/u, '');

/**
 * Each scale gives the pixels for one day, how to step back to the start of a tick, how to reach
 * the next tick and how to name it. Since first sets the origin and next continues from there,
 * both must agree on where a tick begins.
 */
const SCALES = {
  day: { dayWidth: 52, first: (day: string) => day, next: (day: string) => addDays(day, 1), label: dayAndMonth },
  week: {
    dayWidth: 12,
    first: (day: string) => startOfWeek(day),
    next: (day: string) => addDays(day, 7),
    label: dayAndMonth,
  },
  month: {
    dayWidth: 4,
    first: startOfMonth,
    next: (day: string) => addMonths(day, 1),
    label: (day: string) => formatMonth(day, 'short'),
  },
};

const scale = signal<keyof typeof SCALES>('week');

export function ScaleSelect() {
  return (
    <FilterSelect<keyof typeof SCALES>
      id="ganttScale"
      label={lang('Scale', 'Kipimo')}
      options={[
        { value: 'day', label: lang('Days', 'Siku') },
        { value: 'week', label: lang('Weeks', 'Wiki') },
        { value: 'month', label: lang('Months', 'Miezi') },
      ]}
      value={scale.value}
      onChange={(value) => (scale.value = value)}
    />
  );
}

function axisOf(bars: readonly GanttBar[]) {
  const { dayWidth, first, next, label } = SCALES[scale.value];
  // Days are sorted as text, which gives the order of time only while they are written year first
  // with padded months and days. Baselines count too, so an earlier plan still fits on the axis.
  const days = bars
    .flatMap(({ start, end, baseline }) => [start, end, ...(baseline ? [baseline.start, baseline.end] : [])])
    .sort();
  const origin = first(days[0] ?? today());
  const offset = (day: string) => daysBetween(origin, day) * dayWidth;
  // The end day is included, hence the extra dayWidth: on the week scale a bar of one day is 12
  // pixels wide and one from Monday to Wednesday is 36.
  const place = ({ start, end }: Days) => ({ left: offset(start), width: offset(end) - offset(start) + dayWidth });
  const ticks: { label: string; width: number }[] = [];
  let day = origin;
  // Ticks run on until they pass the last day and fill the least width. Weeks are 84 pixels wide,
  // so a short plan gets 11 ticks, or 924 pixels. At 400 ticks the axis ends, even if a bar goes
  // further.
  while ((day <= (days.at(-1) ?? origin) || offset(day) < LEAST_WIDTH) && ticks.length < MOST_TICKS) {
    // The width is measured and not fixed, because months differ: 31 days take 124 pixels and 30
    // take 120.
    ticks.push({ label: label(day), width: offset(next(day)) - offset(day) });
    day = next(day);
  }
  // After the loop, day is the first day beyond the last tick, so its offset is the full width.
  // Today's mark sits in the middle of its day.
  return { ticks, place, width: offset(day), now: offset(today()) + dayWidth / 2 };
}

function spanText({ start, end }: Days): string {
  return start === end ? formatCalendarDate(start) : `${formatCalendarDate(start)} – ${formatCalendarDate(end)}`;
}

interface GanttChartProps {
  bars: readonly GanttBar[];
  empty: string;
  onOpen: (id: string) => unknown;
}

export function GanttChart({ bars, empty, onOpen }: GanttChartProps) {
  const most = useSignal(BARS_AT_FIRST);
  const frame = useRef<HTMLDivElement>(null);
  const shown = bars.slice(0, most.value);
  const { ticks, place, width, now } = axisOf(shown);
  const showsToday = now > 0 && now < width;

  // Puts today a little left of the middle whenever its offset changes, as after a change of
  // scale. With the mark at 1000 in a frame 800 wide, it scrolls to 640. This must stay above the
  // early return, because hooks have to run in the same order on every render.
  useLayoutEffect(() => {
    if (showsToday) frame.current?.scrollTo({ left: now - frame.current.clientWidth * 0.45 });
  }, [now, showsToday]);

  if (bars.length === 0)
    return (
      <Card>
        <EmptyState icon={ChartGantt}>{empty}</EmptyState>
      </Card>
    );
  const more = (
    <Button variant="ghost" onClick={() => (most.value += BARS_AT_FIRST)}>
      {lang('Show more', 'Onyesha zaidi')}
    </Button>
  );
  return (
    <Card flush footer={bars.length > shown.length && more}>
      <div ref={frame} class="gantt">
        <div class="gantt-row gantt-head">
          <span class="gantt-label">{lang('Task', 'Kazi')}</span>
          {ticks.map((tick) => (
            <span class="gantt-tick" style={{ width: `${tick.width}px` }}>
              {tick.label}
            </span>
          ))}
        </div>
        {shown.map((bar) => (
          <div key={bar.id} class="gantt-row" data-tone={bar.tone ?? 'accent'}>
            <button
              type="button"
              class="gantt-label"
              style={{ '--depth': bar.depth ?? 0 }}
              onClick={() => onOpen(bar.id)}
            >
              <span class="truncate">{bar.label}</span>
              <small class="truncate muted">{bar.detail || spanText(bar)}</small>
            </button>
            <div class="gantt-track" style={{ width: `${width}px` }}>
              {showsToday && <i class="gantt-today" style={{ left: `${now}px` }} />}
              {bar.baseline && (
                <i
                  class="gantt-baseline"
                  style={inPixels(place(bar.baseline))}
                  title={`${lang('Baseline', 'Mpango wa awali')}: ${spanText(bar.baseline)}`}
                />
              )}
              <i
                role="img"
                class={bar.isMilestone ? 'gantt-milestone' : 'gantt-bar'}
                style={{ ...inPixels(place(bar)), '--done': `${bar.percent ?? 100}%` }}
                title={spanText(bar)}
                aria-label={spanText(bar)}
              />
            </div>
          </div>
        ))}
      </div>
    </Card>
  );
}

/**
 * The length goes out as a custom property and not as a width, which leaves its use to the
 * stylesheet for bars, milestones and baselines alike.
 */
function inPixels({ left, width }: { left: number; width: number }) {
  return { left: `${left}px`, '--length': `${width}px` };
}
