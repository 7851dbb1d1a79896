/*
 * Lets employees record their arrival and departure with the device's position, and look through
 * their attendance month by month. A click on ClockButton runs clock, which first asks devicePlace
 * for a precise enough position and only then sends the request. Arrival chooses the direction
 * from today's record and adds NightShift for a shift begun yesterday. AttendanceMonth is
 * independent of this and keeps only how many months back it stands.
 */
import { useSignal } from '@preact/signals';
import { ChevronLeft, ChevronRight, MapPin } from 'lucide-preact';
import { addDays, addMonths, today } from '#contract/calendar-day.ts';
import { DAY_MS } from '#contract/durations.ts';
import type { AttendanceRecord } from '#contract/hr-payroll/attendance.ts';
import { bestPosition, positionProblem } from '#core/device-position.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { formatMonth, formatTime } from '#core/time/dates.ts';
import { selfService } from '#features/hr/self-service/portal-data.ts';
import { attendanceStatuses } from '#features/hr/terms.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS, word } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';

const MOST_ERROR_M = 100;
const arrived = word('In', 'Kuingia');
const left = word('Out', 'Kutoka');

/**
 * Gives the coordinates or a failure with words for the user, in the same Result form as a
 * request, so that clock can hand either on.
 */
async function devicePlace(): Promise<Result<{ lat: number; lng: number }>> {
  if (!navigator.geolocation)
    return fail(lang('Geolocation is not available on this device.', 'Kifaa hiki hakitambui mahali.'));
  const reading = await bestPosition(MOST_ERROR_M);
  if (!reading) return fail(lang('No fresh device GPS fix was returned.', 'Kifaa hakikutoa GPS mpya.'));
  // A position error is told from a reading by its code property. The in operator also finds
  // properties on the prototype, where the browser's error object has this one.
  if ('code' in reading) return fail(positionProblem(reading));
  const { latitude: lat, longitude: lng, accuracy } = reading.coords;
  const metres = Math.round(accuracy);
  // The exact accuracy is compared, and the rounded one is only for the message. A reading of 100
  // m passes, while 100.4 m is refused although the text then says ±100 m.
  return accuracy <= MOST_ERROR_M
    ? succeed({ lat, lng })
    : fail(
        lang(
          `Only low-accuracy location was returned (±${metres} m).`,
          `Mahali hapakupatikana kwa usahihi (±${metres} m).`,
        ),
      );
}

function clock(direction: 'in' | 'out') {
  return runRequest({
    async request() {
      const place = await devicePlace();
      // Without a position no request is made, and the failure itself becomes the outcome for
      // runRequest to report. The direction completes the path, giving clock-in or clock-out.
      return place.ok
        ? selfService.call(`POST /hr-payroll/me/attendance/clock-${direction}`, {
            body: { ...place.data, source: 'portal' },
          })
        : place;
    },
    success:
      direction === 'in' ? lang('Arrival logged', 'Kuwasili kumerekodiwa') : lang('Clocked out', 'Kutoka kumerekodiwa'),
  });
}

/** One that began yesterday and still waits for its end. */
function NightShift() {
  const yesterday = addDays(today(), -1);
  // The month is taken from yesterday, not today: on 1 March the record sought is in February's
  // list.
  const days = selfService.useList('GET /hr-payroll/me/attendance', 'attendance?', {
    query: { month: yesterday.slice(0, 7) },
  });
  // Three things must hold: the record is yesterday's, it has no end, and its start is less than a
  // day ago. Someone who came in at 22:00 can clock out at 06:00, but a forgotten 08:00 start is
  // no longer offered at 09:00 today. A missing start parses to NaN and fails the comparison.
  const open = days.data?.find(
    ({ date, checkInTs = '', checkOutTs }) =>
      date === yesterday && !checkOutTs && Date.parse(checkInTs) > Date.now() - DAY_MS,
  );
  if (!open) return null;
  return (
    <Row justify="end">
      <span class="muted">{`${lang('In yesterday', 'Uliingia jana')} ${formatTime(open.checkInTs)}`}</span>
      <ClockButton direction="out" />
    </Row>
  );
}

function ClockButton({ direction }: { direction: 'in' | 'out' }) {
  // The click handler returns the promise of clock, which covers both finding the position and
  // sending the request.
  return (
    <Button
      icon={MapPin}
      busyLabel={lang('Finding your position…', 'Inatafuta mahali ulipo…')}
      onClick={() => clock(direction)}
    >
      {direction === 'out' ? lang('Clock out', 'Rekodi kutoka') : lang('Log arrival', 'Rekodi kuwasili')}
    </Button>
  );
}

export function Arrival() {
  const day = selfService.useResource('GET /hr-payroll/me/attendance/today');
  return (
    <Loaded resource={day} loading={<span />}>
      {({ record }) => {
        // Without a record both times are undefined, and the button logs an arrival. With a start
        // alone it clocks out, and with both times only the text remains. NightShift is mounted
        // only while today has no arrival, so its list is not requested otherwise. In the morning
        // after a night shift both buttons can stand together: one ends yesterday's shift, the
        // other starts today's.
        const { checkInTs, checkOutTs } = record ?? {};
        return (
          <>
            {!checkInTs && <NightShift />}
            <Row justify="end">
              {checkInTs && (
                <span class="muted">
                  {dotted(`${arrived()} ${formatTime(checkInTs)}`, checkOutTs && `${left()} ${formatTime(checkOutTs)}`)}
                </span>
              )}
              {!checkOutTs && <ClockButton direction={checkInTs ? 'out' : 'in'} />}
            </Row>
          </>
        );
      }}
    </Loaded>
  );
}

export function AttendanceMonth() {
  // Counts back from the current month, which is 0. The next button is disabled there, so the
  // value does not go below 0 and no future month is asked for.
  const monthsBack = useSignal(0);
  // Cutting the day off leaves the form the query takes: one step back from 2026-03-15 gives
  // 2026-02. The same value feeds the heading, so title and list stay on one month.
  const month = addMonths(today(), -monthsBack.value).slice(0, 7);
  const days = selfService.useList('GET /hr-payroll/me/attendance', 'attendance?', { query: { month } });
  return (
    <>
      <Row>
        <IconButton
          icon={ChevronLeft}
          label={lang('Previous month', 'Mwezi uliopita')}
          onClick={() => (monthsBack.value += 1)}
        />
        <h2>{formatMonth(month)}</h2>
        <IconButton
          icon={ChevronRight}
          label={lang('Next month', 'Mwezi ujao')}
          disabled={monthsBack.value === 0}
          onClick={() => (monthsBack.value -= 1)}
        />
      </Row>
      <RecordList<AttendanceRecord>
        source={days}
        rowKey={({ date }) => date}
        search={false}
        paged={false}
        empty={lang('No attendance recorded in this month.', 'Hakuna mahudhurio katika mwezi huu.')}
        columns={[
          dateColumn(WORDS.date(), ({ date }) => date, { strong: true }),
          textColumn(arrived(), ({ checkInTs }) => formatTime(checkInTs)),
          textColumn(left(), ({ checkOutTs }) => formatTime(checkOutTs)),
          badgeColumn(WORDS.status(), ({ status }) => attendanceStatuses.look(status)),
        ]}
      />
    </>
  );
}
