import * as v from 'valibot';
import { amount, month, requiredLongText } from '#contract/field-shapes.ts';
import { MAX_AMOUNT } from '#contract/money.ts';
import type { OfEmployee } from './employee.ts';
import type { PayFigures, PayrollTotals, StatutoryDefaults } from './pay-rules.ts';

const adjustment = v.object({
  employeeId: requiredLongText,
  /** Below zero for days that were not worked. */
  allowanceAmount: v.optional(v.pipe(v.number(), v.minValue(-MAX_AMOUNT), v.maxValue(MAX_AMOUNT)), 0),
  overtimeAmount: v.optional(amount, 0),
  deductionAmount: v.optional(amount, 0),
});

export const payrollRunInput = v.object({ month, adjustments: v.optional(v.array(adjustment), []) });

export type PayrollRunInput = v.InferOutput<typeof payrollRunInput>;
export type NewPayrollRun = v.InferInput<typeof payrollRunInput>;

const rate = v.nullish(v.pipe(v.number(), v.minValue(0), v.maxValue(1)));

/** Only what is sent changes. A null rate goes back to the legal default. */
export const statutoryInput = v.object({
  nssfEmployeeRate: rate,
  nssfEmployerRate: rate,
  sdlRate: rate,
  wcfRate: rate,
  nssfEmployeeShare: v.optional(v.picklist(['withheld', 'not_withheld'])),
});

export interface Payslip extends PayFigures, OfEmployee {
  employeeNumber: string;
  department: string;
  /** Production: our own field, the branch that bears this pay. Without it a corrected run names no transfer. */
  branchId?: string;
}

export interface PayrollRun extends PayrollTotals {
  payrollRunId: string;
  payrollRunNumber: string;
  periodStart: string;
  status: 'draft' | 'processed' | 'paid' | 'completed' | 'cancelled';
  /** The company's rates as they stood when the run was made. */
  rates: StatutoryDefaults;
  paidAmount: number;
  payDate?: string;
  preparedByName: string;
  createdByUserId?: string;
  createdAt?: string;
  payslips: Payslip[];
}

/** A payslip as a server may give it, without what is zero. */
export type ServedPayslip = OfEmployee & Partial<Payslip>;

type RunBasis = 'payrollRunId' | 'status';

/**
 * A run as a server may give it. In a list it may lack its payslips, and only some servers tell what the run costs
 * the employer beyond the salaries.
 */
export interface ServedRun extends Pick<PayrollRun, RunBasis>, Partial<Omit<PayrollRun, RunBasis | 'payslips'>> {
  payslips?: ServedPayslip[];
}

/** One employee's payslip, with what it needs of its run. */
export interface IssuedPayslip extends Pick<
  ServedRun,
  'payrollRunNumber' | 'status' | 'payDate' | 'createdByUserId' | 'preparedByName'
> {
  period?: string;
  payslip: Partial<PayFigures>;
}

export type ExportType = 'paye' | 'nssf' | 'sdl' | 'wcf' | 'nhif' | 'heslb' | 'bank';

export interface PayslipSending {
  sent?: number;
  results?: { status: string; employeeId?: string }[];
}

export interface RemittanceObligation {
  label: string;
  authority: string;
  dueDate: string;
  /** None while the month has no finalised run. */
  amount?: number | null;
  status: 'overdue' | 'due-soon' | 'upcoming';
}

export interface RemittanceCalendar {
  period?: string;
  obligations?: RemittanceObligation[];
}
