/*
 * Shows one day's attendance for the active employees and lets a user mark status and note, then
 * save the whole day at once. Marks are kept apart from the stored records, by day and employee,
 * and are laid over them for display. Saving reads the day again, asks about people whom a
 * colleague has marked differently meanwhile, and sends a record for each listed employee. The
 * marks are cleared only after the save and a reload have succeeded. The clock buttons work
 * separately and send their request at once.
 */
import { signal, useSignal } from '@preact/signals';
import { addDays, today } from '#contract/calendar-day.ts';
import type { AttendanceRecord } from '#contract/hr-payroll/attendance.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { readAfresh } from '#core/saves/save.ts';
import { tenantId } from '#core/session/session-store.ts';
import { formatTime } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { distinctName, employees, isActive } from '#features/hr/people.ts';
import { attendanceStatuses } from '#features/hr/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { employeeColumns } from '../employees/employee-columns.tsx';
import { hrClock } from './clock.ts';
import './day-register.css';

type Marked = Partial<Pick<AttendanceRecord, 'status' | 'notes'>>;

interface Mark extends Marked {
  /** What was stored when it was made, perhaps hours ago and without a network. */
  replaced?: Marked;
}

/**
 * Without a record the result is empty, so its status is undefined. The comparison with colleagues
 * relies on this to tell "nothing stored" from "present".
 */
const storedMark = (record?: AttendanceRecord): Marked =>
  record ? { status: record.status, notes: record.notes } : {};

/**
 * A missing note and an empty one count as the same.
 */
const isSame = (one: Marked = {}, other: Marked = {}) =>
  one.status === other.status && (one.notes ?? '') === (other.notes ?? '');

/** What has been marked and not yet saved, by day and then by employee. It outlives the page. */
const unsavedMarks = signal<Record<string, Record<string, Mark>>>({});
keepSignals('attendance', { unsavedMarks });

/** Without marks, the day shows what is stored. */
function setMarks(date: string, marks?: Record<string, Mark>): void {
  // Taking the day's key out, rather than storing an empty object, makes its marks undefined, and
  // that is what hides the unsaved notice. A new object is assigned so that the signal notifies
  // its readers.
  const { [date]: _former, ...otherDays } = unsavedMarks.value;
  unsavedMarks.value = marks ? { ...otherDays, [date]: marks } : otherDays;
}

/**
 * Staff and records are read at the same time, and the failure of either is the failure of the
 * whole register. Records are keyed by employee for the lookups in each row.
 */
async function loadRegister(date: string) {
  const [staff, day] = await Promise.all([
    employees.load(),
    hrData.rows('GET /hr-payroll/attendance', 'attendance?', { query: { date } }),
  ]);
  if (!staff.ok) return staff;
  return mapResult(day, (records) => ({
    staff: staff.data.filter(isActive),
    records: new Map(records.map((record) => [record.employeeId, record])),
  }));
}

interface ClockProps {
  date: string;
  employeeId: string;
  record: AttendanceRecord | undefined;
  onClocked: () => unknown;
}

/** The clock runs on the real time, so it is offered for today, and for yesterday's shift that is still open. */
function Clock({ date, employeeId, record, onClocked }: ClockProps) {
  const { checkInTs, checkOutTs } = record ?? {};
  // Someone who is clocked in can clock out today or on yesterday's page; someone who is not can
  // clock in only on today's. On 2026-03-10 an open shift of 2026-03-09 still has its button, but
  // one of 2026-03-08 does not. Dates in this form sort correctly as text.
  const canClock = checkInTs ? !checkOutTs && date >= addDays(today(), -1) : date === today();
  return (
    <Row wrap={false}>
      {checkInTs && <Text figure>{`${formatTime(checkInTs)} – ${formatTime(checkOutTs)}`}</Text>}
      {canClock && (
        <Button
          size="small"
          busyLabel="…"
          onClick={async () => (await hrClock(employeeId, checkInTs ? 'out' : 'in')) && onClocked()}
        >
          {checkInTs ? lang('Clock Out', 'Toka') : lang('Clock In', 'Ingia')}
        </Button>
      )}
    </Row>
  );
}

