/*
 * Shows attendance for a chosen month: total cards on top and a table with one row per active
 * employee. The month signal starts at the current month and is shared with the list's filter, so
 * a new choice there triggers a new load. The load joins staff with that month's records, and both
 * the cards and the table read its result, so they describe the same set of people.
 */
import { useSignal } from '@preact/signals';
import { today } from '#contract/calendar-day.ts';
import type { AttendanceStatus } from '#contract/hr-payroll/attendance.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { employees, isActive } from '#features/hr/people.ts';
import { attendanceStatuses } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { attendanceRate, countDays, type DayCounts } from './attendance-rules.ts';
import { monthFilter } from './month-filter.ts';

/**
 * The day counts are spread flat beside the identity fields, so a status value can index the row
 * directly, as row[status] does for the totals and the columns.
 */
type SummaryRow = DayCounts & Pick<Employee, 'employeeId' | 'employeeNumber' | 'fullName'>;

/**
 * Starts both reads together, since neither needs the other's answer. The join waits until both
 * have come back.
 */
async function loadSummary(month: string) {
  const [staff, records] = await Promise.all([
    employees.load(),
    hrData.rows('GET /hr-payroll/attendance', 'attendance?', { query: { month } }),
  ]);
  // A failed staff read is returned as the result, whatever the records read gave. A failed
  // records read goes through mapResult instead.
  if (!staff.ok) return staff;
  return mapResult(records, (all) => {
    // Groups the records once, so each employee's days are then found by key instead of scanning
    // the full list per person.
    const byEmployee = Map.groupBy(all, ({ employeeId }) => employeeId);
    // Staff drive the rows, not records. An active employee without records still gets a row,
    // counted from an empty list, while records of people who fail isActive add nothing to the
    // rows or the totals.
    return staff.data.filter(isActive).map(({ employeeId, employeeNumber, fullName }): SummaryRow => ({
      employeeId,
      employeeNumber,
      fullName,
      ...countDays(month, byEmployee.get(employeeId) ?? []),
    }));
  });
}

/**
 * Both limits are inclusive: 90 is success, 89 and 70 are warning, 69 is danger.
 */
function rateTone(rate: number): Tone {
  if (rate >= 90) return 'success';
  return rate >= 70 ? 'warning' : 'danger';
}

export function MonthSummary() {
  // Cuts the day down to year and month, as in 2025-03-14 to 2025-03. That is the same form the
  // filter's options use, so the starting value matches its first option.
  const month = useSignal(today().slice(0, 7));
  // The month is read for the load and also listed as its dependency, so both must stay in step if
  // another input is added.
  const summary = useResource(() => loadSummary(month.value), [month.value]);
  const total = (status: AttendanceStatus) => sumBy(summary.data ?? [], (row) => row[status]);
  // Stays undefined until there is data, so the cards get no value rather than a zero. The overall
  // rate is worked out from these summed days, not by averaging the rows' rates.
  const totals = summary.data && { present: total('present'), absent: total('absent'), half: total('half') };

  return (
    <>
      <KpiStrip>
        {attendanceStatuses.values.map((status) => (
          <KpiCard key={status} {...attendanceStatuses.look(status)} value={totals?.[status]} />
        ))}
        <KpiCard
          label={lang('Attendance Rate', 'Kiwango cha Mahudhurio')}
          value={totals && `${attendanceRate(totals)}%`}
        />
      </KpiStrip>
      <RecordList<SummaryRow>
        id="attSummaryGrid"
        source={summary}
        rowKey={(row) => row.employeeId}
        filters={[monthFilter('attSummaryMonth', month)]}
        empty={lang('No data', 'Hakuna taarifa')}
        columns={[
          textColumn(WORDS.employee(), (row) => row.fullName, { strong: true, detail: (row) => row.employeeNumber }),
          ...attendanceStatuses
            .options()
            .map(({ value, label }) => numberColumn<SummaryRow>(label, (row) => row[value])),
          numberColumn<SummaryRow>(lang('Rate', 'Kiwango'), attendanceRate, {
            strong: true,
            format: (rate) => `${rate}%`,
            // The tone callback receives the row and not the computed rate, so the rate is worked
            // out again here.
            tone: (row) => rateTone(attendanceRate(row)),
          }),
        ]}
      />
    </>
  );
}
