/*
 * Shows the logged working hours with four summary figures above the list, and lets the user log
 * or delete an entry. Figures and rows come from the same reply of the timesheets resource, so
 * they describe the same reading. Logging goes through a form dialog that checks and tidies the
 * values before sending them; deleting asks for confirmation first.
 */
import { today } from '#contract/calendar-day.ts';
import type { TimesheetEntry, TimesheetSummary } from '#contract/hr-payroll/timesheet.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { numberOf } from '#features/hr/people.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { selectAnEmployee } from '../common-words.ts';

const timesheets = hrData.resource('GET /hr-payroll/timesheets');

/**
 * The starting values are made on each call, so the date is that day's even if the page has been
 * open since yesterday. Hours start at 0, which validate refuses, so they have to be filled in.
 */
export function openTimesheetDialog() {
  return openFormDialog({
    id: 'tsModal',
    messageId: 'ts-err',
    title: lang('Log Time', 'Rekodi Muda'),
    initial: { employeeId: '', date: today(), project: '', client: '', hours: 0, billable: true },
    // Returns false when the values are fine, otherwise the message to show. A project made of
    // spaces counts as missing, so "  " with 8 hours is refused, and so is a real project with 0
    // hours.
    validate: ({ project, hours }) =>
      (!project.trim() || hours <= 0) && lang('Project and hours are required.', 'Mradi na saa vinahitajika.'),
    // The trimmed values follow the spread and so replace the typed ones; the other way round, the
    // raw text would be sent. A blank client becomes undefined, which JSON leaves out, instead of
    // an empty name.
    submit: (values) =>
      hrData.call('POST /hr-payroll/timesheets', {
        body: {
          ...values,
          project: values.project.trim(),
          client: values.client.trim() || undefined,
          createdByUserId: actingUserId(),
        },
      }),
    success: lang('Time logged', 'Muda umerekodiwa'),
    // The limit of 24 hours is set on the field alone; validate checks just the lower end. The
    // employee is likewise required by its field and not by validate.
    body: ({ fields }) => (
      <>
        <EmployeeField id="ts-emp" field={fields.employeeId} required={selectAnEmployee()} />
        <DateField id="ts-date" label={WORDS.date()} field={fields.date} required />
        <TextField id="ts-project" label={lang('Project', 'Mradi')} field={fields.project} required />
        <TextField id="ts-client" label={lang('Client', 'Mteja')} field={fields.client} />
        <NumberField id="ts-hours" label={lang('Hours', 'Saa')} field={fields.hours} required max={24} />
        <CheckboxField id="ts-bill" label={lang('Billable', 'Za kutozwa')} field={fields.billable} wide />
      </>
    ),
  });
}

function deleteTimesheet({ entryId }: TimesheetEntry) {
  return runRequest({
    confirm: lang('Delete this time entry?', 'Futa rekodi hii ya muda?'),
    // The entry is named by its id in the path, so nothing else of the row is needed.
    request: () => hrData.call('DELETE /hr-payroll/timesheets/:entryId', { params: { entryId } }),
    success: lang('Time entry deleted', 'Rekodi ya muda imefutwa'),
  });
}

export function View() {
  useFresh(timesheets);
  const reply = timesheets.data;
  // Gives undefined until a reply has arrived, so no figure is made up in the meantime. The unit
  // is added after formatting: a utilization of 75 gets "%" behind it, while the hours get
  // nothing.
  const figure = (name: keyof TimesheetSummary, unit = '') => reply && formatQuantity(reply.summary?.[name]) + unit;
  // One text for both the summary card and the badge in the rows, so the two read the same.
  const billable = lang('Billable', 'Za kutozwa');
  // The list takes its rows from the reply through partOf. A reply without entries counts as an
  // empty list and shows the "no time logged" text.
  return (
    <Screen
      id="tab-timesheets"
      title={lang('Timesheets', 'Saa za Kazi')}
      mainAction={{ label: lang('Log Time', 'Rekodi Muda'), run: () => void openTimesheetDialog() }}
    >
      <KpiStrip>
        <KpiCard label={lang('Total hours', 'Jumla ya saa')} value={figure('totalHours')} />
        <KpiCard label={billable} value={figure('billableHours')} />
        <KpiCard label={lang('Non-billable', 'Zisizotozwa')} value={figure('nonBillableHours')} />
        <KpiCard label={lang('Utilization', 'Matumizi ya muda')} value={figure('utilizationPct', '%')} />
      </KpiStrip>
      <RecordList<TimesheetEntry>
        source={partOf(timesheets, ({ entries = [] }) => entries)}
        rowKey={(entry) => entry.entryId}
        empty={lang('No time logged yet', 'Bado hakuna muda uliorekodiwa')}
        columns={[
          dateColumn(WORDS.date(), (entry) => entry.date),
          textColumn(WORDS.employee(), (entry) => entry.employeeName, {
            strong: true,
            phone: 'title',
            detail: numberOf,
          }),
          textColumn(lang('Project', 'Mradi'), (entry) => entry.project),
          textColumn(lang('Client', 'Mteja'), (entry) => entry.client),
          numberColumn(lang('Hours', 'Saa'), (entry) => entry.hours),
          badgeColumn(WORDS.type(), (entry) =>
            entry.billable ? { label: billable, tone: 'success' } : { label: lang('Non-bill', 'Hazitozwi') },
          ),
        ]}
        rowActions={(entry) => [{ label: WORDS.delete(), danger: true, run: () => deleteTimesheet(entry) }]}
      />
    </Screen>
  );
}
