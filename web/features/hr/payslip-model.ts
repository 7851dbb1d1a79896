import type { Employee } from '#contract/hr-payroll/employee.ts';
import { LEGAL_DEFAULTS, type PayFigures, shareOf } from '#contract/hr-payroll/pay-rules.ts';
import type { IssuedPayslip } from '#contract/hr-payroll/payroll-run.ts';
import { toAmount } from '#contract/money.ts';
import { formatMoney } from '#core/money.ts';
import { formatMonth } from '#core/time/dates.ts';
import type { PayslipModel } from '#documents/payslip/payslip-model.ts';
import { formatPrintedMonth } from '#documents/text/print-formats.ts';

/** Whose letterhead a paper is printed on. A portal reads it with its own token. */
export type Employer = Pick<PayslipModel, 'tenantId' | 'authToken' | 'companyName'>;

/** December 2026. A server that names the month in words of its own has them shown. */
export function payPeriod({ period, payDate = '' }: IssuedPayslip, format = (day: string) => formatMonth(day)): string {
  const paid = period || payDate;
  return /^\d{4}-\d\d/.test(paid) ? format(paid) : paid;
}

/** None for a payslip that came without its amounts. */
export function netPayText(issued: IssuedPayslip | undefined): string | undefined {
  const { netPay } = issued?.payslip ?? {};
  return netPay === undefined ? undefined : formatMoney(netPay);
}

function paymentMethod({ bankName, mobileMoneyProvider }: Partial<Employee>): string {
  if (bankName) return 'Bank Transfer';
  return mobileMoneyProvider ? 'Mobile Money' : '';
}

/** Names the legal rate only where that is what was withheld: a company may have one of its own. */
function pensionLabel({ nssfAmount, grossPay }: Partial<PayFigures>): string {
  const isLegalShare = toAmount(nssfAmount) === shareOf(toAmount(grossPay), LEGAL_DEFAULTS.nssfEmployeeRate);
  return isLegalShare ? 'NSSF (Pension 10%)' : 'NSSF (Pension)';
}

/** Printed on the payslips of a run that pays nobody: one that is still a draft, or was cancelled. */
const VOID_MARKS: Partial<Record<IssuedPayslip['status'], string>> = { draft: 'Draft', cancelled: 'Cancelled' };

export function payslipModel(issued: IssuedPayslip, employee: Partial<Employee>, employer: Employer): PayslipModel {
  const { payslip } = issued;
  return {
    ...employer,
    runNumber: issued.payrollRunNumber,
    period: payPeriod(issued, formatPrintedMonth),
    payDate: issued.payDate ?? '',
    signatoryUserId: issued.createdByUserId ?? '',
    signatoryName: issued.preparedByName || 'Authorised Signatory',
    signatoryRole: 'HR / Payroll',
    employee: {
      fullName: employee.fullName,
      employeeNumber: employee.employeeNumber,
      taxId: employee.taxId,
      nssfMemberNumber: employee.nssfMemberNumber,
      wcfMemberNumber: employee.wcfMemberNumber,
      nationalId: employee.nationalId,
      department: employee.department,
      bankName: employee.bankName,
      bankAccountNumber: employee.bankAccountNumber,
      designation: employee.jobTitle || employee.position,
      paymentMethod: paymentMethod(employee),
    },
    earnings: [
      { label: 'Basic Salary', amount: payslip.baseSalary, always: true },
      { label: 'Allowances', amount: payslip.allowanceAmount },
      { label: 'Overtime', amount: payslip.overtimeAmount },
    ],
    deductions: [
      { label: 'PAYE (Income Tax)', amount: payslip.payeAmount },
      { label: pensionLabel(payslip), amount: payslip.nssfAmount },
      { label: 'NHIF / Health', amount: payslip.nhifAmount },
      { label: 'HESLB Loan', amount: payslip.heslbAmount },
      { label: 'Other Deductions', amount: payslip.deductionAmount },
    ],
    gross: toAmount(payslip.grossPay),
    net: toAmount(payslip.netPay),
    voidMark: VOID_MARKS[issued.status],
  };
}
