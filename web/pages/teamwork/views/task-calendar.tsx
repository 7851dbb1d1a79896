/*
 * Shows one month of tasks and shared bookings in a single calendar. Tasks come from the local
 * store and bookings from a request for the month in view; both are turned into `BookingItem`
 * objects and joined into one list. The `month` signal drives the page: changing it draws the view
 * again with a new query. When an item is opened, its id prefix tells `openItem` whether to show
 * the task dialog or to go to the booking's page.
 */
import { signal } from '@preact/signals';
import { endOfDay, endOfMonth, startOfDay, startOfMonth, today } from '#contract/calendar-day.ts';
import type { SharedBooking } from '#contract/hr-payroll/leave.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { companyData } from '#core/session/company-data.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { BookingItem } from '#widgets/bookings-calendar/booking-rules.ts';
import { BookingsCalendar } from '#widgets/bookings-calendar/bookings-calendar.tsx';
import type { LocalTask } from '../tasks/local-task.ts';
import { openTaskDetail, openTaskModal } from '../tasks/open-dialogs.ts';
import { isPageAddress } from '../tasks/page-link.ts';
import { TaskScreen } from '../tasks/task-screen.tsx';
import { tasks } from '../tasks/task-store.ts';
import { assigneeLabel, statuses } from '../tasks/task-terms.ts';

/**
 * Marks ids that belong to tasks. A task with id `a1` becomes `task:a1`, and `openItem` cuts the
 * five characters off again; bookings start with `booking:`, so the two kinds cannot clash.
 */
const TASK_MARK = 'task:';

/**
 * Holds a day within the month shown. It lives outside the component, so the chosen month survives
 * when the view is removed and drawn again.
 */
const month = signal(today());

function taskItem(task: LocalTask): BookingItem {
  return {
    id: TASK_MARK + task.id,
    kind: 'task',
    title: task.title,
    startsAt: task.dueDate,
    status: statuses.label(task.status),
    detail: assigneeLabel(task),
    source: 'teamwork',
    href: moduleLink('teamwork', { task: task.id }),
  };
}

/**
 * A matter decides first, so a booking from `hr` that carries a `matterId` still leads to the
 * attorneys page.
 */
function homeOf({ matterId, sourceModule }: SharedBooking): string {
  if (matterId) return '/attorneys/';
  return sourceModule === 'hr' ? '/hr-payroll/' : '';
}

/**
 * Returns a list of none or one, so that `flatMap` can drop a booking and convert the others in
 * one pass. `place` is the position in the loaded list, used for the id only when the booking has
 * neither id of its own.
 */
function bookingItems(booking: SharedBooking, place: number): BookingItem[] {
  const { bookingId, sourceId, sourceModule: source, startsAt, kind = 'appointment', href, ...shown } = booking;
  // Tasks already come from the task store, so bookings sourced from teamwork are left out;
  // without a start there is no day to place an item on.
  if (!startsAt || source === 'teamwork') return [];
  return [
    {
      ...shown,
      id: `booking:${bookingId || sourceId || place}`,
      kind,
      startsAt,
      source,
      href: href || homeOf(booking),
    },
  ];
}

function openItem({ id, href }: BookingItem): void {
  // An item that is neither a task nor has an address accepted by `isPageAddress` does nothing
  // when opened.
  if (id.startsWith(TASK_MARK)) void openTaskDetail(id.slice(TASK_MARK.length));
  else if (isPageAddress(href)) void askAndGoTo(href);
}

export function View() {
  // Widens the day in `month` to the whole month: 15 March asks from the start of 1 March to the
  // end of 31 March.
  const query = { from: startOfDay(startOfMonth(month.value)), to: endOfDay(endOfMonth(month.value)) };
  const bookings = companyData.useList('GET /teamwork/bookings', 'bookings?', { query });
  return (
    <TaskScreen title={lang('Calendar', 'Kalenda')}>
      {bookings.state.value.status === 'failed' && (
        <Notice tone="warning">{lang('Shared bookings could not be loaded.', 'Miadi ya pamoja haikupakiwa.')}</Notice>
      )}
      <BookingsCalendar
        month={month.value}
        onMonth={(day) => (month.value = day)}
        items={[
          ...tasks.all.filter((task) => task.dueDate).map(taskItem),
          ...(bookings.data ?? []).flatMap(bookingItems),
        ]}
        labels={{
          create: lang('+ Add Task', '+ Ongeza Kazi'),
          selectHint: lang(
            'Click a day to see tasks and shared bookings.',
            'Bofya siku kuona kazi na miadi ya pamoja.',
          ),
          none: lang('Nothing scheduled for this date.', 'Hakuna kilichopangwa siku hii.'),
        }}
        onCreate={(dueDate = '') => openTaskModal(undefined, { dueDate })}
        onOpen={openItem}
      />
    </TaskScreen>
  );
}
