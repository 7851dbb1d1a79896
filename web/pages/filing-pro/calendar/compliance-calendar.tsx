/*
 * Shows filings and tasks on a month grid by the day they are due, with a menu on the chosen day
 * and a panel beside the grid. Both lists are grouped by day once, in dueByDay, and dueOn picks
 * out a single day for the marks, the menu and the panel. View holds the selection as a day plus a
 * flag for the menu. Clicking a day sets both, closing the menu clears only the flag, and closing
 * the panel clears both.
 */
import { ClipboardList, FileText, Plus, X } from 'lucide-preact';
import { useRef, useState } from 'preact/hooks';
import { endOfMonth, startOfMonth, today, weekday } from '#contract/calendar-day.ts';
import { dueDayOf, type Filing, type FilingTask } from '#contract/filing-pro/filing.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate, formatMonth } from '#core/time/dates.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { type CalendarEvent, MonthGrid } from '#ui/display/month-grid.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Popover } from '#ui/overlay/popover.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { DeadlineList, UpcomingDeadlines } from '../filings/deadline-list.tsx';
import { addFiling, filingName, filings, filingTasks, filingTone } from '../filings/filing-data.ts';
import { addTask } from '../tasks/task-actions.ts';
import { TaskItems } from '../tasks/task-items.tsx';
import { FILING_WORDS } from '../words.ts';
import './compliance-calendar.css';

interface DueDay {
  day: string;
  filings: Filing[];
  tasks: FilingTask[];
}

/**
 * Grouping gives two maps from day to records, so each cell looks its day up instead of filtering
 * both lists. A list without data counts as empty, so filings can be shown while the tasks have
 * none.
 */
const dueByDay = joined(
  [filings],
  () => ({
    filings: Map.groupBy(filings.data ?? [], dueDayOf),
    tasks: Map.groupBy(filingTasks.data ?? [], dueDayOf),
  }),
  [filingTasks],
);

/**
 * Always returns both lists, empty for a day with nothing due, for the empty string that stands
 * for no selection, and before anything has loaded. Callers can therefore count and loop without
 * checks.
 */
function dueOn(day: string): DueDay {
  return { day, filings: dueByDay.data?.filings.get(day) ?? [], tasks: dueByDay.data?.tasks.get(day) ?? [] };
}

const countOf = (due: DueDay) => due.filings.length + due.tasks.length;
/**
 * Adds the blank cells before the 1st to the number of days, which is cut from the end of the last
 * date. Five rows hold 35 cells: a month of 31 days starting on weekday 6 needs 37 and gets six
 * rows, while 30 days starting on weekday 5 need exactly 35 and get five. A short February still
 * gets five. The sum relies on weeks starting at weekday 0, as weekStartsOn says below.
 */
const weeksOf = (month: string) => (weekday(startOfMonth(month)) + Number(endOfMonth(month).slice(8)) > 35 ? 6 : 5);

/**
 * The entry for viewing items only closes the menu: the day stays selected, and View already shows
 * its panel whenever something is due.
 */
function DayMenu({ due, onClose }: { due: DueDay; onClose: () => void }) {
  const date = formatCalendarDate(due.day);
  const [filingCount, taskCount] = [due.filings.length, due.tasks.length];
  // Closes the menu before running the action, so it isn't left open behind whatever addTask or
  // addFiling brings up.
  const closing = (run: () => unknown) => () => {
    onClose();
    run();
  };
  return (
    <ItemList>
      <Item
        leading={<Plus size={16} />}
        title={FILING_WORDS.addTask()}
        detail={lang(`Create a new task for ${date}`, `Ongeza kazi ya ${date}`)}
        onClick={closing(() => addTask({ dueDate: due.day }))}
      />
      <Item
        leading={<ClipboardList size={16} />}
        title={FILING_WORDS.newFiling()}
        detail={lang(`Create filing due on ${date}`, `Ongeza uwasilishaji wa ${date}`)}
        onClick={closing(() => addFiling(due.day))}
      />
      {countOf(due) > 0 && (
        <Item
          leading={<FileText size={16} />}
          title={lang(`View Items (${countOf(due)})`, `Angalia Vilivyopo (${countOf(due)})`)}
          detail={lang(
            `${counted(filingCount, 'filing')}, ${counted(taskCount, 'task')}`,
            `Mawasilisho ${filingCount}, kazi ${taskCount}`,
          )}
          onClick={onClose}
        />
      )}
    </ItemList>
  );
}

