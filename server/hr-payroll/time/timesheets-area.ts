import { timesheetInput, type TimesheetEntry, type TimesheetSummary } from '#contract/hr-payroll/timesheet.ts';
import { sumBy } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { defineArea } from '#server/platform/area.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { HR_AREA } from '../hr-access.ts';
import { forEmployee } from '../people/employees.ts';

const timesheets = defineCollection<TimesheetEntry, 'entryId'>({
  name: 'hr-timesheets',
  module: 'hr_payroll',
  noun: 'timesheet entry',
  idField: 'entryId',
});

function summaryOf(entries: TimesheetEntry[]): TimesheetSummary {
  const totalHours = sumBy(entries, ({ hours }) => hours);
  const billableHours = sumBy(entries, ({ hours, billable }) => (billable ? hours : 0));
  const utilizationPct = wholePercentOf(billableHours, totalHours);
  return { totalHours, billableHours, nonBillableHours: totalHours - billableHours, utilizationPct };
}

export const timesheetsArea = defineArea({
  ...HR_AREA,
  routes: serveCollection(timesheets, {
    path: '/hr-payroll/timesheets',
    listKey: 'entries',
    omit: ['read', 'update'],
    body: timesheetInput,
    prepare: (context, input) => ({ ...input, ...forEmployee(context, input.employeeId) }),
    sort: (first, second) => second.date.localeCompare(first.date),
    listExtras: (_context, entries) => ({ summary: summaryOf(entries) }),
  }),
});