export function DayRegister() {
  const chosenDay = useSignal(today());
  // A cleared date field falls back to today.
  const date = chosenDay.value || today();
  const register = useResource(() => loadRegister(date), [date]);
  const loaded = register.data;
  const marks = unsavedMarks.value[date];

  // Lays the user's mark over the stored record, and falls back to present with an empty note. A
  // mark that holds only a note keeps the stored status. While saving, freshly read records are
  // passed in place of those on the screen.
  function markOf({ employeeId }: Employee, records = loaded?.records) {
    const { status = 'present', notes = '' } = { ...records?.get(employeeId), ...marks?.[employeeId] };
    return { status, notes };
  }

  const mark = ({ employeeId }: Employee, change: Marked) => {
    const replaced = storedMark(loaded?.records.get(employeeId));
    // The order of the spreads matters: an earlier mark overwrites the new replaced value with its
    // own. What was stored at the first mark therefore stays the basis of comparison, however
    // often the mark is changed.
    setMarks(date, { ...marks, [employeeId]: { replaced, ...marks?.[employeeId], ...change } });
  };

  /** Whose marks stay as a colleague has made them since, after a question; nothing when it could not be asked. */
  async function leftToColleagues(staff: Employee[]): Promise<Result<Set<string>>> {
    const current = await readAfresh(() => loadRegister(date));
    if (!current.ok) return current;
    // Someone is contested only if marked here, stored with a status, and stored differently both
    // from what the mark replaced and from the mark itself. If absent was replaced by present and
    // the store now says half, the question is asked. If the store now says present too, with the
    // same note, it is not.
    const contested = staff.filter((employee) => {
      const own = marks?.[employee.employeeId];
      const stored = storedMark(current.data.records.get(employee.employeeId));
      return (
        own && stored.status && !isSame(stored, own.replaced) && !isSame(stored, markOf(employee, current.data.records))
      );
    });
    if (contested.length === 0) return succeed(new Set());
    const lines = contested.map((employee) => {
      const { status } = storedMark(current.data.records.get(employee.employeeId));
      const [theirs, mine] = [status, markOf(employee).status].map(attendanceStatuses.label);
      const name = distinctName({ ...employee, employeeName: employee.fullName });
      return lang(`${name}: ${theirs}, yours ${mine}`, `${name}: ${theirs}, yako ${mine}`);
    });
    const question = lang(
      'A colleague has marked the same people since. Whose marks stay?',
      'Mwenzako amewawekea alama watu hao hao baadaye. Alama za nani zibaki?',
    );
    const keepsMine = await vxConfirm([question, '', ...lines].join('\n'), {
      okText: lang('Mine', 'Zangu'),
      cancelText: lang('Theirs', 'Zake'),
    });
    // Any answer other than "Mine" leaves all contested people with the colleague's marks. The
    // choice covers the whole group, not one person at a time.
    return succeed(new Set(keepsMine ? [] : contested.map(({ employeeId }) => employeeId)));
  }

  async function saveAttendance(staff: Employee[]) {
    // The question comes before the request starts, and its result is used inside the request.
    const left = await leftToColleagues(staff);
    /** The whole day is sent, so whoever was not marked here goes as a colleague has marked them since. */
    async function request(): Promise<Result> {
      // A failed read before the question is returned here, so it is reported in the same way as a
      // failed save.
      if (!left.ok) return left;
      // The day is read once more because the question may have stood open for a while.
      const current = await readAfresh(() => loadRegister(date));
      if (!current.ok) return current;
      const records = staff.map((employee) => {
        const { employeeId } = employee;
        const stored = current.data.records.get(employeeId);
        // People left to a colleague go as they are stored now. The others go with their mark over
        // the fresh record, so someone unmarked keeps what is stored and someone without any
        // record is sent as present.
        const { status, notes = '' } =
          left.data.has(employeeId) && stored ? stored : markOf(employee, current.data.records);
        return { tenantId: tenantId(), date, employeeId, status, notes: notes.trim() || undefined };
      });
      return hrData.call('POST /hr-payroll/attendance', { body: { date, records } });
    }
    const isSaved = await runRequest({
      request,
      success: lang('Attendance saved', 'Mahudhurio yamehifadhiwa'),
      failure: {
        opening: lang('Failed to save: ', 'Imeshindwa kuhifadhi: '),
        fallback: lang('error', 'hitilafu'),
        unreachable: lang('Failed to save attendance', 'Imeshindwa kuhifadhi mahudhurio'),
      },
    });
    // The reload comes first, so the rows do not fall back to old records once the marks are gone.
    // Each new mark creates a new object, so if this day's marks are no longer the same object,
    // something was marked during the save and all of them stay.
    if (isSaved && (await register.reload()).ok && unsavedMarks.peek()[date] === marks) setMarks(date);
  }

  const [statusHeader, noteHeader] = [WORDS.status(), lang('Note', 'Maelezo')];
  return (
    <RecordList<Employee>
      id="attGrid"
      source={partOf(register, ({ staff }) => staff)}
      rowKey={(employee) => employee.employeeId}
      actions={
        <>
          {marks && (
            <Text size="small" tone="warning">
              {lang('Unsaved changes', 'Mabadiliko hayajahifadhiwa')}
            </Text>
          )}
          {/* Not among the filters, which a phone folds away. */}
          <DateField id="attDatePicker" aria-label={WORDS.date()} field={chosenDay} />
          {/* Saving a day that has not loaded would record everybody as present over their absences. */}
          <Button
            variant="primary"
            disabled={!loaded?.staff.length}
            onClick={() => loaded && saveAttendance(loaded.staff)}
          >
            {lang('Save Attendance', 'Hifadhi Mahudhurio')}
          </Button>
        </>
      }
      failed={lang("Could not load this day's attendance.", 'Imeshindwa kupakia mahudhurio ya siku hii.')}
      empty={lang('No active employees', 'Hakuna wafanyakazi walio kazini')}
      columns={[
        { ...employeeColumns().name, detail: ({ employeeNumber }) => employeeNumber },
        {
          header: statusHeader,
          phone: 'wide',
          // The tone of the current status, marked or stored, goes into a data attribute that the
          // style sheet can use.
          cell: (employee) => (
            <div class="attendance-status" data-tone={attendanceStatuses.look(markOf(employee).status).tone}>
              <Segmented
                label={`${statusHeader}: ${employee.fullName}`}
                options={attendanceStatuses.options()}
                value={markOf(employee).status}
                onChange={(status) => mark(employee, { status })}
              />
            </div>
          ),
        },
        {
          header: noteHeader,
          phone: 'double',
          cell: (employee) => (
            <TextField
              aria-label={`${noteHeader}: ${employee.fullName}`}
              value={markOf(employee).notes}
              onChange={(notes) => mark(employee, { notes })}
            />
          ),
        },
        {
          header: lang('Clock', 'Saa'),
          // After clocking, the register is loaded again to show the new times. Unsaved marks are
          // not touched, since they live outside the loaded data.
          cell: ({ employeeId }) => (
            <Clock
              date={date}
              employeeId={employeeId}
              record={loaded?.records.get(employeeId)}
              onClocked={() => register.reload()}
            />
          ),
        },
      ]}
    />
  );
}
