import { addMonths, today } from '#contract/calendar-day.ts';
import { type PaidEmployee, paidIn } from '#contract/hr-payroll/earned-salary.ts';
import {
  computePay,
  payrollTotals,
  type PayAdjustments,
  type StatutoryDefaults,
} from '#contract/hr-payroll/pay-rules.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatMonth } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { employees, isActive } from '#features/hr/people.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { amountColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { leaveRequests } from '../leave/leave-data.ts';
import { payrollRuns, ratesInForce, statutoryDefaults } from './payroll-data.ts';
import { viewPayrollRun } from './run-detail.tsx';

const MONTHS_OFFERED = 14;

interface Prepared {
  payrollRunId: string;
}

interface Values {
  month: string;
  /** By employee id. */
  adjustments: Record<string, Partial<PayAdjustments>>;
}

function hasRun(month: string): boolean {
  return (
    payrollRuns.data?.some(({ periodStart, status }) => periodStart?.startsWith(month) && status !== 'cancelled') ??
    false
  );
}

/** From next month backwards. */
function monthOptions() {
  return Array.from({ length: MONTHS_OFFERED }, (_, index) => {
    const value = addMonths(today(), 1 - index).slice(0, 7);
    return { value, label: formatMonth(value), disabled: hasRun(value) };
  });
}

interface RunPayrollFieldsProps {
  form: FormState<Values, Prepared>;
  paidStaff: (month: string) => PaidEmployee[];
  rates: StatutoryDefaults;
}

function RunPayrollFields({ form, paidStaff, rates }: RunPayrollFieldsProps) {
  const { month, adjustments } = form.values;
  const paid = paidStaff(month);
  const payOf = (employee: PaidEmployee) => computePay({ ...employee, ...adjustments[employee.employeeId] }, rates);
  const totals = payrollTotals(paid.map(payOf), rates);

  const adjustmentColumn = (header: string, name: keyof PayAdjustments): Column<PaidEmployee> => ({
    header,
    width: '150px',
    cell: ({ employeeId, fullName }) => (
      <MoneyField
        aria-label={`${header}: ${fullName}`}
        value={adjustments[employeeId]?.[name] ?? 0}
        onChange={(amount: number) =>
          form.set({ adjustments: { ...adjustments, [employeeId]: { ...adjustments[employeeId], [name]: amount } } })
        }
      />
    ),
  });

  return (
    <>
      <SelectField label={WORDS.month()} field={form.fields.month} options={monthOptions()} />
      <KpiStrip compact>
        <KpiCard label={lang('Employees', 'Wafanyakazi')} value={paid.length} />
        <KpiCard label={lang('Gross', 'Ghafi')} value={formatMoney(totals.totalGrossPay)} />
        <KpiCard label={lang('Deductions', 'Makato')} value={formatMoney(totals.totalDeductions)} />
        <KpiCard label={lang('Net Pay', 'Mshahara Halisi')} value={formatMoney(totals.totalNetPay)} />
      </KpiStrip>
      <RecordList<PaidEmployee>
        source={paid}
        rowKey={(employee) => employee.employeeId}
        search={false}
        empty={lang('No active employees', 'Hakuna wafanyakazi walio kazini')}
        columns={[
          textColumn(WORDS.employee(), (employee) => employee.fullName, { strong: true }),
          amountColumn(lang('Base Salary', 'Mshahara wa Msingi'), (employee) => employee.baseSalary, {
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
            tone: (employee) => payOf(employee).netPay < 0 && 'danger',
          }),
        ]}
      />
    </>
  );
}

/** Resolves once the dialog is open. */
export async function openRunPayrollModal(): Promise<void> {
  const [staff, rates, leave] = await Promise.all([
    employees.reload(),
    statutoryDefaults.reload(),
    leaveRequests.reload(),
    payrollRuns.load(),
  ]);
  if (!staff.ok) return toast(failureText(staff), 'error');
  if (!rates.ok) return toast(failureText(rates), 'error');
  if (!leave.ok) return toast(failureText(leave), 'error');
  const paidStaff = (month: string) => paidIn(month, staff.data.filter(isActive), leave.data);
  const inForce = ratesInForce(rates.data);

  function problemWith({ month, adjustments }: Values): string | false {
    const paid = paidStaff(month);
    if (paid.length === 0)
      return lang(
        'Nobody works here in this month yet. Add an employee first.',
        'Mwezi huu hauna mfanyakazi. Ongeza mfanyakazi kwanza.',
      );
    const overdrawn = paid.find(
      (employee) => computePay({ ...employee, ...adjustments[employee.employeeId] }, inForce).netPay < 0,
    );
    return (
      overdrawn !== undefined &&
      lang(
        `The deductions of ${overdrawn.fullName} exceed the pay.`,
        `Makato ya ${overdrawn.fullName} yamezidi mshahara.`,
      )
    );
  }

  const thisMonth = today().slice(0, 7);
  void openFormDialog<Values, Prepared>({
    title: lang('Run Payroll', 'Andaa Mishahara'),
    description: lang(
      'Prepares the payslips as a draft. Nothing is paid or recorded yet.',
      'Huandaa payslip kama rasimu. Bado hakuna kinacholipwa wala kurekodiwa.',
    ),
    size: 'wide',
    columns: 4,
    submitLabel: lang('Prepare Payslips', 'Andaa Payslip'),
    busyLabel: lang('Preparing…', 'Inaandaa…'),
    initial: { month: hasRun(thisMonth) ? addMonths(today(), 1).slice(0, 7) : thisMonth, adjustments: {} },
    validate: problemWith,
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
    body: (form) => <RunPayrollFields form={form} paidStaff={paidStaff} rates={inForce} />,
  });
}
