/*
 * Lists the statutory payments that fall due this month and next. It asks for the calendars of
 * last month's and this month's payroll, joins them into one list with the payroll month on each
 * row, and shows that list as a table with an urgency badge.
 */
import { addMonths, today } from '#contract/calendar-day.ts';
import type { RemittanceObligation } from '#contract/hr-payroll/payroll-run.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { formatMonth } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';

/**
 * A status other than overdue or due-soon is shown as upcoming. Only due-soon has a warning tone;
 * a passed date stays neutral, since it does not prove that the payment is missing.
 */
function urgencyLook({ status }: RemittanceObligation): BadgeLook {
  // HR does not learn of the payment itself, which is booked in Accounting.
  if (status === 'overdue') return { label: lang('Date has passed', 'Tarehe imepita') };
  return status === 'due-soon'
    ? { label: lang('Due soon', 'Inakaribia'), tone: 'warning' }
    : { label: lang('Upcoming', 'Inakuja') };
}

interface Remittance extends RemittanceObligation {
  /** The month of the payroll. */
  period: string;
}

/**
 * The month is given as year and month, such as 2025-02.
 */
const calendarOf = (month: string) => hrData.call('GET /hr-payroll/remittance-calendar', { query: { month } });

/** What falls due this month comes from last month's payroll, and stands first. */
async function readRemittances(): Promise<Result<Remittance[]>> {
  // On 15 March 2025 this gives 2025-02 and 2025-03, the day being cut off by the slice.
  const months = [-1, 0].map((offset) => addMonths(today(), offset).slice(0, 7));
  // Both are requested at once. The results keep the order of the months, which the lookup by
  // place below depends on.
  const calendars = await Promise.all(months.map(calendarOf));
  const failure = calendars.find((calendar) => !calendar.ok);
  // One failed month fails the whole list, so half a calendar is not mistaken for a complete one.
  if (failure) return failure;
  return succeed(
    calendars.flatMap((calendar, place) => {
      // The asked month stands in when the reply names no period. The check on ok is there for the
      // type, as failures have already returned above.
      const { period = months[place] ?? '', obligations = [] } = calendar.ok ? calendar.data : {};
      return obligations.map((obligation) => ({ ...obligation, period }));
    }),
  );
}

export function RemittanceCalendar() {
  const remittances = useResource(readRemittances);
  // These are the months of payment, one later than the payroll months requested above: in March
  // the text names March and April.
  const [due, later] = [0, 1].map((offset) => formatMonth(addMonths(today(), offset)));
  return (
    <>
      <p class="muted">
        {lang(
          `Due in ${due}, then in ${later}. Amounts come from finalized payroll runs.`,
          `Inayolipwa ${due}, kisha ${later}. Kiasi kinatoka kwenye mishahara iliyothibitishwa.`,
        )}
      </p>
      <RecordList<Remittance>
        source={remittances}
        rowKey={({ label, period }) => `${label} ${period}`}
        search={false}
        paged={false}
        failed={lang('Could not load calendar.', 'Imeshindwa kupakia kalenda.')}
        columns={[
          textColumn(lang('Obligation', 'Mchango'), ({ label }) => label, {
            strong: true,
            // The same obligation can appear once for each payroll month, so the month is shown
            // with it, and the row key joins label and period for the same reason.
            detail: ({ period }) => formatMonth(period),
          }),
          textColumn(lang('Authority', 'Mamlaka'), ({ authority }) => authority),
          dateColumn(lang('Due Date', 'Tarehe ya Mwisho'), ({ dueDate }) => dueDate),
          {
            header: WORDS.amount(),
            align: 'end',
            // A missing amount means that no payroll run supplies one yet. An amount of zero is
            // still shown as money.
            cell: ({ amount }) => (amount == null ? lang('no run yet', 'bado haijaandaliwa') : formatMoney(amount)),
          },
          badgeColumn(WORDS.status(), urgencyLook),
        ]}
      />
    </>
  );
}
