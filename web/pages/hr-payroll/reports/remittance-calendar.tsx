import { today } from '#contract/calendar-day.ts';
import type { RemittanceObligation } from '#contract/hr-payroll/payroll-run.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatMonth } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';

function urgencyLook({ status }: RemittanceObligation): BadgeLook {
  if (status === 'overdue') return { label: lang('Overdue', 'Imechelewa'), tone: 'danger' };
  return status === 'due-soon'
    ? { label: lang('Due soon', 'Inakaribia'), tone: 'warning' }
    : { label: lang('Upcoming', 'Inakuja') };
}

export function RemittanceCalendar() {
  const month = today().slice(0, 7);
  const calendar = hrData.useResource('GET /hr-payroll/remittance-calendar', { query: { month } });
  const period = formatMonth(calendar.data?.period ?? month);
  return (
    <>
      <p class="muted">
        {lang(
          `Period ${period} — obligations due next month. Amounts come from finalized payroll runs.`,
          `Kipindi ${period} — michango inayolipwa mwezi ujao. Kiasi kinatoka kwenye mishahara iliyothibitishwa.`,
        )}
      </p>
      <RecordList<RemittanceObligation>
        source={partOf(calendar, ({ obligations = [] }) => obligations)}
        rowKey={({ label }) => label}
        search={false}
        paged={false}
        failed={lang('Could not load calendar.', 'Imeshindwa kupakia kalenda.')}
        columns={[
          textColumn(lang('Obligation', 'Mchango'), ({ label }) => label, { strong: true }),
          textColumn(lang('Authority', 'Mamlaka'), ({ authority }) => authority),
          dateColumn(lang('Due Date', 'Tarehe ya Mwisho'), ({ dueDate }) => dueDate),
          {
            header: WORDS.amount(),
            align: 'end',
            cell: ({ amount }) => (amount == null ? lang('no run yet', 'bado haijaandaliwa') : formatMoney(amount)),
          },
          badgeColumn(WORDS.status(), urgencyLook),
        ]}
      />
    </>
  );
}
