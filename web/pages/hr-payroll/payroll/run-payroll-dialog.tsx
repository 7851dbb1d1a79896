/*
 * Opens the form that prepares a month's payroll as a draft run. openRunPayrollModal first reloads
 * staff, rates, leave and runs, then fetches the figures of cancelled runs, and gives up at the
 * first failure; only after that does it pick a starting month and open the form. The staff and
 * leave lists are captured at that point, whereas the rates and the list of runs are read from
 * their resources again while the form is open. One calculation, computePay, serves the table, the
 * totals and the validation. The month and the adjustments are posted, not the computed pay.
 */
import { addMonths, today } from '#contract/calendar-day.ts';
import { type PaidEmployee, paidIn } from '#contract/hr-payroll/earned-salary.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import {
  computePay,
  payrollTotals,
  type PayAdjustments,
  type StatutoryDefaults,
} from '#contract/hr-payroll/pay-rules.ts';
import type { ServedRun } from '#contract/hr-payroll/payroll-run.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatMonth } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { employees, isActive } from '#features/hr/people.ts';
import { employeeStatuses } from '#features/hr/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { amountColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { leaveRequests } from '../leave/leave-data.ts';
import { LeftOutNotice } from './left-out-notice.tsx';
import { LevyNotice } from './levy-notice.tsx';
import { figuresOfCancelled, type MonthFigures, NO_FIGURES } from './month-figures.ts';
import { payrollRuns, ratesInForce, runName, statutoryDefaults } from './payroll-data.ts';
import { viewPayrollRun } from './run-detail.tsx';

/**
 * Counts next month and this month too. The last index, 13, gives 1 - 13 = -12, which is this same
 * month a year ago.
 */
const MONTHS_OFFERED = 14;

/**
 * The part of the reply that onSaved needs to open the new run.
 */
interface Prepared {
  payrollRunId: string;
}

/**
 * The month is the first seven characters of a calendar day, YYYY-MM, which lets hasRun use it as
 * a prefix of periodStart.
 */
interface Values extends MonthFigures {
  month: string;
}

/**
 * A draft takes its month just as a processed run does; only a cancelled run leaves it free. Until
 * the runs are loaded no month counts as taken, which is why the dialog reloads them before it
 * asks.
 */
function hasRun(month: string): boolean {
  return (
    payrollRuns.data?.some(({ periodStart, status }) => periodStart?.startsWith(month) && status !== 'cancelled') ??
    false
  );
}

/** From next month backwards. */
const monthsOffered = () =>
  Array.from({ length: MONTHS_OFFERED }, (_, index) => addMonths(today(), 1 - index).slice(0, 7));

/**
 * A month that has its run stays in the list but cannot be chosen.
 */
const monthOptions = () =>
  monthsOffered().map((value) => ({ value, label: formatMonth(value), disabled: hasRun(value) }));

/**
 * Last month where it still lacks its run: December is often paid in January. From the 16th on, only where the month
 * before it had one. Else this month or the next, or the latest one before them that has no run.
 */
function firstMonth(paidStaff: (month: string) => PaidEmployee[]): string {
  // The leading comma skips next month, the first entry. The list has 14 entries, so the empty
  // defaults are never reached.
  const [, thisMonth = '', lastMonth = '', earlier = ''] = monthsOffered();
  // The day is what follows YYYY-MM-: the 15th still belongs to the first half, the 16th does not.
  const isFirstHalf = Number(today().slice(8)) <= 15;
  // On 20 January, December leads only if November has a run and somebody is to be paid for
  // December. On 5 January the run of November does not matter. A month with nobody to pay is
  // never overdue.
  const overdue = (isFirstHalf || hasRun(earlier)) && paidStaff(lastMonth).length > 0 ? [lastMonth] : [];
  // The candidates are tried in order, and an overdue month must pass hasRun as well. With
  // December and January both taken, the search goes on to February and then backwards. If all the
  // offered months are taken, this month is returned all the same.
  return [...overdue, thisMonth, ...monthsOffered()].find((month) => !hasRun(month)) ?? thisMonth;
}

/**
 * paidStaff and startOf are functions of the month because the month can change while the form is
 * open. staff is the whole list, whether paid in that month or not.
 */
interface RunPayrollFieldsProps {
  form: FormState<Values, Prepared>;
  paidStaff: (month: string) => PaidEmployee[];
  staff: Employee[];
  /** What the form starts with for a month. */
  startOf: (month: string) => MonthFigures;
  /**
   * Worked out anew whenever the form body is drawn, so rates saved in the meantime reach the
   * figures.
   */
  rates: StatutoryDefaults;
  close: () => void;
}

/** Names the months that are prepared and not yet processed, and leads to them. */
function DraftsNotice({ close }: { close: () => void }) {
  // Looks at all the loaded runs, so a draft older than the months on offer is named too.
  const drafts = payrollRuns.data?.filter(({ status }) => status === 'draft') ?? [];
  if (drafts.length === 0) return null;
  async function open({ payrollRunId }: ServedRun) {
    // The question comes before close: if the user decides to stay, the form and its amounts are
    // still there.
    if (!(await mayLeaveForms())) return;
    close();
    void viewPayrollRun(payrollRunId);
  }
  return (
    <Notice>
      {lang('Still a draft:', 'Bado ni rasimu:')}{' '}
      {drafts.map((run) => (
        <Button key={run.payrollRunId} variant="link" size="small" onClick={() => open(run)}>
          {runName(run)}
        </Button>
      ))}
    </Notice>
  );
}