interface DayMarksProps {
  due: DueDay;
  isSelected: boolean;
  hasMenu: boolean;
  onCloseMenu: () => void;
}

/**
 * Drawn for each day that the grid asks about, so most of these have neither a selection nor a
 * menu. The menu needs both flags, because hasMenu is shared by the whole calendar and doesn't say
 * which day it belongs to.
 */
function DayMarks({ due, isSelected, hasMenu, onCloseMenu }: DayMarksProps) {
  // Gives the popover the cell's own element to attach to.
  const anchor = useRef<HTMLDivElement>(null);
  // Looks at filings only; an overdue task doesn't mark the day. One overdue filing among several
  // is enough.
  const isOverdue = due.filings.some(({ status }) => status === 'overdue');
  return (
    <div
      ref={anchor}
      class={classNames(
        'filing-day-marks',
        countOf(due) > 0 && 'filing-day-busy',
        isOverdue && 'filing-day-overdue',
        isSelected && 'filing-day-selected',
      )}
    >
      {[...new Set(due.filings.map(filingTone))].map((tone) => (
        <i key={tone} data-tone={tone} />
      ))}
      {isSelected && hasMenu && (
        <Popover class="filing-day-menu" inside=".month-grid" anchor={anchor} onClose={onCloseMenu}>
          <DayMenu due={due} onClose={onCloseMenu} />
        </Popover>
      )}
    </div>
  );
}

/**
 * View shows this only for a day with something due, so at most one of the two empty messages
 * appears.
 */
function DayPanel({ due, onClose }: { due: DueDay; onClose: () => void }) {
  return (
    <Card
      title={formatCalendarDate(due.day)}
      actions={<IconButton icon={X} size="small" label={WORDS.close()} onClick={onClose} />}
    >
      <Stack gap="small">
        <DeadlineList filings={due.filings} empty={lang('No filings are due', 'Hakuna mawasilisho')} />
        <TaskItems tasks={due.tasks} empty={lang('No tasks are due', 'Hakuna kazi')} />
      </Stack>
    </Card>
  );
}

export function View() {
  useFresh(dueByDay);
  // Passing the function itself makes today run only for the first render. The state starts as a
  // full day, not the first of the month, which is why weeksOf works out the month's start and end
  // itself.
  const [month, setMonth] = useState(today);
  const [selected, setSelected] = useState({ day: '', hasMenu: false });
  // An empty day clears the selection and the menu together; a real day opens the menu at once.
  const select = (day: string) => setSelected({ day, hasMenu: day !== '' });
  const chosen = dueOn(selected.day);

  // Each day with filings gives one event, named after its first filing, with the rest as a
  // number: three filings show the first name and '+2'. The tone is also the first one's, while
  // the marks in the cell cover the other tones. Tasks give no event, so a day with tasks alone is
  // marked only by its busy class.
  const events = [...(dueByDay.data?.filings ?? [])].flatMap(([day, [first, ...others]]): CalendarEvent[] => {
    // A group made by groupBy has at least one member; the test is there for the type of first.
    if (!first) return [];
    const label = `${filingName(first)}${others.length > 0 ? ` +${others.length}` : ''}`;
    return [{ day, label, tone: filingTone(first), onClick: () => select(day) }];
  });

  return (
    <Screen
      id="tab-calendar"
      title={lang(`Compliance Calendar — ${formatMonth(month)}`, `Kalenda ya Uzingatiaji — ${formatMonth(month)}`)}
      mainAction={{ label: FILING_WORDS.newFiling(), run: () => addFiling() }}
    >
      <Grid columns="main-side" align="start">
        <Loaded resource={dueByDay}>
          {() => (
            <MonthGrid
              month={month}
              onMonth={setMonth}
              weekStartsOn={0}
              weeks={weeksOf(month)}
              events={events}
              selectedDay={selected.day}
              onDayClick={select}
              dayContent={(day) => (
                <DayMarks
                  due={dueOn(day)}
                  isSelected={day === selected.day}
                  hasMenu={selected.hasMenu}
                  onCloseMenu={() => setSelected({ day, hasMenu: false })}
                />
              )}
            />
          )}
        </Loaded>
        <Stack>
          {selected.day && countOf(chosen) > 0 && <DayPanel due={chosen} onClose={() => select('')} />}
          <UpcomingDeadlines />
        </Stack>
      </Grid>
    </Screen>
  );
}
