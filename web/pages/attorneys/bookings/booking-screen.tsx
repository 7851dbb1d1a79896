/*
 * Shows the firm's bookings for one month, as a calendar and as a list of appointments whose
 * people can be notified again. Both views use the same items, built from firmCalendar on each
 * render, and changing the month goes through showMonth, which reloads that resource. Creating and
 * editing load the booking dialog on demand. Creating and resending are offered to members with
 * the appointments.write permission.
 */
import { calendarDay, weekday } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatTime, monthName, weekdayName } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { BookingItem } from '#widgets/bookings-calendar/booking-rules.ts';
import { BookingsCalendar } from '#widgets/bookings-calendar/bookings-calendar.tsx';
import { may } from '../access.ts';
import { EVERY_FIGURE } from '../figures/every-figure.ts';
import { FirmScreen } from '../firm-screen.tsx';
import { openCase } from '../open-case.ts';
import { collectBookings, type FirmBooking } from './booking-items.ts';
import { firmCalendar, showMonth, shownMonth } from './firm-calendar.ts';
import { resendAppointmentNotice } from './resend-notice.ts';

/**
 * Loaded on first use, so the form's code is not fetched just to look at the calendar.
 */
const dialog = () => import('./booking-dialog.tsx');
/**
 * The optional call covers forDialog giving back nothing, in which case no dialog opens.
 */
const book = async (day?: string) => void (await forDialog(dialog()))?.openBookingDialog({ day });

/** Mon 05 Jan, 14:30. The month on show tells the year. */
function shortMoment(moment: string): string {
  // The slices rely on the day being written as YYYY-MM-DD: for 2026-01-05, slice(5, 7) gives 01,
  // the month number 1, and slice(8) gives 05.
  const day = calendarDay(moment);
  const month = monthName(Number(day.slice(5, 7)), 'short');
  return `${weekdayName(weekday(day), 'short')} ${day.slice(8)} ${month}, ${formatTime(moment)}`;
}

/**
 * Lists items that carry an appointment and can be notified; proceedings carry none and so are
 * left out. flatMap drops the rest by taking an empty array for them, which keeps rows.length
 * equal to what is really listed, so the empty text appears when nothing qualifies.
 */
function MonthList({ items }: { items: FirmBooking[] }) {
  const rows = items.flatMap(({ appointment, canNotify, id, title, startsAt, assigneeNames }) =>
    appointment && canNotify ? (
      <Item
        key={id}
        title={title}
        detail={dotted(shortMoment(startsAt), assigneeNames?.join(', '))}
        trailing={
          may('appointments.write') && (
            <Button size="small" onClick={() => resendAppointmentNotice(appointment)}>
              {lang('Resend notification', 'Tuma arifa tena')}
            </Button>
          )
        }
      />
    ) : (
      []
    ),
  );
  return (
    <Card title={lang('Bookings this month', 'Miadi ya mwezi huu')}>
      <ShortList most={rows.length} empty={lang('No appointments this month.', 'Hakuna miadi mwezi huu.')}>
        {rows}
      </ShortList>
    </Card>
  );
}

export function View() {
  useFresh(firmCalendar);
  // Before the first answer there is no data, and the empty object yields an empty list.
  const items = collectBookings(firmCalendar.data ?? {});
  // The widget hands back a plain BookingItem, whose type has no appointment, so the full item is
  // looked up by its id.
  const appointmentOf = ({ id }: BookingItem) => items.find((item) => item.id === id)?.appointment;
  const mayBook = may('appointments.write');

  async function edit(item: BookingItem) {
    void (await forDialog(dialog()))?.openBookingDialog({ appointment: appointmentOf(item) });
  }

  // Does nothing for an item without an appointment, such as a proceeding.
  function resend(item: BookingItem) {
    const appointment = appointmentOf(item);
    return appointment && resendAppointmentNotice(appointment);
  }

  return (
    <FirmScreen section="calendar" figures={EVERY_FIGURE} mainAction={false} title={lang('Bookings', 'Ratiba')}>
      <Loaded resource={firmCalendar}>
        {() => (
          <>
            <BookingsCalendar
              month={shownMonth.value}
              onMonth={showMonth}
              items={items}
              labels={{ hearing: lang('Proceeding', 'Kikao'), create: lang('Book appointment', 'Weka miadi') }}
              statusLabels={{ no_show: lang('No show', 'Hakufika') }}
              onCreate={mayBook ? book : undefined}
              onEdit={edit}
              onResend={mayBook ? resend : undefined}
              onMatter={(matterId) => openCase(matterId)}
            />
            <MonthList items={items} />
          </>
        )}
      </Loaded>
    </FirmScreen>
  );
}