function RunPayrollFields({ form, paidStaff, staff, startOf, rates, close }: RunPayrollFieldsProps) {
  const { month, adjustments, takenFrom } = form.values;
  const paid = paidStaff(month);
  // The adjustments are laid over the employee's own fields. Somebody without an entry spreads
  // undefined, which adds nothing.
  const payOf = (employee: PaidEmployee) => computePay({ ...employee, ...adjustments[employee.employeeId] }, rates);
  // Summed from the same results as the Net Pay column, so the cards agree with the rows.
  const totals = payrollTotals(paid.map(payOf), rates);

  /** Only what was typed goes along: the overtime of a cancelled run belongs to its own month. */
  function chooseMonth(next: string) {
    // Here month is still the one being left. What the form started with for it is needed to tell
    // typed amounts from those that were filled in.
    const [former, start] = [startOf(month).adjustments, startOf(next)];
    // A copy, because startOf hands out objects that are used again when the user returns to a
    // month.
    const moved = { ...start.adjustments };
    for (const [employeeId, amounts] of Object.entries(adjustments)) {
      const before = new Map(Object.entries(former[employeeId] ?? {}));
      // A missing start counts as 0. If overtime started at 50,000 and an allowance of 20,000 was
      // typed, only the allowance moves. Overtime cleared to 0 differs from 50,000, so that 0
      // moves as well.
      const typed = Object.entries(amounts ?? {}).filter(([name, amount]) => amount !== (before.get(name) ?? 0));
      // Typed amounts win over the start of the new month, name by name: a start with overtime of
      // 30,000 keeps it beside the moved allowance of 20,000.
      if (typed.length > 0) moved[employeeId] = { ...moved[employeeId], ...Object.fromEntries(typed) };
    }
    // adjustments has to follow the spread, or the start's own amounts would replace the merged
    // ones.
    form.set({ month: next, ...start, adjustments: moved });
  }

  // Builds an editable column for one kind of amount. Only allowances are signed, since a minus
  // there stands for days not worked. A change spreads both the whole map and the employee's own
  // entry, so typing overtime keeps that person's allowance and everybody else's amounts.
  const adjustmentColumn = (header: string, name: keyof PayAdjustments): Column<PaidEmployee> => ({
    header,
    width: '150px',
    phone: 'double',
    cell: ({ employeeId, employeeNumber, fullName }) => (
      <MoneyField
        aria-label={`${header}: ${fullName} ${employeeNumber}`}
        currency={BASE_CURRENCY}
        signed={name === 'allowanceAmount'}
        value={adjustments[employeeId]?.[name] ?? 0}
        onChange={(amount: number) =>
          form.set({ adjustments: { ...adjustments, [employeeId]: { ...adjustments[employeeId], [name]: amount } } })
        }
      />
    ),
  });

  return (
    <>
      <DraftsNotice close={close} />
      <SelectField label={WORDS.month()} value={month} onChange={chooseMonth} options={monthOptions()} />
      <KpiStrip compact>
        <KpiCard label={lang('Employees', 'Wafanyakazi')} value={paid.length} />
        <KpiCard label={lang('Gross', 'Ghafi')} value={formatMoney(totals.totalGrossPay)} />
        <KpiCard label={lang('Deductions', 'Makato')} value={formatMoney(totals.totalDeductions)} />
        <KpiCard label={lang('Net Pay', 'Mshahara Halisi')} value={formatMoney(totals.totalNetPay)} />
      </KpiStrip>
      {takenFrom && (
        <Notice>
          {lang(
            `Allowances, overtime and deductions start as in the cancelled run ${takenFrom}.`,
            `Posho, saa za ziada na makato yameanza kama yalivyokuwa kwenye mzunguko ulioghairiwa ${takenFrom}.`,
          )}
        </Notice>
      )}
      <LeftOutNotice staff={staff} month={month} paid={paid} />
      <LevyNotice peoplePaid={paid.length} levy={totals.totalSdl} />
      <RecordList<PaidEmployee>
        source={paid}
        rowKey={(employee) => employee.employeeId}
        empty={lang('No active employees', 'Hakuna wafanyakazi walio kazini')}
        columns={[
          textColumn(WORDS.employee(), (employee) => employee.fullName, {
            strong: true,
            // Whoever left early is still paid in the month of a Contract End that was never corrected.
            detail: (employee) =>
              dotted(employee.employeeNumber, !isActive(employee) && employeeStatuses.label(employee.status)),
          }),
          amountColumn(lang('Base Salary', 'Mshahara wa Msingi'), (employee) => employee.baseSalary, {
            // Shown for a part of the month only: 12 of 30 days gets a line, 30 of 30 gets none.
            detail: ({ daysPaid, daysOfMonth }) =>
              daysPaid < daysOfMonth
                ? lang(`${daysPaid} of ${daysOfMonth} days`, `Siku ${daysPaid} kati ya ${daysOfMonth}`)
                : undefined,
          }),
          adjustmentColumn(lang('Allowances', 'Posho'), 'allowanceAmount'),
          adjustmentColumn(lang('Overtime', 'Saa za Ziada'), 'overtimeAmount'),
          adjustmentColumn(lang('Other Deductions', 'Makato Mengine'), 'deductionAmount'),
          amountColumn(lang('Net Pay', 'Mshahara Halisi'), (employee) => payOf(employee).netPay, {
            strong: true,
            // The same condition under which problemWith refuses the form. A net pay of exactly 0
            // is accepted.
            tone: (employee) => payOf(employee).netPay < 0 && 'danger',
          }),
        ]}
      />
    </>
  );
}

