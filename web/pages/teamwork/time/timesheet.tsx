/*
 * Draws one week of entries, Sunday to Saturday, as a table with a row for each task title and a
 * column for each day, plus a total. `weekOffset` says which week, and the two arrows move it
 * through `tsNav`. Each cell adds up its row's entries for the column's days, so the table needs
 * no sums prepared beforehand.
 */
import { signal } from '@preact/signals';
import { ChevronLeft, ChevronRight } from 'lucide-preact';
import { addDays, today, weekday } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate, weekdayName } from '#core/time/dates.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { TASK_WORDS } from '../tasks/task-terms.ts';
import { hoursOn, sundayOf, type TimeEntry, weekOf } from './time-rules.ts';

/**
 * The shape of a map's own entry, so the grouped map can be spread straight into rows.
 */
type SheetRow = [title: string, entries: TimeEntry[]];

/**
 * In weeks from the current one: 0 is this week, -1 the last. It sits outside the component, so
 * the chosen week survives leaving the screen and coming back.
 */
const weekOffset = signal(0);

export const tsNav = (step: number) => void (weekOffset.value += step);

function hoursColumn(header: string, days: string[]) {
  // Only an exact zero becomes a dash; 0.04 hours read 0.0.
  const format = (hours: number) => (hours ? hours.toFixed(1) : '—');
  return numberColumn<SheetRow>(header, ([, entries]) => hoursOn(entries, days), { format, total: true });
}

export function Timesheet({ entries }: { entries: readonly TimeEntry[] }) {
  // Counted from today at each drawing: on Wednesday the 14th with an offset of -1, Sunday the
  // 11th less 7 days gives the 4th.
  const sunday = addDays(sundayOf(today()), weekOffset.value * 7);
  const week = weekOf(sunday);
  const span = `${formatCalendarDate(sunday).replace(/ \d{4}$/u, '')} - ${formatCalendarDate(week[6])}`;
  // Rows go by the title stored in the entry, so tasks of the same title share a row, and hours
  // logged before a renaming stay under the old title.
  const rows = Map.groupBy(
    entries.filter(({ date }) => week.includes(date)),
    (entry) => entry.taskTitle,
  );
  return (
    <Card
      id="tsWrap"
      flush
      title={lang('Timesheet', 'Saa za kazi')}
      description={lang(`Week of ${span}`, `Wiki ya ${span}`)}
      actions={
        <>
          <IconButton icon={ChevronLeft} label={lang('Previous week', 'Wiki iliyopita')} onClick={() => tsNav(-1)} />
          <IconButton icon={ChevronRight} label={lang('Next week', 'Wiki ijayo')} onClick={() => tsNav(1)} />
        </>
      }
    >
      <Table<SheetRow>
        label={lang('Timesheet', 'Saa za kazi')}
        rows={[...rows]}
        empty={lang('No time entries for this week', 'Hakuna muda uliorekodiwa wiki hii')}
        columns={[
          textColumn(TASK_WORDS.task(), ([title]) => title, { nowrap: true }),
          ...week.map((day) => hoursColumn(`${weekdayName(weekday(day), 'short')} ${Number(day.slice(8))}`, [day])),
          hoursColumn(WORDS.total(), week),
        ]}
      />
    </Card>
  );
}
