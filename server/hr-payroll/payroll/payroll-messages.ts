/*
 * Sends the payslip messages of a run and tells the employer about a draft made at month end.
 * Payslips go out in two passes: the letters for the whole run are built and checked against the
 * SMS credits first, and only then sent one by one, with a result for each employee.
 */
import type { PayrollRun, PayslipSending } from '#contract/hr-payroll/payroll-run.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { MONTH_END_PAYROLL, PAYSLIP_READY } from '../notifications/hr-notifications.ts';
import { notify, notifyEmployer, requireCreditsForAll, requireSwitchedOn } from '../notifications/send-notification.ts';
import { employees } from '../people/employees.ts';
import { isFinalised, periodOf } from './payroll-runs.ts';

/** 12/2026, which reads the same in both languages. */
const monthPaid = (run: PayrollRun) => periodOf(run).split('-').toReversed().join('/');

const shillings = (amount: number) => `TSh ${amount.toLocaleString('en-US')}`;

export function sendPayslips(context: TenantContext, run: PayrollRun, link: string): PayslipSending {
  if (!isFinalised(run))
    refuse(409, 'payroll_run_not_processed', [
      'Process the payroll before sending payslips.',
      'Thibitisha hesabu za mishahara kabla ya kutuma payslip.',
    ]);
  requireSwitchedOn(context, PAYSLIP_READY);

  // Name and pay come from the payslip, the contact details from the current record. Somebody
  // without a record has no recipient and is skipped below.
  const letters = run.payslips.map(({ employeeId, employeeName, grossPay, netPay }) => {
    const employee = employees.find(context, employeeId);
    return {
      employeeId,
      recipient: { email: employee?.email, phone: employee?.phone || employee?.mobileMoneyNumber },
      values: {
        employee_name: employeeName,
        period: monthPaid(run),
        gross_pay: shillings(grossPay),
        net_pay: shillings(netPay),
        portal_link: link,
      },
    };
  });
  // Must stand before the first `notify`, so that too few credits stop the whole batch instead of
  // leaving it half sent.
  requireCreditsForAll(context, PAYSLIP_READY, letters);

  const results = letters.map(({ employeeId, recipient, values }) => {
    if (!recipient.email && !recipient.phone) return { employeeId, status: 'skipped' } as const;
    const carried = notify(context, PAYSLIP_READY, recipient, values);
    // One channel that carried the message is enough to count as sent.
    return { employeeId, status: carried.email || carried.sms ? 'sent' : 'failed' } as const;
  });
  return { sent: results.filter(({ status }) => status === 'sent').length, results };
}

export function announceMonthEndRun(context: TenantContext, run: PayrollRun): void {
  notifyEmployer(context, MONTH_END_PAYROLL, { period: monthPaid(run), net_pay: shillings(run.totalNetPay) });
}