/** Resolves once the dialog is open. */
export async function openRunPayrollModal(): Promise<void> {
  // The four reloads run side by side. If forDialog yields nothing, the opening ends without a
  // message; failed requests are told apart below, and the first one found gives the only toast.
  const read = await forDialog(
    Promise.all([employees.reload(), statutoryDefaults.reload(), leaveRequests.reload(), payrollRuns.reload()]),
  );
  if (!read) return;
  const [staff, rates, leave, runs] = read;
  if (!staff.ok) return toast(failureText(staff), 'error');
  if (!rates.ok) return toast(failureText(rates), 'error');
  if (!leave.ok) return toast(failureText(leave), 'error');
  if (!runs.ok) return toast(failureText(runs), 'error');
  // A second step because it works from the runs just loaded. It covers the months the form can
  // offer.
  const cancelled = await forDialog(figuresOfCancelled(runs.data, monthsOffered()));
  if (!cancelled) return;
  if (!cancelled.ok) return toast(failureText(cancelled), 'error');

  const startOf = (month: string) => cancelled.data.get(month) ?? NO_FIGURES;
  // Works from the lists read at opening, so the starting month, the table, the validation and the
  // request agree on who is paid.
  const paidStaff = (month: string) => paidIn(month, staff.data, leave.data);
  // The rates can be changed while the form is open.
  const inForce = () => ratesInForce(statutoryDefaults.data ?? rates.data);

  // Returns the text to show, or false when the form may be sent. Only the first employee with a
  // negative net pay is named, so correcting one can bring up the next.
  function problemWith({ month, adjustments }: Values): string | false {
    const paid = paidStaff(month);
    if (paid.length === 0)
      return lang(
        'Nobody works here in this month yet. Add an employee first.',
        'Mwezi huu hauna mfanyakazi. Ongeza mfanyakazi kwanza.',
      );
    const overdrawn = paid.find(
      (employee) => computePay({ ...employee, ...adjustments[employee.employeeId] }, inForce()).netPay < 0,
    );
    return (
      overdrawn !== undefined &&
      lang(
        `The deductions of ${overdrawn.fullName} (${overdrawn.employeeNumber}) exceed the pay.`,
        `Makato ya ${overdrawn.fullName} (${overdrawn.employeeNumber}) yamezidi mshahara.`,
      )
    );
  }

  // firstMonth asks hasRun, so this must come after the runs were reloaded.
  const month = firstMonth(paidStaff);
  void openFormDialog<Values, Prepared>({
    title: lang('Run Payroll', 'Andaa Mishahara'),
    description: lang(
      'Prepares the payslips as a draft. Nothing is paid or recorded yet. Days not worked: a minus under Allowances.',
      'Huandaa payslip kama rasimu. Bado hakuna kinacholipwa wala kurekodiwa. Siku ambazo hakufanya kazi: weka alama ya kutoa (-) kwenye Posho.',
    ),
    size: 'wide',
    columns: 4,
    submitLabel: lang('Prepare Payslips', 'Andaa Payslip'),
    busyLabel: lang('Preparing…', 'Inaandaa…'),
    initial: { month, ...startOf(month) },
    validate: problemWith,
    // Employees without an entry are left out of the request. One whose amounts were set back to 0
    // still has an entry and is sent with zeros.
    submit: ({ month, adjustments }) =>
      hrData.call('POST /hr-payroll/payroll-runs', {
        body: {
          month,
          // Amounts typed for somebody who does not work in the month that was chosen afterwards are not meant.
          adjustments: paidStaff(month)
            .filter(({ employeeId }) => employeeId in adjustments)
            .map(({ employeeId }) => ({ employeeId, ...adjustments[employeeId] })),
          createdByUserId: actingUserId(),
        },
      }),
    success: lang('Payroll prepared as a draft', 'Mishahara imeandaliwa kama rasimu'),
    onSaved: (run) => void viewPayrollRun(run.payrollRunId),
    body: (form, close) => (
      <RunPayrollFields
        form={form}
        paidStaff={paidStaff}
        staff={staff.data}
        startOf={startOf}
        rates={inForce()}
        close={close}
      />
    ),
  });
}
