/*
 * Lists an employee's payslips and prints the one that is chosen. `PayslipList` renders whatever
 * source it is given, and its download action hands the row to `printPayslip`, which builds the
 * document model and opens it.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { totalDeductions } from '#contract/hr-payroll/pay-rules.ts';
import type { IssuedPayslip } from '#contract/hr-payroll/payroll-run.ts';
import { lang } from '#core/language.ts';
import { formatMonth } from '#core/time/dates.ts';
import { openPayslip } from '#documents/document-print.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Loadable } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { netPayText, payPeriod, payslipModel, type Employer } from './payslip-model.ts';
import { runStatuses } from './terms.ts';

/** Call it inside the click. Without an employer it prints for the company that is signed in. */
export async function printPayslip(employee: Partial<Employee>, issued: IssuedPayslip, employer: Employer = {}) {
  // A payslip without a net amount is not opened; a toast names its period instead.
  if (!netPayText(issued)) {
    const period = payPeriod(issued);
    return toast(lang(`Payslip: ${period} · Net —`, `Payslip: ${period} · Halisi —`), 'info');
  }
  // Nothing is awaited before this call, so it still starts within the user's click, as browsers
  // ask of new windows. A failure to open ends as a toast instead of a rejected promise.
  return openPayslip(payslipModel(issued, employee, employer)).catch(() =>
    toast(lang('Could not open payslip (allow pop-ups)', 'Imeshindwa kufungua payslip (ruhusu pop-ups)'), 'error'),
  );
}

interface PayslipListProps {
  source: Loadable<IssuedPayslip[]>;
  employee: Employee;
  /**
   * Handed on as it is: when undefined, the default in `printPayslip` takes over.
   */
  employer?: Employer;
}

export function PayslipList({ source, employee, employer }: PayslipListProps) {
  // Rows are keyed by run number, or by period where there is none, so payslips without a number
  // need distinct periods. Deductions stay blank without a net amount, since a total drawn from
  // absent figures would look real.
  return (
    <RecordList<IssuedPayslip>
      source={source}
      rowKey={(issued) => issued.payrollRunNumber ?? payPeriod(issued)}
      search={false}
      empty={lang('No payslips available yet.', 'Bado hakuna payslip.')}
      columns={[
        textColumn(WORDS.period(), (issued) => payPeriod(issued, (day) => formatMonth(day, 'short')), {
          strong: true,
          nowrap: true,
        }),
        amountColumn(lang('Gross', 'Ghafi'), ({ payslip }) => payslip.grossPay),
        amountColumn(lang('Deductions', 'Makato'), (issued) =>
          netPayText(issued) ? totalDeductions(issued.payslip) : undefined,
        ),
        amountColumn(lang('Net', 'Halisi'), ({ payslip }) => payslip.netPay, { strong: true }),
        badgeColumn(WORDS.status(), ({ status }) => runStatuses.look(status)),
      ]}
      rowActions={(issued) => [{ label: WORDS.download(), run: () => printPayslip(employee, issued, employer) }]}
    />
  );
}
